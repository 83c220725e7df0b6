// Friends, requests and blocks; whom a player may find; honour, reports and invitations.
#include <array>
#include <map>

#include "core/Format.h"
#include "core/ItemIDs.h"
#include "data/GameData.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "engine/text/Markup.h"
#include "net/messages/notices.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Parameters.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/Subjects.h"
#include "server/Words.h"
#include "server/accounts.pb.h"
#include "server/edge/RoomRun.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Resident.h"
#include "server/edge/residents/Talk.h"
#include "server/model/Pace.h"
#include "server/model/Periods.h"
#include "server/world/account/Residents.h"
#include "server/world/items/Requests.h"
#include "server/world/social/Social.h"
#include "server/world/social/acquaintances.pb.h"

using network::TAcquaintances;
using IDs = google::protobuf::RepeatedField<int64_t>;

namespace {

int64_t IDOf(Account& account) { return account.Player().id(); }
TAcquaintances& Known(Account& account) { return account.Kept<TAcquaintances>(); }
bool Has(const IDs& ids, int64_t id) { return std::ranges::count(ids, id) > 0; }
void Drop(IDs* ids, int64_t id) { ids->erase(std::remove(ids->begin(), ids->end(), id), ids->end()); }

// As much as a list shows.
void List(Account& account, google::protobuf::RepeatedPtrField<network::TPlayer>* players) {
  network::TPlayer& listed = *players->Add();
  listed.set_id(IDOf(account));
  *listed.mutable_public_() = account.Player().public_();
}

// Who is online, then those of about the same level.
std::vector<Account*> Recommended(Account& me) {
  constexpr size_t most = 8;
  std::vector<Account*> strangers;
  for (Account& other : me.accounts.All()) {
    if (!IsNeighbour(me, other) || AreFriends(me, other) || Has(Known(me).followings(), IDOf(other))) continue;
    if (!HasBlocked(me, IDOf(other)) && !HasBlocked(other, IDOf(me))) strangers.push_back(&other);
  }
  std::ranges::stable_sort(strangers, {}, [&](Account* other) {
    return std::pair(!other->client, std::abs(other->Player().public_().level() - me.Player().public_().level()));
  });
  strangers.resize(std::min(strangers.size(), most));
  return strangers;
}

// Which friends a player was told to be online, and where
std::map<int64_t, std::map<int64_t, int>> toldOnline;

std::map<int64_t, int> FriendsOnline(Account& me) {
  std::map<int64_t, int> online;
  for (int64_t id : Known(me).friends()) {
    const Account* other = me.accounts.Find(id);
    if (other && other->PlayerRecord().public_().online())
      online[id] = other->PlayerRecord().public_().current_map_id();
  }
  return online;
}

network::GetFriends::Result ListsOf(Account& me) {
  network::GetFriends::Result result;
  toldOnline[IDOf(me)] = FriendsOnline(me);
  const TAcquaintances& known = Known(me);
  for (auto [ids, players] : {std::pair{&known.friends(), result.mutable_friends()},
                              {&known.followers(), result.mutable_followers()},
                              {&known.followings(), result.mutable_followings()},
                              {&known.blocked(), result.mutable_banned_players()}}) {
    for (int64_t id : *ids) {
      if (Account* other = me.accounts.Find(id)) List(*other, players);
    }
  }
  for (Account* other : Recommended(me)) List(*other, result.mutable_recommends());
  return result;
}

void PushLists(Account& account) {
  if (account.client) account.client->Send(ListsOf(account));
}

// Friendship and requests, both ways.
void Part(Account& one, Account& other) {
  for (auto [side, id] : {std::pair{&Known(one), IDOf(other)}, {&Known(other), IDOf(one)}}) {
    for (IDs* ids : {side->mutable_friends(), side->mutable_followers(), side->mutable_followings()}) Drop(ids, id);
  }
}

void PartFromAll(Account& gone) {
  for (Account& other : gone.accounts.All()) {
    const TAcquaintances& known = Known(other);
    const bool knew =
        std::ranges::any_of(std::array{&known.friends(), &known.followers(), &known.followings(), &known.blocked()},
                            [&](const IDs* ids) { return Has(*ids, IDOf(gone)); });
    if (!knew) continue;
    Part(gone, other);
    Drop(Known(other).mutable_blocked(), IDOf(gone));
    PushLists(other);
  }
}

// Who looked in only once may be gone.
void DropTheForgotten(Account& account) {
  IDs& friends = *Known(account).mutable_friends();
  auto isForgotten = [&](int64_t id) { return !account.accounts.Find(id); };
  friends.erase(std::remove_if(friends.begin(), friends.end(), isForgotten), friends.end());
}

bool HaveRoomForAFriend(Account& one, Account& other) {
  for (Account* each : {&one, &other}) DropTheForgotten(*each);
  return std::max(Known(one).friends_size(), Known(other).friends_size()) <
         GameData::Get().GetInt("MaxFriends", INT_MAX);
}

// --- Requests

network::GetFriends::Result GetFriends(WorldPlayer& player, const network::GetFriends&) { return ListsOf(player.Me()); }

network::AddFriend::Result AddFriend(WorldPlayer& player, const network::AddFriend& request) {
  Account& me = player.Me();
  Account& other = OtherPlayer(me, request.player_id());
  KeepPace(me);
  if (HasBlocked(me, IDOf(other)) || HasBlocked(other, IDOf(me)))
    throw Refusal{StatusCode::FORBIDDEN, "Social_Unwelcome"};
  if (!HaveRoomForAFriend(me, other)) throw Refusal{StatusCode::CANNOT_DO_NOW, "Social_TooManyFriends"};
  const bool isNews = !AreFriends(me, other) && !Has(Known(me).followings(), IDOf(other));
  AskToBeFriends(me, other);
  const bool areFriends = AreFriends(me, other);
  if (!areFriends) {
    network::TItem& badge = RecordOf(other, ItemIDs::BADGE_FRIENDS);
    badge.set_count(1);
    BadgeLit.Set(badge, 1);
  }
  if (isNews) TellOf(me, other, areFriends ? "Social_Befriended" : "Social_Asks");
  PushLists(other);
  return {};
}

network::RemoveFriend::Result RemoveFriend(WorldPlayer& player, const network::RemoveFriend& request) {
  Account& other = OtherPlayer(player.Me(), request.player_id());
  KeepPace(player.Me());
  Part(player.Me(), other);
  PushLists(other);
  return {};
}

network::BanPlayer::Result BanPlayer(WorldPlayer& player, const network::BanPlayer& request) {
  Account& me = player.Me();
  Account& other = OtherPlayer(me, request.player_id());
  KeepPace(me);
  Drop(Known(me).mutable_blocked(), IDOf(other));
  if (request.unban()) return {};
  Known(me).add_blocked(IDOf(other));
  Part(me, other);
  PushLists(me);
  PushLists(other);
  return {};
}

network::SearchPlayer::Result SearchPlayer(WorldPlayer& player, const network::SearchPlayer& request) {
  constexpr int most = 30;
  auto isSame = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  network::SearchPlayer::Result result;
  for (Account& other : player.servers.accounts.All()) {
    if (result.players_size() == most || !IsNeighbour(player.Me(), other)) continue;
    if (std::ranges::search(other.Player().public_().name(), request.keyword(), isSame)) {
      List(other, result.mutable_players());
    }
  }
  return result;
}

network::GiveHonor::Result GiveHonor(WorldPlayer& player, const network::GiveHonor& request) {
  Account& other = OtherPlayer(player.Me(), request.player_id());
  IDs& voted = *Known(player.Me()).mutable_voted_today();
  if (Has(voted, IDOf(other))) throw Refusal{StatusCode::HONOR_DAILY_LIMIT, "Social_VotedAlready"};
  if (voted.size() >= GameData::Get().GetInt("HonorVotesPerDay", 1)) throw Refusal{StatusCode::HONOR_DAILY_LIMIT};
  voted.Add(IDOf(other));
  other.Player().mutable_public_()->set_honor(other.Player().public_().honor() + (request.increase() ? 1 : -1));
  return {};
}

network::ReportPlayer::Result ReportPlayer(WorldPlayer& player, const network::ReportPlayer& request) {
  constexpr int mostKept = 100;
  OtherPlayer(player.Me(), request.player_id());
  if (request.reason() < 1) throw Refusal{StatusCode::BAD_REQUEST};
  auto& reports = *player.servers.accounts.Shared<network::TReports>().mutable_reports();
  if (reports.size() >= mostKept) reports.erase(reports.begin());
  network::TReports::Report& kept = *reports.Add();
  kept.set_reporter_id(IDOf(player.Me()));
  *kept.mutable_report() = request;
  kept.set_created_at(ServerSeconds());
  network::ReportPlayer::Result result;
  result.set_message(WordsFor(&player.Me(), "Social_Reported"));
  return result;
}

constexpr double answersIn = 10, comesIn = 3;  // seconds

// Who has invited somebody hears when that has come to nothing.
void AwaitGuest(EdgeRoom& room, LocalServers& servers, int64_t hostID, int64_t guestID) {
  room.After(answersIn + comesIn, [&room, &servers, hostID, guestID, askedAt = ServerSeconds()] {
    Account *host = servers.accounts.Find(hostID), *guest = servers.accounts.Find(guestID);
    const EdgePlayer *there = servers.rooms.FindPlayer(guestID), *here = servers.rooms.FindPlayer(hostID);
    const bool areTogether = there && (there->room == &room || (here && there->room == here->room));
    auto isLater = [=](auto& one) { return one.hostID == hostID && one.until > askedAt + answersIn + comesIn; };
    const bool wasAskedAgain = guest && std::ranges::any_of(guest->invitations, isLater);
    if (host && guest && !areTogether && !wasAskedAgain) TellOf(*guest, *host, "Social_NotComing");
  });
}

network::InviteFriend::Result InviteFriend(WorldPlayer& player, const network::InviteFriend& request) {
  Account& me = player.Me();
  Account& other = OtherPlayer(me, request.player_id());
  KeepPace(me);
  const EdgePlayer* there = player.servers.rooms.FindPlayer(IDOf(me));
  if (!AreFriends(me, other) && !AreClanMates(me, other)) throw Refusal{StatusCode::NOT_FRIEND};
  if (!there || there->room->record->id() != request.room_id()) throw Refusal{StatusCode::NOT_EXIST_ROOM};
  if (!other.client && !IsAwake(other)) throw Refusal{StatusCode::TARGET_OFFLINE};
  if (there->room->run->Find(IDOf(other))) throw Refusal{StatusCode::FAILED_IN_SAME_ROOM};
  if (!other.Player().public_().allow_invite() || HasBlocked(other, IDOf(me))) {
    throw Refusal{StatusCode::TARGET_DISALLOWED_INVITE};
  }
  network::InviteFriend invitation;
  invitation.set_player_id(IDOf(me));
  invitation.set_player_name(me.Player().public_().name());
  invitation.set_server_id(edgeServerID);
  invitation.set_room_id(request.room_id());
  invitation.set_created_at(ServerSeconds());
  invitation.set_map_id(there->room->record->map_id());
  if (other.client) other.client->Send(invitation);
  std::erase_if(other.invitations, [&](auto& one) { return one.hostID == IDOf(me); });
  other.invitations.push_back({IDOf(me), request.room_id(), ServerSeconds() + answersIn + comesIn});
  TellOf(other, me, "Social_Invited");
  IsAwake(other) ? AnswerInvitation(*there, other) : AwaitGuest(*there->room, player.servers, IDOf(me), IDOf(other));
  return {};
}

// --- Residents

// Whoever has met the player, or is hardly stronger, likes to be a friend.
bool Befriends(LocalServers& servers, Account& resident, Account& asker) {
  constexpr int stranger = 20;  // levels between them
  const EdgePlayer *here = servers.rooms.FindPlayer(IDOf(resident)), *there = servers.rooms.FindPlayer(IDOf(asker));
  const int levels = resident.Player().public_().level() - asker.Player().public_().level();
  return levels <= stranger || AreClanMates(resident, asker) || (here && there && here->room == there->room);
}

void Answer(LocalServers& servers, Account& resident, Account& asker) {
  const bool hasRoom = HaveRoomForAFriend(resident, asker), accepts = hasRoom && Befriends(servers, resident, asker);
  accepts ? AskToBeFriends(resident, asker) : Part(resident, asker);
  if (accepts) TellOf(resident, asker, "Social_Befriended");
  PushLists(asker);
  if (!hasRoom) return Tell(asker, "Social_TooManyFriends", "");
  SayLineTo(servers, resident, asker, accepts ? "Befriends" : "StaysAStranger");
}

// Who is at home looks at them now and then.
void AnswerRequests(LocalServers& servers) {
  constexpr uint32_t soon = 6, later = 60;  // seconds
  if (ServerSeconds() % soon != 0 || !IsAnybodyHere(servers)) return;
  for (Account* one : Residents(servers)) {
    if (Known(*one).followers().empty() || ServerSeconds() % (IsAwake(*one) ? soon : later) != 0) continue;
    if (Account* asker = servers.accounts.Find(Known(*one).followers(0)))
      Answer(servers, *one, *asker);
    else
      Known(*one).mutable_followers()->erase(Known(*one).followers().begin());
  }
}

// --- The rest of an account

void ClearBadge(Using& use) { BadgeLit.Set(use.Owned(), 0); }

void GiveEmotions(Account& account) {
  for (const ResourceItem* row : ResourceManager::Get().GetItemsByType(ItemType::EMOTION)) {
    if (row->grade == 1) Give(account, row->id);
  }
}

// Every third of the residents
void Befriend(Account& account, LocalServers& servers) {
  for (int i = 0; Account * resident : Residents(servers)) {
    if (i++ % 3 != 2) continue;
    AskToBeFriends(account, *resident);
    AskToBeFriends(*resident, account);
  }
}

// Two have asked, one is blocked, and a friend has written.
void BePopular(Account& account, LocalServers& servers) {
  const std::vector<Account*> residents = Residents(servers);
  for (int i : {0, 4}) AskToBeFriends(*At(residents, i), account);
  Known(account).add_blocked(IDOf(*At(residents, 1)));
  WriteDirectly(*At(residents, 2), account, WordsFor(&account, "Resident_Chat_5"));
}

// Whoever comes hears whom he knows, and afterwards who of them comes and goes: only who is here can be invited.
void ForgetWhatWasTold(Account& account) { toldOnline.erase(IDOf(account)); }
void TellWhoIsOnline(Account& account) {
  const auto told = toldOnline.find(IDOf(account));
  if (told == toldOnline.end() || told->second != FriendsOnline(account)) PushLists(account);
}

const Handlers handlers{GetFriends,   AddFriend, RemoveFriend, BanPlayer,
                        SearchPlayer, GiveHonor, ReportPlayer, InviteFriend};
const RulesByKind rules{{ItemIDs::BADGE_FRIENDS, ClearBadge}};
const OnNewAccount onNewAccount{GiveEmotions};
const OnSignIn onSignIn{ForgetWhatWasTold};
const OnEverySecond onEverySecond{TellWhoIsOnline};
const OnDeletion onDeletion{PartFromAll};
const OnServersSecond onServersSecond{AnswerRequests};
const OnNewDay onNewDay{[](Account& account, const NewDay&) { Known(account).clear_voted_today(); }};
const Prepared veteran("veteran", Befriend), popular("popular", BePopular);

}  // namespace

