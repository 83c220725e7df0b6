/*
 * Puts orbs, merging, the seal tree and relics through their rules, with a fresh Session as the
 * ground of each test. Some tests send requests with Ask and judge the status, then read stats and
 * counts straight from the account; others open a screen with OpenLink and tap through it. Both
 * ways act on the same account, so a stock set with Give decides what a screen shows. Where a test
 * changes the account and then reads the player's own items or a screen, Pass has to run in
 * between, or the old state may still be seen.
 */
#include <gmock/gmock.h>

#include "core/ItemIDs.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/input/PushInput.h"
#include "engine/storage/PreferenceStore.h"
#include "features/realm/MergeRules.h"
#include "features/realm/orbs/OrbRules.h"
#include "features/realm/relics/RelicRules.h"
#include "features/realm/tree/TreeRules.h"
#include "game/tour/RealmSteps.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"
#include "server/model/Slots.h"
#include "shell/player/MyPlayer.h"
#include "tests/Changed.h"
#include "tests/Playing.h"

using namespace RealmItems;
using testing::HasSubstr;

namespace {

// Worked out afresh from the account on every call, so a test must save the value before a step if
// it wants to compare.
float Stat(UnitStat stat) { return StatsOf(MyAccount())[size_t(stat)]; }

// Zero counts as success too; only a negative status is a refusal.
bool Works(int status) { return status >= 0; }

// One request serves several uses. With an orb as item and a ring as target, param1 is the socket,
// counted from zero. With the ring itself as item and no target, param1 picks an action on the
// ring: 4 takes the orb out and leaves it in the stock.
int UseOrb(int64_t item, int64_t target, int param1) {
  network::UseCashItem request;
  request.set_item_id(item);
  request.set_target_item_id(target);
  request.set_param1(param1);
  return Ask(request).status();
}

}  // namespace

// Refusals come first, while the ring still holds its orb: socket 0 is occupied and socket 3 does
// not exist. Then the orb goes out and in again, and both its level and the attack must return to
// what they were at the start.
TEST(Orbs, CountWhileSetAndKeepTheirValueWhenExtracted) {
  Session game;
  const int64_t id = GetRingWithOrb();
  Wear(MyAccount(), OwnedItem(MyAccount(), id));
  const int level = OwnedItem(MyAccount(), id).option().orbs(0).level();
  const float attack = Stat(UnitStat::ATTACK);
  EXPECT_FALSE(Works(UseOrb(IdOfOwned(dimMoss), id, 0))) << "taken";
  EXPECT_FALSE(Works(UseOrb(IdOfOwned(dimMoss), id, 3))) << "no such socket";
  // Brings the stock to exactly one chisel, whatever the account began with. One is refused and a
  // second makes the same request work, so the price is two.
  Give(chisel, 1 - Owned(chisel));
  EXPECT_FALSE(Works(UseOrb(id, 0, 4))) << "too poor";
  Give(chisel, 1);
  ASSERT_TRUE(Works(UseOrb(id, 0, 4)));
  EXPECT_LT(Stat(UnitStat::ATTACK), attack);
  EXPECT_TRUE(IsExtracted(RecordOf(MyAccount(), cutDimEmber)));
  ASSERT_TRUE(Works(UseOrb(IdOfOwned(cutDimEmber), id, 0)));
  EXPECT_EQ(OwnedItem(MyAccount(), id).option().orbs(0).level(), level);
  // Compared without tolerance, because the same orb in the same socket has to give the very same
  // attack.
  EXPECT_EQ(Stat(UnitStat::ATTACK), attack);
  ASSERT_TRUE(Works(UseOrb(id, 0, 7)));
  EXPECT_EQ(Owned(cutDimEmber), 0);
}

