// The maps of clans. A room is one clan's; each winner adds one to the clan's variable of the map. One with a
// `ClanTicket` is opened by the clan's master, who brings it along: it is a part of the master's price.
#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "net/messages/rooms.pb.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Periods.h"
#include "server/world/clan/Clans.h"

namespace {

constexpr int monstersInWave = 4;

class ClanRun final : public RoomRun {
 public:
  explicit ClanRun(EdgeRoom& room) : RoomRun(room) { playsAgain = false; }

 private:
  void Open(const network::CreateRoom&) override { wasCreated = true; }
  bool IsFor(EdgePlayer& player) override { return clanID == 0 || clanID == ClanIDOf(player.Me()); }

  void Admit(EdgePlayer& player) override {
    Account& me = player.Me();
    const ClanVariables variables = VariablesOf(me.accounts, MyClan(me).record().id());
    if (!IsFor(player)) throw Refusal{StatusCode::NOT_JOINED_CLAN};
    if (!HasRequiredClanvars(map, variables) || !AreChildrenConquered(map, variables)) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_MapLocked"};
    }
    if (map.clanvarClearAmount > 0 && IsConquered(map, variables)) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_Mihuking_ConquerCompleted"};
    }
    if (map.clanvarID == 0) AdmitToRaid(me);
    RoomRun::Admit(player);
  }

  void AdmitToRaid(Account& me) {
    if (CountOf(me, ItemIDs::CLAN_WEEK_LIMIT) > 0) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_JoinClanBossRaidRoom_AlertWeeklyLimit"};
    }
    if (&map.GetMainMap() == &map ? IsLastHourOfWeek(ServerDate()) : IsSunday(ServerDate())) {
      throw Refusal{StatusCode::CANNOT_DO_NOW, "Popup_JoinClanBossRaidRoom_NoEntry"};
    }
    if (clanID != 0 || map.clanTicket == 0) return;
    if (!wasCreated) throw Refusal{StatusCode::CLAN_MODE_ROOM_NOT_FOUND};
    LedClan(me);
    if (CountOf(me, map.clanTicket) < 1) throw Refusal{StatusCode::NOT_ENOUGH_TICKET};
  }

  void Entered(EdgePlayer& player) override {
    if (!opener) opener = &player.Me(), openersUse = opener->use;
    clanID = ClanIDOf(player.Me());
  }

  Obstacle MayBegin() override {
    const Participant* bringer = map.clanTicket != 0 ? Find(opener->Player().id()) : nullptr;
    const bool isMissing = map.clanTicket != 0 && !(bringer && bringer->player);
    return isMissing ? Obstacle{opener, "Room_WaitsForMaster_F"} : Obstacle();
  }

  Bill Price(Account& me) override {
    Bill price = RoomRun::Price(me);
    if (&me == opener) price.push_back({map.clanTicket, 1});
    return price;
  }

  // The map's monsters come first, `MaxWave` times, and then its boss.
  void Begin() override {
    record.set_wave(1);
    map.monsterID.Has() ? SpawnMonsters(monstersInWave) : Cleared();
  }

  void Defeated(EdgeUnit&, EdgePlayer*) override {}
  void Cleared() override {
    const bool isOver = bossID != 0 || record.wave() >= map.maxWave;
    if (isOver && bossID == 0 && SpawnBoss()) return;
    record.set_wave(record.wave() + 1);
    isOver ? Win() : SpawnMonsters(monstersInWave, map.fieldLevel + record.wave() - 1);
  }

  // No best result is kept: what is done together cannot be skipped.
  // Who has left the clan meanwhile has fought for the own reward only.
  void Settle(Account& me, network::TPlayerGame& game) override {
    Reward(me, DrawMapRewards(me, map, Result()));
    if (ClanIDOf(me) != clanID) return;
    CountDeed(me, {Tag::ACH_CLAN_RAID_DAMAGE, map.id, game.damage()});
    if (!HasWon()) return;
    CountDeed(me, {Tag::ACH_WIN, map.id});
    CountDeed(me, {Tag::ACH_CLAN_RAID_CLEAR, map.id});
    if (map.clanvarID != 0) AdvanceClan(me, map.clanvarID, 1);
  }

  int64_t clanID = 0;
  Account* opener = nullptr;  // who came first
  std::shared_ptr<void> openersUse;
  bool wasCreated = false;
};

const ModeOf<ClanRun> clanRun{MapType::CLAN};

}  // namespace
