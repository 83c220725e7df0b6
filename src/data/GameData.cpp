/*
 * Turns one XML document into maps by key, one map for each type of value. The constructor walks
 * the elements, picks a reader by element name and lets it parse the entry into its map; a few
 * special elements are then looked up by name across the whole document. Readers throw on a value
 * that does not fit, and the fault is caught and logged around each entry, so the rest is still
 * read. Later lookups only read these maps.
 */
#include "data/GameData.h"

#include <algorithm>
#include <numeric>
#include <pugixml.hpp>
#include <stdexcept>

#include "core/Letters.h"
#include "data/Document.h"
#include "data/TableElement.h"
#include "engine/base/Log.h"

namespace {

using Entry = pugi::xml_node;

template <class T>
T ParseValue(std::string_view text) {
  T value;
  // The throw ends the whole entry: a list with one bad value is dropped, not shortened.
  if (!ReadTableText(Utility::Trim(text), value))
    throw std::runtime_error("\"" + std::string(text) + "\" does not fit");
  return value;
}

template <class T>
void Take(Entry entry, T& value) {
  value = ParseValue<T>(entry.child_value());
}
template <class T>
void Take(Entry entry, std::vector<T>& values) {
  // Both ways of writing a list may be mixed: "1,2<Int>3</Int>" gives 1, 2, 3. Spaces and line
  // breaks alone between elements are dropped by pugixml's default parsing and add no value.
  for (Entry child : entry.children()) {
    if (child.type() == pugi::node_element) {
      values.push_back(ParseValue<T>(child.child_value()));
      continue;
    }
    for (auto part : std::string_view(child.value()) | std::views::split(','))
      values.push_back(ParseValue<T>({part.begin(), part.end()}));
  }
}
void Take(Entry entry, GameData::HashSet& members) {
  // The set ignores case and emplace keeps what is there, so of "Tea" and "tea" the first one
  // stays.
  for (Entry item : entry.children("Item")) members.emplace(Utility::Trim(item.child_value()));
}
void Take(Entry entry, std::map<std::string, std::string>& texts) {
  // Here the last of several with one key counts.
  for (Entry item : entry.children("Item")) texts[item.attribute("Key").value()] = Utility::Trim(item.child_value());
}

// Reads an entry into one of the maps by key.
template <auto values>
void Add(GameData& data, Entry entry) {
  std::string key = entry.attribute("Key").value();
  // The type of the map's values chooses which Take is called.
  typename std::remove_reference_t<decltype(data.*values)>::mapped_type value{};
  Take(entry, value);
  // Stored only once it is read in full, so an entry with a fault leaves an earlier one with its
  // key in place. One that is read well replaces it. Without a key it is dropped.
  if (!key.empty()) (data.*values)[key] = std::move(value);
}

void AddGoods(GameData& data, Entry entry) {
  for (Entry screen : entry.children("UI")) {
    std::vector<int> goods;
    Take(screen, goods);
    // Each screen is stored as soon as it is read, so a fault in the third one keeps the first two
    // and loses those after it.
    data.displayGoodsByUIName[screen.attribute("Name").value()] = std::move(goods);
  }
}
void AddFormats(GameData& data, Entry entry) {
  for (Entry form : entry.children("Form")) {
    data.itemMaxCountDisplayFormat[ParseValue<int>(form.attribute("ID").value())] = form.child_value();
  }
}
void AddSprites(GameData& data, Entry entry) {
  for (Entry sprite : entry.children("Sprite"))
    data.spritesByKey[sprite.attribute("Key").value()] = sprite.child_value();
}

using Reader = void (*)(GameData& data, Entry entry);

// One with a fault is left out.
void TryRead(GameData& data, Entry entry, Reader read) {
  try {
    // An element that was not found is a null node and is skipped without a log line.
    if (entry) read(data, entry);
  } catch (const std::exception& error) {
    LogError("GameData {} {}: {}", entry.name(), entry.attribute("Key").value(), error.what());
  }
}

}  // namespace

GameData GameData::current;

