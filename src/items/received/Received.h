#pragma once
// Shows what the player has just received. Usually nothing opens for an empty list, so a reply needs only:
//
//   ShowReceived(result.add_items());
//   ShowReceived(result.add_items(), {.source = box.id});        // in the form that the box's row asks for
//   ShowReceived(items, {.title = L("Clan_Gift"), .closed = {this, [this] { Next(); }}});
//
// Folders below this one call `showGotItems` of shell/items/ItemScreens.h.
#include <string>
#include <vector>

#include "engine/base/Upcall.h"
#include "engine/object/OwnedCall.h"
#include "net/messages/Names.h"
#include "shell/items/ItemRules.h"
#include "ui/UIPopup.h"

struct ResourceAchievement;

enum class ReceivedForm {
  BySource,  // Box for a source with the tag PLAY_GREAT, Reveal for PLAY_SPECIAL, else List
  List,      // Popup_GotItems_Simple: a small window
  Box,       // Popup_GotItems: a chest opens, then all items by grade
  Grid,      // the same without the chest
  Reveal,    // Popup_GotItemsSpecial: one after the other, out of a lantern
};

struct ReceivedOptions {
  int source = 0;  // the data id of the box, recipe or reward that they came out of
  ReceivedForm form = ReceivedForm::BySource;
  std::string title, desc;  // finished texts; only the list has room for both, and the reveal for neither
  OwnedCall<> closed;       // once; at once when there is nothing to show

  // --- List
  bool evenNone = false;      // it opens also when it is empty
  std::vector<bool> bonus;    // which of the items are marked so
  bool cleanAddItems = true;  // sorts them and folds large currencies; false keeps their order
  // --- Box: closed and open, where the source has no pictures of its own
  const Picture *boxAImage = nullptr, *boxBImage = nullptr;
  // --- Reveal
  bool skip = false;                       // the short one, and no switch for that
  const Picture* awakenPicture = nullptr;  // stands under the item
  std::string name;                        // in place of the item's name and count
};

// The screen, or nothing when no item of the list is known.
Ref<UIPopup> ShowReceived(ItemList items, ReceivedOptions options = {});
template <class Records>
  requires std::same_as<typename Records::value_type, network::TItem>
Ref<UIPopup> ShowReceived(const Records& items, ReceivedOptions options = {}) {
  return ShowReceived(ToPointers(items), std::move(options));
}

// Takes the reward of a goal, which is given by its id, its row or its record. `callback` hears what has come, and
// `showGotItems` lists it, both even if the screen has closed meanwhile.
using RewardCallback = std::function<void(const ItemList& items)>;
void RequestAchievementReward(Component* asker, int id, RewardCallback callback = {}, bool showGotItems = true,
                              bool withLoading = false);
void RequestAchievementReward(Component* asker, const ResourceAchievement& goal, RewardCallback callback = {},
                              bool showGotItems = true, bool withLoading = false);
void RequestAchievementReward(Component* asker, const network::TAchievement& goal, RewardCallback callback = {},
                              bool showGotItems = true, bool withLoading = false);

// The bag fills this in: after a reveal without `closed`, an open bag turns to the weapons that wait for a decision.
inline Upcall<void()> showLastCraftTab;