// A merge takes three orbs, so the quantity follows from the orbs put in, rounded up: four moss
// mean two merges with two places still empty, and AutoSelect fills these with moss up to six.
TEST(Orbs, CellsAreFilledFirstWithWhatTheyHold) {
  Session game;  // with six of each dim orb
  const ItemPtr moss = MyPlayer::Get()->GetItemByDataID(dimMoss);
  OrbMerge merge;
  EXPECT_EQ(merge.MaxBundleCount(), 0);
  for (int i = 0; i < 4; i++) merge.Register(*moss);
  EXPECT_EQ(merge.Quantity(), 2);
  EXPECT_FALSE(merge.AreCellsEven());
  merge.AutoSelect();
  EXPECT_EQ(merge.Registered(moss->id()), 6);
  merge.Register(*moss);
  EXPECT_EQ(merge.TotalRegistered(), 6) << "there is no seventh";
  // The quantity stops at 99. That would need 297 orbs, so AutoSelect takes the whole stock of 18.
  // Going back to two merges keeps six, and these are the moss that were registered first.
  merge.SetQuantity(500);
  merge.AutoSelect();
  EXPECT_EQ(merge.Quantity(), 99);
  EXPECT_EQ(merge.TotalRegistered(), 18);
  merge.SetQuantity(2);
  EXPECT_EQ(merge.SelectedIDs(), std::vector(6, moss->id())) << "the last ones go first";
}

// A grade or type of 0 sets no limit. With both given, the list shrinks to the orbs that match the
// two of them.
TEST(Orbs, AreOfferedByGradeAndType) {
  constexpr int clearEmber = 2500021;
  Session game;
  Give(clearEmber, 1);
  Pass(0.3);
  auto offered = [](int grade, int type) {
    std::vector<int> ids;
    for (const ItemPtr& orb : GetSettableOrbs(grade, type)) ids.push_back(orb->data_id());
    return ids;
  };
  const ResourceItem& moss = *ResourceItem::Get(dimMoss);
  EXPECT_EQ(offered(0, 0).front(), clearEmber) << "the best first";
  EXPECT_EQ(offered(moss.grade + 1, 0), (std::vector{clearEmber, clearEmber + 1, clearEmber + 2}));
  EXPECT_EQ(offered(moss.grade, moss.orbType), std::vector{dimMoss});
}

// The cells are one star and two embers. Three stars would last for three merges, but five embers
// divided by two cells give only two, and the smaller number wins. Two merges then take 2 stars
// and 4 embers, leaving one of each.
TEST(Orbs, OfEachGroupAsManyAreTakenAsItHasCells) {
  constexpr int clearEmber = 2500021, clearMoss = 2500022, clearRain = 2500023, clearStar = 2500024;
  Session game;
  // Moss and rain are emptied so that nothing else of this grade can slip into the cells. The
  // first pair is written out because the braces after it take their type from it.
  for (auto [orb, count] : {std::pair(clearEmber, 5), {clearMoss, 0}, {clearRain, 0}, {clearStar, 3}})
    RecordOf(MyAccount(), orb).set_count(count);
  Pass(0.3);
  OrbMerge merge;
  for (int orb : {clearStar, clearEmber, clearEmber}) merge.Register(*MyPlayer::Get()->GetItemByDataID(orb));
  EXPECT_EQ(merge.MaxBundleCount(), 2) << "three stars would do, five embers are two for each of their cells";
  merge.SetQuantity(2);
  merge.AutoSelect();
  EXPECT_EQ(merge.Registered(MyPlayer::Get()->GetItemByDataID(clearStar)->id()), 2);
  EXPECT_EQ(merge.Registered(MyPlayer::Get()->GetItemByDataID(clearEmber)->id()), 4);
}

// Weights are turned into percentages of their sum, here 40 for grade 2 and 60 for grade 3. Dust
// has no weights, and the chance must then be 0 instead of the result of a division by zero.
TEST(Merging, ChancesGoByWeightAndNoWeightDividesNothing) {
  Session game;
  EXPECT_EQ(GetSpecialChance(*MergeBook(Tag::CRAFT_ORB).Recipe(1)), 10);
  const MergeBook seals(Tag::CRAFT_SEAL);
  EXPECT_EQ(GetChancesByGrade(*seals.Recipe(2, 3)), (std::vector<std::pair<int, float>>{{2, 40}, {3, 60}}));
  EXPECT_EQ(seals.Recipe(2, 3)->sealType, 3);
  EXPECT_FALSE(seals.Recipe(3, 1));
  EXPECT_EQ(GetSpecialChance(*ResourceItem::Get(dust)), 0);
}

