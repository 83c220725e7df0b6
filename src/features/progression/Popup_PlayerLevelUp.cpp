// Tells of a new level over the field, and goes by itself. Touches pass through it.
#include "engine/frame/Tween.h"
#include "ui/UIPopup.h"

class Popup_PlayerLevelUp : public UIPopup {
  FIELDS(UIPopup, goNotice, cgText)

 public:
  void Initialize() {
    goNotice->SetScale({0.5f, 0});
    ScaleTo(goNotice.Get(), 1, 0.2f);
    MoveBy(goNotice.Get(), {0, 100}, 0.7f);
    cgText->opacity = 0;
    FadeTo(cgText.Get(), 1, 0.2f).SetDelay(0.2f);
    FadeTo(node, 0, 0.2f).SetDelay(1).Then([this] { Hide(); });
  }

  void Started() override { Initialize(); }

 private:
  Ref<Node> goNotice, cgText;
};
REGISTER(Popup_PlayerLevelUp)
