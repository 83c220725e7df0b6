#pragma once
// What a subject of the servers does when no message asks for it. It says so in its own file, beside its handlers:
//
//   void GiveFirstTickets(Account& account) { ... }
//   const OnNewAccount onNewAccount{GiveFirstTickets};
//
// Subjects are called in no order that one may rely on. An error ends that one call and is logged.
#include <source_location>
#include <vector>

#include "engine/base/Guard.h"
#include "net/messages/Names.h"

class Account;
class LocalServers;

template <class Occasion, class... Arguments>
class SubjectHook {
 public:
  explicit SubjectHook(void (*function)(Arguments...), std::source_location place = std::source_location::current()) {
    All().push_back({function, place.file_name()});
  }
  static void Call(Arguments... arguments) {
    for (const Entry& one : All()) Guard(one.file, "hook", [&] { one.function(arguments...); });
  }

 private:
  struct Entry {
    void (*function)(Arguments...);
    const char* file;
  };
  static std::vector<Entry>& All() {
    static std::vector<Entry> all;
    return all;
  }
};

// Days begin at 00:00 UTC, weeks on Monday. However many have gone by unseen, this comes once.
struct NewDay {
  int date;                    // 20250307
  int daysSince;               // the last one that was seen: 1 for yesterday, 0 when this is the first
  bool isNewWeek, isNewMonth;  // both hold on the first
};

// --- One account, in the order in which they come

using OnNewAccount = SubjectHook<struct NewAccountOccasion, Account&>;  // it has what everybody begins with
// At the first sign-in of a day, and at midnight for those who are here
using OnNewDay = SubjectHook<struct NewDayOccasion, Account&, const NewDay&>;
using OnSignIn = SubjectHook<struct SignInOccasion, Account&>;  // the reply will hold what this changes
using OnLoginReply = SubjectHook<struct LoginReplyOccasion, Account&, network::LoginResult&>;  // to fill in more of it
using OnEverySecond =
    SubjectHook<struct EverySecondOccasion, Account&>;  // while it is here; go by the clock, not by calls
using OnSignOut = SubjectHook<struct SignOutOccasion, Account&>;
using OnDeletion = SubjectHook<struct DeletionOccasion, Account&>;  // for good: others forget it, too
using OnExpired = SubjectHook<struct ExpiredOccasion, Account&, const network::TItem&>;  // it is still there

// Adds to a player's stats, by UnitStat: what is worn, learnt, collected. It is asked often and changes nothing else.
using StatSource = SubjectHook<struct StatsOccasion, Account&, std::vector<float>&>;

// --- What belongs to nobody

using OnServersStart = SubjectHook<struct ServersStartOccasion, LocalServers&>;  // at every start, with what was stored
using OnServersNewDay =
    SubjectHook<struct ServersNewDayOccasion, LocalServers&, const NewDay&>;  // before that of any account
using OnServersSecond = SubjectHook<struct ServersSecondOccasion, LocalServers&>;
