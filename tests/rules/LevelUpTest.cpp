/*
 * Checks the rules for raising a piece of equipment: whether it may be raised, what that costs,
 * when its cap has to be lifted first, and how likely it is to succeed. The fixture loads a small
 * item table once, and the tests build pieces of those rows in memory. What the player has comes
 * from a Someone, whose coins and stones each test sets itself.
 */
#include "rules/LevelUp.h"

#include "../data/Rows.h"
#include "Someone.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"

namespace {

constexpr int robe = 1, coatWithSockets = 2, skin = 3, forOthers = 4, stone = 9;

struct LevelUp : testing::Test {
  // Runs once before the first test of the suite, which is enough because the tests only read the
  // table. Row 3 names no cost for a level, and row 4 asks for a player of level 5.
  static void SetUpTestSuite() {
    const std::string grows = R"( MaxLevel="3" ExtendedMaxLevel="5" ExtendLevelItemID="9" ExtendLevelCount="4,6"
        MaxDurability="100" LevelUpDurabilityPenalty="5" LevelUpPrice="50" LevelUpItemID="9" LevelUpCount="2"
        LevelUpProbPercent="60" LevelUpProbBonusPercent="20" LevelUpProbMaxBonusPercent="90" LevelUpProbFailLimit="5" )";
    LoadTables({{"Items", R"(<Item ID="1")" + grows + R"(/> <Item ID="2" MaxOrbSlot="1")" + grows +
                              R"(/> <Item ID="3" MaxLevel="3"/> <Item ID="9"/> <Item ID="4" AvailableLevel="5")" +
                              grows + "/>"}});
  }

  // Full durability is the default, so wear is a reason against raising only where a case asks for
  // it.
  static network::TItem Piece(int dataID, int level, int durability = 100) {
    network::TItem piece;
    piece.set_data_id(dataID);
    piece.set_level(level);
    piece.mutable_option()->set_durability(durability);
    return piece;
  }
};

// Several things may be wrong at once, and the order is what counts: the highest level comes
// before missing material, and that before low durability. With durability 4 against a penalty of
// 5, one stone instead of two still yields NOT_ENOUGH_MATERIAL.
TEST_F(LevelUp, NamesTheFirstReasonAgainstIt) {
  const std::string alert = "Popup_UpgradeEquipment_Alert_";
  const struct {
    network::TItem piece;
    int coins, stones;
    std::string reason;
  } cases[] = {
      {Piece(robe, 1), 50, 2, ""},
      {Piece(robe, 1, 4), 50, 2, alert + "NOT_ENOUGH_DURABILITY"},
      {Piece(robe, 1, 4), 50, 1, alert + "NOT_ENOUGH_MATERIAL"},
      {Piece(robe, 1, 4), 49, 1, alert + "NOT_ENOUGH_MATERIAL"},
      {Piece(robe, 3, 4), 49, 1, alert + "MAX_LEVEL"},
      {Piece(coatWithSockets, 1), 50, 2, "Popup_EquipmentInfo_RealmEquipment_LockUpgrade"},
      {Piece(skin, 1), 50, 2, "Refusal_NoUse"},
  };
  for (auto& [piece, coins, stones, reason] : cases) {
    Someone me;
    me.player.mutable_private_()->set_game_money(coins);
    me.Own(stone).set_count(stones);
    const Verdict verdict = MayRaise(me, piece);
    EXPECT_EQ(verdict.textKey, reason);
    EXPECT_EQ(bool(verdict), reason.empty()) << reason;
  }
  // This player has no level, no coins and no stones, and it is the level that is named.
  EXPECT_EQ(MayRaise(Someone(), Piece(forOthers, 1)).status, StatusCode::NOT_ENOUGH_LEVEL);
}

// The 2 picks the second entry of each list, here 60 coins and 4 stones; a list with a single
// entry, such as the 3 rubies, goes on with that one. A weapon whose row names no item is paid for
// with copies of itself, here two of item 7.
TEST_F(LevelUp, CostsAllThatTheRowNamesAndAWeaponItsCopies) {
  const std::pair<const char*, std::vector<std::pair<int, int64_t>>> cases[] = {
      {R"(<Item ID="7" LevelUpCashPrice="3" LevelUpPrice="50,60" LevelUpItemID="9" LevelUpCount="2,4" LevelUpSubItemID="8"
          LevelUpSubCount="1"/>)",
       {{ItemIDs::RUBY, 3}, {ItemIDs::COIN, 60}, {9, 4}, {8, 1}}},
      {R"(<Item ID="7" Type="WEAPON" LevelUpCount="2"/>)", {{7, 2}}}};
  for (auto& [row, bill] : cases) {
    std::vector<std::pair<int, int64_t>> charges;
    for (auto [dataID, count] : LevelUpBill(*Row<ResourceItem>(row), 2)) charges.emplace_back(dataID, count);
    EXPECT_EQ(charges, bill) << row;
  }
}

// Without a max_level of its own the piece has the row's cap of 3, so at level 3 the cap must be
// lifted before the level can rise. ExtendLevelCount gives 4 stones for the first lift and 6 for
// the second. At 5, the ExtendedMaxLevel, neither step is left.
TEST_F(LevelUp, GoesOnBeyondACapThatIsRaisedStepByStep) {
  network::TItem piece = Piece(robe, 3);
  EXPECT_EQ(NextStepOf(piece), NextStep::CAP);
  EXPECT_EQ(NextBill(piece).at(0).count, 4);
  piece.mutable_option()->set_max_level(4);
  EXPECT_EQ(NextStepOf(piece), NextStep::LEVEL);
  piece.set_level(4);
  EXPECT_EQ(NextBill(piece).at(0).count, 6);
  Someone me;
  me.Own(stone).set_count(5);
  EXPECT_FALSE(MayExtend(me, piece));
  me.Own(stone).set_count(6);
  EXPECT_TRUE(MayExtend(me, piece));
  piece.mutable_option()->set_max_level(5);
  piece.set_level(5);
  EXPECT_EQ(NextStepOf(piece), NextStep::NONE);
}

// Each booster adds 20 to the 60 percent, up to 90: one gives 80, and nine give no more than two.
// So two is the most that is of use, though the second adds only 10. After 5 failures, the row's
// limit, the chance is 100 and boosters are pointless.
TEST_F(LevelUp, IsLikelierWithBoostersAndCertainAfterFailures) {
  network::TItem piece = Piece(robe, 1);
  const LevelUpChance chance(piece);
  EXPECT_EQ(std::tuple(chance.With(0), chance.With(1), chance.With(9)), std::tuple(60, 80, 90));
  EXPECT_EQ(chance.MostBoosters(), 2);
  piece.mutable_option()->set_prob_failed_cnt(5);
  EXPECT_EQ(std::pair(LevelUpChance(piece).With(0), LevelUpChance(piece).MostBoosters()), std::pair(100.0f, 0));
}

}  // namespace
