#include "world/Popup_UnitDialog.h"

#include "data/ResourceDialog.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "shell/GameManager.h"
#include "world/CoversField.h"

REGISTER(Popup_UnitDialog)

Ref<Popup_UnitDialog> Popup_UnitDialog::Open() {
  Ref<Popup_UnitDialog> panel = GameManager::Get().GetPopup<Popup_UnitDialog>();
  return panel ? panel : GameManager::Get().ShowPopup<Popup_UnitDialog>();
}

void Popup_UnitDialog::Initialize(int unitDataID, std::string_view message, float duration) {
  const ResourceUnit* unit = ResourceUnit::Get(unitDataID);
  if (!unit) {
    LogWarning("An unknown unit speaks: {}", unitDataID);
    return Hide();
  }
  Say(unit->name, unit->spriteIllustDialog ? unit->spriteIllustDialog.Get() : unit->sprite.Get(), message, duration);
}

void Popup_UnitDialog::Initialize(const ResourceDialog& dialog, float duration) {
  Say(dialog.name, dialog.sprite.Get(), dialog.desc, duration);
}

void Popup_UnitDialog::Say(std::string_view name, const Picture* picture, std::string_view message, float duration) {
  constexpr float typingSeconds = 0.5f;
  typing.Stop();
  hiding.Stop();
  txtName->SetText(name);
  imgIcon->SetPicture(picture);
  txtChat->SetText(message);
  StandAboveControls();
  typing = txtChat->TypeOut(float(txtChat->Words().LetterCount()) / typingSeconds);
  hiding = After(this, duration, [this] { Hide(); });
}

void Popup_UnitDialog::StandAboveControls() {
  constexpr float gap = 12;
  goRaised->SetY(0);
  const Vec2 usual = goRaised->GlobalPosition();
  Rect place = goPanel->GlobalRect();
  place.y = usual.y;  // it is still coming in
  float bottom = usual.y;
  for (const Rect& area : CoversField::Areas()) {
    if (area.Overlaps(place)) bottom = std::max(bottom, area.Max().y + gap);
  }
  goRaised->SetGlobalPosition({usual.x, bottom});  // on its side a phone shows the panel larger than the controls
}
