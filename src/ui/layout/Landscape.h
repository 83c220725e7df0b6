#pragma once
#include "engine/object/Node.h"

// Places something anew when the screen is turned, also while it is hidden. What it knows of the other way round is
// among its fields: a list goes on making copies of its cells.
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
  FIELDS(Component, anchor, position, size, scale, floating, asRow, showInPortrait, showInLandscape, isLying, upright)
 public:
  std::string anchor, position, size, scale;
  bool floating = false;  // it leaves its row or column
  bool asRow = false;     // the column that it is places its children beside each other
  bool showInPortrait = true, showInLandscape = true;

  void Created() override;
  void SetUprightHeight(float height);  // for who makes the node as high as what it shows

 protected:
  virtual bool Holds() const;

 private:
  void Place() override;

  struct Placement {
    Vec2 anchorMin, anchorMax, pivot, position, size, scale;
    RECORD(anchorMin, anchorMax, pivot, position, size, scale)
  };
  bool isLying = false;
  Placement upright;
};

// The same for a tablet on its side, where a phone shows it as upright. A node has one of the two.
class Tablet : public Landscape {
  FIELDS(Landscape)

 protected:
  bool Holds() const override;
};
