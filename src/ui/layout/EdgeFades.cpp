// Covers the ends of a list behind which there is more, so that nothing looks cut there:
//   <TabStrip EdgeFades.before="Before" EdgeFades.after="After"> ... <Box name="Before" anchor="fill left" .../>
#include "engine/controls/ScrollRectEx.h"

class EdgeFades : public Component {
  FIELDS(Component, before, after, sideways)
 public:
  void Follow() override {
    constexpr float near = 8;  // units
    const auto* list = node->Get<ScrollRectEx>();
    if (!list || !list->content) return;
    const Vec2 hidden = list->content->Size() - list->content->Parent()->Size();
    const Vec2 passed = list->Position() * hidden;
    const float ahead = sideways ? passed.x : hidden.y - passed.y, rest = (sideways ? hidden.x : hidden.y) - ahead;
    before->opacity = std::clamp(ahead / near, 0.0f, 1.0f);
    after->opacity = std::clamp(rest / near, 0.0f, 1.0f);
  }

 private:
  Ref<Node> before, after;
  bool sideways = true;  // else they are its top and its bottom
};
REGISTER(EdgeFades)
