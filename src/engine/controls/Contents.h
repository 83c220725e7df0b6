#pragma once
// What controls write into and show their state with. Elements derive from these.
#include <string>
#include <string_view>

#include "engine/stage/Drawable.h"

class TextHolder : public Drawable {
  FIELDS(Drawable)
  virtual void SetText(std::string_view text) {}
  virtual const std::string& Text() const;  // as it was written
  // As typed: nothing in it is a tag.
  virtual void SetLiteralText(std::string_view text) { SetText(text); }
  // For literal texts, in the node's units seen from its pivot; letters are code points.
  virtual Rect Caret(size_t letter) { return {}; }    // a line before this letter
  virtual size_t LetterAt(Vec2 point) { return 0; }   // before which a caret at this point belongs
  virtual Color WordsColor() const { return color; }  // as it is seen

  void Draw(Painter&) override {}
};

// On the node of a control, or any other.
class StateHolder {
 public:
  virtual ~StateHolder() = default;
  virtual void ShowState(std::string_view state) = 0;
};

class PictureHolder : public Drawable {
  FIELDS(Drawable)
  virtual void SetPicture(const Picture* picture) {}

  void Draw(Painter&) override {}
};
