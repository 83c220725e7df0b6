#pragma once
// What the subjects of the servers keep: one message of each type, from a .proto file beside the subject's code. It is
// stored as JSON under the name of its type, so fields may come and go.
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "server/RecordStore.h"

class KeptRecords {
 public:
  KeptRecords();
  ~KeptRecords();

  KeptRecords& Load(RecordStore::Texts stored);  // before the first Get

  // Empty at first. It stays where it is for as long as these records do.
  template <class Record>
  Record& Get() {
    return static_cast<Record&>(Get(Record::default_instance()));
  }

  // Hands over what is new since the last call. False when nothing is.
  bool TakeChanges(const std::function<void(RecordStore::Record)>& take);
  void Undo();  // what was changed since then

  RecordStore::Texts Stored() const;  // all of them

 private:
  struct Entry {
    std::unique_ptr<google::protobuf::Message> record;
    std::string taken;  // its bytes at the last TakeChanges
  };
  google::protobuf::Message& Get(const google::protobuf::Message& kind);

  RecordStore::Texts unread;  // that nobody has asked for yet
  std::map<std::string, Entry> entries;
};
