#include "lobby/Popup_LobbyMenu.h"

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "lobby/Scene_Lobby.h"
#include "ui/badges/NoticeSystem.h"

REGISTER(Popup_LobbyMenu)

void Popup_LobbyMenu::Started() {
  UIPopup::Started();
  const auto& relics = ResourceManager::Get().GetItemsByType(ItemType::SPAWN_RELIC);
  NoticeSystem::AddListener(btConquests.Get(), ResourceItem::Get(ItemIDs::CONQUER_REWARD));
  NoticeSystem::AddListener(btRelics.Get(), {relics.begin(), relics.end()});
}

void Popup_LobbyMenu::OnQuit() {
  Hide();
  if (Scene_Lobby* scene = Scene_Lobby::Get()) scene->OnQuit();
}

void Popup_LobbyMenu::HandleEvent(const GameEvent& event) {
  UIPopup::HandleEvent(event);
  auto* shown = event.type == GameEventType::POPUP_SHOWN ? event.args[0].As<std::string>() : nullptr;
  if (shown && *shown != node->name) Hide();
}
