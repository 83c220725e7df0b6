#pragma once
// What players send each other: the small gift of the day to friends, and items to clan mates, a step at a time. And
// what they do for who has brought them here.
#include <cstdint>
#include <vector>

#include "rules/Periods.h"
#include "rules/Verdict.h"

class Owner;
struct ResourceItem;

// `day` is the row with the tag GIFT_HISTORY. Whether the friend may have one more only the server knows.
std::vector<int64_t> GiftedToday(const Owner& owner, const ResourceItem& day, DateTime now);  // players
Allowance GiftsOfToday(const Owner& owner, const ResourceItem& day, DateTime now);
Verdict MayGift(const Owner& owner, const ResourceItem& day, int64_t friendID, DateTime now);

int SentToday(const Owner& owner, const ResourceItem& item, DateTime now);    // to clan mates
Verdict MaySend(const Owner& owner, const ResourceItem& item, DateTime now);  // one step

Verdict MayNameInviter(const Owner& owner);  // whoever only looks in brings nobody anything
