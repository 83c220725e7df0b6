#include "lobby/LobbyHud.h"

#include "engine/stage/Stage.h"
#include "lobby/MainBadges.h"
#include "shell/GameManager.h"
#include "units/MyPlayerUnit.h"

REGISTER(LobbyHud)

void LobbyHud::Created() {
  instance = this;
  TakeOver();
  restY = panelMain->Position().y;
}

// --- What shows

void LobbyHud::ShowField(bool isShown) { isFieldShown = isShown; }

void LobbyHud::Restrict(bool hide, bool isBlocked) {
  isHidden = hide;
  cgContent->interactable = !isBlocked;
}

void LobbyHud::SetTopUI(bool active, float seconds) {
  cgTopCanvas->touchable = active;
  StopTweens(cgTopCanvas.Get());
  FadeTo(cgTopCanvas.Get(), active, seconds);
}

// --- What the field tells

void LobbyHud::RefreshMyPlayerUnitStatus() {
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) playerBlock->ShowUnit(me->TUnit());
}

void LobbyHud::UpdateUnitInspector(const MovableUnit& boss, bool) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  unitInspector->Show(boss.TUnit(), me && me->IsAllyWith(boss.TUnit()));
}

void LobbyHud::Dim(float seconds) {
  cgDimmed->SetActive(true);
  After(this, seconds, [this] { cgDimmed->SetActive(false); });
}

void LobbyHud::LateUpdate() {
  cgContent->SetActive(isFieldShown && !isHidden && !GameManager::Get().CoversField());
  bool hasNews = MainBadges::IsMenuShown();
  if (hasNews != std::exchange(isMenuBadgeShown, hasNews)) btMenu->SetBadges(hasNews);
  MakeRoom();
}

void LobbyHud::MakeRoom() {
  constexpr float room = 180;
  bool isCrowded = unitInspector->IsShown() && !TheScreen().IsLandscape();
  panelMain->SetY(restY - (isCrowded ? room : 0));
}
