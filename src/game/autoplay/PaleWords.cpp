#include "game/autoplay/PaleWords.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <set>
#include <vector>

#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/stage/Stage.h"

namespace {

float Luminance(Color32 c) {
  static const auto linear = [] {
    std::array<float, 256> all;
    for (int i = 0; i < 256; i++) all[size_t(i)] = std::pow(float(i) / 255, 2.2f);
    return all;
  }();
  return 0.2126f * linear[c.r] + 0.7152f * linear[c.g] + 0.0722f * linear[c.b];
}

float Contrast(float one, float other) { return (std::max(one, other) + 0.05f) / (std::min(one, other) + 0.05f); }

// Of all pixels in this part of the picture
std::vector<float> LuminancesIn(const Rect& area, const Pixels& picture) {
  const Screen& screen = TheScreen();
  auto column = [&](float x) { return std::clamp(int(screen.pixels.x / 2 + x * screen.scale), 0, picture.width); };
  auto row = [&](float y) { return std::clamp(int(screen.pixels.y / 2 - y * screen.scale), 0, picture.height); };
  std::vector<float> found;
  for (int y = row(area.Max().y); y < row(area.y); y++) {
    for (int x = column(area.x); x < column(area.Max().x); x++) found.push_back(Luminance(picture.Row(y)[x]));
  }
  return found;
}

// Letters leave more of their ground than they cover.
float ContrastTo(std::vector<float> ground, Color words) {
  constexpr float share = 0.4f;
  if (ground.empty()) return 21;
  const float own = Luminance(words);
  for (float& one : ground) one = Contrast(one, own);
  const auto place = ground.begin() + ptrdiff_t(float(ground.size()) * share);
  std::ranges::nth_element(ground, place, std::greater());
  return *place;
}

std::vector<Color> ColorsOf(const Label& label, const TextLine& line) {
  const MarkupText& markup = label.Words().Markup();
  const auto* surface = label.node->GetInParents<Surface>();
  std::vector<Color> colors;
  std::set<uint32_t> runs;
  for (uint32_t i = line.first; i < line.end; i++) {
    const TextLetter& letter = markup.letters[i];
    const bool isWord = letter.code > ' ' && letter.id.face != TextLetter::pictureFace;
    if (!isWord || !runs.insert(letter.run).second) continue;
    const TextRun& run = markup.runs[letter.run];
    const Color32 tag = surface ? surface->TagTone()(run.color) : run.color;
    Color color = run.colored ? Color{tag.r / 255.0f, tag.g / 255.0f, tag.b / 255.0f} : label.WordsColor();
    if (label.tones != Tones{}) color = color * ((label.tones.top + label.tones.bottom) * 0.5f);
    colors.push_back(color);
  }
  return colors;
}

}  // namespace

float ContrastOf(const Label& label, const TextLine& line, const Rect& ink, const Pixels& picture) {
  const float around = ink.height * 0.25f;
  const Rect area{ink.x, ink.y - around, ink.width, ink.height + 2 * around};
  const std::vector<float> ground =
      label.outline > 0 ? std::vector{Luminance(label.outlineColor)} : LuminancesIn(area, picture);
  float least = 21;
  for (Color color : ColorsOf(label, line)) least = std::min(least, ContrastTo(ground, color));
  return least;
}
