#include "lobby/popups/Popup_LobbyMenu.h"

#include "lobby/DuelLadder.h"
#include "lobby/Scene_Lobby.h"
#include "shell/GameManager.h"

REGISTER(Popup_LobbyMenu)

void Popup_LobbyMenu::Started() {
  UIPopup::Started();
  ShowTravel();
  InitRankHonor();
}

void Popup_LobbyMenu::ShowTravel() {
  btQuickMove->SetInteractable(!LobbyHud::Get() || LobbyHud::Get()->AllowsTravel());
}

void Popup_LobbyMenu::InitRankHonor() {
  DuelLadder ladder = DuelLadder::Read();
  if (!ladder.isAvailable) btRankHonor->SetActive(false);
  btRankHonor->Find<Label>("Label")->SetText(ladder.label);
  btRankHonor->Find("Icon")->grey = ladder.isPlayable ? 0 : 1;
  effectRankHonor->SetActive(ladder.isHighlighted);
}

void Popup_LobbyMenu::HandleEvent(const GameEvent& event) {
  UIPopup::HandleEvent(event);
  if (event.type != GameEventType::POPUP_SHOWN) return;
  const Ref<UIPopup> shown = GameManager::Get().shownNow;
  if (shown && shown.Get() != this && shown->blockRaycasts) Hide();  // not for what is said in passing
}
