/*
 * Checks and prices the three steps that a tama place goes through: opened, filled, freed. The
 * number held in the place is its state, and MayChangeTama lets a step pass only from the state
 * that suits it before it looks at the price.
 */
#include "rules/Tamas.h"

#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "rules/LevelUp.h"

static Verdict Refused(const char* reason) { return {StatusCode::CANNOT_DO_NOW, reason}; }

static Verdict MaySet(int64_t held, const network::TItem* tama) {
  // The place is judged before the tama, so a full or closed one is told even when no tama is
  // chosen.
  if (held > 0) return Refused("Popup_EquipmentInfo_Alret_AlreadyTamaRegistered");
  if (held < 0) return Refused("Refusal_NoUse");
  if (!tama) return Refused("Popup_EquipmentInfo_Alret_HasNotSelectedTama");
  // Only a tama that has reached its highest level may be set.
  return tama->level() < GetMaxLevel(*tama) ? Refused("Refusal_BelowCap") : Verdict();
}

Bill TamaBill(const ResourceItem& piece, TamaStep step) {
  switch (step) {
    case TamaStep::SET:
      return {{ItemIDs::RUBY, piece.tamaRegisterCashPrice}, {piece.tamaRegisterItemID, piece.tamaRegisterCount}};
    case TamaStep::OPEN:
      return {{ItemIDs::RUBY, piece.tamaUnlockCashPrice}, {piece.tamaUnlockItemID, piece.tamaUnlockCount}};
    case TamaStep::FREE:
      return {{ItemIDs::RUBY, piece.tamaReleaseCashPrice}, {piece.tamaReleaseItemID, piece.tamaReleaseCount}};
  }
}

Verdict MayChangeTama(const Owner& owner, const network::TItem& piece, int place, TamaStep step,
                      const network::TItem* tama) {
  const ResourceItem* row = GetData(piece);
  // The place has to be in range before it serves as an index into the record.
  if (!row || place < 0 || place >= piece.option().tamas_size()) return Refused("Refusal_NoUse");
  const int64_t held = piece.option().tamas(place).id();  // below 0: closed; 0: open
  if (step == TamaStep::SET) {
    // OPEN needs a closed place, below 0, and FREE one that holds a tama, 1 or more; an open,
    // empty place refuses both.
    if (Verdict fits = MaySet(held, tama); !fits) return fits;
  } else if (step == TamaStep::OPEN ? held >= 0 : held < 1) {
    return Refused("Refusal_NoUse");
  }
  return MayAfford(owner, TamaBill(*row, step));
}
