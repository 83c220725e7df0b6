#include "engine/storage/PreferenceStore.h"

#include <nlohmann/json.hpp>

#include "engine/files/OwnThread.h"
#include "engine/storage/UserFolder.h"

using nlohmann::json;

PreferenceStore& Preferences() {
  static PreferenceStore store(UserFolder() / "preferences.json");
  return store;
}

PreferenceStore::PreferenceStore(std::filesystem::path path) : file(std::move(path)) {
  file.Read([this](const std::string& bytes) { Load(bytes); });
}

void PreferenceStore::Load(const std::string& bytes) {
  const json all = json::parse(bytes);
  std::map<std::string, Value> loaded;
  for (auto& [key, value] : all.get_ref<const json::object_t&>()) {
    if (value.is_number_integer()) loaded[key] = value.get<int64_t>();
    if (value.is_number_float()) loaded[key] = value.get<double>();
    if (value.is_string()) loaded[key] = value.get<std::string>();
  }
  entries = std::move(loaded);
}

void PreferenceStore::Set(const std::string& key, Value value) {
  auto [entry, isNew] = entries.try_emplace(key, value);
  if (!isNew && entry->second == value) return;
  entry->second = std::move(value);
  changed = true;
}

void PreferenceStore::Delete(const std::string& key) { changed |= entries.erase(key) > 0; }

void PreferenceStore::DeleteAll(std::string_view but) {
  changed |= std::erase_if(entries, [=](auto& entry) { return but.empty() || !entry.first.starts_with(but); }) > 0;
}

void PreferenceStore::Update() {
  if (!flushAsked) return;
  if (writing.valid() && writing.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  TakeResult();
  flushAsked = false;
  if (!changed) return;
  changed = false;
  writing = OnOwnThread([file = file, text = Text()] { return file.Write(text); });
}

void PreferenceStore::WriteNow() {
  TakeResult();
  if (changed) changed = !file.Write(Text());
}

void PreferenceStore::Rename(const std::string& from, const std::string& to) {
  for (auto next = entries.lower_bound(from); next != entries.end() && next->first.starts_with(from);) {
    auto entry = entries.extract(next++);
    entry.key().replace(0, from.size(), to);
    entries.insert(std::move(entry));
    changed = true;
  }
}

// What could not be written counts as changed again, and so is part of the next write.
void PreferenceStore::TakeResult() {
  if (writing.valid() && !writing.get()) changed = true;
}

std::string PreferenceStore::Text() const {
  json all = json::object();
  for (auto& [key, value] : entries) std::visit([&, &key = key](auto& one) { all[key] = one; }, value);
  return all.dump(1, ' ', false, json::error_handler_t::replace);
}
