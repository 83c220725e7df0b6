/*
 * Fills a room with residents while players are in it and makes each of them act. Receive brings
 * in the first ones around the arriving player and starts SeeToThem, which then has itself called
 * once a second, drops who is done, invites others and stops when no player is left. MakeVisitor
 * chooses an Angler, Hunter or Stroller by the place; their Live methods are small state machines
 * over the room's clock, in which an early return leaves the rest to a later call. Where they go
 * comes from SpotAround and SpotAtWater, which keep clear of others.
 */
#include "server/edge/residents/Visits.h"

#include <algorithm>
#include <cmath>

#include "core/Constants.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "rules/FishingDraws.h"
#include "server/LocalServers.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/Talk.h"
#include "server/model/Items.h"

using Utility::GetRandomRange;

namespace {

constexpr float ownRoom = 2.6f;  // for a name over each head

// For residents the place they are heading for counts as well, so that two of them don't pick the
// same spot while both are still on the way. The cast needs everybody who is not played to be a
// Resident. Whoever asks, `by`, doesn't block himself.
bool IsTaken(const EdgeRoom& room, Vec2 spot, const EdgePlayer* by) {
  auto isNear = [spot](Vec2 other) { return Distance(other, spot) < ownRoom; };
  auto isHis = [&](const EdgePlayer* one) {
    if (one == by) return false;
    return isNear(one->unit->position) ||
           (!one->IsPlayed() && isNear(static_cast<const Resident*>(one)->Destination()));
  };
  auto livesThere = [&](const Inhabitant& one) { return !one.isOfNest && isNear(one.home); };
  return std::ranges::any_of(room.Players(), isHis) || std::ranges::any_of(room.place.inhabitants, livesThere);
}

// Free ground at that distance from there, to which a way leads. Who finds none stays.
Vec2 SpotAround(EdgeRoom& room, Vec2 middle, float least, float most, const EdgePlayer* who = nullptr) {
  constexpr int tries = 24;
  const Ways& ways = room.run->locals->GetWays();
  for (int i = 0; i < tries; i++) {
    const float angle = GetRandomRange(room.luck, 0, 2 * std::numbers::pi_v<float>);
    const Vec2 spot = middle + Vec2{std::cos(angle), std::sin(angle)} * GetRandomRange(room.luck, least, most);
    // The way to the entrance shows that the spot is not cut off; being the dearest test, it comes
    // last.
    if (ways.IsFree(spot) && !IsTaken(room, spot, who) && !ways.Find(spot, room.place.entrance).empty()) return spot;
  }
  return who ? who->unit->position : room.place.entrance;
}

bool IsPond(const EdgeRoom& room) {
  return room.place.mode == RoomMode::EVENT_FISH || room.place.mode == RoomMode::EVENT_FISH_UPGRADE;
}

// Where the ground ends, to both sides of who arrives there, with room for whoever helps to fish
Vec2 SpotAtWater(EdgeRoom& room, const EdgePlayer* who = nullptr) {
  constexpr float apart = 4.6f, step = 0.25f;
  const Ways& ways = room.run->locals->GetWays();
  // Tries 4.6 to the left, 4.6 to the right, then 9.2 to both sides, each time going up in steps
  // of 0.25 until the next step isn't free. That ends at the map's edge at the latest, as nothing
  // outside is free.
  for (float aside : {-apart, apart, -2 * apart, 2 * apart}) {
    Vec2 spot = room.place.entrance + Vec2{aside, 0};
    while (ways.IsFree(spot + Vec2{0, step})) spot.y += step;
    if (ways.IsFree(spot) && !IsTaken(room, spot, who)) return spot;
  }
  return SpotAround(room, room.place.entrance, 4, 9, who);
}

class Visitor : public Resident {
 public:
  using Resident::Resident;

 protected:
  Vec2 SpotAround(Vec2 middle, float least, float most) { return ::SpotAround(*room, middle, least, most, this); }

