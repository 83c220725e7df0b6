// What the ladder's lobby leads to: the tiers and what they pay, the daily reward, the log, the skills.
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "core/Parse.h"
#include "core/RankingIDs.h"
#include "core/RoomMode.h"
#include "core/TimeTexts.h"
#include "data/ResourceManager.h"
#include "features/ranking/LadderRules.h"
#include "features/ranking/boards/Cell_PlaceReward.h"
#include "features/social/players/Players.h"
#include "net/messages/rankings.pb.h"
#include "net/records/Rankings.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"
#include "units/controls/FieldButtons.h"

namespace {

// The highest first
std::vector<const ItemRank*> Tiers() {
  // The pointers lead into the ladder's own row, so the list can be copied freely into cell
  // functions. Without a season row it is empty, and the tables built from it have no rows.
  std::vector<const ItemRank*> tiers;
  if (const ResourceItem* ladder = DuelLadder::Season().row) {
    for (const ItemRank& tier : ladder->ranks) tiers.push_back(&tier);
  }
  // Stable, so tiers of equal level keep the order they have in the row.
  std::ranges::stable_sort(tiers, std::greater(), &ItemRank::level);
  return tiers;
}

AddItems DailyRewardOf(int level) {
  const ResourceItem* daily = ResourceItem::Get(ItemIDs::RANK_HONOR_DAILY_REWARD);
  if (!daily) return {};
  // Searched from the back: if two groups have the same level, the one listed last counts. A level
  // without a group gives an empty reward.
  auto groups = daily->addItemGroups | std::views::reverse;
  auto group = std::ranges::find(groups, level, &AddItemGroup::level);
  return group == groups.end() ? AddItems() : group->addItems;
}

const ResourceItem* BoardWithRewards() {
  auto& boards = ResourceManager::Get().GetItemsByType(ItemType::RANKING);
  // Takes the first ranking item with this rankingID, or null if there is none. Refresh turns null
  // into a table without rows.
  auto first = std::ranges::find(boards, RankingIDs::RANK_HONOR, &ResourceItem::rankingID);
  return first == boards.end() ? nullptr : *first;
}

void ShowTier(Node& cell, const ItemRank& tier) {
  cell.Find<Image>("TierIcon")->SetPicture(tier.sprite.Get());
  cell.Find<Label>("Tier")->SetText(tier.name);
}

}  // namespace

// Three tables about the season's ladder: the points each tier needs, what each tier pays per
// season and per day, and what each place pays. The tables are built from local data; only the
// player's own place comes from a request, and it counts as 0 until the answer is in.
class Popup_RankHonor_TierInfo : public UIPopup {
  FIELDS(UIPopup, tab, tableCondition, tableTierRewards, tableRankRewards)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // Token "2" selects tab 2; a missing or unreadable token selects tab 0.
    tab->SetSelected(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0));
  }

  void Started() override {
    UIPopup::Started();
    const ResourceItem* board = Ladder::Board();
    // Without a board there is nothing to ask for. Refresh doesn't depend on this, so the tables
    // can still be filled, with myRanking at 0.
    if (!board) return;
    network::GetRankings request;
    request.set_type(board->rankingID);
    request.set_weekly(board->ContainsTag(Tag::WEEKLY));
    // While the ladder can't be played, the request names the season by number, carried in the day
    // field.
    if (!DuelLadder::Playable()) request.set_day(DuelLadder::Season().number);
    GetRankings(this, request,
                [this](auto&, const network::GetRankings::Result& result) { myRanking = result.my_rank(); });
  }

  void Refresh() override {
    const std::vector<const ItemRank*> tiers = Tiers();
    // Shared start of a tier's row: draws the tier, marks it if it is the player's, and returns it
    // so the caller can add the prizes. The list is captured by value because rows are drawn after
    // Refresh has returned; the returned reference points into the ladder's row, not into that
    // copy.
    auto show = [tiers, mine = GetRank(Ladder::RankPoint())](int row, Node& cell) -> const ItemRank& {
      ShowTier(cell, *At(tiers, row));
      // Tiers are compared by level. A player without a tier has none marked.
      cell.Find("Selected")->SetActive(mine && mine->level == At(tiers, row)->level);
      return *At(tiers, row);
    };
    tableCondition->Initialize(this, int(tiers.size()), [tiers](int row, Node& cell) {
      const ItemRank& tier = *At(tiers, row);
      ShowTier(cell, tier);
      cell.Find("Selected")->SetActive(false);
      // A tier from 1000 to 1199 shows both bounds. INT_MAX stands for no upper bound, so the
      // highest range ends after the " ~ ".
      cell.Find<Label>("Point")->SetText(L("GreaterThanOrEqualTo_F", tier.minScore) + " ~ " +
                                         (tier.maxScore < INT_MAX ? L("LessThanOrEqualTo_F", tier.maxScore) : ""));
    });
    tableTierRewards->Initialize(this, int(tiers.size()), [show](int row, Node& cell) {
      const ItemRank& tier = show(row, cell);
      ShowPrizes(*cell.Find<RewardRow>("Season"), tier.rankAddItems);
      ShowPrizes(*cell.Find<RewardRow>("Daily"), DailyRewardOf(tier.level));
    });
    const ResourceItem* board = BoardWithRewards();
    // With no board the count is 0, so the cell function, which dereferences board, has no row to
    // run for. It reads myRanking through this at the time a row is drawn, not a copy from when
    // the table was set up.
    tableRankRewards->Initialize(this, board ? int(board->addItemGroups.size()) : 0,
                                 [this, board](int row, Cell_PlaceReward& cell) { cell.Show(*board, row, myRanking); });
  }

 private:
  Ref<UITabBar_Old> tab;
  Ref<UITableView> tableCondition, tableTierRewards, tableRankRewards;
  int myRanking = 0;
};
REGISTER(Popup_RankHonor_TierInfo)

