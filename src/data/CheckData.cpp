/*
 * Collects faults in two passes over the data. First everything is loaded while a listener turns
 * logged warnings and errors into faults and the tables note which names they know and what they
 * refer to. Once loading has ended, the noted references are looked up, the records are checked
 * for tags, icons, motions and labels, and the documents are read again as plain XML for doubled
 * ids and unknown names. The notes are what joins the passes, so they outlive the listener.
 */
#include "data/CheckData.h"

#include <fmt/format.h>

#include <algorithm>
#include <pugixml.hpp>
#include <set>

#include "core/Letters.h"
#include "core/Parse.h"
#include "data/AddStats.h"
#include "data/Document.h"
#include "data/GameData.h"
#include "data/LoadData.h"
#include "data/Localizer.h"
#include "data/MapType.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceAudio.h"
#include "data/ResourceBuff.h"
#include "data/ResourceDialog.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "data/TableElement.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"

namespace {

using Faults = std::vector<std::string>;

// The listener below captures nothing, so it finds its list here.
Faults* logged = nullptr;

// While this exists, what is logged as wrong counts as a fault, and tables tell what they refer to.
struct Listening {
  LogListener before;

  Listening(Faults* faults, TableNotes* notes) {
    // Both pointers are set before the listener is, so that its first line already has a place to
    // go.
    logged = faults;
    tableNotes = notes;
    before = SetLogListener([](LogLevel level, const std::string& line) {
      if (level != LogLevel::Info) logged->push_back(line);
    });
  }
  // Runs on the early way out after a failed load too. The notes belong to the caller and end with
  // it, so no table may go on writing to them. What `logged` points to no longer matters, as only
  // the listener taken off here reads it.
  ~Listening() {
    SetLogListener(before);
    tableNotes = nullptr;
  }
};

// --- What is referred to

bool HasSound(const std::string& name) {
  // A name is either the id of an audio record, which has the path, or the path itself. The dot at
  // the end keeps "sounds/click." from matching "sounds/click2.ogg", while any file type is
  // accepted.
  const ResourceAudio* audio = ResourceAudio::Get(name);
  std::string file = fmt::format("sounds/{}.", audio ? audio->path : name);
  return std::ranges::any_of(ListContent("sounds"), [&](const std::string& sound) { return sound.starts_with(file); });
}

bool HasScreen(const std::string& link) { return link == "HIDE" || HasTemplate(Utility::WithoutToken(link)); }

// Content without any bodies, such as a server's, may name them all the same.
bool HasLayout(const std::string& name) { return HasTemplate(name) || ListContent("units").empty(); }

template <class Record>
bool HasRecord(const std::string& id) {
  // Zero and below stand for no record and pass. The text must begin with a number, or stoi
  // throws.
  return std::stoi(id) <= 0 || Record::Get(std::stoi(id));
}

// Stricter than HasRecord: only "0" stands for no item, and a negative id is looked up like any
// other.
bool HasItem(const std::string& id) { return id == "0" || ResourceItem::Get(std::stoi(id)); }

// By the words that the types of fields have for them
constexpr struct {
  std::string_view type;
  const char* kind;
  bool (*isThere)(const std::string& name);
} links[] = {
    {"ItemID", "item", HasItem},
    {"UnitID", "unit", HasRecord<ResourceUnit>},
    {"MapID", "map", HasRecord<ResourceMap>},
    {"BuffID", "buff", HasRecord<ResourceBuff>},
    {"SkillID", "skill", HasRecord<ResourceSkill>},
    {"AchievementID", "achievement", HasRecord<ResourceAchievement>},
    {"DialogID", "dialog", HasRecord<ResourceDialog>},
    {"SpritePath", "picture", [](const std::string& name) { return HasPicture(name); }},
    {"TemplatePath", "layout", HasLayout},
    {"ScreenLink", "screen", HasScreen},
    {"SoundName", "sound", HasSound},
    {"TextKey", "text", [](const std::string& key) { return bool(Localizer::Get().TryGetString(key)); }},
};

void CheckLink(const TableNotes::Link& link, Faults& faults) {
  // An empty reference names nothing, and stoi would throw on it in the checks by id.
  if (link.to.empty()) return;
  for (auto& [type, kind, isThere] : links) {
    // The word may stand anywhere in the type, so "List<ItemID>" is checked as an item as well.
    // The loop does not stop at the first match: a type with two of the words is checked for both.
    if (link.type.find(type) != link.type.npos && !isThere(link.to))
      faults.push_back(fmt::format("{}: there is no {} {}", link.where, kind, link.to));
  }
}

void CheckTags(const auto& records, Faults& faults) {
  for (auto* record : records) {
    if (record->ContainsTag(Tag::UNKNOWN))
      faults.push_back(fmt::format("{} {} has an unknown tag", NameOf(record->resourceType), record->id));
  }
}

// Without tones an icon is white.
void CheckIcons(Faults& faults) {
  for (const ResourceItem* item : ResourceManager::Get().Items()) {
    std::string name(std::string_view(item->sprite.name));
    // Two cases count: the name itself ends with "-ink", or a picture with that ending exists
    // beside it. So "teapot" is a fault as soon as there is a "teapot-ink".
    if (name.ends_with("-ink") || HasPicture(name + "-ink"))
      faults.push_back(fmt::format("Item {}: the icon {} wants tones, as in Sprite=\"teapot:green\"", item->id, name));
  }
}

// One that no body has is not seen to attack at all.
void CheckMotions(Faults& faults) {
  // The bodies are searched as one text instead of being parsed. Both sides are lowered, so case
  // does not matter, but the name must be the first attribute and stand in double quotes to be
  // found.
  const std::string bodies = Utility::ToLowerFast(ReadContent("art/bodies.xml").value_or(""));
  if (bodies.empty()) return;  // a server's content
  for (const ResourceSkill* skill : ResourceManager::Get().Skills()) {
    // The closing quote belongs to the pattern: without it "hit" would be found in "hit2".
    std::string motion = fmt::format("<motion name=\"{}\"", Utility::ToLowerFast(skill->animation));
    if (!skill->animation.empty() && bodies.find(motion) == bodies.npos)
      faults.push_back(fmt::format("Skill {}: no body has the motion {}", skill->id, skill->animation));
  }
}

// What players read about what the tables use
void CheckLabels(Faults& faults) {
  // A set, because many items share a type or a stat: each missing text is named once, in the
  // order of the keys.
  std::set<std::string> labels;
  for (const ResourceItem* item : ResourceManager::Get().Items()) {
    labels.insert("ResourceItem_Type_" + std::string(NameOf(item->type)));
    for (const AddStats* stats : {&item->addStats, &item->equipAddStats, &item->rankAddStats}) {
      // The name of a stat is the key of its text as it is, while types get a prefix.
      for (auto& stat : stats->Stats()) labels.insert(std::string(NameOf(stat.key)));
    }
  }
  for (const ResourceMap* map : ResourceManager::Get().Maps())
    labels.insert("Map_Type_" + std::string(NameOf(map->type)));
  for (const std::string& key : labels) {
    if (!Localizer::Get().TryGetString(key)) faults.push_back("Texts: there is no " + key);
  }
}

// --- The documents themselves

// A field's own name, or that of a text with a language behind it
bool IsKnown(std::string_view name, const std::unordered_set<StringKey>& fields) {
  // "Name_Korean" is cut at its last underscore to "Name", whose localized key is then looked up.
  // In a name without an underscore rfind gives npos and substr leaves it whole, so a plain "Name"
  // passes for such a field too.
  const auto key = StringKey::GetStringKey(name),
             withoutLanguage = StringKey::GetStringKey(name.substr(0, name.rfind('_')));
  return fields.contains(key) || fields.contains(withoutLanguage.GetLocalizedStringKey());
}

// `outer` is the row that it stands in: "Item 10201/"
void CheckNames(const pugi::xml_node& element, const std::string& path, const std::string& outer,
                const TableNotes& notes, Faults& faults) {
  // The path has element names only, as in "Item/Cost", so all rows share one set of known names.
  // The ids go into `where` instead, as in "Item 10201/Cost", to lead a reader to the row.
  auto known = notes.names.find(path);
  if (known == notes.names.end()) return;  // a plain value
  const std::string id = element.attribute("ID").value();
  const std::string where = outer + element.name() + (id.empty() ? "" : " ") + id;
  auto check = [&](const std::string& name) {
    if (!IsKnown(name, known->second)) faults.push_back(fmt::format("{}: no field is called {}", where, name));
  };
  for (auto& attribute : element.attributes()) check(attribute.name());
  for (auto& child : element.children()) {
    // Text between tags is a child as well in pugixml, but has no name to check.
    if (child.type() != pugi::node_element) continue;
    check(child.name());
    CheckNames(child, path + "/" + child.name(), where + "/", notes, faults);
  }
}

void CheckDocument(const std::string& name, const std::string& text, const TableNotes& notes, Faults& faults) {
  pugi::xml_document document;
  document.load_string(text.c_str());
  std::set<std::string> ids;
  for (auto& record : document.document_element().children()) {
    std::string id = record.attribute("ID").value();
    // The ids are compared within one document, so a unit and an item may share one. Records
    // without an id are passed over, and an id that stands three times gives two lines.
    if (!id.empty() && !ids.insert(id).second) faults.push_back(fmt::format("{}: {} is there twice", name, id));
    CheckNames(record, record.name(), "", notes, faults);
  }
}

}  // namespace

