#pragma once
#include <algorithm>
#include <string>

// A text that is being written. All places are counted in code points.
class TextEdit {
 public:
  size_t limit = 0;  // 0 = none
  bool hasLines = false;

  const std::u32string& Text() const { return text; }
  size_t Caret() const { return caret; }
  size_t SelectionStart() const { return std::min(caret, anchor); }
  size_t SelectionEnd() const { return std::max(caret, anchor); }
  std::u32string Selected() const { return text.substr(SelectionStart(), SelectionEnd() - SelectionStart()); }

  void SetText(std::u32string_view words);  // as much of it as is allowed; the caret goes to its end
  void Insert(std::u32string_view words);   // in place of what is selected
  // What is selected, else one character: before the caret, or behind it.
  void Erase(bool forward);
  void MoveTo(size_t place, bool selecting);
  // To the neighbour, or to that end of what is selected.
  void Step(bool forward, bool selecting);
  void SelectAll();

 private:
  std::u32string text;
  size_t caret = 0, anchor = 0;  // what lies between them is selected
};
