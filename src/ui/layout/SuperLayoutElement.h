#pragma once
#include "engine/object/Node.h"

// Places something anew when the screen is turned, also while it is hidden. What it knows of the other way round is
// among its fields: a list goes on making copies of its cells.
class HearsTurns : public Component {
 public:
  void Created() override;

  virtual void Refresh() = 0;
  static void UpdateForce();  // by itself once the screen was turned
  static void RefreshAll();
  static void RefreshChildren(Node& element);  // and draws again what shows something of the game

 private:
  static void WatchScreen();
};

// A placement of a node
struct SuperLayoutControl {
  bool active = false;
  Vec2 anchorMin, anchorMax, pivot, sizeDelta, anchoredPosition;
  float rotation = 0;
  Vec2 localScale{1, 1};
  RECORD(active, anchorMin, anchorMax, pivot, sizeDelta, anchoredPosition, rotation, localScale)

  SuperLayoutControl() = default;
  explicit SuperLayoutControl(const Node& node);  // as it is now
  void Apply(Node& node) const;
};

// What is different in another one, written as on a node itself
struct SuperLayoutChange {
  std::string anchor, position, size, scale;
  bool floating = false;  // it leaves its row or column
  bool asRow = false;     // the column that it is places its children beside each other
  int place = 0;          // among its neighbours: what stands above a subject upright may stand right of it
  RECORD(anchor, position, size, scale, floating, asRow, place)

  bool IsActive() const;  // something is written
};

// Another place for its node while the screen is wider than high. Files have short names for the first two placements:
//
//   <RoundButton anchor="bottom" Landscape.anchor="right" Landscape.position="-24 0"/>
class SuperLayoutElement : public HearsTurns {
  FIELDS(HearsTurns, portraitData, portraitPlace, landscapeData, landscapeData2, landscapeData3, portraitData2,
         portraitData3, active, showInPortrait, showInLandscape, isActiveRefresh, index, supportNarrowRatio, isChanged)
 public:
  // By `index`: 0, 1, and any other. Where one says nothing, its node stands as by 0.
  SuperLayoutChange landscapeData, landscapeData2, landscapeData3;
  SuperLayoutChange portraitData2, portraitData3;
  int index = 0;
  bool supportNarrowRatio = true;  // the screen decides: 0 on a phone's side, 1 on that of a tablet and upright
  bool active = true;              // else it leaves its node alone
  bool showInPortrait = true, showInLandscape = true;
  bool isActiveRefresh = true;  // by these two a hidden node may show again

  void Created() override;
  void Refresh() override;
  void SetUprightHeight(float height);  // for who makes the node as high as what it shows

 private:
  void TakeOver(SuperLayoutElement& other);
  void RememberUpright();
  const SuperLayoutChange& Wanted() const;
  void Apply(const SuperLayoutChange& change);
  template <class T>
  bool Ever(T SuperLayoutChange::* field) const;  // one of them says something there

  SuperLayoutControl portraitData;
  int portraitPlace = 0;
  bool isChanged = false;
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
