#pragma once
// What the local servers say, as others would who know only the catalogue of messages: a refusal is a number without
// words, and what has its default is left out. Of the world server each change comes alone, and news arrives after the
// reply that it belongs to.
#include <string>
#include <string_view>
#include <vector>

#include "net/Frames.h"

class PlainServers {
 public:
  explicit PlainServers(bool isWorld) : isWorld(isWorld) {}

  struct Said {
    std::string frame, message;  // its type
    bool isNews = false;         // which no reply has to wait for
  };
  // Cuts what a server has sent into messages.
  std::vector<Said> Hear(std::string_view bytes);

  static constexpr double newsAfter = 0.3;  // seconds

 private:
  const bool isWorld;
  FrameReader reader;
};
