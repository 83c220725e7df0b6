#pragma once
// How every subject gives and takes what players own: currencies, experience, stacks and single pieces alike.
//
//   Pay(me, {{ItemIDs::COIN, row.price}, {row.levelUpItemID.Get(level), row.levelUpCount.Get(level)}});
//   *result.mutable_add_items() = Give(me, row.addItems);
//
// A row tagged UNSTACKABLE_ITEM makes single pieces, each with a record of its own. Of any other there is one record,
// which stays when its count is 0. What is tagged INVENTORY_ITEM takes a slot in its tab of the bag. A record that was
// found stays where it is until the request has been answered.
#include <vector>

#include "net/messages/players.pb.h"
#include "rules/Bill.h"
#include "rules/Items.h"
#include "server/Accounts.h"
#include "server/Handlers.h"

struct AddItem;
class AddItems;
struct ResourceItem;

// Items on their way to a player. Of each, `data_id` and the count are needed; `level`, `days`, `option` and the
// parameters may be set.
using Gifts = google::protobuf::RepeatedPtrField<network::TItem>;
network::TItem GiftOf(int dataID, int64_t count = 1);

// --- What is there

int64_t CountOf(Account& account, int dataID);             // of pieces: how many there are
network::TItem& OwnedItem(Account& account, int64_t id);   // by an id from a request: throws a Refusal
network::TItem& OwnedPiece(Account& account, int64_t id);  // the same, also when only its record is left
network::TItem& RecordOf(Account& account, int dataID);    // of a counter, a stat or a stack; begun if need be
const ResourceItem& RowOf(int dataID);                     // throws a Refusal

// --- Giving. It never fails: what finds no room in the bag comes by mail. The result is for a reply's `add_items`.

Gifts Give(Account& account, int dataID, int64_t count = 1);
Gifts Give(Account& account, const network::TItem& gift);
Gifts Give(Account& account, const Gifts& gifts);
Gifts Give(Account& account, const AddItems& lines, int times = 1);  // what Draw draws
Gifts Give(Account& account, const std::vector<AddItem>& lines, int times = 1);

// By the chances, weights, counts, dates and levels of a table's lines. Nothing is given yet.
Gifts Draw(Account& account, const std::vector<AddItem>& lines, int times = 1);

// --- Taking. These throw a Refusal, and have then taken nothing.

void Pay(Account& account, const Bill& bill, int64_t times = 1);  // not in pieces, which the player has to choose
void Pay(Account& account, int dataID, int64_t count);            // at least 1
// A piece that is neither locked nor in use, or some of a stack.
void Remove(Account& account, network::TItem& item, int64_t count = 1);

void RemoveExpired(Account& account);  // also what is worn; done before each request and every second
