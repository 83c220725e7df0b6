#include "server/world/clan/Clans.h"

#include "core/RankingIDs.h"
#include "data/GameData.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "rules/Bonuses.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/edge/Stats.h"
#include "server/model/Goals.h"
#include "server/model/Periods.h"
#include "server/model/Scores.h"
#include "server/model/Variables.h"
#include "server/world/social/Social.h"

// A goal about a variable is the clan's, so who joins later has reached it too.
static void FollowVariables(Account& member) {
  for (const ResourceAchievement* goal : ResourceManager::Get().GetAchievementsByTag(Tag::ACH_CLANVAR)) {
    ReachInDeed(member, {Tag::ACH_CLANVAR, goal->param1, GetVariable(member.accounts, ClanIDOf(member), goal->param1)});
  }
}

// Of a member's bag the others see what strengthens the clan's wishes.
static network::TPlayer AsMember(Account& account) {
  network::TPlayer member = account.AsSeenByOthers();
  for (const ResourceItem* bonus : BonusesOf(account, Tag::CLAN)) {
    if (bonus->bonusPercent > 0) *member.mutable_private_bag()->add_items() = GiftOf(bonus->id);
  }
  return member;
}

google::protobuf::RepeatedPtrField<KeptClan>& AllClans(Accounts& accounts) {
  return *accounts.Shared<network::TClans>().mutable_clans();
}

KeptClan* FindClan(Accounts& accounts, int64_t clanID) {
  for (KeptClan& clan : AllClans(accounts)) {
    if (clan.record().id() == clanID) return &clan;
  }
  return nullptr;
}

KeptClan* ClanOf(Account& account) {
  return ClanIDOf(account) ? FindClan(account.accounts, ClanIDOf(account)) : nullptr;
}

KeptClan& MyClan(Account& me) {
  KeptClan* clan = ClanOf(me);
  if (!clan) throw Refusal{StatusCode::NOT_JOINED_CLAN};
  return *clan;
}

KeptClan& LedClan(Account& me) { return ManagedClan(me, 0); }

KeptClan& ManagedClan(Account& me, int permissionBit) {
  KeptClan& clan = MyClan(me);
  if (!IsAllowed(clan.record(), RoleOf(me), permissionBit)) throw Refusal{StatusCode::FORBIDDEN, "Refusal_ClanRole"};
  return clan;
}

std::vector<Account*> MembersOf(Accounts& accounts, const KeptClan& clan) {
  std::vector<Account*> members;
  for (Account& one : accounts.All()) {
    if (ClanIDOf(one) == clan.record().id() && !one.Record().login().empty()) members.push_back(&one);
  }
  std::ranges::stable_sort(members, std::greater(), [](Account* one) { return RoleOf(*one); });
  return members;
}

int LevelOf(const KeptClan& clan) {
  const GameData& data = GameData::Get();
  int level = 1;
  while (data.GetClanEXP(level) > 0 && clan.record().exp() >= data.GetClanBaseEXP(level + 1)) level++;
  return level;
}

int SeatsOf(const KeptClan& clan) {
  return GameData::Get().GetInt("ClanSeats", 10) + GameData::Get().GetInt("ClanSeatsPerLevel", 0) * (LevelOf(clan) - 1);
}

network::TClan Describe(Account& reader, const KeptClan& clan) {
  network::TClan record = clan.record();
  Translate(reader, *record.mutable_desc());
  Translate(reader, *record.mutable_notice());
  record.set_level(LevelOf(clan));
  record.set_max_exp(GameData::Get().GetClanEXP(record.level()));
  record.set_max_players(SeatsOf(clan));
  for (Account* one : MembersOf(reader.accounts, clan)) {
    const network::TPlayer& member = *record.add_players() = AsMember(*one);
    record.set_total_power(record.total_power() + member.details().power());
    record.set_online_players(record.online_players() + member.public_().online());
    if (RoleOf(*one) != ClanRole::MASTER) continue;
    record.set_master_player_id(member.id());
    record.set_master(member.public_().name());
  }
  return record;
}

network::TClanStub Summarize(Accounts& accounts, const KeptClan& clan) {
  const network::TClan& record = clan.record();
  network::TClanStub stub;
  stub.set_id(record.id());
  stub.set_name(record.name());
  stub.set_emblem_id(record.emblem_id());
  stub.set_level(LevelOf(clan));
  stub.set_max_players(SeatsOf(clan));
  stub.set_language(record.language());
  stub.set_join_type(record.join_type());
  stub.set_min_level(record.min_level());
  stub.set_min_power(record.min_power());
  for (Account* one : MembersOf(accounts, clan)) {
    stub.set_players(stub.players() + 1);
    stub.set_total_power(stub.total_power() + PowerOf(*one));
    if (RoleOf(*one) == ClanRole::MASTER) stub.set_master_player_name(one->Player().public_().name());
  }
  return stub;
}

