// Fishing, on the edge server. Each step is drawn from the seed that the client had when it asked; then comes a new
// one.
#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "net/records/Parameters.h"
#include "rules/Dice.h"
#include "rules/FishingDraws.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/EdgeUnit.h"
#include "server/edge/Triggers.h"
#include "server/model/Periods.h"
#include "server/world/events/Events.h"
#include "server/world/events/events.pb.h"

using network::GameEventTriggered;
using network::TFishingCast;
using namespace GameEventTypes;

namespace {

int SeedOf(Account& account) { return account.Player().game().seed(); }

const ResourceMap& WatersOf(Account& account) {
  const ResourceMap* map = ResourceMap::Get(account.Player().public_().current_map_id());
  if (!map || (map->mode != RoomMode::EVENT_FISH && map->mode != RoomMode::EVENT_FISH_UPGRADE))
    throw Refusal{StatusCode::CANNOT_DO_NOW};
  return *map;
}

void Cast(Account& account, TFishingCast& cast, GameEventTriggered& echo) {
  WatersOf(account);
  const ResourceItem& bait = RowOf(echo.ticket_item_data_id());
  const ResourceItem* rod = RodOf(account);
  RunningEventOf(RowOf(ItemIDs::FISH_POINT));
  if (!bait.ContainsTag(Tag::BAIT) || !rod) throw Refusal{StatusCode::BAD_REQUEST};
  Pay(account, bait.id, 1);
  cast.Clear();
  cast.set_rod_id(rod->id);
  cast.set_is_premium(bait.ContainsTag(Tag::PREMIUM));
  cast.set_grade(DrawFishGrade(*rod, SeedOf(account)));
}

void Hold(Account& account, TFishingCast& cast, GameEventTriggered&) {
  const ResourceItem& rod = RowOf(cast.rod_id());
  if (cast.grade() == 0 || cast.holds() >= MostHolds(account, rod)) throw Refusal{StatusCode::BAD_REQUEST};
  cast.set_holds(cast.holds() + 1);
  if (DrawHoldRaises(rod, cast.grade(), SeedOf(account)))
    cast.set_grade(cast.grade() + 1);
  else if (!cast.is_premium())
    cast.Clear();
}

// In the echo an item's `id` is its data id.
void Land(Account& account, TFishingCast& cast, GameEventTriggered& echo) {
  auto& groups = WatersOf(account).addItemGroups;
  auto fish = std::ranges::find(groups, std::min(cast.grade(), highestFishGrade), &AddItemGroup::id);
  if (fish == groups.end()) throw Refusal{StatusCode::BAD_REQUEST};
  cast.Clear();
  *echo.mutable_items() = Gather(account, fish->addItems);
  for (network::TItem& item : *echo.mutable_items()) {
    item.set_id(item.data_id());
    if (RowOf(item.data_id()).type == ItemType::FISH) LandedSize.Set(item, LastSize(RecordOf(account, item.data_id())));
  }
}

void LetGo(Account&, TFishingCast& cast, GameEventTriggered&) { cast.Clear(); }

// A step that may not be is answered as a fish that got away.
template <auto step>
void Answer(EdgePlayer& me, const GameEventTriggered& request) {
  Account& account = me.Me();
  GameEventTriggered echo = request;
  echo.clear_items();
  echo.set_player_id(account.Player().id());
  echo.set_unit_id(me.Unit().record->id());
  try {
    step(account, account.Kept<TFishingCast>(), echo);
  } catch (const Refusal&) {
    account.Kept<TFishingCast>().Clear();
    echo.set_type(EVENT_FISH_ACTION_FAILED);
  }
  account.Player().mutable_game()->set_seed(Dice::Between(1, 1'000'000'000));
  me.Room().Refresh(me);
  me.MayRelay(echo) ? me.Room().Tell(echo) : me.Send(echo);
}

const TriggerHandlers triggers{{EVENT_FISH_ACTION_START, Answer<Cast>},
                               {EVENT_FISH_ACTION_UPGRADE, Answer<Hold>},
                               {EVENT_FISH_ACTION_SUCCESS, Answer<Land>},
                               {EVENT_FISH_ACTION_FAILED, Answer<LetGo>}};

// Anglers begin at level 1, each with a seed of their own.
const OnSignIn onSignIn{[](Account& account) {
  if (!ResourceItem::Get(ItemIDs::FISH_POINT) || SeedOf(account) != 0) return;
  account.Player().mutable_game()->set_seed(int((ServerSeconds() + account.Player().id()) % INT32_MAX));
  for (auto* points : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_EVENT_POINT)) {
    network::TItem& own = RecordOf(account, points->id);
    own.set_level(std::max(own.level(), 1));
  }
}};

}  // namespace
