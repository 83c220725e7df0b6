#include "ui/lists/TabView.h"

#include "engine/frame/Time.h"

REGISTER(TabView)

namespace {

constexpr float flickWay = 0.12f;  // of a page
constexpr double flickSeconds = 0.3;
constexpr float nearlyThere = 0.001f;

}  // namespace

void TabView::Created() {
  for (Node* page : content->Children()) pages.push_back(page);
  last = std::max(int(pages.size()) - 1, 0);
  PlacePages();
  tabs->onChanged.Add(this, [this] {
    int page = tabs->Selected();
    if (page != tabs->PrevSelected() && page < int(pages.size())) IUITabBarPage::Tell(*At(pages, page));
  });
}

void TabView::SetLocked(bool on) {
  horizontal = !on;
  if (on) LetGo();
  tabs->SetTabEnableValidator(UITabBar::anyTab, this, [on] { return !on; });
}

void TabView::SetReachable(int newFirst, int newLast) {
  first = std::clamp(newFirst, 0, std::max(int(pages.size()) - 1, 0));
  last = std::clamp(newLast, first, std::max(int(pages.size()) - 1, 0));
  for (int i = 0; i < int(pages.size()); i++) tabs->GetTab(i)->SetLocked(i < first || i > last);
  PlacePages();
  bool wasLocked = !horizontal;
  if (wasLocked) SetLocked(false);
  tabs->Select(std::clamp(tabs->defaultSet, first, last));
  if (wasLocked) SetLocked(true);
  ShowPage(float(tabs->Selected()));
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
  float selected = float(tabs->Selected()), way = selected - PageNow();
  if (IsDragged() || std::abs(way) < nearlyThere) return;
  float left = way * std::exp(-75 * elasticity * Time().realDelta);
  ShowPage(std::abs(left) < nearlyThere ? selected : selected - left);
}

void TabView::OnBeginDrag(const Touch& touch) {
  ScrollRectEx::OnBeginDrag(touch);
  pageThen = PageNow();
  draggedSince = Time().real;
}

void TabView::OnEndDrag(const Touch& touch) {
  ScrollRectEx::OnEndDrag(touch);
  Stop();
  float way = PageNow() - pageThen;
  bool isFlick = std::abs(way) > flickWay && Time().real - draggedSince < flickSeconds;
  int page = isFlick ? tabs->Selected() + (way > 0 ? 1 : -1) : int(std::ceil(PageNow() - 0.5f));
  page = std::clamp(page, first, last);
  if (page != tabs->Selected()) tabs->Select(page);
}
