#include "lobby/Popup_LobbyMenu.h"

#include "lobby/Scene_Lobby.h"

REGISTER(Popup_LobbyMenu)

void Popup_LobbyMenu::OnQuit() {
  Hide();
  if (Scene_Lobby* scene = Scene_Lobby::Get()) scene->OnQuit();
}

void Popup_LobbyMenu::HandleEvent(const GameEvent& event) {
  UIPopup::HandleEvent(event);
  auto* shown = event.type == GameEventType::POPUP_SHOWN ? event.args[0].As<std::string>() : nullptr;
  if (shown && *shown != node->name) Hide();
}