  // Null when none is here
  const EdgeUnit* NearestPlayer(Vec2 place) const {
    const EdgeUnit* nearest = nullptr;
    for (const EdgePlayer* one : room->Players()) {
      if (!one->IsPlayed()) continue;
      if (!nearest || Distance(one->unit->position, place) < Distance(nearest->position, place)) nearest = one->unit;
    }
    return nearest;
  }

  void Rest(float least, float most) { restsUntil = room->time + GetRandomRange(room->luck, least, most); }
  bool IsResting() const { return room->time < restsUntil; }

  // Once to each who comes near
  void Greet(const EdgeUnit* player) {
    constexpr float near = 3.5f;
    if (!player || greeted == player->ID() || Distance(player->position, unit->position) > near) return;
    greeted = player->ID();
    room->LookAt(*unit, player->position);
    if (GetRandomRange(room->luck, 0, 1) < 0.5f) Show(Emotions::hello);
  }

 private:
  double restsUntil = 0;
  // The one greeted last; a greeting to another player replaces it.
  int64_t greeted = 0;
};

// In town: from one place to another, and now and then to where somebody stands.
class Stroller final : public Visitor {
 public:
  using Visitor::Visitor;

 private:
  void Live() override {
    if (IsWalking()) return;
    const EdgeUnit* player = NearestPlayer(unit->position);
    Greet(player);
    if (IsResting() || !player) return;
    // The rest begins with the walk, not after it, so a long walk uses up part of it.
    Rest(8, 30);
    const bool isCurious = GetRandomRange(room->luck, 0, 1) < 0.5f;
    WalkTo(isCurious ? SpotAround(player->position, 3, 6) : SpotAround(AnyPlaceNear(player->position), 1.5f, 3));
  }

  // The map's own: stalls, bridges, the pond
  Vec2 AnyPlaceNear(Vec2 middle) {
    constexpr float far = 18;
    std::vector<Vec2> places;
    for (const auto& [name, place] : room->place.spawners) {
      if (!name.starts_with("Portal") && Distance(place, middle) < far) places.push_back(place);
    }
    return places.empty() ? middle : places[size_t(room->luck.Next(int32_t(places.size())))];
  }
};

// At the pond of the anglers: as long as it takes for a bite, and then again. Most fish get away, so that the places on
// the anglers' board stay the players'.
class Angler final : public Visitor {
 public:
  using Visitor::Visitor;

 private:
  void Live() override {
    if (IsWalking() || IsResting()) return;
    if (!std::exchange(isSeated, true)) return WalkTo(SpotAtWater(*room, this)), Rest(1, 6);
    room->LookAt(*unit, unit->position + Vec2{1, 0});
    // Switched first, so that event and rest belong to the new state: a start is followed by 9 to
    // 16 seconds, an end, with a catch one time in four, by 4 to 12.
    isFishing = !isFishing;
    const bool isCaught = GetRandomRange(room->luck, 0, 1) < 0.25f;
    Trigger(isFishing  ? GameEventTypes::EVENT_FISH_ACTION_START
            : isCaught ? GameEventTypes::EVENT_FISH_ACTION_SUCCESS
                       : GameEventTypes::EVENT_FISH_ACTION_FAILED);
    isFishing ? Rest(9, 16) : Rest(4, 12);
  }

  void Trigger(int type) {
    const auto& baits = ResourceManager::Get().GetItemsByTag(Tag::BAIT);
    const ResourceItem* rod = RodOf(Me());
    if (baits.empty() || !rod) return;
    if (CountOf(Me(), baits[0]->id) == 0) Give(Me(), baits[0]->id);
    network::GameEventTriggered event;
    event.set_type(type);
    event.set_ticket_item_data_id(baits[0]->id);
    event.set_item_data_id(rod->id);
    Ask(event);
  }

  bool isSeated = false, isFishing = false;
};

// On a field: what no player hunts, hits or could reach.
class Hunter final : public Visitor {
 public:
  using Visitor::Visitor;

 private:
  static constexpr float reach = 8.5f, apart = 6, inCompany = 14;  // of players, and from them

