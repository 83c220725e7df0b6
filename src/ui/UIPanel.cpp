#include "ui/UIPanel.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/stage/DrawList.h"

void UIPanel::Created() {
  gameEvents.AddListener(&ear);
  if (ListenEdgeEvents()) edgeEvents.AddListener(&ear);
  if (ListenWorldEvents()) worldEvents.AddListener(&ear);
}

bool UIPanel::IsPointerOnUI(int finger) {
  return std::ranges::any_of(
      Touches(), [&](const Touch& touch) { return (finger < 0 || touch.finger == finger) && TouchedAt(touch.at); });
}
