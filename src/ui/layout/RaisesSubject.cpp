// On a window's sheet: while a phone lies on its side, the subject that it begins with stands outside, left of the
// tabs, the sheet and the foot, and has all the height.
#include "engine/elements/OnItsSide.h"
#include "engine/stage/Stage.h"
#include "ui/lists/UITabBar.h"

class RaisesSubject : public Component {
 public:
  void Created() override { Place(); }
  void Resized() override { Place(); }

 private:
  void Place() {
    if (TheScreen().IsLow() == isRaised) return;
    isRaised = !isRaised;
    if (isRaised) {
      Raise();
    } else {
      PutBack();
    }
  }

  void Raise() {
    raised.clear();
    std::vector<Ref<Node>> parts;
    for (Node* child : node->Children()) {
      if (child->LayoutShare().ignored) continue;
      parts.push_back(child);
      if (child->Get<Subject>()) raised = parts;
    }
    if (raised.size() == parts.size()) raised.clear();  // the sheet would be bare
    firstIndex = raised.empty() ? 0 : raised.front()->SiblingIndex();
    const int sheet = node->SiblingIndex();
    const bool hasTabs = sheet > 0 && node->Parent()->Children()[size_t(sheet - 1)]->Get<UITabBar>();
    int index = hasTabs ? sheet - 1 : sheet;
    for (const Ref<Node>& part : raised) {
      part->SetParent(node->Parent());
      part->SetSiblingIndex(index++);
    }
  }

  void PutBack() {
    int index = firstIndex;
    for (const Ref<Node>& part : raised) {
      if (!part) continue;
      part->SetParent(node);
      part->SetSiblingIndex(index++);
    }
    raised.clear();
  }

  bool isRaised = false;
  std::vector<Ref<Node>> raised;
  int firstIndex = 0;
};
REGISTER(RaisesSubject)
