#pragma once
#include "engine/base/Math.h"
#include "engine/draw/Pixels.h"

class Label;
struct TextLine;

// How far the words of a line stand out from what is behind them in the picture of the screen: from 1, where nobody
// sees them, to 21. Of several colours the one that is hardest to see; an outline is a ground of its own.
float ContrastOf(const Label& label, const TextLine& line, const Rect& ink, const Pixels& picture);
