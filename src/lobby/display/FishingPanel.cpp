#include "core/DateManager.h"
#include "core/EventBehaviour.h"
#include "core/ItemIDs.h"
#include "core/NumberTexts.h"
#include "data/ResourceManager.h"
#include "engine/elements/Image.h"
#include "engine/elements/Label.h"
#include "engine/object/Node.h"
#include "net/messages/items.pb.h"
#include "net/records/Parameters.h"
#include "shell/items/ItemScreens.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"

namespace {

struct Counter {
  const ResourceItem* kind;
  std::string amount;
};

std::vector<Counter> Counters(const MyPlayer& me) {
  std::vector<Counter> counters;
  if (auto* points = ResourceItem::Get(ItemIDs::AFK_COIN))
    counters.push_back({points, me.GetItemCountText(points->id)});
  for (const ResourceItem* bait : ResourceManager::Get().GetItemsByTag(Tag::BAIT)) {
    if (!Utility::CheckStartUntilAt(*bait)) continue;
    const network::TItem& own = *me.GetOrCreateItem(bait->id);
    counters.push_back({bait, Utility::ToMoneyNum(int64_t(own.count()) + ExtraTickets(own))});
  }
  return counters;
}

}  // namespace

// At fishing events: the points that the player has, and how much of each bait that is in season.
class FishingPanel : public EventBehaviour {
  FIELDS(EventBehaviour, cellCounter)
  REDRAWS_ON(MY_PLAYER_UPDATED, MY_PLAYER_ITEM_UPDATED)
 public:
  // To the book of the event that runs
  void OnEventFishingWiki() {
    const auto& events = ResourceManager::Get().GetItemsByTag(Tag::EVENT_FISHING);
    auto running =
        std::ranges::find_if(events, [](const ResourceItem* event) { return Utility::CheckStartUntilAt(*event); });
    if (running != events.end()) ShowPopup(**running, ContentsPopupType::COLLECTION);
  }

  void Refresh() override {
    if (!MyPlayer::Get()) return;
    std::vector<Counter> counters = Counters(*MyPlayer::Get());
    size_t next = 0;
    for (Node* cell : Utility::GetRecycleChildren(cellCounter.Get(), int(counters.size()))) {
      const Counter& counter = counters[next++];
      cell->Find<Image>("Icon")->SetPicture(counter.kind->sprite.Get());
      cell->Find<Label>("Label")->SetText(counter.amount);
    }
  }

 private:
  Ref<Node> cellCounter;
};
REGISTER(FishingPanel)
