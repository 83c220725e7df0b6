// Finding, founding, joining and leaving a clan, and what its master and deputy decide.
#include "core/ItemIDs.h"
#include "core/Letters.h"
#include "core/Parse.h"
#include "core/RankingIDs.h"
#include "data/BadWordFilter.h"
#include "engine/text/Utf8.h"
#include "rules/ItemParams.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/edge/Stats.h"
#include "server/model/Mail.h"
#include "server/model/Pace.h"
#include "server/model/Scores.h"
#include "server/world/clan/Clans.h"
#include "server/world/social/Social.h"

using namespace ClanSubMasterPermissionFlag;
using network::TClan;

namespace {

constexpr int mostFound = 50;

std::string Checked(std::string_view words) {
  std::string text(Utility::Trim(words));
  if (BadWordFilter::ContainsBadWord(text)) throw Refusal{StatusCode::NAME_CONTAINS_BAD_CHARACTER};
  return text;
}

int CheckedEmblem(int dataID) {
  if (RowOf(dataID).type != ItemType::CLAN_EMBLEM) throw Refusal{StatusCode::BAD_REQUEST};
  return dataID;
}

// What founding and editing have in common
void SetTerms(TClan& record, const auto& request) {
  if (request.join_type() < 0 || request.join_type() >= ClanJoinType::COUNT) throw Refusal{StatusCode::BAD_REQUEST};
  record.set_join_type(request.join_type());
  record.set_emblem_id(CheckedEmblem(request.clan_logo_id()));
  record.set_desc(Checked(request.desc()));
  record.set_language(WordsFor(nullptr, Checked(request.language())));
  record.set_min_level(std::max(request.min_level(), 1));
  record.set_min_power(std::max<int64_t>(request.min_power(), 0));
}

KeptClan& Existing(Accounts& accounts, int64_t clanID) {
  KeptClan* clan = FindClan(accounts, clanID);
  if (!clan) throw Refusal{StatusCode::NOT_FOUND_CLAN};
  return *clan;
}

Account& ClanMate(Account& me, int64_t playerID) {
  Account& other = OtherPlayer(me, playerID);
  if (!AreClanMates(me, other)) throw Refusal{StatusCode::NOT_JOINED_CLAN, "Refusal_NoClanMate"};
  return other;
}

bool IsFull(Accounts& accounts, const KeptClan& clan) { return std::ssize(MembersOf(accounts, clan)) >= SeatsOf(clan); }

// --- Looking

network::GetClan::Result GetClan(WorldPlayer& player, const network::GetClan& request) {
  Account& me = player.Me();
  network::GetClan::Result result;
  KeptClan* clan = request.has_clan_id() ? &Existing(me.accounts, request.clan_id()) : ClanOf(me);
  if (!clan) return result;
  *result.mutable_clan() = Describe(me, *clan);
  if (clan != ClanOf(me)) {
    result.mutable_clan()->clear_notice();
    return result;
  }
  constexpr int longAgo = 19700101;  // 0 would tell the client that nothing is known
  result.set_last_attendance_date(std::max(me.Kept<network::TClanAttendance>().last_date(), longAgo));
  if (!IsAllowed(clan->record(), RoleOf(me), ALLOW_JOIN_REQUEST)) return result;
  for (auto& waiting : clan->requests()) {
    if (Account* asker = me.accounts.Find(waiting.player_id())) *result.add_join_requests() = asker->AsSeenByOthers();
  }
  return result;
}

network::SearchClans::Result Search(WorldPlayer& player, const network::SearchClans& request) {
  Account& me = player.Me();
  const std::string keyword = Utility::ToLowerFast(std::string(Utility::Trim(request.keyword())));
  std::vector<network::TClanStub> found;
  auto isOpen = [&](const KeptClan& clan) {
    return clan.record().join_type() != ClanJoinType::PRIVATE && CheckClanJoinable(Describe(me, clan), me, PowerOf(me));
  };
  for (const KeptClan& clan : AllClans(me.accounts)) {
    bool fits = Utility::ToLowerFast(clan.record().name()).find(keyword) != std::string::npos &&
                (request.language().empty() || request.language() == clan.record().language()) &&
                (!request.only_joinable() || isOpen(clan));
    if (fits) found.push_back(Summarize(me.accounts, clan));
  }
  std::erase_if(found, [](auto& stub) { return stub.players() == 0; });
  std::ranges::stable_sort(found, std::greater(), &network::TClanStub::total_power);
  network::SearchClans::Result result;
  for (size_t i = size_t(std::max(request.start_index(), 0)); i < found.size() && result.clans_size() < mostFound;
       i++) {
    *result.add_clans() = found[i];
  }
  return result;
}

// --- Coming and going

network::CreateClan::Result Create(WorldPlayer& player, const network::CreateClan& request) {
  Account& me = player.Me();
  Demand(MayJoinAClan(me));
  TClan record;
  record.set_name(Checked(request.name()));
  if (!IsName(record.name())) throw Refusal{StatusCode::WRONG_NAME, "Popup_CreateClan_InputError"};
  for (const KeptClan& other : AllClans(me.accounts)) {
    if (Utility::ToLowerFast(other.record().name()) == Utility::ToLowerFast(record.name())) {
      throw Refusal{StatusCode::ALREADY_EXIST_NAME, "Refusal_ClanNameTaken"};
    }
  }
  SetTerms(record, request);
  Pay(me, {{ItemIDs::COIN, FoundingPrice(RowOf(ItemIDs::CLAN_CONST))}});
  FoundClan(me, std::move(record));
  return {};
}

network::JoinClan::Result Join(WorldPlayer& player, const network::JoinClan& request) {
  Account& me = player.Me();
  Demand(MayJoinAClan(me));
  KeptClan& clan = Existing(me.accounts, request.id());
  if (clan.record().join_type() == ClanJoinType::PRIVATE) throw Refusal{StatusCode::CLAN_PRIVATE};
  Demand(CheckClanJoinable(Describe(me, clan), me, PowerOf(me)));
  if (clan.record().join_type() != ClanJoinType::IMMEDIATE) {
    KeepPace(me);
    if (AddRequest(me, clan)) AnnounceInClan(me.accounts, request.id(), "Clan_Asks_F", me.Player().public_().name());
  } else {
    Enrol(me, clan);
    Announce(me, "Clan_Joined_F");
    WelcomeAsResidents(player.servers, me);
  }
  return {};
}

template <class Result>
Result SentRequests(Account& me) {
  Result result;
  for (const KeptClan& clan : AllClans(me.accounts)) {
    for (auto& request : clan.requests()) {
      if (request.player_id() != me.Player().id()) continue;
      *result.add_clans() = Describe(me, clan);
      result.mutable_clans()->rbegin()->clear_notice();
      result.add_created_at(request.created_at());
    }
  }
  return result;
}

network::GetClanJoinRequests::Result GetRequests(WorldPlayer& player, const network::GetClanJoinRequests&) {
  return SentRequests<network::GetClanJoinRequests::Result>(player.Me());
}

network::DeleteClanJoinRequests::Result Withdraw(WorldPlayer& player, const network::DeleteClanJoinRequests& request) {
  Account& me = player.Me();
  if (KeptClan* clan = FindClan(me.accounts, request.clan_id())) RemoveRequest(*clan, me.Player().id());
  return SentRequests<network::DeleteClanJoinRequests::Result>(me);
}

// What the clan decides about a player, who may be away
void Inform(Account& player, const char* textKey, const std::string& name) {
  Tell(player, textKey, name);
  SendMail(player, {.text = std::string(textKey) + "\t" + name, .days = 7});
}

network::AllowJoinRequest::Result Answer(WorldPlayer& player, const network::AllowJoinRequest& request) {
  Account& me = player.Me();
  KeptClan& clan = ManagedClan(me, ALLOW_JOIN_REQUEST);
  if (request.allow() && IsFull(me.accounts, clan)) throw Refusal{StatusCode::CLAN_FULL};
  if (!RemoveRequest(clan, request.player_id())) throw Refusal{StatusCode::NOT_FOUND_USER, "Refusal_NoClanRequest"};
  Decide(player.servers, OtherPlayer(me, request.player_id()), clan, request.allow());
  return {};
}

void Mark(Account& account, int dataID, double until) {
  network::TItem& mark = RecordOf(account, dataID);
  mark.set_count(1);
  mark.set_until_at(uint32_t(until));
}

// Everybody raids with only one clan in a week, whoever has ended it.
void EndMembership(Account& member) {
  const bool hasRaided = ScoreOf(member, RankingIDs::CLAN_PLAYER_RAID_ITEM, Period::WEEK).value_or(0) > 0;
  Dismiss(member);
  if (hasRaided) Mark(member, ItemIDs::CLAN_WEEK_LIMIT, Utility::ToSeconds(StartOfNextWeek(ServerDate())));
}

// Who goes by choice waits a day for the next clan.
void Quit(Account& me) {
  EndMembership(me);
  Mark(me, ItemIDs::CLAN_CONST, Utility::ToSeconds(ServerDate() + std::chrono::days(1)));
}

void TellThoseWhoStay(Account& gone, int64_t clanID) {
  AnnounceInClan(gone.accounts, clanID, "Clan_Left_F", gone.Player().public_().name());
}

network::LeaveClan::Result Leave(WorldPlayer& player, const network::LeaveClan&) {
  Account& me = player.Me();
  const int64_t clanID = MyClan(me).record().id();
  if (RoleOf(me) == ClanRole::MASTER) throw Refusal{StatusCode::CANNOT_DO_NOW, "Refusal_MasterStays"};
  Quit(me);
  TellThoseWhoStay(me, clanID);
  return {};
}

void Remove(Accounts& accounts, const KeptClan& clan) {
  auto& all = AllClans(accounts);
  all.erase(std::ranges::find(all, &clan, [](const KeptClan& one) { return &one; }));
}

network::DestroyClan::Result Destroy(WorldPlayer& player, const network::DestroyClan&) {
  Account& me = player.Me();
  const KeptClan& clan = LedClan(me);
  if (MembersOf(me.accounts, clan).size() > 1) throw Refusal{StatusCode::CANNOT_DESTROY_CLAN_WITH_MEMBERS};
  Remove(me.accounts, clan);
  Quit(me);
  return {};
}

void Lead(Account& member) {
  member.Player().mutable_clan()->set_role(ClanRole::MASTER);
  HandHorns(member);
  Announce(member, "Clan_Leads_F");
}

// When its master is gone for good, the next in rank leads. Without any member the clan ends, and its name is free.
void KeepLed(Accounts& accounts, const KeptClan& clan) {
  const std::vector<Account*> members = MembersOf(accounts, clan);
  if (members.empty()) return Remove(accounts, clan);
  if (RoleOf(*members[0]) == ClanRole::MASTER) return;
  Lead(*members[0]);
}

void LeaveForGood(Account& gone) {
  for (KeptClan& any : AllClans(gone.accounts)) RemoveRequest(any, gone.Player().id());
  const KeptClan* clan = ClanOf(gone);
  if (!clan) return;
  Dismiss(gone);
  if (!MembersOf(gone.accounts, *clan).empty()) TellThoseWhoStay(gone, clan->record().id());
  KeepLed(gone.accounts, *clan);
}

// Older saves have clans whose master is gone.
void KeepAllLed(LocalServers& servers) {
  for (int i = AllClans(servers.accounts).size(); i-- > 0;) KeepLed(servers.accounts, AllClans(servers.accounts)[i]);
}

network::KickClanPlayer::Result Kick(WorldPlayer& player, const network::KickClanPlayer& request) {
  Account& me = player.Me();
  ManagedClan(me, KICK_CLAN_PLAYER);
  Account& other = ClanMate(me, request.player_id());
  if (RoleOf(other) >= RoleOf(me)) throw Refusal{StatusCode::FORBIDDEN, "Refusal_ClanRole"};
  EndMembership(other);
  TellThoseWhoStay(other, ClanIDOf(me));
  Inform(other, "Clan_Expelled_F", me.Player().public_().name());
  return {};
}

// --- Leading

Account* DeputyOf(Account& master) {
  for (Account* one : MembersOf(master.accounts, LedClan(master))) {
    if (RoleOf(*one) == ClanRole::SUB_MASTER) return one;
  }
  return nullptr;
}

// There is one deputy: a new one takes the place of the old.
network::SetClanRole::Result SetRole(WorldPlayer& player, const network::SetClanRole& request) {
  Account* deputy = DeputyOf(player.Me());
  Account& other = ClanMate(player.Me(), request.player_id());
  const bool promotes = request.role() == ClanRole::SUB_MASTER;
  if (!promotes && request.role() != ClanRole::NORMAL) throw Refusal{StatusCode::BAD_REQUEST};
  if (promotes && deputy) deputy->Player().mutable_clan()->set_role(ClanRole::NORMAL);
  other.Player().mutable_clan()->set_role(request.role());
  if (promotes || deputy == &other) Announce(other, promotes ? "Clan_Promoted_F" : "Clan_Demoted_F");
  return {};
}

network::GiveClan::Result HandOver(WorldPlayer& player, const network::GiveClan&) {
  Account* deputy = DeputyOf(player.Me());
  if (!deputy) throw Refusal{StatusCode::NOT_EXIST_CLAN_SUB_MASTER};
  player.Me().Player().mutable_clan()->set_role(ClanRole::SUB_MASTER);
  Lead(*deputy);
  return {};
}

void ShareEmblem(WorldPlayer& master) {
  const KeptClan& clan = MyClan(master.Me());
  for (Account* one : MembersOf(master.servers.accounts, clan)) {
    one->Player().mutable_public_()->set_clan_emblem_id(clan.record().emblem_id());
  }
  RefreshMembers(master.servers, clan);
}

network::EditClan::Result Edit(WorldPlayer& player, const network::EditClan& request) {
  SetTerms(*LedClan(player.Me()).mutable_record(), request);
  ShareEmblem(player);
  return {};
}

network::ChangeClanEmblem::Result ChangeEmblem(WorldPlayer& player, const network::ChangeClanEmblem& request) {
  LedClan(player.Me()).mutable_record()->set_emblem_id(CheckedEmblem(request.emblem_data_id()));
  ShareEmblem(player);
  return {};
}

network::ChangeClanDesc::Result ChangeDesc(WorldPlayer& player, const network::ChangeClanDesc& request) {
  ManagedClan(player.Me(), CHANGE_CLAN_DESC).mutable_record()->set_desc(Checked(request.text()));
  return {};
}

network::ChangeClanNotice::Result ChangeNotice(WorldPlayer& player, const network::ChangeClanNotice& request) {
  TClan& clan = *ManagedClan(player.Me(), CHANGE_CLAN_NOTICE).mutable_record();
  const std::string notice = Checked(request.text());
  if (notice == WordsFor(&player.Me(), clan.notice())) return {};  // that of residents is the key of a text
  clan.set_notice(notice);
  Announce(player.Me(), "Clan_Wrote_F");
  return {};
}

network::EditClanRolePermission::Result Permit(WorldPlayer& player, const network::EditClanRolePermission& request) {
  KeptClan& clan = LedClan(player.Me());
  if (request.role() != ClanRole::SUB_MASTER) throw Refusal{StatusCode::BAD_REQUEST};
  clan.mutable_record()->set_sub_master_permission(request.permission());
  return {};
}

const Handlers handlers{GetClan, Search,  Create,   Join, GetRequests,  Withdraw,   Answer,       Leave, Destroy,
                        Kick,    SetRole, HandOver, Edit, ChangeEmblem, ChangeDesc, ChangeNotice, Permit};
const OnDeletion onDeletion{LeaveForGood};
const OnSignIn onSignIn{[](Account& account) {  // a new week has filled them up
  if (ClanOf(account) && RoleOf(account) == ClanRole::MASTER) HandHorns(account);
}};
const OnServersStart onServersStart{KeepAllLed};

}  // namespace

void Decide(LocalServers& servers, Account& asker, KeptClan& clan, bool admits) {
  Inform(asker, admits ? "Clan_Admitted_F" : "Clan_Declined_F", clan.record().name());
  if (!admits) return;
  Enrol(asker, clan);
  Announce(asker, "Clan_Joined_F");
  WelcomeAsResidents(servers, asker);
}
