#include "units/body/Cell_Unit.h"

#include "data/ResourceUnit.h"

REGISTER(Cell_Unit)

void Cell_Unit::Initialize(const ResourceUnit* newResUnit) {
  node->SetActive(newResUnit);
  if (!newResUnit) return;
  resUnit = newResUnit;
  imgIcon->SetPicture(resUnit->sprite.Get());
  txtName->SetText(resUnit->name);
}
