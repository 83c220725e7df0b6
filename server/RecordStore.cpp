#include "server/RecordStore.h"

#include <fmt/format.h>
#include <google/protobuf/util/json_util.h>
#include <sqlite3.h>

#include <algorithm>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/OutputFile.h"
#include "engine/files/OwnThread.h"

namespace fs = std::filesystem;

namespace {

constexpr int longestWait = 100;  // milliseconds, for who changes it by hand

constexpr const char* schema = R"(
  CREATE TABLE IF NOT EXISTS records (
    owner INTEGER, kind TEXT, record TEXT CHECK (json_valid(record)), PRIMARY KEY (owner, kind));
  CREATE VIEW IF NOT EXISTS players AS SELECT
    owner AS id,
    record ->> '$.player.public.name' AS name,
    record ->> '$.player.public.level' AS level,
    record ->> '$.player.private.game_money' AS coins
    FROM records WHERE kind = 'network.TAccount' ORDER BY owner;)";

struct StoreError : std::runtime_error {
  explicit StoreError(sqlite3* file) : runtime_error(sqlite3_errmsg(file)), code(sqlite3_errcode(file)) {}
  bool IsDamage() const { return code == SQLITE_CORRUPT || code == SQLITE_NOTADB; }
  const int code;
};

void Run(sqlite3* file, const char* sql) {
  if (sqlite3_exec(file, sql, nullptr, nullptr, nullptr) != SQLITE_OK) throw StoreError(file);
}

// One statement, for many rows.
class Statement {
 public:
  Statement(sqlite3* file, const char* sql) : file(file) {
    if (sqlite3_prepare_v2(file, sql, -1, &statement, nullptr) != SQLITE_OK) throw StoreError(file);
  }
  ~Statement() { sqlite3_finalize(statement); }
  Statement(const Statement&) = delete;

  bool Next() {  // false when there is no further row
    const int code = sqlite3_step(statement);
    if (code != SQLITE_ROW && code != SQLITE_DONE) throw StoreError(file);
    return code == SQLITE_ROW;
  }
  int64_t Number(int column) { return sqlite3_column_int64(statement, column); }
  std::string Text(int column) {
    const void* text = sqlite3_column_text(statement, column);
    return {static_cast<const char*>(text), size_t(sqlite3_column_bytes(statement, column))};
  }

  template <class... Values>
  void Run(const Values&... values) {
    int place = 0;
    (Bind(++place, values), ...);
    Next();
    sqlite3_reset(statement);
  }

 private:
  void Bind(int place, int64_t number) { sqlite3_bind_int64(statement, place, number); }
  void Bind(int place, const std::string& text) {
    sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC);
  }

  sqlite3* const file;
  sqlite3_stmt* statement = nullptr;
};

