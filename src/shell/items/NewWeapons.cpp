#include "shell/items/NewWeapons.h"

#include "core/EventBus.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "prefs/GamePrefs.h"

static GameHashSetPrefs<int> newCards("TAB_ITEMS_NEW_CARDS", true, false,
                                      [] { gameEvents.DispatchEvent(GameEventType::TAB_ITEMS_NEW_CARD_UPDATED); });

const std::vector<int>& GetNewCardsPrefs() { return newCards.Get(); }

void SetNewCardsPrefs(std::vector<int> weaponIDs) {
  newCards.Get() = std::move(weaponIDs);
  newCards.Save();
}

void ReceivedNewCard(const network::TItem& weapon) { newCards.Add(weapon.data_id()); }
bool IsUnConfirmedNewCard(const ResourceItem& weapon) { return newCards.Contains(weapon.id); }
void ConfirmNewCard(const ResourceItem& weapon) { newCards.Remove(weapon.id); }

bool CheckNewItem(const ResourceItem& weapon, bool andOldItem) {
  const bool isNew = IsUnConfirmedNewCard(weapon);
  if (isNew && andOldItem) ConfirmNewCard(weapon);
  return isNew;
}
