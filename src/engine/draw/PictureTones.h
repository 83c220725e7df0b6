#pragma once
// A picture's name may end in tones: "teapot:green" is the outlined icon "teapot-ink" in green, wherever it is drawn.
// So a row of a table says how its icon looks, and no screen has to know. A picture without an outlined form is toned
// as it is; "teapot:#FFF6E0 #6CC264" names the two colours itself.
#include "engine/draw/Picture.h"
#include "engine/elements/Tones.h"

Tones TonesOf(const Picture& picture);  // white for one whose name has none

// For what is drawn in one colour: pictures within a text, and in the field.
inline Color MiddleToneOf(const Picture& picture) {
  Tones tones = TonesOf(picture);
  return tones.top * 0.5f + tones.bottom * 0.5f;
}
