// The ranked conquest: waves and then the boss, on the maps of this week. A win brings points for the board.
#include "core/RankingIDs.h"
#include "data/MapType.h"
#include "server/edge/modes/Hunting.h"
#include "server/model/Maps.h"
#include "server/model/Scores.h"
#include "server/model/Stakes.h"

namespace {

class Conquest final : public StagedRun {
  using StagedRun::StagedRun;

  void Admit(EdgePlayer& player) override {
    const ResourceMap& main = map.GetMainMap();
    Demand(IsDrawnThisWeek(map));
    if (&main == &map) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_ConquestNotThisWeek"};
    if (ScoreOf(player.Me(), RankingIDs::RANK_CONQUER).value_or(0) < main.requiredRankingScore) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_MapLocked"};
    }
    RoomRun::Admit(player);
  }

  int Stage() override { return record.wave(); }
  void SetStage(int stage) override { record.set_wave(stage); }

  // Who has won nothing gets half of the tickets back, but not for giving up; of a game that is cut short, all.
  void Settle(Account& me, network::TPlayerGame& game) override {
    KeepBestResult(me, map, Result());
    Reward(me, DrawMapRewards(me, map, Result()));
    const int lost = map.requiredTicketCnt - map.requiredTicketCnt / 2;
    const int64_t back = AtStake(me, map.ticket) - lost;
    if (game.rewards().empty() && back > 0 && !IsPlaying() && !isCutShort) Give(me, map.ticket, back);
    if (!HasWon()) return;
    CountWins(me, map);
    ::AddScore(me, RankingIDs::RANK_CONQUER, map.rankingScore);
  }
};

const ModeOf<Conquest> conquest{MapType::RANK_CONQUER};

}  // namespace
