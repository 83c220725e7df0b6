// The end of a raid, a floor of the tower, a wave event or a mission.
#include "core/NumberTexts.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Bar.h"
#include "modes/join/JoinRules.h"
#include "modes/join/Popup_Raid_BuyTicket.h"
#include "modes/results/ResultScreen.h"
#include "modes/results/ScoreView.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "net/records/Rooms.h"
#include "platform/PlatformManager.h"
#include "rules/RoomKinds.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayerAchievements.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"
#include "world/Room.h"

// At the end of a bar's level: inside a long one, behind a short one
static void ShowAtLevel(Label& label, float level, std::string_view text) {
  label.node->SetAnchor({level, 0.5f});
  label.node->SetPivot({level > 0.7f ? 1.2f : -0.05f, 0.5f});
  label.SetText(text);
}

class Popup_GameResult_Coop : public ResultScreen {
  FIELDS(ResultScreen, txtWave, objRank, txtRank, imgNew, imgRankBackground, objBossTotalDamage, txtBossTotalDamage,
         txtTotalDamage, damages, objBossHP, sliderBossHP, txtBossHP, objMissionsView, txtMissionsView, missions,
         txtRewardsFailed, objPlayTime, txtPlayTime)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 private:
  static constexpr int unranked = 999;

  void Initialize(const network::TRoom& room) override {
    const bool isWin = room.winner_team_tag() != 0 || Has(Tag::GAME_RESULT_ONLY_WIN);
    objPlayTime->SetActive(!Has(Tag::GAME_RESULT_INVISIBLE_TIME));
    txtPlayTime->SetText(GetExactPlayTimeText(room.elapsed_time(), *resMap));
    ShowOutcome(isWin);
    PlayFX(resultSound);
    InitFailure(room, isWin);
    Report(room, isWin);
    InitRank(isWin);
    InitScore(room);
    InitMissions();
  }

  void InitFailure(const network::TRoom& room, bool isWin) {
    const RoomKind& kind = RoomKindOf(resMap->type);
    const bool hasFailed = kind.isWorthAWave ? room.wave() < 2 : !isWin;
    txtRewardsFailed->SetText(hasFailed && *kind.failure ? L(kind.failure) : "");
    objBossHP->SetActive(!isWin && kind.showsBossLeft && resMap->maxPlayers > 1 && room.boss_max_hp() != 0);
    const float left = BossHealthLeft(room);
    sliderBossHP->Set(left);
    ShowAtLevel(*txtBossHP, left, Utility::SFormat("{0}%", int(std::nearbyint(left * 100))));
  }

  void Report(const network::TRoom& room, bool isWin) {
    using PlatformManager::LogEvent;
    const std::string floor = std::to_string(room.init_wave());
    if (room.mode() == RoomMode::ONI_ROOM || room.mode() == RoomMode::RAID_GOD) {
      LogEvent("Game_End", {{"Mode", std::to_string(room.mode())}, {"Wave", std::to_string(room.wave() - 1)}});
    } else if (room.mode() == RoomMode::MOONLIGHT && isWin) {
      LogEvent("Moonlight_Progressed", {{"Floor_Clear", floor}});
      LogEvent("Moonlight_Progressed_Test", {{"Floor_Clear_Test", "Wave_" + floor}});
    } else if (room.mode() == RoomMode::MOONLIGHT) {
      LogEvent("Moonlight_Fail", {{"Floor_Fail", floor}});
    }
  }

  // --- The rank of the week

  void InitRank(bool isWin) {
    objRank->SetActive(resMap->rankingID > 0);
    if (resMap->rankingID < 1) return;
    const int old = Room::Get()->oldMyRanking;
    objRank->opacity = 0;
    imgNew->SetActive(false);
    if (!isWin) {
      Animate(imgRankBackground.Get(), 1, 0.2f, 0.5f, [ribbon = imgRankBackground](float light) {
        ribbon->color = {light, light, light, 1};
      }).SetEase(Ease::OutSine);
      return ShowRank(old);
    }
    network::GetRankings request;
    request.set_type(resMap->rankingID);
    request.set_only_my_ranking(true);
    request.set_weekly(true);
    auto show = [this, old, countsAt = Time().utc + 1](const network::GetRankings::Result& result) {
      if (result.my_rank() > 0) return ShowNewRank(old < 1 ? unranked : old, result.my_rank(), countsAt);
      if (result.my_rank() == 0 && old == 0) ShowRank(0);
    };
    Load(this, request, show,
         {.failed = [show] { show({}); }, .lost = [] {}, .withLoading = false, .notice = GameManager::Notice::None});
  }

  void ShowRank(int rank) {
    txtRank->SetText(rank < 1 ? resMap->name : resMap->name + " : " + L("Rank_F", rank));
    imgRankBackground->node->SetActive(rank > 0);
    FadeTo(objRank.Get(), 1, 0.33f).SetEase(Ease::InOutSine);
  }

  void ShowNewRank(int old, int now, double countsAt) {
    ShowRank(old);
    if (now >= old) return;
    imgNew->SetActive(true);
    auto count = [label = txtRank, map = resMap](float rank) {
      label->SetText(map->name + " : " + L("Rank_F", int(rank)));
    };
    Animate(txtRank.Get(), float(old), float(now), 1, count)
        .SetEase(Ease::InOutCubic)
        .SetDelay(float(std::max(countsAt - Time().utc, 0.0)));
    Animate(imgRankBackground.Get(), 1, 0.6f, 0.5f,
            [ribbon = imgRankBackground](float rest) { ribbon->color = {1, rest, rest, 1}; })
        .SetEase(Ease::InBounce)
        .BackAndForth();
  }

