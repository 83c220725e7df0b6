#pragma once
#include "engine/controls/Contents.h"
#include "engine/frame/Tween.h"

// How a control's node, and what is on it, change with its state. A file names only what is different then:
//
//   <Button StateTransitions.seconds="0.2">
//     <changes state="pressed" target="Icon" scale="1.2"/>
//     <changes state="off" target="Icon" color="#808080"/>
//   </Button>
//
// The states are "pressed", "off", "on" for what is switched on or selected, and "locked"; beside a CustomSelectable
// also "highlighted" and "selected".
class StateTransitions : public Component, public StateHolder {
  FIELDS(Component, changes, seconds)
 public:
  struct Change {
    std::string state;
    Maybe<Node> target;  // else the control's node
    float scale = 1;
    Vec2 shift, grow;  // units; only what has a size of its own can grow
    float opacity = 1;
    Color color;  // multiplies its own
    bool hidden = false;
    const Picture* sprite = nullptr;  // in place of an Image's own
    std::string clip;                 // one of its Clips, which plays then
    RECORD(state, target, scale, shift, grow, opacity, color, hidden, sprite, clip)
  };
  std::vector<Change> changes;
  float seconds = 0.1f;

  void ShowState(std::string_view state) override;

 private:
  struct Look {
    Vec2 scale, position, size;
    float opacity;
    Color color;
  };
  struct Target {
    Ref<Node> node;
    bool isActive;
    Look rest, from, to;
    std::optional<const Picture*> ownSprite;  // while it shows another
  };

  void FindTargets();
  static void ShowSprite(Target& target, const Picture* sprite);
  void Show(float way);
  static Look LookOf(const Node& node);

  std::vector<Target> targets;
  std::string shown;
  Tween motion;
};
