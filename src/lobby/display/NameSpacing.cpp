#include <algorithm>

#include "engine/elements/Label.h"
#include "engine/frame/Time.h"
#include "units/body/UnitStarter.h"
#include "world/GameContainer.h"

// In town people stand close together. Of two names that would cover each other, the one that lies behind fades.
class NameSpacing : public Component {
 public:
  void LateUpdate() override;

 private:
  struct Name {
    Node* node;
    int order;
    Rect area;
    bool isCovered = false;
  };
  std::vector<Name> names;
};
REGISTER(NameSpacing)

void NameSpacing::LateUpdate() {
  constexpr float fadeSeconds = 0.15f;
  GameContainer* field = GameContainer::Get();
  if (!field || !field->resMap || field->resMap->type != MapType::LOBBY) return;
  names.clear();
  for (MovableUnit* unit : field->Units()) {
    Node* name = unit->starter->ShownName();
    if (!name) continue;
    int order = unit->starter->canvasUI->order;
    names.insert(std::ranges::upper_bound(names, order, std::greater(), &Name::order),
                 {name, order, name->GlobalRect()});
  }
  for (auto name = names.begin(); name != names.end(); ++name) {
    auto covers = [&](const Name& other) { return !other.isCovered && other.area.Overlaps(name->area); };
    name->isCovered = std::any_of(names.begin(), name, covers);
    float step = Time().realDelta / fadeSeconds;
    name->node->opacity = Clamp01(name->node->opacity + (name->isCovered ? -step : step));
  }
}
