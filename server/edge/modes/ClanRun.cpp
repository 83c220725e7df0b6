// The maps of clans. A room is one clan's; each winner adds one to the clan's variable of the map. One with a
// `ClanTicket` is opened by the master for one fight, which costs that ticket when it begins.
#include "core/ItemIDs.h"
#include "net/messages/rooms.pb.h"
#include "server/Players.h"
#include "server/edge/Respawn.h"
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
    if (!opener) opener = &player.Me();
    clanID = ClanIDOf(player.Me());
  }

  // The map's monsters come first, `MaxWave` times, and then its boss.
  void Begin() override {
    if (!TakeClanTicket()) return;
    record.set_wave(1);
    map.monsterID.Has() ? SpawnMonsters(monstersInWave) : Cleared();
  }
  // Who has opened the room may have left it, or spent the ticket on another one.
  bool TakeClanTicket() {
    const Bill ticket{{map.clanTicket, 1}};
    const bool isHere = std::ranges::any_of(room.Players(), [this](auto* player) { return &player->Me() == opener; });
    if (isHere && MayPay(*opener, ticket)) return Pay(*opener, ticket), true;
    for (EdgePlayer* player : std::vector(room.Players())) SendToTown(*player, "SentOut_NoTicket");
    return false;
  }

  void Defeated(EdgeUnit&, EdgePlayer*) override {}
  void Cleared() override {
    const bool isOver = bossID != 0 || record.wave() >= map.maxWave;
    if (isOver && bossID == 0 && SpawnBoss()) return;
    record.set_wave(record.wave() + 1);
    isOver ? Win() : SpawnMonsters(monstersInWave, map.fieldLevel + record.wave() - 1);
  }

  // No best result is kept: what is done together cannot be skipped.
  void Settle(EdgePlayer& player) override {
    Account& me = player.Me();
    if (ClanIDOf(me) != clanID) return;
    Reward(player, GiveMapRewards(me, map, Result()));
    CountDeed(me, {Tag::ACH_CLAN_RAID_DAMAGE, map.id, room.GameOf(player).damage()});
    if (!HasWon()) return;
    CountDeed(me, {Tag::ACH_WIN, map.id});
    CountDeed(me, {Tag::ACH_CLAN_RAID_CLEAR, map.id});
    if (map.clanvarID != 0) AdvanceClan(me, map.clanvarID, 1);
  }

  int64_t clanID = 0;
  Account* opener = nullptr;  // who came first
  bool wasCreated = false;
};

const ModeOf<ClanRun> clanRun{MapType::CLAN};

}  // namespace
