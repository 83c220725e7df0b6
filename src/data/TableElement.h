#pragma once
// How fields (see TableFields.h) take their values out of an element of a game table. Include it only where records are
// made: it costs half a second.
#include <bitset>
#include <cmath>
#include <concepts>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "core/Collections.h"
#include "core/Parse.h"
#include "core/SmartXmlNode.h"
#include "data/TableFields.h"

// Texts of values. False when a text does not fit, and then the value stays.
bool ReadTableText(std::string_view text, bool& value);  // "True", "false"
bool ReadTableText(std::string_view text, std::string& value);
bool ReadTableText(std::string_view text, Vec2& value);  // "3,4"
bool ReadTableText(std::string_view text, Vec3& value);
bool ReadTableText(std::string_view text, Color& value);     // "#RRGGBB" or "#RRGGBBAA", with or without "#"
bool ReadTableText(std::string_view text, DateTime& value);  // "2026-03-01 09:30:15", "3/1/2026 9:30 PM", "1 Mar 2026"
bool ReadTableText(std::string_view text, UnitStat& value);  // UNKNOWN for what no unit has
std::string WithoutGroups(std::string_view number);          // "1,000.5" is 1000.5
template <class T>
  requires std::integral<T> || std::floating_point<T>
bool ReadTableText(std::string_view text, T& value) {
  auto number = std::floating_point<T> && text.find(',') != text.npos ? Utility::TryParse<T>(WithoutGroups(text))
                                                                      : Utility::TryParse<T>(text);
  bool fits = number && std::isfinite(*number);
  if (fits) value = *number;
  return fits;
}
template <NamedEnum E>  // a name, whatever its case, or a number; names between commas are bits
bool ReadTableText(std::string_view text, E& value) {
  static const auto& named = *new std::unordered_map<StringKey, E>([] {
    std::unordered_map<StringKey, E> all;
    for (auto& [name, number] : TableOf(E()).All()) all.emplace(StringKey::GetStringKey(name), E(number));
    return all;
  }());
  int number;
  if (auto found = named.find(StringKey::GetStringKey(text)); found != named.end())
    value = found->second;
  else if (ReadTableText(text, number))
    value = E(number);
  else if (size_t comma = text.find(','); comma != text.npos) {
    E first, rest;
    if (!ReadTableText(Utility::Trim(text.substr(0, comma)), first)) return false;
    if (!ReadTableText(Utility::Trim(text.substr(comma + 1)), rest)) return false;
    value = E(int(first) | int(rest));
  } else {
    return false;
  }
  return true;
}
template <class T>
bool ReadTableText(std::string_view text, LazyLoad<T>& value) {
  return value.name = AssetName(text), true;
}
template <class T>
concept TableText = requires(T& value) { ReadTableText(std::string_view(), value); };

// What the content checker has collected while tables are read.
struct TableNotes {
  struct Link {
    std::string where, type, to;  // "Item 10201: levelUpItemID", "ConditionValue<ItemID>", "50615"
  };
  std::vector<Link> links;
  std::map<std::string, std::unordered_set<StringKey>> names;  // that fields have, by element: "Item/AddItem"
};
inline TableNotes* tableNotes = nullptr;

// The element from which new records take their fields while this exists.
class TableElement {
 public:
  explicit TableElement(const TXMLElement& node);
  ~TableElement() { current = outer; }
  TableElement(const TableElement&) = delete;

  static const TableElement* Current() { return current; }

  bool Has(StringKey name) const {  // an attribute or a child; rarely also without one
    if (tableNotes) NoteName(name);
    return names.test(Place(name));
  }
  const std::string* Text(StringKey name) const;  // of the attribute or the first child; null when there is none
  // For what only an element can hold: an attribute of that name is warned about.
  auto Children(StringKey name) const { return WarnOfAttribute(name), node.GetChildren(name); }
  const TXMLElement* Child(StringKey name) const;  // the first; null when there is none
  const std::string& Content() const { return isContentRead = true, node.Text(); }

  // Takes the value from what has the field's name; false when nothing has.
  template <class T>
  bool Read(const FieldName& name, T& value) const;
  template <class T>
  bool Read(const FieldName& name, std::optional<T>& value) const;
  template <class T>
  bool Read(const FieldName& name, std::unique_ptr<const T>& value) const;  // a record that may be missing
  template <class T>
  bool Read(const FieldName& name, ConditionValue<T>& value) const;

  template <class T>
  bool Parse(std::string_view field, std::string_view text, T& value) const;
  template <class T>
  void ParseItems(std::string_view field, std::string_view text, std::vector<T>& items) const;  // between commas

  // For the content checker. `type` is how the field's declaration calls it.
  template <class T>
  void Note(std::string_view field, std::string_view type, const T& value) const;
  void NoteLevels() const;  // the element is read as a ConditionValue too

  // What to do with a text that does not fit. A field is warned about and keeps its default; a list fails, and the
  // record with it. Names that only newer programs know are passed over, but for the content checker.
  void Warn(std::string_view field, std::string_view text) const;
  [[noreturn]] void Fail(std::string_view field, std::string_view text) const;

  std::string Where() const;  // "Item 10201/AddItem"

  const TXMLElement& node;

 private:
  template <class T>
  void ReadItems(const FieldName& name, std::vector<T>& items) const;
  void WarnOfAttribute(StringKey name) const;
  void NoteName(StringKey name) const;
  std::string Path() const;  // "Item/AddItem"
  void AddLink(std::string_view field, std::string_view type, std::string_view to) const;

  static inline const TableElement* current = nullptr;

