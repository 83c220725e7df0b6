#pragma once
// One piece of equipment: its head with the lock and the repair strip, and a tab each for its stats, its upgrade and
// its tama.
#include "core/Format.h"
#include "engine/controls/CustomToggle.h"
#include "features/equipment/Equipment.h"
#include "features/equipment/parts/Parts.h"
#include "items/ItemScreen.h"
#include "shell/Ask.h"
#include "ui/lists/UITabBarEx.h"

class Popup_EquipmentInfo;

class EquipmentTab : public Component {
  FIELDS(Component)
 public:
  virtual void Refresh() {}

 protected:
  Popup_EquipmentInfo& Screen() const;
};

ENUM(EquipmentInfoTab, TAB_INDEX_STAT, TAB_INDEX_UPGRADE, TAB_INDEX_TAMA)

class Popup_EquipmentInfo : public ItemScreen {
  FIELDS(ItemScreen, stage, overlay, tabBar, goFrame, goGoods, toggleLock, txtTimeLeft, panelRepair,
         panelDurabilityAlert, cellRepairItem)
  ACTIONS(OnLock)
 public:
  using enum EquipmentInfoTab;

  void Initialize(const ItemPtr& item, EquipmentMode mode, OwnedCall<> registered = {});
  void InitializeUsingToken(const std::vector<std::string>& tokens) override;
  void HandleEvent(const GameEvent& event) override;
  const ItemPtr& Item() const override { return shown ? shown : ItemScreen::Item(); }

  // --- For its tabs
  bool IsOwnersView() const { return mode == EquipmentMode::DEFAULT; }
  EquipmentMode mode = EquipmentMode::DEFAULT;
  OwnedCall<> registered;
  Ref<GearStage> stage;
  Ref<BusyOverlay> overlay;
  Ref<UITabBarEx> tabBar;

 private:
  void Draw() override;
  bool NeedsItem() const override { return !shown; }
  bool IsBusy() const override { return ItemScreen::IsBusy() || (isRepairing && IsAsking(this)); }
  void OnLock(bool isLocked);
  void RefreshTimeLeft();
  void RefreshRepairStrip();
  void LockTab(EquipmentInfoTab tab, const std::string& reason);  // "" unlocks it
  void OnClickRepairItem(const ResourceItem& material, AnimatedButton& button);
  void OnReleaseRepairItem(int dataID, bool isInside);

  Ref<Node> goFrame, goGoods, panelRepair, panelDurabilityAlert, cellRepairItem;
  Ref<CustomToggle> toggleLock;
  Ref<Label> txtTimeLeft;
  ItemPtr shown;                          // what is only looked at, since it may be somebody else's
  int heldMaterialID = 0, heldCount = 0;  // what the press on the repair strip has counted up
  bool isRepairing = false;               // with that; the screen shows it until the reply
  std::vector<int> repairKinds;           // on the strip
};

inline Popup_EquipmentInfo& EquipmentTab::Screen() const { return *node->GetInParents<Popup_EquipmentInfo>(); }
