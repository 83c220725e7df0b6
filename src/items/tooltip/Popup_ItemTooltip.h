#pragma once
// Explains one thing until the player presses elsewhere. Item cells open it by themselves; anything else does so:
//
//   Popup_ItemTooltip::Show(item);                      // an owned item, a data id or a buff
//   Popup_ItemTooltip::Show(L("Clan_Level"), L("Clan_Level_Help"));
//   Popup_ItemTooltip::Show(name, text, {{coin->sprite.Get(), "500"}});    // with a row of pictures
//
// It points at the button that was just pressed, or at `target`. There is never more than one. The result tests false
// when there is nothing to explain. Files open it by the link "Popup_ItemTooltip:DATAID".
#include <string>
#include <vector>

#include "engine/elements/Tooltip.h"
#include "items/cells/Cell_Item.h"
#include "ui/UIPopup.h"

struct EffectBlock;
namespace network {
class TBuff;
class TItem;
}  // namespace network

struct ItemTooltip_Cell {
  const Picture* sprite;
  std::string text;
};

ENUM(TooltipBackgroundType, BLACK, CELL_BROWN)  // night, or paper

class Popup_ItemTooltip : public UIPopup {
  FIELDS(UIPopup, tooltip, background, goSpot, goHead, cellItem, goSign, imgSign, txtName, txtKind, txtNote, goDivider,
         goEffect, txtDesc, panelCells, goCell)
  ACTIONS(OnUse)
 public:
  using Opened = Ref<Popup_ItemTooltip>;
  static Opened Show(const network::TItem& item, const Node* target = nullptr);
  static Opened Show(int itemID, const Node* target = nullptr);
  static Opened Show(const network::TBuff& buff, const Node* target = nullptr);
  static Opened Show(std::string_view name, std::string_view desc, const std::vector<ItemTooltip_Cell>& cells = {},
                     const Node* target = nullptr);

  void SetBackground(TooltipBackgroundType type);

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Created() override;
  void Update() override;
  void Resized() override { Place(); }  // the phone was turned

 private:
  static Opened Open(const Node* target);
  void PointAt(const Node* target);
  void Place();
  void ShowItem(const network::TItem& item);
  void ShowEffects(const std::vector<EffectBlock>& blocks);
  void ShowBuff(const network::TBuff& buff);
  void ShowTimeLeft();
  void ShowWords(std::string_view name, std::string_view desc, bool hasMore = false);
  void OnUse();  // for a button that a layout may add

  Ref<Tooltip> tooltip;
  Ref<Surface> background;
  Ref<Node> goSpot;  // lies over what is explained
  Ref<Node> goHead, goSign, goDivider, panelCells;
  Ref<Node> goEffect, goCell;  // templates
  Ref<Cell_Item> cellItem;
  Ref<Image> imgSign;
  Ref<Label> txtName, txtKind, txtNote, txtDesc;

  int64_t itemID = 0;  // the player's record, for an item that is owned
  std::string itemName;
  double buffEnd = 0;  // on the world server's clock; 0: none
};
