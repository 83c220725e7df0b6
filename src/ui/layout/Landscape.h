#pragma once
#include "engine/object/Node.h"

// Another place for its node while the screen is wider than high:
//
//   <RoundButton anchor="bottom" Landscape.anchor="right" Landscape.position="-24 0"/>
//
// They are written as on the node itself; what is missing stays as it is.
class Landscape : public Component {
  FIELDS(Component, anchor, position, size, scale, floating, narrowAnchor, narrowPosition, narrowSize, narrowScale,
         narrowFloating, showInPortrait, showInLandscape)
 public:
  std::string anchor, position, size, scale;
  bool floating = false;                                              // it leaves its row or column
  bool narrowFloating = true;                                         // the same where it is nearly square
  std::string narrowAnchor, narrowPosition, narrowSize, narrowScale;  // over those, where it is nearly square
  bool showInPortrait = true, showInLandscape = true;

  void Created() override;

 private:
  static void WatchScreen();
  void Place();

  struct {
    Vec2 anchorMin, anchorMax, pivot, position, size, scale;
  } upright;
};
