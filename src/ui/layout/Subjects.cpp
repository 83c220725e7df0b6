/*
 * Gives columns their rule for a screen on its side: a wide one is split into a left half, down to
 * the last Subject, and a right half with the rest. SplitOf decides the split, Fit narrows or
 * pairs parts that are already measured, and PlaceLeft lays out the left half by itself. The rule
 * keeps no state; it goes by the marks on the children and the width it is given.
 */
#include "ui/layout/Subjects.h"

#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/elements/Surface.h"

REGISTER(Subject)
REGISTER(SharesLine)
REGISTER(MostWidth)

namespace {

using Parts = std::vector<Line::Part>;

bool HasTwoHalves(float width) { return LiesOnItsSide() && width > 1200; }

// The right one is as wide as a whole window upright.
struct Halves {
  // `right` is worked out from `left`, so `left` must stay declared before it. A width of 1216
  // gives 546 and 654, with 16 between.
  explicit Halves(float width) : left((width - between) * 0.455f), right(width - between - left) {}

  static constexpr float between = 16;
  float left, right;
};

class WindowColumns final : public ColumnRule {
 public:
  WindowColumns() { ofGame = this; }

  ColumnSplit SplitOf(Line::Children children, float width) const override {
    if (!HasTwoHalves(width)) return {};
    auto isSubject = [](const Node* child) { return child->Get<Subject>(); };
    const auto last = std::find_if(children.rbegin(), children.rend(), isSubject);
    // Also true when there are no children, as rbegin() and rend() are then the same.
    if (last == children.rbegin()) return {};  // alone it has all the width
    const Halves halves(width);
    // Counts the children up to and including the last subject: at index 1 of 4 that is 2.
    return {size_t(children.rend() - last), halves.left, halves.right};
  }

  void Fit(Parts& parts, float width) const override {
    for (size_t i = 0; LiesOnItsSide() && i < parts.size(); i++) {
      Line::Part& part = parts[i];
      // With 992 units in a width of 1200 the part begins at 104.
      if (const auto* most = part.node->Get<MostWidth>(); most && part.size > most->units) {
        part.size = most->units;
        part.x = (width - part.size) / 2;
      }
      // Only the left one of a pair has isBeside, so of four neighbours the first two and the last
      // two pair up, and the middle two do not.
      const bool isSecond = i > 1 && parts[i - 2].isBeside;  // of the pair before
      if (HasTwoHalves(width) && i > 0 && !isSecond) ShareLine(parts[i - 1], part, width);
    }
  }

  // Unless a part fills the height, the subjects stand together, below what is above them.
  Align PlaceLeft(const Line& column, Line::Children children, const Rect& inside) const override {
    constexpr float widestGap = 40;  // that they add to their own
    Parts parts;
    column.MeasureColumn(children, inside.width, parts);
    for (Line::Part& part : parts) {
      const auto* subject = part.node->Get<Subject>();
      part.width = std::min(part.width, inside.width - 2 * Margin(column, *part.node));
      // Must be set before Share, which hands out the height.
      if (subject && subject->fills) part.wish.grow = std::max(part.wish.grow, 1.0f);
    }
    column.Share(parts, inside.height);
    const auto* ground = column.node->GetInParents<Surface>();
    const bool isOnPaper = ground && ground->paper;  // there one reads from the top
    auto isSubject = [](const Line::Part& part) { return part.node->Get<Subject>(); };
    const size_t first = size_t(std::ranges::find_if(parts, isSubject) - parts.begin());
    const float left = std::max(column.FirstOffset(parts, inside.height, Align::End), 0.0f);
    const float between = float(parts.size() - first - 1);
    // The free height goes in equal shares above, between and below the subjects, until a gap
    // reaches widestGap. With 90 left and two parts from the first subject on, each share is 30;
    // with 300 the gap stays at 40 and 130 go above and below.
    const float wider = isOnPaper ? 0 : std::clamp(left / (between + 2), 0.0f, widestGap);
    float y = inside.Max().y;
    for (size_t i = 0; i < parts.size(); i++) {
      if (i == first && !isOnPaper) y -= (left - wider * between) / 2;
      const Line::Part& part = parts[i];
      // y is the upper edge of the part and runs downwards, so the rect begins at y less its size.
      part.node->PlaceIn({inside.x + (inside.width - part.width) / 2, y - part.size, part.width, part.size});
      y -= part.size + column.gap + (i >= first ? wider : 0);
    }
    return isOnPaper ? Align::Start : Align::Center;
  }

 private:
  static void ShareLine(Line::Part& one, Line::Part& next, float width) {
    if (!one.node->Get<SharesLine>() || !next.node->Get<SharesLine>()) return;
    const Halves halves(width);
    one.size = halves.left;
    one.x = 0;
    one.isBeside = true;
    next.size = halves.right;
    next.x = width - halves.right;
  }

  // Where neither the column nor the part has a padding.
  static float Margin(const Line& column, const Node& part) {
    const auto* subject = part.Get<Subject>();
    const bool fills = subject && subject->fills;
    // A plain subject may touch the edges. One that fills keeps 16 on each side, one that is alone
    // or has no mark 28.
    if (column.padding.left > 0 || part.Get<SharesLine>() || (subject && !fills && !subject->alone)) return 0;
    return fills ? 16 : 28;
  }
};
// Nothing names this object, but its constructor sets ofGame; without it the rule would not be in
// force.
const WindowColumns windowColumns;

}  // namespace
