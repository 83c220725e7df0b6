// A list in a small window is as high as its rows, up to `most`:  <Table name="Servers" FitRows.most="464"/>
#include "engine/controls/ScrollView.h"
#include "engine/elements/OnItsSide.h"
#include "engine/object/Layout.h"

class FitRows : public LayoutPart {
  FIELDS(LayoutPart, most, mostOnItsSide)
 public:
  Node::Wish WishHeight(float width) override {
    constexpr float withoutRows = 240;  // for what it says then
    const float room = isLow ? std::min(most, mostOnItsSide) : most;
    const float height = std::min(rows > 0 ? rows : withoutRows, room);
    return {height, height, 0};
  }
  void LateUpdate() override {
    const auto* list = node->Get<ScrollView>();
    const float now = list && list->content ? list->content->LaidRect().height : 0;
    if (now == rows && isLow == LiesOnItsSide()) return;
    rows = now;
    isLow = LiesOnItsSide();
    node->LayoutChanged();
  }

 private:
  float most = 400, rows = 0;
  float mostOnItsSide = 520;  // leaves room for a heading and a button
  bool isLow = LiesOnItsSide();
};
REGISTER(FitRows)
