/*
 * Keeps one tab of a row selected, shows its pages and lets a handle slide to it. A tap goes from
 * the tab through Tapped to the OnClick of the row's kind; in UITabBar_Old that leads to Select.
 * There validators and locks may refuse before anything changes; otherwise the index is kept,
 * pages are told, and tabs, scrolling and handle follow. Tabs are gathered on first use, so calls
 * made before Created find them too.
 */
#include "ui/lists/TabRow.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/storage/PreferenceStore.h"
#include "ui/Nodes.h"
#include "ui/lists/UITabBar.h"
#include "ui/lists/UITabBarEx.h"
#include "ui/lists/UITabBar_Old.h"

REGISTER(UITabElement)
REGISTER(UITabBar_Old)
REGISTER(UITabBarEx)
REGISTER(UITabBar)

void IUITabBarPage::Tell(Node& page, bool orBelow) {
  // Goes through all components, since a listener need not be the first on its node, and stops
  // after telling one.
  for (Component* component : page.AllInChildren<Component>()) {
    auto* listener = dynamic_cast<IUITabBarPage*>(component);
    if (!listener || (!orBelow && component->node != &page)) continue;
    Guard(component->TypeName(), "OnTabEnabled", [&] { listener->OnTabEnabled(); });
    return;
  }
}

// --- a tab

void UITabElement::SelectElement(bool select) {
  isSelected = select;
  Refresh();
}

void UITabElement::HandleClick(bool isAutomatic) {
  if (isSelected) return;
  AnimatedButton::HandleClick(isAutomatic);
  auto* bar = node->GetInParents<TabRow>();
  if (bar && IsInteractable()) bar->Tapped(this);
}

std::string_view UITabElement::State() const { return isSelected ? "on" : AnimatedButton::State(); }

void UITabElement::Refresh() {
  AnimatedButton::Refresh();
  auto* bar = node->GetInParents<TabRow>();
  for (const Ref<Node>& object : lockedObjects) {
    auto locks = [&](const Ref<UITabElement>& tab) {
      return tab && tab->IsLocked() && std::ranges::count(tab->lockedObjects, object) > 0;
    };
    // The other tabs are asked as well: if A is open and B locked and both name this object,
    // refreshing A must not hide it.
    if (object) object->SetActive(IsLocked() || (bar && std::ranges::any_of(bar->tabs, locks)));
  }
}

// --- the tabs of a bar

void TabRow::Created() {
  SetUp();
  // If 3 is stored and only the template existed at SetUp, that gave 0; after Recycle made five
  // tabs, this gives 3.
  if (!wasSelected) selected = Nearest(StoredTab());  // tabs may have come since
  Refresh();
}

void TabRow::SetUp() {
  if (isSetUp) return;
  for (UITabElement* tab : node->AllInChildren<UITabElement>()) tabs.push_back(tab);
  // An empty row isn't marked as set up, so the next call looks for tabs again.
  if (tabs.empty()) return;
  // Must come before Nearest, which calls Count and so SetUp again.
  isSetUp = true;
  if (!goTabButton) goTabButton = tabs.front()->node;
  selected = Nearest(StoredTab());  // more tabs may come, so this is not what the player has chosen
}

bool TabRow::Recycle(int count, const FillTab& fill) {
  SetUp();
  if (!goTabButton) return false;
  // SetUp leaves this unset when it found no tabs; a later Count would then gather the new ones a
  // second time.
  isSetUp = true;
  PlaceHandle();
  const size_t before = tabs.size();
  tabs.clear();
  for (Node* cell : Utility::GetRecycleChildren(goTabButton.Get(), count, {.useTemplateCell = true})) {
    if (auto* tab = cell->Get<UITabElement>())
      tabs.push_back(tab);
    else
      LogError("No AnimatedButton component found in {}", cell->name);
  }
  for (int i = 0; fill && i < int(tabs.size()); i++) fill(*tabs[size_t(i)], i);
  // With 4 selected and three tabs left this gives 2; without tabs it gives 0.
  selected = Nearest(selected);
  Refresh();
  return tabs.size() != before;
}

int TabRow::IndexOf(TabKey tab) {
  SetUp();
  // A bare number comes back unchecked, also -1 for the general validator; callers test the range
  // themselves.
  if (tab.value.empty()) return tab.index;
  const auto found = std::ranges::find(tabs, tab.value, &UITabElement::value);
  if (found == tabs.end()) ThrowMissing("tab " + std::string(tab.value) + " of " + node->name);
  return int(found - tabs.begin());
}

