#include "rules/Decompose.h"

#include "Someone.h"
#include "net/messages/units.pb.h"

namespace {

TEST(Decompose, KeepsWhatIsInUseOrLockedAndSaysTheFirstReason) {
  Someone me;
  network::TItem robe;
  robe.set_id(7);
  auto check = [&](bool isSet, bool isLocked) { return MayDecompose(me, robe, isSet, isLocked); };
  EXPECT_EQ(check(false, false).textKey, "Refusal_NoUse") << "nothing would be left of it";
  EXPECT_EQ(check(false, true).textKey, "Popup_EquipmentInfo_DecomposeLockedAlert");
  me.player.mutable_clothes()->add_equipments()->set_id(7);
  EXPECT_EQ(check(false, true).textKey, "Popup_EquipmentInfo_DecomposeAlert");
  me.player.mutable_private_()->add_rank_honor_presets()->add_clothes_item_ids(7);
  EXPECT_EQ(check(false, true).status, StatusCode::CANNOT_SELECT_RANK_HONOR_PRESET_CLOTHES);
  EXPECT_EQ(check(true, true).textKey, "Popup_EquipmentInfo_DecomposeTamaAlert");
}

}  // namespace
