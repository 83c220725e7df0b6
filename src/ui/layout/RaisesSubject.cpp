// On a window's sheet: while a phone lies on its side, the subject that it begins with stands outside, left of the
// tabs, the sheet and the foot, and has all the height. What has Subject.alone="true" goes there, too, also from below
// the sheet: buttons that would take its room, and prices, which no list may hide. From a page of a window that is
// about something it goes below that, for as long as the page shows.
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/template/NodeAttributes.h"
#include "ui/layout/Subjects.h"
#include "ui/lists/TabRow.h"

// Words and signs take the tones of the ground on which they stand now.
static void FindGroundAnew(const Node& moved) {
  auto ask = [](auto* one) {
    if (one->IsActive()) one->Activated();  // else it asks when it wakes
  };
  std::ranges::for_each(moved.AllInChildren<Image>(), ask);
  std::ranges::for_each(moved.AllInChildren<Label>(), ask);
}

class RaisesSubject : public Component {
 public:
  void Created() override { Place(); }
  void Resized() override { Place(); }
  void Activated() override { ShowBeside(true); }
  void Deactivated() override { ShowBeside(false); }

 private:
  struct Move {
    Ref<Node> part, home;
    int index;  // there
  };

  void ShowBeside(bool isShown) {
    if (beside) beside->SetActive(isShown);
  }

  void Place() {
    if (LiesOnItsSide() == isRaised) return;
    isRaised = !isRaised;
    if (isRaised) {
      Raise();
    } else {
      PutBack();
    }
  }

  void Raise() {
    raised = Moves();
    if (raised.empty()) return;
    FindBeside();
    const int sheet = node->SiblingIndex();
    const bool hasTabs = sheet > 0 && node->Parent()->Children()[size_t(sheet - 1)]->Get<TabRow>();
    int to = hasTabs ? sheet - 1 : sheet;
    for (const Move& one : raised) {
      const bool goesBeside = beside && one.part->Get<Subject>() && one.home.Get() == node;
      one.part->SetParent(goesBeside ? beside.Get() : node->Parent());
      if (!goesBeside) one.part->SetSiblingIndex(to++);
      FindGroundAnew(*one.part);
    }
  }

  // The last subject with all that stands above it, then what is alone.
  std::vector<Move> Moves() const {
    std::vector<Move> moves;
    auto move = [&](Node* part) { moves.push_back({part, part->Parent(), part->SiblingIndex()}); };
    std::vector<Node*> rest;
    for (Node* child : node->Children()) {
      if (child->LayoutShare().ignored) continue;
      rest.push_back(child);
      const auto* subject = child->Get<Subject>();
      if (subject && !subject->alone) std::ranges::for_each(std::exchange(rest, {}), move);
    }
    if (rest.empty()) return {};  // the sheet would be bare
    const auto below = std::span(node->Parent()->Children()).subspan(size_t(node->SiblingIndex()) + 1);
    rest.insert(rest.end(), below.begin(), below.end());
    for (Node* part : rest) {
      if (const auto* subject = part->Get<Subject>(); subject && subject->alone) move(part);
    }
    return moves;
  }

  // Below the last of what stands left in the window.
  void FindBeside() {
    Node* page = node->Parent();
    Node* window = page->Parent();
    if (beside || !window || !window->Get<Column>()) return;
    const auto parts = std::span(window->Children()).first(size_t(page->SiblingIndex()));
    auto last = std::find_if(parts.rbegin(), parts.rend(), [](const Node* part) { return part->Get<Subject>(); });
    if (last == parts.rend()) return;
    const int place = (*last)->SiblingIndex() + 1;
    beside = window->Add("Beside");
    beside->SetSiblingIndex(place);
    beside->Add<Subject>()->alone = true;
    beside->Add<Column>()->optional = true;
    beside->SetActive(IsActive());
  }

  void PutBack() {
    std::erase_if(raised, [](const Move& one) { return !one.part; });
    for (const Move& one : raised) {
      one.part->SetParent(one.home.Get());
      one.part->SetSiblingIndex(-1);  // out of the way of the others
    }
    for (const Move& one : std::exchange(raised, {})) {
      one.part->SetSiblingIndex(one.index);
      FindGroundAnew(*one.part);
    }
  }

  std::vector<Move> raised;
  Ref<Node> beside;
  bool isRaised = false;
};
REGISTER(RaisesSubject)
