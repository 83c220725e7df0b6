#pragma once
#include "engine/controls/Contents.h"
#include "engine/controls/Control.h"
#include "engine/controls/TextEdit.h"
#include "engine/input/KeyboardHandler.h"

// A text that the player writes. `onValueChanged` comes with each change, `submitted` with the enter key of a text of
// one line, `ended` when the keyboard is given up.
class TextInput : public ValueControl<std::string>, public KeyboardHandler {
  FIELDS(ValueControl<std::string>, label, placeholder, characterLimit, readOnly, hasLines, keepsFocus, submitted,
         ended)
 public:
  Ref<TextHolder> label;    // a text longer than the label's parent moves, so that the caret stays in it
  Maybe<Node> placeholder;  // shown while the text is empty
  int characterLimit = 0;   // 0 = none
  bool hasLines = false;
  bool keepsFocus = false;  // after the enter key
  Event<std::string> submitted, ended;

  void Focus();  // opens the keyboard, unless the text can't be changed
  void Unfocus();
  bool IsFocused() const { return KeyboardOwner() == this; }
  bool IsReadOnly() const { return readOnly; }
  void SetReadOnly(bool on);

  void Created() override;
  bool TakesDrag(const Touch& touch, bool isLeftOver) override { return IsFocused(); }
  void OnBeginDrag(const Touch& touch) override;
  void OnDrag(const Touch& touch) override;
  void OnClick(const Touch& touch) override;
  void OnFocus() override;
  void OnUnfocus() override;
  void OnWords(std::string_view words) override;
  void OnComposing(std::string_view words, int caret) override;
  void OnKey(Key key, bool shift, bool control) override;

  // Caret, selection and what is being composed; in the label's units.
  void DrawMarks(Painter& painter, Color color) const;

 protected:
  std::string Fitting(std::string wanted) const override;
  void Refresh() override;

 private:
  void OnShortcut(Key key);
  void TakeEdited();
  void MoveLine(bool up, bool selecting);
  void ShowCaret();
  size_t LetterUnder(const Touch& touch) const;
  size_t ShownCaret() const { return edit.Caret() + (composing.empty() ? 0 : composingCaret); }
  TextEdit Rules() const;

  bool readOnly = false;
  TextEdit edit;
  std::u32string composing;
  size_t composingCaret = 0;
  double shownSince = 0;  // the caret blinks from here on
  Vec2 labelRest;
  Ref<Node> marks;
};
