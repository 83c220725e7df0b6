#include <algorithm>

#include "data/MapType.h"
#include "data/ResourceMap.h"
#include "engine/elements/OnItsSide.h"
#include "engine/frame/Time.h"
#include "lobby/display/ContentsButtons.h"
#include "lobby/display/ScreenButton.h"
#include "shell/player/PlayState.h"

// The buttons below the minimap. Those that have no room there (where one fights, all of them) are folded into a single
// one, which wears their red dot and shows them for a moment.
class SideButtons : public Component {
  FIELDS(Component, btMore, goNews, goOffers)
  ACTIONS(OnMore)
 public:
  void LateUpdate() override {
    if (!HasStarted()) return;  // the tables' buttons are not there yet
    const bool isOpen = Time().utc < openUntil;
    const bool isInTown = !playState.map || playState.map->type == MapType::LOBBY;
    const bool hasRoom = isInTown && LiesOnItsSide();
    goNews->SetActive(isInTown || isOpen);
    goOffers->SetActive(hasRoom || isOpen);
    btMore->node->SetActive(!isOpen && !hasRoom && (!isInTown || HasOffers()));
    if (btMore->node->IsActive()) btMore->SetBadges(HasNews());
  }

 private:
  void OnMore() {
    constexpr double openSeconds = 6;
    openUntil = Time().utc + openSeconds;
  }

  bool HasOffers() const {
    return std::ranges::any_of(goOffers->AllInChildren<HUDContentsButton>(), &HUDContentsButton::IsValid);
  }

  bool HasNews() const {
    return (!goNews->IsActive() &&
            std::ranges::any_of(goNews->AllInChildren<ScreenButton>(), &ScreenButton::WearsDot)) ||
           std::ranges::any_of(goOffers->AllInChildren<HUDContentsButton>(), &HUDContentsButton::WearsDot);
  }

  Ref<AnimatedButton> btMore;
  Ref<Node> goNews, goOffers;
  double openUntil = 0;  // Time().utc
};
REGISTER(SideButtons)
