#pragma once
// The nine game tables, and the ways to find their records. A pointer to a record may be kept for the whole run, also
// when the tables have been loaded again; what is looked up anew is then the new one.
#include <functional>
#include <map>
#include <set>

#include "core/StringKey.h"
#include "data/AchievementType.h"
#include "data/ItemType.h"
#include "data/ResourceTable.h"
#include "data/Tag.h"
#include "engine/frame/Routine.h"

enum class MapType : int;
enum class TomoType : int;
struct ResourceAchievement;
struct ResourceAudio;
struct ResourceBase;
struct ResourceBuff;
struct ResourceDialog;
struct ResourceItem;
struct ResourceMap;
struct ResourceSkill;
struct ResourceTomo;
struct ResourceUnit;

class ResourceManager {
 public:
  ResourceManager();
  ~ResourceManager();

  static const ResourceManager& Get() { return *current; }  // empty before the first load

  // Loads all tables and then puts them in the place of the old ones. A record that cannot be made is logged and left
  // out. Throws when a document is missing or broken. `progress` hears 0 to 1.
  // Documents that were read before give the same records as then.
  static Routine Load(std::function<void(float)> progress = {});

  // --- One record; null when there is none. ResourceItem::Get(id) and so on say the same.
  const ResourceUnit* GetUnitByID(int id) const { return units.Find(id); }
  const ResourceItem* GetItemByID(int id) const { return items.Find(id); }
  const ResourceMap* GetMapByID(int id) const { return maps.Find(id); }
  const ResourceBuff* GetBuffByID(int id) const { return buffs.Find(id); }
  const ResourceSkill* GetSkillByID(int id) const { return skills.Find(id); }
  const ResourceAchievement* GetAchievementByID(int id) const { return id < 0 ? nullptr : achievements.Find(id); }
  const ResourceDialog* GetDialogByID(int id) const { return dialogs.Find(id); }
  const ResourceAudio* GetAudioByID(int id) const { return audios.Find(id); }
  const ResourceAudio* GetAudioByName(std::string_view name) const;
  const ResourceTomo* GetTomoByType(TomoType type) const;

  // --- All records, in the order of their tables
  const RecordList<ResourceUnit>& Units() const { return units.All(); }
  const RecordList<ResourceItem>& Items() const { return items.All(); }
  const RecordList<ResourceMap>& Maps() const { return maps.All(); }
  const RecordList<ResourceBuff>& Buffs() const { return buffs.All(); }
  const RecordList<ResourceSkill>& Skills() const { return skills.All(); }
  const RecordList<ResourceAchievement>& Achievements() const { return achievements.All(); }

  // --- Items
  const RecordList<ResourceItem>& GetItemsByTag(Tag tag) const { return itemsByTag[tag]; }
  const RecordList<ResourceItem>& GetItemsByType(ItemType type) const { return itemsByType[type]; }
  const RecordList<ResourceItem>& GetItemsByInventory(int tab) const { return itemsByInventory[tab]; }  // of the bag
  const RecordList<ResourceItem>& GetItemsByParent(int id) const { return itemsByParent[id]; }
  const RecordList<ResourceItem>& GetItemsByPopupName(std::string_view screen) const {
    return itemsByPopupName[std::string(screen)];
  }
  const RecordList<ResourceItem>& GetItemsByEventID(int id) const { return itemsByEvent[id]; }

  // The skills that a pet can learn from an item, and those that can be bought for it.
  std::vector<const ResourceSkill*> GetCreatableSkillsForPet(int petDataID) const;
  std::vector<const ResourceSkill*> GetBuyableSkillsForPet(int petDataID) const;

  const ResourceItem* ResDailySeasonPass() const;
  const ResourceItem* ResBuyableDailySeasonPass() const;
  const ResourceItem* ResMonthlySeasonPass(DateTime now) const;
  const ResourceItem* ResEventPass(DateTime now) const;
  const ResourceItem* ResLastSeason(DateTime sceneStart) const;  // of ranked duels that had not ended by then
  int WeaponLastUpgradeableGrade() const { return weaponLastUpgradeableGrade; }
  bool IsWeaponUpgradable(const ResourceItem& item) const;

