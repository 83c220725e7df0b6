// What is drawn on a screen needs so much height: on a phone's side that screen is enlarged less than others.
#include "engine/object/Node.h"

class LeastHeight : public Component {
  FIELDS(Component, units)
 public:
  void Activated() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place() {
    const float scale = std::min(node->Parent()->Height() / std::max(units, 1.0f), 1.0f), share = 0.5f / scale;
    node->SetAnchors({0.5f - share, 0.5f - share}, {0.5f + share, 0.5f + share});
    node->SetScale(scale);
  }

  float units = 1280;
};
REGISTER(LeastHeight)
