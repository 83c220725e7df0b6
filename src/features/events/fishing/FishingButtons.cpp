// What the lobby shows at a fishing pond, while no cast is out.
#include "core/RoomMode.h"
#include "data/ResourceMap.h"
#include "features/events/parts/Parts.h"
#include "world/Room.h"

class FishingButtons : public EventBehaviour {
  FIELDS(EventBehaviour, goButtons, btBook)
  REDRAWS_ON(MY_ACHIEVEMENT_UPDATED)

 public:
  void Refresh() override {
    if (MyPlayer::Get()) btBook->SetBadges(FishingWiki::IsNotice());
  }

  void Update() override {
    const ResourceMap* map = Room::Get() ? Room::Get()->Map() : nullptr;
    const bool isAtPond = map && (map->mode == RoomMode::EVENT_FISH || map->mode == RoomMode::EVENT_FISH_UPGRADE);
    const bool shows = isAtPond && !GameManager::Get().IsPopupOpening();
    goButtons->SetActive(shows);
  }

 private:
  Ref<Node> goButtons;
  Ref<AnimatedButton> btBook;
};
REGISTER(FishingButtons)
