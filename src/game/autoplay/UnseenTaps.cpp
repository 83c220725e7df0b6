/*
 * Taps targets of a screen, one at a time inside InACopy, and compares what is drawn afterwards
 * with what is drawn when nothing is tapped. FindUnseenTaps first makes sure that the untouched
 * pictures repeat, then hands them to WhatIsUnseen with one target after another, over up to three
 * pages of the lists. A tap is named when something comes of it but one of the two early looks
 * shows no change.
 */
#include "game/autoplay/UnseenTaps.h"

#include <fmt/format.h>

#include <map>

#include "engine/draw/NullRenderer.h"
#include "engine/input/PushInput.h"
#include "engine/stage/DrawList.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Lines.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/Steps.h"

namespace {

// A number for what is drawn now.
std::string Picture() {
  DrawStage(ActiveRenderer());
  const std::vector<PlacedVertex>& vertices = ActiveRenderer().LastFrame().vertices;
  const std::string_view bytes(reinterpret_cast<const char*>(vertices.data()), vertices.size() * sizeof vertices[0]);
  return std::to_string(std::hash<std::string_view>()(bytes));
}

enum Look { AtOnce, AfterPress, AfterAnswer, LookCount };

Lines PicturesAfter(const Node* tapped, Look last) {
  const double waits[] = {0.1, 0.5, Session::Get().line.AnswerSeconds() + 1};
  // The waits add up: the looks come 0.1, 0.6 and AnswerSeconds() + 1.6 seconds after the tap.
  return InACopy(30, [&] {
    NullRenderer quick;
    if (tapped) PushTap(tapped->GlobalRect().Center());
    Lines pictures;
    for (int look = AtOnce; look <= last; look++) {
      Pass(waits[look]);
      pictures.push_back(Picture());
    }
    return pictures;
  });
}

// "" when all is well, or when nothing comes of it.
std::string WhatIsUnseen(const Node& target, const Lines& untouched) {
  Lines seen = PicturesAfter(&target, AfterPress);
  if (seen.size() <= AfterPress) return "the game did not go on";
  const bool isSeen = seen[AtOnce] != untouched[AtOnce], isAwaited = seen[AfterPress] != untouched[AfterPress];
  if (isSeen && isAwaited) return "";
  // The long look is taken only now, since it is needed just to tell a tap that does nothing from
  // one whose effect comes unannounced.
  seen = PicturesAfter(&target, AfterAnswer);
  if (seen.size() == LookCount && seen[AfterAnswer] == untouched[AfterAnswer]) return "";
  return isSeen ? "nobody sees that an answer is awaited" : "nobody sees the tap at once";
}

}  // namespace

void FindUnseenTaps(const std::string& screen) {
  constexpr int mostAlike = 2, mostPages = 3;  // cells of one list, and half pages of it
  if (screen != "lobby") OpenSample(screen);
  Pass(1);
  std::map<std::string, int> tried;
  int places = 0;
  for (int page = 1; page <= mostPages; page++) {
    const Lines untouched = PicturesAfter(nullptr, AfterAnswer);
    // Two untouched runs must match, or a difference after a tap would prove nothing.
    if (untouched.size() < LookCount || untouched != PicturesAfter(nullptr, AfterAnswer))
      return fmt::print("{}: the picture is another one each time, so no tap can be seen in it\n", screen);
    for (const Node* target : TapTargets()) {
      const std::string path = PathOf(*target);
      // Counted over all pages, so a third cell with the same path is skipped.
      if (tried[path]++ >= mostAlike) continue;
      places++;
      const std::string unseen = WhatIsUnseen(*target, untouched);
      if (!unseen.empty()) fmt::print("{}: {}: {}\n", screen, path, unseen);
    }
    if (!TurnLists()) break;
    Pass(0.5);
  }
  fmt::print("{}: {} places were tapped\n", screen, places);
}