// All of it or nothing
template <class Change>
void InOneStep(sqlite3* file, Change change) {
  Run(file, "BEGIN IMMEDIATE");
  try {
    change();
    Run(file, "COMMIT");
  } catch (...) {
    if (!sqlite3_get_autocommit(file)) sqlite3_exec(file, "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

constexpr const char* putRow = "INSERT OR REPLACE INTO records VALUES (?, ?, ?)";

void PutAll(sqlite3* file, const RecordStore::Stored& all) {
  InOneStep(file, [&] {
    Statement put(file, putRow);
    for (auto& [owner, records] : all) {
      for (auto& [kind, text] : records) put.Run(owner, kind, text);
    }
  });
}

void ReadAll(sqlite3* file, RecordStore::Stored& all, const char* order = "ASC") {
  Statement rows(file, fmt::format("SELECT * FROM records WHERE json_valid(record) ORDER BY rowid {}", order).c_str());
  while (rows.Next()) all[rows.Number(0)][rows.Text(1)] = rows.Text(2);
}

// From both sides up to the damage
RecordStore::Stored ReadAroundDamage(sqlite3* file) {
  RecordStore::Stored readable;
  sqlite3_exec(file, "PRAGMA writable_schema = ON", nullptr, nullptr, nullptr);  // else none of one that was cut off
  for (const char* order : {"ASC", "DESC"}) {
    try {
      ReadAll(file, readable, order);
    } catch (const StoreError&) {
    }
  }
  return readable;
}

// The first page says how to read the others, and is that of any other file.
bool MendFirstPage(const std::string& name, const fs::path& sound) {
  constexpr size_t page = 4096, pages = 28;
  std::error_code isMissing;
  const uintmax_t size = fs::file_size(name, isMissing);
  if (isMissing || size <= page) return false;
  std::string first = ReadFile(sound).value_or("").substr(0, page);
  if (first.size() < page) return false;
  first.replace(pages, 4, 4, '\0');  // as many as there are
  OutputFile(name, 0).Write(first);
  return true;
}

void Rename(const std::string& file, const std::string& name) {
  for (const char* part : {"-wal", "-shm", ""}) {  // the last is the one that matters
    std::error_code isMissing;
    fs::rename(file + part, name + part, isMissing);
  }
}

void Check(const google::protobuf::util::Status& status, const google::protobuf::Message& record) {
  if (!status.ok()) throw std::runtime_error(record.GetTypeName() + ": " + status.ToString());
}

}  // namespace

std::string JsonOf(const google::protobuf::Message& record) {
  google::protobuf::util::JsonPrintOptions options;
  options.add_whitespace = options.preserve_proto_field_names = true;
  std::string text;
  Check(google::protobuf::util::MessageToJsonString(record, &text, options), record);
  return text;
}

void ReadJson(const std::string& text, google::protobuf::Message& record) {
  google::protobuf::util::JsonParseOptions options;
  options.ignore_unknown_fields = true;
  Check(google::protobuf::util::JsonStringToMessage(text, &record, options), record);
}

void RecordStore::Close::operator()(sqlite3* file) const { sqlite3_close(file); }

// --- The start

RecordStore::RecordStore(const fs::path& folder, bool syncs) try : path(folder / "accounts.db"), syncs(syncs) {
  if (Open(path)) {
    ReadAll(file.get(), stored);
  } else {
    file.reset();
    Rename(path, mending);
    Open(path);
  }
  if (stored.empty() && fs::exists(mending)) TakeOver();
  Rename(mending, damaged);  // so that who deletes accounts.db begins anew
} catch (const StoreError& error) {
  throw std::runtime_error(fmt::format("{}/accounts.db cannot be used: {}", folder.native(), error.what()));
}

// False when it is damaged.
bool RecordStore::Open(const fs::path& name) try {
  if (!fs::exists(name)) OutputFile(name, 0);  // which only its owner can read
  sqlite3* opened = nullptr;
  const int code = sqlite3_open(name.c_str(), &opened);
  file.reset(opened);
  if (code != SQLITE_OK) throw StoreError(opened);
  sqlite3_busy_timeout(opened, longestWait);
  Run(opened, "PRAGMA journal_mode = WAL");
  Run(opened, syncs ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = OFF");
  Run(opened, schema);
  Statement check(opened, "PRAGMA integrity_check(1)");
  return check.Next() && check.Text(0) == "ok";
} catch (const StoreError& error) {
  if (!error.IsDamage()) throw;
  return false;
}

// From the damaged file into an empty one, in one step: a start that is killed meanwhile is followed by one that does
// it again.
void RecordStore::TakeOver() {
  Run(file.get(), "PRAGMA wal_checkpoint(TRUNCATE)");  // so that the new one has its first page
  Open(mending);
  stored = ReadAroundDamage(file.get());
  if (stored.empty() && MendFirstPage(mending, path)) {
    Open(mending);
    stored = ReadAroundDamage(file.get());
  }
  LogError("{} was damaged; it is kept as {}, and {} accounts go on", path.native(), damaged,
           stored.size() - stored.count(nobody));
  Open(path);
  PutAll(file.get(), stored);
}

// --- Changes

void RecordStore::Put(int64_t owner, Record record) {
  const std::string& kind = record->GetDescriptor()->full_name();
  changes.records[{owner, kind}] = std::move(record);
}

void RecordStore::Erase(int64_t owner) { changes.gone.insert(owner); }

void RecordStore::Save() {
  const bool isBusy = saving.valid() && saving.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
  if (!isBusy && Begin()) saving = OnOwnThread([this] { return Write(); });
}

bool RecordStore::SaveNow() {
  if (!Begin()) return true;
  const bool isSaved = Write();
  if (!isSaved) TakeBack();
  return isSaved;
}

// False when there is nothing to do.
bool RecordStore::Begin() {
  if (saving.valid() && !saving.get()) TakeBack();
  beingSaved = std::exchange(changes, {});
  return !beingSaved.records.empty() || !beingSaved.gone.empty();
}

// What has changed once more meanwhile is newer.
void RecordStore::TakeBack() {
  changes.records.merge(beingSaved.records);
  changes.gone.merge(beingSaved.gone);
}

bool RecordStore::Write() try {
  InOneStep(file.get(), [this] {
    Statement put(file.get(), putRow), erase(file.get(), "DELETE FROM records WHERE owner = ?");
    for (auto& [key, record] : beingSaved.records) put.Run(key.first, key.second, JsonOf(*record));
    for (int64_t owner : beingSaved.gone) erase.Run(owner);
  });
  return true;
} catch (const std::exception& error) {
  LogError("{} cannot be written: {}", path.native(), error.what());
  return false;
}
