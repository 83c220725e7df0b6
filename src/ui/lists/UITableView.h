#pragma once
// Lists of any length. Rows exist only while they can be seen: one that leaves the view comes back as another one.
//
//   <Table name="Mails" gap="16"><Cell_Mail/></Table>
//
//   tableMails->Initialize(this, mails, [this](int row, Cell_Mail& cell) { cell.Show(At(mails, row)); });
#include <any>
#include <climits>
#include <memory>

#include "engine/controls/ScrollRectEx.h"
#include "ui/lists/FillCell.h"

// From row 0 to the last one
ENUM(ListDirection, TOP_TO_BOTTOM, BOTTOM_TO_TOP, LEFT_TO_RIGHT, RIGHT_TO_LEFT)

// How many rows a list has or, when they may move under a finger, what they show: a tap is for what it was aimed at.
struct ListRows {
  ListRows(int count) : count(count) {}
  template <std::ranges::sized_range Shown>
  ListRows(const Shown& shown) : count(int(std::ranges::size(shown))) {
    for (const auto& one : shown) {
      if constexpr (requires { one->id(); })
        subjects.push_back(one->id());
      else if constexpr (requires { one.id(); })
        subjects.push_back(one.id());
      else
        subjects.push_back(int64_t(one));
    }
  }

  int count;
  std::vector<int64_t> subjects;
};

// For lists with sections, or with rows of several kinds or heights. It is the component that owns the list's data.
class UIAdvancedTableViewDelegate {
 public:
  virtual ~UIAdvancedTableViewDelegate() = default;
  virtual void RefreshCellForRow(int section, int row, Node& cell) = 0;
  virtual void RowClicked(int section, int row) {}
  virtual int NumberOfSections() { return 1; }
  virtual int NumberOfRowsInSection(int section) = 0;
  virtual int PrefabIndexForRow(int section, int row) { return 0; }  // which of the templates
  virtual float GetHeightForRow(int section, int row) { return 0; }  // at least that of its template
  virtual int64_t SubjectOfRow(int section, int row) { return 0; }   // whom or what it shows; see ListRows
};

class UITableView : public ScrollRectEx {
  FIELDS(ScrollRectEx, direction, columns, rowHeight, gap, paddingTop, paddingBottom, paddingHeight, paddingLeft,
         paddingRight, scrollable, isReverseOrder, reverseScroll, reuseCells, expandSize, emptyCell, prefabs)
 public:
  using Direction = ListDirection;
  Direction direction = Direction::TOP_TO_BOTTOM;
  int columns = 1;    // rows beside each other
  int rowHeight = 0;  // along the list; 0: as the template
  Vec2 gap;
  int paddingTop = 0, paddingBottom = 0;  // before the first row and after the last
  int paddingHeight = 0;                  // more of the latter
  int paddingLeft = 0, paddingRight = 0;  // beside the rows; above and below them in a list that runs sideways
  bool scrollable = true;
  bool isReverseOrder = false;  // each row lies under those that were there before it
  bool reverseScroll = false;   // stands at its end while it is short, and stays there while it grows
  bool reuseCells = true;       // false: all rows exist, and the first ones appear two a frame
  bool expandSize = true;       // a row that is higher than its template makes its cell higher, too
  Maybe<Node> emptyCell;        // shown while there are no rows
  // Default: the children of the content that do not float
  std::vector<Ref<Node>> prefabs;

  // `owner` is the one whose functions these are. `click` is for rows that are buttons.
  void Initialize(Component* owner, ListRows rows, FillCell<int> fill, std::function<void(int)> click = {});
  void Initialize(UIAdvancedTableViewDelegate* delegate);
  // The list keeps the elements and hands them all to `fill`. Rows need not be elements: `rows` says how many there
  // are.
  template <class T>
  using ElementDelegate = std::function<void(const std::vector<T>& elements, int row, Node& cell)>;
  template <class T>
  void Initialize(Component* owner, std::vector<T> elements, std::type_identity_t<ElementDelegate<T>> fill,
                  int rows = INT_MIN);
  template <class T>
  const std::vector<T>& GetElements() const;  // none when it was given others

  // Fills all rows that are seen, with heights and number asked anew. A press on one of them goes on.
  void ReloadData();
  void Initialize() { ReloadData(); }

