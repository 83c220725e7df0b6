#include <gmock/gmock.h>

#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/Localizer.h"
#include "data/ResourceManager.h"
#include "engine/input/PushInput.h"
#include "features/progression/stats/PassiveStats.h"
#include "features/progression/stats/Popup_StatsInfo_Cell.h"
#include "features/progression/stats/StatRules.h"
#include "net/AchIDs.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/growth.pb.h"
#include "rules/StatGrowth.h"
#include "server/Players.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "shell/BadgeSource.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "ui/lists/UITabBar_Old.h"
#include "units/MyPlayerUnit.h"

namespace {

constexpr int steadyHand = 1001, deepInkwell = 1801001, lightFeet = 2102, secondWind = 1802003, foxMask = 1803005,
              starSand = 1800001;
constexpr int firstLight = 1804101, glare = 1804103, tiger = 1804106, heron = 1804107, highNoon = 1804201,
              broom = 1804190;
const std::string raiseHand = "Popup_Stats_Cell~Attack/Upgrade";

struct Growth : testing::Test {
  Session game;
  Growth() { SetLevel(steadyHand, 13); }

  static int LevelOf(int statID) { return RecordOf(MyAccount(), statID).level(); }
  static void SetLevel(int statID, int level) {
    RecordOf(MyAccount(), statID).set_level(level);
    Pass(0.2);
  }
  static int64_t PriceAt(int level) { return RowOf(steadyHand).levelUpPrice.Get(level); }
  static bool Raises(int statID) {
    network::LevelUpItem request;
    request.set_item_data_id(statID);
    return StatusCode::IsSuccess(Ask(request).status());
  }
};

TEST_F(Growth, APressGathersWholeUnitsOfLevels) {
  const ResourceItem& inkwell = RowOf(deepInkwell);  // 60, 90, 120 ... up to level 51
  const struct {
    int level, unit;
    int64_t goods;
    int passes, count;
    int64_t price;
  } cases[] = {{1, 2, 0, 1, 2, 150}, {1, 2, 419, 2, 2, 150}, {1, 2, 420, 2, 4, 420},     {1, -1, 300, 1, 3, 270},
               {1, -1, 5, 1, 1, 60}, {1, 0, 999, 1, 0, 0},   {50, 10, 9999, 2, 1, 1530}, {51, 1, 9999, 1, 0, 0}};
  for (auto& one : cases) {
    StatBatch batch;
    for (int pass = 0; pass < one.passes; pass++) batch.Add(inkwell, one.level, one.unit, one.goods);
    EXPECT_EQ(std::pair(batch.count, batch.price), std::pair(one.count, one.price)) << &one - cases;
  }
  StatBatch dear{0, INT64_MAX - 30};
  dear.Add(inkwell, 1, 10, INT64_MAX - 1);
  EXPECT_EQ(dear.price, INT64_MAX) << "and does not come round to a price that can be paid";
}

TEST_F(Growth, ATapBuysWhatTheButtonShows) {
  OpenLink("Popup_Stats:3");
  const std::string attack = "Popup_StatsInfo_Cell~Attack/Value", before = TextOf(attack);
  TapOn("TabGold");
  const int64_t coins = Owned(ItemIDs::COIN);
  Sees(raiseHand + "/~" + std::to_string(PriceAt(13)));
  TapOn(raiseHand);
  EXPECT_EQ(std::pair(LevelOf(steadyHand), Owned(ItemIDs::COIN)), std::pair(14, coins - PriceAt(13)));

  DragTo(raiseHand, "Hero", 1);
  EXPECT_EQ(CountSent(network::LevelUpItem()), 1) << "a finger that leaves buys nothing";
  Sees(raiseHand + "/~" + std::to_string(PriceAt(14)));

  TapOn("TabSummary");
  WaitFor("the new attack", [&] { return TextOf(attack) != before; });
}

TEST_F(Growth, ALinkToWhatIsStillLockedLeadsToTheCoins) {
  MyAccount().Player().mutable_public_()->set_level(2);
  Pass(1);
  OpenLink("Popup_Stats:1");  // the screen is kept
  CloseScreens();
  OpenLink("Popup_Stats:2");
  EXPECT_EQ(Sees("Popup_Stats/Pages").Get<UITabBar_Old>()->Selected(), 0);
}

TEST_F(Growth, AFullRowKeepsItsPlaceWhileItIsLookedAt) {
  OpenLink("Popup_Stats:0");
  TapOn("Counts/~Max");
  TapOn(raiseHand);
  WaitFor("the highest level", [] { return LevelOf(steadyHand) == ResourceItem::Get(steadyHand)->maxLevel; });
  Pass(0.5);
  EXPECT_EQ(CountShown("Popup_Stats_Cell/Name~Attack"), 1);
}

TEST_F(Growth, RowsAndRingsUnlockAfterARefusalOrALostReply) {
  for (auto [link, button] : {std::pair("Popup_Stats:0", raiseHand), {"Popup_Stats:2", "WorldStats/LevelUp"}}) {
    SetLevel(firstLight, 1);
    const int sent = CountSent(network::LevelUpItem());
    OpenLink(link);
    if (button != raiseHand) TapOn("WorldStats/LeftArrow");
    RefuseNext(network::LevelUpItem());
    TapOn(button);
    TapOn("Popup_Alert/OK");
    LoseNextReply(network::LevelUpItem());
    TapOn(button);
    TapOn(button);
    EXPECT_EQ(CountSent(network::LevelUpItem()), sent + 2) << "not while one is out";
    Pass(replyTimeOut);
    TapOn(button);
    EXPECT_EQ(CountSent(network::LevelUpItem()), sent + 3);
    CloseScreens();
  }
}

TEST_F(Growth, AHeldStatGoesOnCountingWhenAnotherOneIsLetGo) {
  OpenLink("Popup_Stats:0");
  const Vec2 first = Sees("Popup_Stats_Cell#1/Upgrade").GlobalRect().Center();
  const Vec2 second = Sees("Popup_Stats_Cell#2/Upgrade").GlobalRect().Center();
  auto counted = [] { return std::stoi(TextOf("Popup_Stats_Cell#1/UpgradedLevel").substr(3)); };  // "Lv.12"
  PushTouch(1, TouchPhase::Began, first);
  Pass(2);
  const int before = counted();
  PushTouch(2, TouchPhase::Began, second);
  Pass(0.1);
  PushTouch(2, TouchPhase::Ended, second);
  Pass(0.1);
  EXPECT_GE(counted(), before);
  PushTouch(1, TouchPhase::Ended, first);
  Pass(0.5);
}

TEST_F(Growth, TheScreenAsksUntilItHasItsSheet) {
  for (bool isKeptOpen : {false, true}) {
    RefuseNext(network::GetStats());
    GameManager::Get().ShowPopup("Popup_Stats")->blockHide = isKeptOpen;
    TapOn("Popup_Alert/OK");
    if (!isKeptOpen) SeesNoMore("Popup_Stats");
  }
  Sees(raiseHand);
}

TEST_F(Growth, TheSheetSaysWithWhatOneFights) {
  constexpr int realmField = 2100511;
  for (int map : {0, realmField}) {
    if (map != 0) GoTo(map);
    MyPlayer::Get()->UpdateStats(nullptr);
    Pass(1);
    const auto& lines = ResourceItem::Get(ItemIDs::STAT_INFO)->statGroup;
    const Stats& sheet = MyPlayer::Get()->stats;
    EXPECT_NEAR(GetTotalValue(*lines.Find(UnitStat::HP), sheet), float(MyPlayerUnit::Get()->TUnit().max_hp()), 1)
        << map;
    const EdgePlayer& fighter = *TheServers().rooms.FindPlayer(MyPlayer::Get()->ID());
    const float share = GlobalConstants::GetDefensePercent(fighter.Unit().Stat(UnitStat::DEFENSE));
    EXPECT_NEAR(std::stof(GetDescription(*lines.Find(UnitStat::DEFENSE), sheet).substr(6)), share, 0.1) << map;
  }
}

TEST_F(Growth, LocksHoldOnBothSides) {
  auto isListed = [](int id) { return std::ranges::count(GetStatRows(RowOf(id).group), &RowOf(id)) > 0; };
  EXPECT_FALSE(isListed(secondWind));
  SetLevel(lightFeet, 21);
  const StatList rows = GetStatRows(StatFamily::LEVEL_POINT);
  EXPECT_EQ(std::pair(rows.end()[-2]->id, rows.back()->id), std::pair(secondWind, lightFeet)) << "locked, finished";
  EXPECT_EQ(GetLockReasons(RowOf(secondWind)), "Finish Recovery first.");
  EXPECT_FALSE(Raises(secondWind));

  AchievementOf(MyAccount(), AchIDs::TUTORIAL_ENDED).set_state(GoalState::DOING);
  EXPECT_FALSE(Raises(foxMask));
  EXPECT_NE(GetLockReasons(RowOf(foxMask)), "");
  for (const ResourceItem* mask : ResourceManager::Get().GetItemsByType(ItemType::STAT)) {
    if (mask->group == RowOf(foxMask).group && mask->id != foxMask) SetLevel(mask->id, mask->maxLevel);
  }
  Pass(0.2);
  EXPECT_TRUE(IsOniGemStatUpgradable()) << "also for what is locked";
  AchievementOf(MyAccount(), AchIDs::TUTORIAL_ENDED).set_state(GoalState::COMPLETED);
  EXPECT_TRUE(Raises(foxMask));
}

TEST_F(Growth, CoinsBecomeGemsOnceTheyBuyNothingMore) {
  EXPECT_EQ(GetStatRows(StatFamily::GOLD).front()->type, ItemType::STAT);
  for (int id : {1001, 1002, 1003, 1801001, 1801002, 1801003}) SetLevel(id, RowOf(id).maxLevel);
  EXPECT_EQ(GetStatRows(StatFamily::LEVEL_POINT).front()->type, ItemType::STAT);
  Give(ItemIDs::COIN, 20'000'000);
  Pass(0.2);
  EXPECT_FALSE(IsGoldStatUpgradable());
  const int64_t gems = Owned(ItemIDs::ONI_GEM);
  OpenLink("Popup_Stats:0");
  TapOn("Popup_Stats_Cell~X10000/Create");
  EXPECT_EQ(Owned(ItemIDs::ONI_GEM), gems + 10'000);
}

TEST_F(Growth, ARingHasOneGuardianAndIsResetFromTheOutside) {
  const int64_t sand = Owned(starSand), rubies = Owned(ItemIDs::RUBY);
  EXPECT_FALSE(Raises(tiger)) << "two of three are finished";
  SetLevel(glare, 6);
  EXPECT_TRUE(Raises(tiger));
  EXPECT_FALSE(Raises(heron));
  EXPECT_FALSE(Raises(highNoon));
  EXPECT_TRUE(Raises(tiger) && Raises(tiger) && Raises(highNoon));

  OpenLink("Popup_Stats:2");
  TapOn("LeftArrow");
  TapOn("WorldStats/Reset");
  Sees("~Reset ring 2 first");
  TapOn("RightArrow");
  TapOn("WorldStats/Reset");
  TapOn("Popup_Alert/YesBuy");
  EXPECT_EQ(std::pair(LevelOf(highNoon), Owned(ItemIDs::RUBY)), std::pair(1, rubies - 100));

  Give(broom, 1);
  TapOn("LeftArrow");
  TapOn("WorldStats/Reset");
  EXPECT_EQ(std::tuple(LevelOf(tiger), Owned(broom), Owned(starSand)), std::tuple(1, 0, sand + 3 * 20));
}

TEST_F(Growth, TheDotGoesWithTheLastPoint) {
  constexpr int levelPoints = -8, gems = -25;
  for (int currency : {int(ItemIDs::COIN), gems}) Give(currency, -Owned(currency));
  for (bool hasPoints : {true, false}) {
    Give(levelPoints, (hasPoints ? 1 : 0) - Owned(levelPoints));
    Pass(1);
    EXPECT_EQ(BadgeSource::HasNews("Stats"), hasPoints);
  }
}

TEST_F(Growth, AGuardianIsOnlyChosenAmongTheOthers) {
  for (int finished : {glare, 1805101, 1805102, 1805103}) SetLevel(finished, 6);
  ASSERT_TRUE(Raises(tiger));
  OpenLink("Popup_Stats:2");
  TapOn("WorldStats/LeftArrow");
  TapOn("WorldStats/MainStat");
  TapOn("WorldStatBar/SubTab#2");  // where none is chosen yet, and the middle is selected as well
  while (CountShown("WorldStats/LeftArrow") > 0) TapOn("WorldStats/LeftArrow");
  network::LevelUpItem raise;
  const int before = CountSent(raise);
  TapOn("WorldStats/LevelUp");
  Sees("WorldStats/SelectMainStat");
  EXPECT_EQ(CountSent(raise), before);
}

TEST_F(Growth, AThumbThatStillRaisesChoosesNoGuardian) {
  SetLevel(glare, 6);
  OpenLink("Popup_Stats:2");
  TapOn("WorldStats/LeftArrow");
  const Vec2 raise = Sees("WorldStats/LevelUp").GlobalRect().Center();
  PushTap(Sees("WorldStats/MainStat").GlobalRect().Center());
  Pass(0.1);
  PushTap(raise);
  Pass(0.5);
  EXPECT_FALSE(IsSwitchedOff("WorldStats/LevelUp"));
  EXPECT_EQ(LevelOf(tiger), 1);
}

TEST_F(Growth, OwnedItemsAddUpWithPercentagesLast) {
  for (network::TItem& item : *MyAccount().Player().mutable_private_bag()->mutable_items()) {
    const ResourceItem* row = GetData(item);
    if (row && row->type == ItemType::STAT && !IsBoughtStat(*row)) item.set_count(0);  // relics and collections
  }
  RecordOf(MyAccount(), steadyHand).set_count(3);
  RecordOf(MyAccount(), firstLight).set_until_at(1);
  RecordOf(MyAccount(), heron).set_count(0);  // used up
  SetLevel(tiger, 2);
  const auto totals = SumPassiveStats(ItemType::STAT).totals;
  EXPECT_THAT(totals, testing::Contains(std::pair(UnitStat::ATTACK, 3 * 24.0f)));
  EXPECT_TRUE(
      std::ranges::is_partitioned(totals, [](auto& one) { return !GlobalConstants::IsStatPercent(one.first); }));
  EXPECT_EQ(SumPassiveStats(ItemType::STAT, Tag::MAIN).ownedCount, 9);
}

TEST_F(Growth, ALineByKeyExplainsItsMultipliers) {
  OpenLink("Popup_Stats:3");
  Sees("Popup_StatsInfo_Cell~Attack");
  auto& line = *GameManager::Get().GetPopup("Popup_Stats")->node->GetInChildren<Popup_StatsInfo_Cell>();
  auto value = [&] { return line.node->Find<Label>("Value")->Text(); };
  line.Initialize("HP", {}, 12.5f, 0);
  EXPECT_EQ(value(), "12.5%");
  line.Initialize("HP", 300, 1.5f, 0, {{"MP", 2}});
  EXPECT_EQ(line.Help(), "Health :  100\nHP_PERCENT_ADD : 50%\nMana : 100%");
  line.Initialize("HP", 1, {}, 0, {{"MP", 1.15f}, {"ATTACK", -1}});
  EXPECT_EQ(line.Help(), "Mana : 15%\nAttack");
  line.Initialize("MOVE_SPEED", -1, -0.2f, 0);
  EXPECT_TRUE(value() == "0" && line.Help().ends_with("-100%")) << line.Help();
  line.Initialize("ELEMENT_WIND", 4, {}, 0);
  EXPECT_TRUE(line.node->Find<Image>("Icon")->picture && line.Help() == LOr("ELEMENT_WIND_DESC", ""));
}

TEST(GrowthOfABeginner, WorldStatsSayWhenTheyOpen) {
  Session game({.as = "beginner"});
  OpenLink("Popup_Stats");
  TapOn("TabWorld");
  Sees("~open at level 20");
  EXPECT_EQ(GetLockReasons(RowOf(1801002)), "From level 10");
  Sees(raiseHand);
}

}  // namespace
