#pragma once
// A line that somebody says, with name and picture, while the play goes on. It goes by itself.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "ui/UIPopup.h"

struct ResourceDialog;

class Popup_UnitDialog : public UIPopup {
  FIELDS(UIPopup, txtName, imgIcon, txtChat, goRaised, goPanel)
 public:
  static constexpr float usualDuration = 5;  // seconds

  static Ref<Popup_UnitDialog> Open();  // the one that shows: a new line takes the place of the last
  void Initialize(int unitDataID, std::string_view message, float duration);
  void Initialize(const ResourceDialog& dialog, float duration);

 private:
  void Say(std::string_view name, const Picture* picture, std::string_view message, float duration);

  void StandAboveControls();

  Ref<Label> txtName, txtChat;
  Ref<Node> goRaised, goPanel;
  Ref<Image> imgIcon;
  Tween typing;
  RoutineHandle hiding;
};