Maybe<UITabElement> TabRow::GetTab(TabKey tab) {
  const int index = IndexOf(tab);
  return index >= 0 && index < Count() ? tabs[size_t(index)].Get() : nullptr;
}

void TabRow::SetTabLock(Component* owner, TabKey tab, bool locked, std::function<void()> refused) {
  const int index = IndexOf(tab);
  // Unlocking drops the tab's validator along with the callbacks, not just what was added by
  // locking.
  if (!locked) RemoveTabEnableValidator(index);
  if (locked && refused) validators[index].refused.Add(owner, std::move(refused));
  GetTab(index)->SetLocked(locked);
}

void TabRow::SetTabEnableValidator(Component* owner, TabKey tab, std::function<bool()> allows,
                                   std::function<void()> refused) {
  Validator& validator = validators[IndexOf(tab)];
  // A second caller's `allows` is dropped while one is set, yet its `refused` is still added
  // below.
  if (!std::exchange(validator.isSet, true)) validator.owner = owner, validator.allows = std::move(allows);
  if (refused) AddTabDisableCallback(owner, tab, std::move(refused));
}

void TabRow::AddTabDisableCallback(Component* owner, TabKey tab, std::function<void()> refused) {
  Validator& validator = validators[IndexOf(tab)];
  validator.isSet = true;
  validator.refused.Add(owner, std::move(refused));
}

// The entry stays: this may be called by one who hears of a refusal.
void TabRow::RemoveTabEnableValidator(TabKey tab) {
  Validator& validator = validators[IndexOf(tab)];
  validator.isSet = false;
  // The owner may stay: IsRefused passes over an entry without `allows`.
  validator.allows = {};
  validator.refused.Clear();
}

bool TabRow::IsRefused(int index) {
  for (int which : {anyTab, index}) {
    auto found = validators.find(which);
    if (found == validators.end() || !found->second.owner) continue;
    // Asks a copy, because the function may remove its own validator while it runs.
    if (auto allows = found->second.allows; !allows || allows()) continue;
    found->second.refused();
    return true;
  }
  // A lock counts only after both validators agreed, so one attempt is reported once.
  if (Maybe<UITabElement> tab = GetTab(index); !tab || !tab->IsLocked()) return false;
  validators[index].refused();
  return true;
}

// --- the selection

int TabRow::StoredTab() const {
  const std::string key = PrefsKey();
  return key.empty() ? DefaultTab() : int(Preferences().GetInt(key, DefaultTab()));
}

void TabRow::Tapped(const UITabElement* tab) {
  auto tapped = std::ranges::find(tabs, tab, &Ref<UITabElement>::Get);
  if (tapped != tabs.end()) OnClick(int(tapped - tabs.begin()));
}

bool TabRow::Select(int index, bool slides) {
  // Comes first, so that a refused tab leaves selection, preferences and pages untouched.
  if (IsRefused(index)) return false;
  wasSelected = true;
  prevSelected = selected;
  selected = index;
  if (const std::string key = PrefsKey(); !key.empty()) {
    Preferences().SetInt(key, selected);
    Preferences().Flush();
  }
  if (TellsPages()) {
    // Goes through a copy, as a listener may change the tab's pages. They hear of it before
    // Refresh shows them, with `selected` already new.
    for (const Ref<Node>& page : std::vector(GetTab(selected)->pageObjects)) {
      if (page) IUITabBarPage::Tell(*page, false);
    }
  }
  Refresh();
  ScrollToSelected();
  SlideHandle(slides);
  return true;
}

void TabRow::SlideHandle(bool slides) {
  sliding.Finish();
  if (!useTabHandle || !rtTabHandle || handleNow.size == Vec2{} || !slides) return;  // it was not seen there
  // Starts from where the handle was last drawn. The animation only moves `handleWay`;
  // OnChangedTabLayout turns that into a place.
  handleBefore = handleNow;
  sliding = Animate(this, 0, 1, tabHandleMoveDuration, [this](float way) { handleWay = way; });
  sliding.SetEase(tabHandleMoveEase).SetRealTime();
}