// The same merge is tried three times on one open screen: refused, left without a reply, and at
// last answered. The first two must not leave the button or the cells in a state that blocks the
// third.
TEST(Merging, OrbsCanBeMergedAgainAfterARefusalAndALostReply) {
  Session game;
  OpenLink("Popup_MergeOrb");
  auto merge = [] {
    TapOn("Popup_MergeOrb/Merge");
    TapOn("Popup_Alert/Yes");
  };
  FillOrbCells();
  // Has to be set before the tap, since it applies to the next request of this kind.
  RefuseNext(network::CreateItem());
  merge();
  TapOn("Popup_Alert/OK");
  LoseNextReply(network::CreateItem());
  merge();
  // Waits a second beyond the time limit, so that the screen has surely given up on the lost
  // reply.
  Pass(replyTimeOut + 1);
  merge();
  Sees("Popup_GotItems_Simple");
  EXPECT_EQ(Owned(dimEmber), 0);
}

TEST(Merging, SealsGoInWholeBundlesAlsoAfterALostReply) {
  Session game;
  OpenLink("Popup_MergeSeal");
  for (int owned : {11, 12}) {
    // Eleven is no multiple of three and twelve is, so after SelectAll the button may be pressed
    // only with twelve.
    MyAccount().FindItemByDataID(clayBlade)->set_count(owned);
    Pass(0.3);
    TapOn("SelectAll");
    EXPECT_EQ(IsSwitchedOff("Popup_MergeSeal/Merge"), owned == 11) << "a seal goes in whole";
    TapOn("DeleteAll");
  }
  // Each tap adds one seal: the button is on at 3 and 6 and off at 1, 2, 4 and 5.
  for (int count = 1; count <= 6; count++) {
    TapOn("TableMaterials/Seal#1");
    EXPECT_EQ(IsSwitchedOff("Popup_MergeSeal/Merge"), count % 3 != 0) << count;
  }
  LoseNextReply(network::CreateItem());
  TapOn("Popup_MergeSeal/Merge");
  TapOn("Popup_Alert/YesBuy");
  Pass(replyTimeOut);
  // Starts from empty cells, so that three taps make one whole bundle whatever the unanswered
  // merge left behind.
  TapOn("DeleteAll");
  for (int count = 0; count < 3; count++) TapOn("TableMaterials/Seal#1");
  TapOn("Popup_MergeSeal/Merge");
  TapOn("Popup_Alert/YesBuy");
  Sees("Popup_GotItems_Simple");
}

// A bough stays locked until its leaves are filled, and the leaves give nothing until the bough
// holds a seal as well. The defense is therefore checked twice: unchanged after the leaves, at
// least 6 higher after the bough.
TEST(RealmTree, IsLitFromTheLeavesAndASealCountsWithItsParent) {
  Session game;
  const float defense = Stat(UnitStat::DEFENSE);
  EXPECT_FALSE(Works(SetSeal(bronzeShell, shellBough))) << "locked";
  EXPECT_FALSE(Works(SetSeal(clayBlade, shellBough + 2))) << "of another type";
  for (int leaf : {2, 3}) ASSERT_TRUE(Works(SetSeal(clayShell, shellBough + leaf)));
  EXPECT_EQ(Stat(UnitStat::DEFENSE), defense);
  // The flag separates effects that still wait from those that count: +6 stands under false while
  // the bough is empty and under true once it is filled.
  EXPECT_THAT(GetNodeEffectsText(GetRealmPages()[1], false), HasSubstr("+6"));
  // The bough is open by now, so this refusal can only come from the grade, not from the lock
  // tested above.
  EXPECT_FALSE(Works(SetSeal(clayShell, shellBough))) << "of too low a grade";
  ASSERT_TRUE(Works(SetSeal(bronzeShell, shellBough)));
  EXPECT_GE(Stat(UnitStat::DEFENSE), defense + 6);
  EXPECT_THAT(GetNodeEffectsText(GetRealmPages()[1], true), HasSubstr("+6"));

  // Takes away every point that is left. Filling an empty place then fails, while replacing the
  // seal in leaf 2 still works and puts the old clay seal back into the stock.
  Give(ItemIDs::REALM_LEVEL_POINT, -Owned(ItemIDs::REALM_LEVEL_POINT));
  const int64_t clay = Owned(clayShell);
  EXPECT_FALSE(Works(SetSeal(clayShell + 1, shellBough + 11))) << "no points";
  EXPECT_TRUE(Works(SetSeal(bronzeShell, shellBough + 2))) << "a change is free";
  EXPECT_EQ(Owned(clayShell), clay + 1);
}

