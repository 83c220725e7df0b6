#include <fmt/format.h>

#include "../engine/InputTools.h"
#include "engine/controls/Button.h"
#include "engine/elements/Label.h"
#include "ui/Nodes.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/offered/UIMultiSectionTableView.h"
#include "ui/offered/UITableElement.h"

namespace {

// A list of 300 by 450 with rows of 100.
class ListsTest : public InputTest {
 protected:
  UITableView* MakeTable(Vec2 rowSize = {Auto, 100}) {
    auto* table = Make<UITableView>("table", {0, 0, 300, 450});
    table->content = table->node->Add("Content");
    AddTemplate(table, rowSize)->Add<Button>()->transition = false;
    return table;
  }
  static Node* AddTemplate(UITableView* table, Vec2 size) {
    Node* cell = table->content->Add("Row");
    cell->SetSize(size);
    cell->Add<Plate>();
    return cell;
  }
  void Fill(UITableView* table, int count) {
    table->Initialize(
        table, count,
        [this](int row, Node& cell) {
          cell.name = fmt::format("{}", row);
          filled += cell.name + " ";
        },
        [this](int row) { clicked = row; });
  }
  std::string Filled() { return std::exchange(filled, ""); }

  // The visible rows, from the top or the left: their names, and where they begin in the view.
  static std::string Seen(UITableView* table) {
    std::map<float, std::string> seen;
    Rect view = table->node->GlobalRect();
    for (Node* child : table->content->Children()) {
      Rect area = child->GlobalRect();
      float begin = table->direction <= ListDirection::BOTTOM_TO_TOP ? view.Max().y - area.Max().y : area.x - view.x;
      if (child->IsActive()) seen[begin + 0.001f * area.x] = fmt::format("{}@{:.0f} ", child->name, begin);
    }
    std::string text;
    for (auto& [place, row] : seen) text += row;
    return text;
  }

