#include "game/autoplay/Elements.h"

#include <algorithm>
#include <cmath>

#include "core/Parse.h"
#include "engine/controls/Control.h"
#include "engine/controls/ScrollRectEx.h"
#include "engine/elements/Label.h"
#include "engine/input/TouchHandler.h"
#include "engine/stage/DrawList.h"
#include "game/autoplay/Words.h"
#include "shell/GameManager.h"
#include "ui/lists/UITabBar_Old.h"
#include "ui/lists/UITableView.h"

namespace {

// "Cell~Iron ore#2"
struct Segment {
  std::string_view name, words;
  size_t number = 0;

  explicit Segment(std::string_view text) {
    if (size_t hash = text.rfind('#'); hash != text.npos) {
      number = size_t(Utility::TryParse<int>(text.substr(hash + 1)).value_or(0));
      if (number > 0) text = text.substr(0, hash);
    }
    size_t tilde = text.find('~');
    name = text.substr(0, tilde);
    if (tilde != text.npos) words = text.substr(tilde + 1);
  }

  bool Fits(const Node& node) const {
    if (name.empty() ? !node.Get<Label>() : node.name != name) return false;
    return words.empty() || Shows(node, std::string(words));
  }

  static bool Shows(const Node& node, const std::string& words) {
    const std::string shown = WordsOf(node);
    auto isThere = [&](const std::string& one) { return shown.find(one) != shown.npos; };
    return isThere(words) || std::ranges::any_of(TranslationsOf(words), isThere);
  }
};

void Collect(const Node& above, const Segment& segment, std::vector<Node*>& found) {
  for (Node* node : above.Children()) {
    if (!node->IsActive()) continue;
    Collect(*node, segment, found);
    if (segment.Fits(*node) && std::ranges::find(found, node) == found.end()) found.push_back(node);
  }
}

// The cells of a list count from its first row, whether that one is made or not.
size_t CountBefore(const Node& first) {
  const Node* content = first.Parent();
  const auto* list = content ? content->GetInParents<UITableView>() : nullptr;
  if (!list || !list->vertical || list->content.Get() != content) return 0;
  const float above = content->GlobalRect().Max().y - first.GlobalRect().Max().y, scale = first.GlobalMatrix().up.y;
  if (scale == 0) return 0;  // it is about to appear
  const float line = first.Height() + list->gap.y;
  return size_t(std::max(std::round((above / scale - float(list->paddingTop)) / line), 0.0f)) * size_t(list->columns);
}

auto ReadingPlace(const Node* node) {
  Vec2 middle = node->GlobalRect().Center();
  return std::pair(-std::round(middle.y), middle.x);
}

bool TakesPress(const Node& node) {
  return std::ranges::any_of(node.Components(), [](Component* one) {
    auto* handler = dynamic_cast<TouchHandler*>(one);
    return handler && handler->TakesPress();
  });
}

void CollectTargets(const Node& above, std::vector<Node*>& targets) {
  for (Node* node : above.Children()) {
    if (!node->IsActive()) continue;
    if (TakesPress(*node) && IsTappable(*node)) targets.push_back(node);
    CollectTargets(*node, targets);
  }
}

// A part that keeps its place, and can't be seen or pressed. A whole screen that fades in is there.
bool IsHidden(const Node& node) {
  for (const Node* one = &node; one && !one->Get<UIPopup>(); one = one->Parent()) {
    if (one->opacity <= 0 && !one->touchable) return true;
  }
  return false;
}

bool IsOnScreen(const Node& node) {
  if (IsHidden(node)) return false;
  Vec2 size = TheScreen().size;
  return !IsOnCanvas(node) || node.GlobalRect().Overlaps({-size.x / 2, -size.y / 2, size.x, size.y});
}

}  // namespace

std::vector<Node*> FindActive(std::string_view path) {
  std::vector<Node*> found{Always(), Scene()};
  while (!path.empty()) {
    size_t end = std::min(path.find('/'), path.size());
    const Segment segment(path.substr(0, end));
    path.remove_prefix(std::min(end + 1, path.size()));
    for (Node* above : std::exchange(found, {})) Collect(*above, segment, found);
    if (segment.number == 0) continue;
    std::ranges::sort(found, {}, ReadingPlace);
    const size_t before = found.empty() ? 0 : CountBefore(*found[0]);
    if (segment.number <= before || segment.number > before + found.size()) return {};
    found = {found[segment.number - before - 1]};
  }
  return found;
}

std::vector<Node*> FindShown(std::string_view path) {
  std::vector<Node*> found = FindActive(path);
  std::erase_if(found, [](Node* node) { return !IsOnScreen(*node); });
  return found;
}

// A tap on the words of a button is one on the button.
bool IsTappable(const Node& node) {
  if (!IsOnCanvas(node) || !IsOnScreen(node)) return false;
  const Control* control = node.Get<Label>() ? node.GetInParents<Control>() : nullptr;
  const Node* meant = control ? &*control->node : &node;
  Node* touched = TouchedAt(node.GlobalRect().Center());
  return touched && (touched == meant || touched->IsBelow(meant));
}

std::vector<Node*> TapTargets() {
  std::vector<Node*> targets;
  for (const Node* root : {Always(), Scene()}) CollectTargets(*root, targets);
  return targets;
}

bool TurnLists() {
  std::vector<Ref<UIPopup>> open = GameManager::Get().Popups();
  auto front = std::ranges::find_if(open.rbegin(), open.rend(), [](auto& screen) { return screen->blockRaycasts; });
  Node* looksAt = front == open.rend() ? Scene() : (*front)->node;
  std::vector<ScrollRectEx*> lists = looksAt->AllInChildren<ScrollRectEx>();
  std::erase_if(lists, [](ScrollRectEx* list) { return !list->vertical || !list->content || !list->node->IsActive(); });
  bool hasMore = false;
  for (ScrollRectEx* list : lists) {
    if (list->Position().y < 0.001f) continue;
    list->OnWheel({0, -list->content->Parent()->LocalRect().height / 2 / list->wheelStep});
    hasMore = true;
  }
  if (!hasMore) std::ranges::for_each(lists, [](ScrollRectEx* list) { list->SetVerticalPosition(1); });
  return hasMore;
}

void OnEachPage(const std::function<void()>& look) {
  look();
  std::vector<Ref<TabRow>> bars;
  for (const Ref<UIPopup>& open : GameManager::Get().Popups()) {
    if (!open) continue;
    for (TabRow* bar : open->node->AllInChildren<TabRow>()) bars.push_back(bar);
  }
  for (const Ref<TabRow>& bar : bars) {
    int first = 0;
    while (bar && first < bar->Count() && !bar->GetTab(first)->IsSelected()) first++;
    for (int tab = 0; bar && bar->node->IsActive() && tab < bar->Count(); tab++) {
      if (tab == first) continue;
      bar->OnClick(tab);
      look();
    }
    if (bar && bar->node->IsActive()) bar->OnClick(first);
  }
}

std::string WordsOf(const Node& node) {
  std::string words;
  for (Label* label : node.AllInChildren<Label>()) {
    if (!label->node->IsActive() || label->Text().empty()) continue;
    words += (words.empty() ? "" : "\n") + label->Words().Text();
  }
  return words;
}

std::string PathOf(const Node& node) {
  constexpr int most = 5;
  std::string path = node.name;
  const Node* above = node.Parent();
  for (int i = 1; above && i < most; i++, above = above->Parent()) path = above->name + "/" + path;
  return path;
}
