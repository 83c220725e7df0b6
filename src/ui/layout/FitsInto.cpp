// On a drawing of a fixed size that stands in a room of any size: it is smaller where it would stand out.
//   <Node name="Wheel" FitsInto.room="840 1000">
// Without a room, on a frame as high as what is in it: it needs its own size.
#include "engine/base/Guard.h"
#include "engine/object/Node.h"

class FitsInto : public Component {
  FIELDS(Component, room)
 public:
  void Follow() override {
    const Rect around = node->Parent()->LaidRect();
    const Vec2 needed = room == Vec2{} ? node->LaidRect().Size() : room;
    const float scale = std::min({1.0f, Ratio(around.width, needed.x), Ratio(around.height, needed.y)});
    if (scale < 1 || isSmaller) node->SetScale(scale);  // else an entrance may be at work
    isSmaller = scale < 1;
  }

 private:
  Vec2 room;  // that it needs
  bool isSmaller = false;
};
REGISTER(FitsInto)

// On words of such a drawing: they stay as large as they are written.
class StaysLegible : public Component {
 public:
  void Follow() override {
    if (const auto* drawing = node->GetInParents<FitsInto>()) node->SetScale(Ratio(1, drawing->node->Scale().x));
  }
};
REGISTER(StaysLegible)
