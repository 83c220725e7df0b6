#pragma once
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "ui/popups/PassingNotice.h"

// An announcement. Opened by GameManager::ShowCenterLabel.
class Popup_CenterLabel : public PassingNotice {
  FIELDS(PassingNotice, text, imgEvent)
 public:
  void Initialize(std::string_view words, bool isEvent = false);
  void Initialize(std::string_view words, Color color, bool isEvent = false);

 private:
  Ref<Label> text;
  Ref<Image> imgEvent;
};
