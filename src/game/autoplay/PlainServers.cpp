#include "game/autoplay/PlainServers.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <memory>

#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using network::Packet;

namespace {

// Null for a type that no record stands for.
std::unique_ptr<Message> MakeBody(int type) {
  std::string name = Packet::Type_Name(Packet::Type(type));
  const auto* pool = google::protobuf::DescriptorPool::generated_pool();
  const auto* record = pool->FindMessageTypeByName("network." + name);
  if (!record && name.ends_with("Result"))
    record = pool->FindMessageTypeByName("network." + name.substr(0, name.size() - 6) + ".Result");
  if (!record) return nullptr;
  return std::unique_ptr<Message>(google::protobuf::MessageFactory::generated_factory()->GetPrototype(record)->New());
}

bool HasDefault(const Message& message, const FieldDescriptor& field) {
  const auto& all = *message.GetReflection();
  switch (field.cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return all.GetInt32(message, &field) == field.default_value_int32();
    case FieldDescriptor::CPPTYPE_INT64:
      return all.GetInt64(message, &field) == field.default_value_int64();
    case FieldDescriptor::CPPTYPE_UINT32:
      return all.GetUInt32(message, &field) == field.default_value_uint32();
    case FieldDescriptor::CPPTYPE_BOOL:
      return all.GetBool(message, &field) == field.default_value_bool();
    case FieldDescriptor::CPPTYPE_FLOAT:
      return all.GetFloat(message, &field) == field.default_value_float();
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return all.GetDouble(message, &field) == field.default_value_double();
    case FieldDescriptor::CPPTYPE_STRING:
      return all.GetString(message, &field) == field.default_value_string();
    default:
      return false;
  }
}

void LeaveOutDefaults(Message& message) {
  const auto& all = *message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  all.ListFields(message, &fields);
  for (const FieldDescriptor* field : fields) {
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
      for (int i = 0; field->is_repeated() && i < all.FieldSize(message, field); i++)
        LeaveOutDefaults(*all.MutableRepeatedMessage(&message, field, i));
      if (!field->is_repeated()) LeaveOutDefaults(*all.MutableMessage(&message, field));
    } else if (!field->is_repeated() && HasDefault(message, *field)) {
      all.ClearField(&message, field);
    }
  }
}

// There an absent field says something: that it stays as it was.
bool TellsByAbsence(int type) {
  static constexpr int those[] = {Packet::PlayerPartUpdated, Packet::PlayerUpdated, Packet::UnitPartUpdated,
                                  Packet::PackedUnitPackets};
  return std::ranges::count(those, type) > 0;
}

void LeaveOutWords(Message& result) {
  const auto *status = result.GetDescriptor()->FindFieldByName("status"),
             *words = result.GetDescriptor()->FindFieldByName("message");
  const bool isRefusal = status && words && result.GetReflection()->GetInt32(result, status) < 0;
  if (isRefusal) result.GetReflection()->ClearField(&result, words);
}

// "items" of many as one message each.
std::vector<std::unique_ptr<Message>> Apart(std::unique_ptr<Message> news, int type) {
  std::vector<std::unique_ptr<Message>> each;
  const bool isList = type == Packet::CashItemUpdated || type == Packet::AchievementUpdated;
  const auto* list =
      !isList ? nullptr
              : news->GetDescriptor()->FindFieldByName(type == Packet::CashItemUpdated ? "items" : "achievements");
  const int count = list ? news->GetReflection()->FieldSize(*news, list) : 0;
  for (int i = 0; i < count; i++) {
    each.emplace_back(news->New());
    each.back()
        ->GetReflection()
        ->AddMessage(each.back().get(), list)
        ->CopyFrom(news->GetReflection()->GetRepeatedMessage(*news, list, i));
  }
  if (count == 0) each.push_back(std::move(news));
  return each;
}

// What a player wears and does on a field is told by rooms and units, not by the world server.
void LeaveOutRoomsPart(Message& news) {
  if (auto* update = dynamic_cast<network::PlayerUpdated*>(&news)) {
    update->mutable_player()->clear_game();
    update->mutable_player()->clear_clothes();
  }
}

}  // namespace

std::vector<PlainServers::Said> PlainServers::Hear(std::string_view bytes) {
  std::vector<Said> said;
  reader.Add(bytes);
  for (Packet packet; reader.Next(packet);) {
    const int type = packet.type();
    const std::string& name = Packet::Type_Name(packet.type());
    const bool isUpkeep = type == Packet::Ping || type == Packet::Disconnected;
    std::unique_ptr<Message> body = isUpkeep ? nullptr : MakeBody(type);
    if (!body || !Utility::Read(packet, *body)) {
      said.push_back({MakeFrame(packet), name});
      continue;
    }
    LeaveOutWords(*body);
    if (isWorld) LeaveOutRoomsPart(*body);
    if (!TellsByAbsence(type)) LeaveOutDefaults(*body);
    for (auto& one : Apart(std::move(body), type))
      said.push_back({MakeFrame(Utility::MakePacket(*one, packet.id())), name, isWorld && packet.id() == 0});
  }
  return said;
}
