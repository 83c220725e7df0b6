#pragma once
#include "net/Client.h"
#include "net/Link.h"

// As long as it lives, the player has no network, or what `connect` makes of it. Whoever else is in the Session keeps
// theirs.
class LostLine {
 public:
  explicit LostLine(std::function<int(int)> connect = [](int) { return -1; })
      : before(std::exchange(Link::connectWithin, std::move(connect))) {
    WorldClient::Get().Close();
    EdgeClient::Get().Close();
  }
  ~LostLine() { Link::connectWithin = before; }
  LostLine(const LostLine&) = delete;

 private:
  const std::function<int(int)> before;
};
