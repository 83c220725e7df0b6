#include "units/body/Cell_Unit.h"

#include "data/ResourceUnit.h"

REGISTER(Cell_Unit)

void Cell_Unit::Initialize(const ResourceUnit* resUnit) {
  node->SetActive(resUnit);
  if (!resUnit) return;
  imgIcon->SetPicture(resUnit->sprite.Get());
  txtName->SetText(resUnit->name);
}
