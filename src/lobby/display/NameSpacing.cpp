#include <algorithm>

#include "data/ResourceUnit.h"
#include "engine/elements/Label.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"
#include "world/CoversField.h"
#include "world/GameContainer.h"

// Names serve the figures. The display lies over some of them: what people say and how they are called moves out from
// under it. A name fades while it lies on somebody's face, under speech or under another name that stands in front of
// it, when it would have to leave its owner, and when nobody could read it from so high up. A pet's also does beside
// monsters, where blows and their numbers fly. In a crowd plates are short.
class NameSpacing : public Component {
  FIELDS(Component)
 public:
  void LateUpdate() override;

 private:
  struct Name {
    Node* node;
    const MovableUnit* owner;
    bool isMinor;  // a pet's, or that of a monster at which the player aims
    int order;
    Rect area;
    bool isCovered = false;
  };
  struct Figure {
    const MovableUnit* owner;
    Rect face, whole;  // with the bars above it
  };

  static Figure FigureOf(const MovableUnit& unit);
  static Rect FightAround(const MovableUnit& unit);
  void FindCovers();
  void Collect(MovableUnit& unit);
  void PlaceSpeech(Node& bubble, float overName) const;
  bool MoveAside(Node& words, float most) const;
  void FadeCovered();
  bool LiesOnSomebody(const Name& name) const;

  std::vector<Rect> covers;  // canvas units
  std::vector<Name> names;   // from the front
  std::vector<Rect> speeches;
  std::vector<Figure> figures;
  std::vector<Rect> fights;  // around each monster
  int others = 0;            // players in view, beside the own
  bool isCrowd = false;
};
REGISTER(NameSpacing)

void NameSpacing::LateUpdate() {
  constexpr int crowd = 6;
  GameContainer* field = GameContainer::Get();
  if (!field || !field->resMap) return;
  FindCovers();
  names.clear();
  speeches.clear();
  figures.clear();
  fights.clear();
  others = 0;
  for (MovableUnit* unit : field->Units()) Collect(*unit);
  isCrowd = others > crowd;
  FadeCovered();
}

void NameSpacing::FindCovers() {
  constexpr float beyond = 1000;
  const Vec2 size = TheScreen().size;
  covers = CoversField::Areas();
  covers.push_back({-size.x / 2 - beyond, -size.y / 2, beyond, size.y});
  covers.push_back({size.x / 2, -size.y / 2, beyond, size.y});
}

NameSpacing::Figure NameSpacing::FigureOf(const MovableUnit& unit) {
  constexpr float bars = 0.5f;  // world units
  const Vec2 size = unit.unitSkin->GetSize() * unit.UnitScale(), feet = unit.position;
  return {&unit,
          {feet.x - size.x * 0.3f, feet.y + size.y * 0.4f, size.x * 0.6f, size.y * 0.4f},
          {feet.x - size.x * 0.4f, feet.y, size.x * 0.8f, size.y + bars}};
}

Rect NameSpacing::FightAround(const MovableUnit& unit) {
  constexpr float reach = 1;  // world units
  const Rect body = FigureOf(unit).whole;
  return {body.x - reach, body.y - reach, body.width + 2 * reach, body.height + 2 * reach};
}

void NameSpacing::Collect(MovableUnit& unit) {
  constexpr float mostOfName = 0.5f;  // of its width
  constexpr float tooHigh = 24;       // world units in half of the view
  const UnitStarter& above = *unit.starter;
  if (Node* bubble = above.canvasAlwaysOn->Find("SpeechBubble"); bubble && bubble->IsActive()) {
    PlaceSpeech(*bubble, above.canvasUI->IsActiveSelf() ? above.canvasUI->Height() : 0);
    speeches.push_back(bubble->Find("Speech")->GlobalRect());
    if (Node* emotion = above.canvasAlwaysOn->Find("Emotion")) emotion->SetY(bubble->Position().y + bubble->Height());
  }
  const bool isMinor = unit.resUnit->ContainsTag(Tag::PET) ||
                       (unit.resUnit->ContainsTag(Tag::ENEMY) && !unit.resUnit->ContainsTag(Tag::BOSS));
  if (!unit.IsDead() && !isMinor) figures.push_back(FigureOf(unit));
  if (!unit.IsDead() && unit.resUnit->ContainsTag(Tag::ENEMY)) fights.push_back(FightAround(unit));
  Node* name = unit.starter->ShownName();
  if (!name) return;
  const bool isOther = unit.UnitType() == MovableUnit::Type::PLAYER && !unit.isLocalPlayer;
  if (isOther) {
    others++;
    unit.starter->SetPlateShort(isCrowd);
  }
  const bool isFree = MoveAside(*name, mostOfName) && fieldView.halfHeight < tooHigh;
  const int order = unit.starter->canvasUI->order;
  names.insert(std::ranges::upper_bound(names, order, std::greater(), &Name::order),
               {name, &unit, isMinor, order, name->GlobalRect(), !isFree});
}

