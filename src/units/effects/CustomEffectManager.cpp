#include "units/effects/CustomEffectManager.h"

#include "core/Clock.h"
#include "engine/figures/Ghost.h"
#include "engine/figures/Sprite.h"
#include "engine/stage/Stage.h"
#include "shell/player/PlayState.h"
#include "units/body/UnitSkin.h"
#include "units/skills/ShotSkill.h"
#include "world/GameContainer.h"

namespace {

bool IsInCamera(Vec2 position) {
  Vec2 place = ToCanvas(position), half = TheScreen().size / 2;
  return std::abs(place.x) < half.x && std::abs(place.y) < half.y;
}

// Those of the body or the shot on whose node it is. It is switched off while there are none.
class CustomEffects : public Component {
 public:
  Ref<Node> ground;  // on which ghosts stay behind

  void Add(const AddGhostTrail& entry, uint32_t buffID) {
    if (entry.dependsOnDistance && entry.delay <= 0) return;  // there would be no end of them
    trails.push_back({entry, buffID, node->GlobalPosition()});
    SetEnabled(true);
  }

  void Add(const AddGlitter& entry, uint32_t buffID) {
    glitter = {entry, buffID};
    SetEnabled(true);
  }

  void RemoveTrails(uint32_t buffID) {
    std::erase_if(trails, [&](const Trail& trail) { return trail.buffID == buffID; });
  }
  void RemoveGlitter(uint32_t buffID) {
    if (glitter && glitter->buffID == buffID) EndGlitter();
  }

  // A way that was gone unseen leaves no ghosts.
  void Activated() override {
    for (Trail& trail : trails) trail.prevPos = node->GlobalPosition();
  }

  void Update() override {
    for (Trail& trail : trails) Extend(trail);
    if (glitter) Pulse();
    if (trails.empty() && !glitter) SetEnabled(false);
  }

 protected:
  virtual bool IsCopied(const Drawable& part) const = 0;
  virtual AddGlitter Played(AddGlitter entry) const = 0;  // `loop` and `yoyo` as they count here
  virtual void Paint(Color tint, Color dark) = 0;
  virtual void Unpaint() = 0;

 private:
  struct Trail {
    AddGhostTrail entry;
    uint32_t buffID;
    Vec2 prevPos;
    double availableAt = -1;  // of the world server
  };
  struct Glitter {
    AddGlitter entry;
    uint32_t buffID;
    float age = 0;
  };

  void Extend(Trail& trail) {
    Vec2 position = node->GlobalPosition();
    if (playState.powerSaving) trail.prevPos = position;
    if (playState.powerSaving || !ground || !IsInCamera(position)) return;
    if (trail.entry.dependsOnDistance) return FillWay(trail.entry, std::exchange(trail.prevPos, position), position);
    if (worldClock.ServerTime() < trail.availableAt) return;
    trail.availableAt = worldClock.ServerTime() + trail.entry.delay;
    LeaveGhost(trail.entry, position);
  }

  // Of a far jump only the end is filled.
  void FillWay(const AddGhostTrail& entry, Vec2 from, Vec2 to) {
    constexpr int most = 16;
    float steps = std::ceil(Distance(from, to) / entry.delay);
    for (int back = int(std::min<float>(steps, most)); back > 0; back--) {
      LeaveGhost(entry, from + (to - from).Normalized() * (entry.delay * (steps - float(back))));
    }
  }

  void LeaveGhost(const AddGhostTrail& entry, Vec2 position) {
    constexpr int overShadows = 1100;  // and behind all that stands: a ghost hides nobody
    GhostStyle style{entry.timeToDisappear, entry.tintColor, entry.tintEndColor, entry.darkColor, entry.darkEndColor};
    Node* ghost = Ghost::Leave(*node, style, [this](const Drawable& part) { return IsCopied(part); })->node;
    ghost->layer = Layer::Default;
    ghost->order = overShadows;
    ghost->SetParent(ground.Get());
    ghost->SetGlobalPosition(position);
  }

  // From the end colours to the first ones and, with `yoyo`, back again. Then it rests.
  void Pulse() {
    const AddGlitter entry = Played(glitter->entry);
    float period = std::max(entry.timeToDisappear + entry.loopDelay, Time().delta);
    glitter->age += Time().delta;
    if (entry.loop != -1 && glitter->age >= period * float(std::max(entry.loop, 0) + 1)) return EndGlitter();
    if (playState.powerSaving || period <= 0) return;
    float seconds = std::fmod(glitter->age, period);
    float done = seconds < entry.timeToDisappear ? seconds / entry.timeToDisappear : 1;
    float share = std::abs(Lerp(-1.0f, entry.yoyo ? 1.0f : 0.0f, done));
    Paint(Lerp(entry.tintColor, entry.tintEndColor, share), Lerp(entry.darkColor, entry.darkEndColor, share));
  }

