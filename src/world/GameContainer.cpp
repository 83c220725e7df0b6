#include "world/GameContainer.h"

#include "core/ItemIDs.h"
#include "data/ResourceDialog.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "shell/Sounds.h"
#include "shell/player/PlayState.h"
#include "shell/scenes/SceneLoader.h"
#include "units/MyPlayerUnit.h"
#include "units/body/Nameplates.h"
#include "units/controls/FieldButtons.h"
#include "units/effects/DamageSkin.h"
#include "units/effects/FieldEffects.h"
#include "world/DropItem.h"
#include "world/FieldLayers.h"
#include "world/MapRoot2.h"
#include "world/Popup_UnitDialog.h"
#include "world/Room.h"

REGISTER(GameContainer)

GameContainer::GameContainer() : packedUnitPackets(new network::PackedUnitPackets) {}
GameContainer::~GameContainer() = default;

bool GameContainer::HasTag(Tag tag) const { return resMap && resMap->ContainsTag(tag); }

void GameContainer::Created() {
  instance = this;
  LogInfo("New GameContainer");
  SetUpFieldLayers();
  camera = node->Add<FollowCamera>();
  node->Add<Nameplates>();
}

void GameContainer::Update() {
  SendUnitPackets();
  ProcessUnitPackets();
  camera->isPaused = playState.powerSaving;
  if (dpadController) dpadController->DOUpdate();
  UpdateButtons();
}

void GameContainer::HandleEvent(const GameEvent& event) {
  auto packet = event.type == GameEventType::SOCKET_GOT_PACKET ? event.args[0].As<network::Packet>() : nullptr;
  if (packet) HandlePacket(*packet);
  const int64_t* state = event.type == GameEventType::ROOM_STATE_UPDATED ? event.args[0].As<int64_t>() : nullptr;
  if (state && *state != RoomState::IDLE) StartScene(int(*state));  // that one begins when the map is there
  if (event.type == GameEventType::MY_ROOM_UPDATED) RefreshWave();
}

void GameContainer::HandlePacket(const network::Packet& packet) {
  switch (packet.type()) {
    case network::Packet::WelcomeField:
      return HandleWelcome(Utility::Get<network::WelcomeField>(packet));
    case network::Packet::UnitJoined:
      return HandleUnitJoined(Utility::Get<network::UnitJoined>(packet).unit());
    case network::Packet::UnitLeft:
      return HandleUnitLeft(Utility::Get<network::UnitLeft>(packet).unit_id());
    case network::Packet::Say:
      return HandleSay(Utility::Get<network::Say>(packet));
    case network::Packet::DropItemAdded: {
      auto added = Utility::Get<network::DropItemAdded>(packet);
      const bool isNew = added.has_drop_item() && !GetDropItemByID(added.drop_item().id());
      if (isNew) CreateDropItem(added.drop_item(), true);
      return;
    }
    case network::Packet::DropItemRemoved:
      return RemoveDropItem(Utility::Get<network::DropItemRemoved>(packet).drop_item_id());
    case network::Packet::ShowGotItems:
      return HandleShowGotItems(Utility::Get<network::ShowGotItems>(packet));
  }
}

// --- speech

void GameContainer::HandleSay(const network::Say& line) {
  if (line.unit_data_id() >= 1) {
    const float duration = line.duration() > 0 ? line.duration() : Popup_UnitDialog::usualDuration;
    Popup_UnitDialog::Open()->Initialize(line.unit_data_id(), line.text(), duration);
  } else if (MovableUnit* unit = GetUnitByID(line.unit_id())) {
    unit->Say(line.text(), line.duration());
  }
}

// The map may have a line for the time before the first wave, and one for each.
void GameContainer::RefreshWave() {
  bool isLeaving = SceneLoader::Get().IsLoading();  // the room is the next one already
  if (!Room::Get() || !resMap || isLeaving) return;
  const network::TRoom& room = Room::Get()->TRoom();
  if (room.wave() == 0 && room.state() < RoomState::PLAYING) wave = -1;
  if (std::exchange(wave, room.wave()) == room.wave()) return;
  const ResourceMap::Wave* entry = Utility::TryGet(resMap->waves, wave - 1LL);
  if (wave >= 1 && !entry) return;
  auto* dialog = ResourceDialog::Get(entry ? entry->dialogID : resMap->dialogID);
  if (dialog) Popup_UnitDialog::Open()->Initialize(*dialog, Popup_UnitDialog::usualDuration);
}

