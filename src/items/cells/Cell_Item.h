#pragma once
// An item on a screen: its icon in the frame of its grade, with level and count.
//
//   <Cell_Item name="Prize"/>  168       <SmallItemCell/>  112       <ItemRow/>  a list row, with name and description
//
//   cellPrize->Refresh(me->GetItem(id));              one that is owned; null shows the empty cell
//   cellPrize->Refresh(ResourceItem::Get(dataID));    a kind of item
//   cellPrize->InitToReward({dataID, 500});           something to get, see Reward.h
//   cell.Refresh(item).ShowSelected(isChosen).ShowEquipped(IsWorn(*item));
//
// A tap explains the item, unless somebody listens to the cell's click: onClick="OnPrize", `bt->onClick`, or a table.
// In a layout of your own the class takes the elements that it finds by the names of its fields, and needs none.
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "items/cells/Reward.h"
#include "ui/controls/AnimatedButton.h"

class Cell_Item : public Component {
  FIELDS(Component, bt, imgIcon, imgGrade, txtCount, txtName, txtDesc, txtLevel, txtGrade, goEmpty, goNotEmpty,
         hideCount, showTooltip)
 public:
  ItemPtr titem;  // null while it shows only a kind
  const ResourceItem* resItem = nullptr;

  Cell_Item& Refresh(const ItemPtr& item);
  Cell_Item& Refresh(const network::TItem& item);
  Cell_Item& Refresh(const ResourceItem* kind);
  Cell_Item& Refresh(std::nullptr_t) { return Refresh(ItemPtr()); }
  // These hide the whole cell when there is no item.
  Cell_Item& RefreshForTama(const ItemPtr& tama);
  Cell_Item& RefreshForOrb(const ItemPtr& orb);

  Cell_Item* InitToReward(const Reward& reward);         // null, and the cell is empty, for an unknown item
  Cell_Item* CloneToReward(const Reward& reward) const;  // one more beside this template; none for an unknown item

  // After a Refresh, which writes its own
  Cell_Item& RefreshLevelText(std::string_view text);
  Cell_Item& RefreshCountText(std::string_view text);

  // --- Marks. A Refresh leaves them as they are.
  Cell_Item& ShowSelected(bool on) { return ShowMark("Selected", on); }
  Cell_Item& ShowEquipped(bool on) { return ShowMark("Equipped", on); }
  Cell_Item& ShowDimmed(bool on) { return ShowMark("Dimmed", on); }
  Cell_Item& ShowLocked(bool on) { return ShowMark("Lock", on); }
  Cell_Item& ShowNew(bool on) { return ShowMark("New", on); }
  Cell_Item& ShowSpecial(bool on) { return ShowMark("Special", on); }
  Cell_Item& ShowTaken(bool on) { return ShowMark("Taken", on); }  // a reward: dimmed, under a large check

  Maybe<AnimatedButton> bt;
  Maybe<Image> imgIcon, imgGrade;
  Maybe<Label> txtCount, txtName, txtDesc, txtLevel, txtGrade;
  Maybe<Node> goEmpty, goNotEmpty;
  bool hideCount = false;
  bool showTooltip = true;

  void Created() override;

 protected:
  // For cells that show more: each Refresh calls the first, also without a kind, and then for an owned item the second.
  virtual void DrawKind();
  virtual void DrawOwned();
  virtual void Explain();

  Cell_Item& ShowMark(std::string_view name, bool on);

  ItemPtr rewardItem;
};

// Its own, else that of its grade.
const Picture* GetGradeFrame(const ResourceItem& item);
// Its own, else a question mark.
const Picture* GetIcon(const ResourceItem& item);
