#include "net/Frames.h"

#include <fmt/format.h>

#include <atomic>
#include <stdexcept>

#include "core/Config.h"
#include "engine/base/Log.h"
#include "net/Client.h"
#include "net/messages/packet.pb.h"

constexpr size_t prefixSize = 4;

static std::atomic<char>& Key() {
  static std::atomic key = char(Config::Get().packetKey);
  return key;
}

static uint32_t ReadLength(const char* prefix) {
  uint32_t length = 0;
  for (size_t i = 0; i < prefixSize; i++) length = length << 8 | uint8_t(prefix[i]);
  return length;
}

void Client::SetKey(uint8_t key) { Key() = char(key); }

std::span<char> Client::MakeXor(std::span<char> bytes, size_t start) {
  const char key = Key();
  for (size_t i = start; i < bytes.size(); i++) bytes[i] ^= key;
  return bytes;
}

std::string MakeFrame(const network::Packet& packet) {
  const std::string body = Utility::SerializePacket(packet);
  std::string frame(prefixSize, '\0');
  for (size_t i = 0; i < prefixSize; i++) frame[i] = char(body.size() >> 8 * (prefixSize - 1 - i));
  frame += body;
  Client::MakeXor(frame, prefixSize);
  return frame;
}

void FrameReader::Add(std::string_view bytes) {
  buffer.erase(0, begin);
  begin = 0;
  buffer.append(bytes);
}

bool FrameReader::Next(network::Packet& packet) {
  while (buffer.size() - begin >= prefixSize) {
    size_t length = ReadLength(buffer.data() + begin);
    if (length > longest) throw std::length_error(fmt::format("a frame of {} bytes", length));
    if (buffer.size() - begin - prefixSize < length) return false;
    const auto body = Client::MakeXor({buffer.data() + begin + prefixSize, length});
    begin += prefixSize + length;
    try {
      packet = Utility::DeserializePacket({body.data(), body.size()});
      return true;
    } catch (const std::exception& error) {
      LogWarning("Failed to deserialize packet. {}", error.what());
    }
  }
  return false;
}
