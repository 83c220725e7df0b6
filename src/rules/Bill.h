#pragma once
// What something costs, and whether a player can pay it.
#include <google/protobuf/repeated_ptr_field.h>

#include <cstdint>
#include <vector>

#include "rules/Verdict.h"

namespace network {
class TItem;
}
class Owner;
struct ResourceItem;

struct Charge {
  int dataID;
  int64_t count;
};
using Bill = std::vector<Charge>;  // as in the tables, a line without an item or a count costs nothing

Verdict MayPay(const Owner& owner, const Bill& bill, int64_t times = 1);  // says what is lacking, the first line first

bool IsPiece(const ResourceItem& row);  // a thing of its own, which is not paid with but chosen

// What came in several lots becomes one; pieces stay as they are.
void Gather(google::protobuf::RepeatedPtrField<network::TItem>& items);
