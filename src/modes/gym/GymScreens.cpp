// The training ground: its switches, and the choice of the monsters that stand in it, by the room's variables.
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceUnit.h"
#include "engine/controls/CustomToggle.h"
#include "engine/elements/Surface.h"
#include "modes/hud/ModeManagerBase.h"
#include "net/messages/rooms.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/lists/UITabBar_Old.h"

namespace {

int GetVariable(const std::string& key) {
  if (!Room::Get()) return 0;
  auto& all = Room::Get()->TRoom().mode_variables().variables();
  auto found = std::ranges::find(all, key, &network::TRoomModeVariable::key);
  return found == all.end() ? 0 : found->value();
}

// Several may be on their way.
void SetVariable(Component* asker, const std::string& key, int value, AskOptions options) {
  network::SetModeVariable request;
  request.set_key(key);
  request.set_value(value);
  Load(asker, request, {}, std::move(options));
}

AskOptions ForSwitch() { return {.withLoading = false, .server = EdgeClient::Get()}; }
AskOptions ForSlot() { return {.notice = GameManager::Notice::None, .server = EdgeClient::Get()}; }

std::string KeyOfSlot(int slot) { return Utility::SFormat("Spawn{0}", slot + 1); }

bool IsHard(const ResourceUnit& monster) {
  const ResourceMap* home = ResourceMap::Get(monster.spawnMainMapID);
  return home && home->ContainsTag(Tag::HARD);
}

bool IsLocked(const ResourceUnit& monster) {
  const int goal = monster.testableAchievementID;
  return goal != 0 && !MyPlayer::Get()->IsAchievementCompletedOrGotReward(goal);
}

struct MonsterGroup {
  int subGroup;
  const ResourceMap* map;  // the first
  std::vector<const ResourceUnit*> monsters = {};

  std::string Title() const {
    return subGroup == 0 ? std::string(map->name) : L(Utility::SFormat("ResourceMap_SubGroup_Name_{0}", subGroup));
  }
};

// One for each hunting field, or for the sub-group that several have in common. Sub-groups stand as their first monster
// comes, and the monsters of one map together.
std::vector<MonsterGroup> GetMonsterGroups(bool isHard) {
  std::vector<MonsterGroup> maps;
  for (const ResourceUnit* unit : ResourceManager::Get().Units()) {
    const ResourceMap* map = unit->testable && unit->visible ? ResourceMap::Get(unit->spawnMainMapID) : nullptr;
    if (!map || map->type != MapType::DUNGEON || IsHard(*unit) != isHard) continue;
    auto known = std::ranges::find(maps, map, &MonsterGroup::map);
    if (known == maps.end()) known = maps.insert(known, {map->subGroup, map});
    known->monsters.push_back(unit);
  }
  std::vector<MonsterGroup> groups;
  for (size_t first = 0; first < maps.size(); first++) {
    const int subGroup = maps[first].subGroup;
    if (std::ranges::count(groups, subGroup, &MonsterGroup::subGroup) > 0) continue;
    for (const MonsterGroup& one : maps | std::views::drop(first)) {
      if (one.subGroup != subGroup) continue;
      if (subGroup == 0 || groups.empty() || groups.back().subGroup != subGroup)
        groups.push_back(one);
      else
        std::ranges::copy(one.monsters, std::back_inserter(groups.back().monsters));
    }
  }
  return groups;
}

void ShowMonster(Node& cell, const ResourceUnit* monster, bool isSelected) {
  cell.Get<Surface>()->SetLook(!monster ? "rest" : IsHard(*monster) ? "hard" : "normal");
  cell.Find("Selected")->SetActive(isSelected);
  cell.Find<Image>("Icon")->SetPicture(monster ? monster->sprite.Get() : nullptr);
}

}  // namespace

class ModeManagerGym final : public ModeManagerBase {
  FIELDS(ModeManagerBase, txtMap, toggleMPRegen, toggleImmortal)
  ACTIONS(OnMPRegen, OnImmortal, OnSummon)
 public:
  void Refresh() override {
    txtMap->SetText(resMap->name);
    btExit->node->SetActive(true);
  }

 private:
  bool IsActiveByResMap(const ResourceMap& map) override { return map.ContainsTag(Tag::GYM); }

  // Only the room's variables move the switches: one that was just turned stays until they come.
  void Initialize() override { ShowSwitches(); }
  void OnModeVariablesUpdated(const network::TRoomModeVariables&) override { ShowSwitches(); }
  void ShowSwitches() {
    toggleMPRegen->SetIsOnWithoutNotify(GetVariable("MPRegen") == 1);
    toggleImmortal->SetIsOnWithoutNotify(GetVariable("Immortal") == 1);
  }

  void OnMPRegen() { SetVariable(this, "MPRegen", toggleMPRegen->IsOn(), ForSwitch()); }
  void OnImmortal() { SetVariable(this, "Immortal", toggleImmortal->IsOn(), ForSwitch()); }
  void OnSummon() { GameManager::Get().ShowPopup("Popup_MonsterSpawner"); }