// Over the speaker's name, or else as far below as it takes to be read
void NameSpacing::PlaceSpeech(Node& bubble, float overName) const {
  constexpr float most = 0.9f, farthest = 3;  // of its width and height
  constexpr float gap = 2;
  Node& speech = *bubble.Find("Speech");
  bubble.SetY(overName);
  const Rect world = speech.GlobalRect(), area = Rect::Between(ToCanvas(world.Min()), ToCanvas(world.Max()));
  if (MoveAside(speech, most)) return;
  const float unit = Ratio(world.height, area.height * bubble.Parent()->GlobalMatrix().up.y);  // of the canvas
  std::vector<float> ways;
  for (const Rect& cover : covers) {
    const float way = area.Max().y - cover.y + gap;
    if (way > 0 && way < farthest * area.height) ways.push_back(way);
  }
  std::ranges::sort(ways);
  for (float way : ways) {
    bubble.SetY(overName - way * unit);
    if (MoveAside(speech, most)) return;
  }
  bubble.SetY(overName);
}

// To the nearer side, at most by so much of its width; else it stays and this is false.
bool NameSpacing::MoveAside(Node& words, float most) const {
  constexpr float gap = 2;
  words.SetX(0);
  const Rect world = words.GlobalRect();
  Rect area = Rect::Between(ToCanvas(world.Min()), ToCanvas(world.Max()));
  const float start = area.x;
  for (const Rect& cover : covers) {
    if (!cover.Overlaps(area)) continue;
    const float left = cover.x - area.Max().x - gap, right = cover.Max().x - area.x + gap;
    area.x += -left < right ? left : right;
  }
  const bool isFree = std::ranges::none_of(covers, [&](const Rect& cover) { return cover.Overlaps(area); });
  if (!isFree || std::abs(area.x - start) > most * area.width) return false;
  const float unit = words.Parent()->GlobalMatrix().right.x;
  words.SetX(Ratio(ToWorld({area.x, 0}).x - world.x, unit));
  return true;
}

void NameSpacing::FadeCovered() {
  constexpr float fadeSeconds = 0.15f, returnSeconds = 0.6f;  // slowly, since who walks is soon covered again
  for (auto name = names.begin(); name != names.end(); ++name) {
    auto liesThere = [&](const Rect& area) { return area.Overlaps(name->area); };
    auto hides = [&](const Name& other) { return !other.isCovered && liesThere(other.area); };
    name->isCovered |= (name->isMinor && isCrowd) || LiesOnSomebody(*name) || std::any_of(names.begin(), name, hides) ||
                       std::ranges::any_of(speeches, liesThere);
    const float step = name->isCovered ? -Time().realDelta / fadeSeconds : Time().realDelta / returnSeconds;
    name->node->opacity = Clamp01(name->node->opacity + step);
  }
}

// Minor names leave the whole of them free.
bool NameSpacing::LiesOnSomebody(const Name& name) const {
  const bool isPet = name.owner->resUnit->ContainsTag(Tag::PET);
  if (isPet && std::ranges::any_of(fights, [&](const Rect& fight) { return fight.Overlaps(name.area); })) return true;
  return std::ranges::any_of(figures, [&](const Figure& figure) {
    return figure.owner != name.owner && (name.isMinor ? figure.whole : figure.face).Overlaps(name.area);
  });
}
