#pragma once
// Envelopes in a stream of bytes, the same in both directions and on both servers: four bytes with the length, the
// highest first, then the encoded envelope, each byte of it combined with the `packetKey` of the configuration.
#include <string>
#include <string_view>

#include "net/Envelope.h"
#include "net/messages/Names.h"

std::string MakeFrame(const network::Packet& packet);

// Cuts what arrives, in pieces of any size, into envelopes.
class FrameReader {
 public:
  FrameReader() = default;
  explicit FrameReader(size_t longest) : longest(longest) {}

  void Add(std::string_view bytes);
  // The next whole envelope; false until more has arrived. Skips what does not read as one. A length that cannot be
  // right throws: nothing after it can be read any more.
  bool Next(network::Packet& packet);

 private:
  size_t longest = maxMessageSize;  // envelope
  std::string buffer;
  size_t begin = 0;  // of what was not read yet
};
