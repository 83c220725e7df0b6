#pragma once
// What more than one screen asks for a piece of gear.
#include <functional>

#include "net/messages/Names.h"
#include "rules/GearUse.h"
#include "rules/ItemAmounts.h"

class Component;

void RequestWear(Component* asker, const network::TItem& item, int gearUse, std::function<void()> done);
void RequestRepair(Component* asker, const network::TItem& item, const ItemAmounts& materials,
                   std::function<void()> done = {});

network::LevelUpItem ToLevelUp(const network::TItem& item, int boosters = 0);
network::ExtendLevelItem ToExtension(const network::TItem& item);
