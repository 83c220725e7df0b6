#include "server/KeptRecords.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include "engine/base/Log.h"

using google::protobuf::Message;
using google::protobuf::Struct;

namespace {

void Convert(const std::string& name, const Message& from, Message& to) {
  namespace json = google::protobuf::util;
  json::JsonPrintOptions print;
  print.preserve_proto_field_names = true;
  json::JsonParseOptions parse;
  parse.ignore_unknown_fields = true;
  std::string text;
  auto status = json::MessageToJsonString(from, &text, print);
  if (status.ok()) status = json::JsonStringToMessage(text, &to, parse);
  if (!status.ok()) LogError("What is kept as {}: {}", name, status.ToString());
}

// The same for what is the same: maps have no order of their own.
std::string BytesOf(const Message& record) {
  std::string bytes;
  google::protobuf::io::StringOutputStream text(&bytes);
  google::protobuf::io::CodedOutputStream stream(&text);
  stream.SetSerializationDeterministic(true);
  record.SerializeToCodedStream(&stream);
  stream.Trim();
  return bytes;
}

}  // namespace

KeptRecords::KeptRecords() : stored(new Struct) {}
KeptRecords::~KeptRecords() = default;

void KeptRecords::Load(const Struct& from) { *stored = from; }

Message& KeptRecords::Get(const Message& kind) {
  const std::string& name = kind.GetDescriptor()->full_name();
  Entry& entry = entries[name];
  if (!entry.record) {
    entry.record.reset(kind.New());
    auto found = stored->fields().find(name);
    if (found != stored->fields().end()) Convert(name, found->second.struct_value(), *entry.record);
    entry.taken = BytesOf(*entry.record);
  }
  return *entry.record;
}

KeptRecords::Snapshot KeptRecords::TakeSnapshot() const {
  Snapshot snapshot;
  for (auto& [name, entry] : entries) snapshot[name] = BytesOf(*entry.record);
  return snapshot;
}

void KeptRecords::Restore(const Snapshot& snapshot) {
  for (auto& [name, entry] : entries) {
    auto before = snapshot.find(name);
    entry.record->ParseFromString(before == snapshot.end() ? entry.taken : before->second);
  }
}

bool KeptRecords::TakeChanges() {
  bool changed = false;
  for (auto& [name, entry] : entries) {
    std::string bytes = BytesOf(*entry.record);
    if (bytes == entry.taken) continue;
    entry.taken = std::move(bytes);
    Convert(name, *entry.record, *(*stored->mutable_fields())[name].mutable_struct_value());
    changed = true;
  }
  return changed;
}
