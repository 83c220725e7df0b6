// On a small window: its frame is as wide as two columns while its subject stands beside the rest.
#include "engine/elements/OnItsSide.h"
#include "engine/object/Layout.h"
#include "ui/layout/Subjects.h"

class WidensFrame : public Component {
  FIELDS(Component, frame, wide)
 public:
  void Created() override { upright = frame->WantedSize().x; }
  void Activated() override { Fit(); }
  void Follow() override { Fit(); }

 private:
  void Fit() { frame->SetWidth(LiesOnItsSide() && HasTwoColumns() ? wide : upright); }

  bool HasTwoColumns() const {
    std::vector<Node*> parts;
    Layout::Arranged(*frame, parts);
    return !parts.empty() && !parts.back()->Get<Subject>() && HasSubject(*frame, 3);
  }

  static bool HasSubject(const Node& node, int depth) {
    return depth > 0 && std::ranges::any_of(node.Children(), [=](const Node* child) {
             return child->IsActiveSelf() && (child->Get<Subject>() || HasSubject(*child, depth - 1));
           });
  }

  Ref<Node> frame;
  float wide = 1904;
  float upright = 0;
};
REGISTER(WidensFrame)