// Adds to what the list already has. The list must live until the routine has ended, as it is
// written to after each wait.
Routine CheckData(std::vector<std::string>* faults) {
  TableNotes notes;
  {
    Listening listening(faults, &notes);
    try {
      co_await LoadData();
    } catch (const std::exception& error) {
      // Goes no further, since with tables half loaded the checks below would call records missing
      // that were merely not read.
      faults->push_back(error.what());
      co_return;
    }
  }
  // References wait until everything is loaded, because a record may refer to one that is read
  // after it. What the checks log from here on is no fault of its own.
  for (auto& link : notes.links) CheckLink(link, *faults);
  auto& tables = ResourceManager::Get();
  CheckTags(tables.Units(), *faults);
  CheckTags(tables.Items(), *faults);
  CheckTags(tables.Maps(), *faults);
  CheckTags(tables.Buffs(), *faults);
  CheckTags(tables.Skills(), *faults);
  CheckTags(tables.Achievements(), *faults);
  CheckIcons(*faults);
  CheckMotions(*faults);
  CheckLabels(*faults);
  for (auto& [screen, items] : GameData::Get().displayGoodsByUIName) {
    // GameData reads its document without table fields, so this link is put together by hand to
    // pass through the same check.
    for (int id : items) CheckLink({"GameData: DisplayGoodsByUIName " + screen, "ItemID", std::to_string(id)}, *faults);
  }
  // Doubled ids and misspelt names are looked for in the text as written, not in the loaded
  // records.
  for (std::string name : {"Units", "Items", "Maps", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos"}) {
    std::string text;
    co_await ReadDocument("tables/" + name + ".xml", &text);
    CheckDocument(name, text, notes, *faults);
  }
}
