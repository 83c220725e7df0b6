#include "engine/frame/Tween.h"

#include <numbers>
#include <vector>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"
#include "engine/object/Node.h"

// A value of a node that tweens know by name, so that a clone can take its end value.
struct TweenedValue {
  Vec2 (*get)(const Node&);
  void (*set)(Node&, Vec2);
};

struct TweenState {
  Ref<Node> target;
  Ref<Component> owner;   // of a tween whose value is its own affair
  bool hasOwner = false;  // it ends with that one, whose node may stay: as a picture of a closed screen
  const TweenedValue* value = nullptr;
  std::function<void(float)> set;  // used when there is no `value`: hears the eased share of the way

  Vec2 from, to;
  bool knowsFrom = false;
  float seconds = 0, delay = 0, elapsed = 0;
  int loops = 1;
  bool backAndForth = false, isReal = false, running = true;
  Ease ease = Ease::OutQuad;
  std::function<float(float)> curve;
  std::function<void()> then;

  void Advance();
  void Apply(float share);
  bool EndsAtStart() const { return backAndForth && loops % 2 == 0; }
  bool HasLostOwner() const { return hasOwner && !owner; }
  const char* Name() const { return owner ? owner->TypeName() : target->name.c_str(); }
  Vec2 End() const { return !EndsAtStart() ? to : knowsFrom ? from : value->get(*target); }
  void Finish(bool completed);
};

namespace {

constexpr TweenedValue position{[](const Node& node) { return node.Position(); },
                                [](Node& node, Vec2 to) { node.SetPosition(to); }};
constexpr TweenedValue x{[](const Node& node) { return Vec2{node.Position().x, 0}; },
                         [](Node& node, Vec2 to) { node.SetX(to.x); }};
constexpr TweenedValue y{[](const Node& node) { return Vec2{node.Position().y, 0}; },
                         [](Node& node, Vec2 to) { node.SetY(to.x); }};
constexpr TweenedValue scale{[](const Node& node) { return node.Scale(); },
                             [](Node& node, Vec2 to) { node.SetScale(to); }};
constexpr TweenedValue rotation{[](const Node& node) { return Vec2{node.Rotation(), 0}; },
                                [](Node& node, Vec2 to) { node.SetRotation(to.x); }};
constexpr TweenedValue size{[](const Node& node) { return node.WantedSize(); },
                            [](Node& node, Vec2 to) { node.SetSize(to); }};
constexpr TweenedValue opacity{[](const Node& node) { return Vec2{node.opacity, 0}; },
                               [](Node& node, Vec2 to) { node.opacity = to.x; }};

auto& tweens = *new std::vector<std::shared_ptr<TweenState>>;

template <class Call>
void EachOn(const Node& node, Call&& call) {
  for (size_t i = 0, count = tweens.size(); i < count; i++) {
    auto tween = tweens[i];
    if (tween->running && tween->target.Get() == &node) call(tween);
  }
}

// Once no tween changes it any more
Vec2 Resting(const Node& node, const TweenedValue& value) {
  Vec2 resting = value.get(node);
  EachOn(node, [&](auto& tween) {
    if (tween->value == &value) resting = tween->End();
  });
  return resting;
}

}  // namespace

// --- making them

Tween::Tween(std::shared_ptr<TweenState> begun) : state(std::move(begun)) {
  if (state->target && !state->HasLostOwner()) {
    state->target->tweens++;
    tweens.push_back(state);
  } else {
    state->running = false;
  }
}

static Tween StartValue(Node* node, const TweenedValue& value, Vec2 to, float seconds) {
  auto state = std::make_shared<TweenState>();
  state->target = node;
  state->value = &value;
  state->to = to;
  state->seconds = seconds;
  return Tween(std::move(state));
}

Tween MoveTo(Node* node, Vec2 to, float seconds) { return StartValue(node, position, to, seconds); }
Tween MoveXTo(Node* node, float to, float seconds) { return StartValue(node, x, {to, 0}, seconds); }
Tween MoveYTo(Node* node, float to, float seconds) { return StartValue(node, y, {to, 0}, seconds); }
Tween ScaleTo(Node* node, Vec2 to, float seconds) { return StartValue(node, scale, to, seconds); }
Tween ScaleTo(Node* node, float to, float seconds) { return StartValue(node, scale, {to, to}, seconds); }
Tween TurnTo(Node* node, float degrees, float seconds) { return StartValue(node, rotation, {degrees, 0}, seconds); }
Tween SizeTo(Node* node, Vec2 to, float seconds) { return StartValue(node, size, to, seconds); }
Tween FadeTo(Node* node, float to, float seconds) { return StartValue(node, opacity, {to, 0}, seconds); }

Tween MoveBy(Node* node, Vec2 way, float seconds) { return MoveTo(node, node->Position() + way, seconds); }

Tween Animate(Component* target, float from, float to, float seconds, std::function<void(float)> set) {
  auto state = std::make_shared<TweenState>();
  state->target = target->node;
  state->owner = target;
  state->hasOwner = true;
  state->from = {from, 0};
  state->to = {to, 0};
  state->knowsFrom = true;
  state->seconds = seconds;
  state->set = std::move(set);
  return Tween(std::move(state));
}

