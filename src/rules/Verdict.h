#pragma once
// What a rule says: nothing against it, or why not, in the same words on a button as from a server.
//
//   btUpgrade->GetInteractor().Update(MayRaise(me, item)).Apply();   // tells a tap why it is off
//   Demand(MayRaise(account, item));                                  // on the server: refuses
#include <cstdint>
#include <string>
#include <vector>

#include "net/StatusCode.h"

struct Verdict {
  int status = StatusCode::SUCCESS;
  std::string textKey = {};           // or words. Without one the status has a text of its own
  std::vector<int64_t> numbers = {};  // {0}, {1} and so on of the text
  bool isLimit = false;               // had as often as it may be, which is told beforehand, too

  explicit operator bool() const { return StatusCode::IsSuccess(status); }
};

std::string TextOf(const Verdict& verdict);  // for the player; "" when nothing is against it
