#pragma once
// How hard fights are for the plain player whom they are meant for (GrowUpTo in server/Prepared.h). ./play balance
// fights them all and writes docs/balance.md.
#include <string>
#include <vector>

#include "game/autoplay/Fighter.h"

struct Fought {
  bool hasWon = false;  // or, on a hunting field, lived
  double seconds = 0;   // that it took
  int health = 0;       // what was left in percent; on a hunting field the least of a minute, on average
  int dealt = 0;        // of the boss's health, in percent
};

std::vector<int> BalancedMaps();
Fought FightOn(int mapID, Fighter fighter);
std::string Imbalance(int mapID, const Fought& watching, const Fought& playing);  // what is wrong; empty: nothing
int WriteBalance();                                                               // gives back the program's exit code
