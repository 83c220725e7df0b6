#pragma once
#include "engine/object/Node.h"

class ScrollRectEx;

// Scrolls whatever hides the middle of an element, from the inner view to the outer one. One that shows it stays.
void BringIntoView(const Node& element);
// Its upper edge comes to that of the view, as far as the content reaches.
void BringToTop(const Node& element, ScrollRectEx& view);
