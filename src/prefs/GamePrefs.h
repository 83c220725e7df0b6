#pragma once
// Values that are kept from run to run, each under a key of its own in Preferences().
#include <algorithm>
#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/Constants.h"

struct PrefsOptions {
  bool autoSave = false;   // changes are stored at once, else by Save
  bool eachChain = false;  // every chain has a value of its own
};

template <class T = void>
class GamePrefs;

// What all kinds have in common: the key, and being read from the store at the first use.
template <>
class GamePrefs<void> {
 public:
  GamePrefs(const GamePrefs&) = delete;
  GamePrefs& operator=(const GamePrefs&) = delete;

  // Makes all of them read the store again at their next use: the chain or the account may be another one now.
  static void ClearAll();

  std::string Key() const;  // at this moment: one of `eachChain` has a value for every chain

 protected:
  GamePrefs(std::string key, PrefsOptions options) : options(options), key(std::move(key)) {}
  virtual ~GamePrefs();

  bool BeginLoad();  // false when it is loaded already
  void Unload();
  virtual void Forget() = 0;

  const PrefsOptions options;

 private:
  static inline std::vector<GamePrefs*>& loaded = *new std::vector<GamePrefs*>;  // outlives all of them

  const std::string key;
  bool isLoaded = false;
};

// T is int, bool, float, int64_t or double.
template <class T>
class GamePrefs : public GamePrefs<> {
 public:
  using Callback = std::function<void(T)>;

  // `onValueChange` hears every new value, one that the store holds in place of the default included. `onInitLoaded`
  // see InvokeOnValueChanged.
  GamePrefs(std::string key, T otherwise, PrefsOptions options = {}, Callback onValueChange = {},
            Callback onInitLoaded = {})
      : GamePrefs<>(std::move(key), options),
        value(otherwise),
        otherwise(otherwise),
        onValueChange(std::move(onValueChange)),
        onInitLoaded(std::move(onInitLoaded)) {}

  T Get() {
    Load();
    return value;
  }
  void Set(T newValue) {
    Load();
    if (Change(newValue) && options.autoSave) Save();
  }
  bool Load();  // false when that was done already
  void Save();
  void Clear() { this->Unload(); }  // the default, until the store is read again

  // Applies the value to what is shown: tells it to `onInitLoaded` when it is read only now, else to `onValueChange`.
  void InvokeOnValueChanged() {
    const Callback& callback = Load() && onInitLoaded ? onInitLoaded : onValueChange;
    if (callback) callback(value);
  }

 private:
  bool Change(T newValue) {
    if (newValue == value) return false;
    value = newValue;
    if (onValueChange) onValueChange(newValue);
    return true;
  }
  void Forget() override { value = otherwise; }

  T value;
  const T otherwise;
  const Callback onValueChange, onInitLoaded;
};

// Values in the order in which they were added. T is int, int64_t or a std::string.
template <class T>
class GameListPrefs : public GamePrefs<> {
 public:
  // `onValueChange` is called after each Save.
  GameListPrefs(std::string key, PrefsOptions options = {}, std::function<void()> onValueChange = {})
      : GameListPrefs(false, std::move(key), options, std::move(onValueChange)) {}

  // Whoever changes it calls Save.
  std::vector<T>& Get() {
    Load();
    return members;
  }
  int Count() { return int(Get().size()); }
  bool Contains(const T& member) { return std::ranges::find(Get(), member) != members.end(); }

  void Add(const T& member) {
    if (Contains(member)) return;
    members.push_back(member);
    if (options.autoSave) Save();
  }
  void Remove(const T& member) {
    const auto found = std::ranges::find(Get(), member);
    if (found == members.end()) return;
    members.erase(found);
    if (options.autoSave) Save();
  }
  void Clear() { this->Unload(); }  // empty, until the store is read again
  void Load();
  void Save();

 protected:
  GameListPrefs(bool isSet, std::string key, PrefsOptions options, std::function<void()> onValueChange)
      : GamePrefs<>(std::move(key), options), isSet(isSet), onValueChange(std::move(onValueChange)) {}

 private:
  void Forget() override { members.clear(); }

  std::vector<T> members;
  const bool isSet;
  const std::function<void()> onValueChange;
};

// The same without repeated ones, also when the store has them.
template <class T>
class GameHashSetPrefs : public GameListPrefs<T> {
 public:
  GameHashSetPrefs(std::string key, PrefsOptions options = {}, std::function<void()> onValueChange = {})
      : GameListPrefs<T>(true, std::move(key), options, std::move(onValueChange)) {}
};

// Compiled once, in GamePrefs.cpp
extern template class GamePrefs<int>;
extern template class GamePrefs<bool>;
extern template class GamePrefs<float>;
extern template class GamePrefs<int64_t>;
extern template class GamePrefs<double>;
extern template class GameListPrefs<int>;
extern template class GameListPrefs<int64_t>;
extern template class GameListPrefs<std::string>;
extern template class GameHashSetPrefs<int>;

// The chain that the player has chosen, -1 for none.
inline GamePrefs<int> selectedChainID(Constants::Key::SELECTED_CHAIN_ID, -1, {.autoSave = true});
