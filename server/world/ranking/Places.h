#pragma once

struct AddItemGroup;
struct ResourceItem;

const AddItemGroup* RewardOfPlace(const ResourceItem& board, int place);  // null when that earns nothing
