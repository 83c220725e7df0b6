#pragma once
// Who has come to a level as players do, by the game's own rows and rules: he has hunted on each field that was open to
// him, done what quests ask on the way, won each raid once, worn and raised the best that was found, and spent on
// weapons and training whatever that brought. Fights are balanced for such a one, and for the plain player of
// Prepared.h, who finds nothing.
//
// To play as one: ./play --as beginner+level22 (also level8, level40, and level60 for one who has settled).
class Account;
class LocalServers;

enum class Rubies { SPENT, KEPT };  // by who has never opened the shop
void WalkUpTo(LocalServers& servers, Account& account, int level, Rubies rubies = Rubies::SPENT);
// The same, and has taken the first steps of all that goes on behind the last field: a transcendent weapon that has
// awakened once, a relic of each line, orbs, the first realm tree, the rings of the sun, an ultimate pet.
void SettleAt(LocalServers& servers, Account& account, int level);
void TakeBestWeapons(Account& account);  // of those that are owned
