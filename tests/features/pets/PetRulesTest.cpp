#include "../../shell/ShellTest.h"
#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/TableElement.h"
#include "features/pets/DispatchRules.h"
#include "features/pets/PetCareRules.h"
#include "features/pets/PetCollectionRules.h"
#include "features/pets/PetRules.h"
#include "game/tour/PetSteps.h"
#include "rules/PetGenes.h"
#include "server/model/Items.h"
#include "shell/player/MyPlayer.h"
#include "tests/Changed.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "tests/rules/Someone.h"

using namespace SamplePets;
using network::TItem;

namespace {

TItem Pet(int dataID, int level = 1, int fullness = 0, int closeness = 0) {
  TItem pet;
  pet.set_data_id(dataID);
  pet.set_level(level);
  pet.mutable_option()->mutable_pet_option()->set_fullness(fullness);
  pet.mutable_option()->mutable_pet_option()->set_closeness(closeness);
  return pet;
}

float Of(const PetSheet& sheet, UnitStat stat) { return sheet[size_t(stat)]; }

// The player has got the piece 3 and a pet, and the reward for the piece waits.
struct PetBook : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(<Item ID="1" Type="PET" Grade="1" MaxLevel="10"/>
                             <Item ID="2" Type="PET" Grade="1" Tags="COMBAT"/> <Item ID="3" Type="GEAR"/>)"},
                {"Achievements", R"(
        <Achievement ID="11" Tags="ACH_GOT_ITEM" Param1="3"/> <Achievement ID="12" Tags="ACH_GOT_ITEM" Param1="1"/>
        <Achievement ID="13" Tags="ACH_LEVEL_UP_ITEM_CONDITION" Param1="1" Param2="5"/>
        <Achievement ID="14" Tags="ACH_LEVEL_UP_ITEM_CONDITION" Param1="1" Param2="10"/>)"}});
  }
  void Finish(std::initializer_list<int> goals) {
    network::LoginResult login;
    for (int id : goals) {
      network::TAchievement& goal = *login.add_achievements();
      goal.set_id(id);
      goal.set_state(ResourceAchievement::State::COMPLETED);
    }
    Login(login);
  }
};

TEST_F(PetBook, ItsDotIsForPetsAndItsPagesForThoseThatCanBeHad) {
  Finish({11});
  EXPECT_FALSE(PetCollection::HasNew());
  Finish({11, 12});
  EXPECT_TRUE(PetCollection::HasNew());
  EXPECT_EQ(IDsOf(CollectablePetsByGrade()[1]), std::vector{1}) << "here no pets fight";
  EXPECT_EQ(GoalOfMastering(*ResourceItem::Get(1))->id, 14);
}

TEST(PetRules, TheSortKeyIsASumThatWrapsRound) {
  EXPECT_GT(PetSortKey(1, 20'500, 1), PetSortKey(5, 20'001, 1));
  EXPECT_EQ(PetSortKey(1, 300'000, 0), int32_t(3'001'000'000 - (int64_t(1) << 32)));
}

TEST(PetRules, ThoseThatAreCalledOutComeFirst) {
  Session game;
  std::vector<int> kinds;
  for (const ItemPtr& pet : PetsForSlot(PetSlots::TAB_SUPPORT_A)) kinds.push_back(pet->data_id());
  EXPECT_EQ(kinds, (std::vector{pip, nimbus, quill, puddle, mochi, mochi, mochi, pip, pip}));
  EXPECT_EQ(PetsForSlot(PetSlots::TAB_SUPPORT_B).size(), kinds.size() - 1);
  EXPECT_EQ(DispatchCandidates({.grade = 1, .level = 0, .closeness = 0}).back()->data_id(), nimbus);
  const Changed power(ResourceItem::Get(nimbus)->conquerPower, 0);
  EXPECT_NE(DispatchCandidates({.grade = 1, .level = 0, .closeness = 0}).back()->data_id(), nimbus);
}

