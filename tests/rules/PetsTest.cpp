/*
 * Checks the numbers that depend on a pet's level and state: the experience it is worth as
 * material, what its release gives, and whether a food would still do it good. One pet at its
 * highest level serves for all of it, and its fullness and closeness are set anew for each food.
 */
#include "../data/Rows.h"
#include "Someone.h"
#include "data/ResourceItem.h"
#include "rules/PetNumbers.h"

namespace {

TEST(Pets, GiveAndNeedByTheirLevel) {
  LoadTables({{"Items", R"(<Item ID="1" Type="PET" MaxLevel="2" MaxFullness="10" MaxCloseness="10" MergeEXP="5,9">
    <DecomposeAddItemGroup ID="1" Level="1"> <AddItem ID="7"/> </DecomposeAddItemGroup>
    <DecomposeAddItemGroup ID="2" Level="2"> <AddItem ID="8"/> </DecomposeAddItemGroup> </Item>)"}});
  network::TItem pet;
  pet.set_data_id(1);
  pet.set_level(2);
  // MergeEXP has an entry for each level, so level 2 gives 9, and the release takes the group of
  // Level 2 alone.
  EXPECT_EQ(ExpOfMaterial(pet), 9);
  ASSERT_EQ(ReleaseLinesOf(pet).size(), 1u);
  EXPECT_EQ(ReleaseLinesOf(pet)[0].id, 8);

  // A reference into the pet, so that what the loop sets is seen by DoesGood.
  auto& state = *pet.mutable_option()->mutable_pet_option();
  const struct {
    const char* food;
    int fullness, closeness;
    bool doesGood;
  } cases[] = {{"<Item AddPetFullness='1'/>", 9, 10, true},
               {"<Item AddPetFullness='1'/>", 10, 0, false},
               {"<Item AddPetCloseness='1'/>", 10, 9, true},
               {"<Item AddPetFullness='1' AddPetCloseness='1'/>", 10, 10, false},
               {"<Item AddPetEXP='1'/>", 0, 0, false}};  // it has its highest level
  // A food does good when something it adds to is still below its maximum of 10. Closeness 0 does
  // not help a food that only adds fullness to a full pet.
  for (auto [food, fullness, closeness, doesGood] : cases) {
    state.set_fullness(fullness);
    state.set_closeness(closeness);
    EXPECT_EQ(DoesGood(*Row<ResourceItem>(food), pet), doesGood) << food << fullness << closeness;
  }
}

}  // namespace
