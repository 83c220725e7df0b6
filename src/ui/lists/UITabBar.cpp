/*
 * Keeps one tab of a bar selected, with its pages shown and a marker over it. A tap goes from the
 * tab's HandleClick to Choose and SetSelected; SelectSilently asks IsRefused, stores the choice,
 * redraws and tells the pages, after which SetSelected calls onChanged. SetUp collects the tabs at
 * the first need, be it Created or AllocateTabs. SlideMarker merely starts the run of `markerWay`,
 * and Follow places the marker from it.
 */
#include "ui/lists/UITabBar.h"

#include <algorithm>

#include "engine/controls/ScrollRectEx.h"
#include "engine/storage/PreferenceStore.h"
#include "ui/Nodes.h"

REGISTER(UITabElement)
REGISTER(UITabBar)

void IUITabBarPage::Tell(Node& page) {
  for (Component* component : page.AllInChildren<Component>()) {
    auto* listener = dynamic_cast<IUITabBarPage*>(component);
    if (!listener) continue;
    Guard(component->TypeName(), "OnTabEnabled", [&] { listener->OnTabEnabled(); });
    return;
  }
}

// --- a tab

void UITabElement::HandleClick(bool isAutomatic) {
  if (isSelected) return;
  // A locked tab answers with its refusal and skips the normal click, so the bar does not learn of
  // the tap.
  if (IsLocked()) return onClickDisabled();
  AnimatedButton::HandleClick(isAutomatic);
  auto* bar = node->GetInParents<UITabBar>();
  if (bar && IsInteractable()) bar->Choose(this);
}

std::string_view UITabElement::State() const { return isSelected ? "on" : AnimatedButton::State(); }

void UITabElement::Refresh() {
  AnimatedButton::Refresh();
  for (const Ref<Node>& object : lockedObjects) {
    if (object) object->SetActive(IsLocked());
  }
}

// --- the bar

void UITabBar::Created() {
  SetUp();
  if (!wasSelected) selected = prevSelected = Nearest(Stored());  // tabs may have come since
  Refresh();
}

void UITabBar::SetUp() {
  // `firstTab` marks the work as done. Without tabs it stays empty, so a later call looks again.
  if (firstTab) return;
  for (UITabElement* tab : node->AllInChildren<UITabElement>()) tabs.push_back(tab);
  if (tabs.empty()) return;
  firstTab = tabs.front()->node;
  selected = prevSelected = Nearest(Stored());  // more tabs may come, so this is not what the player has chosen
}

void UITabBar::AllocateTabs(int count) {
  SetUp();
  if (!firstTab) return;
  tabs.clear();
  for (Node* cell : Utility::GetRecycleChildren(firstTab.Get(), count, nullptr, true)) {
    if (auto* tab = cell->Get<UITabElement>()) tabs.push_back(tab);
  }
  // With fewer tabs the old selection may be past the end. It is moved without calling onChanged
  // or storing it.
  selected = Nearest(selected);
  Refresh();
}

Maybe<UITabElement> UITabBar::GetTab(int index) {
  return index >= 0 && index < Count() ? tabs[size_t(index)].Get() : nullptr;
}

void UITabBar::SetTabLock(int index, Component* owner, std::function<void()> refused) {
  GetTab(index)->SetOnClickDisabled(owner, std::move(refused));
  GetTab(index)->SetLocked(true);
}

void UITabBar::RemoveTabLock(int index) {
  GetTab(index)->SetLocked(false);
  RemoveTabEnableValidator(index);
}

void UITabBar::SetTabEnableValidator(int index, Component* owner, std::function<bool()> allows,
                                     std::function<void()> refused) {
  Validator& validator = validators[index];
  // The first rule stays until it is removed; a later one for the same tab just adds its
  // `refused`.
  if (!std::exchange(validator.isSet, true)) validator.owner = owner, validator.allows = std::move(allows);
  if (refused) AddTabDisableCallback(index, owner, std::move(refused));
}

void UITabBar::AddTabDisableCallback(int index, Component* owner, std::function<void()> refused) {
  validators[index].isSet = true;
  validators[index].refused.Add(owner, std::move(refused));
}

// The entry stays: this may be called by one who hears of a refusal.
void UITabBar::RemoveTabEnableValidator(int index) {
  validators[index].isSet = false;
  validators[index].allows = {};
  validators[index].refused.Clear();
}