TEST(PetRules, TheSheetFollowsOwnerLevelAndGenes) {
  using enum UnitStat;
  Session game;
  PetSheet owner{};
  for (auto [stat, value] : {std::pair(HP, 1000.0f),
                             {HP_PERCENT, 50},
                             {SUB_HP_1_PERCENT, 25},
                             {ATTACK, 10},
                             {ATTACK_PERCENT, -300},
                             {DEFENSE, 100},
                             {IGNORE_DEFENSE, 7},
                             {IGNORE_MAGIC_RESIST, 7}})
    owner[size_t(stat)] = value;
  const PetSheet fox = PetSheetOf(Pet(cinder, 5), owner);
  EXPECT_EQ(Of(fox, HP), 1875);
  EXPECT_EQ(Of(fox, ATTACK), 8 + 4 * 5) << "a negative attack adds nothing";
  EXPECT_NEAR(Of(fox, DEFENSE), 60, 0.01);
  EXPECT_EQ(Of(fox, IGNORE_DEFENSE), 7);
  EXPECT_EQ(Of(fox, IGNORE_MAGIC_RESIST), 0);
  EXPECT_EQ(Of(PetSheetOf(Pet(cinder), {}), HP), 0);

  auto critical = [](std::vector<int> forms) {
    TItem pet = Pet(rozoz);
    pet.mutable_option()->mutable_pet_option()->set_genes(PetGenes::Make(TomoType::Rozoz, forms).Record());
    return Of(PetSheetOf(pet, {}), CRITICAL_PERCENT);
  };
  EXPECT_EQ(critical({1, 1, 1, 1, 1, 2}), 3 * 2);
  EXPECT_EQ(critical({2, 1, 1, 1, 1, 2}), 3 * 4) << "wings of the body's form count twice";
  EXPECT_EQ(critical({2}), 0);
}

TEST(PetRules, FoodIsRefusedOnlyWhenItDoesNoGood) {
  Session game;
  const struct {
    TItem pet;
    int food;
    std::string why;
  } cases[] = {{Pet(pip, 1, 100), moonCake, ""},
               {Pet(pip, 10, 100), moonCake, "MaxLevel"},
               {Pet(pip, 1, 100, 99), noodles, ""},
               {Pet(pip, 1, 100, 100), noodles, "Fullness"},
               {Pet(pip, 1, 0, 100), apple, "Closeness"},
               {Pet(cinder), apple, "Combat"},
               {Pet(nimbus), moonCake, "Not_AddEXPSourceItemID"}};
  for (auto& [pet, food, why] : cases)
    EXPECT_EQ(WhyNotFeed(pet, *ResourceItem::Get(food)), why.empty() ? "" : "Tab_Pet_Info_FeedFailed_" + why);
}

TEST(PetRules, FoodIsListedByWhatThereIsMostOfAndForTheAutomaticByGrade) {
  Session game;
  for (auto [food, count] : {std::pair(riceBall, 2), {apple, 9}, {noodles, 5}, {moonCake, 0}})
    RecordOf(MyAccount(), food).set_count(count);
  Pass(0.3);
  EXPECT_EQ(IDsOf(FoodsByHand()), (std::vector{apple, noodles, riceBall, moonCake}));
  const Changed grade(ResourceItem::Get(riceBall)->grade, 9);
  EXPECT_EQ(IDsOf(FoodsForAuto()), (std::vector{noodles, moonCake, riceBall}));
}

TEST(PetRules, PromotionTellsWhatChangesAndTakesSparesOfItsLevel) {
  Session game;
  std::string stats;
  for (const PromotedStat& stat : PromotedStatsOf(*ResourceItem::Get(pip))) stats += stat.Text() + " ";
  EXPECT_EQ(stats, "+1.2% <color=#FB4E5F>+6</color> ") << "from its highest level to the next form's first";
  const ItemPtr pet = MyPlayer::Get()->GetItemByDataID(pip);
  MaterialItem needed = *SparePetsNeeded(*ResourceItem::Get(ResourceItem::Get(pip)->recipeID));
  const size_t spares = SparePetsFor(*pet, needed).size();
  needed.level = 99;
  EXPECT_GT(spares, 0u);
  EXPECT_TRUE(SparePetsFor(*pet, needed).empty());
}

TEST(PetRules, WhoeverIsCalledOutIsNoMaterialAndTheBestOfAKindStandsForIt) {
  Session game;
  TItem grown = GiftOf(pip);
  grown.set_level(9);
  const int64_t grownID = Give(MyAccount(), grown).at(0).id();
  Pass(0.3);
  const ItemPtr best = BestPetOf(*ResourceItem::Get(pip));
  EXPECT_EQ(best->id(), grownID);
  const int64_t id = Give(MyAccount(), pip).at(0).id();
  Pass(0.3);
  auto isOffered = [&] {
    return std::ranges::count(LevelUpMaterialsFor(*best), id, [](auto& one) { return one->id(); });
  };
  EXPECT_EQ(isOffered(), 1);
  MyAccount().Player().mutable_public_()->add_support_pets()->set_id(id);
  Pass(0.3);
  EXPECT_EQ(isOffered(), 0);
}

