/*
 * Loads the game tables into a fresh manager and answers lookups by ID, name, type, tag and other
 * keys. Load reads all documents, works out a number for them, and either takes up an earlier
 * manager with that number or fills the new one table by table. LoadTable makes the records, adds
 * them to their list and hands them to Enlist, whose overloads fill the indexes that later lookups
 * use. The new manager becomes `current` only after its last table.
 */
#include "data/ResourceManager.h"

#include <fmt/format.h>

#include "core/Config.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "core/Letters.h"
#include "core/Parse.h"
#include "core/TimeRecordScope.h"
#include "data/Document.h"
#include "data/FrameSlice.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceAudio.h"
#include "data/ResourceBuff.h"
#include "data/ResourceDialog.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceTomo.h"
#include "data/ResourceUnit.h"
#include "data/TableElement.h"
#include "data/XmlRecords.h"
#include "engine/files/Threads.h"

// "Popup_Shop" of "Popup_Shop:3"
static std::string ScreenOf(std::string_view link) { return std::string(Utility::WithoutToken(link)); }

// Null, and a line in the log, when there is a fault in it.
template <class Record>
static std::unique_ptr<const Record> TryMakeRecord(const std::string& table, const pugi::xml_node& element) {
  // Faults are caught for one element at a time, so a bad record, such as one whose ID is no
  // number, costs only itself and the rest of the table still loads.
  try {
    return ParseSmart<Record>(SmartXmlNode(element));
  } catch (const std::exception& error) {
    LogError("{} {} is left out: {}", table, element.attribute("ID").value(), error.what());
    return nullptr;
  }
}

// The vector is allocated and not destroyed at exit, so the managers in it and their records can
// still be used by other statics that are torn down then.
std::vector<const ResourceManager*>& ResourceManager::loaded = *new std::vector<const ResourceManager*>;
// An empty manager comes first, so `current` is not null before the first load. This line must
// stay below `loaded`, as statics of one file are set up in the order in which they stand.
const ResourceManager* ResourceManager::current = loaded.emplace_back(new ResourceManager);

ResourceManager::ResourceManager() = default;
ResourceManager::~ResourceManager() = default;

