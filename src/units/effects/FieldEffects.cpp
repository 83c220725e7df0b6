#include "units/effects/FieldEffects.h"

#include "engine/figures/Pool.h"
#include "shell/player/PlayState.h"
#include "world/GameContainer.h"

Node* TakePooled(const LazyLoad<Node>& name, Node* parent, Vec2 position, int most) {
  for (std::string_view one : {std::string_view(name.name), std::string_view(name.fallbackName)}) {
    if (FindTemplate(one)) return TakePooled(one, parent, position, 0, most);
  }
  return nullptr;
}

void ShowEffect(const LazyLoad<Node>& name, Vec2 position, float seconds) {
  GameContainer* field = playState.powerSaving ? nullptr : GameContainer::Get();
  Ref<Node> effect = field ? TakePooled(name, field->node, position) : nullptr;
  if (effect) After(field, seconds, [effect] { GiveBack(effect.Get()); });
}

void ShakeCamera(float strength, float seconds, float delay) {
  GameContainer* field = strength > 0 ? GameContainer::Get() : nullptr;
  if (!field) return;
  After(field, delay, [=] {
    if (!field->camera) return;
    seconds > 0 ? field->camera->Shake2(strength, seconds) : field->camera->Shake(strength);
  });
}
