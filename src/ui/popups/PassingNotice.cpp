// All notices take turns in one place where nothing is read: below the player's feet, and with an open window on its
// lower rod. Those of a higher priority go first.
#include "ui/popups/PassingNotice.h"

#include <algorithm>
#include <ranges>

#include "engine/controls/TouchArea.h"
#include "engine/elements/Label.h"
#include "engine/elements/Surface.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"

namespace {

class Turn;
std::vector<Ref<Turn>> turns;  // the first one shows

class Turn final : public Component {
 public:
  PassingNotice* notice = nullptr;
  std::string words;
  float stays = 0, stood = -1;  // seconds; before its turn less than 0
  bool isLeaving = false;

  void Begin(PassingNotice& of, float seconds);
  void LateUpdate() override;

 private:
  void Place() const;
};

void ForgetGone() {
  std::erase_if(turns, [](const Ref<Turn>& one) { return !one || !one->notice->IsOpen(); });
}

// For as long as its words take to read. What says the same as another one lets that one stay longer.
void Turn::Begin(PassingNotice& of, float seconds) {
  notice = &of;
  size_t letters = 0;
  for (Label* label : node->AllInChildren<Label>()) {
    if (!label->IsActive()) continue;
    words += label->Text() + "\n";
    letters += label->Words().LetterCount();
  }
  stays = std::max(seconds, 1 + 0.05f * float(letters));
  ForgetGone();
  for (const Ref<Turn>& other : turns) {
    if (other->words != words || other->isLeaving) continue;
    other->stood = std::min(other->stood, 0.0f);
    return notice->Hide();
  }
  turns.insert(
      std::ranges::find_if(turns, [&](auto& one) { return one->stood < 0 && one->notice->priority < of.priority; }),
      this);
  LateUpdate();
}

void Turn::LateUpdate() {
  constexpr float fadeSeconds = 0.2f, glance = 1.2f;
  ForgetGone();
  if (turns.empty() || turns[0].Get() != this || isLeaving) return;
  if (stood < 0) {
    FadeTo(node, 1, fadeSeconds);
    ScaleTo(notice->contents.Get(), 1, fadeSeconds).From({0.8f, 0.8f}).SetEase(Ease::OutBack);
  }
  stood = stood < 0 ? 0 : stood + Time().delta;
  Place();
  const bool isAwaited = turns.size() > 1;  // then only the time of a quick reader
  if (stood >= (isAwaited ? std::max(stays / 2, glance) : stays)) notice->HideAnimated();
}

// In every frame: windows open and close below it.
void Turn::Place() const {
  constexpr float belowFeet = 0.37f, rod = 32, belowPaper = -40, lowestRod = 58;
  const Rect screen = node->LocalRect();
  float x = 0, y = screen.At({0, belowFeet}).y;
  for (Node* other : node->Parent()->Children() | std::views::reverse) {
    auto* window = other->Get<UIPopup>();
    if (!window || !window->IsOpen() || !window->blockRaycasts || !other->IsActive()) continue;
    if (!window->contents && other->Get<TouchArea>()) {  // a menu at the side of the display
      const auto* menu = other->GetInChildren<Surface>();
      const Rect taken = menu ? SeenFrom(*node, menu->node->GlobalRect()) : Rect{};
      const Vec2 half = notice->contents->Size() / 2;
      if (menu && taken.y < y + half.y) x = std::min(x, taken.x - half.x);
      continue;
    }
    y = screen.y + lowestRod;
    if (!window->contents) continue;  // it belongs to the one below it
    const auto* ground = window->contents->Get<Surface>();
    const bool isPaper = ground && ground->paper;  // which has no rods, and words down to its edge
    y = std::max(y, SeenFrom(*node, window->contents->GlobalRect()).y + (isPaper ? belowPaper : rod));
    break;
  }
  notice->contents->SetPosition({x, y});
}

}  // namespace

void PassingNotice::ShowFor(float seconds) {
  node->opacity = 0;
  node->GetOrAdd<Turn>()->Begin(*this, seconds);
}

void PassingNotice::HideAnimated() {
  if (auto* turn = node->Get<Turn>()) turn->isLeaving = true;
  StopTweens(node);
  FadeTo(node, 0, fadeSeconds).Then([this] { Hide(); });
}