Routine ResourceManager::Load(std::function<void(float)> progress) {
  static constexpr struct {
    const char* name;
    Routine (ResourceManager::*load)(std::string name, std::string document);
  } tables[] = {{"Units", &ResourceManager::LoadTable<&ResourceManager::units>},
                {"Items", &ResourceManager::LoadTable<&ResourceManager::items>},
                {"Maps", &ResourceManager::LoadTable<&ResourceManager::maps>},
                {"Buffs", &ResourceManager::LoadTable<&ResourceManager::buffs>},
                {"Skills", &ResourceManager::LoadTable<&ResourceManager::skills>},
                {"Achievements", &ResourceManager::LoadTable<&ResourceManager::achievements>},
                {"Audios", &ResourceManager::LoadTable<&ResourceManager::audios>},
                {"Dialogs", &ResourceManager::LoadTable<&ResourceManager::dialogs>},
                {"Tomos", &ResourceManager::LoadTable<&ResourceManager::tomos>}};
  Core::TimeRecordScope time("Text Data Load");
  if (progress) progress(0);
  // Shared with the background job, which keeps the texts alive even if this routine ends before
  // it. The vector has its full size from the start because ReadDocument gets pointers to its
  // elements, and growing would move them.
  auto documents = std::make_shared<std::vector<std::string>>(std::size(tables));
  for (size_t i = 0; i < std::size(tables); i++)
    co_await ReadDocument(fmt::format("tables/{}.xml", tables[i].name), &(*documents)[i]);
  // What tells them from others: that takes milliseconds, too.
  auto sum = InBackground([documents, sum = std::hash<std::string>()(GetLanguage())]() mutable {
    bool isForDevelopers = false;
    for (const std::string& document : *documents) {
      // Multiplying first makes the order of the tables count. The sum starts from the language's
      // hash, so the same documents in another language count as another set.
      sum = sum * 31 + std::hash<std::string>()(document);
      // A coarse search through the whole text: "DEV" inside another word is found, too. That
      // merely gives debug mode a number of its own without need.
      isForDevelopers |= document.find("DEV") != std::string::npos;
    }
    return std::pair(sum, isForDevelopers);
  });
  co_await Until{[sum] { return sum->has_value(); }};
  auto loading = std::make_unique<ResourceManager>();
  // LoadTable leaves out DEV records outside debug mode, so the same documents can yield two
  // different sets. Adding 1 keeps them apart: a sum of 500 stays 500 normally and becomes 501 in
  // debug mode. Documents without "DEV" share one number in both modes.
  loading->documents = (*sum)->first + ((*sum)->second && Utility::IsDebugMode());
  // While tableNotes is set, no earlier manager is looked for and the tables are parsed anew.
  auto known = tableNotes ? loaded.end() : std::ranges::find(loaded, loading->documents, &ResourceManager::documents);
  const ResourceManager* same = known == loaded.end() ? nullptr : *known;
  for (size_t i = 0; i < std::size(tables); i++) {
    // The background job is over by now, so the texts can be moved out instead of copied. One
    // table is finished before the next begins.
    if (!same) co_await (loading.get()->*tables[i].load)(tables[i].name, std::move((*documents)[i]));
    // Also reported when an earlier manager is reused, so progress still ends at 1. With nine
    // tables the first step gives 1/9, about 0.11.
    if (progress) progress(float(i + 1) / std::size(tables));
  }
  if (!same) loaded.push_back(same = loading.release());
  // Switched last: other code runs during the waits above and must not meet half-filled tables
  // through `current`.
  current = same;
}

// The member pointer settles everything else: its list gives the record type, and that type picks
// the overload of Enlist.
template <auto table>
Routine ResourceManager::LoadTable(std::string name, std::string document) {
  using Record = std::remove_reference_t<decltype(this->*table)>::Type;
  Core::TimeRecordScope time("Load" + name);
  XmlRecords elements(std::move(document), name);
  while (pugi::xml_node element = elements.Next()) {
    auto record = TryMakeRecord<Record>(name, element);
    if (record && !record->IsInvalidDebugResource()) {
      // Taken before the move, which leaves `record` null; the object itself stays where it is.
      const Record& added = *record;
      (this->*table).Add(std::move(record));
      Enlist(added);
    }
    // A large table is spread over several frames. The pause comes only after a record is both in
    // its list and enlisted, and elements that were left out count towards the time as well.
    if (FrameSlice::IsOver()) co_await Frames{1};
  }
  LogInfo("Loaded {} {}.", (this->*table).All().size(), Utility::ToLowerFast(name));
}

void ResourceManager::Enlist(const ResourceItem& item) {
  for (Tag tag : item.tags) itemsByTag.Add(tag, item);
  itemsByType.Add(item.type, item);
  // Parent and event are entered only above 0, so items without them are in neither index.
  if (item.parentID > 0) itemsByParent.Add(item.parentID, item);
  if (item.ContainsTag(Tag::INVENTORY_ITEM)) itemsByInventory.Add(item.inventoryIndex, item);
  // Only the ROOT screen counts, without its argument: an item with "Popup_Shop:3" is found under
  // "Popup_Shop".
  if (!item.PopupName().empty()) itemsByPopupName.Add(ScreenOf(item.PopupName()), item);
  if (item.eventID > 0) itemsByEvent.Add(item.eventID, item);
  if (item.type == ResourceItem::Type::WEAPON && item.upgradable && item.visible) {
    // Ends as the highest grade among visible, upgradable weapons: grades 3, 5 and 4 give 5.
    // IsWeaponUpgradable relies on it, so it is meaningful only once the items are loaded.
    weaponLastUpgradeableGrade = std::max(weaponLastUpgradeableGrade, item.grade);
  }
}