  // --- Who did what

  void InitScore(const network::TRoom& room) {
    const bool listsPlayers = RoomKindOf(resMap->type).listsPlayers,
               showsTotal = Has(Tag::GAME_RESULT_SHOW_TOTAL_DAMAGE);
    txtWave->SetText(listsPlayers && resMap->maxWave > 0 ? WaveText(room.wave() - 1) : "");

    std::vector<network::TPlayer> players(room.players().begin(), room.players().end());
    int64_t total = room.invalid_damage();
    for (const network::TPlayer& player : players) total += player.game().damage();
    objBossTotalDamage->SetActive(showsTotal && listsPlayers);
    txtBossTotalDamage->SetText("0");
    Animate(txtBossTotalDamage.Get(), 0, 1, 1,
            [label = txtBossTotalDamage, all = double(total) * double(resMap->damageDivider)](float share) {
              label->SetText(Utility::ToUnitString(all * share));
            })
        .SetDelay(0.5f);

    const ScoreView view{*resMap};
    const bool isListed = view.HasList(total);
    txtTotalDamage->node->SetActive(isListed && !showsTotal);
    txtTotalDamage->SetText(view.Title());
    damages->node->SetActive(isListed);
    if (!isListed) return;
    std::ranges::stable_sort(players, std::greater(), [total](const network::TPlayer& player) {
      return player.id() == MyPlayer::Get()->ID() ? total + 1 : player.game().damage();
    });
    constexpr float mostRows = 3.5f;
    damages->node->SetHeight((float(damages->rowHeight) + damages->gap.y) * std::min(float(players.size()), mostRows));
    damages->Initialize(this, int(players.size()),
                        [this, players, total](int index, Node& row) { ShowPlayer(At(players, index), total, row); });
  }

  static std::string WaveText(int cleared) {
    return cleared < 1 ? L("Popup_GameResult_Coop_Wave_NoClear") : L("Popup_GameResult_Coop_Wave_Clear", cleared);
  }

  void ShowPlayer(const network::TPlayer& player, int64_t total, Node& row) {
    const network::TPlayerGame& game = player.game();
    const ResourceUnit* avatar = ResourceUnit::Get(player.public_().avatar().data_id());
    row.Find<Label>("Name")->SetLiteralText(player.public_().name());
    row.Find<Label>("Level")->SetText(Utility::GetPlayerLevelText(player.public_()));
    row.Find<Image>("Icon")->SetPicture(avatar ? avatar->spriteIcon.Get() : FindPicture("player-head"));
    row.Find("Top")->SetActive(player.id() == MyPlayer::Get()->ID());

    const std::string text = ScoreView{*resMap}.TextOf(game);
    const float share = float(Ratio(double(game.damage()), total));
    row.Find<Label>("Amount")->SetText(text);
    Bar& bar = *row.Find<Bar>("Damage");
    bar.node->SetActive(text.empty());
    bar.Jump(share < 0.01f ? 0 : share);
    ShowAtLevel(*bar.node->Find<Label>("Share"), bar.Value(), Utility::SFormat("{0: 0.#%}", share));
  }

  void InitMissions() {
    const ResourceAchievement* mission = ResourceAchievement::Get(resMap->missionAchievementID);
    objMissionsView->SetActive(mission && mission->IsMission() && !mission->subIDs.empty());
    if (!objMissionsView->IsActiveSelf()) return;
    txtMissionsView->SetText(mission->name);
    missions->Initialize(mission->subIDs, [](const AchievementID& id, Node& row) {
      const ResourceAchievement* goal = ResourceAchievement::Get(id);
      row.SetActive(goal);
      if (!goal) return;
      const AchievementPtr& own = MyPlayer::Get()->GetAchievementByDataID(id);
      row.Find<Label>("Name")->SetText(goal->name);
      row.Find<Label>("Progress")
          ->SetText(Utility::SFormat("{0} / {1}", own ? GoalProgress(*own) : 0, goal->completeParam1));
    });
  }

  void InitRewards() override {
    ResultScreen::InitRewards();
    if (RoomKindOf(resMap->type).isPaidLater) objReward->SetActive(false);
    if (objReward->IsActiveSelf()) txtRewardsFailed->SetText("");
  }

  // --- What next

  void InitAgain() override {
    btAgain->node->SetActive(!Has(Tag::NO_RETRY) && RoomKindOf(resMap->type).hasAgain);
    const ResourceItem* ticket = ResourceItem::Get(resMap->ticket);
    if (!ticket) return btAgain->SetInteractable(true);
    const bool mayBuy = Popup_Raid_BuyTicket::Buyable(*ticket) && resMap->maxPlayers < 2;
    if (GetTicketCount(ticket->id) < 1 && !mayBuy) btAgain->SetInteractable(false);  // else it stays as it is
  }

  bool Has(Tag tag) const { return resMap->ContainsTag(tag); }

  Ref<Label> txtWave, txtRank, txtBossTotalDamage, txtTotalDamage, txtBossHP, txtMissionsView, txtRewardsFailed,
      txtPlayTime;
  Ref<Node> objRank, imgNew, objBossTotalDamage, objBossHP, objMissionsView, objPlayTime;
  Ref<Image> imgRankBackground;
  Ref<Bar> sliderBossHP;
  Ref<UITableView> damages;
  Ref<GameObjectGenerator> missions;
};
REGISTER(Popup_GameResult_Coop)
