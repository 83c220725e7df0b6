#pragma once
// A screen about one item of the bag, opened as "SCREEN:ID". It follows the item, and closes when that is gone.
#include "items/cells/Cell_Item.h"
#include "ui/UIPopup.h"
#include "ui/texts/TextTimeLeft.h"

class OwnedItemScreen : public UIPopup {
  FIELDS(UIPopup, cell, txtName, txtDesc, txtTimeLeft)
  ACTIONS(OnDump)
 public:
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void HandleEvent(const GameEvent& event) override;
  void Refresh() final;

 protected:
  virtual void Draw() {}  // what the screen shows besides cell, name, description and time left
  bool IsExpired() const;
  // Nothing happens while another use is out, and a refusal is not announced. A choice ends with the reply.
  void Use(int count, std::optional<int> choice = {});
  void Open(std::string_view screen);  // another one about this item

  ItemPtr titem;
  const ResourceItem* resItem = nullptr;

 private:
  void OnDump() { Open("Popup_ItemDump"); }

  Maybe<Cell_Item> cell;
  Maybe<Label> txtName, txtDesc;
  Maybe<TextTimeLeft> txtTimeLeft;
  int64_t itemID = 0;
};
