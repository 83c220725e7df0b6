#pragma once
// Buttons that can't be clicked twice at once, and of which several may share their delay.
#include "engine/controls/Button.h"

class Label;
class ButtonInteractObject;

// On what several buttons have in common: of all of them only one can be clicked in so many seconds.
class ButtonGroup : public Component {
  FIELDS(Component, clickDelay)
 public:
  float clickDelay = 0.5f;

  double ClickAvailableAt() const { return clickAvailableAt; }  // Time().utc
  void SetClickAvailableAt(double time) { clickAvailableAt = std::max(clickAvailableAt, clickDelay + time); }

 private:
  double clickAvailableAt = 0;
};

// With a delay of its own only
class ButtonEx : public Button {
  FIELDS(Button, clickDelay, disabledClickFeedback)
 public:
  ButtonEx() { transition = false; }  // its looks are those in Transitions.h

  float clickDelay = 0.03333333f;     // two frames, and not a hair more
  std::string disabledClickFeedback;  // one of the Clips on its node, which plays when it is clicked in vain

  ButtonEx& SetOnClick(Component* owner, std::function<void()> call) {
    Button::SetOnClick(owner, std::move(call));
    return *this;
  }
  ButtonEx& SetOnClickDisabled(Component* owner, std::function<void()> call) {
    Button::SetOnClickDisabled(owner, std::move(call));
    return *this;
  }

  virtual void Press();

 protected:
  void HandleClick(bool isAutomatic) override { Press(); }
  void PressInVain();

  double clickAvailableAt = 0;
};

class CustomButton : public ButtonEx {
  FIELDS(ButtonEx, buttonGroup)
 public:
  Maybe<ButtonGroup> buttonGroup;  // its delay counts, then

  double ClickAvailableAt() const { return buttonGroup ? buttonGroup->ClickAvailableAt() : clickAvailableAt; }
  void SetClickAvailableAt(double time);  // and the delay; never back

  void Press() override;
  void HandleNotInteractable();
  void Apply(const ButtonInteractObject& conditions);

 private:
  std::string notInteractableMessageKey;
  Event<> notInteractableAction;
};

// Says when a button may be used, and what a click tells while it may not. `txtRef` shows the same words all the while.
class ButtonInteractObject {
 public:
  void Init(CustomButton* button, Label* txtRef);
  // Of the conditions that fail, the last one has its key told, or nothing when it has none.
  ButtonInteractObject& Update(bool interactable, std::string_view key = {});
  ButtonInteractObject& Update(Component* owner, bool interactable, std::function<void()> action);
  void Apply();  // and begins anew
  void Clear() { *this = {}; }

  std::string notInteractableMessageKey;
  Component* actionOwner = nullptr;
  std::function<void()> notInteractableAction;

 private:
  Ref<CustomButton> button;
  Ref<Label> text;
  bool interactable = true;
};

// Applies by itself at the end of a refresh:
//   ButtonInteractor::Get(btMerge, txtReason).Update(count >= 3, "Popup_Merge_NotEnough");
class ButtonInteractor : public ButtonInteractObject {
 public:
  static ButtonInteractor Get(CustomButton* button, Label* txtRef = nullptr) { return {button, txtRef}; }
  ~ButtonInteractor() { Apply(); }
  ButtonInteractor(const ButtonInteractor&) = delete;

 private:
  ButtonInteractor(CustomButton* button, Label* txtRef) { Init(button, txtRef); }
};