  // The order is the priority: help a fallen player, drop by, keep 6 away from the player, hunt,
  // and at last follow. New spots lie 9 to 11 from the player, between the 6 at which he backs off
  // and the 14 beyond which he stops hunting, so that neither rule sends him off again at once.
  void Live() override {
    if (unit->record->dead()) return;
    DrinkWhenHurt();
    const EdgeUnit* player = NearestPlayer(unit->position);
    if (!player) return;
    if (HelpsUp(*player) || IsPassingBy(*player)) return;
    if (Distance(player->position, unit->position) < apart) {
      if (!IsWalking()) WalkTo(SpotAround(player->position, reach + 0.5f, reach + 2.5f));
      return;
    }
    const bool isLeftBehind = Distance(player->position, unit->position) > inCompany;
    if (EdgeUnit* prey = isLeftBehind ? nullptr : FindPrey()) return Fight(*prey);
    if (IsWalking() || IsResting()) return;
    Rest(1, 4);
    WalkTo(SpotAround(player->position, reach + 0.5f, reach + 2.5f));
  }

  // As any player may who stands there for a moment
  bool HelpsUp(const EdgeUnit& player) {
    constexpr float beside = 3.5f;
    constexpr double toHelp = 1.5;  // seconds
    if (!player.record->dead() || !IsCalm(player)) return false;
    if (Distance(player.position, unit->position) > beside) {
      // Pushed on with each call while he is too far away, so the 1.5 seconds count from his
      // arrival. He walks to between 2.6 and 3.5, which is within `beside`.
      helpsAt = room->time + toHelp;
      if (!IsWalking()) WalkTo(SpotAround(player.position, ownRoom, beside));
    } else if (room->time >= helpsAt) {
      network::RescueUnit help;
      help.set_target_unit_id(player.ID());
      Ask(help);
      if (!player.record->dead()) SayLine(*this, "Helped", player.player->Me().Player().public_().name());
    }
    return true;
  }

  // To see who that is
  bool IsPassingBy(const EdgeUnit& player) {
    constexpr double often = 45, seldom = 110;
    // 0 until the first visit is drawn, 10 to 110 seconds ahead; later ones follow after 45 to
    // 110.
    if (passesAt == 0) passesAt = room->time + GetRandomRange(room->luck, 10, seldom);
    if (room->time < passesAt) return false;
    // passesAt stays in the past, so a visit given up here begins anew as soon as it is calm.
    if (!IsCalm(player)) return isPassing = false;
    // Walk and rest begin together: he stays until both are over, and the true results meanwhile
    // keep Live from hunting or backing off.
    if (!std::exchange(isPassing, true)) WalkTo(SpotAround(player.position, 2.5f, 4)), Rest(5, 8);
    if (IsWalking()) return true;
    Greet(&player);
    if (IsResting()) return true;
    isPassing = false;
    passesAt = room->time + GetRandomRange(room->luck, often, seldom);
    return false;
  }

  // Nobody drops by in a fight with a boss, or to fall beside the player.
  bool IsCalm(const EdgeUnit& player) const {
    constexpr float wellEnough = 0.6f;
    auto isBossOfHis = [&](const EdgeUnit* one) { return !one->nature.isOfNest && one->preyID == player.ID(); };
    return float(unit->record->hp()) > wellEnough * float(unit->record->max_hp()) &&
           std::ranges::none_of(room->Monsters(), isBossOfHis);
  }

  bool IsFree(const EdgeUnit& monster) const {
    auto isHis = [&](const EdgePlayer* one) {
      // Three claims of a player: being within 8.5 of it, being its prey, or having hit it. The
      // second goes by the unit's ID, hitBy by the player ID of the account.
      return one->IsPlayed() && (Distance(one->unit->position, monster.position) < reach ||
                                 monster.preyID == one->unit->ID() || monster.hitBy.contains(one->Me().Player().id()));
    };
    return monster.nature.isOfNest && std::ranges::none_of(room->Players(), isHis);
  }

