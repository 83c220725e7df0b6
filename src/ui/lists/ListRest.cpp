// Where a short list leaves room stands the picture of the empty one, so that no sheet is bare.
#include "engine/elements/Image.h"
#include "ui/lists/UITableView.h"

class ListRest : public Component {
  FIELDS(Component, picture, of)
 public:
  void Created() override { picture->SetPicture(of->picture); }
  void Follow() override {
    constexpr float leastRoom = 440;
    const auto* list = node->Get<UITableView>();
    const float rows = list && list->vertical && list->content ? list->content->LaidRect().height : 0;
    const float room = node->LaidRect().height - rows;
    picture->node->opacity = rows > 0 && room > leastRoom ? 0.3f : 0;
    picture->node->SetY(room / 2 + (list && list->reverseScroll ? rows : 0));
  }

 private:
  Ref<Image> picture, of;  // `of`: the empty list's
};
REGISTER(ListRest)