Routine GameData::Load() {
  std::string document;
  co_await ReadDocument("tables/GameData.xml", &document);
  // If the document is broken the constructor throws before the assignment, and the former data
  // stays. After a successful reload, references taken from the old maps are no longer valid.
  current = GameData(document);
  LogInfo("Loaded {} data.", current.intArrays.size());
}

// Storing and finding both go by this order, so keys that differ only in case are one key.
bool GameData::IgnoresCase::operator()(std::string_view a, std::string_view b) const {
  return std::ranges::lexicographical_compare(
      a, b, [](char one, char other) { return Utility::ToLowerFast(one) < Utility::ToLowerFast(other); });
}

GameData::GameData(const std::string& document) {
  pugi::xml_document parsed;
  auto result = parsed.load_string(document.c_str());
  if (!result) throw std::runtime_error(std::string("GameData.xml is broken: ") + result.description());
  Read(parsed.document_element(), true);
  // Of these the first one counts, wherever it stands.
  auto first = [&](std::string_view name) {
    // Searches at every depth, not just below the root.
    return parsed.find_node([name](const Entry& entry) { return name == entry.name(); });
  };
  TryRead(*this, first("DisplayGoodsByUIName"), AddGoods);
  TryRead(*this, first("ItemMaxCountDisplayFormat"), AddFormats);
  TryRead(*this, first("Sprites"), AddSprites);
  // Needs a Common element somewhere as well. Without it, or when the value does not fit, the
  // default of 0.2 stays.
  if (first("Common"))
    TryRead(*this, first("AimDelayTime"), [](GameData& data, Entry entry) { Take(entry, data.aimDelayTime); });
}

void GameData::Read(const Entry& parent, bool isRoot) {
  static const std::map<std::string_view, Reader> anywhere{
      {"IntArray", Add<&GameData::intArrays>},
      {"LongArray", Add<&GameData::longArrays>},
      {"FloatArray", Add<&GameData::floatArrays>},
      {"BoolArray", Add<&GameData::boolArrays>},
      {"StringArray", Add<&GameData::stringArrays>},
      {"Dict", Add<&GameData::dicts>},
      {"Set", Add<&GameData::sets>},
  };
  // Single values count only directly below the root. Deeper down an <Int> may be one value of a
  // list, as in the goods of a screen.
  static const std::map<std::string_view, Reader> inRoot{
      {"Int", Add<&GameData::ints>},
      {"Float", Add<&GameData::floats>},
      {"Bool", Add<&GameData::bools>},
      {"String", Add<&GameData::strings>},
  };
  for (Entry entry : parent.children()) {
    Reader read = Utility::GetValueOrDefault(anywhere, entry.name());
    if (!read && isRoot) read = Utility::GetValueOrDefault(inRoot, entry.name());
    // A name without a reader is taken for a group, and its children are read in turn. Text has an
    // empty name and no children, so the walk ends there.
    read ? TryRead(*this, entry, read) : Read(entry, false);
  }
}

int GameData::SumTo(std::string_view key, int level) const {
  auto& curve = GetIntArray(key);
  // Levels count from 1. With a curve of 100, 150, 200, level 2 gives 250, while 0 and 4 both give
  // 0 rather than the nearest sum.
  if (level < 1 || level > int(curve.size())) return 0;
  // The start value 0u makes the sum unsigned, so that too large a one wraps around instead of
  // being undefined.
  return int(std::accumulate(curve.begin(), curve.begin() + level, 0u));
}

std::vector<int> GameData::GetIntSumArray(std::string_view key) const {
  std::vector<int> sums = GetIntArray(key);
  // The running sum is widened to 64 bits before the addition and clamped after it: 2000000000 and
  // 500000000 give 2147483647, not a negative number.
  std::partial_sum(sums.begin(), sums.end(), sums.begin(), [](int64_t a, int b) { return Saturate<int>(a + b); });
  return sums;
}

std::vector<int64_t> GameData::GetLongSumArray(std::string_view key) const {
  std::vector<int64_t> sums = GetLongArray(key);
  // Adding in long double gives the sum room beyond int64_t until it is clamped.
  std::partial_sum(sums.begin(), sums.end(), sums.begin(),
                   [](long double a, int64_t b) { return Saturate<int64_t>(a + b); });
  return sums;
}
