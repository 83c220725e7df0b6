#include "lobby/LobbyHud.h"

#include "core/Localization.h"
#include "data/ResourceMap.h"
#include "engine/stage/Stage.h"
#include "lobby/MainBadges.h"
#include "net/Client.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/PlayState.h"
#include "shell/QuickMove.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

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

void LobbyHud::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MAP_LOADED) ShowWhatMapAllows();
}

// Where a game is played to its end there is only the way out.
void LobbyHud::ShowWhatMapAllows() {
  const ResourceMap* map = playState.map;
  if (!map) return;
  bool isGame = map->type == MapType::ONI_ROOM;
  btMenu->node->SetActive(!isGame);
  btExit->node->SetActive(isGame);
  goSideButtons->SetActive(!isGame);
  goCombat->SetActive(!map->ContainsTag(Tag::HIDE_COMBAT_HUD));
}

void LobbyHud::OnExit() {
  GameManager::Get().ShowAlert(this, AlertType::YES_NO, L("Alert_GiveUpGame"), [](int answer) {
    if (answer != UIPopup::OK) return;
    if (Room::Get() && Room::Get()->State() == RoomState::PLAYING)
      EdgeClient::Get().SendPacket(network::PlayerEndGame());
    else
      QuickMove::JoinTown();
  });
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
