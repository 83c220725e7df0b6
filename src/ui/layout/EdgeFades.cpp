// Covers the ends of a sideways list behind which there is more, so that no word looks cut:
//   <TabStrip EdgeFades.before="Before" EdgeFades.after="After"> ... <Box name="Before" anchor="fill left" .../>
#include "engine/controls/ScrollRectEx.h"

class EdgeFades : public Component {
  FIELDS(Component, before, after)
 public:
  void Follow() override {
    constexpr float near = 8;  // units
    const auto* list = node->Get<ScrollRectEx>();
    if (!list || !list->content) return;
    const float hidden = list->content->LaidRect().width - list->content->Parent()->LaidRect().width;
    const float passed = list->Position().x * hidden;
    before->opacity = std::clamp(passed / near, 0.0f, 1.0f);
    after->opacity = std::clamp((hidden - passed) / near, 0.0f, 1.0f);
  }

 private:
  Ref<Node> before, after;
};
REGISTER(EdgeFades)