  const TableElement* const outer;
  static size_t Place(StringKey name) { return std::hash<StringKey>()(name) % 512; }
  std::bitset<512> names;  // the places of all attributes and children: most fields are absent from most elements
  mutable bool isContentRead = false;
};

template <class Record>
std::unique_ptr<const Record> ParseSmart(const SmartXmlNode& element) {
  TableElement current(element);
  return std::make_unique<const Record>();
}

// --- templates

template <class T>
bool TableElement::Read(const FieldName& name, T& value) const {
  if constexpr (TableText<T>) {
    const std::string* text = Text(name.whole.one);
    return text && Parse(name.text, *text, value);
  } else if constexpr (std::constructible_from<T, const TableElement&, const FieldName&>) {
    value = T(*this, name);
  } else {
    std::vector<typename T::value_type> items;
    ReadItems(name, items);
    value = T(std::move(items));
  }
  return true;
}

template <class T>
void TableElement::ReadItems(const FieldName& name, std::vector<T>& items) const {
  if constexpr (TableText<T>) {
    for (StringKey key : {name.whole.one, name.entry.list}) {
      if (const std::string* text = Text(key)) ParseItems(name.text, *text, items);
    }
    if (!Has(name.entry.one)) return;
    ParseItems(name.text, node.GetAttributeText(name.entry.one), items);
    for (const TXMLElement& child : node.GetChildren(name.entry.one)) {
      if constexpr (!std::same_as<T, std::string>)
        ParseItems(name.text, child.Text(), items);
      else if (!child.Text().empty())
        items.push_back(child.Text());  // whole: a link may have commas of its own
    }
  } else {
    for (StringKey key : {name.entry.one, name.whole.one}) {
      if (!Has(key)) continue;
      if (const std::string* text = node.GetAttribute(key)) {  // an entry that has nothing but its content
        TXMLElement child(name.text, *text);
        TableElement item(child);
        T entry;
        item.isContentRead ? items.push_back(std::move(entry)) : Warn(name.text, *text);
      }
      for (const TXMLElement& child : node.GetChildren(key)) {
        TableElement item(child);
        items.emplace_back();
      }
    }
  }
}

template <class T>
bool TableElement::Read(const FieldName& name, std::optional<T>& value) const {
  T given{};
  bool isThere = Read(name, given);
  if (isThere) value = given;
  return isThere;
}

template <class T>
bool TableElement::Read(const FieldName& name, std::unique_ptr<const T>& value) const {
  const TXMLElement* child = Child(name.whole.one);
  if (!child) return false;
  TableElement entry(*child);
  value = std::make_unique<const T>();
  return true;
}

template <class T>
bool TableElement::Read(const FieldName& name, ConditionValue<T>& value) const {
  auto& [one, list, equation, repeat] = name.whole;
  int forms = Has(one) + Has(list) + Has(equation) + Has(repeat);
  if (forms == 0) return false;
  WarnOfAttribute(repeat);
  try {
    T otherwise = value.Empty() ? value.Get(1) : T();
    value = ConditionValue<T>(node, one, otherwise);
    return true;
  } catch (const std::exception& error) {
    Warn(name.text, error.what());
    return false;
  }
}

template <class T>
bool TableElement::Parse(std::string_view field, std::string_view text, T& value) const {
  if (ReadTableText(text, value)) return true;
  if (!text.empty() && (!NamedEnum<T> || tableNotes)) Warn(field, text);
  return false;
}

template <class T>
void TableElement::ParseItems(std::string_view field, std::string_view text, std::vector<T>& items) const {
  if (text.empty()) return;
  for (auto part : text | std::views::split(',')) {
    std::string_view one(part.begin(), part.end());
    if (ReadTableText(one, items.emplace_back())) continue;
    if (!NamedEnum<T>) Fail(field, one);
    if (tableNotes) Warn(field, one);
  }
}

template <class T>
void TableElement::Note(std::string_view field, std::string_view type, const T& value) const {
  if (!tableNotes) return;
  if constexpr (std::same_as<T, int>)
    AddLink(field, type, std::to_string(value));
  else if constexpr (std::same_as<T, std::string>)
    AddLink(field, type, value);
  else if constexpr (std::same_as<T, LazyLoad<Picture>> || std::same_as<T, LazyLoad<Node>>)
    AddLink(field, type, value.name);
  else if constexpr (std::same_as<T, ConditionValue<int>>)
    for (auto& [level, one] : value.Entries()) Note(field, type, one);
  else if constexpr (std::same_as<T, List<int>> || std::same_as<T, List<std::string>>)
    for (auto& one : value) Note(field, type, one);
}

template <class T>
T ReadField(const FieldName& name, std::string_view type, T value) {
  const TableElement* element = TableElement::Current();
  if (element && element->Read(name, value)) element->Note(name.text, type, value);
  return value;
}
template <class T>
T ReadContent(std::string_view name, std::string_view type) {
  T value{};
  const TableElement* element = TableElement::Current();
  if (!element) return value;
  if constexpr (TableText<T>) {
    element->Parse(name, element->Content(), value);
  } else {
    std::vector<typename T::value_type> items;
    element->ParseItems(name, element->Content(), items);
    value = std::move(items);
  }
  element->Note(name, type, value);
  return value;
}
template <class T>
T ReadEntry(const FieldName& name) {
  static const TXMLElement none("", "");
  const TableElement* element = TableElement::Current();
  const TXMLElement* child = element ? element->Child(name.whole.one) : nullptr;
  TableElement entry(child ? *child : none);
  return T();
}
