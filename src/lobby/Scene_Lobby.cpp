#include "lobby/Scene_Lobby.h"

#include "shell/GameManager.h"
#include "shell/MyPlayer.h"

REGISTER(Scene_Lobby)

void Scene_Lobby::Started() {
  Scene_Base::Started();
  if (MyPlayer::Get() && MyPlayer::Get()->Name().empty()) GameManager::Get().ShowPopup("Popup_SelectCharacter");
}

void Scene_Lobby::Refresh() {
  if (MyPlayer::Get()) txtName->SetLiteralText(MyPlayer::Get()->Name());
}

void Scene_Lobby::HandleEvent(const GameEvent& event) {
  Scene_Base::HandleEvent(event);
  if (event.type == GameEventType::MY_PLAYER_UPDATED) Refresh();
}
