/*
 * Joins a TextEdit, which holds caret and selection, with the value, a label and the keyboard.
 * Words, keys and pasted text change `edit` first; TakeEdited then copies its text to the value,
 * refreshes the label and tells listeners. Words that an input method is still composing stay
 * apart in `composing` and are only shown, at the caret. While it has the keyboard, a marks node
 * on the label draws caret and selection, and the label is shifted so that the caret stays in
 * view.
 */
#include "engine/controls/TextInput.h"

#include <SDL.h>

#include "engine/draw/Shapes.h"
#include "engine/frame/Time.h"
#include "engine/text/Utf8.h"

REGISTER(TextInput)

namespace {

constexpr float caretWidth = 3;
constexpr double blink = 0.5;  // seconds

// Stands in front of the label while the text is written.
class TextMarks : public Drawable {
 public:
  Ref<TextInput> input;

  // The marks node itself has no size, so the label's rectangle stands for it.
  Rect Bounds() const override { return node->Parent()->LaidRect(); }
  void Draw(Painter& painter) override {
    if (input) input->DrawMarks(painter, color);
  }
};

}  // namespace

// --- the value

TextEdit TextInput::Rules() const {
  TextEdit rules;
  rules.limit = size_t(std::max(characterLimit, 0));
  rules.hasLines = hasLines;
  return rules;
}

std::string TextInput::Fitting(std::string wanted) const {
  TextEdit fitting = Rules();
  fitting.SetText(ToCodePoints(wanted));
  return ToUtf8(fitting.Text());
}

void TextInput::Created() {
  // ShowCaret measures each shift from this place, and giving up the keyboard brings the label
  // back to it.
  if (label) labelRest = label->node->Position();
  ValueControl::Created();
}

void TextInput::SetReadOnly(bool on) {
  readOnly = on;
  if (on) Unfocus();
}

void TextInput::Refresh() {
  Control::Refresh();
  // Only a value set from elsewhere differs here. It starts a new edit with the caret at the end,
  // while after typing both are equal, so caret and selection stay.
  if (std::u32string now = ToCodePoints(value); now != edit.Text()) {
    edit = Rules();
    edit.SetText(now);
  }
  std::u32string shown = edit.Text();
  // With the caret between b and c of "abc" and x being composed, the label shows "abxc", but the
  // value stays "abc".
  shown.insert(edit.Caret(), composing);
  if (label) label->SetLiteralText(ToUtf8(shown));
  if (placeholder) placeholder->SetActive(shown.empty());
  if (IsFocused()) ShowCaret();
}

// --- the keyboard

void TextInput::Focus() {
  if (IsActive() && IsInteractable() && !readOnly) GiveKeyboard(this);
}

void TextInput::Unfocus() {
  if (IsFocused()) GiveKeyboard(nullptr);
}

void TextInput::OnFocus() {
  edit.limit = Rules().limit;
  edit.hasLines = hasLines;
  if (!label) return;
  marks = label->node->Add("Marks");
  marks->SetAnchor(label->node->Pivot());
  marks->SetSize({0, 0});
  auto* drawn = marks->Add<TextMarks>();
  drawn->input = this;
  drawn->color = label->WordsColor();
  drawn->touchable = false;
  ShowCaret();
}

void TextInput::OnUnfocus() {
  // Must come before `ended`, so that the value told there has these words. OnWords clears
  // `composing` first, but works on the converted copy.
  if (!composing.empty()) OnWords(ToUtf8(composing));  // as far as it was written
  if (marks) marks->Destroy();
  if (label) label->node->SetPosition(labelRest);
  ended(value);
}

void TextInput::OnWords(std::string_view words) {
  composing.clear();
  edit.Insert(ToCodePoints(words));
  TakeEdited();
}

void TextInput::OnComposing(std::string_view words, int caret) {
  // Only the first composing words remove the selection; later ones just replace `composing`.
  if (composing.empty() && !words.empty()) edit.Insert({});  // it replaces what is selected
  composing = ToCodePoints(words);
  // A negative caret becomes 0, and one too far right goes to the end of the composed words.
  composingCaret = std::min(size_t(std::max(caret, 0)), composing.size());
  TakeEdited();
}

void TextInput::TakeEdited() {
  std::string now = ToUtf8(edit.Text());
  bool isNew = now != value;
  // Set before Refresh, which would otherwise take the old value for a new text and throw the edit
  // away.
  value = now;
  Refresh();
  // Moves of the caret come through here as well, and they change no text.
  if (isNew) onValueChanged(value);
}

