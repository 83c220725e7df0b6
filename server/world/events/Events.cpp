#include "server/world/events/Events.h"

#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "net/records/Parameters.h"
#include "rules/Games.h"
#include "rules/ItemParams.h"
#include "server/Accounts.h"
#include "server/Handlers.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/model/Scores.h"
#include "server/model/Seasons.h"

const ResourceItem& RunningEventOf(const ResourceItem& row) {
  const ResourceItem& event = RowOf(row.eventID);
  if (!IsRunning(event.startAt, event.untilAt)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Event_NotRunning"};
  return event;
}

const ResourceItem& OpenGameOf(const ResourceItem& row) {
  const ResourceItem& event = RunningEventOf(row);
  Demand(IsOn(event.id, ServerDate()));
  return event;
}

void AddEventPoints(Account& account, const ResourceItem& event, int points) {
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByEventID(event.id)) {
    if (row->type == ItemType::RANKING) AddScore(account, row->rankingID, points);
    if (!row->ContainsTag(Tag::CLIENT_EVENT_POINT)) continue;
    network::TItem& own = RecordOf(account, row->id);
    own.set_count(Saturate<int>(int64_t(own.count()) + points));
    own.set_level(std::max(own.level(), 1));
    own.set_exp(own.exp() + points);
    for (int needed;
         own.level() < row->maxLevel && (needed = row->requiredEXP.Get(own.level())) > 0 && own.exp() >= needed;) {
      own.set_exp(own.exp() - needed);
      own.set_level(own.level() + 1);
    }
    CountDeed(account, {Tag::ACH_GOT_ITEM, row->id, points});
  }
}

Gifts Gather(Account& account, const AddItems& lines) {
  const Catch caught = DrawCatch(lines);
  if (!caught.kind) throw Refusal{StatusCode::INVALID_ITEM_DATA};
  const ResourceItem& event = RunningEventOf(*caught.kind);
  Gifts gifts = Give(account, caught.kind->id);
  network::TItem& own = RecordOf(account, caught.kind->id);
  BestSize.Set(own, std::max(BestSize(own), caught.size));
  LastSize.Set(own, caught.size);
  if (caught.rewardID) gifts.MergeFrom(Give(account, caught.rewardID, caught.rewardCount));
  AddEventPoints(account, event, caught.points);
  return gifts;
}

static void FillStakes(Account& account, int days) {
  for (int id : GameData::Get().GetIntArray("EventStakes")) {
    const int64_t missing = int64_t(StakesADay(RowOf(id))) * days - CountOf(account, id);
    if (missing > 0) Give(account, id, missing);
  }
}

const OnNewDay onNewDay{[](Account& account, const NewDay&) { FillStakes(account, 1); }};
const Prepared veteran("veteran", [](Account& account) {
  FillStakes(account, 8);
  for (int id : GameData::Get().GetIntArray("EventTokens")) Give(account, id, 600);
});