// Asks the rule for any tab first, then that of this tab, then the lock. A refusal runs its
// callbacks here, so this is asked once per selection.
bool UITabBar::IsRefused(int index) {
  for (int which : {anyTab, index}) {
    auto found = validators.find(which);
    if (found == validators.end() || !found->second.owner) continue;
    // A copy, since the function may remove its own rule while it runs.
    if (auto allows = found->second.allows; !allows || allows()) continue;
    found->second.refused();
    return true;
  }
  Maybe<UITabElement> tab = GetTab(index);
  if (!tab || !tab->IsLocked()) return false;
  tab->onClickDisabled();
  return true;
}

// --- the selection

int UITabBar::Stored() const {
  return saveSelectedKey.empty() ? defaultSet : int(Preferences().GetInt(saveSelectedKey, defaultSet));
}

void UITabBar::Reset() {
  SetSelected(Stored());
  sliding.Stop(true);
}

void UITabBar::Choose(const UITabElement* tab) {
  auto chosen = std::ranges::find(tabs, tab, &Ref<UITabElement>::Get);
  if (chosen != tabs.end()) SetSelected(int(chosen - tabs.begin()));
}

void UITabBar::SetSelected(int index) {
  if (SelectSilently(index)) onChanged();
}

bool UITabBar::SelectSilently(int index) {
  if (IsRefused(Nearest(index))) return false;
  wasSelected = true;
  prevSelected = selected;
  selected = Nearest(index);
  if (!saveSelectedKey.empty()) {
    Preferences().SetInt(saveSelectedKey, selected);
    Preferences().Flush();
  }
  Refresh();
  ScrollToSelected();
  SlideMarker();
  // A copy, since a page that hears may select another tab or have the tabs made anew.
  for (const Ref<Node>& page : std::vector(GetTab(selected)->pageObjects)) {
    if (page) IUITabBarPage::Tell(*page);
  }
  return true;
}

void UITabBar::SlideMarker() {
  if (!marker || markerNow.size == Vec2{}) return;  // it was never seen
  sliding.Stop();
  // Starts from where the marker is seen now, so a slide cut short goes on without a jump.
  markerBefore = markerNow;
  sliding = Animate(this, 0, 1, markerSeconds, [this](float way) { markerWay = way; });
  sliding.SetEase(markerEase).SetRealTime();
}

void UITabBar::Refresh() {
  std::vector<Ref<Node>> pages;
  if (auto tab = GetTab(selected)) pages = tab->pageObjects;
  for (const Ref<UITabElement>& tab : tabs) {
    if (!tab) continue;
    tab->isSelected = tab == GetTab(selected);
    tab->Refresh();
    for (const Ref<Node>& page : tab->pageObjects) {
      // A page that the selected tab shares with this one is left on, so it is not switched off
      // and on again.
      if (page && std::ranges::count(pages, page) == 0) page->SetActive(false);
    }
  }
  for (const Ref<Node>& page : pages) {
    if (page) page->SetActive(true);
  }
  if (hidesAlone) node->SetActive(Count() > 1);
}

void UITabBar::ScrollToSelected() {
  auto* strip = node->Get<ScrollRectEx>();
  Maybe<UITabElement> tab = GetTab(selected);
  if (!strip || !tab) return;
  float from = strip->Position().x;
  // ScrollTo jumps, which gives the goal; the strip is put back at once and then moved there in
  // time.
  strip->ScrollTo(*tab->node);
  float to = strip->Position().x;
  strip->SetHorizontalPosition(from);
  Animate(this, from, to, markerSeconds, [strip](float x) { strip->SetHorizontalPosition(x); }).SetRealTime();
}

void UITabBar::Follow() {
  Maybe<UITabElement> tab = GetTab(selected);
  if (!marker || !tab) return;
  Rect area = tab->node->LaidRect();
  Place there{tab->node->LocalMatrix() * area.Center(), area.Size()};
  // At `markerWay` 0.25 a marker on its way from 100 to 300 stands at 150. The goal is read anew,
  // so a tab that moves meanwhile is followed.
  markerNow = {Lerp(markerBefore.middle, there.middle, markerWay), Lerp(markerBefore.size, there.size, markerWay)};
  marker->SetSize(markerNow.size);
  marker->SetPosition(markerNow.middle - marker->Parent()->LaidRect().Center());
}
