// On a drawing of a fixed size that stands in a room of any size: it is smaller where it would stand out.
//   <Node name="Wheel" FitsInto.room="840 1000">
#include "engine/base/Guard.h"
#include "engine/object/Node.h"

class FitsInto : public Component {
  FIELDS(Component, room)
 public:
  void Follow() override {
    const Rect around = node->Parent()->LaidRect();
    node->SetScale(std::min({1.0f, Ratio(around.width, room.x), Ratio(around.height, room.y)}));
  }

 private:
  Vec2 room;  // that it needs
};
REGISTER(FitsInto)