  // --- Maps
  const RecordList<ResourceMap>& GetMapsByGroup(bool isMain, int group) const {
    return (isMain ? mainMapsByGroup : subMapsByGroup)[group];
  }
  const RecordList<ResourceMap>& GetMapsByParent(int id) const { return mapsByParent[id]; }
  const RecordList<ResourceMap>& GetMapsByWorld(int world) const { return mapsByWorld[world]; }
  const RecordList<ResourceMap>& GetMapsByTag(Tag tag) const { return mapsByTag[tag]; }
  const RecordList<ResourceMap>& GetMapsByType(MapType type) const { return mapsByType[type]; }
  std::set<int> MapWorldIndexSet() const;
  static constexpr int nonWorldMapsIndex = 0,
                       worldMapsIndex = -1;  // for GetMapsByWorld: outside of the worlds, in any of them

  // --- Achievements
  const RecordList<ResourceAchievement>& GetAchievementsByCategory(int category) const {
    return achievementsByCategory[category];
  }
  const RecordList<ResourceAchievement>& GetAchievementsBySeasonID(int id) const { return achievementsBySeason[id]; }
  const RecordList<ResourceAchievement>& GetAchievementsByEventID(int id) const { return achievementsByEvent[id]; }
  const RecordList<ResourceAchievement>& GetAchievementsByType(AchievementType type) const {
    return achievementsByType[type];
  }
  const RecordList<ResourceAchievement>& GetAchievementsByTag(Tag tag) const { return achievementsByTag[tag]; }
  const RecordList<ResourceAchievement>& GetAchievementsByEventPopupWithoutToken(std::string_view screen) const {
    return achievementsByEventPopup[StringKey::GetStringKey(screen)];
  }

 private:
  template <auto table>
  Routine LoadTable(std::string name, std::string document);
  // Into the lists by what records have in common
  void Enlist(const ResourceItem& item);
  void Enlist(const ResourceMap& map);
  void Enlist(const ResourceAchievement& achievement);
  void Enlist(const ResourceAudio& audio);
  void Enlist(const ResourceBase& record) {}  // all others have none

  // Never freed: whatever waits may hold records.
  static std::vector<const ResourceManager*>& loaded;
  static const ResourceManager* current;

  size_t documents = 0;  // what tells them from others

  ResourceTable<ResourceUnit> units;
  ResourceTable<ResourceItem> items;
  ResourceTable<ResourceMap> maps;
  ResourceTable<ResourceBuff> buffs;
  ResourceTable<ResourceSkill> skills;
  ResourceTable<ResourceAchievement> achievements;
  ResourceTable<ResourceAudio> audios;
  ResourceTable<ResourceDialog> dialogs;
  ResourceTable<ResourceTomo> tomos;

  ResourceIndex<Tag, ResourceItem> itemsByTag;
  ResourceIndex<ItemType, ResourceItem> itemsByType;
  ResourceIndex<int, ResourceItem> itemsByInventory, itemsByParent, itemsByEvent;
  ResourceIndex<std::string, ResourceItem> itemsByPopupName;
  ResourceIndex<int, ResourceMap> mainMapsByGroup, subMapsByGroup, mapsByParent, mapsByWorld;
  ResourceIndex<Tag, ResourceMap> mapsByTag;
  ResourceIndex<MapType, ResourceMap> mapsByType;
  ResourceIndex<int, ResourceAchievement> achievementsByCategory, achievementsBySeason, achievementsByEvent;
  ResourceIndex<Tag, ResourceAchievement> achievementsByTag;
  ResourceIndex<AchievementType, ResourceAchievement> achievementsByType;
  ResourceIndex<StringKey, ResourceAchievement> achievementsByEventPopup;
  std::map<std::string, const ResourceAudio*, std::less<>> audiosByName;
  int weaponLastUpgradeableGrade = 0;
};
