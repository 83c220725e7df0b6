#include "engine/controls/BringIntoView.h"

#include "engine/controls/ScrollRectEx.h"

void BringIntoView(const Node& element) {
  for (const Node* above = element.Parent(); above; above = above->Parent()) {
    auto* view = above->Get<ScrollRectEx>();
    if (view && view->content && !view->content->Parent()->GlobalRect().Contains(element.GlobalRect().Center()))
      view->ScrollTo(element);
  }
}
