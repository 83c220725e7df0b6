#include <algorithm>

#include "data/ResourceMap.h"
#include "engine/frame/Routine.h"
#include "lobby/display/ContentsButtons.h"
#include "lobby/display/ScreenButton.h"
#include "shell/PlayState.h"

// The buttons below the minimap. Where one fights they are folded into a single one, which wears their red dot and
// opens them for a moment.
class SideButtons : public EventBehaviour {
  FIELDS(EventBehaviour, btMore, goNews)
  ACTIONS(OnMore)
  REDRAWS_ON(MAP_LOADED)
 public:
  void Refresh() override { Fold(playState.map && playState.map->type != MapType::LOBBY); }
  void LateUpdate() override {
    if (btMore->node->IsActive()) btMore->SetBadges(HasNews());
  }

 private:
  void Fold(bool isFolded) {
    folding.Stop();
    btMore->node->SetActive(isFolded);
    goNews->SetActive(!isFolded);
  }

  void OnMore() {
    constexpr double openSeconds = 6;
    Fold(false);
    folding = After(this, openSeconds, [this] { Refresh(); });
  }

  bool HasNews() const {
    auto wearsDot = [](const ScreenButton* one) { return MainBadges::IsShown(one->badge); };
    auto isNoticed = [](const HUDContentsButton* one) {
      return one->IsValid() && one->node->Get<AnimatedButton>()->badge->Count() >= 0;
    };
    return std::ranges::any_of(goNews->AllInChildren<ScreenButton>(), wearsDot) ||
           std::ranges::any_of(goNews->AllInChildren<HUDContentsButton>(), isNoticed);
  }

  Ref<AnimatedButton> btMore;
  Ref<Node> goNews;
  RoutineHandle folding;
};
REGISTER(SideButtons)
