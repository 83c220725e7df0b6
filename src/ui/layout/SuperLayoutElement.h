#pragma once
#include "engine/object/Node.h"

// Places something anew when the screen is turned, also while it is hidden. What it knows of the other way round is
// among its fields: a list goes on making copies of its cells.
class HearsTurns : public Component {
 public:
  void Created() override;

  virtual void Refresh() = 0;
  static void RefreshAll();
  static void RefreshChildren(Node& element);  // below it, inactive ones too

 private:
  static void WatchScreen();
};

// A placement, written as on a node itself. What is missing stays as it is upright.
struct SuperLayoutControl {
  std::string anchor, position, size, scale;
  bool floating = false;  // it leaves its row or column
  bool asRow = false;     // the column that it is places its children beside each other
  RECORD(anchor, position, size, scale, floating, asRow)

  bool IsActive() const;  // something is written
};

// Another place for its node while the screen is wider than high. Files have short names for its two placements:
//
//   <RoundButton anchor="bottom" Landscape.anchor="right" Landscape.position="-24 0"/>
class SuperLayoutElement : public HearsTurns {
  FIELDS(HearsTurns, landscapeData, landscapeData2, showInPortrait, showInLandscape, isPlaced, upright)
 public:
  SuperLayoutControl landscapeData;
  SuperLayoutControl landscapeData2;  // on a tablet, in place of that
  bool showInPortrait = true, showInLandscape = true;

  void Created() override;
  void Refresh() override;
  void SetUprightHeight(float height);  // for who makes the node as high as what it shows

 private:
  const SuperLayoutControl* DataNow() const;  // null where it stands as upright

  struct Placement {
    Vec2 anchorMin, anchorMax, pivot, position, size, scale;
    RECORD(anchorMin, anchorMax, pivot, position, size, scale)
  };
  bool isPlaced = false;  // by one of the two
  Placement upright;
};

class Landscape : public SuperLayoutElement {
 public:
  void VisitFields(FieldVisitor& visitor) override {
    SuperLayoutElement::VisitFields(visitor);
    landscapeData.VisitFields(visitor);
  }
};

class Tablet : public SuperLayoutElement {
 public:
  void VisitFields(FieldVisitor& visitor) override {
    SuperLayoutElement::VisitFields(visitor);
    landscapeData2.VisitFields(visitor);
  }
};
