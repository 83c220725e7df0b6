#include "ui/popups/Popup_Input.h"

#include "core/Parse.h"

REGISTER(Popup_Input)

void Popup_Input::Initialize(Component* newOwner, std::string_view title, std::string_view text,
                             InputCallback newCallback, int maxLength, bool hides, std::function<void()> newOnCancel) {
  owner = Keep(newOwner);
  callback = std::move(newCallback);
  onCancel = std::move(newOnCancel);
  autoHide = hides;
  txtTitle->SetText(title);
  input->characterLimit = maxLength;
  input->SetSilently(std::string(text));
}

void Popup_Input::OnOK() {
  PlayClick();
  std::string text(Utility::Trim(input->Value()));
  if (text.empty()) return;
  if (callback) callback(text);
  if (autoHide) Hide();
}

void Popup_Input::OnCancel() {
  if (onCancel) onCancel();
  UIPopup::OnCancel();
}
