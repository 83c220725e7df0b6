#pragma once
#include "engine/object/Node.h"

// Places something anew when the screen is turned, also while it is hidden.
class HearsTurns : public Component {
 public:
  void Created() override;

 protected:
  virtual void Place() = 0;

 private:
  static void WatchScreen();
};

// Another place for its node while the phone lies on its side:
//
//   <RoundButton anchor="bottom" Landscape.anchor="right" Landscape.position="-24 0"/>
//
// They are written as on the node itself; what is missing stays as it is.
class Landscape : public HearsTurns {
  FIELDS(Component, anchor, position, size, scale, floating, asRow, showInPortrait, showInLandscape)
 public:
  std::string anchor, position, size, scale;
  bool floating = false;  // it leaves its row or column
  bool asRow = false;     // the column that it is places its children beside each other
  bool showInPortrait = true, showInLandscape = true;

  void Created() override;

 private:
  void Place() override;

  struct {
    Vec2 anchorMin, anchorMax, pivot, position, size, scale;
  } upright;
};
