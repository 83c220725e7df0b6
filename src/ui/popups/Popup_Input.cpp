/*
 * Asks for a line of text and hands it, trimmed, to the callback, then closes unless the options
 * keep it open.
 */
#include "ui/popups/Popup_Input.h"

#include "core/Parse.h"

REGISTER(Popup_Input)

void Popup_Input::Initialize(Component* newOwner, std::string_view title, std::string_view text,
                             InputCallback newCallback, InputOptions newOptions) {
  owner = Keep(newOwner);
  callback = std::move(newCallback);
  options = std::move(newOptions);
  txtTitle->SetText(title);
  input->characterLimit = options.maxLength;
  input->SetSilently(std::string(text));
}

void Popup_Input::OnOK() {
  PlayClick();
  std::string text(Utility::Trim(input->Value()));
  // With nothing but blanks the screen stays open and the callback hears nothing.
  if (text.empty()) return;
  if (callback) callback(text);
  if (options.autoHide) Hide();
}

void Popup_Input::OnCancel() {
  if (options.onCancel) options.onCancel();
  UIPopup::OnCancel();
}
