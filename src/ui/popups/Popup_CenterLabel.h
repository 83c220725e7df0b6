#pragma once
#include <optional>

#include "engine/elements/Label.h"
#include "ui/popups/PassingNotice.h"

// Large words in the middle of the screen: they pop in, drift upwards and fade. Opened by GameManager::ShowCenterLabel.
class Popup_CenterLabel : public PassingNotice {
  FIELDS(PassingNotice, panelDefault, panelEvent)
 public:
  void Initialize(std::string_view text, bool isEvent = false);
  void Initialize(std::string_view text, Color color, bool isEvent = false);

  void SetPanel(bool isEvent);  // shows one of the two styles
  void SetDefault(std::string_view text, std::optional<Color> color = {}) { Set(*panelDefault, text, color); }
  void SetEvent(std::string_view text, std::optional<Color> color = {}) { Set(*panelEvent, text, color); }
  void TweenerAllKill();  // it stays as it is

 private:
  static void Set(Node& panel, std::string_view text, std::optional<Color> color);
  void Show(std::string_view text, std::optional<Color> color, bool isEvent);

  Ref<Node> panelDefault, panelEvent;  // each with one label
};
