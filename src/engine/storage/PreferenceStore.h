#pragma once
#include <cstdint>
#include <future>
#include <map>
#include <string>
#include <string_view>
#include <variant>

#include "engine/storage/SafeFile.h"

// What the player has set and seen, kept from run to run. An entry has one of three kinds; read as another kind it
// gives the default, as if it were absent. Secrets belong into the ProtectedStore.
class PreferenceStore {
 public:
  explicit PreferenceStore(std::filesystem::path file);
  ~PreferenceStore() { WriteNow(); }

  int64_t GetInt(const std::string& key, int64_t otherwise = 0) const { return Get(key, otherwise); }
  double GetFloat(const std::string& key, double otherwise = 0) const { return Get(key, otherwise); }
  std::string GetText(const std::string& key, const std::string& otherwise = {}) const { return Get(key, otherwise); }
  void SetInt(const std::string& key, int64_t value) { Set(key, value); }
  void SetFloat(const std::string& key, double value) { Set(key, value); }
  void SetText(const std::string& key, const std::string& value) { Set(key, value); }

  bool Has(const std::string& key) const { return entries.contains(key); }
  void Delete(const std::string& key);
  void DeleteAll(std::string_view but = {});                    // but what begins so
  void Rename(const std::string& from, const std::string& to);  // the beginning of all keys that have it

  // Asks for the changes to be on the disk soon. Any number of calls in a frame makes one write, on another thread.
  void Flush() { flushAsked = true; }
  void Update();    // once a frame
  void WriteNow();  // at quit, and when the device may end the program: waits until all changes are on the disk

 private:
  using Value = std::variant<int64_t, double, std::string>;

  template <class T>
  T Get(const std::string& key, const T& otherwise) const {
    auto found = entries.find(key);
    const T* value = found == entries.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }
  void Set(const std::string& key, Value value);
  void Load(const std::string& bytes);
  std::string Text() const;
  void TakeResult();

  SafeFile file;
  std::map<std::string, Value> entries;
  bool changed = false, flushAsked = false;
  std::future<bool> writing;
};

// The store of this program's player, in UserFolder().
PreferenceStore& Preferences();
