#pragma once
#include "data/TableFields.h"
#include "data/Tag.h"

ENUM(ResourceType, ACHIEVEMENT, AUDIO, BUFF, DIALOG, ITEM, MAP, MAP_OBJECT, SKILL, TOMO, UNIT)

// What the records of all game tables have. They are made while the tables load and never change.
struct ResourceBase {
  const ResourceType resourceType;
  FIELD(int, id);
  LOCALIZED(name);
  LOCALIZED(desc);
  FIELD(int, minClientVersion);
  FIELD(std::vector<Tag>, tags);

  bool ContainsTag(Tag tag) const { return std::ranges::find(tags, tag) != tags.end(); }
  bool IsInvalidDebugResource() const;  // made for debug mode, and this is not

  ResourceBase(const ResourceBase&) = delete;

 protected:
  explicit ResourceBase(ResourceType type);
  ~ResourceBase() = default;

  // What its pictures and templates are called when the table names none: "unit_12_ui"
  std::string WithID(const char* before, const char* after = "") const { return before + std::to_string(id) + after; }
};
bool ReadTableText(std::string_view text, Tag& value);  // UNKNOWN for what no tag is called

// A record of any kind, null for an unknown id. Sounds, map objects and companions are not found this way.
namespace ResourceExtensions {
const ResourceBase* Get(ResourceType type, int id);
template <class Record>
const Record* Get(int id) {
  if constexpr (requires { Record::Get(id); }) return Record::Get(id);
  return nullptr;
}
}  // namespace ResourceExtensions

// For maps with records as keys: once the tables were loaded again, the same record is another object.
struct ResourceIDComparer {
  size_t operator()(const ResourceBase* record) const { return record ? size_t(record->id) : 0; }
  bool operator()(const ResourceBase* a, const ResourceBase* b) const { return a && b ? a->id == b->id : a == b; }
};
