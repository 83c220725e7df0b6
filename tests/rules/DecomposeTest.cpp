#include "rules/Decompose.h"

#include "../data/Rows.h"
#include "Someone.h"
#include "data/AddItems.h"
#include "net/messages/units.pb.h"
#include "rules/Items.h"

namespace {

TEST(Decompose, KeepsWhatIsInUseOrLockedAndSaysTheFirstReason) {
  Someone me;
  network::TItem robe;
  robe.set_id(7);
  auto check = [&](bool isSet, bool isLocked) { return MayDecompose(me, robe, isSet, isLocked); };
  EXPECT_TRUE(check(false, false)) << "though nothing is left of it";
  me.player.mutable_private_()->add_rank_honor_presets()->add_clothes_item_ids(7);
  EXPECT_EQ(check(false, false).status, StatusCode::CANNOT_SELECT_RANK_HONOR_PRESET_CLOTHES);
  EXPECT_EQ(check(false, true).textKey, "Popup_EquipmentInfo_DecomposeLockedAlert");
  me.player.mutable_clothes()->add_equipments()->set_id(7);
  EXPECT_EQ(check(false, true).textKey, "Popup_EquipmentInfo_DecomposeAlert");
  EXPECT_EQ(check(true, true).textKey, "Popup_EquipmentInfo_DecomposeTamaAlert");
}

TEST(Decompose, GivesWhatBelongsToTheLevel) {
  const std::string groups = R"(<DecomposeAddItemGroup ID="5" Level="1"/> <DecomposeAddItemGroup ID="6" Level="3"/>)";
  LoadTables({{"Items", R"(<Item ID="1">)" + groups + R"(</Item> <Item ID="2" Tags="TAMA">)" + groups + "</Item>"}});
  for (auto [dataID, level, levelOfOption, group] :
       {std::array{1, 1, 3, 5}, {1, 3, 1, 6}, {2, 1, 3, 6}, {2, 3, 1, 5}}) {
    network::TItem item;
    item.set_data_id(dataID);
    item.set_level(level);
    item.mutable_option()->set_main_option_level(levelOfOption);
    EXPECT_EQ(GetDecomposeAddItemGroup(item)->id, group) << dataID << " " << level;
  }
}

}  // namespace
