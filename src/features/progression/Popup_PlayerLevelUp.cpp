// Tells of a new level.
#include "engine/elements/Label.h"
#include "features/progression/Celebration.h"
#include "shell/player/MyPlayer.h"

class Popup_PlayerLevelUp : public Celebration {
  FIELDS(Celebration, cgText, txtLevel)
  void Created() override;
  void Celebrate() override;

  Ref<Node> cgText;
  Ref<Label> txtLevel;
};
REGISTER(Popup_PlayerLevelUp)

// By its turn the next level may have come.
void Popup_PlayerLevelUp::Created() {
  Celebration::Created();
  if (const MyPlayer* me = MyPlayer::Get()) {
    const int highest = me->RealmLevel() > 0 ? me->RealmLevel() : me->WorldLevel() > 0 ? me->WorldLevel() : me->Level();
    txtLevel->SetText(std::to_string(highest));
  }
}

void Popup_PlayerLevelUp::Celebrate() {
  goNotice->SetScale({0.5f, 0});
  ScaleTo(goNotice.Get(), 1, 0.2f);
  MoveBy(goNotice.Get(), {0, 100}, 0.7f);
  cgText->opacity = 0;
  FadeTo(cgText.Get(), 1, 0.2f).SetDelay(0.2f);
  FadeTo(node, 0, 0.2f).SetDelay(1).Then([this] { Hide(); });
}