// --- Changes

KeptClan& FoundClan(Account& master, network::TClan record) {
  record.set_id(master.accounts.MakeID());
  record.set_created_at(ServerSeconds());
  record.set_wish_level(1);
  KeptClan& clan = *AllClans(master.accounts).Add();
  *clan.mutable_record() = std::move(record);
  Enrol(master, clan, ClanRole::MASTER);
  HandHorns(master);
  return clan;
}

void Enrol(Account& account, KeptClan& clan, int role) {
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  known.set_clan_id(clan.record().id());
  known.set_clan_name(clan.record().name());
  known.set_clan_emblem_id(clan.record().emblem_id());
  account.Player().mutable_clan()->set_role(role);
  for (KeptClan& any : AllClans(account.accounts)) RemoveRequest(any, account.Player().id());
  FollowVariables(account);
}

void Dismiss(Account& account) {
  network::TPlayerPublic& known = *account.Player().mutable_public_();
  known.set_clan_id(0);
  known.set_clan_name("");
  known.set_clan_emblem_id(0);
  known.set_clan_contribution(0);
  account.Player().mutable_clan()->Clear();
  for (int board : {RankingIDs::CLAN_PLAYER_CONTRIBUTION, RankingIDs::CLAN_PLAYER_RAID_ITEM}) {
    if (ScoreOf(account, board)) SetScore(account, board, 0);  // they would count for the next clan
  }
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByTag(Tag::CLAN_ITEM)) {
    network::TItem* copy = account.FindItemByDataID(row->id);
    if (copy) copy->set_count(0), copy->set_level(0);
  }
}

bool AddRequest(Account& account, KeptClan& clan) {
  const bool hadAsked = RemoveRequest(clan, account.Player().id());
  network::TClans::Request& request = *clan.add_requests();
  request.set_player_id(account.Player().id());
  request.set_created_at(ServerSeconds());
  return !hadAsked;
}

bool RemoveRequest(KeptClan& clan, int64_t playerID) {
  auto found = std::ranges::find(clan.requests(), playerID, &network::TClans::Request::player_id);
  if (found == clan.requests().end()) return false;
  clan.mutable_requests()->erase(found);
  return true;
}

void Announce(Account& about, const std::string& textKey) {
  AnnounceInClan(about.accounts, ClanIDOf(about), textKey, about.Player().public_().name());
}

void RefreshMembers(LocalServers& servers, const KeptClan& clan) {
  for (Account* one : MembersOf(servers.accounts, clan)) {
    if (EdgePlayer* player = servers.rooms.FindPlayer(one->Player().id())) player->room->Refresh(*player);
  }
}

// --- Variables

void CountOne(network::TClans::Count& count, int period) {
  count.set_value(count.period() == period ? count.value() + 1 : 1);
  count.set_period(period);
}

int HornsLeft(const KeptClan& clan, const ResourceItem& horn) {
  const bool isOfThisWeek = clan.raids().period() == NumberOf(Period::WEEK);
  return horn.maxCount < 1 ? INT_MAX : std::max(horn.maxCount - (isOfThisWeek ? clan.raids().value() : 0), 0);
}

void CountRaid(KeptClan& clan) { CountOne(*clan.mutable_raids(), NumberOf(Period::WEEK)); }

void UncountRaid(KeptClan& clan) {
  if (clan.raids().period() == NumberOf(Period::WEEK) && clan.raids().value() > 0)
    clan.mutable_raids()->set_value(clan.raids().value() - 1);
}

void HandHorns(Account& master) {
  for (const ResourceItem* horn : ResourceManager::Get().GetItemsByTag(Tag::CLAN_MASTER_ONLY)) {
    if (horn->maxCount > 0) RecordOf(master, horn->id).set_count(HornsLeft(MyClan(master), *horn));
  }
}

ClanVariables VariablesOf(Accounts& accounts, int64_t clanID) {
  return [&accounts, clanID](int id) { return GetVariable(accounts, clanID, id); };
}

void AdvanceClan(Account& member, int varID, int64_t more) {
  AddToVariable(member.accounts, MyClan(member).record().id(), varID, more);
  for (Account* one : MembersOf(member.accounts, MyClan(member))) FollowVariables(*one);
}
