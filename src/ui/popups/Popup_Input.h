#pragma once
#include "engine/controls/TextInput.h"
#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

// Asks for a line of text:
//   ShowPopup<Popup_Input>()->Initialize(this, L("Popup_Clan_Notice"), {.text = notice, .callback = [this](auto& text)
//   { ... }});
class Popup_Input : public UIPopup {
  FIELDS(UIPopup, txtTitle, input)
 public:
  using InputCallback = std::function<void(const std::string& text)>;
  struct Options {
    std::string text;
    InputCallback callback;  // hears what was written, never an empty text
    int maxLength = 128;     // in characters
    bool autoHide = true;    // the screen closes afterwards
    std::function<void()> onCancel;
  };
  void Initialize(Component* owner, std::string_view title, Options options);

  void Started() override;
  void OnOK() override;
  void OnCancel() override;

 private:
  Ref<Label> txtTitle;
  Ref<TextInput> input;
  Keep owner;
  Options options;
};