// Grade 0 lists seals of every grade, from jade down to clay, while grade 1 leaves only clay. A
// leaf accepts grade 1 and up, a bough needs at least 2.
TEST(RealmTree, OffersTheSealsThatFitTheBestFirst) {
  Session game;
  constexpr int jadeShell = 2501032;
  const ResourceItem &bough = *ResourceItem::Get(shellBough), &leaf = *ResourceItem::Get(shellBough + 2);
  auto offered = [](const ResourceItem& node, int grade) {
    std::vector<int> ids;
    for (const ItemPtr& seal : GetFittingSeals(node, grade)) ids.push_back(seal->data_id());
    return ids;
  };
  EXPECT_EQ(offered(leaf, 0), (std::vector{jadeShell, bronzeShell, clayShell}));
  EXPECT_EQ(offered(leaf, 1), std::vector{clayShell});
  EXPECT_EQ(std::pair(GetMinimumSealGrade(leaf), GetMinimumSealGrade(bough)), std::pair(1, 2));
  auto lit = [&] { return CountFamilies(GetRealmPages()[1])[leaf.subGroup].registered; };
  const int before = lit();
  ASSERT_TRUE(Works(SetSeal(clayShell, leaf.id)));
  Pass(0.2);
  EXPECT_EQ(lit(), before + 1);
}

// The list runs from best to lowest, jade, bronze, clay, so the third entry is like the clay seal
// already in the node and the first is a real change. A new seal in the stock would shift these
// numbers.
TEST(RealmTree, DoesNotOfferToChangeASealForItsLike) {
  Session game;
  ASSERT_TRUE(Works(SetSeal(clayShell, shellBough + 2)));
  OpenLink("Popup_RealmNode");
  TapOn("Middle2/Knot");
  TapOn("SealTable/Fitting#3");
  SeesNoMore("Btn_Node");
  TapOn("SealTable/Fitting#1");
  Sees("Btn_Node");
}

// The panel's place is measured after a second, when its movement has ended, and must be the same
// in landscape and in portrait.
TEST(RealmTree, ATurnedPhoneLeavesThePanelInItsPlace) {
  Session game;
  OpenLink("Popup_RealmNode");
  auto away = [] { return Sees("Popup_RealmNode/NodeInfo").Position().x; };
  TapOn("Popup_RealmNode/Left1");
  Pass(1);
  const float before = away();
  for (auto [width, height] : {std::pair(1280, 720), {720, 1280}}) {
    Resize(width, height);
    Pass(0.2);
    EXPECT_EQ(away(), before) << width;
  }
}

// The heart needs its boughs lit before it takes a seal, and only then does NextPage lead on. On
// the second page the bough has two visible leaves, and filling these two must be enough to go
// further.
TEST(RealmTree, ItsHeartOpensTheNextPageWhereHiddenPlacesDoNotCount) {
  Session game;
  OpenLink("Popup_RealmNode");
  TapOn("NextPage");
  Sees("~Light the heart");
  auto lightBough = [](int bough, int leaves, int leafSeal) {
    // ASSERT_TRUE returns only from this lambda, not from the test, and compiles only as long as
    // the lambda returns nothing.
    for (int leaf = 1; leaf <= leaves; leaf++) ASSERT_TRUE(Works(SetSeal(leafSeal, bough + leaf)));
  };
  for (int type : {2, 3}) {
    // Seal numbers rise by one per type and by ten per grade. For type 2 the leaves core + 21 to
    // core + 23 take clayBlade + 1, and the bough core + 20 takes clayBlade + 11.
    lightBough(core + 10 * type, 3, clayBlade - 1 + type);
    ASSERT_TRUE(Works(SetSeal(clayBlade + 9 + type, core + 10 * type)));
  }
  ASSERT_TRUE(Works(SetSeal(claySun, core)));
  lightBough(core + 110, 2, clayBlade + 10);
  TapOn("NextPage");
  SeesNoMore("Left3");
  TapOn("Left/Knot");
  Sees("NodeInfo/~Blade Bough");
}

