#pragma once
// Lists of any length. Rows exist only while they can be seen: one that leaves the view comes back as another one.
//
//   <Table name="Mails" gap="16"><Cell_Mail/></Table>
//
//   tableMails->Initialize(this, int(mails.size()), [this](int row, Cell_Mail& cell) { cell.Show(At(mails, row)); });
#include <climits>
#include <memory>

#include "engine/controls/ScrollRectEx.h"
#include "ui/lists/FillCell.h"

// From row 0 to the last one
ENUM(ListDirection, TopToBottom, BottomToTop, LeftToRight, RightToLeft)

// For lists with rows of several kinds or heights. It is the component that owns the list's data.
class UIAdvancedTableViewDelegate {
 public:
  virtual ~UIAdvancedTableViewDelegate() = default;
  virtual int NumberOfRows() = 0;
  virtual int PrefabIndexForRow(int row) { return 0; }  // which of the templates
  virtual float GetHeightForRow(int row) { return 0; }  // at least that of its template
  virtual void RefreshCellForRow(int row, Node& cell) = 0;
  virtual void RowClicked(int row) {}
};

class UITableView : public ScrollRectEx {
  FIELDS(ScrollRectEx, direction, columns, rowHeight, gap, paddingTop, paddingBottom, reverseScroll, reuseCells,
         emptyCell, cellTemplates)
 public:
  ListDirection direction = ListDirection::TopToBottom;
  int columns = 1;    // rows beside each other
  int rowHeight = 0;  // along the list; 0: as the template
  Vec2 gap;
  int paddingTop = 0, paddingBottom = 0;  // before the first row and after the last
  bool reverseScroll = false;             // stands at its end while it is short, and stays there while it grows
  bool reuseCells = true;                 // false: all rows exist, and the first ones appear two a frame
  Maybe<Node> emptyCell;                  // shown while there are no rows
  // Default: the children of the content that do not float
  std::vector<Ref<Node>> cellTemplates;

  // `owner` is the one whose functions these are. `click` is for rows that are buttons or a TouchArea.
  void Initialize(Component* owner, int count, FillCell<int> fill, std::function<void(int)> click = {});
  void Initialize(UIAdvancedTableViewDelegate* delegate);
  // Fills all rows that are seen, with heights and number asked anew. A press on one of them goes on.
  void ReloadData();

  // These hold until the player scrolls, also when the list gets another size, as on a page that is not seen yet.
  void ScrollsToTop() { Aim(0, 1); }
  void ScrollsToBottom() { Aim(theEnd, 0); }  // and stays there while rows are added
  // Brings a row to this place of the view: 1 its beginning, 0 its end. Twice the padding stays free before it.
  void ScrollsToIndex(int row, float pivot = 1);
  bool IsScrolling() const;  // away from its end, so that new rows there can't be seen

  void Created() override { SetUp(); }
  void Resized() override;
  void LateUpdate() override;
  void OnBeginDrag(const Touch& touch) override;
  bool OnWheel(Vec2 steps) override;

 protected:
  void ContentMoved() override { ShowRows(); }

 private:
  class Content;
  struct PlainRows;
  static constexpr int theEnd = INT_MAX;  // as a row to aim at
  struct Row {
    int index, kind;
    Ref<Node> cell;
  };

  void SetUp();
  void Bind(Component* owner, std::shared_ptr<UIAdvancedTableViewDelegate> delegate);
  void Measure();
  float HeightOf(int row, std::vector<float>& ofTemplates) const;
  void ShowRows();
  void ShowRow(int index);
  Node* TakeCell(int kind);
  void PutAway(const Row& row);
  void ClickRow(const Node* cell);

  // Along the list, from the beginning of its content
  bool IsVertical() const { return direction <= ListDirection::BottomToTop; }
  float Along(Vec2 size) const { return IsVertical() ? size.y : size.x; }
  float Across(Vec2 size) const { return IsVertical() ? size.x : size.y; }
  float WidthOf(const Node& cell) const;
  float BeginOf(size_t line) const { return line == 0 ? float(paddingTop) : ends[line - 1] + Along(gap); }
  float Length() const { return (ends.empty() ? float(paddingTop) : ends.back()) + float(paddingBottom); }
  float Offset() const;  // of the view
  void Aim(int row, float pivot);
  void ScrollToAim();
  std::pair<int, int> SeenRows() const;
  Rect PlaceOf(const Row& row) const;

  std::shared_ptr<UIAdvancedTableViewDelegate> delegate;
  Ref<Component> owner;
  int count = 0;
  std::vector<float> ends;  // of each line of rows

  std::vector<Row> rows;      // that exist, in their order
  std::vector<Row> returned;  // while all rows are filled anew: their cells, which still show
  std::vector<Row> pool;      // hidden cells
  int aimedRow = -1;          // -1: the player has scrolled
  float aimedPivot = 1;
  int changes = 0;         // tells a function that one that it called has done its work
  int mostRows = INT_MAX;  // while the first ones appear
  uint64_t lastFrame = 0;
  Vec2 measuredSize;
};

// The names by which screens know lists of several kinds of rows, and those that run another way.
using UIAdvancedTableView = UITableView;
using UITableViewEx = UITableView;
