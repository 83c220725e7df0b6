#pragma once
// Named motions of a part of a screen, or of an effect, written in its file:
//
//   <Node name="Level" Clips.start="Show">
//     <clips name="Show" seconds="0.4">
//       <tracks node="Level/Icon" scale="0 1.2 1" ease="OutBack"/>       three keys, spread evenly over the clip
//       <tracks node="Level/Words" opacity="0:0 0.5:1" active="true"/>   keys with their places in it, from 0 to 1
//     </clips>
//
// A track changes only what it names, and from its first key on, so that another track can do what comes before.
#include "engine/figures/Curve.h"
#include "engine/frame/Routine.h"
#include "engine/object/Event.h"
#include "engine/object/Node.h"

class Clips : public Component {
  FIELDS(Component, clips, start, speed, ended)
 public:
  struct Track {
    RECORD(node, position, scale, rotation, opacity, color, active, picture, ease)
    Ref<Node> node;  // none: that of the clips
    Curve<Vec2> position, scale;
    Curve<float> rotation, opacity;
    Curve<Color> color;  // of all that the node draws itself
    Curve<bool> active;
    Curve<const Picture*> picture;
    Ease ease = Ease::OutQuad;  // from each key to the next
  };
  struct Clip {
    RECORD(name, seconds, loops, tracks)
    std::string name;
    float seconds = 0.3f;
    bool loops = false;
    std::vector<Track> tracks;
  };

  std::vector<Clip> clips;
  std::string start;         // plays whenever the node becomes active
  float speed = 1;           // of all clips
  Event<std::string> ended;  // a clip that does not loop has reached its end

  bool Has(std::string_view clip) const { return Find(clip); }
  // Shows its first moment at once and goes on from there; backwards from its end when the speed is negative. Replaces
  // the clip that plays. False when there is no such clip.
  bool Play(std::string_view clip, float speed = 1);
  bool Hold(std::string_view clip, float share);  // shows this moment of it, from 0 to 1, and stays there
  void Stop();                                    // everything stays as it is

  bool IsPlaying() const { return playing; }
  bool IsPlaying(std::string_view clip) const { return playing && current->name == clip; }
  std::string_view Current() const { return current ? std::string_view(current->name) : std::string_view(); }
  float Share() const { return share; }  // of the current clip that is over, from 0 to 1
  float Passes() const;                  // how often it has run: 1.5 in the middle of the second time
  Until Ended();                         // co_await clips->Ended(): until the clip has ended, stopped or been replaced

  void Activated() override;
  void Update() override;

 private:
  const Clip* Find(std::string_view name) const;
  void Show() const;

  const Clip* current = nullptr;
  float share = 0, currentSpeed = 1;
  int rounds = 0;  // that are over, of one that loops
  bool playing = false;
  uint32_t count = 0;  // of the clips that have begun
};

// Chooses the clips on its node by parameters that the game sets. Each clip is a state.
//
//   <transitions from="Rest" to="Roll" when="IsMoving"/>               without `from`: from every other state
//   <transitions from="Roll" to="Rest" when="ended !IsMoving Dice=3"/>  all of it must hold; `ended`: the clip is over
//
// Numbers are compared by = != < >.
class StateMachine : public Component {
  FIELDS(Component, transitions)
 public:
  struct Transition {
    RECORD(from, to, when)
    std::string from, to, when;
  };

  std::vector<Transition> transitions;

  void Set(std::string_view parameter, double value);  // true is 1
  double Get(std::string_view parameter) const;        // 0 when it was never set

  std::string_view State() const { return clips ? clips->Current() : std::string_view(); }
  float Share() const { return clips ? clips->Share() : 0; }  // of its clip that is over

  void Created() override;
  void Update() override;

 private:
  struct Parameter {
    std::string name;
    double value = 0;
  };
  struct Condition {
    enum Kind { Ended, Is, IsNot, Equal, Unequal, Less, Greater } kind;
    size_t parameter;
    double value;
  };

  size_t IndexOf(std::string_view parameter);
  Condition ReadCondition(std::string_view text);
  bool Holds(const Condition& condition) const;

  Ref<Clips> clips;
  std::vector<Parameter> parameters;
  std::vector<std::vector<Condition>> conditions;  // of each transition
};
