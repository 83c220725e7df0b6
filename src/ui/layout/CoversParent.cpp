// On a picture that stands in a window of any shape: it grows where it would leave a bare edge.
#include "engine/base/Guard.h"
#include "engine/object/Node.h"

class CoversParent : public Component {
  FIELDS(Component, upwards)
 public:
  void Follow() override {
    const Rect room = node->Parent()->LaidRect(), own = node->LaidRect();
    node->SetScale(std::max({1.0f, Ratio(room.width, own.width), upwards ? Ratio(room.height, own.height) : 1}));
  }

 private:
  bool upwards = true;  // false: only from side to side
};
REGISTER(CoversParent)
