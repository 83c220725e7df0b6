/*
 * Dims the screen around one element while keeping that element usable. Initialize either lifts
 * the element above the mask or, in punch mode, leaves it in place and has a hole and a button
 * follow it. Follow keeps hole, button and cursor on elements that may move. Hide and Destroyed
 * both run PutBack, so a lifted element regains its old layer whichever comes first.
 */
#include "features/progression/guides/Popup_Guide_Mask.h"

#include "engine/controls/BringIntoView.h"
#include "engine/elements/Image.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Routine.h"
#include "engine/stage/Drawable.h"
#include "features/progression/guides/Spotlight.h"

REGISTER(Popup_Guide_Mask)

// Bare rows that their parts do not fill, such as tabs, are only as wide as these.
static Rect AreaOf(const Node& shown) {
  Rect area = shown.GlobalRect();
  if (!shown.Get<Row>() || shown.Get<Drawable>()) return area;
  // The edges start inverted and close in on the parts: parts spanning x 100 to 300 in a row from
  // 0 to 800 give 100 to 300. If no part counts, they stay inverted and the whole rect is
  // returned.
  float left = area.Max().x, right = area.x;
  for (const Node* part : shown.Children()) {
    if (!part->IsActive() || part->LayoutShare().ignored) continue;
    left = std::min(left, part->GlobalRect().x);
    right = std::max(right, part->GlobalRect().Max().x);
  }
  return left < right ? Rect::Between({left, area.y}, {right, area.Max().y}) : area;
}

void Popup_Guide_Mask::Initialize(Node& shown, Node* pointedAt, bool punches, std::function<void()> tapped) {
  constexpr double deafFor = 0.5;
  BringIntoView(shown);
  target = &shown;
  cursorTarget = pointedAt;
  punchMode = punches;
  rtMask->Find("Rim")->SetActive(punchMode);
  if (punchMode && tapped) {
    After(this, deafFor, [this, tapped] {
      bt->SetOnClick(this, tapped);
      Lift(bt->node, Layer::UI_Top);  // above whoever speaks
    });
  } else if (!punchMode) {
    // Must be saved before Lift, which changes the very values that PutBack restores.
    before = {shown.layer, shown.order, shown.isLifted};
    Lift(&shown, Layer::UI_Top);
  }
}

void Popup_Guide_Mask::Started() {
  UIPopup::Started();
  if (!target) Hide();
}

void Popup_Guide_Mask::Follow() {
  if (!target) return;
  const Rect area = AreaOf(*target), pointed = cursorTarget ? AreaOf(*cursorTarget) : area;
  if (punchMode) {
    Cover(*rtMask, area);
    Cover(*bt->node, pointed);
  }
  rtCursor->SetActive(bool(cursorTarget));
  rtCursor->SetScale({1, pointed.Center().y > node->GlobalRect().Center().y ? -1.0f : 1.0f});
  rtCursor->SetGlobalPosition(pointed.Center());
}

void Popup_Guide_Mask::PutBack() {
  // Emptying the target makes a second call do nothing and stops Follow.
  Ref<Node> lifted = std::exchange(target, {});
  if (!lifted || punchMode) return;
  lifted->layer = before.layer;
  lifted->order = before.order;
  lifted->isLifted = before.isLifted;
}

void Popup_Guide_Mask::Hide() {
  PutBack();
  UIPopup::Hide();
}

void Popup_Guide_Mask::Destroyed() {
  PutBack();
  UIPopup::Destroyed();
}
