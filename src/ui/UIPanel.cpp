#include "ui/UIPanel.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/stage/DrawList.h"

bool UIPanel::IsPointerOnUI(int finger) {
  return std::ranges::any_of(
      Touches(), [&](const Touch& touch) { return (finger < 0 || touch.finger == finger) && TouchedAt(touch.at); });
}
