/*
 * Moves a share from 0 to 1 through the current clip and writes what its tracks' curves give there
 * to their nodes. Play starts through Hold, which picks the clip and shows it at once; Update then
 * moves the share on until the clip ends or wraps round. StateMachine drives the Clips on its own
 * node: it reads the conditions once in Created, and its Update plays the clip of the first
 * transition that applies. The current clip's name is the state, so calling Play directly changes
 * the state, too.
 */
#include "engine/figures/Clips.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/stage/Drawable.h"

REGISTER(Clips)
REGISTER(StateMachine)

// --- clips

const Clips::Clip* Clips::Find(std::string_view name) const {
  auto found = std::ranges::find(clips, name, &Clip::name);
  return found == clips.end() ? nullptr : &*found;
}

void Clips::Activated() {
  if (!start.empty()) Play(start);
}

bool Clips::Play(std::string_view name, float newSpeed) {
  // Hold comes first because it clears playing. A name that isn't found leaves the running clip
  // untouched. Backwards starts from share 1.
  if (!Hold(name, newSpeed < 0 ? 1 : 0)) return false;
  currentSpeed = newSpeed;
  playing = true;
  return true;
}

bool Clips::Hold(std::string_view name, float newShare) {
  const Clip* clip = Find(name);
  if (!clip) return false;
  // Points into clips, so that vector must not be resized or reordered while a clip is current.
  current = clip;
  share = Clamp01(newShare);
  rounds = 0;
  playing = false;
  // Ends the wait of whoever holds an Until for the clip before.
  count++;
  Show();
  return true;
}

void Clips::Stop() { playing = false; }

// Backwards, share falls from 1, so after two rounds and at 0.75 this gives 2.25.
float Clips::Passes() const { return float(rounds) + (currentSpeed < 0 ? 1 - share : share); }

Until Clips::Ended() {
  return {[self = Ref(this), count = count] { return !self || !self->playing || self->count != count; }};
}

void Clips::Update() {
  if (!playing) return;
  share += Time().delta * speed * currentSpeed / std::max(current->seconds, 1e-3f);
  bool isOver = share >= 1 || share < 0;
  if (isOver && current->loops) {
    // A long frame may pass several ends: 2.3 adds two rounds and leaves 0.3, while -0.2 backwards
    // adds one and leaves 0.8.
    rounds += std::max(1, int(std::abs(std::floor(share))));
    share -= std::floor(share);
  } else if (isOver) {
    share = Clamp01(share);
    playing = false;
  }
  Show();
  // Comes last, so that the final moment of this clip can't overwrite what a handler starts.
  if (!playing) ended(current->name);
}

// The fields of this name and type on the node's components.
template <class T>
static void SetFields(Node& node, std::string_view name, const T& value) {
  for (Component* component : node.Components()) {
    const ComponentType::Field* field = component->Type().FindField(name);
    if (!field || field->type != &FieldTypeOf<T>()) continue;
    T& current = *static_cast<T*>(field->In(*component));
    if (current == value) continue;
    current = value;
    node.LayoutChanged();
  }
}

void Clips::Show() const {
  for (const Track& track : current->tracks) {
    Ref<Node> changed = track.node == Ref<Node>() ? Ref<Node>(node) : track.node;  // one that is gone stays gone
    auto apply = [&](const auto& curve, auto&& set) {
      if (!curve.IsEmpty() && share >= curve.keys.front().at && changed) set(curve.At(share, track.ease));
    };
    apply(track.position, [&](Vec2 value) { changed->SetPosition(value); });
    apply(track.scale, [&](Vec2 value) { changed->SetScale(value); });
    apply(track.rotation, [&](float value) { changed->SetRotation(value); });
    apply(track.opacity, [&](float value) { changed->opacity = Clamp01(value); });
    apply(track.color, [&](Color value) { SetFields(*changed, "color", value); });
    apply(track.picture, [&](const Picture* value) { SetFields(*changed, "picture", value); });
    apply(track.active, [&](bool value) { changed->SetActive(value); });
  }
}

// --- states

void StateMachine::Created() {
  clips = node->GetOrAdd<Clips>();
  for (const Transition& transition : transitions) {
    auto& list = conditions.emplace_back();
    std::string_view rest = transition.when;
    while (!rest.empty()) {
      std::string_view one = rest.substr(0, rest.find(' '));
      // The last word has no blank after it; min keeps the cut within the text.
      rest.remove_prefix(std::min(one.size() + 1, rest.size()));
      if (!one.empty()) list.push_back(ReadCondition(one));
    }
  }
}

StateMachine::Condition StateMachine::ReadCondition(std::string_view text) {
  if (text == "ended") return {Condition::Ended, 0, 0};
  if (text[0] == '!') return {Condition::IsNot, IndexOf(text.substr(1)), 0};
  size_t sign = text.find_first_of("=!<>");
  if (sign == text.npos) return {Condition::Is, IndexOf(text), 0};
  Condition::Kind kind = text[sign] == '='   ? Condition::Equal
                         : text[sign] == '!' ? Condition::Unequal
                         : text[sign] == '<' ? Condition::Less
                                             : Condition::Greater;
  Condition condition{kind, IndexOf(text.substr(0, sign)), 0};
  // In "Dice!=3" the sign is two characters long, in "Dice=3" only one; the number starts after
  // it.
  if (!ReadText(text.substr(sign + (kind == Condition::Unequal ? 2 : 1)), condition.value)) {
    LogWarning("{}: the condition \"{}\" can't be read", node->name, text);
  }
  return condition;
}

// Parameters are added at 0 when first named and never removed, so the indices kept in conditions
// stay valid.
size_t StateMachine::IndexOf(std::string_view name) {
  auto found = std::ranges::find(parameters, name, &Parameter::name);
  if (found != parameters.end()) return size_t(found - parameters.begin());
  parameters.push_back({std::string(name)});
  return parameters.size() - 1;
}

void StateMachine::Set(std::string_view parameter, double value) { parameters[IndexOf(parameter)].value = value; }

double StateMachine::Get(std::string_view parameter) const {
  auto found = std::ranges::find(parameters, parameter, &Parameter::name);
  return found == parameters.end() ? 0 : found->value;
}

bool StateMachine::Holds(const Condition& condition) const {
  // Also true when the clip was stopped or is only held.
  if (condition.kind == Condition::Ended) return !clips->IsPlaying();
  double value = parameters[condition.parameter].value;
  switch (condition.kind) {
    case Condition::Is:
      return value != 0;
    case Condition::IsNot:
      return value == 0;
    case Condition::Equal:
      return value == condition.value;
    case Condition::Unequal:
      return value != condition.value;
    case Condition::Less:
      return value < condition.value;
    default:
      return value > condition.value;
  }
}

void StateMachine::Update() {
  for (size_t i = 0; i < conditions.size(); i++) {
    const Transition& transition = transitions[i];
    // Without from, the current state is left out, or its clip would start anew each frame while
    // the conditions hold.
    bool isFromHere = transition.from.empty() ? transition.to != State() : transition.from == State();
    // A transition without conditions is taken at once, as all_of is true for an empty list.
    if (!isFromHere || !std::ranges::all_of(conditions[i], [&](auto& one) { return Holds(one); })) continue;
    clips->Play(transition.to);
    return;
  }
}
