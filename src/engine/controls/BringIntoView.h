#pragma once
#include "engine/object/Node.h"

// Scrolls whatever hides the middle of an element, from the inner view to the outer one. One that shows it stays.
void BringIntoView(const Node& element);
