#pragma once
// A screen about one item of the player's, opened as "SCREEN:ID". It is drawn again when that has changed, though not
// while `blockHide` is set, and closes when the item is gone. Whatever still runs by then finds the item as it was.
#include "shell/player/MyPlayer.h"
#include "ui/UIPopup.h"

class ItemScreen : public UIPopup {
  FIELDS(UIPopup)
  REDRAWS_ON(MY_PLAYER_UPDATED, EDGE_SERVER_LOGINED, LOCKED_EQUIPMENT_UPDATED)
 public:
  int64_t itemID = 0;
  virtual const ItemPtr& Item() const;  // as it is now
  const ResourceItem& Row() const { return *GetData(*Item()); }
  bool HasItem() const;
  bool IsExpired() const;

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Refresh() final;

 protected:
  bool needsOptions = true;  // a link may name any item, and only gear, pets and skins have some
  virtual void Draw() {}
  virtual bool NeedsItem() const { return true; }
  bool IsBusy() const override { return blockHide; }

 private:
  mutable ItemPtr latest;
};
