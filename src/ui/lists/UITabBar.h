#pragma once
// A row of tabs, one of them selected. On the node of a ScrollRectEx it keeps that one in view.
//
//   <Tabs name="Bar"><Tab text="Items" pageObjects="Items"/><Tab text="Gear" pageObjects="Gear"/></Tabs>
//
//   bar->onChanged.Set(this, [this] { Refresh(); });       // reads bar->Selected()
#include <algorithm>
#include <map>

#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

// What a component on a page, or below it, inherits to hear that the page's tab was selected.
class IUITabBarPage {
 public:
  virtual void OnTabEnabled() = 0;
  static void Tell(Node& page);  // the first one there

 protected:
  ~IUITabBarPage() = default;
};

class UITabElement : public AnimatedButton {
  FIELDS(AnimatedButton, label, pageObjects, lockedObjects)
 public:
  Maybe<Label> label;
  std::vector<Ref<Node>> pageObjects;    // shown while it is selected; tabs may share them
  std::vector<Ref<Node>> lockedObjects;  // shown while it is locked

 protected:
  void HandleClick(bool isAutomatic) override;
  void Refresh() override;
  std::string_view State() const override;

 private:
  friend class UITabBar;
  bool isSelected = false;
};

class UITabBar : public Component {
  FIELDS(Component, defaultSet, saveSelectedKey, hidesAlone, marker, markerSeconds, markerEase, onChanged)
 public:
  int defaultSet = 0;
  std::string saveSelectedKey;  // keeps the selection from run to run under this name
  bool hidesAlone = false;      // is not seen while it has fewer than two tabs
  Maybe<Node> marker;           // slides to the selected tab and takes its size; it floats among the tabs
  float markerSeconds = 0.234f;
  Ease markerEase = Ease::OutQuad;

  // After each selection, by the player or by code. A listener may select another tab, or the one before.
  Event<> onChanged;

  // All of this works before the bar is first shown, as on a hidden page.
  int Selected() { return SetUp(), selected; }
  int PrevSelected() const { return prevSelected; }
  void SetSelected(int index);  // the nearest there is; a locked tab refuses as if it were tapped
  void RefreshTab() { SetSelected(Selected()); }
  void Refresh();                  // draws tabs and pages
  bool SelectSilently(int index);  // false when it was refused
  void Reset();                    // selects the stored tab, else the default one

  // As many tabs as `count`, made from the first one. Fill them, then Reset.
  void AllocateTabs(int count);
  int Count() { return SetUp(), int(tabs.size()); }
  Maybe<UITabElement> GetTab(int index);
  Maybe<UITabElement> GetCurrentTabElement() { return GetTab(Selected()); }
  void BadgeActive(int index, bool isActive) { GetTab(index)->SetBadges(isActive); }
  // From now on the tab calls `refused` in place of being selected.
  void SetTabLock(int index, Component* owner, std::function<void()> refused);
  void RemoveTabLock(int index);

  // Before each selection of this tab `allows` is asked, the general one before any. The first one that is set stays
  // until it is removed; those who hear of its refusals add up.
  void SetTabEnableValidator(int index, Component* owner, std::function<bool()> allows,
                             std::function<void()> refused = {});
  void AddTabDisableCallback(int index, Component* owner, std::function<void()> refused);
  void RemoveTabEnableValidator(int index);
  void SetTabEnableGeneralValidator(Component* owner, std::function<bool()> allows,
                                    std::function<void()> refused = {}) {
    SetTabEnableValidator(anyTab, owner, std::move(allows), std::move(refused));
  }
  void AddTabDisableGeneralCallback(Component* owner, std::function<void()> refused) {
    AddTabDisableCallback(anyTab, owner, std::move(refused));
  }

  void Created() override;
  void Follow() override;

 private:
  friend class UITabElement;
  static constexpr int anyTab = -1;
  void SetUp();
  void Choose(const UITabElement* tab);
  bool IsRefused(int index);  // and those who want to know were told
  int Stored() const;
  int Nearest(int index) { return std::clamp(index, 0, std::max(Count() - 1, 0)); }
  void ScrollToSelected();
  void SlideMarker();

  struct Place {
    Vec2 middle, size;
  };

  struct Validator {
    bool isSet = false;
    Ref<Component> owner;
    std::function<bool()> allows;
    Event<> refused;
  };

  Ref<Node> firstTab;
  std::map<int, Validator> validators;  // by tab
  bool wasSelected = false;             // by anybody
  std::vector<Ref<UITabElement>> tabs;
  int selected = 0, prevSelected = 0;
  Place markerNow, markerBefore;
  float markerWay = 1;  // the share that it has gone
  Tween sliding;
};

// The names by which screens know tab bars.
using UITabBar_Old = UITabBar;
using UITabBarEx = UITabBar;
