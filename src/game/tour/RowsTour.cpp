/*
 * Opens the page, purchase question, box or tooltip of each table row that passes a road's filter,
 * and gathers the layout faults found there. Look adds the faults of one row to a string that
 * belongs to the road, then closes the screens so that the next row starts afresh. The roads check
 * that string only after their last row, so one run names the faulty rows together.
 */
#include <fmt/format.h>

#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "features/inventory/InventoryRules.h"
#include "features/shop/Shop.h"
#include "game/autoplay/LayoutFaults.h"
#include "game/tour/Tour.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "shell/player/MyPlayer.h"

// Screens about one row of a table are looked at with every row: some have longer names and fuller lists than a sample.

static void Look(const ResourceItem& row, std::string& faults) {
  // Gives the screen half a second to open before its layout is measured.
  Pass(0.5);
  for (const std::string& fault : LayoutFaults()) {
    // Faults that start with "tiny" are left out; the others get a line each, with the row's id
    // and name to find it by.
    if (!fault.starts_with("tiny")) faults += fmt::format("\n  {} {}: {}", int(row.id), row.name, fault);
  }
  CloseScreens();
}

static const auto& Items() { return ResourceManager::Get().Items(); }

// Gives the popup that shows a row, or an empty string if it has none. The type is asked before
// the wiki flag, so that flag counts only for rows that are neither titles, weapons nor pets.
static std::string PageOf(const ResourceItem& row) {
  if (row.type == ItemType::TITLE) return row.unitIDDefault ? "Popup_WikiItem" : "Popup_Closet_Title";
  if (row.type == ItemType::WEAPON) return "Popup_WeaponInfo";
  if (row.type == ItemType::PET) return "Popup_PetInfo";
  return row.wiki ? "Popup_WikiItem" : "";
}

ROAD(EveryPage, .as = "veteran") {
  std::string faults;
  for (const ResourceItem* row : Items()) {
    if (!row->visible || PageOf(*row).empty()) continue;
    OpenLink(fmt::format("{}:{}", PageOf(*row), int(row->id)));
    Look(*row, faults);
  }
  Expect(faults.empty(), "no faults:" + faults);
}

ROAD(EveryOffer, .as = "veteran") {
  std::string faults;
  for (const ResourceItem* row : Items()) {
    if (!row->visible || !row->buyable) continue;
    ConfirmPurchase({row}, {});
    Look(*row, faults);
  }
  Expect(faults.empty(), "no faults:" + faults);
}

ROAD(EveryBox, .as = "beginner") {
  std::string faults;
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::GACHA)) {
    if (!row->ContainsTag(Tag::INVENTORY_ITEM)) continue;
    // The link below takes the id of an owned item, not a data id, so the box must be in the bag
    // first. The short pass lets it arrive there.
    Give(row->id, 1);
    Pass(0.2);
    const ItemPtr& box = MyPlayer::Get()->GetItemByDataID(row->id);
    OpenLink(fmt::format("{}:{}", IsChoiceBox(*row) ? "Popup_SelectItem" : "Popup_GachaItem", box->id()));
    Look(*row, faults);
    // Takes the box back, so that the bag does not fill up as the loop goes on.
    Give(row->id, -1);
  }
  Expect(faults.empty(), "no faults:" + faults);
}

ROAD(EveryTooltip, .as = "veteran") {
  std::string faults;
  for (const ResourceItem* row : Items()) {
    if (!row->visible || row->name.empty()) continue;
    Popup_ItemTooltip::Show(row->id)->blockRaycasts = true;  // so that it is the screen in front
    Look(*row, faults);
  }
  Expect(faults.empty(), "no faults:" + faults);
}
