#pragma once
// How hard fights are for the players whom they are meant for: server/edge/Demands.h. ./play balance fights them all
// and writes docs/balance.md.
#include <optional>
#include <string>
#include <vector>

#include "game/autoplay/Session.h"
#include "server/edge/Demands.h"

constexpr const char* fieldsHeading = "Hunting fields";

struct Bout {
  int mapID = 0;
  int floor = 0;                  // of a tower
  std::string day = Outset().at;  // of the servers, on which it is open
  int residents = 0;              // who come along
  std::optional<Hero> hero = {};  // who comes; else the one for whom it is meant
  int level = 0;                  // of this one; else the map's
};

struct Fought {
  bool hasWon = false;  // or, on a hunting field, lived
  double seconds = 0;   // that it took, from the boss's coming on
  int health = 0;       // what was left in percent; on a hunting field the least of a minute, on average
  int dealt = -1;       // of the boss's or rival's health, in percent; below 0 when none has come
  int lively = 0;       // on a hunting field: the percentage of seconds with three enemies or more in view,
  int walked = 0;       // and how far one goes in a minute, in the widths of a phone's screen
};

std::vector<Bout> Bouts();      // as the table has them; needs a Session
std::vector<Bout> Evening();    // what there is for who has come to the highest level; likewise
void Arrive(const Bout& bout);  // makes the player of the session one of its level, and takes him there
Fought PlayWell(const Bout& bout);
Fought Watch(const Bout& bout);  // in the one of the two automatic modes that does better
std::string Imbalance(const Bout& bout, const Fought& watching,
                      const Fought& playing);  // what is wrong; empty: nothing

std::string KeyOf(const Bout& bout);  // its first cell: "2001011", or "60000/5" for a floor
int LevelOf(const Bout& bout);
Hero HeroOf(const Bout& bout);            // for whom it is meant
void BecomeHero(Hero hero, int level);    // the player of the session
const char* HeadingOf(const Bout& bout);  // of its part of the table

// These keys, or all, so many at once. Gives back the program's exit code, and wants a program that has not begun yet.
int WriteBalance(const std::vector<std::string>& only, int atOnce);
