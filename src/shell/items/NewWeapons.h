#pragma once
// Weapons that the player has got for the first time and not seen since. Screens that show one mark it as new, once.
#include <string>

#include "net/messages/Names.h"

struct ResourceItem;

std::string GetNewCardsPrefs();  // their data ids between commas, in the order in which they came
void SetNewCardsPrefs(const std::string& weaponIDs);

void ReceivedNewCard(const network::TItem& weapon);
bool IsUnConfirmedNewCard(const ResourceItem& weapon);
void ConfirmNewCard(const ResourceItem& weapon);
bool CheckNewItem(const ResourceItem& weapon, bool andOldItem = true);  // with `andOldItem` this counts as seeing it
