// The end of a ranked match: what each character has done, the rewards, and how points, tier and streak have moved.
#include "core/Constants.h"
#include "data/ItemDisplay.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "features/ranking/ladder/LadderParts.h"
#include "items/cells/Cell_Player.h"
#include "modes/results/ResultScreen.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/texts/GameTexts.h"
#include "world/GameContainer.h"
#include "world/Room.h"

// Two strands run here. Initialize fills in outcome, time and units at once and locks the town
// button; InitRewards waits until the room has rewards, asks once for the match's record and
// starts ShowRanks. That routine plays its steps strictly in turn: gauge, the popup for a new
// tier, points, streak. The button is released by ShowRanks or by a timer, whichever comes first,
// and the way out, by hand or automatic, goes through OnReturn. The flags isSent, isReturning and
// isTierShown keep these strands from repeating or overtaking each other.
class Popup_GameResult_Rank : public ResultScreen {
  FIELDS(ResultScreen, txtPlayTime, cellPlayer, goUnits, imgRankTierHighlighter, gauge, txtRankPoint, txtStreak)
  ACTIONS(OnReturn)
 private:
  void Initialize(const network::TRoom& room) override {
    constexpr double waitsAtMost = 5;
    // The player is on the away side in this mode, so a win for that team is the player's win.
    isWin = room.winner_team_tag() == Constants::TeamTag::TEAM_AWAY;
    ShowOutcome(isWin);
    PlayFX(isWin ? "result_win" : "result_lose");
    txtPlayTime->SetText(GetPlayTimeText(room.elapsed_time()));
    const network::TPlayerPublic& me = Room::Get()->MyTRoomPlayer().public_();
    cellPlayer->Refresh(me);
    cellPlayer->txtLevel->SetText(Utility::GetPlayerLevelText(me));
    ShowUnits(room);
    btTown->SetInteractable(false);
    // The way out must not depend on the request: if it fails or brings no match, ShowRanks
    // doesn't run, and this timer frees the button after five seconds. It also puts out the
    // highlighter.
    After(this, waitsAtMost, [this] {
      btTown->SetInteractable(true);
      imgRankTierHighlighter->SetActive(false);
    });
    if (room.mode() == RoomMode::RANK_HONOR && Ladder::autoMode) Run(ReturnByItself());
  }

  // Once there are rewards, the match is in the log.
  void InitRewards() override {
    ResultScreen::InitRewards();
    const Room* room = Room::Get();
    // The exchange stands last on purpose: it runs only when the other tests have passed, so a
    // call made before the rewards are there doesn't use up the single request.
    if (!room || room->Map() != resMap || room->MyTRoomPlayer().game().rewards().empty() || std::exchange(isSent, true))
      return;
    auto request = About<network::GetMatches>(room->MyTRoomPlayer().id());
    request.set_mode(RoomMode::RANK_HONOR);
    request.set_latest_away_match(true);
    auto worked = [this](const network::GetMatches::Result& result) {
      if (!result.matches().empty()) Run(ShowRanks(result.matches(0)));
    };
    Load(this, request, worked, {.withLoading = false, .notice = GameManager::Notice::None});
  }

  std::string JoinScreen() const override { return resMap->type == MapType::RANK_HONOR ? "Popup_RankHonor" : ""; }

  void ShowUnits(const network::TRoom& room) {
    std::vector<std::pair<const MovableUnit*, network::TRoomStat>> kept;
    double damage = 0, score = 0;
    for (const network::TRoomStat& stat : room.stats()) {
      const MovableUnit* unit = GameContainer::Get()->GetUnitByID(stat.unit_id());
      // Leaves out units that can't be found, the other team and pets. The sums below grow only
      // for units that are kept, so the shares refer to the player's own characters alone.
      if (!unit || unit->TUnit().team_tag() != Constants::TeamTag::TEAM_AWAY || unit->resUnit->ContainsTag(Tag::PET))
        continue;
      kept.emplace_back(unit, stat);
      damage += double(stat.damage());
      score += stat.score();
    }
    goUnits->Initialize(int(kept.size()), [&](int i, Node& row) {
      auto& [unit, stat] = At(kept, i);
      row.Find<Image>("Face")->SetPicture(unit->resUnit->spriteIcon.Get());
      // A unit with 300 of 1200 damage has a share of 0.25: a quarter of the bar and "25%". A
      // third reads "33.33%", as the format keeps at most two decimals.
      for (auto [name, share] : {std::pair("Damage", Ratio(double(stat.damage()), damage)),
                                 {"Contribution", Ratio(double(stat.score()), score)}}) {
        row.Find<Bar>(name)->Set(float(share));
        row.Find(name)->Find<Label>("Label")->SetText(Utility::SFormat("{0:0.##}%", share * 100));
      }
    });
  }

