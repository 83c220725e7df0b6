#pragma once
// A record of a game table lists its fields, one a line, each with its default:
//
//   struct Wave {
//     FIELD(float, duration, 60);           // Duration="30" or <Duration>30</Duration>; 60 without one
//     FIELD(int, cost, 1);
//     FIELD(int, boxCost, cost);            // what stands above is known already
//     FIELD(List<ItemID>, itemIDs);  // each <ItemID>, <ItemIDList>5,6</ItemIDList> or ItemIDs="5,6"
//     FIELD(ConditionValue<int>, price);    // <Price Level="2">, <PriceList>, <PriceEquation> or Price="10,20,30"
//     LOCALIZED(title);                     // <Title_Korean>, else <Title>
//   };
//
// ParseSmart<Wave>(element) takes them from an element, whatever the case of A-Z in its names; Wave() has the defaults.
// What a child element says with its text alone, an attribute of the same name can say.
// A value that cannot be read is logged and gives the default. A broken entry of a list throws: whoever reads the table
// leaves that record out. All this belongs to the main thread.
#include "data/TableElement.h"

#define FIELD(Type, name, ...) FIELD_FROM(#name, Type, name, __VA_ARGS__)
#define FIELD_FROM(element, Type, name, ...) Type name = ReadField<Type>(element, #Type, Type{__VA_ARGS__})
#define LOCALIZED(name, ...) std::string name = ReadLocalized(#name, std::string{__VA_ARGS__})
// The text of the element itself: 2003 in <UseSkill Condition="HIT">2003</UseSkill>
#define CONTENT(Type, name) Type name = ReadContent<Type>(#name, #Type)
// A record in a child element, with its defaults when there is none.
#define ENTRY(Type, name) Type name = ReadEntry<Type>(#name)

// What a field names stands in its type. The content checker goes by these words.
using ItemID = int;
using UnitID = int;
using MapID = int;
using BuffID = int;
using SkillID = int;
using AchievementID = int;
using DialogID = int;
using SoundName = std::string;
using TextKey = std::string;
using ScreenLink = std::string;  // a screen's name and, behind colons, what it is told: "Popup_Shop:3"
using SpritePath = LazyLoad<Picture>;
using TemplatePath = LazyLoad<Node>;

// Records in the order of the table, to be found by one of their fields: Entries<&Wave::floor>
// A record may say `static constexpr bool isUnique = true;` when two with the same key are a fault, and `hasExactKey`
// when the case of letters counts.
template <auto key>
class Entries;
template <class T, class Key, Key T::* key>
class Entries<key> : public List<T> {
 public:
  Entries() = default;
  Entries(std::vector<T> entries) : List<T>(std::move(entries)) {
    if constexpr (requires { T::isUnique; }) {
      for (const T& entry : *this) {
        if (Find(entry.*key) != &entry) throw std::runtime_error("two entries have the same key");
      }
    }
  }

  const T* Find(const Key& wanted) const {  // the last one; null when there is none
    for (const T& entry : *this | std::views::reverse) {
      if (IsSame(entry.*key, wanted)) return &entry;
    }
    return nullptr;
  }

 private:
  static bool IsSame(const std::string& a, const std::string& b) {
    if constexpr (requires { T::hasExactKey; }) return a == b;
    return StringKey::GetStringKey(a) == StringKey::GetStringKey(b);
  }
  static bool IsSame(const auto& a, const auto& b) { return a == b; }
};

template <class Record>
std::unique_ptr<const Record> ParseSmart(const SmartXmlNode& element) {
  TableElement current(element);
  return std::make_unique<const Record>();
}

// --- how it works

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
std::string ReadLocalized(const FieldName& name, std::string otherwise);
