// Chats. A line goes to all who have joined, its writer too, and in a direct chat always to both; there it is read once
// the other one joins by the writer's id. What friends and clans write is stored; channels are remembered while the
// servers run, as long as they are few or somebody is there.
#include <list>
#include <set>

#include "core/Constants.h"
#include "core/Format.h"
#include "core/Parse.h"
#include "core/RankingIDs.h"
#include "engine/text/Markup.h"
#include "engine/text/Utf8.h"
#include "net/messages/rooms.pb.h"
#include "server/Handlers.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Words.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Talk.h"
#include "server/model/Pace.h"
#include "server/model/Periods.h"
#include "server/model/Scores.h"
#include "server/world/account/Residents.h"
#include "server/world/social/Social.h"
#include "server/world/social/acquaintances.pb.h"

using network::JoinChat;
using network::TChat;
using network::TChatLog;
using network::TChatMessage;

namespace {

constexpr int linesKept = 50, emptyChannelsKept = 20, mostJoined = 20;

std::list<TChatLog> passing;                   // the chats that are not stored
std::map<int64_t, std::set<int64_t>> members;  // who has joined, by chat
std::set<int64_t> returned;                    // players who may have missed lines

int64_t IDOf(Account& account) { return account.Player().id(); }

auto& Stored(Accounts& accounts) { return *accounts.Shared<network::TChatLogs>().mutable_logs(); }

TChatLog* Find(Accounts& accounts, const std::function<bool(const TChat&)>& fits) {
  if (auto found = std::ranges::find_if(passing, fits, &TChatLog::chat); found != passing.end()) return &*found;
  auto found = std::ranges::find_if(Stored(accounts), fits, &TChatLog::chat);
  return found == Stored(accounts).end() ? nullptr : &*found;
}

TChatLog& ByID(Accounts& accounts, int64_t id) {
  TChatLog* log = Find(accounts, [&](const TChat& chat) { return chat.id() == id; });
  if (!log) throw Refusal{StatusCode::NOT_FOUND_CHAT};
  return *log;
}

// The chat that this record describes, begun if need be.
TChatLog& Open(Accounts& accounts, const TChat& wanted) {
  auto keyOf = [](const TChat& chat) {
    return std::tuple(chat.type(), std::minmax({chat.sender_id(), chat.target_id()}), chat.clan_id(), chat.room_id(),
                      chat.edge_server_id(), std::string_view(chat.custom_name()));
  };
  if (TChatLog* log = Find(accounts, [&](const TChat& chat) { return keyOf(chat) == keyOf(wanted); })) return *log;
  bool isStored = wanted.type() == TChat::Direct || wanted.type() == TChat::Clan;
  TChatLog& log = isStored ? *Stored(accounts).Add() : passing.emplace_back();
  *log.mutable_chat() = wanted;
  log.mutable_chat()->set_id(accounts.MakeID());
  return log;
}

bool IsMember(const TChatLog& log, int64_t playerID) {
  auto found = members.find(log.chat().id());
  return found != members.end() && found->second.contains(playerID);
}

void ForgetEmptyChannels() {
  std::erase_if(members, [](auto& chat) { return chat.second.empty(); });
  auto isEmpty = [](const TChatLog& log) { return !members.contains(log.chat().id()); };
  auto tooMany = std::ranges::count_if(passing, isEmpty) - emptyChannelsKept;
  passing.remove_if([&](const TChatLog& log) { return isEmpty(log) && (log.chat().has_room_id() || tooMany-- > 0); });
}

TChat Between(Account& one, Account& other) {
  TChat chat;
  chat.set_type(TChat::Direct);
  chat.set_sender_id(IDOf(one));
  chat.set_sender_name(one.Player().public_().name());
  chat.set_target_id(IDOf(other));
  chat.set_target_name(other.Player().public_().name());
  return chat;
}

TChat OfClan(int64_t clanID) {
  TChat chat;
  chat.set_type(TChat::Clan);
  chat.set_clan_id(clanID);
  return chat;
}

// 0 when it is not this player's direct chat
int64_t PartnerIn(const TChat& chat, Account& me) {
  return chat.sender_id() == IDOf(me) ? chat.target_id() : chat.target_id() == IDOf(me) ? chat.sender_id() : 0;
}

void CheckAccess(WorldPlayer& player, const TChat& chat) {
  Account& me = player.Me();
  if (chat.type() == TChat::Direct && !AreFriends(me, OtherPlayer(me, PartnerIn(chat, me)))) {
    throw Refusal{StatusCode::NOT_FRIEND};
  }
  if (chat.type() == TChat::Clan && chat.clan_id() != me.Player().public_().clan_id()) {
    throw Refusal{StatusCode::NOT_JOINED_CLAN};
  }
}

TChat AsSeenBy(Account& me, const TChatLog& log) {
  TChat chat = log.chat();
  if (log.read_ids().contains(IDOf(me))) chat.set_read_id(log.read_ids().at(IDOf(me)));
  Translate(me, *chat.mutable_last_message());
  return chat;
}

// A notice is kept as the key of its text and the name in it, and read in the reader's language.
TChatMessage AsReadBy(Account& reader, const TChatMessage& line) {
  TChatMessage read = line;
  Translate(reader, *read.mutable_text());
  if (line.type() != ChatMessageType::NOTICE) return read;
  read.set_text(Utility::SFormat(WordsFor(&reader, line.text()), EscapeTags(line.sender_name())));
  read.clear_sender_name();
  return read;
}

// --- Lines

void SendLine(Account& reader, const TChat& chat, const TChatMessage& line) {
  network::WriteChat push;
  push.set_chat_id(chat.id());
  push.set_chat_type(chat.type());
  *push.mutable_message() = AsReadBy(reader, line);
  reader.client->Send(push);
}

// What friends have written to somebody who was away
void TellWhatWasMissed(Account& reader) {
  const int64_t id = IDOf(reader);
  if (returned.erase(id) == 0) return;
  for (TChatLog& log : Stored(reader.accounts)) {
    if (!log.missed().contains(id)) continue;
    const int64_t first = log.missed().at(id);
    log.mutable_missed()->erase(id);
    Account* writer = reader.accounts.Find(PartnerIn(log.chat(), reader));
    if (!writer || !AreFriends(reader, *writer)) continue;
    for (const TChatMessage& line : log.lines()) {
      if (line.id() >= first) SendLine(reader, log.chat(), line);
    }
  }
}

const TChatMessage& AddLine(TChatLog& log, Account* sender, const std::string& text, const std::string& about) {
  TChat& chat = *log.mutable_chat();
  if (log.lines_size() >= linesKept) log.mutable_lines()->erase(log.lines().begin());
  TChatMessage& line = *log.add_lines();
  line.set_id(chat.last_message_id() + 1);
  line.set_text(text);
  line.set_created_at(ServerSeconds());
  line.set_type(sender ? ChatMessageType::NORMAL : ChatMessageType::NOTICE);
  line.set_sender_id(sender ? IDOf(*sender) : 0);
  line.set_sender_name(sender ? sender->Player().public_().name() : about);
  if (sender) {
    chat.set_last_message(text);
    line.set_sender_emblem_id(sender->Player().public_().emblem_data_id());
    line.set_sender_grade(sender->Player().public_().mission_grade());
    line.set_sender_rank(PlaceOf(*sender, RankingIDs::RANK_HONOR));
  }
  chat.set_last_message_id(line.id());
  chat.set_updated_at(line.created_at());
  log.clear_closed_by();
  return line;
}

void Deliver(Accounts& accounts, TChatLog& log, const TChatMessage& line) {
  const TChat& chat = log.chat();
  const bool isDirect = chat.type() == TChat::Direct;
  const std::set<int64_t>& joined = members[chat.id()];
  for (int64_t id : isDirect ? std::set{chat.sender_id(), chat.target_id()} : joined) {
    Account* reader = accounts.Find(id);
    if (!reader || HasBlocked(*reader, line.sender_id())) continue;
    if (chat.type() == TChat::Clan && reader->Player().public_().clan_id() != chat.clan_id()) continue;
    if (isDirect && id == line.sender_id()) (*log.mutable_read_ids())[id] = line.id();
    const bool hasMissed = log.missed().contains(id);  // then this one comes after those
    if (isDirect && !reader->client && !hasMissed) (*log.mutable_missed())[id] = line.id();
    if (reader->client && !hasMissed) SendLine(*reader, chat, line);
  }
}

// Without a sender it is a notice about somebody.
void Post(Accounts& accounts, TChatLog& log, Account* sender, const std::string& text, const std::string& about = "") {
  Deliver(accounts, log, AddLine(log, sender, text, about));
}

// Several lines get one answer.
bool AwaitsAnswer(const TChatLog& log) {
  constexpr uint32_t pause = 60;  // seconds
  const int last = log.lines_size() - 1;
  return last == 0 || log.lines(last - 1).sender_id() != log.lines(last).sender_id() ||
         log.lines(last).created_at() - log.lines(last - 1).created_at() > pause;
}

void WriteChat(WorldPlayer& player, const network::WriteChat& request) {
  constexpr size_t mostLetters = 200;
  TChatLog& log = ByID(player.servers.accounts, request.chat_id());
  CheckAccess(player, log.chat());
  if (log.chat().type() != TChat::Direct && !members[request.chat_id()].contains(IDOf(player.Me()))) {
    throw Refusal{StatusCode::NOT_FOUND_CHAT};
  }
  std::string text(CutCodePoints(request.has_message() ? request.message().text() : request.text(), 0, mostLetters));
  std::ranges::replace_if(text, [](unsigned char letter) { return letter < ' '; }, ' ');
  if (Utility::Trim(text).empty()) return;
  KeepPace(player.Me());
  Post(player.servers.accounts, log, &player.Me(), text);
  const EdgePlayer* speaker = player.servers.rooms.FindPlayer(IDOf(player.Me()));
  if (log.chat().type() == TChat::Room && speaker) GreetBack(*speaker);
  if (log.chat().type() == TChat::Direct && AwaitsAnswer(log))
    AnswerSoon(player.servers, OtherPlayer(player.Me(), PartnerIn(log.chat(), player.Me())), player.Me(), "Letter");
}

// --- Joining and leaving

TChat WantedBy(WorldPlayer& player, const JoinChat& request) {
  Account& me = player.Me();
  if (request.has_chat_id()) return ByID(me.accounts, request.chat_id()).chat();
  if (request.has_target_id()) return Between(me, OtherPlayer(me, request.target_id()));
  if (request.clan_id() != 0) return OfClan(request.clan_id());
  TChat chat;
  if (request.has_room_id()) {
    chat.set_type(TChat::Room);
    chat.set_room_id(request.room_id());
  } else if (request.edge_server_id() == edgeServerID) {
    chat.set_type(TChat::Edge);
    chat.set_edge_server_id(edgeServerID);
  } else if (!request.custom_name().empty()) {
    chat.set_type(TChat::Custom);
    chat.set_custom_name(request.custom_name());
    chat.set_name(request.custom_name());
  } else {
    throw Refusal{StatusCode::NOT_FOUND_CHAT};
  }
  return chat;
}

// The residents were there first.
void BeginChannel(WorldPlayer& player, TChatLog& log) {
  constexpr int lines = 5, apart = 4;
  const std::vector<Account*> residents = Residents(player.servers);
  for (int i = 1; i <= lines && !residents.empty(); i++) {
    Post(player.servers.accounts, log, residents[size_t(i * apart) % residents.size()],
         "Resident_Chat_" + std::to_string(i));
  }
}

JoinChat::Result Join(WorldPlayer& player, const JoinChat& request) {
  constexpr int couldBeFriend = -3;
  Account& me = player.Me();
  const TChat wanted = WantedBy(player, request);
  JoinChat::Result result;
  if (request.has_target_id() && !AreFriends(me, OtherPlayer(me, request.target_id()))) {
    result.set_status(StatusCode::NOT_FRIEND);
    result.set_message(WordsFor(&me, "Social_AskFirst"));
    result.set_target_id(request.target_id());
    result.set_target_status(couldBeFriend);
    return result;
  }
  const EdgePlayer* there = player.servers.rooms.FindPlayer(IDOf(me));
  if (wanted.type() == TChat::Room && (!there || there->room->record->id() != wanted.room_id())) {
    result.set_status(StatusCode::NOT_EXIST_ROOM);  // without words: the player has gone on meanwhile
    return result;
  }
  CheckAccess(player, wanted);
  auto isHere = [&](const TChatLog& log) { return IsMember(log, IDOf(me)); };
  if (std::ranges::count_if(passing, isHere) >= mostJoined) throw Refusal{StatusCode::CHANNEL_FULL};
  ForgetEmptyChannels();
  TChatLog& log = Open(me.accounts, wanted);
  if (wanted.type() == TChat::Custom && log.lines().empty()) BeginChannel(player, log);
  members[log.chat().id()].insert(IDOf(me));
  TellWhatWasMissed(me);                       // the lines of a reply are no news
  *result.mutable_chat() = AsSeenBy(me, log);  // as it was read until now
  if (request.has_target_id()) (*log.mutable_read_ids())[IDOf(me)] = log.chat().last_message_id();
  for (const TChatMessage& line : log.lines()) {
    if (!HasBlocked(me, line.sender_id())) *result.add_messages() = AsReadBy(me, line);
  }
  return result;
}

void Leave(Account& me, const std::function<bool(TChat::Type)>& leaves) {
  auto leave = [&](const TChatLog& log) {
    if (leaves(log.chat().type())) members[log.chat().id()].erase(IDOf(me));
  };
  std::ranges::for_each(passing, leave);
  std::ranges::for_each(Stored(me.accounts), leave);
  ForgetEmptyChannels();
}

network::LeaveChat::Result LeaveChat(WorldPlayer& player, const network::LeaveChat& request) {
  Leave(player.Me(), [&](TChat::Type type) {
    return type == TChat::Room   ? request.leave_room_chat()
           : type == TChat::Edge ? request.leave_edge_server_chat()
                                 : request.leave_chats();
  });
  return {};
}

network::ListChat::Result ListChat(WorldPlayer& player, const network::ListChat&) {
  Account& me = player.Me();
  network::ListChat::Result result;
  for (const TChatLog& log : Stored(me.accounts)) {
    if (PartnerIn(log.chat(), me) != 0 && std::ranges::count(log.closed_by(), IDOf(me)) == 0) {
      *result.add_chats() = AsSeenBy(me, log);
    }
  }
  return result;
}

network::CloseChat::Result CloseChat(WorldPlayer& player, const network::CloseChat& request) {
  Account& me = player.Me();
  TChatLog& log = ByID(me.accounts, request.chat_id());
  members[request.chat_id()].erase(IDOf(me));
  if (PartnerIn(log.chat(), me) != 0 && std::ranges::count(log.closed_by(), IDOf(me)) == 0) log.add_closed_by(IDOf(me));
  return {};
}

const Handlers handlers{Join, WriteChat, LeaveChat, ListChat, CloseChat};
const OnSignIn onSignIn{[](Account& account) { returned.insert(IDOf(account)); }};
const OnEverySecond onEverySecond{TellWhatWasMissed};
const OnSignOut onSignOut{[](Account& account) { Leave(account, [](TChat::Type) { return true; }); }};
const OnServersStart onServersStart{[](LocalServers&) {
  passing.clear();
  members.clear();
  returned.clear();
}};

}  // namespace

