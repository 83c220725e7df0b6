/*
 * Checks when a place for a tama on a piece of equipment may be opened, filled or freed.
 * MayChangeTama looks at the place's state, the chosen tama and the stones the player holds, and
 * each step has its own price.
 */
#include "rules/Tamas.h"

#include "../data/Rows.h"
#include "Someone.h"
#include "data/ResourceItem.h"

namespace {

TEST(Tamas, GoIntoAnOpenPlaceWhenTheyAreFullGrownAndPaidFor) {
  // Opening costs 1 stone, setting 2 and freeing 3, so the stones in the cases are either just
  // enough or one short.
  LoadTables({{"Items", R"(<Item ID="1" TamaUnlockItemID="9" TamaUnlockCount="1" TamaRegisterItemID="9"
      TamaRegisterCount="2" TamaReleaseItemID="9" TamaReleaseCount="3"/> <Item ID="2" MaxLevel="5"/> <Item ID="9"/>)"}});
  const std::string own = "Popup_EquipmentInfo_Alret_", lacking = "Popup_UpgradeEquipment_Alert_NOT_ENOUGH_MATERIAL";
  // The place's id tells its state: -1 is closed, 0 is open and empty, and another number is the
  // tama in it.
  constexpr int closed = -1, open = 0, filled = 77;
  const struct {
    TamaStep step;
    int held, level, stones;  // level 0: no tama is chosen
    // A tama of level 4 with one stone too few is refused for its level, so that reason goes
    // before the material.
    std::string reason;
  } cases[] = {{TamaStep::OPEN, closed, 0, 1, ""},
               {TamaStep::OPEN, closed, 0, 0, lacking},
               {TamaStep::OPEN, open, 0, 1, "Refusal_NoUse"},
               {TamaStep::SET, open, 5, 2, ""},
               {TamaStep::SET, open, 5, 1, lacking},
               {TamaStep::SET, open, 4, 1, "Refusal_BelowCap"},
               {TamaStep::SET, open, 0, 2, own + "HasNotSelectedTama"},
               {TamaStep::SET, filled, 5, 2, own + "AlreadyTamaRegistered"},
               {TamaStep::SET, closed, 5, 2, "Refusal_NoUse"},
               {TamaStep::FREE, filled, 0, 3, ""},
               {TamaStep::FREE, open, 0, 3, "Refusal_NoUse"}};
  for (int row = 0; auto& [step, held, level, stones, reason] : cases) {
    Someone me;
    me.Own(9).set_count(stones);
    network::TItem piece, tama;
    piece.set_data_id(1);
    piece.mutable_option()->add_tamas()->set_id(held);
    tama.set_data_id(2);
    tama.set_level(level);
    // Level 0 becomes a null pointer, which must lead to a refusal and not to a read.
    EXPECT_EQ(MayChangeTama(me, piece, 0, step, level ? &tama : nullptr).textKey, reason) << row++;
    // Index 1 is one past the only place, and is refused whatever the step.
    EXPECT_FALSE(MayChangeTama(me, piece, 1, step, &tama)) << "it has one place";
  }
}

}  // namespace