// Puts back what still swings, so that the next swing does not take a place on the way for that of rest.
static void EndSwing(const Node& node, const TweenedValue& value) {
  EachOn(node, [&](auto& tween) {
    if (!tween->set || tween->value != &value) return;
    tween->Apply(1);
    tween->Finish(true);
  });
}

// A movement around where the value comes to rest, which is where it ends.
static Tween Swing(Node* node, const TweenedValue& value, float seconds, std::function<Vec2(float)> away) {
  EndSwing(*node, value);
  auto state = std::make_shared<TweenState>();
  state->target = node;
  state->value = &value;
  state->from = state->to = Resting(*node, value);
  state->knowsFrom = true;
  state->seconds = seconds;
  state->ease = Ease::Linear;
  state->set = [node, &value, rest = state->to, away = std::move(away)](float share) {
    value.set(*node, rest + away(share));
  };
  return Tween(std::move(state));
}

Tween Shake(Node* node, float seconds, float strength, int vibrations, float randomness) {
  return Swing(node, position, seconds, [=](float share) {
    float turn = share * float(vibrations) * std::numbers::pi_v<float> * seconds;
    return Vec2{std::sin(turn * 2), std::sin(turn * 2.7f) * randomness / 90} * (strength * (1 - share));
  });
}

Tween Punch(Node* node, Vec2 by, float seconds, int vibrations) {
  return Swing(node, scale, seconds, [=](float share) {
    return by * (std::cos(share * float(vibrations) * std::numbers::pi_v<float>) *
                 std::sin(share * std::numbers::pi_v<float>) * (1 - share));
  });
}

// --- running them

void TweenState::Apply(float share) {
  if (set) {
    set(value ? share : from.x + (to.x - from.x) * share);
  } else {
    value->set(*target, from + (to - from) * share);
  }
}

void TweenState::Advance() {
  elapsed += isReal ? Time().realDelta : Time().delta;
  if (loops < 0 && elapsed - delay >= 2 * seconds) elapsed -= 2 * seconds;  // some run for days
  float time = elapsed - delay;
  if (time < 0) return;
  if (!knowsFrom) from = value->get(*target);
  knowsFrom = true;
  int rounds = seconds > 0 ? int(time / seconds) : loops < 0 ? 0 : loops;
  bool isOver = loops >= 0 && rounds >= loops;
  float way = isOver ? 1 : seconds > 0 ? time / seconds - float(rounds) : 1;
  if (isOver) rounds = loops - 1;
  if (backAndForth && rounds % 2 == 1) way = 1 - way;
  Apply(curve ? curve(way) : Eased(ease, way));
  if (isOver) Finish(true);
}

void TweenState::Finish(bool completed) {
  if (!running) return;
  running = false;
  if (target) target->tweens--;
  if (completed && then) then();
}

void Tween::Update() {
  std::erase_if(tweens, [](auto& tween) { return !tween->running; });
  for (size_t i = 0, count = tweens.size(); i < count; i++) {
    auto tween = tweens[i];
    if (!tween->running) continue;
    if (tween->HasLostOwner() || !Guard(tween->Name(), "a tween", [&] { tween->Advance(); })) tween->Finish(false);
  }
}

void Tween::End(bool completing) {
  if (!IsRunning()) return;
  auto self = state;
  completing &= !self->HasLostOwner();
  if (completing) {
    if (!self->knowsFrom) self->from = self->value->get(*self->target);
    self->Apply(self->EndsAtStart() ? 0 : 1);
  }
  self->Finish(completing);
}

bool Tween::IsRunning() const { return state && state->running; }

void Tween::EndOn(const Node* target, bool completing) {
  if (target && target->tweens == 0) return;
  for (size_t i = 0, count = tweens.size(); i < count; i++) {
    auto tween = tweens[i];
    if (!tween->running || tween->target.Get() != target) continue;
    Tween handle;
    handle.state = tween;
    handle.End(completing);
  }
}

void Tween::TargetEnded(Node& node) {
  if (node.tweens > 0) EachOn(node, [](auto& tween) { tween->Finish(false); });
}

void Tween::TakeEndValues(const Node& original, Node& copy) {
  if (original.tweens == 0) return;
  EachOn(original, [&](auto& tween) {
    if (tween->value) tween->value->set(copy, tween->End());
  });
}

Vec2 RestingScale(const Node& node) { return Resting(node, scale); }

// --- options

Tween& Tween::SetEase(Ease ease) {
  state->ease = ease;
  return *this;
}

Tween& Tween::SetEase(std::function<float(float)> curve) {
  state->curve = std::move(curve);
  return *this;
}

Tween& Tween::SetDelay(float seconds) {
  state->delay = seconds;
  return *this;
}

Tween& Tween::SetLoops(int count, bool backAndForth) {
  state->loops = count;
  state->backAndForth = backAndForth;
  return *this;
}

Tween& Tween::SetRealTime() {
  state->isReal = true;
  return *this;
}

Tween& Tween::From(Vec2 start) {
  state->from = start;
  state->knowsFrom = true;
  state->value->set(*state->target, start);
  return *this;
}

Tween& Tween::Then(std::function<void()> call) {
  state->then = std::move(call);
  return *this;
}
