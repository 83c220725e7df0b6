#pragma once
#include "engine/controls/TextInput.h"
#include "engine/elements/Label.h"
#include "ui/UIPopup.h"

struct InputOptions {
  int maxLength = 128;
  bool autoHide = true;  // once there is an answer
  std::function<void()> onCancel = {};
};

// Asks for a line of text:
//   ShowPopup<Popup_Input>()->Initialize(this, L("Popup_Clan_Notice"), notice, [this](auto& text) { ... });
class Popup_Input : public UIPopup {
  FIELDS(UIPopup, txtTitle, input)
 public:
  using InputCallback = std::function<void(const std::string& text)>;
  // `callback` hears what was written, never an empty text.
  void Initialize(Component* owner, std::string_view title, std::string_view text = "", InputCallback callback = {},
                  InputOptions options = {});

  void OnOK() override;
  void OnCancel() override;

 private:
  Ref<Label> txtTitle;
  Ref<TextInput> input;
  Keep owner;
  InputCallback callback;
  InputOptions options;
};
