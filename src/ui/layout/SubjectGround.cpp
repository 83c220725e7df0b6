// A picture in the column of a window: while a phone lies on its side, the subject stands in front of it, and not in
// bare night. One that fills its half needs none.
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/stage/Stage.h"

class SubjectGround : public Component {
 public:
  void Follow() override {
    const Rect room = FindRoom();
    node->opacity = room.width > 0 ? 1 : 0;
    if (room.Size() != node->WantedSize()) node->SetSize(room.Size());
    node->SetPosition(room.Min() - node->Parent()->LaidRect().Min());
  }

 private:
  static Rect Place(const Node& part) {  // seen from the column's pivot
    const Rect own = part.LaidRect();
    return {own.x + part.LocalMatrix().origin.x, own.y + part.LocalMatrix().origin.y, own.width, own.height};
  }

  // Left of what follows the last subject, and below a heading or the goods.
  Rect FindRoom() const {
    if (!TheScreen().IsLow()) return {};
    bool hasSubject = false;
    const Node *first = nullptr, *beside = nullptr;
    for (const Node* part : node->Parent()->Children()) {
      if (part->LayoutShare().ignored || !part->IsActive()) continue;
      const auto* subject = part->Get<Subject>();
      if (subject && subject->fills) return {};
      if (subject) hasSubject = true, beside = nullptr;
      if (!first) first = part;
      if (!subject && !beside) beside = part;
    }
    if (!hasSubject || !beside) return {};
    constexpr float gap = 12;
    const Rect column = node->Parent()->LaidRect();
    const Borders padding = node->Parent()->Get<Column>()->padding;
    const float left = column.x + padding.left, bottom = column.y + padding.bottom;
    const float top = first->Get<Subject>() ? column.Max().y - padding.top : Place(*first).y - gap;
    return {left, bottom, Place(*beside).x - gap - left, top - bottom};
  }
};
REGISTER(SubjectGround)
