/*
 * Climbs from an element through the views around it and scrolls those whose window, the parent of
 * their content, does not contain its centre.
 */
#include "engine/controls/BringIntoView.h"

#include "engine/base/Guard.h"
#include "engine/controls/ScrollRectEx.h"

void BringIntoView(const Node& element) {
  for (const Node* above = element.Parent(); above; above = above->Parent()) {
    auto* view = above->Get<ScrollRectEx>();
    if (view && view->content && !view->content->Parent()->GlobalRect().Contains(element.GlobalRect().Center()))
      view->ScrollTo(element);
  }
}

void BringToTop(const Node& element, ScrollRectEx& view) {
  const float room = view.content->Parent()->GlobalRect().height;
  // Half the element's height, as a share of the window, is kept free above its middle: 50 in 200
  // gives 1 - 25 / 200 = 0.875.
  view.ScrollTo(element, {0.5f, 1 - Ratio(element.GlobalRect().height / 2, room)});
}
