#include "world/Popup_UnitDialog.h"

#include "data/ResourceDialog.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "shell/GameManager.h"
#include "world/CoversField.h"

REGISTER(Popup_UnitDialog)

void Popup_UnitDialog::Show(int unitDataID, std::string_view message, float duration) {
  const ResourceUnit* unit = ResourceUnit::Get(unitDataID);
  if (!unit) return LogWarning("An unknown unit speaks: {}", unitDataID);
  Show(unit->name, unit->spriteIllustDialog ? unit->spriteIllustDialog.Get() : unit->sprite.Get(), message, duration);
}

void Popup_UnitDialog::Show(const ResourceDialog& dialog, float duration) {
  Show(dialog.name, dialog.sprite.Get(), dialog.desc, duration);
}

void Popup_UnitDialog::Show(std::string_view name, const Picture* picture, std::string_view message, float duration) {
  constexpr float usualDuration = 5;
  Ref<Popup_UnitDialog> panel = GameManager::Get().GetPopup<Popup_UnitDialog>();
  if (!panel) panel = GameManager::Get().ShowPopup<Popup_UnitDialog>();
  if (panel) panel->Initialize(name, picture, message, duration > 0 ? duration : usualDuration);
}

void Popup_UnitDialog::Initialize(std::string_view name, const Picture* picture, std::string_view message,
                                  float duration) {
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
