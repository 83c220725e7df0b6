/*
 * Ties a screen to an item id and looks the item up anew on each call. Refresh hides the screen
 * when a needed item is gone and draws it otherwise.
 */
#include "items/ItemScreen.h"

#include "core/Clock.h"
#include "core/Collections.h"
#include "core/Parse.h"
#include "net/messages/items.pb.h"

void ItemScreen::InitializeUsingToken(const std::vector<std::string>& tokens) {
  itemID = Utility::TryParse<int64_t>(Utility::GetSafe(tokens, 0)).value_or(0);
}

const ItemPtr& ItemScreen::Item() const {
  const ItemPtr& now = MyPlayer::Get()->GetItem(itemID);
  // A missing item leaves the last one in place only while the id matches, so changing `itemID`
  // cannot bring up the former item.
  if (now || !latest || latest->id() != itemID) latest = now;
  return latest;
}

bool ItemScreen::HasItem() const {
  // Asks the player directly, because Item() would still return the remembered item after it is
  // gone.
  const ItemPtr& item = MyPlayer::Get()->GetItem(itemID);
  return item && GetItemCount(*item) > 0 && GetData(*item) && (item->has_option() || !needsOptions);
}

bool ItemScreen::IsExpired() const { return Item()->until_at() != 0 && Item()->until_at() <= worldClock.ServerTime(); }

void ItemScreen::Refresh() { NeedsItem() && !HasItem() ? Hide() : Draw(); }
