// At fishing events a servant stands beside whoever fishes, where all players see it, and goes once something was
// caught or has got away.
#include "core/Clock.h"
#include "core/Constants.h"
#include "core/Random.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/PushHandlers.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "units/MovableUnit.h"
#include "units/body/UnitSkin.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

constexpr int track = 1;  // of the figure's actions

// Made from unit and item, which the events at the start and at the end both carry. That is how
// the end finds its servant again without a list of them.
int64_t ServantID(const network::GameEventTriggered& event) {
  return FishingServantID(event.unit_id(), event.item_data_id());
}

// Until a fish bites: the same for everybody who watches.
double BiteAfter(int64_t playerID) {
  const network::TPlayer* player = Room::Get() ? Room::Get()->GetRoomPlayer(playerID) : nullptr;
  float least = GameData::Get().GetFloat("EventFishingWaitTimeMin", 0);
  float most = GameData::Get().GetFloat("EventFishingWaitTimeMax", 0);
  // Each client works this out alone from the player's seed in the room, so nothing has to be
  // sent. With limits of 3 and 7, a random 0.25 gives 3 + 4 * 0.25 = 4. A player who is not in the
  // room counts with seed 0.
  return least + (most - least) * SeededRandom(player ? player->game().seed() : 0).NextDouble();
}

// Who leaves the field without an end to it takes the servant along.
Routine LeaveWith(Ref<MovableUnit> player, MovableUnit* servant) {
  // The Ref turns false once the player's unit is gone. It is taken by value, so the routine has
  // its own copy across the wait.
  co_await Until{[player] { return !player; }};
  if (GameContainer* field = GameContainer::Get()) field->DestroyUnit(*servant);
}

// Builds a unit record on the client and puts the servant beside the player. It needs the player's
// unit for team and position, so nothing appears when that unit is not on the field.
void Begin(GameContainer& field, const network::GameEventTriggered& event, const ResourceUnit& kind) {
  MovableUnit* player = field.GetUnitByID(event.unit_id());
  if (!player) return;
  network::TUnit record;
  record.set_id(ServantID(event));
  record.set_type(UnitType::PET);
  record.set_data_id(kind.id);
  record.set_parent_player_id(event.player_id());
  record.set_team_tag(player->TUnit().team_tag());
  // It stays where it is put; the maxima of 1 below only fill in the record.
  record.set_move_speed(0);
  record.set_max_hp(1);
  record.set_max_mp(1);
  record.set_max_shield(1);
  MovableUnit* servant = field.CreateUnit(record, false);
  if (!servant) return;
  servant->ClearState(player->position + Vec2(kind.offset), {1, 0});
  servant->unitSkin->SetDirection({1, 0});
  servant->unitSkin->SetAnimation(track, "fishing_start");
  // Queued behind the start animation, then repeated until the timer below replaces it with the
  // tapping.
  servant->unitSkin->AddAnimation(track, "fishing_loop", true, 0.1f);
  After(servant, BiteAfter(event.player_id()),
        [servant] { servant->unitSkin->SetAnimation(track, "fishing_loop_tap", true); });
  // Covers the case that no end event arrives because the player has left.
  servant->Run(LeaveWith(player, servant));
}

// One of its skills for each fish, and one for none.
const ResourceSkill* FindEnd(const network::GameEventTriggered& event, const ResourceUnit& kind) {
  // After a success the first skill whose currentItemID is among the caught items is taken; after
  // any other end, the first whose currentItemID is 0. If the catch holds item 7, a skill for 7
  // fits and one for 8 or 0 does not. Null means that no skill fits.
  for (int id : kind.skillIDs) {
    const ResourceSkill* skill = ResourceSkill::Get(id);
    if (!skill) continue;
    const bool isCatch = std::ranges::count(event.items(), skill->currentItemID, &network::TItem::id) > 0;
    if (event.type() == GameEventTypes::EVENT_FISH_ACTION_SUCCESS ? isCatch : skill->currentItemID == 0) return skill;
  }
  return nullptr;
}

void End(MovableUnit& servant, const ResourceSkill* skill) {
  if (skill) servant.unitSkin->SetAnimation(track, skill->animation);
  // Without a skill there is no closing animation and no delay, but the servant is still removed.
  // Otherwise removeDelay leaves the animation time to be seen.
  After(&servant, skill ? skill->removeDelay : 0, [&servant] {
    if (GameContainer* field = GameContainer::Get()) field->DestroyUnit(servant);
  });
}

void HandleFishing(const network::GameEventTriggered& event) {
  GameContainer* field = GameContainer::Get();
  const ResourceItem* item = ResourceItem::Get(event.item_data_id());
  const ResourceUnit* kind = item ? item->Unit() : nullptr;
  if (!field || !kind || !GameEventTypes::IsUsingServant(event.type())) return;
  MovableUnit* servant = field->GetUnitByID(ServantID(event));
  // Other events that use a servant all count as the end. A repeated start adds no second servant,
  // and an end without a servant is ignored, as for somebody who came too late to see the start.
  bool begins = event.type() == GameEventTypes::EVENT_FISH_ACTION_START;
  if (begins && !servant) Begin(*field, event, *kind);
  if (!begins && servant) End(*servant, FindEnd(event, *kind));
}

// Constructing this at program start registers the handler; nothing else here refers to it.
const PushHandlers pushes{HandleFishing};

}  // namespace