class Popup_RankHonor_DailyReward : public UIPopup {
  FIELDS(UIPopup, cellNow, cellNext, txtClaim)
 public:
  void Refresh() override {
    const ItemRank* mine = GetRank(Ladder::RankPoint());
    // A player without a tier sees the reward of level 1 as the current one and that of level 2 as
    // the next, while the claim text shows "-" for the name.
    const int level = mine ? mine->level : 1;
    Show(*cellNow, level);
    Show(*cellNext, level + 1);
    txtClaim->SetText(L("Popup_RankHonor_DailyReward_Content_Claim", mine ? std::string(mine->name) : "-"));
  }

  void OnOK() override {
    // The reward is claimed by using the daily reward item; the base then handles the OK as for
    // other popups.
    UseItemButton::UseItem(ResourceItem::Get(ItemIDs::RANK_HONOR_DAILY_REWARD), {});
    UIPopup::OnOK();
  }

 private:
  static void Show(Node& cell, int level) {
    const std::vector<const ItemRank*> tiers = Tiers();
    auto tier = std::ranges::find(tiers, level, &ItemRank::level);
    const AddItems reward = DailyRewardOf(level);
    // A cell needs both a tier of that level and a reward for it. At the highest tier, level + 1
    // finds no tier, so the cell for the next reward disappears.
    cell.SetActive(tier != tiers.end() && reward.Count() > 0);
    // Has to come before the next line: for a hidden cell, tier may be the end of the list and
    // must not be dereferenced.
    if (!cell.IsActiveSelf()) return;
    cell.Find<Image>("TierIcon")->SetPicture((*tier)->sprite.Get());
    constexpr int mostShown = 2;
    // Only the first two rewards fit the cell; further ones are left out without a sign.
    cell.GetInChildren<RewardRow>()->Show(reward.Values() | std::views::take(mostShown));
  }

  Ref<Node> cellNow, cellNext;
  Ref<Label> txtClaim;
};
REGISTER(Popup_RankHonor_DailyReward)

