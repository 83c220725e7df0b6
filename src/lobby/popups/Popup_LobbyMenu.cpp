#include "lobby/popups/Popup_LobbyMenu.h"

#include "engine/frame/Time.h"
#include "lobby/DuelLadder.h"
#include "lobby/Scene_Lobby.h"
#include "lobby/display/MenuNotices.h"
#include "shell/GameManager.h"
#include "ui/DoubleTap.h"
#include "ui/badges/NoticeSystem.h"

REGISTER(Popup_LobbyMenu)

namespace {

void Mark(const Ref<AnimatedButton>& button, const MenuNotices::Records& records) {
  if (GameManager::Get().topBadge.Get()) NoticeSystem::AddListener(button.Get(), records);
}

}  // namespace

void Popup_LobbyMenu::Started() {
  UIPopup::Started();
  openedAt = Time().real;
  Mark(btConquests, MenuNotices::Conquests());
  Mark(btRest, MenuNotices::Rest());
  Mark(btRelics, MenuNotices::Relics());
  Mark(btGuide, MenuNotices::Guide());
  ShowTravel();
  ShowDuels();
}

void Popup_LobbyMenu::OnTapBeside() {
  if (Time().real >= openedAt + doubleTap) Hide();
}

// Its red dot stands for conquests around here whose rewards wait.
void Popup_LobbyMenu::ShowTravel() {
  bool isAllowed = !LobbyHud::Get() || LobbyHud::Get()->AllowsTravel();
  btQuickMove->GetInteractor().Update(isAllowed, "Lobby_NoTravel").Apply();
  Mark(btQuickMove, MenuNotices::Travel());
}

void Popup_LobbyMenu::ShowDuels() {
  DuelLadder ladder = DuelLadder::Read();
  if (!ladder.isAvailable) btRankHonor->SetActive(false);
  btRankHonor->Find<Label>("Label")->SetText(ladder.label);
  btRankHonor->Find("Icon")->grey = ladder.isPlayable ? 0 : 1;
  effectRankHonor->SetActive(ladder.isHighlighted);
}

void Popup_LobbyMenu::HandleEvent(const GameEvent& event) {
  UIPopup::HandleEvent(event);
  auto* shown = event.type == GameEventType::POPUP_SHOWN ? event.args[0].As<std::string>() : nullptr;
  Ref<UIPopup> other = shown && *shown != node->name ? GameManager::Get().GetPopup(*shown) : nullptr;
  if (other && other->blockRaycasts) Hide();  // not for what is said in passing
}
