#pragma once
// What somebody gets or may get, as a cell shows it. Whatever describes one turns into it by itself:
//   cell->InitToReward(addItem);   cell->InitToReward(receivedItem);   cell->InitToReward({ItemIDs::COIN, 500});
#include <string>

#include "shell/items/ItemRules.h"

struct AddItem;
struct ClientAddItemTemplate;
struct Picture;

struct Reward {
  Reward(int dataID, int64_t count);
  Reward(const AddItem& line);
  Reward(const ClientAddItemTemplate& lines);
  Reward(const network::TItem& item);
  Reward(const ItemPtr& item);

  int dataID = 0;
  std::string countText;            // "12K 500", "1 ~ 4"
  const Picture* sprite = nullptr;  // in place of the item's own
  ItemPtr item;                     // if it is one that exists
};

std::string WithCount(const std::string& name, const std::string& countText);  // "Tea x3", "Tea"
