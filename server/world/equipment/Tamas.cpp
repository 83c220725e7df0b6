// Tamas are smelted up to their cap and then set into equipment. One that is set stays an item of the player's,
// also when the piece is gone.
#include "rules/Tamas.h"
#include "rules/Dice.h"
#include "rules/LevelUp.h"
#include "server/model/Options.h"
#include "server/model/Slots.h"
#include "server/world/items/Requests.h"

using network::TItem;

namespace {

// The place, which has been paid for
TItem& Change(Account& me, TItem& equipment, int place, TamaStep step, const TItem* tama = nullptr) {
  Demand(MayChangeTama(me, equipment, place, step, tama));
  Pay(me, TamaBill(RowOf(equipment.data_id()), step));
  return *equipment.mutable_option()->mutable_tamas(place);
}

void Smelt(Raising& raise) {
  TItem& tama = OwnedPiece(raise.me, raise.item.id());
  if (IsInUse(raise.me, tama)) throw Refusal{StatusCode::FAILED_EQUIPPED};
  if (tama.level() >= GetMaxLevel(tama)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
  network::TItemOption& option = *tama.mutable_option();
  const int level = option.main_option_level();
  Pay(raise.me, LevelUpBill(raise.row, level));
  if (Dice::Chance(raise.row.mainOptionLevelUpProbPercent.Get(level)) || !RaiseSubOption(option, raise.row)) {
    option.set_main_option_level(std::min(level + 1, GetMainOptionMaxLevel(tama)));
  }
  GainLevel(raise.me, tama);
}

void CreateSlot(Using& use) {
  Change(use.me, OwnedPiece(use.me, use.Owned().id()), use.request.param2(), TamaStep::OPEN).set_id(0);
}

void Register(Using& use) {
  const TItem& tama = OwnedPiece(use.me, use.Owned().id());
  TItem& equipment = OwnedPiece(use.me, use.request.target_item_id());
  if (IsInUse(use.me, tama)) throw Refusal{StatusCode::FAILED_EQUIPPED};
  Change(use.me, equipment, use.request.param1(), TamaStep::SET, &tama) = tama;
}

void Release(Using& use) {
  Change(use.me, OwnedPiece(use.me, use.Owned().id()), use.request.param2(), TamaStep::FREE).Clear();
}

const RulesByKind rules{{Tag::TAMA, Smelt},
                        {Tag::TAMA, Register},
                        {IsEquipment, CreateSlot, {GearUse::OPEN_TAMA_SLOT}},
                        {IsEquipment, Release, {GearUse::FREE_TAMA}}};

}  // namespace
