#pragma once
// All texts that players read, by key. Screens get them through L(key, arguments...) of core/Localization.h.
//
//   <String Key="DaysLeft_F" Korean="{0}일 남음">{0} days left</String>
//   <String Key="ATTACK" Also="UnitStat_10">Attack</String>     one text for two keys
//
// The text for a language may also stand under a key of its own, DaysLeft_F_Korean. A list of texts has keys that end
// in _1, _2 and so on without a gap.
#include <climits>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/Localization.h"
#include "core/UnitStat.h"
#include "engine/base/Color.h"
#include "engine/frame/Routine.h"

namespace pugi {
class xml_node;
}

class Localizer {
 public:
  static Localizer& Get();

  // Reads the texts anew. When their document is missing or broken, that is logged and the game goes on with those that
  // there are.
  static Routine Initialize();

  Localizer() = default;
  // Texts for other languages are left out.
  Localizer(std::string document, const std::string& language);

  // For the player's language, else for all; null when there is none.
  const std::string* TryGetString(std::string_view key) const;
  const std::string* TryGetPlain(std::string_view key) const;  // only the one for all languages
  bool ContainsString(std::string_view key) const { return TryGetPlain(key); }
  // Without formatting; `isEnglish` passes over the player's language.
  std::string GetRaw(std::string_view key, std::string_view otherwise, bool isEnglish = false) const;

  // In the place of the one for all languages; "" removes it.
  void AddString(const std::string& key, const std::string& text);

  std::vector<std::string> GetList(std::string_view key, int first = 1, int last = INT_MAX) const;
  std::vector<std::string> GetRawList(std::string_view key) const;  // the texts for all languages
  std::vector<Color> GetColorList(std::string_view key) const;

 private:
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  void Read(const pugi::xml_node& node, const std::string& language);
  void Add(const std::string& key, std::string_view text);

  std::unordered_map<std::string, std::string, Hash, std::equal_to<>> texts;
};

// Without formatting; `otherwise` when there is no such text.
std::string LRaw(std::string_view key, std::string_view otherwise);
// The same, formatted when there are arguments.
std::string LOr(std::string_view key, std::string_view otherwise, const auto&... arguments) {
  return sizeof...(arguments) == 0 ? LRaw(key, otherwise) : Utility::SFormat(LRaw(key, otherwise), arguments...);
}
// The label of a stat
std::string L(UnitStat stat, const auto&... arguments) { return L(NameOf(stat), arguments...); }
std::string LOrdinal(int number);  // "1st", "22nd"