TEST(PetRules, TheCollectionPaysByGradeAndOnlyWhatIsUnlocked) {
  Session game;
  EXPECT_NE(DescribeGradeBonuses(1), DescribeGradeBonuses(2));
  EXPECT_EQ(DescribeGradeBonuses(99), "");
  const std::string before = DescribeUnlockedBonuses();
  for (const ResourceItem* reward : ResourceManager::Get().GetItemsByTag(Tag::STAT_PET_COLLECTION))
    RecordOf(MyAccount(), reward->id).set_level(0);
  Pass(0.3);
  EXPECT_EQ(DescribeUnlockedBonuses(), "") << before;
}

TEST(PetRules, GrowthEndsAtTheHighestLevelAndTakesOnlyLesserKin) {
  Session game;
  EXPECT_EQ(GrownBy(Pet(pip), 99).level, 1);
  EXPECT_EQ(GrownBy(Pet(pip), 250).exp, 250 - 100 - 140);
  EXPECT_EQ(GrownBy(Pet(pip), int64_t(1) << 40).level, 10);
  TItem pet = Pet(blossomMochi, 3);
  pet.set_id(1);
  EXPECT_TRUE(MayGrowOn(pet, Pet(mochi, 10)));
  EXPECT_TRUE(MayGrowOn(pet, Pet(blossomMochi, 3)));
  EXPECT_FALSE(MayGrowOn(pet, Pet(blossomMochi, 4)));
  EXPECT_FALSE(MayGrowOn(pet, Pet(pip)));
  EXPECT_FALSE(MayGrowOn(pet, pet));
}

TEST(PetRules, ADispatchConquersFirstAndEndsWithTheCloseness) {
  Session game;
  const ResourceMap& map = *ResourceMap::Get(reedBank);
  auto after = [&](int minutes, int remaining) {
    return WorkOf(Pet(quill, 1, 0, 50), &map, 1000, 1000 + minutes * 60, remaining);
  };
  const DispatchWork early = after(10, 30), later = after(100, 30), over = after(5000, 0);
  EXPECT_FALSE(early.isRewarding);
  EXPECT_EQ(later.toConquer, 30);
  EXPECT_EQ(later.surplus, int(later.speed * 100) - 30);
  EXPECT_EQ(later.closeness, 30);
  EXPECT_EQ(over.minutes, 200);
  EXPECT_EQ(over.closeness, 10);
  EXPECT_EQ(after(-5, 0).minutes, 0);
}

TEST(PetRules, ADispatchEarnsByTheMinute) {
  Session game;
  TItem away = Pet(quill, 1, 0, 50);
  away.set_created_at(uint32_t(worldClock.ServerTime()) - 100 * 60);
  const auto map = Row<ResourceMap>(R"(<Map ID='7' RequiredConquerPower='1'> <ConquerAddItem ID='-1' Count='3'/>
      <ConquerAddItem ID='-11'/> <ConquerAddItem ID='50702' ProbPercent='50'/></Map>)");
  const DispatchEstimate total = EstimateRewards(away, *map, false), rate = EstimateRewards(away, *map, true);
  const ResourceItem& kind = *ResourceItem::Get(quill);
  const float speed = std::min(kind.maxConquerSpeed, kind.conquerPower);
  EXPECT_FLOAT_EQ(total.cash, kind.conquerRewardCash * 100);
  EXPECT_FLOAT_EQ(rate.coin, speed * 1e8f);
  EXPECT_FLOAT_EQ(total.coin, std::trunc(speed * 100) * 1e8f);
  ASSERT_EQ(total.others.size(), 1u);
  EXPECT_EQ(total.others[0], std::pair(50702, std::trunc(std::trunc(speed * 100) / 2)));
}

TEST(PetRules, ReleaseSumsWhatFitsEachLevel) {
  Session game;
  auto rewards = ReleaseRewardsOf(ToPointers(std::vector{Pet(pip), Pet(mochi, 10)}));
  EXPECT_EQ(rewards, (ItemAmounts{{thread, 2}, {dumpling, 6}, {moonCake, 2}}));
  const Changed order(ResourceItem::Get(thread)->order, 99);
  EXPECT_EQ(ReleaseRewardsOf(ToPointers(std::vector{Pet(pip)})).back().first, thread);
}

}  // namespace
