#pragma once
// What an hour of each place and game brings, played against the real servers. ./play hours writes it into
// docs/balance.md.
#include <functional>
#include <string>
#include <vector>

#include "game/tour/Balance.h"

struct Hour {
  double coins = 0, rubies = 0, experience = 0;
  double kills = 0;
  std::string often;  // may it be done; empty: always
};

struct Pastime {
  int level;  // of the player
  std::string name;
  std::function<Hour()> spend;  // in a session of its own
};
std::vector<Pastime> Pastimes(int level);  // needs a Session

Hour HuntFor(int minutes, const Bout& field, int level);  // on the automatic mode; all of it as in an hour

int WriteHours(const std::vector<int>& levels, int atOnce);  // the program's exit code
std::string HoursIn(const std::string& balance);             // that part of docs/balance.md
