#pragma once
// Who is asked about: the client's MyPlayer and the servers' Account both are an Owner. So a rule exists once, in this
// folder, for the screen that offers something and for the server that does it. To lift one here:
//
// 1. Take the client's function, since players see its words and the order of its reasons. It is a plain function of
//    rows and an Owner: no screen, no MyPlayer::Get(). It answers with a Verdict, a Bill or a record of its own.
// 2. A button says Update(MayRaise(me, item)), the server Demand(MayRaise(account, item)): see Verdict.h.
// 3. Delete what the server had for it. It may know more; then it asks that as well, after the rule.
// 4. Its test is a table of rows and owners, without a game: tests/rules/.
#include <cstdint>

#include "net/messages/Names.h"

class Owner {
 public:
  virtual const network::TPlayer& PlayerRecord() const = 0;           // levels, money, what is worn and called out
  virtual const network::TItem* ItemRecord(int dataID) const = 0;     // of a stack, a stat, a counter; null for none
  virtual const network::TAchievement* GoalRecord(int id) const = 0;  // null before it has begun

 protected:
  ~Owner() = default;
};

int64_t AmountOf(const Owner& owner, int dataID);  // of a currency or a stack
bool HasAchieved(const Owner& owner, int goalID);  // whether the reward is taken or not
