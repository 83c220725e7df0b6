#include "net/Envelope.h"

#include <fmt/format.h>
#include <zlib.h>

#include <stdexcept>

#include "net/SoundNumbers.h"
#include "net/messages/packet.pb.h"

using google::protobuf::Message;

int Utility::TypeOf(const Message& message) {
  const auto* record = message.GetDescriptor();
  const auto* outer = record->containing_type();
  const auto* type =
      network::Packet::Type_descriptor()->FindValueByName(outer ? outer->name() + record->name() : record->name());
  if (!type) throw std::logic_error(record->full_name() + " is no message of its own");
  return type->number();
}

network::Packet& Utility::AppendValue(network::Packet& packet, const Message& message) {
  std::string* body = packet.mutable_unknown_fields()->AddLengthDelimited(packet.type());
  if (!message.SerializeToString(body)) throw std::length_error(message.GetTypeName() + " is too long");
  return packet;
}

network::Packet Utility::MakePacket(const Message& message, uint64_t id) {
  network::Packet packet;
  if (id) packet.set_id(id);
  packet.set_type(TypeOf(message));
  AppendValue(packet, message);
  return packet;
}

std::string Utility::SerializePacket(const network::Packet& packet) {
  if (packet.ByteSizeLong() > maxMessageSize) {
    throw std::length_error(fmt::format("message {} is too long", packet.type()));
  }
  return packet.SerializeAsString();
}

network::Packet Utility::DeserializePacket(std::string_view bytes) {
  network::Packet packet;
  if (!packet.ParseFromArray(bytes.data(), int(bytes.size()))) throw std::runtime_error("these bytes are no envelope");
  return packet;
}

bool Utility::Read(const network::Packet& packet, Message& message) {
  message.Clear();
  bool found = false;
  const auto& fields = packet.unknown_fields();
  for (int i = 0; i < fields.field_count(); i++) {
    const auto& field = fields.field(i);
    if (field.number() != packet.type() || field.type() != field.TYPE_LENGTH_DELIMITED) continue;
    if (!message.MergeFromString(field.length_delimited())) return false;
    found = true;
  }
  MakeNumbersSound(message);
  return found;
}

void Utility::ThrowUnreadable(const network::Packet& packet, const Message& wanted) {
  throw std::runtime_error(fmt::format("message {} holds no {}", packet.type(), wanted.GetTypeName()));
}

std::string Utility::Compress(std::string_view bytes, int level) {
  uLongf size = compressBound(bytes.size());
  std::string packed(size, '\0');
  if (compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
                bytes.size(), level) != Z_OK) {
    throw std::invalid_argument("zlib has no such level");
  }
  packed.resize(size);
  return packed;
}

std::string Utility::Decompress(std::string_view bytes) {
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) throw std::bad_alloc();
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = uInt(bytes.size());
  std::string unpacked;
  int result = Z_OK;
  while (result == Z_OK && unpacked.size() < maxMessageSize) {
    size_t size = unpacked.size();
    unpacked.resize(std::min(std::max(size * 2, bytes.size() * 4 + 64), maxMessageSize));
    stream.next_out = reinterpret_cast<Bytef*>(unpacked.data()) + size;
    stream.avail_out = uInt(unpacked.size() - size);
    result = inflate(&stream, Z_NO_FLUSH);
  }
  unpacked.resize(stream.total_out);
  inflateEnd(&stream);
  if (result == Z_OK) throw std::length_error("a compressed message is too long");
  if (result != Z_STREAM_END) throw std::runtime_error("a compressed message is damaged");
  return unpacked;
}
