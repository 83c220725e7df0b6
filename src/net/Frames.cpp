#include "net/Frames.h"

#include <fmt/format.h>

#include <atomic>
#include <stdexcept>

#include "core/Config.h"
#include "engine/base/Log.h"
#include "net/Client.h"
#include "net/messages/packet.pb.h"

namespace {

constexpr size_t prefixSize = 4;

std::atomic<char>& Key() {
  static std::atomic key = char(Config::Get().packetKey);
  return key;
}

void Scramble(char* bytes, size_t size) {
  const char key = Key();
  for (size_t i = 0; i < size; i++) bytes[i] ^= key;
}

uint32_t ReadLength(const char* prefix) {
  uint32_t length = 0;
  for (size_t i = 0; i < prefixSize; i++) length = length << 8 | uint8_t(prefix[i]);
  return length;
}

}  // namespace

void Client::SetKey(uint8_t key) { Key() = char(key); }

std::string MakeFrame(const network::Packet& packet) {
  size_t length = packet.ByteSizeLong();
  if (length > maxMessageSize) throw std::length_error(fmt::format("message {} is too long", packet.type()));
  std::string frame(prefixSize, '\0');
  for (size_t i = 0; i < prefixSize; i++) frame[i] = char(length >> 8 * (prefixSize - 1 - i));
  packet.AppendToString(&frame);
  Scramble(frame.data() + prefixSize, length);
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
    char* body = buffer.data() + begin + prefixSize;
    begin += prefixSize + length;
    Scramble(body, length);
    if (packet.ParseFromArray(body, int(length))) return true;
    LogWarning("Failed to deserialize packet.");
  }
  return false;
}