TEST(RealmTree, BeginsAnewWhenThePageThatWasLastOpenIsGone) {
  Session game;
  // Must be stored before the screen opens, because the screen picks its first page from it. There
  // is no page 99.
  Preferences().SetInt("CHAIN_1_realmNodePage", 99);
  OpenLink("Popup_RealmNode");
  Sees("Left/Knot");
}

// Opening a node moves the tree. Closing after a second node must go back to the view from before
// the first one, not to the view between the two.
TEST(RealmTree, ComesBackCentredFromASecondNode) {
  Session game;
  OpenLink("Popup_RealmNode");
  Pass(1);
  const Vec2 before = Sees("Core").GlobalPosition();
  TapOn("Left/Knot");
  Pass(1);
  Node& second = Sees("Left3/Knot");
  second.GetInParents<ScrollRectEx>()->ScrollTo(second);  // from below the sheet of the first
  TapOn("Left3/Knot");
  Pass(1);
  TapOn("Btn_Close");
  SeesNoMore("NodeInfo");
  EXPECT_NEAR(Sees("Core").GlobalPosition().x, before.x, 1);
  EXPECT_NEAR(Sees("Core").GlobalPosition().y, before.y, 1);
}

// One leaf from each side is opened, and both must come to rest at the same point, within one
// unit, although they lie far apart in the tree.
TEST(RealmTree, BringsEveryNodeToTheSamePlaceAlsoOnAPhonesSide) {
  Session game;
  Resize(1280, 720);
  OpenLink("Popup_RealmNode");
  std::vector<Vec2> places;
  for (const std::string leaf : {"Left3", "Right3"}) {
    TapOn(leaf + "/Knot");
    Pass(1);
    places.push_back(Sees(leaf).GlobalPosition());
    TapOn("Btn_Close");
    SeesNoMore("NodeInfo");
  }
  EXPECT_LT(Distance(places[0], places[1]), 1);
}

// The fingers start 100 to each side of the core and end at 150, so their distance grows from 200
// to 300 and the tree by 1.5. Their middle stays on the core, and the gap between two nodes serves
// as the measure.
TEST(RealmTree, GrowsBetweenTwoFingers) {
  Session game;
  OpenLink("Popup_RealmNode");
  Pass(1);
  auto width = [] { return Distance(Sees("Core").GlobalPosition(), Sees("Middle").GlobalPosition()); };
  const float before = width();
  const Vec2 middle = Sees("Core").GlobalPosition();
  for (auto [phase, apart] : {std::pair(TouchPhase::Began, 100.f), {TouchPhase::Held, 150}, {TouchPhase::Ended, 150}}) {
    PushTouch(1, phase, middle - Vec2{apart, 0});
    PushTouch(2, phase, middle + Vec2{apart, 0});
    Pass(0.1);
  }
  EXPECT_NEAR(width() / before, 1.5, 0.05);
}

