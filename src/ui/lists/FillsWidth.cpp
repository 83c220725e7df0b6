// On a list that may be much wider or narrower than upright, as on a phone's side: it shows more or fewer rows beside
// each other then. Rows that almost find room stand a little closer, so that the last one isn't cut.
#include "engine/elements/OnItsSide.h"
#include "ui/lists/UITableView.h"

class FillsWidth : public Component {
 public:
  void Created() override { list = node->Get<UITableView>(); }
  void Activated() override { Fit(); }
  void Resized() override { Fit(); }
  void Follow() override {
    const float closer = LiesOnItsSide() ? Closer() : 0;
    if (std::abs(closer - closed) < 0.5f) return;
    list->gap.y += closed - closer;
    closed = closer;
    list->ReloadData();
  }

 private:
  // By how much each gap is smaller than upright.
  float Closer() const {
    constexpr float least = 6;
    const int gaps = (list->TotalRows() - 1) / std::max(list->columns, 1);
    if (!list->vertical || !list->content || gaps <= 0) return 0;
    const float length = list->TotalRowsHeight() + float(list->paddingTop + list->paddingBottom + list->paddingHeight);
    const float missing = length + closed * float(gaps) - list->content->Parent()->LaidRect().height;
    const float closer = missing / float(gaps);
    return closer > 0 && list->gap.y + closed - closer >= least ? closer : 0;
  }

  void Fit() {
    if (list->columns != fitting) upright = std::max(list->columns, 1);  // others may say how many
    fitting = LiesOnItsSide() ? Columns() : upright;
    if (std::exchange(list->columns, fitting) != fitting) list->ReloadData();
  }

  int Columns() const {
    constexpr float sheet = 936;  // in a window upright
    const float room = node->Width();
    const auto& cells = list->prefabs;
    if (cells.empty() || list->direction != ListDirection::TOP_TO_BOTTOM || room <= 0) return upright;
    const float row = cells.front()->WantedSize().x, gap = list->gap.x;
    if (cells.size() > 1) {  // those of one width may stand beside each other, a little smaller
      constexpr float smaller = 0.93f;
      auto isAsWide = [&](const Ref<Node>& cell) { return row != Auto && cell->WantedSize().x == row; };
      return std::ranges::all_of(cells, isAsWide) ? std::max(int((room + gap) / (row * smaller + gap)), 1) : upright;
    }
    if (row == Auto) return room > 1.5f * sheet ? upright * 2 : upright;
    return upright > 1 || room > 1.5f * sheet ? std::max(int((room + gap + 1) / (row + gap)), 1) : 1;
  }

  UITableView* list = nullptr;
  int upright = 1, fitting = 0;
  float closed = 0;
};
REGISTER(FillsWidth)
