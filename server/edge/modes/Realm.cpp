// A stage of a realm: a hunting field with a gauge that can be switched off. When it is full the boss comes for the
// map's `Timer`, and who defeats it has cleared the stage.
#include "core/RankingIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceAchievement.h"
#include "net/messages/field.pb.h"
#include "server/edge/Triggers.h"
#include "server/edge/modes/Hunting.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/model/Scores.h"

namespace {

constexpr double seeTimeOut = 1, beginAgain = 6;  // seconds

class Realm final : public HuntingRun {
 public:
  explicit Realm(EdgeRoom& room) : HuntingRun(room) {
    startsByItself = playsAgain = wakesInTown = true;
    getReady = 0;
  }

  void Toggle() {
    if (IsPlaying() && !bossID) Variables().set_score_enabled(!Variables().score_enabled() && !IsDoneWith());
  }

 private:
  // Without a reward nobody can take one, and the way there would call for it for ever.
  void EndConquest(Account& me) {
    const ResourceAchievement* goal = ResourceAchievement::Get(map.conquerAchievementID);
    if (goal && goal->addItems.empty() && StateOfGoal(me, goal->id) == GoalState::COMPLETED)
      AchievementOf(me, goal->id).set_state(GoalState::GOT_REWARD);
  }

  bool IsDoneWith() {
    return std::ranges::any_of(room.Players(), [this](EdgePlayer* player) {
      return std::ranges::any_of(map.disableScoreAchievementIDs, [&](int id) { return HasAchieved(player->Me(), id); });
    });
  }

  void Begin() override {
    SetTimer(0);
    Variables().set_score_enabled(!IsDoneWith());
    Cleared();
  }

  void Defeated(EdgeUnit& dead, EdgePlayer*) override {
    if (dead.ID() == bossID) {
      PayOut();
      SetTimer(0);
      Win();
      room.After(beginAgain, [this] { Start(); });  // for who has no next stage to go to
    } else if (dead.IsMonster() && !bossID && Variables().score_enabled() && FillsStep(1)) {
      SpawnBoss();
      SetTimer(map.timer);
    }
  }

  // The players see their own countdown end before it is taken away.
  void TimeUp() override {
    if (Utility::GetSystemTime() < record.timer_until_at() + seeTimeOut) return;
    Variables().set_score_enabled(false);
    DismissBoss();
  }

  void AllFell() override {}
  void Settle(Account& me, network::TPlayerGame&) override {
    if (!HasWon()) return;
    CountWins(me, map);
    EndConquest(me);
    RaiseTimedScore(me, RankingIDs::REALM_STAGE_WITH_TIMESTAMP, map.stage, ServerSeconds());
  }
};

void ToggleScore(EdgePlayer& me, const network::GameEventTriggered&) {
  if (auto* realm = dynamic_cast<Realm*>(me.Room().run.get())) realm->Toggle();
}

const ModeOf<Realm> realm{RoomMode::REALM};
const TriggerHandlers triggers{{GameEventTypes::REALM_TOGGLE_SCORE, ToggleScore}};

}  // namespace
