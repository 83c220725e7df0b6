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
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/Clock.h"
#include "core/LazyLoad.h"
#include "core/StringKey.h"
#include "core/UnitStat.h"
#include "data/List.h"
#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "prefs/ConditionValue.h"

class TableElement;

// The names that a field may have in a table. An entry of a list goes without the last letter of the field's name.
struct FieldName {
  struct Forms {
    consteval Forms(std::string_view name)
        : one(StringKey::GetStringKey(name)), list(one + "List"), equation(one + "Equation"), repeat(one + "Repeat") {}
    StringKey one, list, equation, repeat;
  };

  template <size_t N>
  consteval FieldName(const char (&name)[N]) : text(name), whole({name, N - 1}), entry({name, N - 2}) {}

  const char* text;
  Forms whole, entry;
};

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

// --- how it works: TableElement.h

template <class T>
T ReadField(const FieldName& name, std::string_view type, T value);
template <class T>
T ReadContent(std::string_view name, std::string_view type);
template <class T>
T ReadEntry(const FieldName& name);
std::string ReadLocalized(const FieldName& name, std::string otherwise);
