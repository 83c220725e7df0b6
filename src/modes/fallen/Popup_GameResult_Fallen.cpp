// The end of an altar's raid: who dealt how much, and what the player's rank has brought.
#include "core/Constants.h"
#include "core/NumberTexts.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Bar.h"
#include "modes/results/ResultScreen.h"
#include "net/messages/rooms.pb.h"
#include "rules/RoomKinds.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"
#include "world/Room.h"

// In this mode `kills` is the rank, and 0 for none.
static uint32_t RankOf(const network::TPlayer& player) {
  return player.game().kills() ? player.game().kills() : UINT32_MAX;
}

static bool IsMe(const network::TPlayer& player) { return player.id() == MyPlayer::Get()->ID(); }

class Popup_GameResult_Fallen final : public ResultScreen {
  FIELDS(ResultScreen, objPlayTime, txtPlayTime, txtGameResult, colorSuccess, colorTextFailed, damages,
         specialRewardTable, txtSpecialRewardsFailed, txtRewardsFailed)
 public:
  // It can't be seen before the room has its final ranking, in which the first may have left, or that was awaited for
  // too long and is shown when it comes. It stays as it is once a new game has none.
  void Refresh() override {
    if (!Room::Get() || !followsRoom) return;
    const network::TRoom& room = Room::Get()->TRoom();
    const bool hasRanking = std::ranges::any_of(room.players(), [](auto& player) { return player.game().kills() > 0; });
    if (!hasRanking && (isRanked || !isLate)) return;
    if (!isRanked) ShowRanked(room);
    isRanked = hasRanking;
    ResultScreen::Refresh();
  }

 private:
  void Initialize(const network::TRoom&) override {
    constexpr double waitsAtMost = 5;
    node->opacity = 0;
    After(this, waitsAtMost, [this] {
      isLate = true;
      Redraw();
    });
  }

  void ShowRanked(const network::TRoom& room) {
    isWin = room.winner_team_tag() == Constants::TeamTag::PLAYER;
    ShowOutcome(isWin);
    if (node->opacity == 0) PlayFX(resultSound);
    txtGameResult->color = isWin ? colorSuccess : colorTextFailed;
    txtGameResult->SetText(isWin ? L("Popup_GameResult_Fallen_Win") : L("Popup_GameResult_Fallen_Fail"));
    objPlayTime->SetActive(!resMap->ContainsTag(Tag::GAME_RESULT_INVISIBLE_TIME));
    txtPlayTime->SetText(GetExactPlayTimeText(room.elapsed_time(), *resMap));
    InitExpectedRewards();
    InitScore(room);
    FadeTo(node, 1, 0.5f);
  }

  // What the map promises for the player's rank
  void InitExpectedRewards() {
    const int rank = int(Room::Get()->MyTRoomPlayer().game().kills());
    expectedRewards.clear();
    for (const AddItemGroup& group : resMap->addItemGroups) {
      if (group.rank != rank || group.win != isWin) continue;
      for (const AddItem& line : group.addItems.Values()) expectedRewards[line.id] += line.count;
    }
  }

  // The last row is the player's own when the list would not reach it.
  void InitScore(const network::TRoom& room) {
    std::vector<network::TPlayer> players;  // the last record of each
    for (const network::TPlayer& player : room.players()) {
      auto known = std::ranges::find(players, player.id(), &network::TPlayer::id);
      known == players.end() ? players.push_back(player) : void(*known = player);
    }
    std::ranges::stable_sort(players, {}, RankOf);
    const int rows =
        std::clamp(GameData::Get().GetInt("Popup_GameResult_Fallen_MaxPlayerCount", 0), 0, int(players.size()));
    auto me = std::ranges::find_if(players, IsMe);
    if (rows > 0 && me != players.end() && me - players.begin() >= rows) std::swap(At(players, rows - 1), *me);

    damages->node->SetHeight((float(damages->rowHeight) + damages->gap.y) * std::min(float(players.size()), 3.5f));
    damages->Initialize(this, rows, [players, rows, total = std::max(room.score_sum(), 1)](int index, Node& row) {
      const network::TPlayer& player = At(players, index);
      const ResourceUnit* avatar = ResourceUnit::Get(player.public_().avatar().data_id());
      const double score = player.game().score();
      row.Find<Label>("Name")->SetLiteralText(player.public_().name());
      row.Find<Label>("Level")->SetText(Utility::GetPlayerLevelText(player.public_()));
      row.Find<Image>("Icon")->SetPicture(avatar ? avatar->spriteIcon.Get() : nullptr);
      row.Find<Label>("Rank")->SetLiteralText(RankOf(player) <= uint32_t(rows) ? std::to_string(RankOf(player)) : "-");
      row.Find("First")->SetActive(RankOf(player) == 1);
      row.Find<Label>("Damage")->SetText(
          Utility::SFormat("{0} ({1:0.#%})", Utility::ToUnitString(score, 1), score / total));
      row.Find("Top")->SetActive(IsMe(player));
    });
  }

  // What was promised stands apart from the rest.
  void InitRewards() override {
    const ItemList items = RoomKindOf(resMap->type).isPaidLater ? ItemList() : GetMyRewards(*ended);
    std::vector<Reward> special, rest;
    for (const ItemPtr& item : items) {
      const int64_t count = GetItemCount(*item);
      const int64_t promised = count > 0 ? std::min(count, expectedRewards[item->data_id()]) : 0;
      if (promised < 1 || promised == count) {
        (promised < 1 ? rest : special).push_back(item);
      } else {
        special.push_back(Reward{item->data_id(), promised});
        rest.push_back(Reward{item->data_id(), count - promised});
      }
    }
    txtRewardsFailed->node->SetActive(items.empty());
    objReward->SetActive(!items.empty());
    txtSpecialRewardsFailed->node->SetActive(special.empty());
    specialRewardTable->node->SetActive(!special.empty());
    specialRewardTable->Show(special);
    rewardTable->Show(rest);
  }

  Ref<Node> objPlayTime;
  Ref<Label> txtPlayTime, txtGameResult, txtSpecialRewardsFailed, txtRewardsFailed;
  Ref<UITableView> damages;
  Ref<RewardRow> specialRewardTable;
  Color colorSuccess, colorTextFailed;
  bool isWin = false, isRanked = false, isLate = false;
  std::map<int, int64_t> expectedRewards;  // by data id
};
REGISTER(Popup_GameResult_Fallen)
