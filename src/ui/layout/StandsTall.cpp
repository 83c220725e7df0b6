// On a row that a window is about, a picture with words beside it: while the screen lies on its side, where that has
// half a window for itself, the words stand below the picture, and all in the middle.
// On a column it only centres the words.
//   <Row Subject="" StandsTall=""> <Image size="220"/> <Column width="0" growWidth="1">...</Column> </Row>
#include "engine/elements/Label.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "ui/layout/SuperLayoutElement.h"

class StandsTall : public HearsTurns {
  FIELDS(HearsTurns, lying, labels, lines, stands)

  void Refresh() override {
    if (LiesOnItsSide() == stands) return;
    stands = !stands;
    if (stands) {
      StandUp();
    } else {
      LieDown();
    }
  }

  void StandUp() {
    constexpr float widestGap = 40, leastMargin = 40;
    if (Row* row = node->Get<Row>()) {
      lying = {node->WantedSize().y, row->gap, row->padding, row->align, row->justify};
      row->isRow = false;
      row->gap = std::min(row->gap, widestGap);
      row->align = row->justify = Align::Center;
      row->padding.left = row->padding.right = std::max({row->padding.left, row->padding.right, leastMargin});
      node->SetSize({node->WantedSize().x, Auto});
    }
    CentreWords(*node);
  }

  void LieDown() {
    if (Row* row = node->Get<Row>()) {
      row->isRow = true;
      row->gap = lying.gap;
      row->align = lying.align;
      row->justify = lying.justify;
      row->padding = lying.padding;
      node->SetSize({node->WantedSize().x, lying.height});
    }
    for (const Ref<Label>& label : std::exchange(labels, {})) {
      if (label) label->align = TextAlign::Left;
    }
    for (const Ref<Row>& line : std::exchange(lines, {})) {
      if (line) line->justify = Align::Start;
    }
  }

  // Not in cells, buttons and other parts, which have their own order.
  void CentreWords(const Node& within) {
    for (Node* part : within.Children()) {
      auto* row = part->Get<Row>();
      if (auto* label = part->Get<Label>();
          label && label->align == TextAlign::Left && (!within.Get<Row>() || &within == node)) {
        label->align = TextAlign::Center;
        labels.push_back(label);
      }
      if (row && row->justify == Align::Start) {
        row->justify = Align::Center;
        lines.push_back(row);
      }
      if (row || part->Get<Column>()) CentreWords(*part);
    }
  }

  struct Lying {
    float height, gap;
    Borders padding;
    Align align, justify;
    RECORD(height, gap, padding, align, justify)
  };
  Lying lying;
  std::vector<Ref<Label>> labels;  // that it has centred
  std::vector<Ref<Row>> lines;
  bool stands = false;
};
REGISTER(StandsTall)
