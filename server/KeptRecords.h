#pragma once
// What the subjects of the servers keep: one message of each type, from a .proto file beside the subject's code. It is
// stored as JSON under the name of its type, so fields may come and go.
#include <map>
#include <memory>
#include <string>

namespace google::protobuf {
class Message;
class Struct;
}  // namespace google::protobuf

class KeptRecords {
 public:
  KeptRecords();
  ~KeptRecords();

  void Load(const google::protobuf::Struct& from);  // before the first Get

  // Empty at first. It stays where it is for as long as these records do.
  template <class Record>
  Record& Get() {
    return static_cast<Record&>(Get(Record::default_instance()));
  }

  // To undo what one request has begun: no TakeChanges may come between the two.
  using Snapshot = std::map<std::string, std::string>;
  Snapshot TakeSnapshot() const;
  void Restore(const Snapshot& snapshot);

  bool TakeChanges();                                                 // into Stored; false when there are none
  const google::protobuf::Struct& Stored() const { return *stored; }  // with what nobody has asked for

 private:
  struct Entry {
    std::unique_ptr<google::protobuf::Message> record;
    std::string taken;  // its bytes at the last TakeChanges
  };
  google::protobuf::Message& Get(const google::protobuf::Message& kind);

  const std::unique_ptr<google::protobuf::Struct> stored;
  std::map<std::string, Entry> entries;
};
