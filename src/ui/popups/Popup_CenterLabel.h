#pragma once
#include "engine/elements/Label.h"
#include "ui/popups/PassingNotice.h"

// Large words in the middle of the screen: they pop in, drift upwards and fade. Opened by GameManager::ShowCenterLabel.
class Popup_CenterLabel : public PassingNotice {
  FIELDS(PassingNotice, panelDefault, panelEvent)
 public:
  void Initialize(std::string_view text, bool isEvent = false);
  void Initialize(std::string_view text, Color color, bool isEvent = false);

 private:
  Ref<Node> panelDefault, panelEvent;  // the two styles, each with one label
};