void ResourceManager::Enlist(const ResourceMap& map) {
  (map.ContainsTag(Tag::MAIN) ? mainMapsByGroup : subMapsByGroup).Add(map.group, map);
  mapsByType.Add(map.type, map);
  if (map.parentMapID > 0) mapsByParent.Add(map.parentMapID, map);
  // A map of world 0 is left out here if it has the REALM tag. One with world 3 is entered twice,
  // under 3 and, by the next line, under worldMapsIndex with those of all other worlds above 0.
  if (map.world != 0 || !map.ContainsTag(Tag::REALM)) mapsByWorld.Add(map.world, map);
  if (map.world > 0) mapsByWorld.Add(worldMapsIndex, map);
  for (Tag tag : map.tags) mapsByTag.Add(tag, map);
}

void ResourceManager::Enlist(const ResourceAchievement& achievement) {
  achievementsByCategory.Add(achievement.category, achievement);
  // Season and event are entered even when they are 0, unlike an item's event, so achievements
  // without them can be looked up under 0.
  achievementsBySeason.Add(achievement.seasonID, achievement);
  achievementsByEvent.Add(achievement.eventID, achievement);
  achievementsByType.Add(achievement.type, achievement);
  for (Tag tag : achievement.tags) achievementsByTag.Add(tag, achievement);
  if (!achievement.eventPopup.empty())
    achievementsByEventPopup.Add(StringKey::GetStringKey(ScreenOf(achievement.eventPopup)), achievement);
}

// Of several records with one name, the last one enlisted is found.
void ResourceManager::Enlist(const ResourceAudio& audio) { audiosByName[audio.name] = &audio; }

bool ResourceManager::IsWeaponUpgradable(const ResourceItem& item) const {
  // Looks at the grade alone, not at the item's own type or `upgradable`: if the highest grade is
  // 5, an item of grade 5 passes and one of grade 6 does not.
  return item.grade <= weaponLastUpgradeableGrade;
}

const ResourceTomo* ResourceManager::GetTomoByType(ResourceTomo::Type type) const {
  // Searches from the end, so of several records with this type the last in the list wins.
  auto found = std::ranges::find(tomos.All() | std::views::reverse, type, &ResourceTomo::type);
  return found == tomos.All().rend() ? nullptr : *found;
}

const ResourceAudio* ResourceManager::GetAudioByName(std::string_view name) const {
  auto found = audiosByName.find(name);
  return found == audiosByName.end() ? nullptr : found->second;
}

// The skills of those items that act on the pet.
static std::vector<const ResourceSkill*> SkillsForPet(const RecordList<ResourceItem>& items, int petDataID) {
  std::vector<const ResourceSkill*> skills;
  for (const ResourceItem* item : items) {
    bool fits = false;
    // Levels count from 1. One matching level is enough, and the item's skill is added once
    // however many levels match.
    for (int level = 1; level <= item->targetItemID.Count(); level++)
      fits |= item->targetItemID.Get(level) == petDataID;
    if (fits) skills.push_back(ResourceSkill::Get(item->defaultSkillID));
  }
  return skills;
}

// The one with the lowest id that is shown and `fits`; null for none.
template <class Condition>
static const ResourceItem* FirstOf(const RecordList<ResourceItem>& items, Condition fits) {
  const ResourceItem* first = nullptr;
  for (const ResourceItem* item : items) {
    // Comparing IDs makes the result independent of the list's order: of 30, 10 and 20, with 10
    // hidden, it is 20.
    if (item->visible && fits(*item) && (!first || item->id < first->id)) first = item;
  }
  return first;
}

std::vector<const ResourceSkill*> ResourceManager::GetCreatableSkillsForPet(int petDataID) const {
  return SkillsForPet(GetItemsByTag(Tag::ADD_PET_SKILL), petDataID);
}
std::vector<const ResourceSkill*> ResourceManager::GetBuyableSkillsForPet(int petDataID) const {
  return SkillsForPet(GetItemsByTag(Tag::UTILITY_ADD_PET_SKILL), petDataID);
}

