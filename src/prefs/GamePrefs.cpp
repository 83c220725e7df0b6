/*
 * Moves values between the preference store and the objects that hold them in memory. The first
 * use of an object reads its key and enters the object in `loaded`; ClearAll empties that list
 * again, so that the next use reads anew, under the key that then applies. Both kinds of Save load
 * first, so that a value not yet read is not overwritten by a default or an empty list.
 */
#include "prefs/GamePrefs.h"

#include <ranges>

#include "core/Format.h"
#include "core/Parse.h"
#include "engine/base/Log.h"
#include "engine/storage/PreferenceStore.h"
#include "prefs/ChainOwner.h"

namespace {

// How the store holds each type.
void Store(const std::string& key, int value) { Preferences().SetInt(key, value); }
void Store(const std::string& key, bool value) { Preferences().SetInt(key, value); }
void Store(const std::string& key, float value) { Preferences().SetFloat(key, value); }
void Store(const std::string& key, int64_t value) { Preferences().SetText(key, std::to_string(value)); }
void Store(const std::string& key, double value) { Preferences().SetText(key, FormatArgument(value).ToText()); }

int Stored(const std::string& key, int otherwise) { return int(Preferences().GetInt(key, otherwise)); }
bool Stored(const std::string& key, bool otherwise) { return Preferences().GetInt(key, otherwise) > 0; }
float Stored(const std::string& key, float otherwise) { return float(Preferences().GetFloat(key, otherwise)); }
// Reached by int64_t and double, which are stored as texts; the overloads above win for the other
// types.
template <class T>
T Stored(const std::string& key, T otherwise) {
  if (!Preferences().Has(key)) return otherwise;
  auto value = Utility::TryParse<T>(Preferences().GetText(key));
  if (!value) LogError("The setting {} is damaged and gets its default", key);
  return value.value_or(otherwise);
}

// Lists are stored as one text, so the member "a,b" is written as "a\x1fb" and survives the split.
constexpr char separator = ',', ownComma = '\x1f';  // a comma within a member

template <class T>
std::optional<T> Member(std::string_view text) {
  if constexpr (std::is_same_v<T, std::string>) {
    std::string member(text);
    std::ranges::replace(member, ownComma, separator);
    return member;
  } else {
    return Utility::TryParse<T>(text);
  }
}

std::string AsStored(const auto& member) {
  std::string text = FormatArgument(member).ToText();
  std::ranges::replace(text, separator, ownComma);
  return text;
}

std::string ChainPrefix() { return "CHAIN_" + std::to_string(selectedChainID.Get()) + "_"; }

}  // namespace

GamePrefs<>::~GamePrefs() { std::erase(loaded, this); }

void GamePrefs<>::ClearAll() {
  // Goes through a copy, because Unload erases from `loaded` itself.
  for (GamePrefs* one : std::vector(loaded)) one->Unload();
}

void GamePrefs<>::Unload() {
  std::erase(loaded, this);
  isLoaded = false;
  // Changes that were not saved are lost here, and `onValueChange` is not called.
  Forget();
}

// `selectedChainID` must not be `eachChain` itself, or its key would depend on its own value.
std::string GamePrefs<>::Key() const { return options.eachChain ? ChainPrefix() + key : key; }

// When player 9 follows player 7 on chain 1, CHAIN_1_ becomes PLAYER_7_CHAIN_1_ first, which makes
// room for PLAYER_9_CHAIN_1_ to take its place. Without a recorded owner the present settings go
// to this player. Objects that are already loaded keep their values until ClearAll.
void UseSettingsOf(int64_t playerID) {
  const std::string chain = ChainPrefix(), ownerKey = "OWNER_OF_" + chain;
  auto aside = [&](int64_t owner) { return "PLAYER_" + std::to_string(owner) + "_" + chain; };
  const int64_t owner = Preferences().GetInt(ownerKey, playerID);
  if (owner != playerID) {
    Preferences().Rename(chain, aside(owner));
    Preferences().Rename(aside(playerID), chain);
  }
  Preferences().SetInt(ownerKey, playerID);
  Preferences().Flush();
}

bool GamePrefs<>::BeginLoad() {
  if (isLoaded) return false;
  // Set before anything is read, because Save and Contains call Load again in the middle of
  // loading.
  isLoaded = true;
  loaded.push_back(this);
  return true;
}

template <class T>
bool GamePrefs<T>::Load() {
  if (!BeginLoad()) return false;
  if (Change(Stored(Key(), otherwise)) && options.autoSave) Save();
  return true;
}

template <class T>
void GamePrefs<T>::Save() {
  Load();
  Store(Key(), value);
  Preferences().Flush();
}

template <class T>
void GameListPrefs<T>::Load() {
  if (!BeginLoad()) return;
  std::string text = Preferences().GetText(Key());
  for (auto part : text | std::views::split(separator)) {
    auto member = Member<T>(std::string_view(part.begin(), part.end()));
    // An unreadable member is left out and the rest are kept; the next Save drops it from the
    // store too.
    if (!member) {
      LogError("{}: {} {}", isSet ? "GameHashSetPrefs" : "GameListPrefs", Key(), text);
      LogError("\"{}\" is no number", std::string_view(part.begin(), part.end()));
    } else if (!isSet || !Contains(*member)) {
      // For a set, "3,3,5" becomes 3 and 5.
      members.push_back(*member);
    }
  }
}

template <class T>
void GameListPrefs<T>::Save() {
  Load();
  std::string text;
  for (const T& member : members) text += (text.empty() ? "" : std::string(1, separator)) + AsStored(member);
  Preferences().SetText(Key(), text);
  Preferences().Flush();
  if (onValueChange) onValueChange();
}

// The header declares these as extern, so a further type needs a line in both places.
template class GamePrefs<int>;
template class GamePrefs<bool>;
template class GamePrefs<float>;
template class GamePrefs<int64_t>;
template class GamePrefs<double>;
template class GameListPrefs<int>;
template class GameListPrefs<int64_t>;
template class GameListPrefs<std::string>;
template class GameHashSetPrefs<int>;