  virtual void RefreshCell(int index, Node& cell);  // fills one of them
  void RefreshElements();                           // fills the rows that exist
  void Refresh() { ShowRows(); }                    // makes the rows that are seen
  void UpdateScroll() { Refresh(); }
  std::pair<int, int> GetRefreshIndexRange() const;  // these, and the first one after them

  // A list that is not seen stays where it is.
  void ScrollsToTop() { ScrollToRow(0, 1); }
  void ScrollsToBottom() { ScrollToRow(theEnd, 0); }
  // Brings a row to this place of the view: 1 its beginning, 0 its end. Twice the padding stays free before it.
  void ScrollsToIndex(int row, float pivot = 1);
  // To its beginning or, with `reverseScroll`, to its end. A negative row leads to the top.
  void ScrollsTo(int section, int row);
  bool IsScrolling() const;  // away from its end, so that new rows there can't be seen

  // Rows of all sections have numbers one after the other.
  int Count() const { return count; }
  int TotalRows() const { return count; }
  int GetSectionByIndex(int index) const;  // -1 when there is no such row
  int GetRowInSection(int index) const;
  int GetRowPrefabIndex(int index) const;
  Node* GetRowPrefab(int index) const;                   // null when there is no such row
  std::vector<Node*> GetRowPrefabPool(int index) const;  // hidden cells of the same template
  float GetRowHeight(int index) const;
  float GetRowHeight(int section, int row) const { return GetRowHeight(IndexOf(section, row)); }
  float GetRowOffset(int index) const;
  float TotalRowsHeight() const { return Length() - float(paddingTop) - float(paddingBottom + paddingHeight); }
  Node& ContentView() const { return *content; }

  void Created() override { SetUp(); }
  void Resized() override;
  void LateUpdate() override;

 protected:
  void ContentMoved() override { ShowRows(); }
  int IndexOf(int section, int row) const;  // -1 when there is no such row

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
  bool IsVertical() const { return direction <= ListDirection::BOTTOM_TO_TOP; }
  float Along(Vec2 size) const { return IsVertical() ? size.y : size.x; }
  float Across(Vec2 size) const { return IsVertical() ? size.x : size.y; }
  float WidthForRows() const { return Across(measuredSize) - float(paddingLeft + paddingRight); }
  float WidthOf(const Node& cell) const;
  std::pair<int, int> SectionAndRow(int index) const;
  float BeginOf(size_t line) const { return line == 0 ? float(paddingTop) : ends[line - 1] + Along(gap); }
  float Length() const {
    return (ends.empty() ? float(paddingTop) : ends.back()) + float(paddingBottom + paddingHeight);
  }
  float Offset() const;  // of the view
  void ScrollToRow(int row, float pivot);
  void ScrollToOffset(float wanted);
  Rect PlaceOf(const Row& row) const;

  std::shared_ptr<UIAdvancedTableViewDelegate> delegate;
  Ref<Component> owner;
  std::any elements;  // a shared list of them
  int count = 0;
  std::vector<int> firstRows;  // of each section
  std::vector<float> ends;     // of each line of rows

  std::vector<Row> rows;      // that exist, in their order
  std::vector<Row> returned;  // while all rows are filled anew: their cells, which still show
  std::vector<Row> pool;      // hidden cells
  int changes = 0;            // tells a function that one that it called has done its work
  int mostRows = INT_MAX;     // while the first ones appear
  uint64_t lastFrame = 0;
  Vec2 measuredSize;

  std::unordered_map<const Node*, int64_t> subjects;  // of the cells
};

template <class T>
void UITableView::Initialize(Component* owner, std::vector<T> given, std::type_identity_t<ElementDelegate<T>> fill,
                             int rows) {
  auto kept = std::make_shared<const std::vector<T>>(std::move(given));
  elements = kept;
  Initialize(owner, rows == INT_MIN ? int(kept->size()) : rows,
             [kept, fill = std::move(fill)](int row, Node& cell) { fill(*kept, row, cell); });
}

template <class T>
const std::vector<T>& UITableView::GetElements() const {
  static const std::vector<T> none;
  auto* kept = std::any_cast<std::shared_ptr<const std::vector<T>>>(&elements);
  return kept ? **kept : none;
}

// The names by which screens know lists of several kinds of rows, and those that run another way.
using UIAdvancedTableView = UITableView;
using UITableViewEx = UITableView;