void WriteDirectly(Account& sender, Account& target, const std::string& text) {
  Post(sender.accounts, Open(sender.accounts, Between(sender, target)), &sender, text);
}

void SayInRoom(Account& resident, int64_t roomID, const std::string& textKey, const std::string& name) {
  auto isIt = [roomID](const TChat& chat) { return chat.type() == TChat::Room && chat.room_id() == roomID; };
  if (TChatLog* log = Find(resident.accounts, isIt)) Post(resident.accounts, *log, &resident, textKey + '\t' + name);
}

void SayInClan(Account& resident, const std::string& textKey, const std::string& name) {
  const int64_t clanID = resident.Player().public_().clan_id();
  Post(resident.accounts, Open(resident.accounts, OfClan(clanID)), &resident, textKey + '\t' + name);
}

void SayInSilentChannels(Account& resident, const std::function<std::string()>& nextTextKey) {
  constexpr uint32_t silence = 240;  // seconds
  for (TChatLog& log : passing) {
    const bool isRead = !log.chat().has_room_id() && !members[log.chat().id()].empty();
    if (isRead && ServerSeconds() >= log.chat().updated_at() + silence)
      Post(resident.accounts, log, &resident, nextTextKey());
  }
}

void AnnounceInClan(Accounts& accounts, int64_t clanID, const std::string& textKey, const std::string& name) {
  Post(accounts, Open(accounts, OfClan(clanID)), nullptr, textKey, name);
}
