// What a unit wears: things on the points of its body, and the gear on its back.
#include "data/ResourceItem.h"
#include "engine/figures/Pool.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "units/MovableUnit.h"
#include "units/body/UnitSkin.h"
#include "units/effects/FieldEffects.h"

void MovableUnit::RefreshClothes() {
  for (int slot = 0; slot < EquipSlot::COUNT; slot++) {
    const network::TItem* worn = WornItem(tunit->clothes(), slot);
    const ResourceItem* item = worn ? ResourceItem::Get(worn->data_id()) : nullptr;
    Cloth& cloth = clothes[size_t(slot)];
    int id = item ? item->id : 0;
    if (std::exchange(cloth.itemID, id) == id) continue;
    GiveBack(cloth.object.Get());
    cloth.object = item ? PutOn(item->prefab, item->targetPosition) : nullptr;
    if (cloth.object && isInvisible) cloth.object->SetActive(false);
  }
  unitSkin->SetGear(WornItem(tunit->clothes(), EquipSlot::GEAR));
}

Node* MovableUnit::PutOn(const LazyLoad<Node>& thing, UnitSkinPosition place) {
  Node* at = unitSkin->Target(place);
  return TakePooled(thing, at ? at : node);
}

void MovableUnit::DropClothes() {
  for (Cloth& cloth : clothes) GiveBack(std::exchange(cloth, {}).object.Get());
}
