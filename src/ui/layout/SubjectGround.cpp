// A picture in the column of a window: while a phone lies on its side, the subject stands in front of it, and not in
// bare night. One that fills its half needs none. Its picture is made when it is first seen: some windows open before
// the content is there.
#include "engine/elements/Image.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/template/Template.h"

class SubjectGround : public Component {
 public:
  void Follow() override {
    const Rect room = FindRoom();
    node->opacity = room.width > 0 ? 1 : 0;
    if (room.width > 0 && node->Children().empty()) Instantiate("SubjectScene", node);
    if (room.Size() != node->WantedSize()) node->SetSize(room.Size());
    node->SetPosition(room.Min() - node->Parent()->LaidRect().Min());
  }

 private:
  static Rect Place(const Node& part) {  // seen from the column's pivot
    const Rect own = part.LaidRect();
    return {own.x + part.LocalMatrix().origin.x, own.y + part.LocalMatrix().origin.y, own.width, own.height};
  }

  // Of the column, from the top.
  struct Parts {
    const Node *first = nullptr, *beside = nullptr;  // beside: what follows the last subject
    float highestCard = 0;                           // of the subjects that have a picture of their own
    bool hasSubject = false, isFilled = false;

    explicit Parts(const Node& column) {
      for (const Node* part : column.Children()) {
        if (part->LayoutShare().ignored || !part->IsActive()) continue;
        if (!first) first = part;
        const auto* subject = part->Get<Subject>();
        if (!subject) {
          if (!beside) beside = part;
          continue;
        }
        hasSubject = true;
        beside = nullptr;
        isFilled |= subject->fills;
        if (part->Get<Image>()) highestCard = std::max(highestCard, part->LaidRect().height);
      }
    }
  };

  // Left of what follows the last subject, and below a heading or the goods.
  Rect FindRoom() const {
    constexpr float gap = 12, nearlyAll = 0.75f;  // behind a card that high only a strip would be seen
    if (!LiesOnItsSide()) return {};
    const Node& column = *node->Parent();
    const Parts parts(column);
    if (!parts.hasSubject || !parts.beside || parts.isFilled) return {};
    const Rect all = column.LaidRect();
    const Borders padding = column.Get<Column>()->padding;
    const Vec2 corner{all.x + padding.left, all.y + padding.bottom};
    const float top = parts.first->Get<Subject>() ? all.Max().y - padding.top : Place(*parts.first).y - gap;
    if (parts.highestCard > (top - corner.y) * nearlyAll) return {};
    return Rect::Between(corner, {Place(*parts.beside).x - gap, top});
  }
};
REGISTER(SubjectGround)
