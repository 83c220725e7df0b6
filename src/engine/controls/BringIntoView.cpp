#include "engine/controls/BringIntoView.h"

#include "engine/controls/ScrollView.h"

void BringIntoView(const Node& element) {
  for (const Node* above = element.Parent(); above; above = above->Parent()) {
    auto* view = above->Get<ScrollView>();
    if (view && view->content && !view->content->Parent()->GlobalRect().Contains(element.GlobalRect().Center()))
      view->ScrollTo(element);
  }
}
