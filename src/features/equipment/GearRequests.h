#pragma once
// What more than one screen asks for a piece of gear.
#include <functional>
#include <utility>
#include <vector>

#include "net/messages/Names.h"

class Component;

void RequestWear(Component* asker, const network::TItem& item, bool isPutOn, std::function<void()> done = {});
// Of each material its data id and how many.
void RequestRepair(Component* asker, const network::TItem& item, const std::vector<std::pair<int, int>>& materials,
                   std::function<void()> done = {});

network::LevelUpItem ToLevelUp(const network::TItem& item, int boosters = 0);
network::ExtendLevelItem ToExtension(const network::TItem& item);
