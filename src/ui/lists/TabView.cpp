/*
 * Lays pages side by side in a strip that scrolls, and keeps one of them selected. `first` and
 * `last` bound the pages that can be reached, and both the layout and the scroll position are
 * counted from them, so a change of either has to be followed by PlacePages. Swipes, taps and
 * calls meet in Move, which sets `selected` and tells of it; the strip itself is carried there
 * over the next frames by LateUpdate.
 */
#include "ui/lists/TabView.h"

#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/stage/Drawable.h"
#include "ui/PopupHost.h"
#include "ui/lists/TabRow.h"

REGISTER(TabView)

constexpr int middle = 2;
constexpr float flickWay = 0.03f;  // of the way from the first page to the last
constexpr double flickSeconds = 0.3;
constexpr float nearlyThere = 0.001f;
constexpr float buttonWidth = 156, selectedWidth = 246, buttonGap = 16, selectedIconScale = 1.3f, moveSeconds = 0.2f;
constexpr Color lockedIcon{0.283f, 0.283f, 0.283f};

void TabView::Created() {
  if (tabs.empty()) {
    for (Node* page : content->Children()) tabs.push_back(page);
  }
  for (const Ref<Node>& page : tabs) {
    if (page->Parent() != content.Get()) page->SetParent(content.Get());
  }
  last = std::max(int(tabs.size()) - 1, 0);
  selected = std::clamp(defaultSet, first, last);
  PlacePages();
  for (int i = 0; i < int(buttons.size()); i++) {
    if (buttons[size_t(i)]) buttons[size_t(i)]->onClick.Add(this, [this, i] { OnButton(i); });
  }
}

void TabView::Started() {
  ShowPage(float(selected));
  OnItemChanged(false);
}

void TabView::OnButton(int index) {
  if (!IsReachable(index)) return;
  PopupHost::Get().PlayClick();
  Move(index);
}

void TabView::OnItemChanged(bool animated) {
  onChanged();
  const float seconds = animated ? moveSeconds : 0;
  for (size_t i = 0; i < buttons.size(); i++) {
    if (!buttons[i]) continue;
    Node* button = buttons[i]->node;
    const bool isSelected = int(i) == selected;
    const Vec2 size{isSelected ? selectedWidth : buttonWidth, button->WantedSize().y};
    buttons[i]->SetInteractable(!isSelected);
    SizeTo(button, size, seconds).SetRealTime();
    if (i < fakes.size() && fakes[i]) SizeTo(fakes[i].Get(), size, seconds).SetRealTime();
    if (Node* icon = button->Find("Icon")) ScaleTo(icon, isSelected ? selectedIconScale : 1, seconds).SetRealTime();
  }
  // The buttons before the selected one are narrow, so the third begins at 2 * (156 + 16) = 344.
  if (slider) MoveXTo(slider.Get(), float(selected) * (buttonWidth + buttonGap), seconds).SetRealTime();
  if (animated && selected < int(tabs.size())) IUITabBarPage::Tell(*At(tabs, selected), true);
}

void TabView::Move(int index) {
  if (isLocked || !IsReachable(index) || index >= int(tabs.size())) return;
  // A swipe that falls back to the same page comes here too: onChanged is called, but nothing is
  // animated and the page is not told.
  const int before = std::exchange(selected, index);
  OnItemChanged(before != index);
}

void TabView::SetLocked(bool on) {
  horizontal = !on;
  if (on) LetGo();
  isLocked = on;
}

void TabView::SetLockMode(int mode) {
  if (std::exchange(lockMode, mode) != mode) Refresh();
}

void TabView::Refresh() {
  const int end = std::max(int(tabs.size()) - 1, 0);
  // Of five pages, mode 1 leaves 2 to 2, mode 2 leaves 1 to 2, and the others 0 to 4.
  first = lockMode == 1 ? middle : lockMode == 2 ? middle - 1 : 0;
  last = lockMode == 1 || lockMode == 2 ? middle : end;
  PlacePages();
  for (int i = 0; i < int(buttons.size()); i++) {
    if (!buttons[size_t(i)]) continue;
    Node* button = buttons[size_t(i)]->node;
    if (Drawable* icon = button->Find<Drawable>("Icon")) icon->color = IsReachable(i) ? Color() : lockedIcon;
    if (Node* lock = button->Find("Lock")) lock->SetActive(!IsReachable(i));
  }
  if (lockMode != -1 && lockMode != 1 && lockMode != 2) return ShowPage(float(selected));
  const Ref<Node> beside = lockMode == 2 && end >= middle ? tabs[middle - 1] : Ref<Node>();
  auto goToMiddle = [this, beside, end] {
    selected = std::min(middle, end);
    ShowPage(float(selected));
    OnItemChanged(false);
    if (beside) beside->opacity = 1;
  };
  if (!IsActive()) return goToMiddle();  // nothing that waits would run
  if (beside) beside->opacity = 0;       // it would be seen on the way
  AfterFrames(this, 1, goToMiddle);
}

// Each is as wide as the view.
void TabView::PlacePages() {
  float count = float(last - first + 1);
  content->SetAnchors({0, 0}, {count, 1});
  content->SetPivot({0, 0.5f});
  content->SetSize({0, 0});
  // With pages 1 to 2 the content is two views wide: page 1 gets the anchors 0 to 0.5, page 2 gets
  // 0.5 to 1, and page 0 lies outside and is off.
  for (int i = 0; i < int(tabs.size()); i++) {
    float place = float(i - first);
    tabs[size_t(i)]->SetActive(IsReachable(i));
    tabs[size_t(i)]->SetAnchors({place / count, 0}, {(place + 1) / count, 1});
    tabs[size_t(i)]->SetSize({0, 0});
  }
}

void TabView::ShowPage(float page) {
  // A single page has nowhere to scroll, and the division would be by 0.
  if (first < last) SetHorizontalPosition((page - float(first)) / float(last - first));
}

void TabView::LateUpdate() {
  ScrollRectEx::LateUpdate();
  const float now = float(first) + Position().x * float(last - first);
  const float wanted = float(selected), way = wanted - now;
  if (IsDragging() || std::abs(way) < nearlyThere) return;
  // What is left shrinks by a factor that depends on the time passed, so the speed does not hang
  // on the frame rate: two frames of 10 ms leave as much as one of 20 ms.
  float left = way * std::exp(-75 * elasticity * Time().realDelta);
  ShowPage(std::abs(left) < nearlyThere ? wanted : wanted - left);
}

int TabView::FindNearest(float position) const {
  // Half way counts for the lower page: of five, 0.375 is 1.5 pages and gives 1, while 0.4 is 1.6
  // and gives 2.
  return first + int(std::ceil(Clamp01(position) * float(last - first) - 0.5f));
}

void TabView::OnBeginDrag(const Touch& touch) {
  ScrollRectEx::OnBeginDrag(touch);
  positionThen = Position().x;
  draggedSince = Time().real;
}

void TabView::OnEndDrag(const Touch& touch) {
  ScrollRectEx::OnEndDrag(touch);
  Stop();
  const float way = Position().x - positionThen;
  // A quick short swipe turns one page though the nearest is still the old one: with five pages,
  // 0.05 is a fifth of a page.
  const bool isFlick = std::abs(way) > flickWay && Time().real - draggedSince < flickSeconds;
  if (!isFlick) return Move(FindNearest(Position().x));
  Move(std::clamp(selected + (way > 0 ? 1 : -1), first, last));
}
