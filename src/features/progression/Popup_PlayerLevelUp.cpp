// Tells of a new level over the field, and goes by itself. Touches pass through it.
#include "engine/elements/Label.h"
#include "shell/player/MyPlayer.h"
#include "ui/UIPopup.h"

class Popup_PlayerLevelUp : public UIPopup {
  FIELDS(UIPopup, goNotice, cgText, txtLevel)
  void Started() override;

  Ref<Node> goNotice, cgText;
  Ref<Label> txtLevel;
};
REGISTER(Popup_PlayerLevelUp)

void Popup_PlayerLevelUp::Started() {
  if (const MyPlayer* me = MyPlayer::Get()) {
    const int highest = me->RealmLevel() > 0 ? me->RealmLevel() : me->WorldLevel() > 0 ? me->WorldLevel() : me->Level();
    txtLevel->SetText(std::to_string(highest));
  }
  goNotice->SetScale({0.5f, 0});
  ScaleTo(goNotice.Get(), 1, 0.2f);
  MoveBy(goNotice.Get(), {0, 100}, 0.7f);
  cgText->opacity = 0;
  FadeTo(cgText.Get(), 1, 0.2f).SetDelay(0.2f);
  FadeTo(node, 0, 0.2f).SetDelay(1).Then([this] { Hide(); });
}
