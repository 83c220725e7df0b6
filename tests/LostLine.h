#pragma once
#include "net/Client.h"
#include "net/Link.h"

// As long as it lives, the player has no network. Whoever else is in the Session keeps theirs.
class LostLine {
 public:
  LostLine() : before(std::exchange(Link::connectWithin, [](int) { return -1; })) {
    WorldClient::Get().Close();
    EdgeClient::Get().Close();
  }
  ~LostLine() { Link::connectWithin = before; }
  LostLine(const LostLine&) = delete;

 private:
  const std::function<int(int)> before;
};