  // The match is taken by value because the routine goes on long after the answer that held it has
  // gone.
  Routine ShowRanks(network::TMatch match) {
    const int from = match.away_player_prev_rank_point(), to = match.away_player_rank_point();
    const ItemRank *before = GetRank(from), *now = GetRank(to);
    // Needs a tier on both ends; if either is missing, the popup and the highlighter are skipped
    // and only the points move.
    const bool isNewTier = before && now && before->level != now->level;
    gauge->SetRankPoint(from);
    if (before) gauge->ShowTier(*before);  // also without points
    imgRankTierHighlighter->SetActive(isNewTier);
    if (isNewTier) co_await FadeTo(imgRankTierHighlighter.Get(), 0.67f, 0.33f).From({0, 0});
    co_await FadeTo(gauge->node, 1, 0.2f);
    co_await gauge->Count(from, to);
    imgRankTierHighlighter->SetActive(false);
    if (isNewTier) {
      gauge->ShowTier(*now);
      // Set before the popup opens, since its callback clears it. Setting it afterwards could undo
      // an early callback, and the wait below would not end.
      isTierShown = true;
      // A higher level than before counts as a promotion, a lower one as a demotion.
      ShowTierChange(now, before->level < now->level, {this, [this] { isTierShown = false; }});
      co_await Until{[this] { return !isTierShown; }};
    }

    auto showPoint = [this, from, to](float point) {
      // Counting from 1200 to 1215, a point of 1207.3 reads 1207 with a change of 8, as the change
      // is rounded up. The direction comes from the end points, not from the current value.
      txtRankPoint->SetText(Utility::SFormat(
          "{0:0} {1}", point, GetPointChangeText(Saturate<int>(std::ceil(point - float(from))), to >= from)));
    };
    // Written before the row unfolds so that it doesn't open on an old or empty text.
    showPoint(float(from));
    co_await Unfold(*txtRankPoint);
    // The result is known by now, so the player may leave while the points are still counting.
    btTown->SetInteractable(true);
    co_await Animate(this, float(from), float(to), 0.5f, showPoint);
    // A streak is shown only after a win, and only from two in a row.
    if (!isWin || match.repetition() < 2) co_return;

    auto showStreak = [this](float wins) {
      txtStreak->SetText(L("Popup_RankHonor_Content_Streak", std::nearbyint(wins)));
    };
    co_await Unfold(*txtStreak);
    showStreak(0);
    // Not awaited, as nothing follows it.
    Animate(this, 0, float(match.repetition()), 0.25f, showStreak);
  }

  // Its row grows with its opacity.
  Tween Unfold(Label& words) {
    // Holds its own reference to the row for as long as the animation runs. At a share of 0.5 the
    // row is half opaque and 30 high.
    return Animate(this, 0, 1, 0.5f, [row = Ref(words.node)](float share) {
      row->opacity = share;
      row->SetHeight(rowHeight * share);
    });
  }

  // Leaves six seconds after the start, with a notice halfway. If the player has already pressed
  // the button, the guard in OnReturn makes the last step do nothing.
  Routine ReturnByItself() {
    co_await Seconds(3);
    GameManager::Get().ShowToast(L("Popup_RankHonor_Content_AutoMode_Return"));
    co_await Seconds(3);
    OnReturn();
  }

  void OnReturn() {
    if (std::exchange(isReturning, true)) return;
    // The guard is released if the return fails, so the button works again; after a success it
    // stays set.
    ReturnToTown(JoinScreen(), {this, [this](bool hasEntered) { isReturning = hasEntered; }});
  }

  Ref<Label> txtPlayTime, txtRankPoint, txtStreak;
  Ref<Cell_Player> cellPlayer;
  Ref<GameObjectGenerator> goUnits;
  Ref<Node> imgRankTierHighlighter;
  Ref<TierGauge> gauge;

  static constexpr float rowHeight = 60;
  bool isWin = false, isSent = false, isReturning = false, isTierShown = false;
};
REGISTER(Popup_GameResult_Rank)
