#include "world/Room.h"

#include <algorithm>

#include "core/Constants.h"
#include "core/Format.h"
#include "core/RoomMode.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "engine/storage/PreferenceStore.h"
#include "net/Client.h"
#include "net/messages/packet.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Rooms.h"
#include "rules/RoomKinds.h"
#include "shell/GameManager.h"
#include "shell/Sounds.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/RoomScenes.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"

const bool areFilled = roomHooks.begin.Fill([](auto& joined) { Room::Initialize(joined.room(), joined.me()); }) &&
                       roomHooks.end.Fill(Room::Destroy) &&
                       roomHooks.mapID.Fill([] { return Room::Get() ? Room::Get()->TRoom().map_id() : 0; });

static void Publish(GameEventType type, EventArgument first = {}, EventArgument second = {}) {
  gameEvents.DispatchEvent(type, std::move(first), std::move(second));
}

static bool IsTraining(const ResourceMap* map) {
  constexpr int trainingMap = 5001;
  return map && (map->id == trainingMap || map->ContainsTag(Tag::GYM));
}

Room::Room() : troom(new network::TRoom), me(new network::TPlayer) { edgeEvents.AddListener(this); }
Room::~Room() = default;

Room& Room::Initialize(const network::TRoom& troom, const network::TPlayer& me) {
  // What belongs to a run stays when the player comes back to the same room.
  if (!current || current->troom->id() != troom.id()) current = std::make_unique<Room>();
  Room& room = *current;
  room.isEnded = false;
  if (MyPlayer::Get()) MyPlayer::Get()->gymWeapons.clear();
  room.SetRoom(troom);
  room.tempEquipItems.clear();
  room.StoreMe(me);
  room.HandleStateChanged(troom.state());
  return room;
}

void Room::Destroy() {
  current = nullptr;
  playState.power = 0;
}

const ResourceMap* Room::Map() const { return ResourceMap::Get(troom->map_id()); }

void Room::LeaveRoom() { EdgeClient::Get().SendPacket(network::LeaveRoom()); }

// --- Players

const network::TPlayer* Room::GetRoomPlayer(int64_t id) const { return FindPlayer(*troom, id); }

const network::TPlayer* Room::GetOtherTRoomPlayer(size_t offset) const {
  const network::TPlayer* last = nullptr;
  for (const network::TPlayer& player : troom->players()) {
    if (player.id() == me->id()) continue;
    last = &player;
    if (offset-- == 0) break;
  }
  return last;
}

void Room::ObserveNextPlayer() { Publish(GameEventType::MY_ROOM_UPDATED); }

// --- The player's weapons

int Room::GetMyEquipItemLevel(int itemID) const {
  auto found =
      std::ranges::find(MyTRoomPlayerEquipItems(), itemID, [](const ItemPtr& item) { return item->data_id(); });
  return found == MyTRoomPlayerEquipItems().end() ? 1 : (*found)->level();
}

int Room::GetMyEquipItemLevelBySkill(const ResourceSkill* skill) const {
  return GetMyEquipItemLevel(skill ? skill->defaultItemID : 0);
}

int Room::GetMyEquipItemLevelBySkill(int skillID) const {
  return GetMyEquipItemLevelBySkill(ResourceSkill::Get(skillID));
}

void Room::SetMyPlayerTempEquipItem(const ItemPtr& item) {
  for (size_t slot = tempEquipItems.size(); slot-- > 0;) {
    if (tempEquipItems[slot]->data_id() == item->data_id()) return SetMyPlayerTempEquipItem(slot, item);
  }
}

void Room::SetMyPlayerTempEquipItem(size_t slot, const ItemPtr& item) {
  if (slot >= tempEquipItems.size()) return;
  tempEquipItems[slot] = item;
  Publish(GameEventType::ROOM_PLAYER_UPDATED);
}

// Parts that the server leaves out have not changed.
void Room::SetMe(network::TPlayer updated) {
  if (!updated.has_public_()) updated.set_allocated_public_(me->release_public_());
  if (!updated.has_private_()) updated.set_allocated_private_(me->release_private_());
  if (!updated.has_game()) updated.set_allocated_game(me->release_game());
  if (!updated.has_clan()) updated.set_allocated_clan(me->release_clan());
  for (network::TPlayer& listed : *troom->mutable_players()) {
    if (listed.id() == updated.id()) listed = updated;
  }
  StoreMe(std::move(updated));
  if (MyPlayerUnit* unit = MyPlayerUnit::Get()) {
    unit->ClearSkillStackCoolTime();
    unit->RefreshReplaceSkillIDsFromEquipItems();  // the weapons may be others, or have been awakened
  }
  Publish(GameEventType::ROOM_PLAYER_UPDATED);
}

void Room::StoreMe(network::TPlayer record) {
  *me = std::move(record);
  playState.power = me->game().power();
  equipItems = ToPointers(me->game().equip_items());
  bool isFull = std::ranges::all_of(equipItems, [](const ItemPtr& item) { return item->id() > 0; });
  isTryingOn = isFull && IsTraining(Map());
  if (isTryingOn && tempEquipItems.empty()) tempEquipItems = equipItems;
}

// --- What the server says

