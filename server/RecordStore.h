#pragma once
// What the servers keep on the disk: accounts.db, an SQLite file with a row for each record, as JSON that a developer
// can read and change (README.md). A record belongs to an account or to nobody, and there is one of each type.
#include <cstdint>
#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <set>
#include <string>

namespace google::protobuf {
class Message;
}
struct sqlite3;

std::string JsonOf(const google::protobuf::Message& record);
void ReadJson(const std::string& text, google::protobuf::Message& record);  // throws what is wrong with it

class RecordStore {
 public:
  using Record = std::shared_ptr<const google::protobuf::Message>;
  using Texts = std::map<std::string, std::string>;  // by the name of the record's type
  using Stored = std::map<int64_t, Texts>;           // by owner
  static constexpr int64_t nobody = 0;

  // Unless it `syncs`, which takes its time, a power cut may take the last changes. Throws when the file cannot be
  // used. Of a damaged one goes on what can be read.
  RecordStore(const std::filesystem::path& folder, bool syncs);

  Stored TakeStored() { return std::move(stored); }  // all there was at the start

  // What has been put and erased since the last save is stored together, or nothing of it.
  void Put(int64_t owner, Record record);
  void Erase(int64_t owner);
  void Save();     // in the background, unless it is still at it
  bool SaveNow();  // false when the disk refuses it: then the next save tries again

 private:
  struct Close {
    void operator()(sqlite3* file) const;
  };
  struct Changes {
    std::map<std::pair<int64_t, std::string>, Record> records;  // by owner and type
    std::set<int64_t> gone;
  };

  bool Open(const std::filesystem::path& name);
  void TakeOver();
  bool Begin();
  bool Write();
  void TakeBack();

  const std::filesystem::path path;
  const std::string mending = path.native() + ".mending";  // a damaged one, until what can be read of it goes on
  const std::string damaged = path.native() + ".damaged";  // ... and from then on
  const bool syncs;
  Stored stored;
  std::unique_ptr<sqlite3, Close> file;
  Changes changes, beingSaved;
  std::future<bool> saving;
};