void TabRow::Refresh() {
  std::vector<Ref<Node>> pages;
  if (auto tab = GetTab(selected)) pages = tab->pageObjects;
  for (const Ref<UITabElement>& tab : tabs) {
    if (!tab) continue;
    tab->SelectElement(tab == GetTab(selected));
    for (const Ref<Node>& page : tab->pageObjects) {
      // A page that the selected tab shares is skipped, so it isn't switched off and on again. The
      // others are hidden before any is shown.
      if (page && std::ranges::count(pages, page) == 0) page->SetActive(false);
    }
  }
  for (const Ref<Node>& page : pages) {
    if (page) page->SetActive(true);
  }
}

// Only as far as it takes to see the whole tab, beside the fades of EdgeFades.
void TabRow::ScrollToSelected() {
  auto* strip = node->Get<ScrollRectEx>();
  Maybe<UITabElement> tab = GetTab(selected);
  if (!strip || !tab) return;
  const Rect view = strip->content->Parent()->GlobalRect(), now = tab->node->GlobalRect();
  constexpr float fade = 64;
  // Both are shares of the view's width. In a view of 1000 a tab of 200 has a `half` of 0.164;
  // with its centre at 950 it is brought to 0.836, so its edge ends 64 before the view's. One
  // already clear of the fades keeps its place.
  const float half = Ratio(now.width / 2 + fade, view.width), middle = Ratio(now.Center().x - view.x, view.width);
  float from = strip->Position().x;
  strip->ScrollTo(*tab->node, {std::max(std::min(middle, 1 - half), half), 0.5f});
  float to = strip->Position().x;
  // The jump above only served to learn the target; the strip goes back and is then moved there
  // gradually.
  strip->SetHorizontalPosition(from);
  Animate(this, from, to, tabHandleMoveDuration, [strip](float x) { strip->SetHorizontalPosition(x); }).SetRealTime();
}

Node* TabRow::GetHandleTargetRectTransform() {
  Maybe<UITabElement> tab = GetTab(selected);
  return tab ? tab->node : rtTabHandle.Get();
}

void TabRow::OnChangedTabLayout() {
  const Node* target = GetHandleTargetRectTransform();
  if (!useTabHandle || !rtTabHandle || target == rtTabHandle.Get()) return;
  Rect area = target->LaidRect();
  Place there{target->LocalMatrix() * area.Center(), area.Size()};
  // Half way from a middle of 100 to one of 300 this gives 200. The target is read at each layout,
  // so a tab that moves meanwhile is still met, and at 1 the handle stays on it.
  handleNow = {Lerp(handleBefore.middle, there.middle, handleWay), Lerp(handleBefore.size, there.size, handleWay)};
  rtTabHandle->SetSize(handleNow.size);
  rtTabHandle->SetPosition(handleNow.middle - rtTabHandle->Parent()->LaidRect().Center());
}

// --- what a selection is for each kind

void UITabBar_Old::OnClick(int index) {
  if (Select(Nearest(index), true)) onChanged();
}

void UITabBar_Old::Reset(bool withoutSelect) {
  if (withoutSelect) return Refresh();
  PlaceHandle();
  // Clamped, so a stored 6 selects the last of four tabs. PlaceHandle before it keeps the handle
  // from sliding in from its old place.
  if (Select(Nearest(StoredTab()), false)) onChanged();
}

void UITabBar_Old::SetLocked(Component* owner, TabKey tab, std::function<void()> callback) {
  // Unlocks first to clear earlier callbacks; they would otherwise add up, and each would hear of
  // a refusal.
  SetTabLock(tab, false);
  SetTabLock(owner, tab, true, std::move(callback));
}

void UITabBarEx::OnSelectTab(TabKey tab, TabSelection how) {
  const int index = IndexOf(tab);
  // An index out of range is ignored here, not moved to the nearest tab.
  if (index < 0 || index >= Count() || !Select(index, how.bMoveWithTween)) return;
  if (!how.silently) onTabSelected(index);
}

void UITabBarEx::Reset() { OnSelectTab(StoredTab(), {}); }

void UITabBar::OnSelectTab(int index, TabSelection how) {
  if (index < 0 || index >= Count() || !Select(index, how.bMoveWithTween)) return;
  if (!how.silently) onTabSelected(index);
}

void UITabBar::ResetTab() {
  OnSelectTab(StoredTab(), {});
  // After the selection, so a single tab still shows its pages though the bar itself is hidden.
  node->SetActive(Count() > 1);
}
