// Tamas are smelted up to their cap and then set into equipment. One that is set stays an item of the player's,
// also when the piece is gone.
#include "core/ItemIDs.h"
#include "rules/GearUse.h"
#include "rules/LevelUp.h"
#include "server/model/Dice.h"
#include "server/model/Options.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

TItem& SlotOf(TItem& equipment, int index) {
  if (index < 0 || index >= equipment.option().tamas_size()) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  return *equipment.mutable_option()->mutable_tamas(index);
}

void Smelt(Raising& raise) {
  TItem& tama = OwnedPiece(raise.me, raise.item.id());
  if (IsInUse(raise.me, tama)) throw Refusal{StatusCode::FAILED_EQUIPPED};
  if (tama.level() >= GetMaxLevel(tama)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
  network::TItemOption& option = *tama.mutable_option();
  const int level = option.main_option_level();
  Pay(raise.me, LevelUpBill(raise.row, level));
  if (Dice::Chance(raise.row.mainOptionLevelUpProbPercent.Get(level)) || !RaiseSubOption(option, raise.row)) {
    option.set_main_option_level(std::min(level + 1, GetMainOptionMaxLevel(raise.row)));
  }
  GainLevel(raise.me, tama);
}

void CreateSlot(Using& use) {
  TItem& slot = SlotOf(OwnedPiece(use.me, use.Owned().id()), use.request.param2());
  if (slot.id() >= 0) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(use.me, {{ItemIDs::RUBY, use.row.tamaUnlockCashPrice}, {use.row.tamaUnlockItemID, use.row.tamaUnlockCount}});
  slot.set_id(0);
}

void Register(Using& use) {
  const TItem& tama = OwnedPiece(use.me, use.Owned().id());
  TItem& equipment = OwnedPiece(use.me, use.request.target_item_id());
  TItem& slot = SlotOf(equipment, use.request.param1());
  if (slot.id() != 0) throw Refusal{StatusCode::CANNOT_DO_NOW};
  if (IsInUse(use.me, tama)) throw Refusal{StatusCode::FAILED_EQUIPPED};
  if (tama.level() < GetMaxLevel(tama)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_BelowCap"};
  const ResourceItem& row = RowOf(equipment.data_id());
  Pay(use.me, {{ItemIDs::RUBY, row.tamaRegisterCashPrice}, {row.tamaRegisterItemID, row.tamaRegisterCount}});
  slot = tama;
}

void Release(Using& use) {
  TItem& slot = SlotOf(OwnedPiece(use.me, use.Owned().id()), use.request.param2());
  if (slot.id() < 1) throw Refusal{StatusCode::CANNOT_DO_NOW};
  Pay(use.me, {{ItemIDs::RUBY, use.row.tamaReleaseCashPrice}, {use.row.tamaReleaseItemID, use.row.tamaReleaseCount}});
  slot.Clear();
}

const RulesByKind rules{{Tag::TAMA, Smelt},
                        {Tag::TAMA, Register},
                        {IsEquipment, CreateSlot, {GearUse::OPEN_TAMA_SLOT}},
                        {IsEquipment, Release, {GearUse::FREE_TAMA}}};

}  // namespace
