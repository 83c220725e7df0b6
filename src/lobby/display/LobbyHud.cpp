#include "lobby/display/LobbyHud.h"

#include "core/Localization.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "lobby/display/ScreenButton.h"
#include "net/Client.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "rules/RoomKinds.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/RoomScenes.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

REGISTER(LobbyHud)

const bool isFilled = roomHooks.leaveGame.Fill([](std::function<void()> goOn) {
  LobbyHud* hud = LobbyHud::Get();
  hud ? hud->LeaveGame(std::move(goOn)) : goOn();
});

void LobbyHud::Created() {
  instance = this;
  TakeOver();
  btMenu->SetOnClick(this, [this] { OnMenu(); });
}

// --- What shows

void LobbyHud::ShowField(bool isShown) { isFieldShown = isShown; }

void LobbyHud::Restrict(bool hide, bool isBlocked) {
  isHidden = hide;
  cgContent->interactable = !isBlocked;
}

Node* LobbyHud::Chat() const { return goButtons->Parent()->Find("Chat"); }

static void Fade(Node& part, bool isShown, float seconds) {
  part.touchable = isShown;
  StopTweens(&part);
  FadeTo(&part, isShown, seconds);
}

// The chat's line lies where people speak: who taps through their words would open it when they end.
void LobbyHud::SetTopUI(bool active, float seconds) {
  Fade(*cgTopCanvas, active, seconds);
  if (Node* chat = Chat()) Fade(*chat, active, seconds);
}
void LobbyHud::FadeContents(bool isShown, float seconds) { Fade(*cgContent, isShown, seconds); }

void LobbyHud::HideContentsCanvas(bool hide) {
  contentsCanvasHideRequests += hide ? 1 : -1;
  RefreshContentsCanvas();
}

void LobbyHud::RefreshContentsCanvas() {
  const bool isCovered = contentsCanvasHideRequests > 0 || GameManager::Get().CoversField();
  cgContent->SetActive(isFieldShown && !isHidden && !isCovered);
}

void LobbyHud::LeaveOnlyChat() {
  constexpr float experienceBar = 36;
  for (Node* part : {cgTopCanvas.Get(), goCombat.Get(), goModes.Get(), dpadController->node}) Fade(*part, false, 0);
  edge = experienceBar - goButtons->Height();
  if (Node* chat = Chat()) chat->SetY(chat->Position().y + edge);
  goButtons->Children().back()->SetActive(false);
}

void LobbyHud::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MAP_LOADED && playState.map) RefreshMapRelatedGroup(*playState.map);
  if (event.type == GameEventType::MAP_LOADED || event.type == GameEventType::MY_ROOM_UPDATED) CallWave();
  const bool hasEnded = Room::Get() && Room::Get()->State() >= RoomState::WILL_ENDED;
  if (event.type == GameEventType::ROOM_STATE_UPDATED && hasEnded && leaving) leaving->Hide();
}

// Where a game is played to its end there is only the way out. Modes bring their own.
void LobbyHud::RefreshMapRelatedGroup(const ResourceMap& map) {
  const RoomKind& kind = RoomKindOf(map);
  bool hasPanel = false;
  leaveKey = "Alert_GiveUpGame";
  for (ModePanel* panel : ModePanels()) {
    Guard(panel->TypeName(), "SetActiveByResMap", [&] {
      if (!panel->SetActiveByResMap(map)) return;
      hasPanel = true;
      leaveKey = panel->LeaveKey();
    });
  }
  hasMode = hasPanel || kind.display == RoomKind::LOBBY;
  allowsTravel = !hasMode || kind.keepsTravel;
  bool hasMenu = allowsTravel || kind.keepsMenu;
  if (hasMenu) leaveKey.clear();
  btMenu->node->SetActive(hasMenu);
  btExit->node->SetActive(!hasMenu && !hasPanel);
  goSideButtons->SetActive(allowsTravel);
  goCombat->SetActive(!map.ContainsTag(Tag::HIDE_COMBAT_HUD));
  afkRewardPanel->SetActive(map.ContainsTag(Tag::AFK_REWARD));

  bool isFishing = map.mode == RoomMode::EVENT_FISH || map.mode == RoomMode::EVENT_FISH_UPGRADE;
  panelEventFishing->SetActive(isFishing);
  objGuideGroup->SetActive(!isFishing);
}

