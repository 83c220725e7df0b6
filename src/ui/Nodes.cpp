#include "ui/Nodes.h"

#include <algorithm>

#include "data/ItemDisplay.h"
#include "engine/controls/CustomDropdown.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Tween.h"
#include "engine/input/Input.h"
#include "engine/stage/DrawList.h"

namespace Utility {

std::vector<RecycledChild> GetRecycleChildren(Node* cell, int count, RecycleOptions options) {
  constexpr int most = 2000;  // what can be more is in a Table
  if (count > most) throw std::length_error(std::to_string(count) + " cells like " + cell->name);
  auto [emptyCell, useTemplateCell] = options;
  Node* parent = cell->Parent();
  std::vector<Node*> cells;
  if (useTemplateCell) cells.push_back(cell);
  for (Node* child : parent->Children()) {
    if (child != cell && child != emptyCell && !child->LayoutShare().ignored) cells.push_back(child);
  }
  while (int(cells.size()) < count) cells.push_back(cell->Clone(parent, false));
  if (!useTemplateCell) cell->SetActive(false);
  for (int i = 0; i < int(cells.size()); i++) cells[size_t(i)]->SetActive(i < count);
  if (emptyCell) emptyCell->SetActive(count <= 0);
  std::vector<RecycledChild> filled;
  for (int i = 0; i < count; i++) filled.push_back({cells[size_t(i)], i});
  return filled;
}

void DestroyAllChildren(Node& node, bool onlyActive) {
  for (const Ref<Node>& child : node.ChildrenNow()) {
    if (child && (child->IsActiveSelf() || !onlyActive)) child->Destroy();
  }
}

Node& Hide(Node& node, bool bHide) {
  node.opacity = bHide ? 0 : 1;
  node.interactable = node.touchable = !bHide;
  return node;
}

bool TryChangeImageSprite(Node& origin, std::string_view targetName, const Picture* sprite) {
  Image* image = origin.Find<Image>(targetName);
  if (image) image->SetPicture(sprite);
  return image;
}

bool HasPointerOverUIObject() { return TouchedAt(PointerInCanvas()); }

bool IsValueFirst(const CustomDropdown& dropdown) { return dropdown.Value() == 0; }
bool IsValueLast(const CustomDropdown& dropdown) { return dropdown.Value() + 1 == int(dropdown.Options().size()); }

Node& AdjustPosWithPivotChange(Node& node, Vec2 newPivot) {
  if (node.Pivot() == newPivot) return node;
  Vec2 place = node.GlobalRect().Center();
  node.SetPivot(newPivot);
  node.SetGlobalPosition(node.GlobalPosition() + place - node.GlobalRect().Center());
  return node;
}

void SetText(Node* target, std::string_view name, std::string_view inText) {
  if (target && target->name != name) target = target->Find(name);
  if (Label* label = target ? target->Get<Label>() : nullptr) label->SetText(inText);
}

float MinSliderValue(float value, float min, float down) { return value < down ? 0 : std::max(value, min); }

void SetTextAndWidth(Label& label, std::string_view text, Node* target, float padding) {
  label.SetText(text);
  (target ? target : &*label.node)->SetWidth(label.WishWidth().preferred + padding);
}

static Borders ToBorders(LayoutGroupParams::Padding edges) {
  return {float(edges.left), float(edges.top), float(edges.right), float(edges.bottom)};
}

static Align Across(GridAlignment alignment) { return Align(int(alignment) % 3); }  // left, middle or right

static Align Down(GridAlignment alignment) { return Align(int(alignment) / 3); }

Line& ApplyLayoutGroup(Line& line, const LayoutGroupParams& layout) {
  if (layout.padding) line.padding = ToBorders(*layout.padding);
  if (layout.alignment) {
    line.justify = Across(*layout.alignment);
    line.align = Down(*layout.alignment);
    if (!dynamic_cast<Row*>(&line)) std::swap(line.justify, line.align);
  }
  line.node->LayoutChanged();
  return line;
}

Grid& ApplyLayoutGroup(Grid& grid, const LayoutGroupParams& layout) {
  grid.cell = layout.cellSize.value_or(grid.cell);
  grid.gap = layout.spacing.value_or(grid.gap);
  if (layout.padding) grid.padding = ToBorders(*layout.padding);
  if (layout.alignment) {
    grid.align = Across(*layout.alignment);
    grid.alignDown = Down(*layout.alignment);
  }
  if (layout.constraint) {
    grid.columns = layout.constraint == GridConstraint::FixedColumnCount ? layout.constraintCount : 0;
    grid.rows = layout.constraint == GridConstraint::FixedRowCount ? layout.constraintCount : 0;
  }
  grid.node->LayoutChanged();
  return grid;
}

Node* DOMoveCell(const Node* cell, Node* target, CellFlight how) {
  if (!cell || !target) return nullptr;
  Node* copy = cell->Clone(how.parent ? how.parent : target);
  copy->SetLayoutShare({.ignored = true});
  copy->SetAnchor({0.5f, 0.5f});
  copy->SetSize(cell->Size());
  copy->touchable = copy->interactable = false;
  copy->SetGlobalPosition(target->GlobalPosition());
  Vec2 goal = copy->Position();
  copy->SetGlobalPosition(cell->GlobalPosition());

  float end = how.reverse ? 1 : 0;
  copy->opacity = 1 - end;
  copy->SetScale(1 - end);
  FadeTo(copy, end, how.duration);
  ScaleTo(copy, end, how.duration);
  MoveTo(copy, goal, how.duration).Then([copy, done = std::move(how.onComplete)] {
    copy->Destroy();
    done();
  });
  return copy;
}

}  // namespace Utility