// Awakening swaps the form within its line, so the number of lines stays 5 and the same relic
// can't be awakened twice.
TEST(Relics, AwakeningReplacesTheFormAndCopiesTurnToDust) {
  constexpr int singingBell = 2503113;
  Session game;
  auto awaken = [](int relic) {
    network::CreateItem request;
    request.set_item_data_id(ResourceItem::Get(relic)->recipeID);
    request.set_cnt(1);
    return Works(Ask(request).status());
  };
  const float health = Stat(UnitStat::HP);
  const size_t lines = GetOwnedRelics().size();
  EXPECT_EQ(lines, 5);
  EXPECT_FALSE(awaken(buriedBell));
  ASSERT_TRUE(awaken(buriedVase));
  EXPECT_FALSE(awaken(buriedVase));
  EXPECT_NEAR(Stat(UnitStat::HP), health + 15, 10);
  Give(buriedVase, 2);
  Give(singingBell, 1);  // takes the place of a lower form
  // Of 600 dust, awakening costs 100. The two spare vases bring 10 each and the bell form that is
  // replaced another 10, which leaves 530.
  EXPECT_EQ(Owned(dust), 600 - 100 + 20 + 10);
  EXPECT_EQ(GetOwnedRelics().size(), lines);
  EXPECT_EQ(GetOwnedRelics()[1]->data_id(), wakingVase);
  // The list is sorted by this field, so a value of 99 moves the vase from second place to the
  // end.
  const Changed order(ResourceItem::Get(wakingVase)->order, 99);
  EXPECT_EQ(GetOwnedRelics().back()->data_id(), wakingVase);
}

// Five tickets are enough for one summon but not for ten, so the second button shows its price in
// coins. 201 coins pay the 200 once, and the one that remains switches the button off.
TEST(Relics, SummonsTakeCoinsWhenTicketsAreShort) {
  Session game;
  Give(ItemIDs::SPAWN_RELIC_TICKET, 5 - Owned(ItemIDs::SPAWN_RELIC_TICKET));
  Give(ItemIDs::WORLD_COIN, 201 - Owned(ItemIDs::WORLD_COIN));
  OpenLink("Popup_Relic");
  EXPECT_THAT(TextOf("SummonButton#1"), HasSubstr("5/1"));
  EXPECT_THAT(TextOf("SummonButton#2"), HasSubstr("201/200"));
  TapOn("SummonButton#2");
  TapOn("Popup_GachaResult/Exit");
  EXPECT_THAT(TextOf("SummonLevelProgress"), HasSubstr("10/50"));
  EXPECT_TRUE(IsSwitchedOff("SummonButton#2"));
}

TEST(Relics, ButtonsWakeAfterALostReply) {
  Session game;
  OpenLink("Popup_Relic");
  LoseNextReply(network::LevelUpItem());
  // Holding the button would repeat the request, but while a reply is outstanding no second one
  // may go out.
  HoldOn("RelicCell~Bell/Upgrade", 2);
  EXPECT_EQ(CountSent(network::LevelUpItem()), 1);
  Pass(replyTimeOut);
  LoseNextReply(network::CreateItem());
  TapOn("RelicCell~Vase/Awaken");
  Pass(replyTimeOut);
  // The cell already carries the name of the awakened form, so the awakening took effect although
  // its reply was lost. The second request counted below proves that this button works again.
  TapOn("RelicCell~Waking Vase/Upgrade");
  EXPECT_EQ(CountSent(network::LevelUpItem()), 2);
}

// Raising a relic costs dust, so an unchanged stock shows that neither the three seconds of
// holding nor the release away from the button did anything.
TEST(Relics, AreNotRaisedByAFingerThatHasLeftTheButton) {
  Session game;
  OpenLink("Popup_Relic");
  const int64_t before = Owned(dust);
  const Vec2 button = Sees("RelicCell~Bell/Upgrade").GlobalRect().Center(), emptyPlace;
  PushTouch(0, TouchPhase::Began, button);
  Pass(0.1);
  PushTouch(0, TouchPhase::Held, emptyPlace);
  Pass(3);
  PushTouch(0, TouchPhase::Ended, emptyPlace);
  Pass(0.1);
  EXPECT_EQ(Owned(dust), before);
}

// The offer is closed while a blessing is owned. Taking it away with the screen still open must
// wake the button without opening the screen again.
TEST(Relics, TheBlessingCanBeBoughtAgainWhenItIsUsedUp) {
  Session game;
  Give(blessing, 1);
  OpenLink("Popup_Relic");
  Sees("RelicCell~Bell/~70% (+35%)");
  EXPECT_TRUE(IsSwitchedOff("Popup_Relic/Premium"));
  Give(blessing, -1);
  TapOn("Popup_Relic/Premium");
  Sees("Popup_DailyRewardsPackage_Promotion");
}
