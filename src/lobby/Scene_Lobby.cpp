#include "lobby/Scene_Lobby.h"

#include "core/Collections.h"
#include "core/Colors.h"
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/Parse.h"
#include "core/TimedCalls.h"
#include "data/GameData.h"
#include "data/MapType.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "engine/stage/Stage.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/template/Template.h"
#include "lobby/FocusHunt.h"
#include "lobby/LobbyHooks.h"
#include "lobby/chores/Attendance.h"
#include "lobby/chores/LobbyActions.h"
#include "lobby/chores/Reviews.h"
#include "lobby/display/ScreenButton.h"
#include "net/Client.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "platform/PlatformManager.h"
#include "prefs/GameSettings.h"
#include "rules/Maps.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/player/ClanHooks.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "ui/OpenScreen.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

REGISTER(Scene_Lobby)

static GameManager& Game() { return GameManager::Get(); }

// In a town the player reads on which server that is.
static void TellServer() {
  if (!Connections::Get().loginResult) return;
  auto& servers = Connections::Get().loginResult->edge_servers();
  auto here = std::ranges::find(servers, Connections::Get().edgeServerID, &network::TEdgeServer::id);
  if (here != servers.end() && !here->name().empty()) Game().ShowToast(here->name(), 2);
}

void Scene_Lobby::Created() {
  instance = this;
  Scene_Base::Created();
  if (Connections::Get().loginResult && !WorldClient::Get().IsConnected())
    return Connections::Get().Await(Awaited::Farewell);
  Scene()->Add("Field")->Add<GameContainer>()->dpadController = hud->dpadController;
  hud->ShowField(false);
}

void Scene_Lobby::Started() {
  Scene_Base::Started();
  for (const ScreenButton* button : hud->node->AllInChildren<ScreenButton>())
    unreadScreens.emplace_back(Utility::WithoutToken(button->opens));
  badges.InitBadgeFlags();
  for (std::string_view badge : MainBadges::first) chores.emplace_back([badge] { MainBadges::Ask(badge); });
  for (const LobbyAction* action : LobbyAction::All()) chores.emplace_back([action] { action->Run(); });
  if (!MyPlayer::Get()) return;
  clanHooks.load();
  lobbyHooks.checkAttendance(true);
}

// --- The frame

void Scene_Lobby::Update() {
  Scene_Base::Update();
  care.Update();
  taps.Update();
  if (!isMapLoaded || !MyPlayer::Get()) return;  // it outlasts a sign-out by a few frames
  RunActions();
  UpdateLoopTimer();
}

// One every few frames, so that none takes longer for it.
void Scene_Lobby::RunActions() {
  constexpr int apart = 5;
  badges.AskNext();
  const int frame = shownFrames++ % apart;
  if (frame == apart / 2) ReadScreen();
  if (frame > 0 || chores.empty()) return;
  chores.front()();
  chores.pop_front();
}

// Before somebody taps its button, as the reading takes a third of its opening.
void Scene_Lobby::ReadScreen() {
  if (unreadScreens.empty()) return;
  FindTemplate(unreadScreens.back());
  unreadScreens.pop_back();
}

void Scene_Lobby::UpdateLoopTimer() {
  if (worldClock.ServerTime() < nextSecond) return;
  nextSecond = worldClock.ServerTime() + 1;
  RunUntilAtCallbacks();
  OfferOffline();
  CheckInventoryStatus();
  KeepAccount();
  recorded.Open();
}

// A guest whose account the device has not stored is nobody after the next start.
void Scene_Lobby::KeepAccount() {
  constexpr double apart = 60;
  if (worldClock.ServerTime() < nextSave || Game().GetPopup<Popup_Alert>()) return;
  nextSave = worldClock.ServerTime() + apart;
  if (!Secrets().Save()) Game().ShowAlert(L("AlertAccountNotSaved"));
}

void Scene_Lobby::CheckInventoryStatus() {
  constexpr double apart = 5;
  const MyPlayer* me = MyPlayer::Get();
  if (!me || worldClock.ServerTime() < nextWarning) return;
  nextWarning = worldClock.ServerTime() + apart;
  int room = ItemSlots(*me->GetOrCreateItem(ItemIDs::INVENTORY));
  if (room > 0 && int(me->GetItemsByInventory(InventoryType::ITEM).size()) >= room)
    Game().ShowCenterLabel(L("Alert_Inventory_Item_MaxSpace"), NamedColor("red"));
}

// Who leaves the game alone in a town can let it go on without it.
void Scene_Lobby::OfferOffline() {
  constexpr double longestFrame = 30;  // after more the device has slept or its clock was set: the wait begins anew
  const double sinceLastFrame = Time().utc - std::exchange(lastFrameAt, Time().utc);
  if (sinceLastFrame > longestFrame && taps.lastTouchAt > 0) taps.lastTouchAt = Time().utc;
  float patience = GameData::Get().GetFloat("OfflineWaitingSecond", 0);
  bool isInTown = playState.map && playState.map->type == MapType::LOBBY;
  if (patience <= 0 || !isInTown || taps.lastTouchAt == 0 || Time().utc < taps.lastTouchAt + patience) return;
  taps.lastTouchAt = Time().utc;
  if (Game().GetPopup("Popup_OfflineChange") || !GetCompletedTopConquer(*MyPlayer::Get())) return;
  OpenScreen("Popup_OfflineChange");
}