std::vector<ModePanel*> LobbyHud::ModePanels() const { return goModes->AllInChildren<ModePanel>(); }

// Each one once.
void LobbyHud::CallWave() {
  const ResourceMap* map = playState.map;
  const Room* room = Room::Get();
  if (!map || !room || !RoomKindOf(*map).callsWaves.Contain(room->State())) return;
  int wave = room->TRoom().wave();
  if (wave <= calledWave || wave > map->maxWave) return;
  calledWave = wave;
  waveBanner->Show(wave);
  for (ModePanel* panel : ModePanels()) panel->SetWave(wave);
}

void LobbyHud::OnMenu() { OnMenu(!GameManager::Get().GetPopup("Popup_LobbyMenu")); }

void LobbyHud::OnMenu(bool active) {
  const Ref<UIPopup> menu = GameManager::Get().GetPopup("Popup_LobbyMenu");
  if (active && !menu) GameManager::Get().ShowPopup("Popup_LobbyMenu");
  if (!active && menu) menu->Hide();
}

void LobbyHud::OnExit() {
  const bool isOver = Room::Get() && Room::Get()->State() >= RoomState::WILL_ENDED;
  AskToLeave(L(isOver ? "Alert_LeaveRoom" : "Alert_GiveUpGame"), [] {
    if (Room::Get() && Room::Get()->State() == RoomState::PLAYING)
      EdgeClient::Get().SendPacket(network::PlayerEndGame());
    else
      QuickMove::JoinTown();
  });
}

void LobbyHud::LeaveGame(std::function<void()> goOn) {
  const bool givesUp = !leaveKey.empty() && Room::Get() && Room::Get()->State() == RoomState::PLAYING;
  givesUp ? AskToLeave(L(leaveKey), std::move(goOn)) : goOn();
}

void LobbyHud::AskToLeave(std::string_view question, std::function<void()> leave) {
  leaving = GameManager::Get().ShowAlert(this, AlertType::YES_NO, question, [leave = std::move(leave)](int answer) {
    if (answer == UIPopup::OK) leave();
  });
}

// --- What the field tells

void LobbyHud::RefreshMyPlayerUnitStatus() {
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) playerBlock->ShowUnit(me->TUnit());
}

void LobbyHud::UpdateUnitInspectorHP(const MovableUnit& boss, bool animated) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  unitInspector->UpdateHP(boss.TUnit(), me && me->TUnit().team_tag() == boss.TUnit().team_tag(), animated);
}
void LobbyHud::UpdateUnitInspectorShield(const MovableUnit& boss) { unitInspector->UpdateShield(boss.TUnit()); }
void LobbyHud::UpdateUnitInspectorSP(const MovableUnit& boss) { unitInspector->UpdateSP(boss.TUnit()); }

void LobbyHud::UpdateDefenseUnit(const network::TUnit& unit) {
  for (ModePanel* panel : ModePanels()) panel->UpdateDefenseUnit(unit);
}

void LobbyHud::Dim(float seconds) {
  constexpr int belowUltimateSkills = 500;
  Lift(cgDimmed.Get(), Layer::Game_UI, belowUltimateSkills);
  cgDimmed->SetActive(true);
  StopTweens(cgDimmed.Get());
  FadeTo(cgDimmed.Get(), 1, 0.3f).From({0, 0}).SetEase(Ease::OutCirc);
  dimming.Stop();
  dimming = After(this, seconds, [this] { cgDimmed->SetActive(false); });
}

void LobbyHud::LateUpdate() {
  RefreshContentsCanvas();
  if (goButtons->Position().y > edge) goButtons->SetY(edge);  // the phone was turned, which puts them back
  bool hasNews = ScreenButton::IsDotOnMenu();
  if (hasNews != std::exchange(isMenuBadgeShown, hasNews)) btMenu->SetBadges(hasNews);
}
