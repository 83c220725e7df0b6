#pragma once
// Layouts that place the children of their node.
#include <span>
#include <vector>

#include "engine/object/Layout.h"

// Across the line: Fill stretches what has no size of its own.
ENUM(Align, Start, Center, End, Fill)

// Two columns in place of one, beside each other
struct ColumnSplit {
  size_t count = 0;           // of the children in the left one; 0: there is only one column
  float left = 0, right = 0;  // their widths
};

// Children in a line. They get what they wish; what is left over goes to those that grow, what is missing is taken from
// all down to their smallest size.
class Line : public LayoutPart {
  FIELDS(LayoutPart, gap, padding, align, justify, even, optional, scrolls)
  float gap = 0;
  Borders padding;
  Align align = Align::Fill;     // across the line; Start is left or top
  Align justify = Align::Start;  // along the line, when nobody grows
  bool even = false;             // those that grow share all the room that the others leave, whatever they wish
  bool optional = false;         // without children it takes no room itself
  bool scrolls = false;          // a column that may be higher than its node; see ColumnScroll
  bool isRow;                    // code may turn it

  float Missing() const { return missing; }  // so much of it finds no room
  void ScrollTo(float hidden);               // above the node's upper edge

  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;
  bool Arranges() const override { return true; }
  void Arrange() override;
  bool TakesRoom() const override;

  // --- For a ColumnRule
  struct Part {
    Node* node;
    Node::Wish wish;
    float size;              // along the line
    float x = 0, width = 0;  // in a column
    bool isBeside = false;   // the next one, in one line
  };
  using Children = std::span<Node* const>;

  void MeasureColumn(Children children, float width, std::vector<Part>& parts) const;
  // Shares out `room` along the line.
  void Share(std::vector<Part>& parts, float room) const;
  float FirstOffset(const std::vector<Part>& parts, float room, Align justify) const;

 protected:
  explicit Line(bool isRow) : isRow(isRow) {}

 private:
  ColumnSplit SplitOf(Children children, float width) const;
  void ShareWidths(Children children, float width, std::vector<Part>& parts) const;
  Node::Wish HeightOfRow(Children children, float width) const;
  Node::Wish HeightOfColumn(Children children, float width) const;
  float Gaps(const std::vector<Part>& parts) const;
  void PlaceRow(Children children, const Rect& inside);
  void PlaceColumn(Children children, Rect inside, Align justify);
  float MissingHeight(const std::vector<Part>& parts, float height) const;
  float Tighten(const std::vector<Part>& parts, Rect& inside);

  float missing = 0, hidden = 0;
};

// What a game's columns do otherwise than others.
class ColumnRule {
 public:
  static inline const ColumnRule* ofGame = nullptr;

  virtual ColumnSplit SplitOf(Line::Children children, float width) const = 0;
  virtual Align PlaceLeft(const Line& column, Line::Children children, const Rect& inside) const = 0;  // for the right
  virtual void Fit(std::vector<Line::Part>& parts, float width) const = 0;  // their widths and places

 protected:
  ~ColumnRule() = default;
};

class Row : public Line {
  FIELDS(Line)
  Row() : Line(true) {}
};

class Column : public Line {
  FIELDS(Line)
  Column() : Line(false) {}
};

ENUM(GridCorner, UpperLeft, UpperRight, LowerLeft, LowerRight)
ENUM(GridAxis, Horizontal, Vertical)

// Cells of one size, in rows or columns from one of the corners.
class Grid : public LayoutPart {
  FIELDS(LayoutPart, cell, gap, padding, startCorner, startAxis, columns, rows, align, alignDown, fills)
  Vec2 cell{100, 100};
  Vec2 gap;
  Borders padding;
  GridCorner startCorner = GridCorner::UpperLeft;
  GridAxis startAxis = GridAxis::Horizontal;
  int columns = 0;  // 0: as many as fit, or as `rows` needs
  int rows = 0;
  Align align = Align::Start, alignDown = Align::Start;  // from the left, and from the top
  bool fills = false;                                    // cells are wider than `cell` where that leaves room

  Node::Wish WishWidth() override;
  Node::Wish WishHeight(float width) override;
  bool Arranges() const override { return true; }
  void Arrange() override;

 protected:
  virtual bool AlignsLastLine() const { return false; }

 private:
  int Columns(float width, int count) const;
  int Rows(int across, int count) const;
  int InLine(const Rect& inside, int across, int count) const;
};

// Its last line, which may be shorter, is aligned by itself: in the middle under the others, for one.
class GridLayoutGroupCenter : public Grid {
  FIELDS(Grid)

 protected:
  bool AlignsLastLine() const override { return true; }
};
