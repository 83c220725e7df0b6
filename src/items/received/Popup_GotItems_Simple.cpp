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

  // Whoever touches it wants to look, or taps OK.
  Routine GoByItself() {
    constexpr double glance = 1.1, each = 0.3;
    co_await Frames(3);  // a slow device shows it only then
    const double until = Time().real + glance + each * double(items.size());
    co_await Until{[=] { return PointerIsHeld() || Time().real > until; }};
    if (!PointerIsHeld()) Hide();
  }

  Ref<Label> txtHeader, txtDesc;
  Ref<ReceivedGrid> grid;
};
REGISTER(Popup_GotItems_Simple)
