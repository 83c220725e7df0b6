/*
 * Works out whether a player may craft a skin or promote it to the next tier, and the bill for it.
 * Both checks first rule out what no payment could change, then leave the price to MayPayAt, which
 * words a refusal for the screen that asks.
 */
#include "rules/Skins.h"

#include "core/ItemIDs.h"
#include "data/AddItems.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/Owner.h"

static Bill BillOf(const std::vector<MaterialItem>& materials, int rubies) {
  Bill bill{{ItemIDs::RUBY, rubies}};
  for (const MaterialItem& material : materials) bill.push_back({material.id, material.count});
  return bill;
}

static Verdict MayPayAt(const char* screen, const Owner& owner, const Bill& bill) {
  const Verdict money = MayPay(owner, bill);
  if (money) return money;
  const bool lacksRubies = money.status == StatusCode::NOT_ENOUGH_CASH_MONEY;
  // Only the status of MayPay is kept. For Popup_CraftSkin a lack of rubies becomes
  // "Popup_CraftSkin_Alert_NOT_ENOUGH_CASH"; anything else is told as missing material.
  return {money.status, std::string(screen) + (lacksRubies ? "_Alert_NOT_ENOUGH_CASH" : "_Alert_NOT_ENOUGH_MATERIAL")};
}

int64_t CountOfLine(const Owner& owner, const ResourceItem& skin) {
  int64_t count = 0;
  for (const ResourceItem* tier : ResourceManager::Get().GetItemsByParent(skin.parentID)) {
    // Items under one parent can belong to several lines, so skinParentID has to agree as well.
    if (tier->type == ItemType::AVATAR && tier->skinParentID == skin.skinParentID) count += AmountOf(owner, tier->id);
  }
  return count;
}

Bill PromotionBill(const ResourceItem& skin) { return BillOf(skin.gradeUpMaterialItems, skin.gradeUpCashPrice); }

Verdict MayPromoteSkin(const Owner& owner, const ResourceItem& skin) {
  // The top tier is known by a result ID that finds no row.
  if (!ResourceItem::Get(skin.gradeUpResultItemID)) return {StatusCode::CANNOT_DO_NOW, "Refusal_HighestLevel"};
  return MayPayAt("Popup_PromoteSkin", owner, PromotionBill(skin));
}

Verdict MayCraftSkin(const Owner& owner, const ResourceItem& skin) {
  const ResourceItem* recipe = ResourceItem::Get(skin.recipeID);
  if (!recipe) return {StatusCode::CANNOT_DO_NOW, "Refusal_NoUse"};
  // Any tier of the line counts, so a skin that has been promoted cannot be crafted again from
  // below.
  if (CountOfLine(owner, skin) > 0) return {StatusCode::CANNOT_DO_NOW, "Refusal_SkinOwned"};
  return MayPayAt("Popup_CraftSkin", owner, BillOf(recipe->materialItems, recipe->cashPrice));
}