const ResourceItem* ResourceManager::ResDailySeasonPass() const {
  // The daily passes are fixed records found by ID, whereas the monthly and event passes below are
  // chosen by date.
  return GetItemByID(ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS);
}
const ResourceItem* ResourceManager::ResBuyableDailySeasonPass() const {
  return GetItemByID(ItemIDs::UTILITY_DAILY_RAROREV_PASS_BONUS_BUYABLE);
}
const ResourceItem* ResourceManager::ResMonthlySeasonPass(DateTime now) const {
  return FirstOf(GetItemsByType(ResourceItem::Type::SEASON_PASS),
                 [&](const ResourceItem& pass) { return Utility::IsWithinDates(pass, now); });
}
const ResourceItem* ResourceManager::ResEventPass(DateTime now) const {
  return FirstOf(GetItemsByType(ResourceItem::Type::EVENT_PASS),
                 [&](const ResourceItem& pass) { return Utility::IsWithinDates(pass, now); });
}
const ResourceItem* ResourceManager::ResLastSeason(DateTime sceneStart) const {
  // Only the end is compared, so a season yet to begin fits as well. One that ends exactly at
  // sceneStart is over, and one without an end is passed over.
  return FirstOf(GetItemsByType(ResourceItem::Type::RANK_SEASON),
                 [&](const ResourceItem& season) { return season.untilAt && *season.untilAt > sceneStart; });
}

std::set<int> ResourceManager::MapWorldIndexSet() const {
  std::set<int> worlds;
  for (int world : mapsByWorld.Keys()) {
    // Keys below 0 are no worlds to choose from. 0 is included only if some map of world 0 lacks
    // the REALM tag.
    if (world >= 0) worlds.insert(world);
  }
  return worlds;
}

// --- what the records themselves offer

const ResourceUnit* ResourceUnit::Get(int id) { return ResourceManager::Get().GetUnitByID(id); }
// The manager is asked at each call, so after a load the same ID may give another object than
// before.
const ResourceItem* ResourceItem::Get(int id) { return ResourceManager::Get().GetItemByID(id); }
const ResourceMap* ResourceMap::Get(int id) { return ResourceManager::Get().GetMapByID(id); }
const ResourceBuff* ResourceBuff::Get(int id) { return ResourceManager::Get().GetBuffByID(id); }
const ResourceSkill* ResourceSkill::Get(int id) { return ResourceManager::Get().GetSkillByID(id); }
const ResourceAchievement* ResourceAchievement::Get(int id) { return ResourceManager::Get().GetAchievementByID(id); }
const ResourceDialog* ResourceDialog::Get(int id) { return ResourceManager::Get().GetDialogByID(id); }
const ResourceAudio* ResourceAudio::Get(std::string_view name) { return ResourceManager::Get().GetAudioByName(name); }
const ResourceTomo* ResourceTomo::Get(Type type) { return ResourceManager::Get().GetTomoByType(type); }

const ResourceBase* ResourceExtensions::Get(ResourceType type, int id) {
  switch (type) {
    case ResourceType::ACHIEVEMENT:
      return ResourceAchievement::Get(id);
    case ResourceType::BUFF:
      return ResourceBuff::Get(id);
    case ResourceType::DIALOG:
      return ResourceDialog::Get(id);
    case ResourceType::ITEM:
      return ResourceItem::Get(id);
    case ResourceType::MAP:
      return ResourceMap::Get(id);
    case ResourceType::SKILL:
      return ResourceSkill::Get(id);
    case ResourceType::UNIT:
      return ResourceUnit::Get(id);
    // Sounds go by name and ResourceTomo by type, so an ID cannot find them.
    default:
      return nullptr;
  }
}
