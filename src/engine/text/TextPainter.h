#pragma once
#include "engine/draw/Painter.h"
#include "engine/text/TextLayout.h"

// Draws the text where its box is. One that is neither turned nor scaled moves to whole pixels, which keeps it sharp.
void PaintText(TextLayout& text, const TextPaint& paint, Painter& painter);
