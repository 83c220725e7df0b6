#pragma once
#include "engine/controls/ScrollRectEx.h"
#include "ui/UIPopup.h"
#include "ui/lists/UITabBar_Old.h"

// A help text, which may have a tab for each of its parts.
class Popup_Text : public UIPopup {
  FIELDS(UIPopup, tab, txtTitle, txtContent, scroll)
 public:
  // The texts KEY, KEY_Tab_1 and KEY_Text_1, KEY_Tab_2 and KEY_Text_2 ...
  void Initialize(const std::string& key);
  void Initialize(std::string_view title, std::string_view text);
  void Initialize(std::string_view title, const std::vector<std::string>& tabTexts, std::vector<std::string> texts);

  void Created() override;

 private:
  void ShowPage(std::string_view text);

  Ref<UITabBar_Old> tab;
  Ref<Label> txtTitle, txtContent;
  Ref<ScrollRectEx> scroll;
};
