/*
 * Tests how rows, columns and grids place the children of a box and which size they give to the
 * box itself. The fixture owns the box; a test adds a layout and children to it, then compares
 * sizes and places worked out by hand. Fields of a layout are plain values, so after changing them
 * a test calls LayoutChanged or sets a size before it looks again.
 */
#include "engine/elements/Rows.h"

#include <gtest/gtest.h>

namespace {

struct RowsTest : testing::Test {
  ~RowsTest() override { box->Destroy(); }
  Node* Child(Vec2 size, Node::Share share = {}) {
    Node* child = box->Add("child");
    child->SetSize(size);
    child->SetLayoutShare(share);
    return child;
  }
  Node* box = Node::New("box", Scene());
};

// The rectangle as the parent sees it from its lower left corner.
Rect Placed(const Node* node) {
  // Global y runs upwards, so y = 0 means the bottom of the parent and the first line of a column
  // has the largest y.
  Rect rect = node->GlobalRect(), parent = node->Parent()->GlobalRect();
  return {rect.x - parent.x, rect.y - parent.y, rect.width, rect.height};
}

TEST_F(RowsTest, ARowSharesOutItsRoom) {
  auto* row = box->Add<Row>();
  row->gap = 10;
  row->padding = {5, 6, 7, 8};
  Node* fixed = Child({100, 40});
  Node* grows = Child({Auto, Auto}, {.min = {50, 0}, .grow = {1, 0}});
  Node* growsMore = Child({Auto, Auto}, {.grow = {3, 0}});
  // Without a size of its own the box takes what its content needs. The padding is left, top,
  // right, bottom: 182 wide and 54 high.
  EXPECT_EQ(box->Size(), (Vec2{5 + 100 + 50 + 20 + 7, 40 + 14}));
  // 582 leaves 400 over the needed 182, shared 1 to 3: the first gets 50 + 100 = 150, the other
  // 300. Children with automatic height fill 100 - 14 = 86.
  box->SetSize({582, 100});
  EXPECT_EQ(Placed(fixed), (Rect{5, 54, 100, 40}));
  EXPECT_EQ(Placed(grows), (Rect{115, 8, 150, 86}));
  EXPECT_EQ(Placed(growsMore), (Rect{275, 8, 300, 86}));
  row->align = Align::Center;
  grows->SetActive(false);
  growsMore->SetLayoutShare({.ignored = true});
  row->justify = Align::End;
  box->LayoutChanged();
  // The inactive and the ignored child take no room and no gap, so the fixed one ends at the right
  // padding: 582 - 7 - 100 = 475. Centred, it lies at 8 + (86 - 40) / 2 = 31.
  EXPECT_EQ(Placed(fixed), (Rect{475, 31, 100, 40}));
}

TEST_F(RowsTest, AColumnPassesItsWidthToWhatWraps) {
  struct Wrapping : LayoutPart {  // 1000 units of text in lines of 20
    Node::Wish WishWidth() override { return {0, 1000, 0}; }
    Node::Wish WishHeight(float width) override { return {20, 20 * std::ceil(1000 / width), 0}; }
  };
  box->Add<Column>();
  box->SetWidth(300);
  Node* text = box->Add("text");
  text->Add<Wrapping>();
  Node* last = Child({50, 10});
  // The height depends on the width given: 1000 / 300 needs 4 lines, so 80 + 10 = 90. At 600 it is
  // 2 lines, so 40 + 10 = 50.
  EXPECT_EQ(box->Size(), (Vec2{300, 90}));
  EXPECT_EQ(Placed(text), (Rect{0, 10, 300, 80}));
  box->SetWidth(600);
  EXPECT_EQ(Placed(last), (Rect{0, 0, 50, 10}));
  EXPECT_EQ(box->Size().y, 50);
  box->SetHeight(20);
  // The text shrinks from 40 to its minimum of 20 and no further, though with the other child that
  // is still more than the box has.
  EXPECT_EQ(Placed(text).height, 20) << "too little room takes from what can give";
}

TEST_F(RowsTest, AGridFillsItsLines) {
  auto* grid = box->Add<Grid>();
  grid->cell = {100, 50};
  grid->gap = {10, 20};
  box->SetWidth(330);
  for (int i = 0; i < 5; i++) Child({Auto, Auto});
  // Three cells and two gaps take 320 of 330, so five children need two lines: 2 * 50 + 20 = 120.
  EXPECT_EQ(box->Size().y, 120);
  EXPECT_EQ(Placed(box->Children()[4]), (Rect{110, 0, 100, 50}));
  grid->startCorner = GridCorner::LowerRight;
  box->LayoutChanged();
  // 220 and not 230: the corner is that of the 320 wide block of cells, which itself stays at the
  // left.
  EXPECT_EQ(Placed(box->Children()[0]), (Rect{220, 0, 100, 50}));
  EXPECT_EQ(Placed(box->Children()[3]), (Rect{220, 70, 100, 50}));
  grid->startCorner = GridCorner::UpperLeft;
  grid->startAxis = GridAxis::Vertical;
  box->LayoutChanged();
  EXPECT_EQ(Placed(box->Children()[1]), (Rect{0, 0, 100, 50}));
  EXPECT_EQ(Placed(box->Children()[4]), (Rect{220, 70, 100, 50}));
  grid->rows = 4;
  box->LayoutChanged();
  EXPECT_EQ(Placed(box->Children()[3]), (Rect{0, 0, 100, 50}));
  // Four rows are 4 * 50 + 3 * 20 = 260 high, so the fifth child starts a second column at 260 -
  // 50 = 210.
  EXPECT_EQ(Placed(box->Children()[4]), (Rect{110, 210, 100, 50}));
}

TEST_F(RowsTest, TheLastLineOfAGridIsAlignedByItself) {
  auto* grid = box->Add<GridLayoutGroupCenter>();
  grid->cell = {100, 50};
  grid->gap = {10, 20};
  grid->align = Align::Center;
  box->SetWidth(430);
  for (int i = 0; i < 5; i++) Child({Auto, Auto});
  // Four cells fill the 430 exactly; the single one is centred at (430 - 100) / 2 = 165.
  EXPECT_EQ(Placed(box->Children()[4]), (Rect{165, 0, 100, 50})) << "four and one";
  grid->alignDown = Align::Center;
  box->SetHeight(160);
  // The lines need 120 of 160, and half of the remaining 40 lies below them.
  EXPECT_EQ(Placed(box->Children()[4]), (Rect{165, 20, 100, 50}));
}

}  // namespace