// --- units

MovableUnit* GameContainer::FindUnit(const MovableUnit::Filter& accepts) {
  for (MovableUnit* unit : Units()) {
    if (accepts(*unit)) return unit;
  }
  return nullptr;
}

MovableUnit* GameContainer::GetUnitByDataID(int dataID) {
  return FindUnit([dataID](const MovableUnit& unit) { return unit.TUnit().data_id() == dataID; });
}

MovableUnit* GameContainer::GetUnitByPlayerID(int64_t playerID) {
  return FindUnit([playerID](const MovableUnit& unit) { return unit.TUnit().player_id() == playerID; });
}

MovableUnit* GameContainer::GetUnitByParentPlayerID(int64_t playerID) {
  return FindUnit([playerID](const MovableUnit& unit) { return unit.BelongsTo(playerID); });
}

std::vector<MovableUnit*> GameContainer::GetUnitsByParentPlayerID(int64_t playerID) {
  std::vector<MovableUnit*> found;
  for (MovableUnit* unit : Units()) {
    if (unit->BelongsTo(playerID)) found.push_back(unit);
  }
  return found;
}

MovableUnit* GameContainer::CreateUnit(const network::TUnit& tunit, bool isMyPlayer) {
  if (MovableUnit* before = GetUnitByID(tunit.id())) before->Destroy(false);
  MovableUnit& unit = MovableUnit::Make(node, tunit, isMyPlayer);
  units.Add(tunit.id(), &unit);
  return &unit;
}

void GameContainer::DestroyUnit(MovableUnit& unit) {
  RemoveUnitByID(unit.ID());
  const bool isOrdinary = unit.UnitType() == MovableUnit::Type::PET && !unit.resUnit->ContainsTag(Tag::BOSS) &&
                          !unit.resUnit->ContainsTag(Tag::NFT);
  if (!isOrdinary) return unit.Destroy(true);
  unit.ShowDeadPrefab();
  unit.Clear();
}

void GameContainer::RemoveUnitByID(int64_t id) {
  units.Remove(id);
  if (id == observeTargetUnitID) ObserveNextTarget();
}

DamageSkin* GameContainer::PopDamageSkin(int damageSkinId) {
  constexpr int most = 1000;
  const ResourceItem* skin = ResourceItem::Get(damageSkinId);
  if (!skin || skin->type != ItemType::DAMAGE_SKIN) skin = ResourceItem::Get(ItemIDs::DEFAULT_DAMAGE_SKIN);
  Node* made = skin ? TakePooled(skin->prefab, node, {}, most) : nullptr;
  return made ? made->GetOrAdd<DamageSkin>() : nullptr;
}

void GameContainer::PushDamageSkin(DamageSkin& damageSkin) { GiveBack(damageSkin.node); }

void GameContainer::HandleUnitJoined(const network::TUnit& tunit) {
  if (MovableUnit* known = GetUnitByID(tunit.id())) return known->HandleTUnit(tunit, true);
  if (!MovableUnit::CanShow(tunit)) return;
  MovableUnit* unit = CreateUnit(tunit, false);
  PlayFX(unit->resUnit->spawnSound, *unit->node);
}

void GameContainer::HandleUnitLeft(int64_t id) {
  MovableUnit* unit = GetUnitByID(id);
  if (!unit) return;
  const ResourceUnit* resUnit = unit->resUnit;
  if (unit == MyPlayerUnit::Get()) MyPlayerUnit::Forget();
  leftUnitPos.Add(id, unit->position);
  DestroyUnit(*unit);
  gameEvents.DispatchEvent(GameEventType::UNIT_LEFT, id,
                           std::shared_ptr<const ResourceUnit>(std::shared_ptr<void>(), resUnit));
}