Account& OtherPlayer(Account& me, int64_t playerID) {
  Account* other = me.accounts.Find(playerID);
  if (!other) throw Refusal{StatusCode::NOT_FOUND_USER};
  if (other == &me) throw Refusal{StatusCode::BAD_REQUEST, "Social_NotYourself"};
  return *other;
}

bool AreFriends(Account& one, Account& other) { return Has(Known(one).friends(), IDOf(other)); }

bool AreClanMates(Account& one, Account& other) {
  const int64_t clanID = one.Player().public_().clan_id();
  return clanID != 0 && clanID == other.Player().public_().clan_id();
}

bool HasBlocked(Account& one, int64_t playerID) { return Has(Known(one).blocked(), playerID); }

void TellOf(Account& other, Account& reader, const char* textKey) {
  Tell(reader, textKey, other.Player().public_().name());
}

void Tell(Account& reader, const char* textKey, const std::string& name) {
  if (!reader.client) return;
  constexpr float seconds = 2;
  reader.client->Send(ToastOf(Utility::SFormat(WordsFor(&reader, textKey), EscapeTags(name)), seconds));
}

void AskToBeFriends(Account& asker, Account& other) {
  if (AreFriends(asker, other)) return;
  constexpr int mostRequests = 100;
  const bool isMutual = Has(Known(asker).followers(), IDOf(other));
  Part(asker, other);
  (isMutual ? Known(asker).mutable_friends() : Known(asker).mutable_followings())->Add(IDOf(other));
  (isMutual ? Known(other).mutable_friends() : Known(other).mutable_followers())->Add(IDOf(asker));
  IDs& requests = *Known(other).mutable_followers();
  if (isMutual && !IsResident(asker)) {
    for (Account* one : {&asker, &other}) one->Record().set_stays(true);
  }
  if (requests.size() <= mostRequests) return;
  if (Account* oldest = asker.accounts.Find(requests[0]))
    Part(*oldest, other);
  else
    requests.erase(requests.begin());
}
