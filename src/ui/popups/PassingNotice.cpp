// All notices take turns in one place, in the upper third of the screen. Those of a higher priority go first.
#include "ui/popups/PassingNotice.h"

#include <algorithm>
#include <ranges>

#include "engine/elements/Label.h"
#include "engine/elements/OnItsSide.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "ui/SizeLimit.h"
#include "ui/popups/NoticePlace.h"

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
  void Place();
  bool IsOverScreen() const;
  void Flatten();

  bool isOverScreen = false, isFlat = false;
  Vec2 placedOn = TheScreen().pixels;
  float sinceLook = 0;  // seconds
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

// On the field it keeps its place until the phone is turned or the hero walks below it. Over a screen it makes way for
// what opens or moves there.
void Turn::Place() {
  constexpr float betweenLooks = 0.3f, glide = 0.15f;
  Node* paper = notice->contents.Get();
  const Matrix canvas = node->GlobalMatrix();
  sinceLook += Time().delta;
  if (stood > 0 && sinceLook < betweenLooks) return;
  sinceLook = 0;
  const bool wasOverScreen = std::exchange(isOverScreen, IsOverScreen());
  if (isOverScreen && !isFlat && !LiesOnItsSide()) Flatten();
  const Vec2 size = canvas.Direction(paper->Size());
  if (stood == 0) return paper->SetPosition(canvas.Inverse() * FindNoticePlace(size));
  const bool wasTurned = std::exchange(placedOn, TheScreen().pixels) != TheScreen().pixels;
  const bool isInTheWay = isOverScreen || wasOverScreen || wasTurned || LiesOnHero(paper->GlobalRect());
  if (!isInTheWay) return;
  const Vec2 now = canvas * paper->Position(), to = FindNoticePlace(size, now);
  if (to != now) MoveTo(paper, canvas.Inverse() * to, glide).SetEase(Ease::OutCubic);
}

// One line, for which there is room above the heading of an upright window.
void Turn::Flatten() {
  constexpr float room = 76, edges = 16;
  isFlat = true;
  Node* paper = notice->contents.Get();
  auto& line = *paper->Get<Line>();
  line.padding.top = line.padding.bottom = 0;
  float height = room;
  for (SizeLimit* words : paper->AllInChildren<SizeLimit>()) {
    words->width = TheScreen().SafeArea().width - edges - (paper->Width() - words->node->Width());
    words->node->LayoutChanged();
    height = std::max(height, words->node->Height() + edges);
  }
  paper->SetHeight(height);
}

bool Turn::IsOverScreen() const {
  return std::ranges::any_of(node->Parent()->Children(), [](const Node* other) {
    const auto* screen = other->Get<UIPopup>();
    return screen && screen->IsOpen() && other->IsActive() && !dynamic_cast<const PassingNotice*>(screen);
  });
}

}  // namespace

void PassingNotice::ShowFor(float seconds) {
  node->opacity = 0;
  node->GetOrAdd<Turn>()->Begin(*this, seconds);
}

void PassingNotice::HideAnimated() {
  constexpr float rise = 40;
  if (auto* turn = node->Get<Turn>()) turn->isLeaving = true;
  StopTweens(node);
  if (contents) MoveTo(contents.Get(), contents->Position() + Vec2{0, rise}, fadeSeconds);
  FadeTo(node, 0, fadeSeconds).Then([this] { Hide(); });
}
