// The displays of missions and of the tower's floors.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/Tag.h"
#include "modes/hud/ModeManagerBase.h"
#include "net/messages/rooms.pb.h"

class ModeManagerMission final : public ModeManagerBase {
  FIELDS(ModeManagerBase, txtMap, txtProgress, txtTimeLeft)
 public:
  void Refresh() override {
    txtMap->SetText(resMap->name);
    txtTimeLeft->node->Parent()->SetActive(resMap->showTimer && State() >= RoomState::PLAYING);
    ShowCountdown(*txtTimeLeft);
    txtProgress->node->Parent()->SetActive(resMap->ContainsTag(Tag::SHOW_KILL_COUNT));
    txtProgress->SetText(L("Panel_Mission_KillCount", TRoom().mode_variables().kill()));
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::MISSION; }

  Ref<Label> txtMap, txtProgress;
  Ref<TextTimeLeft> txtTimeLeft;
};
REGISTER(ModeManagerMission)

class ModeManagerMissionWithScene final : public ModeManagerBase {
  FIELDS(ModeManagerBase, timer)
 public:
  void Refresh() override { ShowCountdown(*timer); }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::MISSION_WITH_SCENE; }
  void Initialize() override { WarnInTime(*timer, Warning::Last30Seconds); }

  Ref<TextTimeLeft> timer;
};
REGISTER(ModeManagerMissionWithScene)

class ModeManagerMoonLight final : public ModeManagerBase {
  FIELDS(ModeManagerBase, panelNormal, txtFloor, normalTimer, panelBoss, bossTimer, objRespawn, txtRespawn)
 public:
  void Refresh() override {
    const int allowed = resMap->respawnCnt.Get(1);
    ShowCountdown(panelBoss->IsActiveSelf() ? *bossTimer : *normalTimer);
    objRespawn->SetActive(allowed > 0);
    txtRespawn->SetText(GetRespawnText(allowed));
    txtRespawn->color = TRoom().mode_variables().respawn() == allowed ? warningColor : Color();
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.type == MapType::MOONLIGHT; }
  std::string LeaveKey() const override { return "Alert_LeaveMoonlight"; }

  void Initialize() override {
    const ResourceMap::Wave* wave = Utility::TryGet(resMap->waves, TRoom().init_wave() - 1);
    panelBoss->SetActive(wave && wave->boss);
    panelNormal->SetActive(wave && !wave->boss);
    if (!wave) return;  // nobody knows which floor this is
    WarnInTime(wave->boss ? *bossTimer : *normalTimer, Warning::Last30Seconds);
    txtFloor->SetText(L("Popup_JoinMoonlightTower_Floor", wave->floor));
  }

  Ref<Node> panelNormal, panelBoss, objRespawn;
  Ref<Label> txtFloor, txtRespawn;
  Ref<TextTimeLeft> normalTimer, bossTimer;
};
REGISTER(ModeManagerMoonLight)
