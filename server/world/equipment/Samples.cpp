// What prepared players have of equipment.
#include "data/ResourceItem.h"
#include "server/Prepared.h"
#include "server/model/Items.h"
#include "server/model/Slots.h"

static network::TItem& GivePiece(Account& account, int dataID, int level) {
  network::TItem gift = GiftOf(dataID);
  gift.set_level(level);
  return OwnedItem(account, Give(account, gift).at(0).id());
}

static void GiveMaterials(Account& account) {
  for (int id : {1600101, 1600102, 1600103, 1600104, 1600105, 51003, 51016, 51036, 51038}) Give(account, id, 40);
  for (int id : {50615, 50619}) Give(account, id, 400);
}

// "veteran+smith" wears good pieces and has better ones, and tamas to smelt and to set.
static void BeSmith(Account& account) {
  GiveMaterials(account);
  for (int id : {1600301, 1600302, 1600303, 1600304, 1600305, 1600306, 1600307})
    Wear(account, GivePiece(account, id, 4));
  Wear(account, GivePiece(account, 1600002, 3));
  GivePiece(account, 31008, 9);
  network::TItem& robe = GivePiece(account, 1600501, 6);
  robe.mutable_option()->set_durability(90);
  GivePiece(account, 1600502, 19);
  for (int id : {31002, 31003, 31004, 31005}) GivePiece(account, id, 1);
  for (int id : {1600201, 1600202, 1600203}) {
    GivePiece(account, id, 1);
    GivePiece(account, id, RowOf(id).maxLevel).mutable_option()->set_main_option_level(4);
  }
}

const Prepared smith("smith", BeSmith);
