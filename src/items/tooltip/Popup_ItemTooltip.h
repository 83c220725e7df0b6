#pragma once
// Explains one thing until the player presses elsewhere. Item cells open it by themselves; anything else does so:
//
//   Popup_ItemTooltip::Show(item);                      // an owned item, a data id or a buff
//   Popup_ItemTooltip::Show(L("Clan_Level"), L("Clan_Level_Help"));
//   Popup_ItemTooltip::Show(name, text, {{coin->sprite.Get(), "500"}});    // with a row of pictures
//
// It stands above the finger, above `mousePt`, or at `canvasPt`, all in canvas units. There is never more than one. The
// result tests false when there is nothing to explain. Every `type` shows the same so far, and no `callback` is called.
// Files open it by the link "Popup_ItemTooltip:DATAID".
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/ServerMoment.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/frame/Routine.h"
#include "net/messages/Names.h"
#include "ui/UIPopup.h"

struct ItemTooltip_Cell {
  const Picture* sprite;
  std::string text;
};

ENUM(TooltipBackgroundType, BLACK, CELL_BROWN)  // night, or paper

class Popup_ItemTooltip : public UIPopup {
  FIELDS(UIPopup, background, txtName, txtDesc, txtRest, panelCells, goCell)
  ACTIONS(OnUse)
 public:
  using Opened = Ref<Popup_ItemTooltip>;
  using Point = std::optional<Vec2>;
  using Callback = std::function<void()>;
  enum class Type { MINE, BUY, SELL, UNKNOWN, SELECT };
  static Opened Show(const network::TItem& item, Point mousePt = {}, Point canvasPt = {}, Type type = Type::UNKNOWN,
                     const Callback& callback = {}, TooltipBackgroundType bgImageType = TooltipBackgroundType::BLACK);
  static Opened Show(int itemID, Point mousePt = {}, Point canvasPt = {}, Type type = Type::UNKNOWN,
                     const Callback& callback = {}, TooltipBackgroundType bgImageType = TooltipBackgroundType::BLACK);
  static Opened Show(const network::TBuff& buff, Point mousePt = {}, Point canvasPt = {}, Type type = Type::UNKNOWN,
                     const Callback& callback = {});
  static Opened Show(std::string_view name, std::string_view desc, const std::vector<ItemTooltip_Cell>& cells = {},
                     Point mousePt = {});

  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void Created() override;
  void Update() override;
  void Resized() override { Run(Relayout(2)); }  // the phone was turned

 private:
  static Opened Open(Point mousePt, Point canvasPt);
  Routine Relayout(int frames = 1);
  void Place();
  void ShowItem(const network::TItem& item);
  void ShowBuff(const network::TBuff& buff);
  void ShowTimeLeft();
  void ShowWords(std::string_view name, std::string_view desc);
  void OnUse();  // for a button that a layout may add

  Ref<Surface> background;
  Ref<Label> txtName, txtDesc, txtRest;
  Ref<Node> panelCells;
  Ref<Node> goCell;  // the template

  Vec2 place;
  int64_t itemID = 0;  // the player's record, for an item that is owned
  std::string itemName;
  ServerMoment buffEnd;
};
