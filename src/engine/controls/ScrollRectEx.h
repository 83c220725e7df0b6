#pragma once
#include "engine/input/TouchHandler.h"
#include "engine/object/Event.h"
#include "engine/object/Node.h"

ENUM(ScrollMovement, Elastic, Clamped)

// Shows a part of what is larger. The content moves inside its parent, which usually has a Mask. Content that fits
// rests where its pivot says.
class ScrollRectEx : public Component, public TouchHandler {
  FIELDS(Component, content, horizontal, vertical, movement, elasticity, inertia, wheelStep, horizontalBar, verticalBar,
         moved, dragBegun, dragEnded)
 public:
  Ref<Node> content;
  bool horizontal = false, vertical = true;
  ScrollMovement movement = ScrollMovement::Elastic;
  float elasticity = 0.1f;  // seconds in which it swings back, about
  float inertia = 0.135f;   // what is left of the speed after a second; 0 stops at once
  float wheelStep = 120;
  Maybe<Node> horizontalBar, verticalBar;  // cover as much of their parents as is shown of the content

  Event<> moved;  // whenever content or view have another place or size, whatever the cause
  Event<> dragBegun, dragEnded;

  // From 0 (the left, the bottom) to 1 (the right, the top). Setting it ends the movement.
  Vec2 Position() const;
  void SetHorizontalPosition(float position) { SetPosition(&Vec2::x, position); }
  void SetVerticalPosition(float position) { SetPosition(&Vec2::y, position); }
  // Brings the middle of an element to this place in the view, as far as the content reaches.
  void ScrollTo(const Node& element, Vec2 place = {0.5f, 0.5f});

  bool IsDragging() const { return isDragged; }
  Vec2 Velocity() const { return velocity; }  // units a second
  void SetVelocity(Vec2 to) { velocity = to; }
  void Stop() { velocity = {}; }

  void LateUpdate() override;
  void Follow() override;
  void Deactivated() override { Stop(); }  // else it would glide on when it shows again, and take the first tap
  void OnMayDrag(const Touch& touch) override;
  // A drag that goes crosswise is for an outer view.
  bool TakesDrag(const Touch& touch, bool isLeftOver) override;
  void OnBeginDrag(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnEndDrag(const Touch& touch) override;
  bool OnWheel(Vec2 steps) override;

 protected:
  virtual bool GoesOnForOthers() const { return false; }  // takes the drags of lists on it that have come to their end
  using Axis = float Vec2::*;

  Vec2 InView(Vec2 canvasPoint) const;
  void Grab(Vec2 canvasPoint);  // the content follows the finger from here
  void MoveContent(Vec2 by);
  void KeepInside();
  virtual void ContentMoved() {}  // before others hear `moved`

  bool HasView() const { return content && content->Parent(); }
  Rect ViewArea() const { return content->Parent()->LocalRect(); }
  Rect ContentArea() const;  // seen from the view's pivot, as ViewArea is

 private:
  struct Range {
    float low, high;
  };

  Range RangeOf(Axis axis) const;
  void SetPosition(Axis axis, float position);
  float Beyond(Axis axis, Vec2 corner) const;  // how far the content's lower left corner is outside its range
  bool IsAtEnd(Axis axis, float way) const;
  bool Scrolls(Axis axis) const { return axis == &Vec2::x ? horizontal : vertical; }
  void Measure(float seconds);
  void Glide(float seconds);
  void TellMoved();
  void ShowBar(Node& bar, Axis axis) const;

  bool isDragged = false;
  Vec2 grabbedAt, cornerThen;  // finger and content when the drag began
  Vec2 velocity, lastCorner;
  Rect toldContent, toldView;
};
