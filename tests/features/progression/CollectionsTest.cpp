#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "features/closet/TitleRules.h"
#include "features/progression/collections/CollectionParts.h"
#include "features/progression/idle/IdleRules.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "net/records/Parameters.h"
#include "rules/Maps.h"
#include "server/Subjects.h"
#include "server/accounts.pb.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;

namespace {

constexpr int plaza = 2900001;

int Use(int dataID, int param1) {
  network::UseCashItem request;
  request.set_item_data_id(dataID);
  request.set_param1(param1);
  return Ask(request).status();
}

float StatOf(UnitStat stat) {
  std::vector<float> stats(500);
  StatSource::Call(MyAccount(), stats);
  return stats[size_t(stat)];
}

void RestFor(int minutes) {
  GoTo(plaza);
  Pass(2);
  SkipTime(minutes * 60);
}

TEST(Book, AFoldGetsAllItsCellsAlsoWhenItClosesMeanwhile) {
  Session game;
  auto* fold = Instantiate<Fold>("Fold", SceneCanvas());
  Node* cells = fold->node->Find("Cells");
  cells->Add("Cell");
  std::set<int> filled;
  fold->SetCells(fold->btHeader.Get(), 30, [&](int i, Node&) { filled.insert(i); });
  fold->SetOpen(true);
  fold->SetOpen(false);
  game.Frame();
  EXPECT_LT(filled.size(), 30u);
  fold->SetOpen(true);
  Pass(0.5);
  EXPECT_EQ(filled.size(), 30u);
  EXPECT_EQ(cells->Children().size(), 31u) << "with their template";
}

TEST(Book, ATitleShowsItsFirstOpenStepEvenWhenParentsLoop) {
  Session game;
  const ResourceItem& title = *ResourceItem::Get(cleanPage);
  auto& first = const_cast<ResourceAchievement&>(*ResourceAchievement::Get(blotWiper));
  first.clientParentID = cleanPage;
  EXPECT_EQ(CurrentStepOf(title), &first);
  first.clientParentID = 0;
  AchievementOf(MyAccount(), blotWiper).set_state(GoalState::GOT_REWARD);
  Pass(0.3);
  EXPECT_EQ(CurrentStepOf(title)->id, cleanPage);
}

TEST(Book, TitlesStandUnderTheMapOfTheirGoal) {
  Session game;
  const int before = ClassifyTitles().got;
  Give(cleanPage, 1);
  Pass(0.2);
  const TitleCollection titles = ClassifyTitles();
  EXPECT_EQ(titles.got, before + 1);
  const TitleData wardrobe;
  EXPECT_EQ(std::pair(titles.got, titles.most), std::pair(wardrobe.gotCount, wardrobe.maxCount));
  auto mapOf = [](const Grouping<const ResourceMap*>& groups, int titleID) {
    for (auto& [map, rows] : groups) {
      if (std::ranges::count(rows, ResourceItem::Get(titleID)) > 0) return int(map->id);
    }
    return 0;
  };
  EXPECT_EQ(mapOf(titles.normal, blotWiper), reedBank);
  EXPECT_EQ(mapOf(titles.world, blotWiper), 0);
  EXPECT_EQ(mapOf(titles.world, 2900303), 2000212);
  EXPECT_NE(mapOf(titles.dungeon, 2900311), 0);
}

TEST(Book, SubOptionsComeWithEveryFourthLevel) {
  ResourceItem gear;
  gear.optionInitMinCount = 1;
  gear.optionInitMaxCount = 4;
  for (auto [level, count] : {std::pair{2, 1}, {3, 2}, {6, 2}, {7, 3}, {11, 4}, {30, 4}})
    EXPECT_EQ(SubOptionsAt(gear, level), count) << level;
}

TEST(Book, FoundGearWaitsAndItsRewardMakesStronger) {
  Session game({.as = "beginner"});
  const ResourceItem& gloves = *ResourceItem::Get(fireworkGauntlets);
  EXPECT_FALSE(HasWaitingReward(gloves));
  Give(gloves.id, 1);
  Pass(0.3);
  EXPECT_TRUE(HasWaitingReward(gloves) && EquipmentCollection::HasNew());
  EXPECT_FALSE(IsCollected(gloves));
  const float before = StatOf(UnitStat::ATTACK);
  network::GetAchievementReward claim;
  claim.set_id(gloves.achievementID);
  Ask(claim);
  EXPECT_EQ(StatOf(UnitStat::ATTACK), before + 6);
}

TEST(Book, ASetGivesByItsOwnedTitlesAndTheirPrefixes) {
  Session game({.as = "veteran+collector"});
  const float health = StatOf(UnitStat::HP_PERCENT), attack = StatOf(UnitStat::ATTACK_PERCENT);
  EXPECT_LT(Use(2900551, 1), 0);  // a prefix that is not owned
  Use(2900501, 1);
  EXPECT_EQ(StatOf(UnitStat::HP_PERCENT), health);
  Use(2900610, 1);
  EXPECT_FLOAT_EQ(StatOf(UnitStat::HP_PERCENT), health + 3 + 1);
  EXPECT_EQ(StatOf(UnitStat::ATTACK_PERCENT), attack);  // needs the fourth title
}

TEST(Book, APrefixIsChosenAlsoRightAfterTheOneThatIsWorn) {
  Session game({.as = "veteran+collector"});
  constexpr int title = 2900401, steadfast = 2900501, relentless = 2900551;
  Give(relentless, 1);
  OpenLink("Popup_Conquest_Collection_Monster:" + std::to_string(title));
  TapOn("Popup_Conquest_Collection_Monster/Views/~Prefixes");
  for (int prefix : {relentless, relentless, steadfast}) {
    TapOn("PrefixBox");
    TapOn("Prefixes/~" + std::string(RowOf(prefix).name));
  }
  WaitFor("the last one", [] { return ChosenLook(RecordOf(MyAccount(), title)) == steadfast; });
}

TEST(Book, TheWikiRemembersTheLevel) {
  Session game;
  OpenLink(fmt::format("Popup_WikiItem:{}:{}", lamplightersRobe, inkDyedRobe));
  TapOn("EquipLevelUp");
  PressBack();
  OpenLink(fmt::format("Popup_WikiItem:{}:{}", lamplightersRobe, inkDyedRobe));
  Sees("Popup_WikiItem/~Level 2");
}

TEST(Resting, PushesAddUpOnThePanel) {
  Session game;
  const int64_t before = Owned(ItemIDs::COIN);
  RestFor(2);
  SkipTime(60);
  const ItemList& gathered = MyPlayer::Get()->afkRewardItems;
  auto coins = std::ranges::find(gathered, ItemIDs::COIN, [](auto& item) { return item->data_id(); });
  ASSERT_NE(coins, gathered.end());
  EXPECT_EQ((*coins)->count(), Owned(ItemIDs::COIN) - before);
  EXPECT_EQ((*coins)->count(),
            3 * ExpectAfkRewards(GetCompletedTopConquer(*MyPlayer::Get())->afkAddItems, 100)[0].amount);
  Pass(0.5);
  const Node& panel = Sees("Hud/AFKRewardPanel");
  for (Node* cell : Sees("Hud/tableAFKReward").Children())
    if (cell->IsActive()) EXPECT_LE(cell->GlobalRect().Max().x, panel.GlobalRect().Max().x);
}

TEST(Resting, TheLoadingIndicatorDoesNotOutliveAClaim) {
  Session game;
  RestFor(11);
  OpenLink("Popup_AFK");
  LoseNextReply(network::GetAchievementReward());
  TapOn("dailyRewardCells/Reward#1");
  GameManager::Get().GetPopup("Popup_AFK")->Hide();
  Pass(replyTimeOut);
  EXPECT_FALSE(GameManager::Get().IsLoading());
}

TEST(WayChest, FillsUpToItsLimitAndIsEmptiedOnce) {
  Session game;
  EXPECT_LT(Use(ItemIDs::CONQUER_REWARD, 0), 0);
  OpenLink("Popup_OfflineReward");
  TapOn("Popup_OfflineReward/Info");
  SkipTime(20 * oneHour);
  Pass(2);
  EXPECT_EQ(CountShown("Popup_OfflineChange"), 0);  // a jump of the clock is no idleness
  EXPECT_NEAR(GetOfflineMinutes(), 20 * 60, 1);
  const int64_t before = Owned(ItemIDs::COIN);
  const double expected =
      ExpectOfflineRewards(GetCompletedTopConquer(*MyPlayer::Get())->conquerAddItems, 480)[0].amount;
  EXPECT_GE(Use(ItemIDs::CONQUER_REWARD, 0), 0);
  EXPECT_EQ(double(Owned(ItemIDs::COIN) - before), expected);
  EXPECT_LT(Use(ItemIDs::CONQUER_REWARD, 0), 0);
}

TEST(WayChest, AnUntouchedGameInTownOffersToGoOffline) {
  Session game;
  OpenLink("Popup_OfflineReward");
  TapOn("Popup_OfflineReward/Info");
  CloseScreens();
  int seconds = 0;
  for (; seconds < oneHour && CountShown("Popup_OfflineChange") == 0; seconds += 25) SkipTime(25);
  EXPECT_NEAR(seconds, 1800, 150);
}

TEST(WayChest, WithoutItsRecordItIsEmpty) {
  Session game({.as = "beginner"});
  SkipTime(oneHour);
  EXPECT_EQ(MyAccount().FindItemByDataID(ItemIDs::CONQUER_REWARD), nullptr);
  EXPECT_EQ(GetOfflineMinutes(), 0);
  EXPECT_LT(Use(ItemIDs::CONQUER_REWARD, 0), 0);
}

}  // namespace
