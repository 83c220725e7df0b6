// On a column that scrolls: the buttons at its end stay below it, where they can be seen.
#include "engine/controls/Button.h"
#include "engine/elements/Rows.h"

namespace {

bool IsOfButtons(const Node& part) {
  if (part.Get<Button>()) return true;
  return part.Get<Row>() && !part.Children().empty() &&
         std::ranges::all_of(part.Children(), [](const Node* child) { return child->Get<Button>(); });
}

}  // namespace

class StayingFoot : public Component {
 public:
  void Created() override {
    std::vector<Node*> parts;
    for (Node* child : node->Children()) {
      if (!child->LayoutShare().ignored) parts.push_back(child);
    }
    auto foot = parts.end();
    while (foot != parts.begin() && IsOfButtons(**std::prev(foot))) --foot;
    if (foot == parts.begin() || foot == parts.end()) return;  // a list of buttons is no foot
    Node* below = node->Parent()->Add("Foot");
    below->Add<Column>()->gap = node->Get<Column>()->gap;
    for (; foot != parts.end(); ++foot) (*foot)->SetParent(below);
  }
};
REGISTER(StayingFoot)
