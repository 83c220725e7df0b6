#include "lobby/Scene_Lobby.h"

#include "core/Collections.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "data/GameData.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "engine/stage/Stage.h"
#include "lobby/LobbyActions.h"
#include "lobby/Reviews.h"
#include "lobby/ScreenButton.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/rooms.pb.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/MyPlayer.h"
#include "shell/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

REGISTER(Scene_Lobby)

namespace {

GameManager& Game() { return GameManager::Get(); }

// In a town the player reads on which server that is.
void TellServer() {
  if (!Game().loginResult) return;
  auto& servers = Game().loginResult->edge_servers();
  auto here = std::ranges::find(servers, Game().edgeServerID, &network::TEdgeServer::id);
  if (here != servers.end() && !here->name().empty()) Game().ShowToast(here->name(), 2);
}

}  // namespace

void Scene_Lobby::Created() {
  instance = this;
  Scene_Base::Created();
  Scene()->Add("Field")->Add<GameContainer>()->dpadController = hud->dpadController;
  hud->ShowField(false);
}

void Scene_Lobby::Started() {
  Scene_Base::Started();
  badges.Begin();
  if (MyPlayer::Get() && MyPlayer::Get()->Name().empty()) Game().ShowPopup("Popup_SelectCharacter");
}

// --- The frame

void Scene_Lobby::Update() {
  Scene_Base::Update();
  care.Update();
  taps.Update();
  if (!isMapLoaded) return;
  RunActions();
  RunEverySecond();
}

// One by one, so that no frame takes longer for it.
void Scene_Lobby::RunActions() {
  constexpr size_t apart = 5;
  size_t frame = shownFrames++;
  if (frame % apart > 0) return;
  badges.AskNext();
  if (auto* action = Utility::TryGet(LobbyAction::All(), (long long)(frame / apart))) (*action)->Run();
}

void Scene_Lobby::RunEverySecond() {
  if (worldClock.Time() < nextSecond) return;
  nextSecond = worldClock.Time() + 1;
  Game().RunUntilAtCallbacks();
  OfferOffline();
  WarnOfFullBag();
  recorded.Open();
}

void Scene_Lobby::WarnOfFullBag() {
  constexpr double apart = 5;
  const MyPlayer* me = MyPlayer::Get();
  if (!me || worldClock.Time() < nextWarning) return;
  nextWarning = worldClock.Time() + apart;
  int room = me->GetOrCreateItem(ItemIDs::INVENTORY)->param1();
  if (room > 0 && int(me->GetItemsByInventory(InventoryType::ITEM).size()) >= room)
    Game().ShowCenterLabel(L("Alert_Inventory_Item_MaxSpace"), {1, 0, 0, 1});
}

// Who leaves the game alone in a town can let it go on without it.
void Scene_Lobby::OfferOffline() {
  float patience = GameData::Get().GetFloat("OfflineWaitingSecond", 0);
  bool isInTown = playState.map && playState.map->type == MapType::LOBBY;
  if (patience <= 0 || !isInTown || taps.lastTouchAt == 0 || Time().utc < taps.lastTouchAt + patience) return;
  taps.lastTouchAt = Time().utc;
  if (Game().GetPopup("Popup_OfflineChange") || !MyPlayer::Get()->GetCompletedTopConquer()) return;
  OpenScreen("Popup_OfflineChange");
}

void Scene_Lobby::LateUpdate() {
  Scene_Base::LateUpdate();
  Game().ClearBadgeFlags();
}

// --- Events

void Scene_Lobby::HandleEvent(const GameEvent& event) {
  Scene_Base::HandleEvent(event);
  badges.HandleEvent(event.type);
  recorded.HandleEvent(event);
  if (event.type == GameEventType::MAP_LOADED) HandleMapLoaded();
  if (event.type == GameEventType::ROOM_WAVE_UPDATED) ZoomToWave();
  if (event.type == GameEventType::MY_PLAYER_LEVEL_UP) HandleLevelUp();
  if (event.type == GameEventType::DIALOG_ENDED) {
    auto* answers = event.args[1].As<std::map<int, int>>();
    HandleReviewDialog(int(event.args[0].Number()), answers ? *answers : std::map<int, int>());
  }
}

void Scene_Lobby::HandleMapLoaded() {
  isMapLoaded = true;
  taps.lastTouchAt = Time().utc;
  if (const ResourceMap* map = playState.map) {
    if (map->type == MapType::LOBBY) TellServer();
    if (!map->overlayPopupName.empty()) OpenScreen(map->overlayPopupName);
    PlatformManager::LogEvent("Move_Map", {{"id", map->id}});
  }
  for (auto& call : std::exchange(mapLoadedActions, {})) Guard("Scene_Lobby", "a call after loading", call);
  ZoomToWave();
}

// --- The camera

void Scene_Lobby::ZoomToWave() {
  GameContainer* field = GameContainer::Get();
  const Room* room = Room::Get();
  if (!field || !field->resMap || !field->camera || !room) return;
  auto* wave = Utility::TryGet(field->resMap->waves, room->TRoom().wave() - 1);
  if (wave && wave->FOV > 0) field->camera->ZoomTo(wave->FOV, 1);
}

void Scene_Lobby::SetCameraZoomIn(bool isNear, Vec2 offset) {
  constexpr float nearHeight = 8.2f, seconds = 1;
  GameContainer* field = GameContainer::Get();
  if (!field || !field->camera || std::exchange(isZoomedIn, isNear) == isNear) return;
  if (isNear) zoomBefore = fieldView.halfHeight;
  hud->SetTopUI(!isNear, seconds);
  field->camera->ZoomTo(isNear ? nearHeight : zoomBefore, seconds);
  Vec2 from = field->camera->targetOffset;
  Animate(field->camera.Get(), 0, 1, seconds, [camera = field->camera, from, offset](float share) {
    camera->targetOffset = from + (offset - from) * share;
  });
}

void Scene_Lobby::HandleLevelUp() {
  constexpr double delay = 1;
  Game().PlayFX("levelUp_2");
  if (MyPlayerUnit* unit = MyPlayerUnit::Get()) {
    for (int skill : {100000, 100001}) unit->UseSkill({.dataID = skill});  // so that players around see it too
  }
  After(this, delay, [] { OpenScreen("Popup_PlayerLevelUp"); });
}

// --- Leaving

bool Scene_Lobby::OnBack() {
  if (!Scene_Base::OnBack()) OnQuit();
  return true;
}

void Scene_Lobby::OnQuit() {
  if (Game().IsPopupOpening()) return;
  Game().PlayClick();
  Game().ShowAlert(this, AlertType::YES_NO, L("AlertExitGame"), [](int answer) {
    if (answer == UIPopup::OK) Game().AppQuit();
  });
}
