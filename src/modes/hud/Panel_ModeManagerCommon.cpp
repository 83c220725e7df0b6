#include "modes/hud/Panel_ModeManagerCommon.h"

#include "core/TimeTexts.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/Tag.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"

REGISTER(Panel_ModeManagerCommon)

static bool IsOfEvent(const ResourceMap& map) {
  return map.type == MapType::EVENT_WAVE && map.ContainsTag(Tag::MODE_EVENT);
}

bool Panel_ModeManagerCommon::IsActiveByResMap(const ResourceMap& map) {
  using enum MapType;
  constexpr MapType types[] = {RAID_GOD, RAID_EVENT, RAID_GLOBAL, CLAN, FALLEN, EVENT_WAVE};
  return map.mode == RoomMode::CLAN_RAID || (std::ranges::count(types, map.type) > 0 && !IsOfEvent(map));
}

std::string Panel_ModeManagerCommon::LeaveKey() const {
  const std::string own = Utility::SFormat("Alert_LeaveRoom_{0}", resMap->mode);
  return Localizer::Get().TryGetString(own) ? own : ModeManagerBase::LeaveKey();
}

// A game without a timer shows no time while it is played.
std::string Panel_ModeManagerCommon::GetWholeTimeText() const {
  return State() < RoomState::PLAYING ? Utility::BeautyTime(resMap->timer) : "";
}

// Who has closed the result stays for the next game, which may never come.
void Panel_ModeManagerCommon::Update() {
  ModeManagerBase::Update();
  if (IsShown() && State() == RoomState::ENDED && !GameManager::Get().IsPopupOpening()) btExit->node->SetActive(true);
}

void Panel_ModeManagerCommon::Refresh() {
  RefreshButtons();
  RefreshModeVariables();
}

// Whoever is the master now has the buttons: the first one may have left.
void Panel_ModeManagerCommon::RefreshButtons() {
  const int state = State();
  const bool mayStart = IsMaster() && state == RoomState::IDLE, isWaiting = state < RoomState::PLAYING;
  objRespawn->SetActive(resMap->respawnCnt.Count() > 0);
  objTogglePublicRoom->SetActive(mayStart && !resMap->ContainsTag(Tag::NOT_PRIVATE));
  objTogglePublicRoomOn->SetActive(!TRoom().is_private());
  btTogglePublicRoom->SetInteractable(!IsAsking(this));
  btStartGame->node->SetActive(mayStart);
  btExit->node->SetActive(isWaiting || (resMap->showExit && state == RoomState::PLAYING));
  for (Ref<Node>& part : objRoomStatePlayings) part->SetActive(state == RoomState::PLAYING);
  ShowCountdown(*timer);
  RefreshTimerBar();
}

void Panel_ModeManagerCommon::RefreshTimerBar() {
  objScore->SetActive(resMap->ContainsTag(Tag::DISPLAY_SCORE));
  const bool hasMore = objRespawn->IsActiveSelf() || objTogglePublicRoom->IsActiveSelf() || objScore->IsActiveSelf();
  const float lowerEdge = hasMore ? valueTimerBarOffsetMinYWhenMultiCell : valueTimerBarOffsetMinYWhenSingleCell;
  traTimerBar->SetOffsets({traTimerBar->OffsetMin().x, lowerEdge}, traTimerBar->OffsetMax());
  objBottomBarTimer->SetActive(hasMore);
  objBottomBarRespawn->SetActive(IsMaster() && State() == RoomState::IDLE);
}

void Panel_ModeManagerCommon::RefreshModeVariables() {
  const network::TPlayer& me = Room::Get()->MyTRoomPlayer();
  txtRespawn->SetText(GetRespawnText(GetRespawnsAllowed()));
  txtScore->SetText(me.has_game() ? std::to_string(me.game().score()) : "");
}

// In the rooms of events the score is a count of what the map's picture shows.
class Panel_ModeManagerEvent final : public Panel_ModeManagerCommon {
  FIELDS(Panel_ModeManagerCommon, imgMapIcon)
 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return IsOfEvent(map); }
  void Initialize() override {
    if (resMap->sprite.Get()) imgMapIcon->SetPicture(resMap->sprite.Get());
  }
  void RefreshTimerBar() override {}  // the score is always there

  Ref<Image> imgMapIcon;
};
REGISTER(Panel_ModeManagerEvent)
