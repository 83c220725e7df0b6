// From the edge server's welcome to a field with everybody on it. Until then all else that this server says waits.
#include <fmt/format.h>

#include "core/Localization.h"
#include "core/TownMap.h"
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/figures/Pool.h"
#include "engine/stage/Stage.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/template/Template.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "prefs/GameSettings.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/AccountWatch.h"
#include "shell/scenes/SceneLoader.h"
#include "units/FieldHud.h"
#include "units/MyPlayerUnit.h"
#include "units/skills/ShotSkill.h"
#include "world/DropItem.h"
#include "world/GameContainer.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

namespace {

OfAccount<int> lastMapID;  // on another one skills begin anew

void RememberHuntingField(const ResourceMap& map) {
  if (map.IsHuntable()) lastDungeonMapID.Set(map.id);
  if (map.type != MapType::DUNGEON) return;
  Preferences().SetInt(fmt::format("Popup_QuickMove_LastDungeonMapID_World_{}", map.world), map.id);
  Preferences().Flush();
}

// The list of a welcome may name the player once more.
bool IsOwn(const network::TUnit& unit, const network::WelcomeField& welcome) {
  if (welcome.has_me() && unit.id() == welcome.me().id()) return true;
  return unit.player_id() > 0 && MyPlayer::Get() && unit.player_id() == MyPlayer::Get()->ID();
}

}  // namespace

void GameContainer::HandleWelcome(const network::WelcomeField& welcome) {
  loading.Stop();
  EdgeClient::Get().GatherPackets();
  FieldHud::Get().ShowField(false);
  EndField();
  loading = Run(LoadMap(std::make_shared<const network::WelcomeField>(welcome)));
}

void GameContainer::EndField() {
  for (MovableUnit* unit : node->AllInChildren<MovableUnit>()) {  // also who has just left, and is still going
    units.Remove(unit->ID());
    unit->Destroy(false);
  }
  for (DropItem* drop : node->AllInChildren<DropItem>()) GiveBack(drop->node);
  dropItems.clear();
  leftUnitPos.Clear();
  for (ShotSkill* shot : node->AllInChildren<ShotSkill>()) GiveBack(shot->node);
  if (mapRoot) mapRoot->node->Destroy();
  mapRoot = nullptr;
  StopTweens(camera->node);  // of a scene that has played there
  Run(Restrict({}));
  ResetCameraTarget(true);
  playState.map = nullptr;
}

Routine GameContainer::LoadMap(std::shared_ptr<const network::WelcomeField> welcome) {
  resMap = ResourceMap::Get(welcome->field().data_id());
  Guard("GameContainer", "a map", [&] { MakeMap(welcome->field()); });
  co_await Frames(1);          // by then all that the map brought has started
  QuickMove::HandleArrival();  // who hears what has waited, or that the map is there, may go on to the next
  if (mapRoot) Guard("GameContainer", "a field", [&] { FillField(*welcome); });
  co_await Frames(1);  // and so have the units
  EdgeClient::Get().ProcessGatheredPackets();
  if (EdgeClient::Get().IsGatheringPackets()) co_return;  // what has waited leads somewhere else
  if (!mapRoot) co_return OfferTown();
  ProcessUnitPackets();
  Guard("GameContainer", "the line of a wave", [this] { RefreshWave(); });
  gameEvents.DispatchEvent(GameEventType::MAP_LOADED);
  if (Room::Get() && Room::Get()->State() == RoomState::IDLE) StartScene(RoomState::IDLE);
}

void GameContainer::MakeMap(const network::TField& field) {
  if (!resMap) throw std::runtime_error("the tables have no such map");
  RememberHuntingField(*resMap);
  MyPlayer* player = MyPlayer::Get();
  if (resMap->type != MapType::LOBBY && player) player->temporaryGotItems.Clear(player->Private());
  Room::PlayMusic(*resMap);

  Node* map = Instantiate(At(resMap->fileNames, SceneFileOf(field, resMap->fileNames.size())), node);
  mapRoot = map->Get<MapRoot2>();
  if (!mapRoot) {
    map->Destroy();
    throw std::runtime_error("the file of map " + std::to_string(resMap->id) + " is none");
  }
  fieldView.halfHeight = resMap->FOV > 0 ? resMap->FOV : gameSettings.CameraFOV();
  if (camera) camera->limits = Rect::Between(mapRoot->paddedMin, mapRoot->paddedMax);
}

void GameContainer::FillField(const network::WelcomeField& welcome) {
  playState.map = resMap;
  auto create = [this](const network::TUnit& unit, bool isMine) {
    Guard("GameContainer", "a unit", [&] { CreateUnit(unit, isMine); });
  };
  if (welcome.has_me()) create(welcome.me(), true);
  ResetCameraTarget();
  camera->UpdatePosition(0);
  for (const network::TUnit& unit : welcome.units()) {
    if (!IsOwn(unit, welcome) && MovableUnit::CanShow(unit)) create(unit, false);
  }
  for (const network::TDropItem& drop : welcome.drop_items()) {
    Guard("GameContainer", "a drop", [&] { CreateDropItem(drop, false); });
  }
  Guard("GameContainer", "the controls", [&] { RefreshControls(true); });
  const bool isOther = std::exchange(*lastMapID, resMap->id) != resMap->id;  // also if the player only watches
  if (MyPlayerUnit* me = isOther ? MyPlayerUnit::Get() : nullptr) {
    me->ClearAllSkills();
    me->ClearClientElementPoints();
    me->SetBuffSkillsInitCoolTime();
  }
  LogInfo("Map {} is there, with {} units", resMap->id, units.Count());
  FieldHud::Get().ShowField(true);
}

// The player is nowhere: back to where it surely works, or out.
void GameContainer::OfferTown() {
  static constexpr auto offerAgain = [](bool entered) {
    const bool hasLine = EdgeClient::Get().IsConnected();  // else the way back to one shows something
    if (!entered && hasLine && Get()) Get()->OfferTown();  // there is nothing else to tap on
  };
  bool isTown = resMap && resMap->id == MapIDs::LOBBY;
  GameManager::Get().ShowAlert(nullptr, AlertType::OK, L(isTown ? "AlertTownFailed" : "AlertMapFailed"), [isTown](int) {
    if (isTown)
      SceneLoader::Get().GoToLogin();
    else
      QuickMove::JoinTown({.asksFirst = false, .done = {nullptr, offerAgain}});
  });
}

void GameContainer::Destroyed() { playState.map = nullptr; }
