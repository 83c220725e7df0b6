/*
 * Lets a column scroll through an empty content that is as tall as the column's room plus what is
 * missing. The scroll view moves this content, and ContentMoved passes the distance on to the
 * column.
 */
#include "engine/controls/ColumnScroll.h"

#include "engine/stage/Drawable.h"

REGISTER(ColumnScroll)

void ColumnScroll::Created() {
  column = node->GetOrAdd<Column>();
  if (Mask* edge = node->Get<Mask>()) edge->SetEnabled(false);  // badges stand out of what fits
}

void ColumnScroll::Follow() {
  const float height = node->LaidRect().height + column->Missing();
  if (content->WantedSize().y != height) content->SetHeight(height);
  if (Mask* edge = node->Get<Mask>(); edge && edge->IsEnabled() != IsTight()) edge->SetEnabled(IsTight());
  ScrollRectEx::Follow();
}

// The distance between the upper edges: content at 130 and view at 100 scroll the column by 30.
void ColumnScroll::ContentMoved() { column->ScrollTo(IsTight() ? ContentArea().Max().y - ViewArea().Max().y : 0); }
