// Received items in a small window: the common case. See Received.h.
#include "engine/elements/Label.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "items/received/ReceivedGrid.h"

class Popup_GotItems_Simple : public ReceivedScreen {
  FIELDS(ReceivedScreen, txtHeader, txtDesc, grid)

  void Present() override {
    txtHeader->SetText(Title());
    txtDesc->SetText(options.desc);
    Arrange();
    PlayFX("getReward");
    if (options.isRoutine && std::ranges::all_of(items, IsPlain)) Run(GoByItself());
  }

  void Arrange() override { grid->Show(items, items.size() < 4 ? 250 : 200); }

  static bool IsPlain(const ReceivedItem& one) {
    static constexpr ItemType goods[] = {ItemType::SYSTEM, ItemType::RUBY, ItemType::MATERIAL, ItemType::POTION,
                                         ItemType::TICKET};
    return !one.isNew && std::ranges::count(goods, GetData(*one.item)->type) > 0;
  }

  // Whoever touches it wants to look, or taps OK. It fades slowly: a thumb that is on its way to OK does not press what
  // lies behind.
  Routine GoByItself() {
    constexpr double glance = 0.9, each = 0.3;
    constexpr float fadeSeconds = 0.5f;
    co_await Frames(3);  // a slow device shows it only then
    const double until = Time().real + glance + each * double(items.size());
    co_await Until{[=] { return PointerIsHeld() || Time().real > until; }};
    if (PointerIsHeld()) co_return;
    Tween fading = FadeTo(node, 0, fadeSeconds).SetRealTime();
    co_await Until{[=] { return PointerIsHeld() || !fading.IsRunning(); }};
    if (!PointerIsHeld()) co_return Hide();
    fading.Stop();
    node->opacity = 1;
  }

  Ref<Label> txtHeader, txtDesc;
  Ref<ReceivedGrid> grid;
};
REGISTER(Popup_GotItems_Simple)
