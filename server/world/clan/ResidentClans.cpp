// The clans in which residents live, so that there is one to join; and the prepared clan master.
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceManager.h"
#include "rules/Dice.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"
#include "server/Words.h"
#include "server/edge/residents/Talk.h"
#include "server/model/Periods.h"
#include "server/world/account/Residents.h"
#include "server/world/clan/Clans.h"

namespace {

constexpr uint32_t secondsToAnswer = 60;

network::TClan Charter(const std::string& name, int number) {
  network::TClan record;
  record.set_name(name);
  record.set_emblem_id(ItemIDs::CLAN_EMBLEM_1 + number);
  record.set_desc("ResidentClan_Desc_" + std::to_string(number));
  record.set_notice("ResidentClan_Notice");
  record.set_language(WordsFor(nullptr, "ChannelLanguage_1"));
  record.set_sub_master_permission(ClanSubMasterPermissionFlag::ALLOW_JOIN_REQUEST);
  return record;
}

void Settle(Account& resident, KeptClan& clan, int role) {
  if (role != ClanRole::MASTER) Enrol(resident, clan, role);
  Give(resident, ItemIDs::CLAN_CONTRIBUTION, resident.Player().public_().level() * Dice::Between(5, 20));
}

// The strongest lead. Every third resident stays without a clan.
void FoundClans(LocalServers& servers) {
  const GameData& data = GameData::Get();
  const std::vector<std::string>& names = data.GetStringArray("ResidentClans");
  if (names.empty() || servers.accounts.Shared<network::TClans>().has_residents()) return;
  servers.accounts.Shared<network::TClans>().set_has_residents(true);
  std::vector<Account*> residents = Residents(servers);
  std::vector<KeptClan*> clans;
  for (size_t i = 0, placed = 0; i < residents.size(); i++) {
    if (i % 3 == 2) continue;
    Account& resident = *residents[residents.size() - 1 - i];
    const size_t which = placed % names.size(), rank = placed / names.size();
    placed++;
    if (rank == 0) {
      network::TClan record = Charter(names[which], int(which) + 1);
      record.set_join_type(Utility::GetSafe(data.GetIntArray("ResidentClanJoinTypes"), which));
      record.set_min_level(Utility::GetSafe(data.GetIntArray("ResidentClanMinLevels"), which, 1));
      record.set_language(
          WordsFor(nullptr, Utility::GetSafe(data.GetStringArray("ResidentClanLanguages"), which, record.language())));
      clans.push_back(&FoundClan(resident, record));
    }
    Settle(resident, *clans[which], rank == 0 ? ClanRole::MASTER : rank == 1 ? ClanRole::SUB_MASTER : ClanRole::NORMAL);
  }
}

void PlayToday(LocalServers& servers) {
  FoundClans(servers);
  for (Account& one : servers.accounts.All()) {
    if (!ClanOf(one) || !IsResident(one) || HasAttendedToday(one)) continue;
    Attend(one);
    Give(one, ItemIDs::CLAN_RAID_SCORE, one.Player().public_().level() * Dice::Between(1, 4));
  }
}

// A resident who leads takes everybody in for whom there is a seat, after a while.
void AnswerRequests(LocalServers& servers) {
  for (KeptClan& clan : AllClans(servers.accounts)) {
    if (clan.requests().empty() || ServerSeconds() < clan.requests(0).created_at() + secondsToAnswer) continue;
    const std::vector<Account*> members = MembersOf(servers.accounts, clan);
    if (members.empty() || !IsResident(*members[0])) continue;
    Account* asker = servers.accounts.Find(clan.requests(0).player_id());
    RemoveRequest(clan, clan.requests(0).player_id());
    if (asker) Decide(servers, *asker, clan, std::ssize(members) < SeatsOf(clan));
  }
}

// Of a clan that has come some way: with a deputy, members, two who ask to join, a stock, and first victories.
void PrepareMaster(Account& account, LocalServers& servers) {
  constexpr int embers = 2700001, stars = 2700002, scales = 2700003, candle = 2700011;
  constexpr std::pair<int, int> stats[] = {{2700101, 6}, {2700102, 4}, {2700103, 3}, {2700104, 2}, {2700151, 2}};
  constexpr std::pair<int, int> variables[] = {{2700011, 3}, {2700012, 2}, {2700041, 4}, {2700051, 2},
                                               {2700052, 2}, {2700053, 3}, {2700054, 1}};
  network::TClan record = Charter("Lamplighters", 0);
  record.set_join_type(ClanJoinType::REQUEST);
  KeptClan& clan = FoundClan(account, record);
  int seen = 0;
  for (Account* resident : Residents(servers)) {
    if (ClanOf(*resident)) continue;
    if (++seen <= 2) AddRequest(*resident, clan);
    if (seen > 2) Settle(*resident, clan, seen == 7 ? ClanRole::SUB_MASTER : ClanRole::NORMAL);
    if (seen == 6) Give(*resident, candle);
  }
  PlayToday(servers);
  for (auto [id, level] : stats) StockOf(clan, id).set_level(level);
  for (auto [id, value] : variables) AdvanceClan(account, id, value);
  for (auto [id, count] : {std::pair{embers, 400},
                           {stars, 12},
                           {scales, 40},
                           {ItemIDs::CLAN_TOKEN, 900},
                           {ItemIDs::CLAN_CONTRIBUTION, 420},
                           {ItemIDs::CLAN_WISH, 180},
                           {ItemIDs::CLAN_RAID_SCORE, 130}}) {
    Give(account, id, count);
  }
}

const OnServersStart onServersStart{PlayToday};
const OnServersNewDay onServersNewDay{[](LocalServers& servers, const NewDay&) { PlayToday(servers); }};
const OnServersSecond onServersSecond{AnswerRequests};
const Prepared clanMaster("clanMaster", PrepareMaster);

}  // namespace

void WelcomeAsResidents(LocalServers& servers, Account& newcomer) {
  Account& master = *MembersOf(newcomer.accounts, MyClan(newcomer))[0];
  if (IsResident(master)) SayLineTo(servers, master, newcomer, "InClan");
}
