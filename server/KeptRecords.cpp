#include "server/KeptRecords.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/message.h>

#include "core/Renew.h"

using google::protobuf::Message;

// The same for what is the same: maps have no order of their own.
static std::string BytesOf(const Message& record) {
  std::string bytes;
  google::protobuf::io::StringOutputStream text(&bytes);
  google::protobuf::io::CodedOutputStream stream(&text);
  stream.SetSerializationDeterministic(true);
  record.SerializeToCodedStream(&stream);
  stream.Trim();
  return bytes;
}

KeptRecords::KeptRecords() = default;
KeptRecords::~KeptRecords() = default;

KeptRecords& KeptRecords::Load(RecordStore::Texts stored) {
  unread = std::move(stored);
  return *this;
}

Message& KeptRecords::Get(const Message& kind) {
  const std::string& name = kind.GetDescriptor()->full_name();
  auto found = entries.find(name);
  if (found == entries.end()) {
    std::unique_ptr<Message> record(kind.New());
    if (auto text = unread.find(name); text != unread.end()) ReadJson(text->second, *record);
    unread.erase(name);
    std::string bytes = BytesOf(*record);
    found = entries.emplace(name, Entry{std::move(record), std::move(bytes)}).first;
  }
  return *found->second.record;
}

bool KeptRecords::TakeChanges(const std::function<void(RecordStore::Record)>& take) {
  bool isNew = false;
  for (auto& [name, entry] : entries) {
    if (!Utility::Renew(entry.taken, BytesOf(*entry.record))) continue;
    std::shared_ptr<Message> copy(entry.record->New());
    copy->CopyFrom(*entry.record);
    take(std::move(copy));
    isNew = true;
  }
  return isNew;
}

void KeptRecords::Undo() {
  for (auto& [name, entry] : entries) entry.record->ParseFromString(entry.taken);
}

RecordStore::Texts KeptRecords::Stored() const {
  RecordStore::Texts all = unread;
  for (auto& [name, entry] : entries) all[name] = JsonOf(*entry.record);
  std::erase_if(all, [](auto& one) { return one.second.starts_with("{}"); });
  return all;
}