  std::string filled;
  int clicked = -1;
};

TEST_F(ListsTest, OnAPhonesSideRowsThatAlmostFindRoomStandCloser) {
  UITableView* table = MakeTable();
  table->gap.y = 20;
  table->node->Add(*ComponentType::Find("FillsWidth"));
  Fill(table, 4);
  auto seenOn = [&](Vec2 pixels) {
    SetScreen(pixels);
    Pass(0.1);
    return Seen(table);
  };
  EXPECT_EQ(seenOn({1080, 1920}), "0@0 1@120 2@240 3@360 ");
  EXPECT_EQ(seenOn({1280, 720}), "0@0 1@117 2@233 3@350 ");
  Fill(table, 9);
  EXPECT_EQ(seenOn({1280, 720}), "0@0 1@120 2@240 3@360 ") << "one scrolls there anyway";
  Fill(table, 4);
  EXPECT_EQ(seenOn({1080, 1920}), "0@0 1@120 2@240 3@360 ");
}

TEST_F(ListsTest, OnlySeenRowsExistAndCellsComeBackAsOthers) {
  UITableView* table = MakeTable();
  Fill(table, 1000);
  EXPECT_EQ(Filled(), "0 1 2 3 4 ");
  EXPECT_EQ(Seen(table), "0@0 1@100 2@200 3@300 4@400 ");
  table->content->SetY(250);
  Pass();
  EXPECT_EQ(Filled(), "5 6 7 ") << "the others are left alone";
  EXPECT_EQ(Seen(table), "2@-50 3@50 4@150 5@250 6@350 7@450 ");
  for (int i = 0; i < 60; i++) {
    table->content->SetY(float(i) * 77);
    Pass();
  }
  EXPECT_EQ(table->content->Children().size(), 7u) << "a template and six cells";
  table->ScrollsToBottom();
  EXPECT_EQ(Seen(table), "995@-50 996@50 997@150 998@250 999@350 ");
  Filled();
  Fill(table, 2);
  EXPECT_EQ(Seen(table), "0@0 1@100 ") << "a list that gets shorter shows what it has";
}

TEST_F(ListsTest, ATapIsNotForTheRowThatMovesUpUnderIt) {
  UITableView* table = MakeTable();
  std::vector<int> clicks;
  auto show = [&](const std::vector<int>& players) {
    table->Initialize(
        table, players, [](int, Node&) {}, [&clicks, players](int row) { clicks.push_back(At(players, row)); });
  };
  show({7, 8, 9});
  Pass(1);
  const Vec2 second = table->node->GlobalRect().Min() + Vec2{150, 300};
  Tap(second);
  show({7, 8, 9});
  Tap(second);
  EXPECT_EQ(clicks, (std::vector{8, 8})) << "it was only drawn anew";
  show({8, 9});
  Tap(second);
  Pass(1);
  MoveFinger(TouchPhase::Began, second);
  show({9, 8});
  MoveFinger(TouchPhase::Ended, second);
  EXPECT_EQ(clicks, (std::vector{8, 8}));
  Pass(1);
  Tap(second);
  EXPECT_EQ(clicks, (std::vector{8, 8, 8}));
}

TEST_F(ListsTest, DirectionsAndColumns) {
  struct Case {
    ListDirection direction;
    int columns;
    Vec2 cell, gap;
    std::string atBeginning, atIndex6, atEnd;
  };
  const Case cases[] = {
      {ListDirection::TOP_TO_BOTTOM,
       1,
       {Auto, 90},
       {0, 10},
       "0@0 1@100 2@200 3@300 4@400 ",
       "6@0 7@100 8@200 9@300 10@400 ",
       "15@-40 16@60 17@160 18@260 19@360 "},
      {ListDirection::BOTTOM_TO_TOP,
       1,
       {Auto, 90},
       {0, 10},
       "4@-40 3@60 2@160 1@260 0@360 ",
       "10@-40 9@60 8@160 7@260 6@360 ",
       "19@0 18@100 17@200 16@300 15@400 "},
      {ListDirection::LEFT_TO_RIGHT,
       1,
       {90, Auto},
       {10, 0},
       "0@0 1@100 2@200 3@300 ",
       "6@0 7@100 8@200 9@300 ",
       "17@10 18@110 19@210 "},
      {ListDirection::RIGHT_TO_LEFT,
       1,
       {90, Auto},
       {10, 0},
       "3@-90 2@10 1@110 0@210 ",
       "9@-90 8@10 7@110 6@210 ",
       "19@0 18@100 17@200 "},
      {ListDirection::TOP_TO_BOTTOM,
       3,
       {90, 190},
       {10, 10},
       "0@0 1@0 2@0 3@200 4@200 5@200 6@400 7@400 8@400 ",
       "6@0 7@0 8@0 9@200 10@200 11@200 12@400 13@400 14@400 ",
       "12@-140 13@-140 14@-140 15@60 16@60 17@60 18@260 19@260 "},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(fmt::format("{} in {} columns", NameOf(one.direction), one.columns));
    UITableView* table = MakeTable(one.cell);
    table->direction = one.direction;
    table->columns = one.columns;
    table->gap = one.gap;
    Fill(table, 20);
    EXPECT_EQ(Seen(table), one.atBeginning);
    table->ScrollsToIndex(6);
    EXPECT_EQ(Seen(table), one.atIndex6);
    table->ScrollsToBottom();
    EXPECT_EQ(Seen(table), one.atEnd);
    table->node->Destroy();
  }
}

// --- several kinds of rows

struct Chat : Component, UIAdvancedTableViewDelegate {
  std::vector<float> heights;
  std::string clicked;
  int NumberOfRowsInSection(int section) override { return int(heights.size()); }
  int PrefabIndexForRow(int section, int row) override { return row % 2; }
  float GetHeightForRow(int section, int row) override { return heights[size_t(row)]; }
  void RefreshCellForRow(int section, int row, Node& cell) override {
    EXPECT_EQ(cell.WantedSize().y, row % 2 ? 40 : 100) << "the template";
    cell.name = fmt::format("{}", row);
  }
  void RowClicked(int section, int row) override { clicked += fmt::format("{} ", row); }
};

TEST_F(ListsTest, RowsOfSeveralKindsAndHeights) {
  UITableView* table = MakeTable();
  AddTemplate(table, {Auto, 40})->Add<Button>();
  table->paddingTop = 200;
  Chat* chat = table->node->Add<Chat>();
  chat->heights = {0, 0, 250, 70, 0};
  table->Initialize(chat);
  EXPECT_EQ(Seen(table), "0@200 1@300 2@340 ");
  table->content->SetY(150);
  Pass();
  EXPECT_EQ(Seen(table), "0@50 1@150 2@190 3@440 ") << "the padding belongs to what is scrolled";
  Tap({150, 280});
  EXPECT_EQ(chat->clicked, "1 ");
  chat->heights = {0, 0};
  table->ReloadData();
  EXPECT_EQ(Seen(table), "0@200 1@300 ");
}

TEST_F(ListsTest, AChatStaysAtItsEndUnlessItIsScrolled) {
  UITableView* table = MakeTable();
  table->reverseScroll = true;
  Fill(table, 2);
  EXPECT_EQ(Seen(table), "0@250 1@350 ");
  Fill(table, 20);
  EXPECT_EQ(Seen(table), "15@-50 16@50 17@150 18@250 19@350 ");
  EXPECT_FALSE(table->IsScrolling());
  table->content->SetY(-70);
  Pass();
  EXPECT_TRUE(table->IsScrolling());
  table->ScrollsToTop();
  EXPECT_EQ(Seen(table), "0@0 1@100 2@200 3@300 4@400 ");
  table->ScrollsTo(0, 10);
  EXPECT_EQ(Seen(table), "6@-50 7@50 8@150 9@250 10@350 11@450 ") << "a chat is read from below";
}

TEST_F(ListsTest, WhoTurnsThePhoneGoesOnAtTheSameRow) {
  UITableView* table = MakeTable();
  Fill(table, 50);
  table->ScrollsToIndex(20);
  for (int columns : {2, 1}) {
    table->columns = columns;
    table->node->SetWidth(float(300 * columns));
    Pass();
    EXPECT_EQ(Seen(table).substr(0, 3), "20@") << columns;
  }
}

// --- while it is in use

TEST_F(ListsTest, ARowKeepsItsPressWhileItIsFilledAnew) {
  UITableView* table = MakeTable();
  Fill(table, 10);
  Pass();
  std::string heard;
  Button* pressed = table->content->Find<Button>("2");
  pressed->onButtonReleased.Add(table, [&](bool inside) { heard += inside ? "inside " : "outside "; });
  Vec2 place = pressed->node->GlobalPosition();
  MoveFinger(TouchPhase::Began, place);
  Fill(table, 12);
  MoveFinger(TouchPhase::Ended, place);
  EXPECT_EQ(heard, "inside ");
  EXPECT_EQ(clicked, 2);

  MoveFinger(TouchPhase::Began, place);
  table->ScrollsToIndex(11);
  EXPECT_EQ(heard, "inside outside ") << "its row has left the view";
  Pass();
  MoveFinger(TouchPhase::Ended, place);
  EXPECT_EQ(heard, "inside outside ");
}

TEST_F(ListsTest, OneThatIsFilledAnewWhileItSwingsBackStaysAtItsEnd) {
  UITableView* table = MakeTable();
  Fill(table, 60);
  Pass();
  MoveFinger(TouchPhase::Began, {150, 400});
  MoveFinger(TouchPhase::Held, {150, -400});
  Pass(0.5);
  MoveFinger(TouchPhase::Ended, {150, -400});
  Pass(0.05);
  table->ReloadData();
  Pass(1);
  EXPECT_EQ(Seen(table), "0@0 1@100 2@200 3@300 4@400 ");
}

TEST_F(ListsTest, ARowMayRefillTheListAndAFaultyOneHarmsNobody) {
  UITableView* table = MakeTable();
  table->Initialize(table, 3, [&](int row, Node& cell) {
    if (row == 1) Fill(table, 4);
    if (row == 1) throw std::runtime_error("a fault");
  });
  EXPECT_EQ(Seen(table), "0@0 1@100 2@200 3@300 ");
  table->Initialize(table, 3, [](int row, Node& cell) {
    cell.name = "new";
    if (row == 1) throw std::runtime_error("a fault");
  });
  EXPECT_EQ(Seen(table), "new@0 new@100 new@200 ");
  table->Initialize(table, 3, [&](int, Node&) { table->node->Destroy(); });
}

TEST_F(ListsTest, RowsThatAllExistAppearTwoAFrame) {
  UITableView* table = MakeTable();
  table->reuseCells = false;
  Fill(table, 6);
  EXPECT_EQ(Filled(), "0 ");
  Pass();
  Pass();
  EXPECT_EQ(Filled(), "1 2 3 4 ");
  Pass();
  Pass();
  EXPECT_EQ(Filled(), "5 ");
  Fill(table, 10);
  EXPECT_EQ(Filled(), "0 1 2 3 4 5 6 7 8 9 ") << "later at once";
}

TEST_F(ListsTest, AListIsScrolledOnceAndOnlyWhileItIsSeen) {
  UITableView* table = MakeTable();
  table->paddingTop = 40;
  table->paddingBottom = 30;
  Fill(table, 10);
  table->ScrollsToBottom();
  EXPECT_EQ(Seen(table), "5@-80 6@20 7@120 8@220 9@320 ");
  Fill(table, 12);
  EXPECT_EQ(Seen(table), "5@-80 6@20 7@120 8@220 9@320 10@420 ");
  table->node->SetActive(false);
  table->ScrollsToTop();
  table->node->SetActive(true);
  EXPECT_EQ(Seen(table), "5@-80 6@20 7@120 8@220 9@320 10@420 ");
}

TEST_F(ListsTest, AListEndsBeforeARowThatCannotBeMeasured) {
  struct Rows : Component, UIAdvancedTableViewDelegate {
    int NumberOfRowsInSection(int section) override { return 50; }
    int PrefabIndexForRow(int section, int row) override { return row == 2 ? 7 : 0; }
    void RefreshCellForRow(int section, int row, Node& cell) override { cell.name = std::to_string(row); }
  };
  UITableView* table = MakeTable();
  table->Initialize(table->node->Add<Rows>());
  table->ScrollsToIndex(30);
  EXPECT_EQ(Seen(table), "0@0 1@100 ");
}

TEST_F(ListsTest, SectionsHaveATemplateEach) {
  auto* table = Make<UIMultiSectionTableView>("table", {0, 0, 300, 450});
  table->content = table->node->Add("Content");
  for (float height : {100, 10, 50}) AddTemplate(table, {Auto, height});
  table->headerCell = AddTemplate(table, {Auto, 30});
  table->Initialize(
      table, [](int section) { return std::array{2, 0, 30}[size_t(section)]; },
      [](int section, int row, Node& cell) { cell.name = fmt::format("{}.{}", section, row); });
  EXPECT_TRUE(Seen(table).starts_with("Row@0 0.0@30 0.1@130 2.0@230 2.1@280 ")) << Seen(table);
  table->ScrollsTo(2, 10);
  table->ScrollsTo(1, 0);
  EXPECT_TRUE(Seen(table).find("2.10@200") != std::string::npos) << Seen(table);
}

// --- short lists

TEST_F(ListsTest, CellsAreKeptForTheNextTime) {
  Node* box = SceneCanvas()->Add("box");
  Node* cell = box->Add("cell");
  Node* heading = box->Add("heading");
  Node* empty = box->Add("empty");
  heading->SetLayoutShare({.ignored = true});
  auto active = [&] { return std::ranges::count_if(box->Children(), &Node::IsActive); };
  auto cells = Utility::GetRecycleChildren(cell, 5, {empty});
  EXPECT_EQ(active(), 5 + 1);
  EXPECT_EQ(Utility::GetRecycleChildren(cell, 3, {empty}), std::vector(cells.begin(), cells.begin() + 3));
  EXPECT_EQ(active(), 3 + 1);
  EXPECT_EQ(Utility::GetRecycleChildren(cell, 6, {empty, true})[0], cell);
  EXPECT_EQ(box->Children().size(), 3u + 5);
  Utility::GetRecycleChildren(cell, 0, {empty});
  EXPECT_TRUE(empty->IsActive());
  EXPECT_EQ(active(), 2);
}

TEST_F(ListsTest, AGeneratorMakesACellForEachItem) {
  auto* generator = SceneCanvas()->Add("box")->Add<GameObjectGenerator>();
  generator->node->Add("cell");
  auto show = [](const std::string& item, Node& cell) { cell.name += item; };
  auto made = [&] {
    std::string names;
    for (Node* child : generator->node->Children()) names += child->IsActive() ? child->name + " " : "";
    return names;
  };
  generator->Initialize(std::vector<std::string>{"A", "B", "C"}, show);
  EXPECT_EQ(made(), "cellA cellB cellC ");
  generator->Initialize(std::vector<std::string>{"D", "E"}, show);
  EXPECT_EQ(made(), "cellAD cellBE ");
  generator->Initialize(1, [](int, Node& cell) { cell.name += "F"; }, false);
  EXPECT_EQ(made(), "cellADF cellBE ");
}

// --- groups of elements

struct Part : UIElement {
  ELEMENTS(gameObjectIcon)
  Ref<Node> gameObjectIcon;
};
struct Group : UIElement {
  ELEMENTS(txtName, goLocked, parts)
  Ref<Label> txtName;
  Ref<Node> goLocked;
  UIElementContainer<Part> parts;
};

struct GroupsTest : ListsTest {
  GroupsTest() {
    Node* root = SceneCanvas()->Add("Groups")->Add("Group");
    root->Add("Text_Name")->Add<Label>();
    root->Add("LOCKED");
    Node* part = root->Add("Parts")->Add("Part");
    part->Add("Icon");
    groups.elements.resize(1);
    groups.elements[0].elementRoot = root;
    groups.elements[0].parts.elements.resize(1);
    groups.elements[0].parts.elements[0].elementRoot = part;
  }
  UIElementContainer<Group> groups;
};

TEST_F(GroupsTest, AreMadeFromTheFirstOneAndFindTheirOwnElements) {
  const std::vector<std::string> names{"a", "b", "c"};
  for (auto [group, index, name] : groups.GetElements(names)) {
    if (index > 0) group->txtName->SetText(name);
    for (auto [part, number] : group->parts.GetElements(2)) {
      EXPECT_TRUE(part->elementRoot->IsBelow(group->elementRoot.Get()));
      EXPECT_TRUE(number == 0 || part->gameObjectIcon->IsBelow(part->elementRoot.Get()));
    }
  }
  EXPECT_EQ(groups[2]->txtName->Text(), "c");
  EXPECT_EQ(groups[2]->goLocked->Parent(), groups[2]->elementRoot.Get());
  groups.RefreshElements(1, [](Group&, int) {});
  EXPECT_FALSE(groups[2]->elementRoot->IsActive());
  EXPECT_EQ(groups[3], nullptr);
  EXPECT_EQ(groups.GetElements(3).size(), 3u);
  EXPECT_EQ(groups[0]->elementRoot->Parent()->Children().size(), 3u) << "they were kept";
}

TEST_F(GroupsTest, CoverATableBeforeItIsFilled) {
  UITableElement<Part> rows;
  rows.table = MakeTable();
  Node* first = SceneCanvas()->Add("Rows")->Add("Row");
  first->SetSize({300, 100});
  first->Add("Icon");
  rows.elementFormat.elementRoot = first;
  rows.FitElements();
  std::string places;
  for (UIElement* row : rows.GetElements()) places += fmt::format("{} ", int(row->elementRoot->Position().y));
  EXPECT_EQ(places, "0 -100 -200 -300 -400 -500 ");
  EXPECT_EQ(rows.GetElementCellSize(), (Vec2{300, 100}));
  EXPECT_EQ(&rows.AddElement(), rows.container[6]);
}

TEST_F(GroupsTest, AreCellsOfLists) {
  UITableView* table = MakeTable();
  table->content->Children()[0]->Add("Name")->Add<Label>();
  table->Initialize(table, 3,
                    Cells<Group>([](int row, Group& group) { group.txtName->SetText(fmt::format("{}", row)); }));
  EXPECT_EQ(table->content->Children()[2]->Find<Label>("Name")->Text(), "1");
}

}  // namespace
