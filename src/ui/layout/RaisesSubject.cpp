// On a window's sheet: while a phone lies on its side, the subject that it begins with stands outside, left of the
// tabs, the sheet and the foot, and has all the height. What has Subject.alone="true" goes there, too, also from below
// the sheet: buttons that would take its room.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/OnItsSide.h"
#include "engine/template/NodeAttributes.h"
#include "ui/layout/Subjects.h"
#include "ui/lists/TabRow.h"

namespace {

// Words and signs take the tones of the ground on which they stand now.
void FindGroundAnew(const Node& moved) {
  auto ask = [](auto* one) {
    if (one->IsActive()) one->Activated();  // else it asks when it wakes
  };
  std::ranges::for_each(moved.AllInChildren<Image>(), ask);
  std::ranges::for_each(moved.AllInChildren<Label>(), ask);
}

}  // namespace

class RaisesSubject : public Component {
 public:
  void Created() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place() {
    if (LiesOnItsSide() == isRaised) return;
    isRaised = !isRaised;
    if (isRaised) {
      Raise();
    } else {
      PutBack();
    }
  }

  void Raise() {
    std::vector<Node*> parts;
    for (Node* child : node->Children()) {
      if (!child->LayoutShare().ignored) parts.push_back(child);
    }
    size_t above = 0;  // how many stand left because of what is below them, or are it
    for (size_t i = 0; i < parts.size(); i++) {
      const auto* subject = parts[i]->Get<Subject>();
      if (subject && !subject->alone) above = i + 1;
    }
    if (above == parts.size()) return;  // the sheet would be bare
    for (size_t i = 0; i < parts.size(); i++) {
      if (i < above || parts[i]->Get<Subject>()) raised.push_back({parts[i], node, parts[i]->SiblingIndex()});
    }
    for (Node* part : std::span(node->Parent()->Children()).subspan(size_t(node->SiblingIndex()) + 1)) {
      const auto* subject = part->Get<Subject>();
      if (subject && subject->alone) raised.push_back({part, node->Parent(), part->SiblingIndex()});
    }
    if (raised.empty()) return;
    const int sheet = node->SiblingIndex();
    const bool hasTabs = sheet > 0 && node->Parent()->Children()[size_t(sheet - 1)]->Get<TabRow>();
    int to = hasTabs ? sheet - 1 : sheet;
    for (const Raised& one : raised) {
      one.part->SetParent(node->Parent());
      one.part->SetSiblingIndex(to++);
      FindGroundAnew(*one.part);
    }
  }

  void PutBack() {
    std::erase_if(raised, [](const Raised& one) { return !one.part; });
    for (const Raised& one : raised) {
      one.part->SetParent(one.home.Get());
      one.part->SetSiblingIndex(-1);  // out of the way of the others
    }
    for (const Raised& one : std::exchange(raised, {})) {
      one.part->SetSiblingIndex(one.index);
      FindGroundAnew(*one.part);
    }
  }

  struct Raised {
    Ref<Node> part, home;
    int index;  // there
  };
  std::vector<Raised> raised;
  bool isRaised = false;
};
REGISTER(RaisesSubject)
