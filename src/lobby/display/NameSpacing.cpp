#include <algorithm>

#include "engine/elements/Label.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "units/body/UnitStarter.h"
#include "world/GameContainer.h"

// In town people stand close together, and the display lies over some. What they say and how they are called moves out
// from under it. Of two names that would cover each other the one that lies behind fades, and so does one that would
// have to leave its owner, that lies under speech, or that nobody could read from so high up.
class NameSpacing : public Component {
  FIELDS(Component, display)
 public:
  std::vector<Ref<Node>> display;  // its parts that lie over the field

  void LateUpdate() override;

 private:
  struct Name {
    Node* node;
    int order;
    Rect area;
    bool isCovered = false;
  };

  void FindCovers();
  bool MoveAside(Node& words, float most) const;
  void FadeCovered();

  std::vector<Rect> covers;  // canvas units
  std::vector<Name> names;   // from the front
  std::vector<Rect> speeches;
};
REGISTER(NameSpacing)

void NameSpacing::LateUpdate() {
  constexpr float mostOfName = 0.5f, mostOfSpeech = 0.9f;  // of their widths
  constexpr float tooHigh = 24;                            // world units in half of the view
  GameContainer* field = GameContainer::Get();
  if (!field || !field->resMap || field->resMap->type != MapType::LOBBY) return;
  FindCovers();
  names.clear();
  speeches.clear();
  for (MovableUnit* unit : field->Units()) {
    if (Node* speech = unit->starter->canvasAlwaysOn->Find("Speech"); speech && speech->IsActive()) {
      MoveAside(*speech, mostOfSpeech);
      speeches.push_back(speech->GlobalRect());
    }
    Node* name = unit->starter->ShownName();
    if (!name) continue;
    const bool isFree = MoveAside(*name, mostOfName) && fieldView.halfHeight < tooHigh;
    int order = unit->starter->canvasUI->order;
    names.insert(std::ranges::upper_bound(names, order, std::greater(), &Name::order),
                 {name, order, name->GlobalRect(), !isFree});
  }
  FadeCovered();
}

void NameSpacing::FindCovers() {
  constexpr float beyond = 1000;
  const Vec2 size = TheScreen().size;
  covers = {{-size.x / 2 - beyond, -size.y / 2, beyond, size.y}, {size.x / 2, -size.y / 2, beyond, size.y}};
  for (const Ref<Node>& part : display) {
    if (part->IsActive()) covers.push_back(part->GlobalRect());
  }
}

// To the nearer side, at most by so much of its width; else it stays and this is false.
bool NameSpacing::MoveAside(Node& words, float most) const {
  words.SetX(0);
  const Rect world = words.GlobalRect();
  Rect area = Rect::Between(ToCanvas(world.Min()), ToCanvas(world.Max()));
  const float start = area.x;
  for (const Rect& cover : covers) {
    if (!cover.Overlaps(area)) continue;
    const float left = cover.x - area.Max().x, right = cover.Max().x - area.x;
    area.x += -left < right ? left : right;
  }
  if (std::abs(area.x - start) > most * area.width) return false;
  const float unit = words.Parent()->GlobalMatrix().right.x;
  words.SetX(Ratio(ToWorld({area.x, 0}).x - world.x, unit));
  return true;
}

void NameSpacing::FadeCovered() {
  constexpr float fadeSeconds = 0.15f;
  for (auto name = names.begin(); name != names.end(); ++name) {
    auto liesThere = [&](const Rect& area) { return area.Overlaps(name->area); };
    auto hides = [&](const Name& other) { return !other.isCovered && liesThere(other.area); };
    name->isCovered |= std::any_of(names.begin(), name, hides) || std::ranges::any_of(speeches, liesThere);
    float step = Time().realDelta / fadeSeconds;
    name->node->opacity = Clamp01(name->node->opacity + (name->isCovered ? -step : step));
  }
}
