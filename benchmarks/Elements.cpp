// Controls whose room changes in every frame, and cells that come and go in a long list.
#include <fmt/format.h>

#include "Bench.h"
#include "engine/controls/Button.h"
#include "engine/draw/Atlas.h"
#include "engine/elements/Label.h"
#include "engine/elements/Rows.h"
#include "engine/elements/Surface.h"
#include "engine/frame/Frame.h"
#include "engine/stage/DrawList.h"
#include "engine/window/Window.h"

namespace {

// The window, and frames as the game runs them.
class Stage {
 public:
  Stage() {
    AtlasBuilder builder;
    builder.Add({.name = "plate", .size = {60, 60}, .stretch = {20, 20, 20, 20}}, Pixels(60, 60, {200, 180, 140, 255}));
    builder.Add({.name = "sign", .size = {48, 48}}, Pixels(48, 48, {255, 255, 255, 255}));
    LoadAtlas(builder.Build(), "elements");
    SetScreen(window.Size());
  }
  ~Stage() {
    ResetScene();
    FreeDestroyed();
    RemoveAtlas("elements");
  }
  void Frame() {
    RunFrame();
    DrawStage(ActiveRenderer());
    window.Show();
  }

 private:
  Window window{"bench", 1080, 1920};
};

template <class T>
T* Add(Node* parent) {
  return parent->Add("part")->Add<T>();
}

Label* AddLabel(Node* parent, std::string_view text, bool wraps = false) {
  auto* label = Add<Label>(parent);
  label->wrap = wraps;
  label->SetText(text);
  return label;
}

void AddImage(Node* parent) { Add<Image>(parent)->SetPicture(FindPicture("sign")); }

void AddButton(Node* parent) {  // 3 nodes
  auto* face = Add<Surface>(parent);
  face->SetPicture(FindPicture("plate"));
  face->node->Add<Button>();
  face->node->Add<Row>()->padding = {20, 10, 20, 10};
  AddImage(face->node);
  AddLabel(face->node, "Collect");
}

// 25 nodes: a heading, a row with words and two buttons, a text of several lines, a grid.
void AddSection(Node* parent) {
  auto* section = Add<Column>(parent);
  section->gap = 8;
  AddLabel(section->node, "Pour twenty cups of tea");
  auto* row = Add<Row>(section->node);
  row->gap = 16;
  AddImage(row->node);
  auto* words = Add<Column>(row->node);
  words->node->SetLayoutShare({.grow = {1, 0}});
  AddLabel(words->node, "Light every lantern");
  AddLabel(words->node, "Before the moon is up, or the moths will be late");
  AddButton(row->node);
  AddButton(row->node);
  AddLabel(section->node,
           "Folded from a letter that was never sent. It always comes back, and it is always a little warm.", true);
  auto* grid = Add<Grid>(section->node);
  grid->cell = {60, 30};
  for (int i = 0; i < 10; i++) AddImage(grid->node);
}

Measured NestedControls() {
  Stage stage;
  Node* root = SceneCanvas()->Add("Root");
  root->Add<Column>();
  root->SetScale(0.25f);  // all of it is on the screen
  for (int i = 0; i < 20; i++) AddSection(root);
  int frame = 0;
  return MeasureFrames(600, [&] {
    root->SetWidth(float(700 + frame++ % 300));
    stage.Frame();
  });
}

std::string Report(int number) {  // 2,000 letters, a third of them in tags
  std::string text;
  for (int i = 0; i < 56; i++) {
    text += fmt::format("The crab lost <color=loss>{} health</color> to a star\n", number + i);
  }
  return text;
}

Measured ChangingText() {
  Stage stage;
  Label* label = AddLabel(SceneCanvas(), "", true);
  label->font = {24};
  label->node->SetWidth(1000);
  std::vector<std::string> reports;
  for (int i = 0; i < 50; i++) reports.push_back(Report(1000 + i * 37));
  size_t frame = 0;
  return MeasureFrames(600, [&] {
    label->SetText(reports[frame++ % reports.size()]);
    stage.Frame();
  });
}

// 12 nodes: a plate, a picture, a bar of two, four words, a button with three more.
Node* MakeCell() {
  Node* cell = Node::New("Cell");
  cell->Add<Surface>()->SetPicture(FindPicture("plate"));
  cell->Add<Row>()->gap = 16;
  AddImage(cell);
  auto* words = Add<Column>(cell);
  AddLabel(words->node, "Light every lantern");
  AddLabel(words->node, "Before the moon is up");
  auto* bar = Add<Surface>(words->node);
  bar->SetPicture(FindPicture("plate"));
  AddImage(bar->node);
  AddLabel(bar->node, "8 / 8");
  AddButton(cell);
  AddImage(cell);
  return cell;
}

// The frame that clones it, lays it out among the others, and throws it away.
Measured ClonedCell() {
  Stage stage;
  Node* list = SceneCanvas()->Add("List");
  list->Add<Column>();
  list->SetWidth(900);
  Node* cell = MakeCell();
  for (int i = 0; i < 1000; i++) cell->Clone(list);
  stage.Frame();
  return MeasureFrames(600, [&] {
    Node* clone = cell->Clone(list);
    list->Size();
    clone->GlobalRect();
    clone->Destroy();
    list->Size();
    FreeDestroyed();
  });
}

}  // namespace

BENCH(Layout500Controls, "ms", 1.37) { return NestedControls().milliseconds; }
// A few glyphs of larger numbers are drawn for the first time.
BENCH(Layout500ControlsAllocations, "allocations", 0.01) { return NestedControls().allocations; }
BENCH(ChangingLabel, "ms", 0.43) { return ChangingText().milliseconds; }
BENCH(CloneCellInto1000, "ms", 0.17) { return ClonedCell().milliseconds; }
