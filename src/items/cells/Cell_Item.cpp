/*
 * Shows an item, a kind of item or a reward in one reusable cell. Each Refresh sets titem, resItem
 * and rewardItem anew, then runs DrawKind, which also clears, and DrawOwned only for a record
 * whose kind is known. Texts of the caller's own must therefore come after the Refresh.
 * InitToReward draws the kind first and lays the reward's record, picture and text over it.
 */
#include "items/cells/Cell_Item.h"

#include <fmt/format.h>

#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "ui/GlobalData.h"

REGISTER(Cell_Item)

static std::string CountText(const ResourceItem& kind, int64_t count) {
  std::string text = Utility::ToMoneyNum(count);
  // Without a limit a count of 0 is blank; with a limit of 99 it reads "0/99". From 1000 on a
  // space precedes the slash.
  if (!kind.ContainsTag(Tag::INVENTORY_ITEM) || kind.maxCount < 0) return count == 0 ? "" : text;
  return text + (kind.maxCount >= 1000 ? " /" : "/") + Utility::ToMoneyNum(kind.maxCount);
}

const Picture* GetGradeFrame(const ResourceItem& item) {
  const Picture* own = item.spriteGrade.Get();
  return own ? own : GlobalData::Get().GetGradeSprite(item.grade);
}

const Picture* GetIcon(const ResourceItem& item) {
  const Picture* own = item.sprite.Get();
  return own ? own : GlobalData::Get().spriteItemUnknown;
}

void Cell_Item::Created() {
  if (!bt) return;
  // Listens to the release and not to onClick, so that IsHeard tells whether a screen handles the
  // click. It is asked at each release, so a listener added later counts too. Explain relies on
  // resItem being set, which is checked here.
  bt->onButtonReleased.Add(this, [this](bool inside) {
    if (inside && showTooltip && resItem && bt->IsInteractable() && !bt->onClick.IsHeard()) Explain();
  });
}

void Cell_Item::Explain() { rewardItem ? Popup_ItemTooltip::Show(*rewardItem) : Popup_ItemTooltip::Show(resItem->id); }

// --- what it shows

Cell_Item& Cell_Item::Refresh(const ResourceItem* kind) {
  titem = rewardItem = nullptr;
  resItem = kind;
  DrawKind();
  return *this;
}

Cell_Item& Cell_Item::Refresh(const ItemPtr& item) {
  titem = item;
  rewardItem = nullptr;
  // A record of an unknown kind looks like an empty cell, though titem still holds it.
  resItem = titem ? GetData(*titem) : nullptr;
  DrawKind();
  if (resItem) DrawOwned();
  return *this;
}

Cell_Item& Cell_Item::Refresh(const network::TItem& item) {
  // Copies the record, so the cell does not depend on the caller's staying alive.
  return Refresh(std::make_shared<const network::TItem>(item));
}

// Must work without a kind, and empties level and count because DrawOwned may not follow.
void Cell_Item::DrawKind() {
  goEmpty->SetActive(!resItem);
  goNotEmpty->SetActive(resItem);
  imgIcon->SetPicture(resItem ? GetIcon(*resItem) : nullptr);
  imgGrade->SetPicture(resItem ? GetGradeFrame(*resItem) : nullptr);
  txtName->SetText(resItem ? resItem->name : "");
  txtDesc->SetText(resItem ? resItem->desc : "");
  if (txtGrade) txtGrade->SetText(resItem ? L(fmt::format("Grade_{}", resItem->grade)) : "");
  txtCount->node->SetActive(!hideCount);
  RefreshLevelText("").RefreshCountText("");
}

void Cell_Item::DrawOwned() {
  RefreshLevelText(fmt::format("Lv.{}", titem->level()));
  RefreshCountText(CountText(*resItem, GetItemCount(*titem)));
}

Cell_Item& Cell_Item::RefreshForTama(const ItemPtr& tama) {
  node->SetActive(bool(tama));
  // Refresh writes "Lv.3" first, which this replaces with "+2"; level 1 leaves it blank.
  return Refresh(tama).RefreshLevelText(tama && tama->level() > 1 ? fmt::format("+{}", tama->level() - 1) : "");
}

Cell_Item& Cell_Item::RefreshForOrb(const ItemPtr& orb) {
  node->SetActive(bool(orb));
  Refresh(orb);
  return ShowSpecial(resItem && resItem->isSpecial).ShowMark("Extracted", orb && orb->level() > 2);
}

Cell_Item* Cell_Item::InitToReward(const Reward& reward) {
  Refresh(ResourceItem::Get(reward.dataID));
  if (!resItem) return nullptr;
  // Has to follow Refresh, which clears rewardItem. titem stays null, so the cell counts as
  // showing a kind.
  rewardItem = reward.item;
  if (reward.sprite) imgIcon->SetPicture(reward.sprite);
  return &RefreshCountText(reward.countText);
}

Cell_Item* Cell_Item::CloneToReward(const Reward& reward) const {
  // The kind is checked before cloning, so an unknown ID leaves no stray node behind.
  return ResourceItem::Get(reward.dataID) ? node->Clone()->Get<Cell_Item>()->InitToReward(reward) : nullptr;
}

Cell_Item& Cell_Item::RefreshLevelText(std::string_view text) {
  txtLevel->SetText(text);
  return *this;
}

Cell_Item& Cell_Item::RefreshCountText(std::string_view text) {
  txtCount->SetText(text);
  return *this;
}

Cell_Item& Cell_Item::ShowMark(std::string_view name, bool on) {
  if (Node* mark = node->Find(name)) mark->SetActive(on);
  return *this;
}
