#pragma once
// A kind of unit on a screen: its picture and its name. Its file is content/kit/UnitCell.xml.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"

struct ResourceUnit;

class Cell_Unit : public Component {
  FIELDS(Component, imgIcon, txtName)
 public:
  Maybe<Image> imgIcon;
  Maybe<Label> txtName;

  void Initialize(const ResourceUnit* resUnit);  // null hides it
};
