#include "rules/Dispatches.h"

#include "../data/Rows.h"
#include "Someone.h"
#include "core/ItemIDs.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"

namespace {

TEST(Dispatches, HoldWhatLiesBehindTheLastConquestOnePetAMap) {
  LoadTables({{"Items", R"(<Item ID="1" Type="PET" Grade="2" ConquerPower="1"/>
                           <Item ID="2" Type="PET" Grade="1" ConquerPower="1"/>
                           <Item ID="3" Type="PET" Grade="9" ConquerPower="1" Tags="COMBAT"/>)"},
              {"Maps", R"(<Map ID="11" ConquerOrder="1" RequiredConquerPower="1" ConquerPetMinGrade="2"/>
                          <Map ID="12" ConquerOrder="2" RequiredConquerPower="1" ConquerAchievementID="5"/>)"},
              {"Achievements", R"(<Achievement ID="5"/>)"}});
  Someone me;
  me.Own(ItemIDs::PET_CONQUER_SLOT).set_count(2);
  auto place = [&](int pet, int map, int slot) {
    network::TItem item;
    item.set_id(100 + pet);
    item.set_data_id(pet);
    return MayPlace(me, item, *ResourceMap::Get(map), slot).status;
  };
  EXPECT_EQ(place(1, 11, 0), StatusCode::CANNOT_DO_NOW) << "nothing is conquered";
  me.goals[5].set_state(ResourceAchievement::State::COMPLETED);
  EXPECT_EQ(place(1, 11, 0), StatusCode::SUCCESS);
  EXPECT_EQ(place(1, 12, 0), StatusCode::CANNOT_DO_NOW) << "the last conquest itself";
  EXPECT_EQ(place(2, 11, 0), StatusCode::CANNOT_DO_NOW) << "too low a grade";
  EXPECT_EQ(place(3, 11, 0), StatusCode::BAD_REQUEST) << "it fights";
  EXPECT_EQ(place(1, 11, 2), StatusCode::BAD_REQUEST) << "there is no such slot";

  network::TItem& waiting = *me.player.mutable_private_()->add_conquer_pets();
  waiting.set_id(101);
  waiting.set_param1(11);
  waiting.set_param2(0);
  EXPECT_EQ(place(1, 11, 0), StatusCode::SUCCESS) << "it may be placed anew";
  EXPECT_EQ(place(1, 11, 1), StatusCode::CANNOT_SELECT_CONQUERING_PET);
  waiting.set_id(199);
  EXPECT_EQ(place(1, 11, 1), StatusCode::ALREADY_PET_CONQUERING_MAP);
  waiting.set_created_at(1);
  EXPECT_EQ(place(1, 11, 0), StatusCode::CANNOT_SELECT_CONQUERING_PET) << "who is there is away";
}

}  // namespace
