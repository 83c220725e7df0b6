#pragma once
// Prepared players, for looks, roads, tests and people (--as):
//
//   new       as the servers make everybody, still without a name; the tutorial begins with one
//   beginner  just past the tutorial; has seen the guides, unless "+guided"
//   veteran   a beginner for whom everything is open, who owns something of everything and can pay
//
// A subject adds its share in its own file. Shares run in no certain order, but after those of Prepared.cpp.
//
//   const Prepared veteran("veteran", [](Account& account) { ... });
//   const Prepared master("clanMaster", [](Account& account, LocalServers& servers) { ... });
//
// Any other name, as in the second line, is a trait that is asked for in addition: "veteran+clanMaster".
#include <functional>
#include <string>
#include <string_view>

#include "server/Accounts.h"

class LocalServers;

class Prepared {
 public:
  Prepared(const char* player, void (*share)(Account&));
  Prepared(const char* player, std::function<void(Account&, LocalServers&)> share);
};

void CheckPrepared(std::string_view as);  // throws for an unknown one, with the names of all
// Makes that player of a new account. The name gets a number when it is taken.
void Prepare(LocalServers& servers, Account& account, std::string_view as, const std::string& name = "Wick");
// A plain player of that level: has spent on training what the way there pays, and found nothing worth wearing. Fights
// are balanced for such a one.
void GrowUpTo(Account& account, int level);
constexpr int trainedStats[] = {1001, 1002, 1003};  // attack, health and defence
// The lamp maker has all the oil that he wants; else he stops the hunt on the first field to ask for it.
void HelpLampMaker(Account& account);
// One more on the first chain, who is not signed in: a friend, a rival, somebody to fill a ranking.
Account& AddPlayer(LocalServers& servers, const std::string& name, std::string_view as = "beginner",
                   const std::string& login = MakeSecret());
