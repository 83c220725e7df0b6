#include "lobby/popups/Popup_LobbyMenu.h"

#include "core/ItemIDs.h"
#include "data/ResourceManager.h"
#include "lobby/DuelLadder.h"
#include "lobby/LobbyHooks.h"
#include "lobby/Scene_Lobby.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "ui/badges/NoticeSystem.h"

REGISTER(Popup_LobbyMenu)

void Popup_LobbyMenu::Started() {
  UIPopup::Started();
  const auto& relics = ResourceManager::Get().GetItemsByType(ItemType::SPAWN_RELIC);
  NoticeSystem::AddListener(btConquests.Get(), ResourceItem::Get(ItemIDs::CONQUER_REWARD));
  NoticeSystem::AddListener(btRelics.Get(), {relics.begin(), relics.end()});
  if (!lobbyHooks.enablePowerSaving) btPowerSaving->node->SetActive(false);
  ShowTravel();
  ShowDuels();
}

// Its red dot stands for conquests around here whose rewards wait.
void Popup_LobbyMenu::ShowTravel() {
  bool isAllowed = !LobbyHud::Get() || LobbyHud::Get()->AllowsTravel();
  btQuickMove->GetInteractor().Update(isAllowed, "Lobby_NoTravel").Apply();
  const ResourceMap* here = playState.map;
  if (!here || (here->type != MapType::LOBBY && !here->IsHuntable())) return;
  std::vector<const ResourceBase*> around;
  std::ranges::copy_if(here->GetRelativeMaps(), std::back_inserter(around), &ResourceMap::visible);
  NoticeSystem::AddListener(btQuickMove.Get(), around);
}

void Popup_LobbyMenu::ShowDuels() {
  DuelLadder ladder = DuelLadder::Read();
  if (!ladder.isAvailable) btRankHonor->SetActive(false);
  btRankHonor->Find<Label>("Label")->SetText(ladder.label);
  btRankHonor->Find("Icon")->grey = ladder.isPlayable ? 0 : 1;
  effectRankHonor->SetActive(ladder.isHighlighted);
}

void Popup_LobbyMenu::OnPowerSaving() {
  Hide();
  lobbyHooks.enablePowerSaving();
}

void Popup_LobbyMenu::OnQuit() {
  Hide();
  if (Scene_Lobby* scene = Scene_Lobby::Get()) scene->OnQuit();
}

void Popup_LobbyMenu::HandleEvent(const GameEvent& event) {
  UIPopup::HandleEvent(event);
  auto* shown = event.type == GameEventType::POPUP_SHOWN ? event.args[0].As<std::string>() : nullptr;
  Ref<UIPopup> other = shown && *shown != node->name ? GameManager::Get().GetPopup(*shown) : nullptr;
  if (other && other->blockRaycasts) Hide();  // not for what is said in passing
}
