/*
 * Reads the scene actions and clan counters of a map entry while its record is made, and later
 * answers how the map relates to others. Those answers come from the tables that
 * ResourceManager::Get() has in place at the time of the call, so a record kept from an earlier
 * load can be given maps of a newer one.
 */
#include "data/ResourceMap.h"

#include "core/Localization.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/TableElement.h"

template <class Details>
std::unique_ptr<const Details> MapScene::Action::ReadFor(ActionType owner) const {
  return type == owner ? std::make_unique<const Details>() : nullptr;
}

std::vector<MapScene::Action> MapScene::ReadActions() {
  std::vector<Action> actions;
  const TableElement* element = TableElement::Current();
  if (!element) return actions;
  for (auto& [name, type] : TableOf(ActionType()).All()) element->Has(StringKey::GetStringKey(name));
  for (const TXMLElement& child : element->node.GetChildren()) {
    const ActionType type = Utility::ParseEnum(child.Name(), ActionType(-1));
    // Children that name no action type are skipped.
    if (type == ActionType(-1)) continue;
    // Has to come before the action is made, which reads from the current element.
    TableElement entry(child);
    actions.emplace_back(type);
  }
  return actions;
}

ResourceMap::Clanvar::Clanvar() {
  auto numbers = ReadContent<List<int>>("clientClanvar", "int");
  // Checked before the indexing below: "12,3" gives key 12 and value 3, while "12" alone throws.
  if (numbers.size() != 2) throw std::runtime_error("ClientClanvar needs a key and a value");
  key = numbers[0];
  value = numbers[1];
}

ResourceMap::ResourceMap() : ResourceBase(ResourceType::MAP) {}

bool ResourceMap::IsHuntable() const { return type == Type::DUNGEON || type == Type::REALM; }

std::string ResourceMap::GetName(int id) {
  if (id < 0) return L("RandomMap");
  const ResourceMap* map = Get(id);
  return map ? map->name : "id=" + std::to_string(id);
}

std::string ResourceMap::GetName() const {
  bool isPart = ContainsTag(Tag::REALM) && !ContainsTag(Tag::MAIN);
  return isPart ? GetMainMap().name + " " + name : name;
}

const std::vector<const ResourceMap*>& ResourceMap::GetRelativeMaps() const {
  auto& tables = ResourceManager::Get();
  return ContainsTag(Tag::REALM) ? tables.GetMapsByTag(Tag::REALM) : tables.GetMapsByWorld(world);
}

const ResourceMap* ResourceMap::GetLobbyMap() const {
  for (const ResourceMap* lobby : ResourceManager::Get().GetMapsByType(Type::LOBBY)) {
    // Realm maps share a lobby whatever their world; others need one with their own world number.
    if (ContainsTag(Tag::REALM) ? lobby->ContainsTag(Tag::REALM) : lobby->world == world) return lobby;
  }
  return nullptr;
}

const ResourceMap& ResourceMap::GetMainMap() const {
  auto& mains = ResourceManager::Get().GetMapsByGroup(true, group);
  // A main map answers with itself, even when its group lists another first.
  return ContainsTag(Tag::MAIN) || mains.empty() ? *this : *mains[0];
}
