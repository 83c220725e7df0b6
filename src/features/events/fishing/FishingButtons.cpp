// What the lobby shows at a fishing pond, while no cast is out.
#include "core/RoomMode.h"
#include "features/events/parts/Parts.h"
#include "world/Room.h"

class FishingButtons : public Component {
  FIELDS(Component, goButtons, btBook)

 public:
  void Update() override {
    const ResourceMap* map = Room::Get() ? Room::Get()->Map() : nullptr;
    const bool isAtPond = map && (map->mode == RoomMode::EVENT_FISH || map->mode == RoomMode::EVENT_FISH_UPGRADE);
    const bool shows = isAtPond && !GameManager::Get().IsPopupOpening();
    if (shows && !goButtons->IsActiveSelf()) btBook->SetBadges(HasFishingBookNotice());
    goButtons->SetActive(shows);
  }

 private:
  Ref<Node> goButtons;
  Ref<AnimatedButton> btBook;
};
REGISTER(FishingButtons)