void Room::HandleEvent(const GameEvent& event) {
  auto packet = event.type == GameEventType::SOCKET_GOT_PACKET ? event.args[0].As<network::Packet>() : nullptr;
  if (!packet) return;
  switch (packet->type()) {
    case network::Packet::RoomUpdated:
      return HandleRoomUpdated(Utility::Get<network::RoomUpdated>(*packet).room());
    case network::Packet::ModeVariablesUpdated:
      return HandleVariables(Utility::Get<network::ModeVariablesUpdated>(*packet).mode_variables());
    case network::Packet::PlayerJoined:
      return HandlePlayerJoined(Utility::Get<network::PlayerJoined>(*packet).player());
    case network::Packet::RoomPlayerUpdated:
      return HandlePlayerUpdated(Utility::Get<network::RoomPlayerUpdated>(*packet).player());
    case network::Packet::PlayerLeft:
      return HandlePlayerLeft(Utility::Get<network::PlayerLeft>(*packet).player_id());
    case network::Packet::TimerUpdated: {
      auto push = Utility::Get<network::TimerUpdated>(*packet);
      troom->set_timer(push.timer());
      troom->set_timer_until_at(push.timer_until_at());
      return Publish(GameEventType::MY_ROOM_UPDATED);
    }
    case network::Packet::RoomPlayerCardPointUpdated:
      return Publish(GameEventType::ROOM_PLAYER_UPDATED);
    default:
      return;
  }
}

void Room::HandleRoomUpdated(const network::TRoom& updated) {
  const network::TPlayer* found = FindPlayer(updated, me->id());
  if (!found) return;  // of a room that the player has left
  network::TRoomModeVariables before = troom->mode_variables();
  SetRoom(updated);
  SetMe(*found);
  HandleStateChanged(updated.state());
  Publish(GameEventType::MY_ROOM_UPDATED);
  Publish(GameEventType::MY_MODE_VARIABLES_UPDATED, std::move(before));
}

void Room::SetRoom(const network::TRoom& updated) {
  bool isKnown = troom->id() == updated.id() && troom->id() != 0;
  int before = troom->wave();
  *troom = updated;
  if (isKnown && troom->state() == RoomState::PLAYING && troom->wave() != before) {
    Publish(GameEventType::ROOM_WAVE_UPDATED, troom->wave(), before);
  }
}

void Room::HandleVariables(const network::TRoomModeVariables& variables) {
  network::TRoomModeVariables before = troom->mode_variables();
  *troom->mutable_mode_variables() = variables;
  Publish(GameEventType::MY_MODE_VARIABLES_UPDATED, std::move(before));
}

void Room::HandlePlayerJoined(const network::TPlayer& player) {
  AddPlayer(*troom, player);
  Publish(GameEventType::ROOM_PLAYER_UPDATED);
}

void Room::HandlePlayerUpdated(const network::TPlayer& player) {
  UpdatePlayer(*troom, player);
  if (player.id() == me->id()) return SetMe(player);
  Publish(GameEventType::ROOM_PLAYER_UPDATED);
}

void Room::HandlePlayerLeft(int64_t id) {
  RemovePlayer(*troom, id);
  Publish(GameEventType::ROOM_PLAYER_UPDATED);
}

// --- A run from its start to its end

void Room::HandleStateChanged(int newState) {
  if (newState == std::exchange(state, newState)) return;
  if (playState.map && !playState.map->playingBgm.empty()) PlayMusic(*playState.map);
  if (state >= RoomState::FINAL_READY && SceneLoader::Get().SceneName() == SceneLoader::login) {
    SceneLoader::Get().LoadScene(SceneLoader::lobby);
  }
  if (state <= RoomState::PLAYING) isEnded = false;
  if (state == RoomState::IDLE) addedFriends.clear();
  if (state == RoomState::PLAYING) return InitOldRanking(Map(), false);  // nobody is told: MY_ROOM_UPDATED follows
  if (state == RoomState::ENDED && !std::exchange(isEnded, true)) EndRun();
  Publish(GameEventType::ROOM_STATE_UPDATED, state);
}

void Room::PlayMusic(const ResourceMap& map) {
  bool isPlaying = current && current->state == RoomState::PLAYING;
  ::PlayMusic(isPlaying && !map.playingBgm.empty() ? map.playingBgm : map.bgm, StopIfNameEmpty);
}

void Room::EndRun() {
  const ResourceMap* map = Map();
  const char* result = ResultOf(map, troom->mode());
  if (map && map->ContainsTag(Tag::ENDED_GO_LOBBY)) {
    QuickMove::JoinTown();
  } else if (result) {
    if (Ref<UIPopup> unread = GameManager::Get().GetPopup(result)) unread->Hide();
    GameManager::Get().ShowPopup(result);
  }
  ::PlayMusic("", StopIfNameEmpty);
  using Constants::Key::PLAY_COUNTER;
  Preferences().SetInt(PLAY_COUNTER, Preferences().GetInt(PLAY_COUNTER, 0) + 1);
  Preferences().Flush();
}

// Result screens tell how far the player has risen.
void Room::InitOldRanking(const ResourceMap* map, bool withLoading) {
  if (!map || map->rankingID <= 0) return;
  network::GetRankings request;
  request.set_type(map->rankingID);
  request.set_only_my_ranking(true);
  request.set_weekly(true);
  auto take = [id = troom->id()](const network::GetRankings::Result& result) {
    if (current && current->troom->id() == id) current->oldMyRanking = result.my_rank();
  };
  WorldClient::Get().SendPacket(nullptr, request, take, {.failed = [](int) {}, .withLoading = withLoading});
}
