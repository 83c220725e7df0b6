// Lays out the banners of the event board: as many side by side as fit, and each as high as its picture.
#include "features/events/board/BannerTable.h"

#include "features/events/board/WebImage.h"

REGISTER(BannerShape)

Node::Wish BannerShape::WishHeight(float width) {
  const float height = GetHeight(picture, width);
  return {height, height, 0};
}

class BannerTable : public LayoutPart {
  FIELDS(LayoutPart, leastWidth, gap)
 public:
  float leastWidth = 860;
  float gap = 16;

  Node::Wish WishHeight(float width) override {
    const float height = Place(width, [](Node&, const Rect&) {});
    return {height, height, 0};
  }
  bool Arranges() const override { return true; }
  void Arrange() override {
    const Rect all = node->LaidRect();
    Place(all.width, [all](Node& banner, const Rect& place) {
      banner.PlaceIn({all.x + place.x, all.Max().y - place.y - place.height, place.width, place.height});
    });
  }

 private:
  // From above; gives the height of all.
  float Place(float width, auto place) {
    std::vector<Node*> banners;
    Layout::Arranged(*node, banners);
    const int columns = std::max(int((width + gap) / (leastWidth + gap)), 1);
    const float each = (width + gap) / float(columns) - gap;
    float y = 0, lowest = 0;
    for (int i = 0; Node * banner : banners) {
      const int column = i++ % columns;
      if (column == 0 && i > 1) y = lowest + gap;
      const float height = banner->WishedHeight(each).preferred;
      place(*banner, Rect{float(column) * (each + gap), y, each, height});
      lowest = std::max(lowest, y + height);
    }
    return lowest;
  }
};
REGISTER(BannerTable)
