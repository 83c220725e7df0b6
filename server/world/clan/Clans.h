#pragma once
// The clans of these servers. Membership.cpp answers who joins and who leads, Treasury.cpp what a clan earns and
// spends, edge/modes/ClanRun.cpp plays its maps.
#include <vector>

#include "rules/Clans.h"
#include "server/model/Items.h"
#include "server/world/clan/kept_clans.pb.h"

class LocalServers;
using KeptClan = network::TClans::Clan;

google::protobuf::RepeatedPtrField<KeptClan>& AllClans(Accounts& accounts);
KeptClan* FindClan(Accounts& accounts, int64_t clanID);  // null when there is none
KeptClan* ClanOf(Account& account);

// These throw a Refusal.
KeptClan& MyClan(Account& me);
KeptClan& LedClan(Account& me);                         // as its master
KeptClan& ManagedClan(Account& me, int permissionBit);  // as its master, or as a deputy who may

inline int64_t ClanIDOf(Account& account) { return account.Player().public_().clan_id(); }
inline int RoleOf(Account& account) { return account.Player().clan().role(); }
std::vector<Account*> MembersOf(Accounts& accounts, const KeptClan& clan);  // the master first, then the deputy
int LevelOf(const KeptClan& clan);
int SeatsOf(const KeptClan& clan);

network::TClan Describe(Account& reader, const KeptClan& clan);  // with its members
network::TClanStub Summarize(Accounts& accounts, const KeptClan& clan);

// --- Changes, without a look at who may

KeptClan& FoundClan(Account& master, network::TClan record);
void Enrol(Account& account, KeptClan& clan, int role = ClanRole::NORMAL);
void Dismiss(Account& account);
void Decide(LocalServers& servers, Account& asker, KeptClan& clan, bool admits);  // on a request; the player hears it
void WelcomeAsResidents(LocalServers& servers, Account& newcomer);                // if residents lead that clan
bool AddRequest(Account& account, KeptClan& clan);                                // false when there was one
bool RemoveRequest(KeptClan& clan, int64_t playerID);                             // false when there was none
void Announce(Account& about, const std::string& textKey);                        // in the chat of that player's clan
void RefreshMembers(LocalServers& servers, const KeptClan& clan);  // its stats and emblem, with members who are out

void CountOne(network::TClans::Count& count, int period);  // from 0 in each

// --- Its raids. Horns for them are the clan's, however its lead goes round: each master has what is left of the
// week's.

int HornsLeft(const KeptClan& clan, const ResourceItem& horn);
void CountRaid(KeptClan& clan);
void UncountRaid(KeptClan& clan);  // which the servers have cut short
void HandHorns(Account& master);

// --- What it earns

Gifts Attend(Account& member);  // throws a Refusal for the second time in a day, and when all its seats have
bool HasAttendedToday(Account& account);
network::TItem& StockOf(KeptClan& clan, int dataID);  // begun if need be
ClanVariables VariablesOf(Accounts& accounts, int64_t clanID);
void AdvanceClan(Account& member, int varID, int64_t more);  // and the goals of all members with it
