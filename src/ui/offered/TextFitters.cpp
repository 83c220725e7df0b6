/*
 * Gives nodes the size that a label elsewhere wishes for, plus an addition, held within limits.
 * TextSizeFitter remembers the wish it last fitted and acts again only when that differs, whereas
 * TextBackground compares with its node's present size, so it also overrides a size set from
 * elsewhere.
 */
#include "ui/offered/TextFitters.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/elements/Rows.h"

REGISTER(TextSizeFitter)
REGISTER(TextBackground)

namespace {

Vec2 WishOf(Label& text) {
  const float width = text.WishWidth().preferred;
  // A wrapping label is asked for its height at the width its node has now, not at the wished one.
  return {width, text.WishHeight(text.wrap ? text.node->Width() : width).preferred};
}

// The upper limit wins over the lower one: Within(50, 80, 60) gives 60. With the default -1 there
// is no upper limit.
float Within(float size, float least, float most) {
  size = std::max(size, least);
  return most > 0 ? std::min(size, most) : size;
}

}  // namespace

void TextSizeFitter::Fit() {
  LogInfo("TextSizeFitter::Fit");
  if (!target || !IsEnabled()) return;
  fitted = WishOf(*target);
  const Vec2 own = node->WantedSize(), wished = fitted + additionalSize;
  // What its row or column decides stays so.
  const bool isLaid = node->Parent() && node->Parent()->Get<Line>() && !node->LayoutShare().ignored;
  // Within a row or column, an axis left at Auto keeps that value; one with a size of its own is
  // still fitted.
  const bool fitsWidth = fitWidth && !(isLaid && own.x == Auto), fitsHeight = fitHeight && !(isLaid && own.y == Auto);
  node->SetSize({fitsWidth ? Within(wished.x, minWidth, maxWidth) : own.x,
                 fitsHeight ? Within(wished.y, minHeight, maxHeight) : own.y});
}

void TextSizeFitter::SetMaxHeight(float height) {
  maxHeight = height;
  Fit();
}

void TextSizeFitter::Follow() {
  if (target && WishOf(*target) != fitted) Fit();
}

void TextBackground::Follow() {
  if (!targetText) return;
  const Vec2 wished = WishOf(*targetText) + AdditionalSize;
  const Vec2 size{Within(wished.x, minWidth, maxWidth), Within(wished.y, minHeight, maxHeight)};
  if (size != node->Size()) node->SetSize(size);
}
