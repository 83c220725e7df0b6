// The maps of clans. A room is one clan's. Each winner adds one to the clan's variable of the map, but a map that
// closes when it is conquered counts each victory once, however many have won it. One with a `ClanTicket` is opened by
// the clan's master, who brings it along: it is a part of the master's price.
#include "core/ItemIDs.h"
#include "data/MapType.h"
#include "net/messages/rooms.pb.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "server/model/Goals.h"
#include "server/model/Maps.h"
#include "server/model/Pace.h"
#include "server/model/Periods.h"
#include "server/world/clan/Clans.h"
#include "server/world/social/Social.h"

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
    KeepPace(me);
    if (CountOf(me, map.clanTicket) < 1) throw Refusal{StatusCode::NOT_ENOUGH_TICKET};
  }

  void Entered(EdgePlayer& player) override {
    clanID = ClanIDOf(player.Me());
    if (opener) return;
    opener = &player.Me(), openersUse = opener->use;
    if (map.clanTicket != 0) CallClan();
  }

  void CallClan() {
    const std::string& name = opener->Player().public_().name();
    AnnounceInClan(opener->accounts, clanID, "Clan_Calls_F", name);
    for (Account* member : MembersOf(opener->accounts, MyClan(*opener))) {
      if (member != opener) Tell(*member, "Clan_Calls_F", name);
    }
  }

  Obstacle MayBegin() override {
    if (map.clanTicket == 0) return {};
    const Participant* bringer = Find(opener->Player().id());
    if (!bringer || !bringer->player) {
      auto leads = [](const Participant& one) { return one.player && RoleOf(one.account) == ClanRole::MASTER; };
      const auto master = std::ranges::find_if(participants, leads);  // to whom the lead has gone since
      if (master == participants.end()) return {opener, "Room_WaitsForMaster_F"};
      opener = &master->account, openersUse = opener->use;
    }
    const KeptClan* clan = FindClan(opener->accounts, clanID);  // another master may have called it meanwhile
    return clan && HornsLeft(*clan, RowOf(map.clanTicket)) > 0 ? Obstacle() : Obstacle{opener, "Room_CannotPay_F"};
  }

  Bill Price(Account& me) override {
    Bill price = RoomRun::Price(me);
    if (&me == opener) price.push_back({map.clanTicket, 1});
    return price;
  }

  // The map's monsters come first, `MaxWave` times, and then its boss.
  void Begin() override {
    KeptClan* clan = FindClan(opener->accounts, clanID);
    if (map.clanTicket != 0 && clan) CountRaid(*clan);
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
    const bool isPaidBack = isCutShort && game.rewards().empty();
    if (ClanIDOf(me) != clanID || isPaidBack) return;
    CountDeed(me, {Tag::ACH_CLAN_RAID_DAMAGE, map.id, game.damage()});
    if (!HasWon()) return;
    CountWins(me, map);
    CountDeed(me, {Tag::ACH_CLAN_RAID_CLEAR, map.id});
    const bool isCounted = std::exchange(hasAdvanced, true) && map.clanvarClearAmount > 0;
    if (map.clanvarID != 0 && !isCounted) AdvanceClan(me, map.clanvarID, 1);
  }

  int64_t clanID = 0;
  Account* opener = nullptr;  // who came first
  std::shared_ptr<void> openersUse;
  bool wasCreated = false;
  bool hasAdvanced = false;
};

const ModeOf<ClanRun> clanRun{MapType::CLAN};

}  // namespace