  Ref<Label> txtMap;
  Ref<CustomToggle> toggleMPRegen, toggleImmortal;
};
REGISTER(ModeManagerGym)

ENUM(SpawnerOrder, NORMAL, HARD, COUNT)

class Popup_MonsterSpawner final : public UIPopup {
  FIELDS(UIPopup, btSpawn, btKill, table, tab, slots)
  ACTIONS(OnMonsterSpawn, OnMonsterKill, OnTab)
 public:
  using Order = SpawnerOrder;

  void Started() override {
    if (!Room::Get()) return;
    for (int slot = 0; slot < slotCount; slot++) Spawned(slot) = ResourceUnit::Get(GetVariable(KeyOfSlot(slot)));
    tab->node->SetActive(!GetMonsterGroups(true).empty());
    OnTab();
  }

  void Refresh() override {
    table->Initialize(int(groups.size()), [this](int index, Node& row) { InitRow(index, row); });
    slots->Initialize(slotCount, [this](int slot, Node& cell) {
      ShowMonster(cell, Spawned(slot), slot == spawnSelected);
      cell.Get<AnimatedButton>()->SetOnClick(this, [this, slot] {
        spawnSelected = slot;
        Refresh();
      });
    });
    btSpawn->SetInteractable(resSelectedUnit && resSelectedUnit != Spawned(spawnSelected) &&
                             IsHard(*resSelectedUnit) == ShowsHard());
    btKill->SetInteractable(Spawned(spawnSelected));
  }

 private:
  static constexpr int slotCount = 3;

  bool ShowsHard() { return tab->Value<Order>() == Order::HARD; }
  const ResourceUnit*& Spawned(int slot) { return At(resSpawnedUnits, slot); }

  // The choice goes along to its hard or normal counterpart.
  void OnTab() {
    groups = GetMonsterGroups(ShowsHard());
    opened = -1;
    const ResourceUnit* before = resSelectedUnit;
    for (int index = 0; before && index < int(groups.size()); index++) {
      for (const ResourceUnit* monster : At(groups, index).monsters) {
        const bool isKin =
            monster == before || monster->parentUnitID == before->id || before->parentUnitID == monster->id;
        if (!isKin || !MayChoose(*monster)) continue;
        resSelectedUnit = monster;
        opened = index;
      }
    }
    Refresh();
  }

  void InitRow(int index, Node& row) {
    const MonsterGroup& group = At(groups, index);
    row.Find<Label>("Name")->SetText(group.Title());
    row.Find("Arrow")->SetRotation(index == opened ? 180 : 0);
    row.Find<AnimatedButton>("MapName")->SetOnClick(this, [this, index] {
      resSelectedUnit = nullptr;
      opened = opened == index ? -1 : index;
      Refresh();
    });
    row.Find("Mobs")->SetActive(index == opened);
    if (index != opened) return;
    row.Find<GameObjectGenerator>("Mobs")->Initialize(
        group.monsters, [this](const ResourceUnit* const& monster, Node& cell) {
          ShowMonster(cell, monster, monster == resSelectedUnit);
          cell.Find<Image>("Icon")->color = IsLocked(*monster) ? Color{0, 0, 0, 1} : Color();
          cell.Get<AnimatedButton>()->SetOnClick(this, [this, monster] { SelectMonster(*monster); });
        });
  }

  // Else the player is told why not.
  static bool MayChoose(const ResourceUnit& monster) {
    if (!IsLocked(monster)) return true;
    const ResourceAchievement* goal = ResourceAchievement::Get(monster.testableAchievementID);
    GameManager::Get().ShowToast(L("Popup_MonsterSpawner_Lock_Achievement", goal ? std::string(goal->name) : ""));
    return false;
  }

  void SelectMonster(const ResourceUnit& monster) {
    if (!MayChoose(monster)) return;
    resSelectedUnit = &monster;
    Refresh();
  }

  void OnMonsterSpawn() {
    if (!resSelectedUnit) return;
    if (Spawned(spawnSelected)) OnMonsterKill();
    Spawned(spawnSelected) = resSelectedUnit;
    SetVariable(this, KeyOfSlot(spawnSelected), resSelectedUnit->id, ForSlot());
    const auto empty = std::ranges::find(resSpawnedUnits, nullptr);
    if (empty != resSpawnedUnits.end()) spawnSelected = int(empty - resSpawnedUnits.begin());
    Refresh();
  }

  void OnMonsterKill() {
    SetVariable(this, KeyOfSlot(spawnSelected), 0, ForSlot());
    SetVariable(this, "Despawn", spawnSelected + 1, ForSlot());
    Spawned(spawnSelected) = nullptr;
    Refresh();
  }

  Ref<AnimatedButton> btSpawn, btKill;
  Ref<GameObjectGenerator> table, slots;
  Ref<UITabBar_Old> tab;

  std::vector<MonsterGroup> groups;  // of the tab
  int opened = -1, spawnSelected = 0;
  const ResourceUnit* resSelectedUnit = nullptr;
  std::array<const ResourceUnit*, slotCount> resSpawnedUnits{};  // as the room said at first, and as ordered since
};
REGISTER(Popup_MonsterSpawner)
