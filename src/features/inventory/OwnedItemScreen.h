#pragma once
// A screen about one item of the bag.
#include "items/ItemScreen.h"
#include "items/cells/Cell_Item.h"
#include "ui/texts/TextTimeLeft.h"

class OwnedItemScreen : public ItemScreen {
  FIELDS(ItemScreen, cell, txtName, txtDesc, txtTimeLeft)
  ACTIONS(OnDump)
 public:
  OwnedItemScreen() { needsOptions = false; }

 protected:
  void Draw() override;
  void Use(int count, std::optional<int> choice = {});  // a refusal is not announced; a choice ends with the reply
  void Open(std::string_view screen);                   // another one about this item

  Maybe<Label> txtName;

 private:
  void OnDump() { Open("Popup_ItemDump"); }

  Maybe<Cell_Item> cell;
  Maybe<Label> txtDesc;
  Maybe<TextTimeLeft> txtTimeLeft;
};
