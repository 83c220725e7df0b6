#pragma once
// The field of the lobby scene: its map, everybody and everything on it, and the controls over it. The edge server's
// welcome makes it load a map; from then on it follows what that server says about units, drops and speech.
//
//   GameContainer.cpp  units, speech           MapLoading.cpp     from the welcome to a field that is there
//   SceneActions.cpp   scripted scenes         FieldControls.cpp  buttons, automatic mode, radar
//   UnitTraffic.cpp    what units say and hear Drops.cpp          what lies and flies about
#include <map>
#include <memory>
#include <optional>
#include <span>

#include "core/Collections.h"
#include "core/EventBehaviour.h"
#include "data/MapScene.h"
#include "data/Tag.h"
#include "engine/figures/FollowCamera.h"
#include "engine/frame/Routine.h"
#include "ui/popups/Popup_Mask.h"
#include "units/MovableUnit.h"
#include "units/UnitList.h"
#include "units/controls/DpadController.h"

class DamageSkin;
class DropItem;
class MapRoot2;
class MyPlayerUnit;
class ShotSkillButton;
class SpawnedPetButton;
class UseItemButton;
struct ResourceMap;
namespace network {
class PackedUnitPackets;
class Packet;
class Say;
class ShowGotItems;
class TDropItem;
class TField;
class TItem;
class TUnit;
class WelcomeField;
}  // namespace network

struct SceneLimits {
  bool hideUI = false, blockUI = false, blockPlayerMovement = false, blockPlayerSkill = false;
};
constexpr SceneLimits onlyLooksOn{true, true, true, true};  // the player

struct CameraMove {
  float duration = 0;
  bool reset = false;  // back to the player
  bool waitForCompletion = true;
  Ease ease = Ease::Linear;
};

struct SceneMask {  // dark and light again, or only one of the two: see Popup_Mask
  float fadeOutDuration = 0, fadeInDuration = 0, duration = 0;
  bool waitForCompletion = true;
  Popup_Mask::FadeType fadeType = Popup_Mask::FadeType::Both;
};

class GameContainer : public EventBehaviour {
  FIELDS(EventBehaviour, camera, dpadController, goAutoModeIndicator, goAutoModeAutoDistance, goBlockAutoMode,
         rectRadar, prefabRadarTarget)
  REDRAWS_ON(MY_ROOM_UPDATED, ROOM_PLAYER_UPDATED, MY_PLAYER_UPDATED)
 public:
  static GameContainer* Get() { return instance.Get(); }  // null outside of the lobby scene

  // --- The map
  const ResourceMap* resMap = nullptr;  // null before the first one
  Ref<MapRoot2> mapRoot;                // false while it loads
  bool IsLoadingMap() const { return loading.IsRunning(); }
  bool HasTag(Tag tag) const;  // the map

  // --- Units. A look-up gives the first in the order in which they came, or null.
  UnitList::Walk Units() { return UnitList::Walk(units); }
  MovableUnit* GetUnitByID(int64_t id) const { return units.Find(id); }
  MovableUnit* GetUnitByDataID(int dataID);
  MovableUnit* GetUnitByPlayerID(int64_t playerID);
  MovableUnit* GetUnitByParentPlayerID(int64_t playerID);
  std::vector<MovableUnit*> GetUnitsByParentPlayerID(int64_t playerID);
  MovableUnit* CreateUnit(const network::TUnit& tunit, bool isMyPlayer);
  void DestroyUnit(MovableUnit& unit);                // it leaves, as players see it
  void RemoveUnitByID(int64_t id);                    // from the look-ups alone
  CircularDictionary<int64_t, Vec2> leftUnitPos{64};  // where those were who left last

  // A number of the damage skin with this id; an unknown one becomes the default one. Null when too many are seen
  // already.
  DamageSkin* PopDamageSkin(int damageSkinId);
  void PushDamageSkin(DamageSkin& damageSkin);  // it is no longer needed

  // What this client reports about units: hits and uses of skills are added here, and go out together, ten times a
  // second at most.
  const std::unique_ptr<network::PackedUnitPackets> packedUnitPackets;

