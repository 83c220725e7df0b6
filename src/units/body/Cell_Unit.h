#pragma once
// A kind of unit on a screen: its picture and its name. Its file is content/kit/UnitCell.xml.
#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"

struct ResourceUnit;

class Cell_Unit : public Component {
  FIELDS(Component, btCell, imgIcon, txtName)
  ACTIONS(OnClick)
 public:
  Maybe<Button> btCell;
  Maybe<Image> imgIcon;
  Maybe<Label> txtName;
  const ResourceUnit* resUnit = nullptr;  // that is shown

  void Initialize(const ResourceUnit* resUnit);  // null hides it
  void OnClick() {}                              // nothing so far
};
