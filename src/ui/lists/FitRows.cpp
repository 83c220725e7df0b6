// A list in a small window is as high as its rows, up to `most` on a screen that is as low as any:
//   <Table name="Servers" FitRows.most="464"/>
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/OnItsSide.h"
#include "engine/object/Layout.h"
#include "engine/stage/Stage.h"
#include "ui/layout/ScreenLayer.h"

class FitRows : public LayoutPart {
  FIELDS(LayoutPart, most, mostOnItsSide)
 public:
  void Created() override { room = Room(); }
  Node::Wish WishHeight(float width) override {
    constexpr float withoutRows = 240;  // for what it says then
    const float height = std::min(rows > 0 ? rows : withoutRows, room);
    return {height, height, 0};
  }
  void LateUpdate() override {
    const auto* list = node->Get<ScrollRectEx>();
    const float now = list && list->content ? list->content->LaidRect().height : 0;
    if (now == rows && room == Room()) return;
    rows = now;
    room = Room();
    node->LayoutChanged();
  }

 private:
  float Room() const {
    const float screen = TheScreen().size.y / ScreenLayer::Scale();
    return LiesOnItsSide() ? std::min(most, mostOnItsSide + screen - smallestCanvas.x)
                           : most + screen - smallestCanvas.y;
  }

  float most = 400;
  float mostOnItsSide = 520;  // leaves room for a heading and a button
  float rows = 0, room = 0;
};
REGISTER(FitRows)