  void EndGlitter() {
    glitter.reset();
    Unpaint();
  }

  std::vector<Trail> trails;
  std::optional<Glitter> glitter;
};

// On the body of a unit: its figures, without what it wears or what buffs have put on it.
class UnitCustomEffects final : public CustomEffects {
 public:
  Ref<MovableUnit> unit;

 private:
  bool IsCopied(const Drawable& part) const override {
    return std::ranges::any_of(unit->unitSkin->spines, [&](auto& spine) { return spine.Get() == &part; });
  }
  AddGlitter Played(AddGlitter entry) const override {
    if (!entry.yoyo) entry.loop = 0;
    return entry;
  }
  void Paint(Color tint, Color dark) override { unit->unitSkin->SetTintColor(tint, dark); }
  void Unpaint() override { unit->ShowTint(); }
};

// On a shot: its sprites.
class SkillCustomEffects final : public CustomEffects {
 public:
  static constexpr uint32_t noBuff = 0;  // they stay when the buff ends

  // Anew for each flight: the trail of the last one has gone to another shot.
  void FindSprites() {
    if (!sprites.empty()) return;
    for (Sprite* sprite : node->AllInChildren<Sprite>()) sprites.push_back({sprite, sprite->color, sprite->dark});
  }
  void Deactivated() override {
    RemoveTrails(noBuff);
    RemoveGlitter(noBuff);
    for (Original& one : sprites) {
      if (one.sprite) one.sprite->color = one.color, one.sprite->dark = one.dark;
    }
    sprites.clear();
  }

 private:
  struct Original {
    Ref<Sprite> sprite;
    Color color, dark;
  };

  bool IsCopied(const Drawable& part) const override {
    // Added light would pile up.
    return std::ranges::any_of(sprites, [&](auto& one) { return one.sprite.Get() == &part && !one.sprite->additive; });
  }
  AddGlitter Played(AddGlitter entry) const override {
    entry.yoyo = true;
    return entry;
  }
  void Paint(Color tint, Color dark) override {
    for (Original& one : sprites) {
      if (one.sprite) one.sprite->color = one.color * tint, one.sprite->dark = dark;
    }
  }
  void Unpaint() override {}  // it keeps its last colours until it has landed

  std::vector<Original> sprites;
};

template <class Entry>
void AddToUnit(const Entry& entry, MovableUnit& unit, uint32_t buffID) {
  auto* effects = unit.unitSkin->node->GetOrAdd<UnitCustomEffects>();
  effects->unit = &unit;
  effects->ground = unit.node->Parent();
  effects->Add(entry, buffID);
}

template <class Entry>
void AddToSkill(const Entry& entry, ShotSkill& shot) {
  GameContainer* field = GameContainer::Get();
  if (!field || playState.powerSaving) return;
  auto* effects = shot.node->GetOrAdd<SkillCustomEffects>();
  effects->FindSprites();
  effects->ground = MovableUnit::SkillRoom(field->node);
  effects->Add(entry, SkillCustomEffects::noBuff);
}

}  // namespace

void CustomEffectManager::AddGhostTrailToUnit(const AddGhostTrail& addGhostTrail, MovableUnit& unit, uint32_t buffID) {
  AddToUnit(addGhostTrail, unit, buffID);
}
void CustomEffectManager::AddGlitterToUnit(const AddGlitter& addGlitter, MovableUnit& unit, uint32_t buffID) {
  AddToUnit(addGlitter, unit, buffID);
}

void CustomEffectManager::RemoveGhostTrailFromUnitByBuff(MovableUnit& unit, uint32_t buffID) {
  if (auto* effects = unit.unitSkin->node->Get<UnitCustomEffects>()) effects->RemoveTrails(buffID);
}
void CustomEffectManager::RemoveGlitterFromUnitByBuffID(MovableUnit& unit, uint32_t buffID) {
  if (auto* effects = unit.unitSkin->node->Get<UnitCustomEffects>()) effects->RemoveGlitter(buffID);
}

void CustomEffectManager::AddGhostTrailToSkill(const AddGhostTrail& addGhostTrail, ShotSkill& shotSkill) {
  AddToSkill(addGhostTrail, shotSkill);
}
void CustomEffectManager::AddGlitterToSkill(const AddGlitter& addGlitter, ShotSkill& shotSkill) {
  AddToSkill(addGlitter, shotSkill);
}
