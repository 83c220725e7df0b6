// The older displays of raids. No map shows their panels any more, since Panel_ModeManagerCommon serves those rooms,
// but the bars of what a team has to protect are theirs, and stand outside of the panels.
#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/elements/Bar.h"
#include "modes/hud/ModeManagerBase.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "shell/Ask.h"
#include "units/MovableUnit.h"
#include "world/GameContainer.h"

class ModeManagerMultiRaid final : public ModeManagerBase {
  FIELDS(ModeManagerBase, panel, panelFull, panelDefense, panelSimple, panelSimpleKillCount, txtTimeLeft, txtSpawnCount,
         txtDefenseTimeLeft, txtDefenseSpawnCount, txtSimpleTimeLeft, txtSimpleLeftRespawnCount, txtSimpleKillCount,
         btnPrivate, objCellUnit, txtWave, valueAnchorPositionY, valueClanAnchorPositionY)
 public:
  void SetWave(int wave) override { txtWave->SetText(std::to_string(wave)); }

  // The bars of the fallen make room when a new one comes.
  void UpdateDefenseUnit(const network::TUnit& unit) override {
    const float share = float(Ratio(double(unit.hp()), unit.max_hp()));
    if (auto known = defenseUnits.find(unit.id()); known != defenseUnits.end()) {
      const Ref<Bar> bar = known->second.sliderHp;
      Tween& motion = known->second.motion;
      motion.Stop();
      motion =
          Animate(bar.Get(), bar->Value(), share, 0.2f, [bar](float now) { bar->Jump(now); }).SetEase(Ease::Linear);
      return;
    }
    std::erase_if(defenseUnits, [](auto& entry) {
      const MovableUnit* guarded = GameContainer::Get() ? GameContainer::Get()->GetUnitByID(entry.first) : nullptr;
      if (guarded && !guarded->IsDead()) return false;
      entry.second.cell->Destroy();
      return true;
    });
    Node* cell = objCellUnit->Clone();
    const ResourceUnit* kind = ResourceUnit::Get(unit.data_id());
    if (kind) cell->Find<Label>("Name")->SetText(kind->name);
    cell->GetInChildren<Bar>()->Jump(share);
    defenseUnits[unit.id()] = {cell, cell->GetInChildren<Bar>()};
  }

  void Refresh() override {
    btnPrivate->SetInteractable(!IsAsking(this));
    if (State() != RoomState::PLAYING) return;
    usedRespawnCount->SetText(GetRespawnText(GetRespawnsAllowed(), NeverNegative));
    txtSimpleKillCount->SetText(std::to_string(Room::Get()->MyTRoomPlayer().game().kills()));
  }

 private:
  struct DefenseUnit {
    Ref<Node> cell;
    Ref<Bar> sliderHp;
    Tween motion = {};
  };

  bool IsActiveByResMap(const ResourceMap&) override { return false; }

  void Initialize() override {
    const bool isSimple = resMap->ContainsTag(Tag::IN_GAME_PANEL_SIMPLIFY);
    const bool isDefense = resMap->ContainsTag(Tag::MULTIPLE_TARGET);
    panel->SetY(resMap->type == MapType::CLAN ? valueClanAnchorPositionY : valueAnchorPositionY);
    panelSimple->SetActive(isSimple);
    panelDefense->SetActive(!isSimple && isDefense);
    panelFull->SetActive(!isSimple && !isDefense);
    panelSimpleKillCount->SetActive(resMap->ContainsTag(Tag::SHOW_KILL_COUNT));
    usedRespawnCount = isSimple ? txtSimpleLeftRespawnCount : isDefense ? txtDefenseSpawnCount : txtSpawnCount;
    for (auto& timer : {txtTimeLeft, txtDefenseTimeLeft, txtSimpleTimeLeft}) timer->SetEnabled(false);
    if (!isDefense) WarnInTime(isSimple ? *txtSimpleTimeLeft : *txtTimeLeft, Warning::Last17Percent);
    txtTimeLeft->node->Get<Label>()->SetText(GetWholeTimeText());
    if (isSimple) txtSimpleTimeLeft->node->Get<Label>()->SetText(GetWholeTimeText());
  }

  std::string LeaveKey() const override {
    return resMap->mode == RoomMode::CLAN_RAID ? "Alert_LeaveClanRaid" : ModeManagerBase::LeaveKey();
  }

  Ref<Node> panel, panelFull, panelDefense, panelSimple, panelSimpleKillCount, objCellUnit;
  Ref<TextTimeLeft> txtTimeLeft, txtDefenseTimeLeft, txtSimpleTimeLeft;
  Ref<Label> txtSpawnCount, txtDefenseSpawnCount, txtSimpleLeftRespawnCount, txtSimpleKillCount, txtWave;
  Ref<AnimatedButton> btnPrivate;
  float valueAnchorPositionY = -303.5f, valueClanAnchorPositionY = 0;

  Ref<Label> usedRespawnCount;
  std::map<int64_t, DefenseUnit> defenseUnits;
};
REGISTER(ModeManagerMultiRaid)

class ModeManagerRaid final : public ModeManagerBase {
  FIELDS(ModeManagerBase, txtMap, objNoRespawn, txtTimeLeft, objRespawn, txtRespawnTimer, txtRespawnCount)
 public:
  void Refresh() override {
    if (resMap->type != MapType::RAID_GOD || resMap->maxPlayers > 1) return;
    txtMap->SetText(resMap->name);
    ShowCountdown(TimeLeft());
    if (State() == RoomState::PLAYING && Respawns() > 0) txtRespawnCount->SetText(GetRespawnText(Respawns()));
  }

 private:
  bool IsActiveByResMap(const ResourceMap&) override { return false; }
  int Respawns() const { return resMap->respawnCnt.Get(1); }
  TextTimeLeft& TimeLeft() { return Respawns() > 0 ? *txtRespawnTimer : *txtTimeLeft; }

  void Initialize() override {
    txtRespawnCount->SetText(L("Panel_Raid_RespawnCount", Respawns()));
    objRespawn->SetActive(Respawns() > 0);
    objNoRespawn->SetActive(Respawns() < 1);
    WarnInTime(TimeLeft(), Warning::Last17Percent);
  }

  Ref<Label> txtMap, txtRespawnCount;
  Ref<Node> objNoRespawn, objRespawn;
  Ref<TextTimeLeft> txtTimeLeft, txtRespawnTimer;
};
REGISTER(ModeManagerRaid)
