// 2,000 letters, a third of them in colour tags, with another number in each frame.
#include <fmt/format.h>

#include "Bench.h"
#include "engine/draw/NullRenderer.h"
#include "engine/text/TextPainter.h"

namespace {

// A line shows 35 letters and its end, 11 of them coloured, so 56 lines come to 2,016.
std::string Report(int number) {
  std::string text;
  for (int i = 0; i < 56; i++) {
    text += fmt::format("The crab lost <color=#FF8A94>{} health</color> to a star\n", number + i);
  }
  return text;
}

Measured Reports() {
  NullRenderer renderer;
  TextLayout layout;
  layout.SetBox({0, 0, 1000, 1800});
  std::vector<std::string> reports;
  // Written beforehand, so that formatting is not measured. The numbers stay between 1000 and
  // 2868, so all reports are equally long, and the 200 frames of warm-up show each of them four
  // times.
  for (int i = 0; i < 50; i++) reports.push_back(Report(1000 + i * 37));
  size_t frame = 0;
  return MeasureFrames(2000, [&] {
    renderer.BeginFrame({1080, 1920}, {});
    layout.SetText(reports[frame++ % reports.size()]);
    PaintText(layout, {}, renderer);
  });
}

}  // namespace

BENCH(ChangingText, "ms", 0.43) { return Reports().milliseconds; }
BENCH(ChangingTextAllocations, "allocations", 0) { return Reports().allocations; }
