#include "ui/lists/TabView.h"

#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"

REGISTER(TabView)

namespace {

constexpr int middle = 2;
constexpr float flickWay = 0.03f;  // of the way from the first page to the last
constexpr double flickSeconds = 0.3;
constexpr float nearlyThere = 0.001f;
constexpr float tabWidth = 156, selectedTabWidth = 246, selectedIconScale = 1.3f, tabSeconds = 0.2f;
constexpr Color lockedIcon{0.283f, 0.283f, 0.283f};

}  // namespace

void TabView::Created() {
  for (Node* page : content->Children()) pages.push_back(page);
  last = std::max(int(pages.size()) - 1, 0);
  PlacePages();
  tabs->SetTabEnableGeneralValidator(this, [this] { return !isLocked; });
  tabs->onChanged.Add(this, [this] { OnItemChanged(tabs->Selected() != tabs->PrevSelected()); });
  OnItemChanged(false);
}

// The selected tab is wider than the others and has a larger icon.
void TabView::OnItemChanged(bool animated) {
  onChanged();
  const float seconds = animated ? tabSeconds : 0;
  for (int i = 0; i < tabs->Count(); i++) {
    UITabElement& tab = *tabs->GetTab(i);
    const bool isSelected = i == tabs->Selected();
    SizeTo(tab.node, {isSelected ? selectedTabWidth : tabWidth, tab.node->WantedSize().y}, seconds).SetRealTime();
    Node* icon = tab.node->Find("Icon");
    if (!icon) continue;
    ScaleTo(icon, isSelected ? selectedIconScale : 1, seconds).SetRealTime();
    if (auto* picture = icon->Get<Drawable>()) picture->color = tab.IsLocked() ? lockedIcon : Color();
  }
  if (animated && Selected() < int(pages.size())) IUITabBarPage::Tell(*At(pages, Selected()), true);
}

void TabView::Move(int index) {
  if (index >= first && index <= last) tabs->SetSelected(index);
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
  const int end = std::max(int(pages.size()) - 1, 0);
  first = lockMode == 1 ? middle : lockMode == 2 ? middle - 1 : 0;
  last = lockMode == 1 || lockMode == 2 ? middle : end;
  for (int i = 0; i <= end; i++) {
    const bool isReachable = i >= first && i <= last;
    tabs->GetTab(i)->SetLocked(!isReachable);
    tabs->GetTab(i)->SetInteractable(isReachable);
  }
  PlacePages();
  const Ref<Node> beside = lockMode == 2 && end >= middle ? pages[middle - 1] : Ref<Node>();
  if (beside) beside->opacity = 0;  // it would be seen on the way
  AfterFrames(this, 1, [this, beside] {
    const bool wasLocked = std::exchange(isLocked, false);
    tabs->SelectSilently(middle);
    isLocked = wasLocked;
    OnItemChanged(false);
    ShowPage(middle);
    if (beside) beside->opacity = 1;
  });
}

// Each is as wide as the view.
void TabView::PlacePages() {
  float count = float(last - first + 1);
  content->SetAnchors({0, 0}, {count, 1});
  content->SetPivot({0, 0.5f});
  content->SetSize({0, 0});
  for (int i = 0; i < int(pages.size()); i++) {
    float place = float(i - first);
    pages[size_t(i)]->SetActive(i >= first && i <= last);
    pages[size_t(i)]->SetAnchors({place / count, 0}, {(place + 1) / count, 1});
    pages[size_t(i)]->SetSize({0, 0});
  }
}

void TabView::ShowPage(float page) {
  if (first < last) SetHorizontalPosition((page - float(first)) / float(last - first));
}

void TabView::LateUpdate() {
  ScrollRectEx::LateUpdate();
  const float now = float(first) + Position().x * float(last - first);
  float selected = float(tabs->Selected()), way = selected - now;
  if (IsDragging() || std::abs(way) < nearlyThere) return;
  float left = way * std::exp(-75 * elasticity * Time().realDelta);
  ShowPage(std::abs(left) < nearlyThere ? selected : selected - left);
}

int TabView::FindNearest(float position) const {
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
  const bool isFlick = std::abs(way) > flickWay && Time().real - draggedSince < flickSeconds;
  if (!isFlick) return Move(FindNearest(Position().x));
  Move(std::clamp(Selected() + (way > 0 ? 1 : -1), first, last));
}
