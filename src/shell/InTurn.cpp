#include "shell/InTurn.h"

#include <deque>

#include "shell/Ask.h"
#include "ui/controls/AnimatedButton.h"

namespace {

class TapsInTurn : public Component {
 public:
  void Add(AnimatedButton& button, std::function<void()> tapped) { taps.push_back({&button, std::move(tapped)}); }
  void Forget() { taps.clear(); }

  void Update() override {
    while (!taps.empty() && !IsAsking(this)) {
      const Tap next = std::move(taps.front());
      taps.pop_front();
      if (next.button && next.button->IsActive() && next.button->IsInteractable()) next.tapped();
    }
  }
  void Deactivated() override { Forget(); }

 private:
  struct Tap {
    Ref<AnimatedButton> button;
    std::function<void()> tapped;
  };
  std::deque<Tap> taps;
};

}  // namespace

void InTurn(AnimatedButton& button, std::function<void()> tapped) {
  if (!IsAsking(&button)) return tapped();
  if (button.IsPressed()) return;  // who holds it sees what comes of it
  Question::ScreenOf(&button)->node->GetOrAdd<TapsInTurn>()->Add(button, std::move(tapped));
}

void ForgetTaps(const EventBehaviour& screen) {
  if (auto* taps = screen.node->Get<TapsInTurn>()) taps->Forget();
}