  // --- The player's unit
  bool myPlayerMovementBlocked = false, myPlayerSkillBlocked = false;  // a scene plays
  int64_t observeTargetUnitID = 0;  // whom the camera follows on maps for spectators; 0: the player's own unit
  void ObserveNextTarget();
  void ResetCameraTarget(bool noTarget = false);  // back to the player's unit, or to nobody

  // --- Scripted scenes and what they are made of, also for others who direct one. Each part ends when it is over or,
  // without `waitForCompletion`, at once.
  void RunScene(const MapScene& scene);
  Routine MoveCamera(Vec2 position, CameraMove move);
  Routine MoveCameraToPlayer(CameraMove move);
  Routine ZoomCamera(float halfHeight, CameraMove move);
  Routine MovePlayer(Vec2 position, float duration, Core::Direction lookAtEnd);
  void MovePlayer(Vec2 way);             // from where the unit stands, one world unit a second
  Routine Restrict(SceneLimits limits);  // until the next one: Restrict({}) frees the player
  Routine Mask(SceneMask mask);

  // --- Drops
  DropItem* GetDropItemByID(int64_t id) const;
  DropItem* CreateDropItem(const network::TDropItem& drop, bool erupt);
  // One after the other flies from there to the player's unit. Ends when all have arrived and `endDelay` is over.
  Routine SpawnDropItems(std::optional<Vec2> from, std::vector<network::TItem> items, float endDelay);

  // --- Controls. Those that the layout names are there while the container is.
  Ref<FollowCamera> camera;
  Ref<DpadController> dpadController;
  std::vector<Ref<ShotSkillButton>> shotSkillButtons;  // the first one attacks
  std::vector<Ref<UseItemButton>> useItemButtons;
  std::vector<Ref<SpawnedPetButton>> spawnedPetButtons;
  Maybe<Node> goAutoModeIndicator, goAutoModeAutoDistance, goBlockAutoMode;
  Maybe<Node> rectRadar, prefabRadarTarget;
  void ToggleAutoMode();  // off, on, on with distance
  void RefreshAutoMode();
  void RefreshShotSkillButtons(bool init);
  void RefreshItemButtons(bool init);
  void ItemButtonDelegate(UseItemButton& button, int slot);  // a tap on it
  void RefreshControls(bool init);                           // all of them
  void RefreshPetButton(const MovableUnit& pet);

  void Refresh() override { RefreshControls(false); }
  void HandleEvent(const GameEvent& event) override;
  void Created() override;
  void Update() override;
  void PhysicsStep() override;
  void Destroyed() override;
  static constexpr UpdateOrder updateOrder = UpdateOrder::Container;

  GameContainer();
  ~GameContainer() override;

 private:
  void HandlePacket(const network::Packet& packet);
  void HandleSay(const network::Say& line);
  void RefreshWave();
  MovableUnit* FindUnit(const MovableUnit::Filter& accepts);
  void HandleUnitJoined(const network::TUnit& tunit);
  void HandleUnitLeft(int64_t id);
  void HandleWelcome(const network::WelcomeField& welcome);
  void EndField();
  Routine LoadMap(std::shared_ptr<const network::WelcomeField> welcome);
  void MakeMap(const network::TField& field);
  void FillField(const network::WelcomeField& welcome);
  void OfferTown();

  void SendUnitPackets();
  void ProcessUnitPackets();

  void HandleShowGotItems(const network::ShowGotItems& push);

  void StartScene(int state);
  Routine PlayScene(const MapScene* scene);
  Routine RunActions(std::span<const MapScene::Action> actions);
  Routine RunAction(const MapScene::Action& action);
  void RemoveDropItem(int64_t id);
  Node* TakeDrop(const LazyLoad<Node>& prefab);
  void UseWeapon(ShotSkillButton& button);
  void UpdateButtons();
  void UpdateRadar();

  static inline Ref<GameContainer> instance;

  UnitList units;
  RoutineHandle loading;
  int wave = -1;  // of which the line was said last

  float packedUnitPacketsTimer = 0;  // seconds in which there was something to send

  std::map<int64_t, Ref<DropItem>> dropItems;
  std::map<int64_t, Ref<Node>> radarTargets;  // by unit
};
