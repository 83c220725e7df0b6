#pragma once
// Messages go through the connections in an envelope, network::Packet: a request id, the type, and the message itself.
// This puts them in and takes them out again. The types, with what each message is for, are in net/messages/.
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

#include "net/messages/Names.h"

namespace google::protobuf {
class Message;
}

// No frame on the wire may be longer, and no compressed message may hold more.
inline constexpr size_t maxMessageSize = 16 << 20;

namespace Utility {

// The Packet.Type that has the message's name; JoinRoomResult for JoinRoom.Result. Throws when there is none.
int TypeOf(const google::protobuf::Message& message);

// Puts the message into the envelope, as the field whose number is the envelope's type.
network::Packet& AppendValue(network::Packet& packet, const google::protobuf::Message& message);
network::Packet MakePacket(const google::protobuf::Message& message, uint64_t id = 0);

// A whole envelope as bytes, and back. Throws a std::length_error beyond maxMessageSize, and for what is damaged.
std::string SerializePacket(const network::Packet& packet);
network::Packet DeserializePacket(std::string_view bytes);

// Reads what the envelope holds as the record that the caller expects. False when it holds nothing or something that
// does not read as such. Its floats are finite and bounded: see SoundNumbers.h.
bool Read(const network::Packet& packet, google::protobuf::Message& message);
[[noreturn]] void ThrowUnreadable(const network::Packet& packet, const google::protobuf::Message& wanted);

// The same for handlers, which have nothing to do without the record: their guard logs the error.
template <class Record>
Record Get(const network::Packet& packet) {
  Record record;
  if (!Read(packet, record)) ThrowUnreadable(packet, record);
  return record;
}

// With zlib. Decompress throws for what is damaged, and a std::length_error beyond maxMessageSize.
std::string Compress(std::string_view bytes, int level = 9);
std::string Decompress(std::string_view bytes);

// A record without an envelope. Throws for what is damaged.
template <class Record>
Record DeserializeCompressedPacket(std::string_view bytes) {
  Record record;
  if (!record.ParseFromString(Decompress(bytes))) throw std::runtime_error("a compressed record does not read as one");
  return record;
}

}  // namespace Utility