class Popup_RankHonor_Logs : public UIPopup {
  FIELDS(UIPopup, tableLogs)
 public:
  void Started() override {
    UIPopup::Started();
    // Nothing but the frame shows until the matches are in. The answer turns the content on, and a
    // failed request closes the popup, so the empty state doesn't last.
    SetContentActive(false);
    auto request = About<network::GetMatches>(MyPlayer::Get()->ID());
    request.set_mode(RoomMode::RANK_HONOR);
    auto show = [this](const network::GetMatches::Result& result) {
      // Copied into the member because the cell and tap functions read it long after the result
      // has gone.
      matches.assign(result.matches().begin(), result.matches().end());
      SetContentActive(true);
      tableLogs->Initialize(
          this, int(matches.size()), [this](int row, Node& cell) { Show(At(matches, row), cell); },
          [this](int row) {
            const network::TMatch& match = At(matches, row);
            // A tap opens the opponent: the home side if the player attacked, otherwise the away
            // side.
            ShowPlayerInfo(IsAttack(match) ? match.home_player_id() : match.away_player_id());
          });
    };
    Load(this, request, show, {.failed = [this] { Hide(); }, .tellsLoss = true});
  }

 private:
  // The attacker is the away side of a match, so the player attacked if that id is theirs. Every
  // choice of side in this popup rests on this test.
  static bool IsAttack(const network::TMatch& match) { return match.away_player_id() == MyPlayer::Get()->ID(); }

  static void Show(const network::TMatch& match, Node& cell) {
    const bool isAttack = IsAttack(match), hasWon = HasWon(match, MyPlayer::Get()->ID());
    cell.Find("Win")->SetActive(hasWon);
    cell.Find("Lose")->SetActive(!hasWon);
    cell.Find("Offence")->SetActive(isAttack);
    cell.Find("Defense")->SetActive(!isAttack);
    // The player's own side: points after the match less points before it. Going from 1185 to 1200
    // gives 15, from 1200 to 1190 gives -10; AttachSign makes the text.
    const float change = isAttack ? float(match.away_player_rank_point()) - float(match.away_player_prev_rank_point())
                                  : float(match.home_player_rank_point()) - float(match.home_player_prev_rank_point());
    cell.Find<Label>("Type")->SetText(
        L(isAttack ? "Popup_RankHonor_Logs_Content_OffencePoint" : "Popup_RankHonor_Logs_Content_DefensePoint",
          Utility::AttachSign(change)));
    cell.Find<Label>("Time")->SetText(
        Utility::ToPrettyFormatAgo(int64_t(worldClock.ServerTime()) - match.created_at()));

    // From here on the opponent is shown, hence the opposite side from the one above. These are
    // the points held before the match, and the tier picture follows from them too.
    const int point = isAttack ? match.home_player_prev_rank_point() : match.away_player_prev_rank_point();
    cell.Find<Image>("Icon")->SetPicture(
        GetCharacterIcon(isAttack ? match.home_player_avatar() : match.away_player_avatar()));
    cell.Find<Label>("Name")->SetLiteralText(isAttack ? match.home_player_name() : match.away_player_name());
    cell.Find<Image>("Tier")->SetPicture(GetTierSprite(point));
    cell.Find<Label>("Point")->SetLiteralText(std::to_string(point));
  }

  Ref<UITableView> tableLogs;
  // Backs the rows of tableLogs; a row number is an index into it, so the table has to be
  // initialized again whenever it changes.
  std::vector<network::TMatch> matches;
};
REGISTER(Popup_RankHonor_Logs)

class Popup_RankHonor_Skill : public UIPopup {
  FIELDS(UIPopup, goSkills)
  REDRAWS_ON(MY_PLAYER_ITEM_UPDATED)
 public:
  void Refresh() override {
    auto& skills = ResourceManager::Get().GetItemsByTag(Tag::RANK_HONOR_SKILL_ITEM);
    // The whole list is rebuilt on each refresh. Item updates trigger one, so the counts follow
    // when a skill is used or gained.
    goSkills->Initialize(skills, [](const ResourceItem* const& skill, Node& cell) {
      cell.Find<Image>("Icon")->SetPicture(GetIcon(*skill));
      cell.Find<Label>("Name")->SetText(Utility::SFormat("{0} <size=35><color=#fff>(x{1})</color></size>", skill->name,
                                                         MyPlayer::Get()->GetOrCreateItem(skill->id)->count()));
      cell.Find<Label>("Desc")->SetText(skill->desc);
    });
  }

 private:
  Ref<GameObjectGenerator> goSkills;
};
REGISTER(Popup_RankHonor_Skill)
