#include "ui/popups/Popup_Input.h"

#include "core/Parse.h"
#include "engine/input/KeyboardHandler.h"

REGISTER(Popup_Input)

void Popup_Input::Initialize(Component* newOwner, std::string_view title, Options newOptions) {
  owner = Keep(newOwner);
  options = std::move(newOptions);
  txtTitle->SetText(title);
  input->characterLimit = options.maxLength;
  input->SetSilently(options.text);
}

void Popup_Input::Started() {
  UIPopup::Started();
  GiveKeyboard(input.Get());
}

void Popup_Input::OnOK() {
  PlayClick();
  std::string text(Utility::Trim(input->Value()));
  if (text.empty()) {
    GiveKeyboard(input.Get());
    return Utility::ToToast("Popup_Input_Empty");
  }
  if (options.callback) options.callback(text);
  if (options.autoHide) Hide();
}

void Popup_Input::OnCancel() {
  if (options.onCancel) options.onCancel();
  UIPopup::OnCancel();
}
