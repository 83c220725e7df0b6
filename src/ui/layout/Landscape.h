#pragma once
#include "engine/object/Node.h"

// Another place for its node while the phone lies on its side:
//
//   <RoundButton anchor="bottom" Landscape.anchor="right" Landscape.position="-24 0"/>
//
// They are written as on the node itself; what is missing stays as it is.
class Landscape : public Component {
  FIELDS(Component, anchor, position, size, scale, floating, showInPortrait, showInLandscape)
 public:
  std::string anchor, position, size, scale;
  bool floating = false;  // it leaves its row or column
  bool showInPortrait = true, showInLandscape = true;

  void Created() override;

 private:
  static void WatchScreen();
  void Place();

  struct {
    Vec2 anchorMin, anchorMax, pivot, position, size, scale;
  } upright;
};
