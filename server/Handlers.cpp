#include "server/Handlers.h"

#include <fmt/format.h>

#include "engine/base/Log.h"
#include "net/TextLimits.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"

using network::Packet;

// The number of the reply to a request; 0 when it has none.
static int ReplyTo(int request) {
  if (request == Packet::CreateRoom) return Packet::JoinRoomResult;
  const auto* types = Packet::Type_descriptor();
  const auto* type = types->FindValueByNumber(request);
  const auto* reply = type ? types->FindValueByName(type->name() + "Result") : nullptr;
  return reply ? reply->number() : 0;
}

// A few replies have something else in that field.
static bool HasRoomForMessage(int request) {
  const auto* reply = google::protobuf::DescriptorPool::generated_pool()->FindMessageTypeByName(
      "network." + Packet::Type_Name(Packet::Type(request)) + ".Result");
  return !reply || !reply->FindFieldByNumber(2) || reply->FindFieldByNumber(2)->name() == "message";
}

// All replies begin alike, so any of them can be written as this one.
std::string Refuse(const Packet& request, int status, const std::string& words) {
  network::Signup::Result result;
  result.set_status(status);
  if (HasRoomForMessage(request.type())) result.set_message(words);
  Packet reply;
  reply.set_id(request.id());
  reply.set_type(ReplyTo(request.type()));
  reply.mutable_unknown_fields()->AddLengthDelimited(reply.type(), result.SerializeAsString());
  return reply.type() ? MakeFrame(reply) : "";
}

void ReadRequest(const Packet& packet, google::protobuf::Message& request) {
  if (!Utility::Read(packet, request)) throw Refusal{StatusCode::BAD_REQUEST};
  request.DiscardUnknownFields();  // some requests are kept whole
  if (!IsWithinLimits(request)) throw Refusal{StatusCode::NAME_TOO_LONG};
}

// Before main begins, so there is no log yet, and nobody to catch.
void HandlerTable::Add(int type, std::source_location place, Handler handler) {
  if (auto [first, isNew] = places.emplace(type, place); !isNew) {
    fmt::print(stderr, "Two handlers for {}: {}:{} and {}:{}\n", Packet::Type_Name(type), first->second.file_name(),
               first->second.line(), place.file_name(), place.line());
    std::_Exit(EXIT_FAILURE);
  }
  handlers[type] = std::move(handler);
}

void StopForTwo(const char* what, int number) {
  fmt::print(stderr, "Two {} {}\n", what, number);
  std::_Exit(EXIT_FAILURE);
}

std::string HandlerTable::Answer(Peer& me, const Packet& packet, const Refused& refused) const try {
  auto handler = handlers.find(packet.type());
  if (handler == handlers.end()) {
    LogInfo("No handler for message {} {}", packet.type(), Packet::Type_Name(packet.type()));
    throw Refusal{StatusCode::CANNOT_DO_NOW};
  }
  auto reply = handler->second(me, packet);
  return reply ? MakeFrame(Utility::MakePacket(*reply, packet.id())) : "";
} catch (const Refusal& refusal) {
  return Refuse(packet, refusal.status, refused(refusal));
} catch (const std::exception& error) {
  LogError("Message {} {}: {}", packet.type(), Packet::Type_Name(packet.type()), error.what());
  return Refuse(packet, StatusCode::FAILED, refused({StatusCode::FAILED, "Refusal_Other"}));
}
