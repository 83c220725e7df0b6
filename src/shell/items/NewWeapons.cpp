#include "shell/items/NewWeapons.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <ranges>
#include <vector>

#include "core/EventBus.h"
#include "data/ResourceItem.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/items.pb.h"

static constexpr const char* key = "TAB_ITEMS_NEW_CARDS";

std::string GetNewCardsPrefs() { return Preferences().GetText(key); }

void SetNewCardsPrefs(const std::string& weaponIDs) {
  Preferences().SetText(key, weaponIDs);
  Preferences().Flush();
  gameEvents.DispatchEvent(GameEventType::TAB_ITEMS_NEW_CARD_UPDATED);
}

static std::vector<std::string> NewCards() {
  const std::string known = GetNewCardsPrefs();
  std::vector<std::string> cards;
  for (auto card : known | std::views::split(',')) cards.emplace_back(card.begin(), card.end());
  return cards;
}

void ReceivedNewCard(const network::TItem& weapon) {
  const std::string known = GetNewCardsPrefs(), id = std::to_string(weapon.data_id());
  if (std::ranges::count(NewCards(), id) == 0) SetNewCardsPrefs(known.empty() ? id : known + "," + id);
}

bool IsUnConfirmedNewCard(const ResourceItem& weapon) {
  return std::ranges::count(NewCards(), std::to_string(weapon.id)) > 0;
}

void ConfirmNewCard(const ResourceItem& weapon) {
  std::vector<std::string> cards = NewCards();
  const auto seen = std::ranges::find(cards, std::to_string(weapon.id));
  if (seen == cards.end()) return;
  cards.erase(seen);
  SetNewCardsPrefs(fmt::to_string(fmt::join(cards, ",")));
}

bool CheckNewItem(const ResourceItem& weapon, bool andOldItem) {
  const bool isNew = IsUnConfirmedNewCard(weapon);
  if (isNew && andOldItem) ConfirmNewCard(weapon);
  return isNew;
}
