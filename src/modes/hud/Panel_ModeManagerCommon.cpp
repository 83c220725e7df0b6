#include "modes/hud/Panel_ModeManagerCommon.h"

#include "data/MapType.h"
#include "net/messages/rooms.pb.h"
#include "rules/RoomKinds.h"
#include "shell/Ask.h"

REGISTER(Panel_ModeManagerCommon)

static bool IsOfEvent(const ResourceMap& map) {
  return map.type == MapType::EVENT_WAVE && map.ContainsTag(Tag::MODE_EVENT);
}

bool Panel_ModeManagerCommon::IsActiveByResMap(const ResourceMap& map) {
  return RoomKindOf(map).display == RoomKind::COMMON && !IsOfEvent(map);
}

void Panel_ModeManagerCommon::Refresh() {
  RefreshButtons();
  RefreshModeVariables();
}

// Whoever is the master now has the buttons: the first one may have left.
void Panel_ModeManagerCommon::RefreshButtons() {
  const int state = State();
  const bool mayStart = IsMaster() && state == RoomState::IDLE, isWaiting = state < RoomState::PLAYING;
  objRespawn->SetActive(GetRespawnsAllowed() > 0);
  objScore->SetActive(resMap->ContainsTag(Tag::DISPLAY_SCORE));
  objTogglePublicRoom->SetActive(mayStart && !resMap->ContainsTag(Tag::NOT_PRIVATE));
  objTogglePublicRoomOn->SetActive(!TRoom().is_private());
  btTogglePublicRoom->SetInteractable(!IsAsking(this));
  btStartGame->node->SetActive(mayStart);
  btExit->node->SetActive(isWaiting || (resMap->showExit && state == RoomState::PLAYING));
  txtRoomState->node->SetActive(isWaiting);
  txtRoomState->SetText(GetRoomStateText());
  for (Ref<Node>& part : objRoomStatePlayings) part->SetActive(state == RoomState::PLAYING);
  ShowCountdown(*timer);
}

void Panel_ModeManagerCommon::RefreshModeVariables() {
  const network::TPlayer& me = Room::Get()->Me();
  txtRespawn->SetText(GetRespawnText(GetRespawnsAllowed(), true));
  txtScore->SetText(me.has_game() ? std::to_string(me.game().score()) : "");
}

// In the rooms of events the score is a count of what the map's picture shows.
class Panel_ModeManagerEvent final : public Panel_ModeManagerCommon {
  FIELDS(Panel_ModeManagerCommon, imgMapIcon)
 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return IsOfEvent(map); }
  void Initialize() override {
    Panel_ModeManagerCommon::Initialize();
    if (resMap->sprite.Get()) imgMapIcon->SetPicture(resMap->sprite.Get());
  }
  void RefreshButtons() override {
    Panel_ModeManagerCommon::RefreshButtons();
    objScore->SetActive(true);
  }

  Ref<Image> imgMapIcon;
};
REGISTER(Panel_ModeManagerEvent)
