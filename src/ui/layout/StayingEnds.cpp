// On a column that scrolls: its subject stays above it and the buttons at its end below it, where they can be seen.
#include "engine/controls/Button.h"
#include "engine/elements/Rows.h"
#include "ui/layout/Subjects.h"

static bool IsOfButtons(const Node& part) {
  if (part.Get<Button>()) return true;
  // An empty row is ruled out first, because all_of holds for no children at all.
  return part.Get<Row>() && !part.Children().empty() &&
         std::ranges::all_of(part.Children(), [](const Node* child) { return child->Get<Button>(); });
}

class StayingEnds : public Component {
 public:
  void Created() override {
    std::vector<Node*> parts;
    for (Node* child : node->Children()) {
      if (!child->LayoutShare().ignored) parts.push_back(child);
    }
    // The subject goes first and its parts leave the list, so the search for the foot cannot take
    // them as well.
    MoveSubject(parts);
    MoveFoot(parts);
  }

 private:
  void MoveSubject(std::vector<Node*>& parts) {
    auto last = std::find_if(parts.rbegin(), parts.rend(), [](const Node* part) {
      const auto* subject = part->Get<Subject>();
      return subject && !subject->alone;
    });
    // Points just behind the last subject. Without one it equals begin(), and nothing is moved or
    // erased.
    const auto end = last.base();
    // Each part takes the column's index and pushes the column one further, so the parts keep
    // their order above it.
    for (auto part = parts.begin(); part != end; ++part) {
      (*part)->SetParent(node->Parent());
      (*part)->SetSiblingIndex(node->SiblingIndex());
    }
    parts.erase(parts.begin(), end);
  }

  void MoveFoot(const std::vector<Node*>& parts) {
    auto foot = parts.end();
    while (foot != parts.begin() && IsOfButtons(**std::prev(foot))) --foot;
    // At begin() all that is left is buttons, or nothing is left; at end() the last part is not of
    // buttons.
    if (foot == parts.begin() || foot == parts.end()) return;  // a list of buttons is no foot
    Node* below = node->Parent()->Add("Foot");
    auto* column = below->Add<Column>();
    column->gap = node->Get<Column>()->gap;
    column->optional = true;
    if ((*foot)->Get<Subject>()) below->Add<Subject>()->alone = true;
    for (; foot != parts.end(); ++foot) (*foot)->SetParent(below);
  }
};
REGISTER(StayingEnds)
