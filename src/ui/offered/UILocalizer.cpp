/*
 * Chooses among the listed nodes when Created runs; a language changed afterwards doesn't alter
 * the choice by itself.
 */
#include "ui/offered/UILocalizer.h"

#include <algorithm>

#include "core/Localization.h"

REGISTER(UILocalizer)

void UILocalizer::Created() {
  if (objects.empty()) return;
  auto shown = std::ranges::find(objects, GetLanguage(), &SceneObjectByLanguage::language);
  if (shown == objects.end()) shown = objects.begin();
  for (auto& one : objects) one.sceneObject->SetActive(false);
  shown->sceneObject->SetActive(true);  // several languages may share it
}