void TextInput::OnKey(Key key, bool shift, bool control) {
  if (!composing.empty()) return;  // the input method's
  if (control) return OnShortcut(key);
  switch (key) {
    case Key::Left:
    case Key::Right:
      edit.Step(key == Key::Right, shift);
      break;
    case Key::Up:
    case Key::Down:
      MoveLine(key == Key::Up, shift);
      break;
    case Key::Home:
      edit.MoveTo(0, shift);
      break;
    case Key::End:
      edit.MoveTo(edit.Text().size(), shift);
      break;
    case Key::Backspace:
    case Key::Delete:
      edit.Erase(key == Key::Delete);
      break;
    case Key::Back:
      return Unfocus();
    case Key::Enter:
      if (hasLines) {
        edit.Insert(U"\n");
        // Goes on to TakeEdited like the other editing keys, while the enter key of a single line
        // returns without it.
        break;
      }
      submitted(value);
      if (!keepsFocus) Unfocus();
      return;
    default:
      return;
  }
  TakeEdited();
}

void TextInput::OnShortcut(Key key) {
  if (key == Key::A) edit.SelectAll();
  if ((key == Key::C || key == Key::X) && !edit.Selected().empty()) {
    SDL_SetClipboardText(ToUtf8(edit.Selected()).c_str());
    if (key == Key::X) edit.Insert({});
  }
  if (key == Key::V) {
    char* words = SDL_GetClipboardText();
    // Pasting goes through Insert like typing: the limit holds, and line breaks become spaces in a
    // text of one line.
    edit.Insert(ToCodePoints(words));
    // SDL hands over a copy of the clipboard, which the caller must give back with SDL_free.
    SDL_free(words);
  }
  TakeEdited();
}

void TextInput::MoveLine(bool up, bool selecting) {
  if (!label) return;
  Rect caret = label->Caret(edit.Caret());
  // Looks for the letter one caret height above or below the caret's middle; y grows upwards.
  edit.MoveTo(label->LetterAt(caret.Center() + Vec2{0, up ? caret.height : -caret.height}), selecting);
}

// --- fingers

size_t TextInput::LetterUnder(const Touch& touch) const {
  return label ? label->LetterAt(label->node->GlobalMatrix().Inverse() * touch.at) : 0;
}

void TextInput::OnClick(const Touch& touch) {
  size_t letter = LetterUnder(touch);  // before the text moves to its caret
  Focus();
  // While words are being composed the caret must stay, since they are shown at its place.
  if (!IsFocused() || !composing.empty()) return;
  edit.MoveTo(letter, false);
  ShowCaret();
}

void TextInput::OnBeginDrag(const Touch& touch) { edit.MoveTo(LetterUnder(touch), false); }

void TextInput::OnDrag(const Touch& touch) {
  edit.MoveTo(LetterUnder(touch), true);
  ShowCaret();
}

// --- the caret

void TextInput::ShowCaret() {
  // Starts the blinking anew, so the caret is visible right after each move.
  shownSince = Time().real;
  if (!label) return;
  // Measured from rest each time, so that shifts don't add up.
  label->node->SetPosition(labelRest);
  Node* box = label->node->Parent();
  Rect room = box->LocalRect(), caret = label->Caret(ShownCaret());
  label->node->Size();  // brings its place up to date
  Matrix toBox = label->node->LocalMatrix();
  Vec2 low = toBox * caret.Min(), high = toBox * (caret.Max() + Vec2{caretWidth, 0});
  auto shift = [](float low, float high, float from, float to) {
    // In a room from 0 to 200, a caret that ends at 230 gives -30, and one that begins at -10
    // gives 10. One that is inside gives 0.
    return high > to ? to - high : low < from ? from - low : 0;
  };
  label->node->SetPosition(labelRest + Vec2{shift(low.x, high.x, room.x, room.Max().x),
                                            hasLines ? shift(low.y, high.y, room.y, room.Max().y) : 0});
  SetTypingPlace(box->GlobalRect());
}

void TextInput::DrawMarks(Painter& painter, Color color) const {
  size_t from = composing.empty() ? edit.SelectionStart() : edit.Caret();
  size_t to = composing.empty() ? edit.SelectionEnd() : from + composing.size();
  for (size_t letter = from; letter < to; letter++) {
    Rect start = label->Caret(letter), end = label->Caret(letter + 1);
    if (end.y != start.y) continue;  // the next one begins a line
    // Selected letters get a faint area as high as the line, composed ones a solid thin line at
    // their foot.
    float height = composing.empty() ? start.height : caretWidth;
    DrawRectangle(painter, {start.x, start.y, end.x - start.x, height}, color.WithAlpha(composing.empty() ? 0.3f : 1));
  }
  // Each round lasts one second: shown for the first half, hidden at 0.7. The selection is drawn
  // before this and doesn't blink.
  if (std::fmod(Time().real - shownSince, 2 * blink) > blink) return;
  Rect caret = label->Caret(ShownCaret());
  DrawRectangle(painter, {caret.x, caret.y, caretWidth, caret.height}, color);
}
