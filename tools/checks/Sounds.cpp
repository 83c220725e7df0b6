/*
 * Gathers the names of the sounds that code, tables and layouts play, then holds them against the
 * recipes and the Audio rows, in both directions. What has a recipe or row but is played by nobody
 * is a fault, and so is a played name without a recipe. CheckSounds fixes the order: the played
 * names are collected first, the rows add to them, the recipes are judged by them, and the calls
 * in code come last, since they need both the rows and the known recipes.
 */
#include "checks/Checks.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <regex>
#include <set>

#include "pack/Pack.h"

namespace {

using Names = std::set<std::string>;

// HitSound, Bgm, AnimatedButton.clickSound, soundName
bool TakesSound(std::string_view attribute) {
  // Only the end of the name counts, and its case: "HitSound" ends with "Sound", while "soundName"
  // does not and so needs an entry of its own.
  return std::ranges::any_of(std::initializer_list<std::string_view>{"Sound", "soundName", "Bgm", "BGM"},
                             [&](std::string_view end) { return attribute.ends_with(end); });
}

// "explosion,temple_bell" are two
void AddPlayed(const Source& file, Names& played) {
  for (auto& found : file.Root().select_nodes("descendant-or-self::*/@*")) {
    if (!TakesSound(found.attribute().name())) continue;
    for (auto name : std::views::split(std::string_view(found.attribute().value()), ','))
      played.emplace(name.begin(), name.end());
  }
}

// Keeps the first group of each match, so a pattern passed here needs one.
Names Found(const std::string& text, const std::regex& pattern) {
  Names names;
  for (std::sregex_iterator one(text.begin(), text.end(), pattern), end; one != end; ++one) names.insert((*one)[1]);
  return names;
}

struct Played {
  Names byName;  // may hold other words of a file that plays sounds
  Names byID;    // of a row
};

// Errs on the generous side: each literal of a file that plays anything counts as played, because
// a name may reach the call through a variable. A word too many can only hide an unplayed sound,
// not report a played one.
Played PlayedBy(const Code& code) {
  static const std::regex literal(R"re("([\w/ .]+)")re"), number(R"(\b(\d+)\b)"), plays("PlayFX|PlayMusic|Sound");
  Played played;
  for (auto& [file, text] : code) {
    if (!std::regex_search(text, plays)) continue;
    played.byName.merge(Found(text, literal));
    if (text.find("GetAudioByID") != text.npos) played.byID.merge(Found(text, number));
  }
  return played;
}

// In PlayFX("a") and PlayMusic(isLate ? "a" : "b")
void CheckCalls(const std::string& file, const std::string& text, const Names& known, const Names& rows,
                Faults& faults) {
  // The first group runs up to the semicolon, so both names of a ?: are checked. A literal with a
  // slash, a space or a dot is no `\w+` and is passed over.
  static const std::regex call(R"((\bPlay(FX|Music|PopupMusic)\([^;]*);)"), literal(R"re("(\w+)")re");
  for (std::sregex_iterator one(text.begin(), text.end(), call), end; one != end; ++one) {
    const std::string where = fmt::format("{}:{}", file, LineAt(text, size_t(one->position())));
    // Only music needs a row here, and only in a file that registers a popup.
    const bool isOfScreen = (*one)[2] != "FX" && text.find("REGISTER(Popup_") != text.npos;
    for (const std::string& name : Found((*one)[1], literal)) {
      if (!known.contains(name))
        faults.push_back(fmt::format("{}: there is no sound {}", where, name));
      else if (isOfScreen && !rows.contains(name))
        faults.push_back(fmt::format("{}: {} has no row in Audios, so a screen does not play it", where, name));
    }
  }
}

}  // namespace

void CheckSounds(const std::vector<Source>& recipes, const std::vector<Source>& tables,
                 const std::vector<Source>& layouts, const Code& code, Faults& faults) {
  auto [played, playedRows] = PlayedBy(code);
  for (const Source& table : tables) AddPlayed(table, played);
  Names inLayouts, rows, known;
  for (const Source& layout : layouts) AddPlayed(layout, inLayouts);
  // The names of the layouts also stay apart, because they are checked against the recipes further
  // down.
  played.insert(inLayouts.begin(), inLayouts.end());

  for (const Source& table : tables) {
    for (pugi::xml_node row : table.Root().children("Audio")) {
      const std::string name = row.attribute("Name").value();
      rows.insert(name);
      if (playedRows.contains(row.attribute("ID").value())) played.insert(name);
      // A played row plays its Path too. This has to happen before the recipes are judged, or the
      // recipe behind the row would be reported as unplayed.
      if (played.contains(name)) played.insert(row.attribute("Path").value());
      if (!played.contains(name)) faults.push_back(fmt::format("{}: nobody plays {}", table.At(row), name));
    }
  }
  for (const Source& file : recipes) {
    for (auto& found : file.Root().select_nodes("*[self::Sound or self::Music]/@name")) {
      // One recipe may serve several names, separated by spaces; each must be played.
      for (auto word : std::views::split(std::string_view(found.attribute().value()), ' ')) {
        const std::string name(word.begin(), word.end());
        known.insert(name);
        if (!played.contains(name)) faults.push_back(fmt::format("{}: nobody plays {}", file.At(found.parent()), name));
      }
    }
  }
  // `known` is complete only now. Empty names come from a comma at the end of a list.
  for (const std::string& name : inLayouts)
    if (!name.empty() && !known.contains(name))
      faults.push_back(fmt::format("a layout plays {}, which is no sound", name));
  for (auto& [file, text] : code) CheckCalls(file, text, known, rows, faults);
}
