#include "items/ItemScreen.h"

#include "core/Parse.h"

void ItemScreen::InitializeUsingToken(const std::vector<std::string>& tokens) {
  itemID = Utility::TryParse<int64_t>(Utility::GetSafe(tokens, 0)).value_or(0);
}

void ItemScreen::Refresh() { NeedsItem() && !HasItem() ? Hide() : Draw(); }
