#pragma once
// What the columns of windows do while a phone or a tablet lies on its side, with width in place of height:
//
//   <GearStage name="Stage" Subject=""/>
#include "engine/object/Node.h"

// This child and what stands above it are left of all that follows, in a column that is wide enough for both.
class Subject : public Component {
  FIELDS(Component, fills, alone)
 public:
  bool fills = false;  // the height that is left, in place of standing in its middle
  bool alone = false;  // on a sheet: what stands above it stays there
};

// Neighbours that both have it stand in one line.
class SharesLine : public Component {
  FIELDS(Component)
};

// Not wider than this, in the middle of the column.
class MostWidth : public Component {
  FIELDS(Component, units)
 public:
  float units = 992;
};
