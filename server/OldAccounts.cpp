#include "server/OldAccounts.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"

using nlohmann::json;

namespace {

int64_t IDOf(const json& account) {
  const json& id = account.at("player").at("id");  // 64 bits are a string, unless somebody has written it
  return id.is_string() ? std::stoll(id.get<std::string>()) : id.get<int64_t>();
}

void AddKept(json& holder, const char* field, RecordStore::Texts& records) {
  if (!holder.contains(field)) return;
  for (auto& [kind, record] : holder[field].items()) records[kind] = record.dump(1);
  holder.erase(field);
}

RecordStore::Stored Split(json all) {
  RecordStore::Stored split;
  for (json& account : all["accounts"]) {
    RecordStore::Texts& records = split[IDOf(account)];
    AddKept(account, "kept", records);
    records["network.TAccount"] = account.dump(1);
  }
  all.erase("accounts");
  AddKept(all, "shared", split[RecordStore::nobody]);
  split[RecordStore::nobody]["network.TAccounts"] = all.dump(1);
  return split;
}

}  // namespace

OldAccounts::OldAccounts(const std::filesystem::path& folder) : path(folder / "accounts.json") {}

RecordStore::Stored OldAccounts::Read() const {
  RecordStore::Stored records;
  SafeFile(path).Read([&](const std::string& text) { records = Split(json::parse(text)); });
  return records;
}

void OldAccounts::PutAside() const {
  for (const char* version : {"", ".previous"}) {
    std::error_code isMissing;
    std::filesystem::rename(path.native() + version, path.native() + ".taken-over" + version, isMissing);
    if (!isMissing) LogInfo("{}{} is taken over into accounts.db", path.native(), version);
  }
}