// --- Events

void Scene_Lobby::HandleEvent(const GameEvent& event) {
  Scene_Base::HandleEvent(event);
  badges.HandleEvent(event.type);
  recorded.HandleEvent(event);
  switch (event.type) {
    case GameEventType::SOCKET_GOT_PACKET:
      return HandlePush(event);
    case GameEventType::MY_PLAYER_ITEM_UPDATED:
      return HandleItemUpdated(int(event.args[0].Number()));
    case GameEventType::MY_PLAYER_LEVEL_UP:
      return OnLevelUp();
    case GameEventType::MAP_LOADED:
      return HandleMapLoaded();
    case GameEventType::ROOM_WAVE_UPDATED:
      return WaveUpdated();
    case GameEventType::DIALOG_ENDED: {
      auto* answers = event.args[1].As<std::map<int, int>>();
      return HandleReviewDialog(int(event.args[0].Number()), answers ? *answers : std::map<int, int>());
    }
    default:
      return;
  }
}

void Scene_Lobby::HandlePush(const GameEvent& event) {
  auto* packet = event.args[0].As<network::Packet>();
  if (!packet) return;
  if (packet->type() == network::Packet::ShowEventAttendance) {
    HandleAttendanceReward(Utility::Get<network::ShowEventAttendance>(*packet));
  } else if (packet->type() == network::Packet::ShowRankHonorResult) {
    // It opens too late to hear by itself what it is to show.
    if (Ref<UIPopup> result = OpenScreen("Popup_RankTierResult")) result->HandleEvent(event);
  }
}

void Scene_Lobby::HandleItemUpdated(int dataID) {
  const ResourceItem* item = ResourceItem::Get(dataID);
  if (item && item->type == ItemType::ATTENDANCE) HandleAttendanceUpdated();
  bool mayRest = dataID == ItemIDs::FOCUS_HUNT_TIME_HISTORY && gameSettings.afkAutoMove.Get();
  // The field may not know yet that the hunt has ended, and its time would be taken off twice.
  if (mayRest && FocusBudget() < 1) GoToAFKPlaza();
}

void Scene_Lobby::OnLevelUp() {
  constexpr double delay = 1;
  After(this, delay, [] { OpenScreen("Popup_PlayerLevelUp"); });
  MyPlayerUnit* unit = MyPlayerUnit::Get();
  if (!unit) return;
  PlayFX("levelUp_2", *unit->node);
  for (int skill : {100000, 100001}) unit->UseSkill({.dataID = skill});  // so that players around see it too
}

void Scene_Lobby::HandleMapLoaded() {
  const ResourceMap* map = playState.map;
  if (!map) return;
  isMapLoaded = true;
  taps.lastTouchAt = Time().utc;
  for (auto& call : std::exchange(mapLoadedActions, {})) Guard("Scene_Lobby", "a call after loading", call);
  if (map->type == MapType::LOBBY) TellServer();
  if (!map->overlayPopupName.empty()) OpenScreen(map->overlayPopupName);
  PlatformManager::LogEvent("Move_Map", {{"id", map->id}});
  WaveUpdated();
}

// --- The camera

void Scene_Lobby::WaveUpdated() {
  GameContainer* field = GameContainer::Get();
  const Room* room = Room::Get();
  if (!field || !field->resMap || !field->camera || !room) return;
  auto* wave = Utility::TryGet(field->resMap->waves, room->TRoom().wave() - 1);
  if (wave && wave->FOV > 0) field->camera->ZoomTo(wave->FOV, 1);
}

void Scene_Lobby::SetFOV(float size) { fieldView.halfHeight = size; }

void Scene_Lobby::SetFOVAnimation(float size, float duration) {
  zooming.Stop();
  zooming = Animate(this, fieldView.halfHeight, size, duration, SetFOV);
}

void Scene_Lobby::SetCameraZoomIn(bool isNear, Vec2 offset) {
  constexpr float nearHeight = 8.2f, seconds = 1;
  GameContainer* field = GameContainer::Get();
  if (!field || !field->camera || std::exchange(isZoomedIn, isNear) == isNear) return;
  if (isNear && !zooming.IsRunning()) zoomBefore = fieldView.halfHeight;  // else it is not back there yet
  hud->FadeContents(!isNear, seconds);
  SetFOVAnimation(isNear ? nearHeight : zoomBefore, seconds);
  Vec2 from = field->camera->targetOffset;
  panning.Stop();
  panning = Animate(field->camera.Get(), 0, 1, seconds, [camera = field->camera, from, offset](float share) {
    camera->targetOffset = from + (offset - from) * share;
  });
}

// --- Leaving

bool Scene_Lobby::OnBack() {
  if (!Scene_Base::OnBack() && !lobbyHooks.closeChatInput()) OnQuit();
  return true;
}

void Scene_Lobby::OnQuit() {
  if (Game().IsPopupOpening()) return;
  Game().PlayClick();
  Game().ShowAlert(this, AlertType::YES_NO, L("AlertExitGame"), [](int answer) {
    if (answer == UIPopup::OK) Game().AppQuit();
  });
}
