#pragma once
// What rows of tabs have in common: the tabs, the pages that these show, what keeps one from them, and the handle.
//
//   <Tabs name="Bar"><Tab text="Items" pageObjects="Items"/><Tab text="Gear" pageObjects="Gear"/></Tabs>
//
// A screen has one of three kinds, mostly a UITabBar_Old. On the node of a ScrollRectEx it keeps the selected tab in
// view. The first selection of a bar is silent: the screen is drawn in any case.
#include <algorithm>
#include <map>

#include "engine/elements/Label.h"
#include "ui/controls/AnimatedButton.h"

// What a component on a page inherits to hear that the page's tab was selected. On a TabView it may stand below, too.
class IUITabBarPage {
 public:
  virtual void OnTabEnabled() = 0;
  static void Tell(Node& page, bool orBelow);  // the first one there

 protected:
  ~IUITabBarPage() = default;
};

class UITabElement : public AnimatedButton {
  FIELDS(AnimatedButton, value, label, pageObjects, lockedObjects)
 public:
  std::string value;  // what the code calls it: see TabKey
  Maybe<Label> label;
  std::vector<Ref<Node>> pageObjects;    // shown while it is selected; tabs may share them
  std::vector<Ref<Node>> lockedObjects;  // shown while it, or another that names them, is locked

  void SelectElement(bool select);  // a selected one has nothing to do when it is tapped
  bool IsSelected() const { return isSelected; }
  void SetBadgeActive(bool isActive) { SetBadges(isActive); }
  void OnPress(const Touch& touch) override {
    if (!isSelected) AnimatedButton::OnPress(touch);
  }

 protected:
  void HandleClick(bool isAutomatic) override;
  void Refresh() override;
  std::string_view State() const override;

 private:
  bool isSelected = false;
};

// Which tab is meant: by its place, or by the name that its layout gives it. <Tab value="HUNT"/> is Category::HUNT of
// an ENUM, wherever it stands. A number that has no name there (a link may say Category(7)) is a place.
struct TabKey {
  TabKey(int index) : index(index) {}
  template <NamedEnum E>
  TabKey(E value) : index(int(value)), value(NameOf(value)) {}

  int index = -1;
  std::string_view value;
};

struct TabSelection {
  bool bMoveWithTween = false, silently = false;
};

class TabRow : public Component {
  FIELDS(Component, goTabButton, useTabHandle, rtTabHandle, tabHandleMoveDuration, tabHandleMoveEase)
 public:
  Maybe<Node> goTabButton;  // the others are made from it; default: the first one
  bool useTabHandle = true;
  Maybe<Node> rtTabHandle;  // slides to the selected tab and takes its size; it floats among the tabs
  float tabHandleMoveDuration = 0.25f;
  Ease tabHandleMoveEase = Ease::Linear;

  // All of this works before the bar is first shown, as on a hidden page.
  int Count() { return SetUp(), int(tabs.size()); }
  Maybe<UITabElement> GetTab(TabKey tab);
  // What the selected tab is called
  template <NamedEnum E>
  E Value() {
    const std::string& name = GetTab(SelectedTab())->value;
    if (const auto value = ParseEnum<E>(name)) return *value;
    ThrowMissing("tab \"" + name + "\" of " + node->name);
  }
  Node& Page() { return *At(GetTab(SelectedTab())->pageObjects, 0); }  // the first that the selected tab shows
  const std::vector<Ref<UITabElement>>& AnimatedButtons() { return SetUp(), tabs; }  // all of them, in order
  void Refresh();                                                                    // draws tabs and pages
  virtual void OnClick(int index) = 0;                                               // as a tap does

  // A locked tab is not selected: those who gave a callback hear of it. They add up until it is unlocked.
  void SetTabLock(TabKey tab, bool locked) { SetTabLock(nullptr, tab, locked, {}); }
  void SetTabLock(Component* owner, TabKey tab, bool locked, std::function<void()> refused);

  // Before each selection of this tab `allows` is asked, the general one before any. The first one that is set stays
  // until it is removed; those who hear of its refusals add up.
  void SetTabEnableValidator(Component* owner, TabKey tab, std::function<bool()> allows,
                             std::function<void()> refused = {});
  void AddTabDisableCallback(Component* owner, TabKey tab, std::function<void()> refused);
  void RemoveTabEnableValidator(TabKey tab);
  void SetTabEnableGeneralValidator(Component* owner, std::function<bool()> allows,
                                    std::function<void()> refused = {}) {
    SetTabEnableValidator(owner, anyTab, std::move(allows), std::move(refused));
  }
  void AddTabDisableGeneralCallback(Component* owner, std::function<void()> refused) {
    AddTabDisableCallback(owner, anyTab, std::move(refused));
  }

  Node* GetHandleTargetRectTransform();  // the selected tab; the handle itself when there is none
  void OnChangedTabLayout();             // places the handle, as each layout does by itself

  void Created() override;
  void Follow() override { OnChangedTabLayout(); }

 protected:
  using FillTab = std::function<void(UITabElement& tab, int index)>;

  virtual int DefaultTab() const = 0;        // of a bar that keeps nothing
  virtual std::string PrefsKey() const = 0;  // what keeps the selection from run to run; "" for none
  virtual bool TellsPages() const { return false; }

  int SelectedTab() { return SetUp(), selected; }
  int IndexOf(TabKey tab);
  bool WasSelected() const { return wasSelected; }  // by anybody
  int StoredTab() const;
  int Nearest(int index) { return std::clamp(index, 0, std::max(Count() - 1, 0)); }
  bool Select(int index, bool slides);           // false when it was refused
  bool Recycle(int count, const FillTab& fill);  // whether there were others before
  void PlaceHandle() { handleNow = {}; }         // at once, whatever is selected until it is next drawn

  int prevSelected = 0;

 private:
  friend class UITabElement;
  static constexpr int anyTab = -1;
  void SetUp();
  void Tapped(const UITabElement* tab);
  bool IsRefused(int index);  // and those who want to know were told
  void ScrollToSelected();
  void SlideHandle(bool slides);

  struct Place {
    Vec2 middle, size;
  };

  struct Validator {
    bool isSet = false;
    Ref<Component> owner;
    std::function<bool()> allows;
    Event<> refused;
  };

  std::map<int, Validator> validators;  // by tab
  bool isSetUp = false, wasSelected = false;
  std::vector<Ref<UITabElement>> tabs;
  int selected = 0;
  Place handleNow, handleBefore;
  float handleWay = 1;  // the share that it has gone
  Tween sliding;
};
