// What equipment is worth when it comes, and what it takes to make more of it.
#include <google/protobuf/util/message_differencer.h>

#include "RunFixture.h"
#include "core/ItemIDs.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "server/Prepared.h"
#include "server/model/Goals.h"

using namespace network;
using google::protobuf::util::MessageDifferencer;

namespace {

using Gear = WorldFixture;
using Wayfaring = RunFixture;

TEST_F(Gear, IsRolledWithinTheBoundsOfItsRow) {
  constexpr int pieces = 400;
  // Give rolls the pieces one by one, so with 400 of them the counts below can be held against the
  // odds in this row.
  StartWith(R"(<Item ID="1" Type="BODY" Tags="UNSTACKABLE_ITEM" MainOptionInitMinLevel="3" MainOptionInitMaxLevel="3"
      OptionInitMinCount="1" OptionInitMaxCount="2" ElementOptionInitMinLevel="2" ElementOptionInitMaxLevel="5"
      PrefixOptionProbPercent="25" MinOrbSlot="1" MaxOrbSlot="2">
    <WeaponOptionGroup ID="1"/> <WeaponOptionGroup ID="2"/> <WeaponOptionGroup ID="3"/>
    <WeaponElementOptionGroup ID="5" MaxLevel="3"/> <WeaponPrefixOptionGroup ID="6"/> </Item>)");
  std::map<int, int> subs, elementLevels, orbs;
  int withPrefix = 0;
  for (const TItem& piece : Give(Me(), Make<TItem>(fmt::format("data_id: 1 level: 4 count: {}", pieces)))) {
    // The row starts the main option at 3, and level 4 lies three steps above level 1, hence 6.
    EXPECT_EQ(piece.option().main_option_level(), 3 + 3) << "as if it had been raised to its level";
    subs[piece.option().weapon_options_size()]++;
    elementLevels[piece.option().weapon_element_option().level()]++;
    orbs[piece.option().orbs_size()]++;
    withPrefix += piece.option().weapon_prefix_option_id() == 6;
  }
  EXPECT_NEAR(subs[1], pieces / 2, 50);
  EXPECT_NEAR(orbs[1], pieces / 2, 50);
  // The element level is rolled from 2 to 5 and then cut to its group's MaxLevel of 3. Rolls of 3,
  // 4 and 5 all end at 3, so about 100 of the 400 pieces keep level 2. A roll between 2 and 3
  // alone would leave about 200.
  EXPECT_NEAR(elementLevels[2], pieces / 4, 40);
  EXPECT_NEAR(withPrefix, pieces / 4, 40);
  EXPECT_EQ(subs[1] + subs[2], pieces);
  EXPECT_EQ(orbs[1] + orbs[2], pieces);
  EXPECT_EQ(elementLevels[2] + elementLevels[3], pieces) << "which is the highest";
}

TEST_F(Gear, WearsInSomeFightsAndIsMendedWithWhatFits) {
  constexpr int robe = 1, thread = 2, stone = 3;
  StartWithTables({{"Items", R"(<Item ID="1" Type="BODY" Tags="UNSTACKABLE_ITEM" MaxDurability="400"/>
                        <Item ID="2" AddDurability="50"/> <Item ID="3"/>)"},
                   {"GameData", R"(<Float Key="DurabilityWearPercent">25</Float>)"}});
  const int64_t id = GivePiece(robe);
  // A param1 of 1 puts the robe on, so that the fights below find it worn.
  Ask<UseCashItem>("item_id: {} param1: 1", id);
  auto durability = [&] { return Me().FindItem(id)->option().durability(); };
  auto mend = [&](int material, int count) {
    return Ask<RepairItem>("item_id: {} selected_material_items {{ data_id: {} count: {} }}", id, material, count)
        .status();
  };
  for (int material : {thread, stone}) Give(Me(), material, 9);
  // A refused repair must not use up thread, since the last count expects all nine to be there
  // still.
  EXPECT_NE(mend(thread, 1), StatusCode::SUCCESS) << "it is whole";
  // At 25 percent, 800 defeated monsters should cost about 200 of the 400 points. The deeds go
  // straight to the model, without a request.
  for (int i = 0; i < 800; i++) CountDeed(Me(), {Tag::ACH_DEFEAT_MONSTER});
  EXPECT_NEAR(durability(), 400 - 200, 50);
  EXPECT_NE(mend(stone, 1), StatusCode::SUCCESS);
  // The threads needed, rounded up, and worked out before the repair changes the durability. With
  // 205 points left, 195 are missing, and (195 + 49) / 50 gives 4. Nine are offered, so the other
  // five must stay with the player and the durability must stop at 400.
  const int needed = (400 - durability() + 49) / 50;
  EXPECT_EQ(mend(thread, 9), StatusCode::SUCCESS);
  EXPECT_EQ(std::tuple(durability(), Count(thread), Count(stone)), std::tuple(400, 9 - needed, 9));
}

TEST_F(Gear, GetsNoMoreSubOptionsThanItsRowAllows) {
  StartWith(R"(<Item ID="1" Type="BODY" Tags="UNSTACKABLE_ITEM" MaxLevel="9" LevelUpPrice="1" OptionInitMaxCount="1">
    <WeaponOptionGroup ID="1"/> <WeaponOptionGroup ID="2"/> </Item>)");
  const int64_t id = GivePiece(1);
  // The levels add up on one piece: 1 + 1 makes 2, one more makes 3, and four more make 7. The row
  // has two option groups but room for one option, so the gain at level 7 has to raise the option
  // that is there: the size stays 1 while the sum of levels becomes 2.
  for (auto [levels, options, sum] :
       {std::tuple(1, 0, 0), {1, 1, 1}, {4, 1, 2}}) {  // at level 3 one comes, at 7 it rises
    Ask<LevelUpItem>("item_id: {} cnt: {}", id, levels);
    int total = 0;
    for (auto& option : Me().FindItem(id)->option().weapon_options()) total += option.level();
    EXPECT_EQ(std::pair(Me().FindItem(id)->option().weapon_options_size(), total), std::pair(options, sum));
  }
}

TEST_F(Gear, HandsDownAsManySubOptionsAsTheOtherTakesUnlessItIsInUse) {
  StartWith(R"(<Item ID="2"/> <Item ID="1" Type="GEAR" Tags="UNSTACKABLE_ITEM" MaxLevel="9" OptionMaxCount="1"
      InheritOptionItemID="2" InheritOptionCount="1"> <WeaponOptionGroup ID="1"/> <WeaponOptionGroup ID="2"/> </Item>)");
  const int64_t source = GivePiece(1), target = GivePiece(1);
  // This pays for a single handing down. Both refusals below must leave it untouched, or the last
  // try could not succeed.
  Give(Me(), 2, 1);
  // Two options are more than the OptionMaxCount of 1 lets the target take, so only the first may
  // arrive.
  for (int option : {1, 2}) Me().FindItem(source)->mutable_option()->add_weapon_options()->set_id(option);
  Me().FindItem(source)->mutable_option()->set_max_level(7);  // which was paid for
  // This is a copy, so later changes to the source do not reach it. It keeps the raised max level,
  // because that must be handed down along with the options.
  TItemOption expected = Me().FindItem(source)->option();
  expected.mutable_weapon_options()->RemoveLast();
  Ask<UseCashItem>("item_id: {} param1: 1", source);
  auto handDown = [&] {
    return Ask<InheritOptionItem>("source_item_id: {} target_item_id: {}", source, target).status();
  };
  EXPECT_EQ(handDown(), StatusCode::FAILED_EQUIPPED);
  Ask<UseCashItem>("item_id: {} param1: 0", source);
  // The source has been taken off by now. Being named in a preset team is enough to count as in
  // use, and gives the same status as being worn.
  auto& teams = *Me().Player().mutable_private_()->mutable_rank_honor_presets();
  teams.Add()->add_clothes_item_ids(source);
  EXPECT_EQ(handDown(), StatusCode::FAILED_EQUIPPED);
  teams.Clear();
  EXPECT_EQ(handDown(), StatusCode::SUCCESS);
  const TItemOption& option = Me().FindItem(target)->option();
  // Equivalent treats an unset field like one that holds its default, so such a difference does
  // not fail the test.
  EXPECT_TRUE(MessageDifferencer::Equivalent(option, expected)) << option.DebugString() << expected.DebugString();
}

TEST_F(Gear, ATamaGrowsByOneOptionAtATimeUpToItsCap) {
  StartWith(R"(<Item ID="1" Tags="TAMA,UNSTACKABLE_ITEM" MaxLevel="5" LevelUpPrice="10,100"
      MainOptionLevelUpProbPercent="100,0" OptionInitMinCount="2" OptionInitMaxCount="2">
    <WeaponOptionGroup ID="1" MaxLevel="2"/> <WeaponOptionGroup ID="2" MaxLevel="2"/> </Item>)");
  const int64_t id = GivePiece(1);
  // Each step is one level, and the coins start at 1000. The first costs 10 and raises the main
  // option for certain. The later ones cost 100, the last price in the list, and with a chance of
  // 0 they raise a sub option instead. After the third step both sub options are at their cap of
  // 2, so the fourth is paid without raising either. By then the piece is at MaxLevel 5, and the
  // fifth costs nothing.
  const struct {
    int main, subs, coins;
  } steps[] = {{2, 2, 990}, {2, 3, 890}, {2, 4, 790}, {2, 4, 690}, {2, 4, 690}};
  for (auto [main, subs, coins] : steps) {
    Ask<LevelUpItem>("item_id: {}", id);
    const TItemOption& option = Me().FindItem(id)->option();
    EXPECT_EQ(
        std::pair(option.main_option_level(), option.weapon_options(0).level() + option.weapon_options(1).level()),
        std::pair(main, subs));
    EXPECT_EQ(Count(ItemIDs::COIN), coins);
  }
}

TEST_F(Gear, EachStepOfATamasSlotHasItsPriceAndATamaIsInOneOnly) {
  StartWith(R"(<Item ID="1" Tags="TAMA,UNSTACKABLE_ITEM" MaxLevel="1"/>
    <Item ID="2" Type="BODY" Tags="UNSTACKABLE_ITEM" MaxTamaSlot="1" TamaUnlockCashPrice="5" TamaRegisterCashPrice="7"
        TamaReleaseCashPrice="9"/>)");
  const int64_t robe = GivePiece(2), coat = GivePiece(2), tama = GivePiece(1), spare = GivePiece(1);
  auto unlock = [](int64_t piece) { return fmt::format("item_id: {} param1: 5", piece); };
  auto release = [](int64_t piece) { return fmt::format("item_id: {} param1: 6", piece); };
  auto set = [](int64_t one, int64_t piece) { return fmt::format("item_id: {} target_item_id: {}", one, piece); };
  // The rubies left show which requests went through, since a refused one must cost nothing.
  // Unlocking takes 5, setting 7 and releasing 9. Refused are setting into a locked slot,
  // unlocking twice, setting into a filled slot, setting a tama that sits in another piece, and
  // releasing from an empty slot. Once the robe has let go of the tama, the coat can take it,
  // which brings 74 down to 67.
  const std::pair<std::string, int> steps[] = {
      {set(tama, robe), 100}, {unlock(robe), 95},    {unlock(robe), 95},  {set(tama, robe), 88}, {set(spare, robe), 88},
      {unlock(coat), 83},     {set(tama, coat), 83}, {release(robe), 74}, {release(robe), 74},   {set(tama, coat), 67}};
  for (auto& [request, rubies] : steps) {
    Ask<UseCashItem>("{}", request);
    EXPECT_EQ(Count(ItemIDs::RUBY), rubies) << request;
  }
}

TEST_F(Gear, OptionsAreUnlockedAndRerolledForTheirPriceAndChosenAfterEnoughRerolls) {
  constexpr int dice = 51003, key = 5, token = ItemIDs::UTILITY_ADD_REROLL_COUNT, keep = 0, change = 1;
  StartWith(R"(<Item ID="51003" Tags="UTILITY_REROLL_WEAPON_OPTION"/> <Item ID="5" Tags="UTILITY_ADD_WEAPON_OPTIONS"/>
    <Item ID="51038"/> <Item ID="1" Type="BODY" Tags="UNSTACKABLE_ITEM" OptionMaxCount="1" RerollCost="2" RerollLimit="1,2"
        AddRerollCost="4" AddOptionsUtilityID="5" AddOptionsUtilityCount="3">
      <WeaponOptionGroup ID="1"/> <WeaponOptionGroup ID="2"/> </Item>)");
  const int64_t id = GivePiece(1);
  for (int utility : {dice, key, token}) Give(Me(), utility, 20);
  auto use = [&](int utility, const std::string& how) {
    return Ask<UseCashItem>("item_data_id: {} target_item_id: {} {}", utility, id, how).status() == StatusCode::SUCCESS;
  };
  auto option = [&] { return Me().FindItem(id)->option().weapon_options(0).id(); };
  auto decide = [&](int answer) { Ask<UseCashItem>("item_data_id: {} param1: {}", dice, answer); };
  // The row has only options 1 and 2, so 3 minus the present one is the other. A cnt of 0 with the
  // wish in param3 asks for a choice, where a cnt of 1 asks for a reroll.
  auto choose = [&] { return use(dice, fmt::format("param2: -1 cnt: 0 param3: {}", 3 - option())); };

  EXPECT_TRUE(use(key, ""));
  EXPECT_FALSE(use(key, "")) << "it takes no more";
  // Adding the option took three keys, and the refused second try took none.
  EXPECT_EQ(Count(key), 17);
  int before = option();
  // No reroll has been made yet, and the first entry of RerollLimit asks for one.
  EXPECT_FALSE(choose());
  // A reroll only makes an offer, and the answer decides whether the option changes. With two
  // groups the offer has to be the other option, or the answer to change could leave things as
  // they were.
  for (int answer : {keep, change}) {
    EXPECT_TRUE(use(dice, "param2: -1 cnt: 1"));
    decide(answer);
    EXPECT_EQ(option(), answer == keep ? before : 3 - before);
  }
  // Two rerolls at 2 dice each leave 16 of 20. The choice refused before them cost nothing.
  EXPECT_EQ(Count(dice), 16);
  EXPECT_FALSE(use(token, "")) << "there are enough";
  EXPECT_TRUE(choose());
  decide(change);
  // The last reroll had switched to the other option, so choosing the opposite leads back to the
  // first.
  EXPECT_EQ(option(), before);
  // The choice used up the rerolls made so far. One token brings the count to 1 of 2, which is too
  // few, and the second makes it enough. At 4 each they leave 12 of 20, so the token refused
  // earlier was not charged.
  for (bool isEnough : {false, true}) {  // the next choice asks for two
    EXPECT_TRUE(use(token, ""));
    EXPECT_EQ(choose(), isEnough);
  }
  EXPECT_EQ(Count(token), 12);
}

TEST_F(Gear, IsNotTakenApartWhileItIsSetOrInADuelTeam) {
  StartWith(R"(<Item ID="1" Type="BODY" Tags="UNSTACKABLE_ITEM" MinTamaSlot="1" MaxTamaSlot="1">
    <DecomposeAddItemGroup> <AddItem ID="2"/> </DecomposeAddItemGroup> </Item> <Item ID="2"/>)");
  const int64_t holder = GivePiece(1), set = GivePiece(1), inTeam = GivePiece(1), free = GivePiece(1);
  // Slot 0 exists from the start because MinTamaSlot is 1. The ids are written straight into the
  // records, so no request has to accept these pieces as tamas or team clothes first.
  Me().FindItem(holder)->mutable_option()->mutable_tamas(0)->set_id(set);
  Me().Player().mutable_private_()->add_rank_honor_presets()->add_clothes_item_ids(inTeam);
  for (auto [id, status] : {std::pair(set, StatusCode::FAILED_EQUIPPED),
                            {inTeam, StatusCode::CANNOT_SELECT_RANK_HONOR_PRESET_CLOTHES},
                            {free, StatusCode::SUCCESS}})
    EXPECT_EQ(Ask<DecomposeItem>("item_ids: {}", id).status(), status);
}

TEST_F(Gear, ARelicCostsMoreWithEachLevelAndRisesByItsChance) {
  constexpr int bell = 1, blessing = 2;
  StartWith(R"(<Item ID="1" Tags="STAT_RELIC" MaxLevel="9" LevelUpPrice="10,20,30,40" LevelUpProbPercent="100,0.1,0"
      LevelUpProbBonusPremiumRatio="1000"/> <Item ID="2" Tags="BONUS_RELIC_UPGRADE_PROB"/>)");
  Give(Me(), bell);
  // The price follows the level reached and is paid even when the try fails. Level 1 costs 10 and
  // succeeds, level 2 costs 20 and fails at 0.1 percent. With the blessing the ratio of 1000 lifts
  // that to certainty, again for 20. At level 3 the chance is 0, which no ratio can raise, and 30
  // are gone.
  for (auto [hasBlessing, level, coins] :
       {std::tuple(false, 2, 990), {false, 2, 970}, {true, 3, 950}, {true, 3, 920}}) {
    if (hasBlessing) Give(Me(), blessing);
    Ask<LevelUpItem>("item_id: {}", RecordOf(Me(), bell).id());
    EXPECT_EQ(std::pair(RecordOf(Me(), bell).level(), Count(ItemIDs::COIN)), std::pair(level, int64_t(coins)));
  }
}

TEST_F(Gear, ALaterPageOfTheRealmTreeWaitsForItsGoal) {
  constexpr int first = 1, later = 2, goal = 5;
  StartWith(R"(<Item ID="1" Type="NODE" Tags="ROOT" Group="1"/>
    <Item ID="2" Type="NODE" Tags="ROOT" Group="2" AchievementID="5"/>)",
            R"(<Achievement ID="5"/>)");
  EXPECT_EQ(std::pair(Count(first), Count(later)), std::pair(1L, 0L));
  // Completing the goal is not expected to bring the page at once; the test looks for it after a
  // restart.
  AchievementOf(Me(), goal).set_state(GoalState::COMPLETED);
  Restart();
  EXPECT_EQ(Count(later), 1);
}

TEST_F(Wayfaring, WearsWhatIsStillOwned) {
  StartWithContent();
  Account& one = AddPlayer(*servers, "Ash", "beginner+level22");
  for (const TItem& worn : one.Player().clothes().equipments()) {
    // A data_id of 0 marks an empty place. Any other worn piece must still be found by its id
    // among what the account owns.
    if (worn.data_id() != 0) EXPECT_TRUE(one.FindItem(worn.id())) << worn.data_id() << " was taken apart";
  }
}

}  // namespace
