// A picture in the column of a window: while a phone lies on its side, the subject stands in it, and not in bare night.
// A card on which the subject stands upright is not seen then: one picture is enough. One that fills its half needs
// none. The picture is made when it is first seen: some windows open before the content is there.
#include "engine/controls/Button.h"
#include "engine/elements/Image.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/elements/Surface.h"
#include "engine/template/Template.h"
#include "ui/layout/Subjects.h"

class SubjectGround : public Component {
 public:
  void Follow() override {
    const Rect room = FindRoom();
    node->opacity = room.width > 0 ? 1 : 0;
    if (room.width > 0 && node->Children().empty()) Instantiate("SubjectScene", node);
    if (room.Size() != node->WantedSize()) node->SetSize(room.Size());
    node->SetPosition(room.Min() - node->Parent()->LaidRect().Min());
    HideCards(room.width > 0);
  }

 private:
  struct Card {
    Ref<Surface> surface;
    bool paper;
    float opacity;
  };

  void HideCards(bool hides) {
    std::vector<Surface*> found;
    if (hides) FindCards(*node->Parent(), found);
    std::erase_if(hidden, [&](const Card& card) {
      if (!card.surface || std::ranges::count(found, card.surface.Get())) return !card.surface;
      card.surface->paper = card.paper;
      card.surface->color.a = card.opacity;
      return true;
    });
    for (Surface* surface : found) {
      if (std::ranges::count(hidden, surface, [](const Card& card) { return card.surface.Get(); })) continue;
      hidden.push_back({surface, surface->paper, surface->color.a});
      surface->paper = false;
      surface->color.a = 0;
    }
  }

  // A subject may be a column of several. One that can be pressed has to look so.
  static void FindCards(const Node& column, std::vector<Surface*>& found) {
    for (const Node* part : column.Children()) {
      if (!part->Get<Subject>()) continue;
      for (const Subject* subject : part->AllInChildren<Subject>()) {
        auto* surface = subject->node->Get<Surface>();
        if (surface && surface->picture && surface->IsActive() && !subject->node->Get<Button>())
          found.push_back(surface);
      }
    }
  }

  static Rect Place(const Node& part) {  // seen from the column's pivot
    const Rect own = part.LaidRect();
    return {own.x + part.LocalMatrix().origin.x, own.y + part.LocalMatrix().origin.y, own.width, own.height};
  }

  // Of the column, from the top.
  struct Parts {
    const Node *first = nullptr, *beside = nullptr;  // beside: what follows the last subject
    bool hasSubject = false, isFilled = false;

    explicit Parts(const Node& column) {
      std::vector<Node*> parts;
      Layout::Arranged(column, parts);
      for (const Node* part : parts) {
        if (!first) first = part;
        const auto* subject = part->Get<Subject>();
        if (!subject) {
          if (!beside) beside = part;
          continue;
        }
        hasSubject = true;
        beside = nullptr;
        isFilled |= subject->fills;
      }
    }
  };

  // Left of what follows the last subject, and below a heading or the goods.
  Rect FindRoom() const {
    constexpr float gap = 12;
    if (!LiesOnItsSide()) return {};
    const Node& column = *node->Parent();
    const Parts parts(column);
    if (!parts.hasSubject || !parts.beside || parts.isFilled) return {};
    const Rect all = column.LaidRect();
    const Borders padding = column.Get<Column>()->padding;
    const Vec2 corner{all.x + padding.left, all.y + padding.bottom};
    const float top = parts.first->Get<Subject>() ? all.Max().y - padding.top : Place(*parts.first).y - gap;
    return Rect::Between(corner, {Place(*parts.beside).x - gap, top});
  }

  std::vector<Card> hidden;
};
REGISTER(SubjectGround)
