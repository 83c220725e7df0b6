#include "engine/elements/Surface.h"

#include <algorithm>

REGISTER(Surface)

namespace {

struct Pair {
  Color32 night, paper;
};

constexpr Color32 Rgb(uint32_t rgb) { return {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb), 255}; }

// What carries a meaning has a tone for each ground. On paper it can be read in a well, too, which is darker.
constexpr Pair pairs[] = {
    {Rgb(0xFFF6E0), Rgb(0x1E1729)},  // words
    {Rgb(0xFFFFFF), Rgb(0x1E1729)},  // white ones
    {Rgb(0xB9C2F2), Rgb(0x66505A)},  // quiet ones
    {Rgb(0xF2B944), Rgb(0x7A500B)},  // gold
    {Rgb(0x7FE0A8), Rgb(0x186541)},  // more
    {Rgb(0xFF8A94), Rgb(0xA92239)},  // less
    {Rgb(0xB4B1C4), Rgb(0x5A5762)},  // the grades
    {Rgb(0x6CC264), Rgb(0x286523)}, {Rgb(0x4FA2F2), Rgb(0x1C599E)}, {Rgb(0xB98CF6), Rgb(0x7237BB)},
    {Rgb(0xF59A38), Rgb(0x8A4605)}, {Rgb(0xFC6C82), Rgb(0xA9223B)}, {Rgb(0x35D0C4), Rgb(0x0A635D)},
    {Rgb(0xFFEBA6), Rgb(0x705400)},
};

const Pair* FindPair(Color32 night) {
  night.a = 255;
  auto found = std::ranges::find(pairs, night, &Pair::night);
  return found == std::end(pairs) ? nullptr : found;
}

float Lightness(Color c) { return 0.2126f * c.r * c.r + 0.7152f * c.g * c.g + 0.0722f * c.b * c.b; }

Color FromBytes(Color32 c) { return {c.r / 255.0f, c.g / 255.0f, c.b / 255.0f, c.a / 255.0f}; }

// The nearest tone that has one for paper, unless it can be read there itself: with a contrast of 4.5.
Color32 OnPaper(Color32 tag) {
  constexpr float lightestOnPaper = 0.11f;
  if (Lightness(FromBytes(tag)) <= lightestOnPaper) return tag;
  auto distance = [tag](const Pair& pair) {
    const int red = pair.night.r - tag.r, green = pair.night.g - tag.g, blue = pair.night.b - tag.b;
    const int warmth = (pair.night.r + tag.r) / 2;  // eyes tell reds apart better where there is more of it
    return (512 + warmth) * red * red + 1024 * green * green + (767 - warmth) * blue * blue;
  };
  const Color32 paper = std::ranges::min_element(pairs, {}, distance)->paper;
  return {paper.r, paper.g, paper.b, tag.a};
}

// A dark colour gets as light as it must be for a contrast of 4.5.
Color32 OnNight(Color32 tag) {
  constexpr float darkestOnNight = 0.28f, step = 0.05f;
  const Color dark = FromBytes(tag);
  Color color = dark;
  for (float white = step; Lightness(color) < darkestOnNight; white += step)
    color = (dark * (1 - white) + Color{white, white, white, 0}).WithAlpha(dark.a);
  return Lightness(dark) < darkestOnNight ? Color32(color) : tag;
}

}  // namespace

Color Surface::Tone(Color night) const {
  Color32 bytes = night;
  if (Color32(night.WithAlpha(1)) == Color32(paperLit) && words != paperLit) return words.WithAlpha(night.a * words.a);
  const Pair* pair = paper ? FindPair(bytes) : nullptr;
  return pair ? FromBytes(pair->paper).WithAlpha(night.a) : night;
}

Color Surface::WordsTone(Color night) const {
  const Color tone = Tone(night);
  return tone == night ? FromBytes(TagTone()(night)).WithAlpha(night.a) : tone;
}

Color32 (*Surface::TagTone() const)(Color32) { return paper ? OnPaper : OnNight; }

// --- looks

void Surface::SetLook(std::string_view name) {
  look = name;
  Refresh();
}

void Surface::ShowState(std::string_view to) {
  auto turnsGrey = [this] { return (state == "off" || state == "held") && !FindLook("off"); };
  const bool wasGrey = turnsGrey();
  if (to != "locked" || state != "off" || FindLook(to)) state = to;  // a lock leaves one that is off as it looks
  // Else its owner may have made it so.
  if (turnsGrey() != wasGrey) node->grey = wasGrey ? 0 : 1;
  Refresh();
}

const Surface::Look* Surface::FindLook(std::string_view name) const {
  auto found = std::ranges::find(looks, name, &Look::name);
  return found == looks.end() ? nullptr : &*found;
}

void Surface::Refresh() {
  const Look* shown = FindLook(state == "held" ? FindLook("off") ? "off" : "on" : state);
  if (!shown) shown = FindLook(look);
  if (!shown) return;
  SetPicture(shown->picture);
  paper = shown->paper;
  words = shown->words;
  if (shown->order != InheritedOrder) node->order = shown->order;
  if (contents && shown->shift != shifted) ShiftContents(shown->shift);
}

void Surface::ShiftContents(Vec2 to) {
  StopTweens(contents.Get(), true);
  Vec2 place = contents->Position() + to - shifted;
  shifted = to;
  if (glide > 0 && IsActive()) {
    MoveTo(contents.Get(), place, glide).SetRealTime();
  } else {
    contents->SetPosition(place);
  }
}

// --- layout

Node::Wish Surface::WishWidth() {
  if (!picture || !picture->Stretches()) return Image::WishWidth();
  float borders = picture->stretch.left + picture->stretch.right;
  return {borders, borders, 0};
}

Node::Wish Surface::WishHeight(float width) {
  if (!picture || !picture->Stretches()) return Image::WishHeight(width);
  float borders = picture->stretch.top + picture->stretch.bottom;
  return {borders, borders, 0};
}