  EdgeUnit* FindPrey() {
    float least = 7;
    EdgeUnit* nearest = nullptr;
    for (EdgeUnit* monster : room->Monsters()) {
      // The last prey counts as 2 nearer, so that he doesn't waver between two: at 5 it counts as
      // 3, and a new one at 4 doesn't draw him off. It is also kept up to 9, while a new one must
      // be within 7.
      const float distance = Distance(monster->position, unit->position) - (monster->ID() == preyID ? 2 : 0);
      if (distance >= least || !IsFree(*monster)) continue;
      nearest = monster;
      least = distance;
    }
    preyID = nearest ? nearest->ID() : 0;
    return nearest;
  }

  int64_t preyID = 0;
  double passesAt = 0, helpsAt = 0;
  bool isPassing = false;
};

}  // namespace

int Visits::CountWanted(const LocalServers& servers) const {
  constexpr int mostHunters = 3;
  const auto players = int(std::ranges::count_if(room.run->participants, [](auto& one) { return one.IsPlayed(); }));
  const int most =
      MapOf(room).IsHuntable() ? std::min(servers.options.residentsOut, mostHunters) : servers.options.residentsOut;
  // One fewer for each player beyond the first: with `most` at 3, one player gets 3, two get 2,
  // and from four on there are none.
  return players == 0 || room.record->is_private() ? 0 : std::max(most + 1 - players, 0);
}

void Visits::Receive(EdgePlayer& player) {
  if (!player.IsPlayed() || player.servers.options.residentsOut == 0) return;
  const int wanted = room.run->locals->all.empty() ? CountWanted(player.servers) : 0;
  for (int i = 0; i < wanted; i++) Invite(player.servers, player.unit->position);
  // isOn keeps a second arrival from starting a second chain of calls.
  if (!std::exchange(isOn, true)) SeeToThem(player.servers);
}

void Visits::SeeToThem(LocalServers& servers) {
  constexpr float shortest = 15, longest = 60;  // seconds, until the next one comes
  auto& residents = room.run->locals->all;
  std::erase_if(residents, [&](auto& one) { return one->room != &room || one->IsDone(); });
  const int wanted = CountWanted(servers);
  // At least as many stay as were asked to come by players, even if fewer are wanted.
  room.run->locals->Reduce(std::max(wanted, room.run->locals->CountAsked()));
  // Drawn anew as long as the number is full, so the wait of 15 to 60 seconds runs from the moment
  // somebody is missing. It isn't moved while several are missing, so after the wait they come one
  // a second.
  if (std::ssize(residents) >= wanted) nextAt = room.time + GetRandomRange(room.luck, shortest, longest);
  if (room.time >= nextAt) Invite(servers);
  TalkNowAndThen(room);
  isOn = std::ranges::any_of(room.run->participants, &Participant::IsPlayed);
  if (isOn) room.After(1, [this, &servers] { SeeToThem(servers); });
}

// On a field somebody who hunts there, in town anybody: through the entrance, or as if already `beside` a player.
void Visits::Invite(LocalServers& servers, std::optional<Vec2> beside) {
  constexpr size_t fitting = 6;
  constexpr int above = 4;  // levels: who hunts at the edge of what he can do falls all the time
  const ResourceMap& map = MapOf(room);
  std::vector<Account*> free = WhoWouldCome(servers, room, std::max(map.fieldLevel, map.level) + above);
  // Only the first six in the order of WhoWouldCome take part in the draw.
  if (map.IsHuntable()) free.resize(std::min(free.size(), fitting));
  if (free.empty()) return;
  Account& one = *free[size_t(room.luck.Next(int32_t(free.size())))];
  const float near = map.IsHuntable() ? 8 : 3.5f, far = map.IsHuntable() ? 12 : 9;
  Vec2 place = room.place.entrance;
  if (beside) place = IsPond(room) ? SpotAtWater(room) : SpotAround(room, *beside, near, far);
  room.run->locals->Receive(servers, one, place);
}

std::unique_ptr<Resident> MakeVisitor(LocalServers& servers, EdgeRoom& room, Account& one, Vec2 place) {
  if (IsPond(room)) return std::make_unique<Angler>(servers, room, one, place);
  if (MapOf(room).IsHuntable()) return std::make_unique<Hunter>(servers, room, one, place);
  return std::make_unique<Stroller>(servers, room, one, place);
}
