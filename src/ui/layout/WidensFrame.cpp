// On a small window: its frame is as wide as two columns while its subject stands beside the rest.
#include "engine/elements/OnItsSide.h"

class WidensFrame : public Component {
  FIELDS(Component, frame, wide)
 public:
  void Created() override { upright = frame->WantedSize().x; }
  void Activated() override { Fit(); }
  void Resized() override { Fit(); }

 private:
  void Fit() { frame->SetWidth(LiesOnItsSide() && HasSubject(*frame, 3) ? wide : upright); }

  static bool HasSubject(const Node& node, int depth) {
    return depth > 0 && std::ranges::any_of(node.Children(), [=](const Node* child) {
             return child->Get<Subject>() || HasSubject(*child, depth - 1);
           });
  }

  Ref<Node> frame;
  float wide = 1904;
  float upright = 0;
};
REGISTER(WidensFrame)
