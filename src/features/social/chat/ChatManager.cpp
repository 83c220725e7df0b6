/*
 * Holds the player's chats and keeps them in step with the server. Join replies and chat lists go
 * through GetOrUpdateChat, which finds or makes the Chat and refreshes it; a join reply then
 * replaces its lines too. Pushed lines come in by HandleEvent and are appended to their chat by
 * HandlePushedLine. What is unread follows from readID, which moves on when the chat named by
 * selectedChatID gets a line. After a login JoinAgain joins held chats anew without changing that
 * selection, and Get drops the held state once the account has changed.
 */
#include "features/social/chat/ChatManager.h"

#include "core/Constants.h"
#include "core/DateManager.h"
#include "core/ItemIDs.h"
#include "features/social/friends/FriendManager.h"
#include "net/PushHandlers.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "shell/AfterLogin.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/AccountWatch.h"

using network::JoinChat;
using network::TChat;

// The shift to local time comes before the date is taken, so a line from 23:30 UTC carries the
// next day's date for a player one hour ahead.
static int LocalDateOf(uint32_t seconds) {
  return DateManager::GetDate(Utility::ToLocalTime(Utility::FromSeconds(seconds)));
}

static bool IsMe(int64_t playerID) { return MyPlayer::Get() && MyPlayer::Get()->ID() == playerID; }

// --- One line

ChatLine ChatMessage::Of(const network::TChatMessage& record) {
  return std::make_shared<const ChatMessage>(
      ChatMessage{record.id(), record.type(), record.sender_id(), record.sender_name(), record.sender_rank(),
                  record.sender_grade(), record.sender_emblem_id(), record.text(), record.created_at(),
                  LocalDateOf(record.created_at()), record.param1(), record.param2()});
}

bool ChatMessage::IsMine() const { return IsMe(senderID); }

bool ChatMessage::IsFromOther() const { return senderID > 0 && !IsMine(); }

// The id and the senderID stay 0, so IsFromOther is false for such a line and NewCount passes over
// it.
ChatLine ChatMessage::OfClient(int type, std::string senderName, std::string text, uint32_t createdAt) {
  return std::make_shared<const ChatMessage>(ChatMessage{.type = type,
                                                         .senderName = std::move(senderName),
                                                         .senderEmblemID = ItemIDs::EMBLEM_1,
                                                         .text = std::move(text),
                                                         .createdAt = createdAt,
                                                         .localDate = LocalDateOf(createdAt)});
}

// --- One chat

Chat::Chat() : data(std::make_shared<const TChat>()) {}

// The player can stand on either side of the record. If the player is 7, a record from 7 to 9 and
// one from 9 to 7 both give 9.
int64_t Chat::GetTargetID() const { return IsMe(data->sender_id()) ? data->target_id() : data->sender_id(); }

const std::string& Chat::GetTargetName() const {
  return IsMe(data->sender_id()) ? data->target_name() : data->sender_name();
}

// The newest held line decides; without lines it is lastMessageID, which the chat list fills in
// before a join. With no lines, lastMessageID 40 and readID 38 the chat is new, although NewCount
// gives 0.
bool Chat::IsNew() const {
  return (messages.size() > 0 ? messages[std::ssize(messages) - 1]->id : lastMessageID) != readID;
}

bool Chat::IsNewFromFriend() const { return IsNew() && FriendManager::Get().IsFriend(GetTargetID()); }

int Chat::NewCount() const {
  return int(std::ranges::count_if(messages, [&](const ChatLine& line) { return line->id > readID; }));
}

// Without held lines readID stays and no event goes out. The event has no arguments here, unlike
// the one from HandlePushedLine, so a listener must cope with both forms.
void Chat::ReadLatest() {
  if (messages.size() == 0) return;
  readID = messages[std::ssize(messages) - 1]->id;
  gameEvents.DispatchEvent(GameEventType::CHAT_MESSAGES_READ);
}

// Names that the record leaves empty are taken over from the one before. The record is then
// replaced as a whole, never changed in place, and GetTargetName reads the new one, so `data` and
// `type` must be set before `name`.
void Chat::Refresh(TChat record) {
  if (record.target_name().empty()) record.set_target_name(data->target_name());
  if (record.sender_name().empty()) record.set_sender_name(data->sender_name());
  data = std::make_shared<const TChat>(std::move(record));
  id = data->id();
  type = ChatType(data->type());
  name = type == ChatType::Direct ? GetTargetName()
         : type == ChatType::Clan ? L("Popup_GlobalChats_Clan")
         : type == ChatType::Edge ? L("Popup_GlobalChats_Edge")
         : type == ChatType::Room ? L("Popup_GlobalChats_Room")
                                  : data->name();
  lastMessage = data->last_message();
  updatedAt = data->updated_at();
  // Both ids only grow here. Pushed lines and reading move them on locally, so a record that is
  // behind must not turn read lines into unread ones: with readID 50 held, a record that says 45
  // leaves 50.
  lastMessageID = std::max(lastMessageID, data->last_message_id());
  readID = std::max(readID, data->read_id());
}

// Refresh must have run before, since `type` decides whether the notice is added. The notice comes
// first and has the time 0, which keeps it ahead of the dated lines.
void Chat::UpdateMessages(const google::protobuf::RepeatedPtrField<network::TChatMessage>& records) {
  messages.Clear();
  bool isForBeginners = data->custom_name().find("Newbie") != std::string::npos;
  if (isForBeginners || type == ChatType::Edge || type == ChatType::Room || type == ChatType::Custom) {
    messages.Add(
        ChatMessage::OfClient(ChatMessageType::NOTICE, "GM", isForBeginners ? L("NewbieChat_Desc") : L("GameTip"), 0));
  }
  for (const network::TChatMessage& record : records) messages.Add(ChatMessage::Of(record));
}

ChatLine Chat::AddMessage(const network::TChatMessage& record) {
  ChatLine line = ChatMessage::Of(record);
  messages.Add(line);
  lastMessage = line->text;
  lastMessageID = std::max(lastMessageID, line->id);
  updatedAt = line->createdAt;
  return line;
}

// --- All of them

ChatManager::ChatManager() {
  worldEvents.AddGameEventListener(GameEventType::SOCKET_GOT_PACKET, this);
  edgeEvents.AddGameEventListener(GameEventType::EDGE_SOCKET_DISCONNECTED, this);
}

// The account is checked on each call, before the caller sees any chat. That is why the handlers
// and replies below go through Get() instead of keeping `this`. A ChatPtr that someone still holds
// stays valid after the change, but is no longer in the manager.
ChatManager& ChatManager::Get() {
  static ChatManager one;
  static AccountWatch account;
  if (account.HasChanged()) {
    one.chats.clear();
    one.customChat.clear();
    one.edgeServerChat = one.roomChat = nullptr;
    one.selectedChatID = one.newUnknownMessages = 0;
  }
  return one;
}

// Searches `chats` alone. The chats of edge server and room are not in there, so GetChat has to
// look at those two first.
ChatPtr ChatManager::FindChat(const std::function<bool(const Chat&)>& fits) const {
  auto found = std::ranges::find_if(chats, [&](const ChatPtr& chat) { return fits(*chat); });
  return found == chats.end() ? nullptr : *found;
}

ChatPtr ChatManager::GetChat(int64_t id) const {
  if (edgeServerChat && edgeServerChat->id == id) return edgeServerChat;
  if (roomChat && roomChat->id == id) return roomChat;
  return FindChat([&](const Chat& chat) { return chat.id == id; });
}

ChatPtr ChatManager::GetChatByTargetID(int64_t playerID) const {
  return FindChat([&](const Chat& chat) { return chat.GetTargetID() == playerID; });
}

ChatPtr ChatManager::GetChatByCustomName(const std::string& name) const {
  return FindChat([&](const Chat& chat) { return chat.data->custom_name() == name; });
}

ChatPtr ChatManager::GetChatByClanID(int64_t clanID) const {
  // Chats without a clan have the clan id 0, so a search for 0 would find one of them; a player
  // without a clan gets null instead.
  return FindChat([&](const Chat& chat) { return clanID != 0 && chat.data->clan_id() == clanID; });
}

ChatPtr ChatManager::GetClanChat() const {
  return MyPlayer::Get() ? GetChatByClanID(MyPlayer::Get()->Public().clan_id()) : nullptr;
}

// Updates the held Chat object where it can, so that whoever has its ChatPtr sees the change. The
// edge server has one object for good, a room gets a new one when the id differs, a channel is
// found by its name, and the others by their id.
ChatPtr ChatManager::GetOrUpdateChat(const TChat& record) {
  ChatPtr chat;
  if (record.edge_server_id() != 0) {
    chat = edgeServerChat = edgeServerChat ? edgeServerChat : std::make_shared<Chat>();
  } else if (record.room_id() != 0) {
    chat = roomChat = roomChat && roomChat->id == record.id() ? roomChat : std::make_shared<Chat>();
  } else {
    bool isChannel = record.type() == TChat::Custom;
    chat = isChannel ? GetCustomChat(record.custom_name())
                     : FindChat([&](const Chat& one) { return one.id == record.id(); });
    if (!chat) chat = std::make_shared<Chat>();
    // CloseChat and a refused JoinQuietly take a channel out of `chats` but leave it in
    // customChat, so a chat found by name may have to be added again.
    if (std::ranges::count(chats, chat) == 0) chats.push_back(chat);
    if (isChannel) customChat[record.custom_name()] = chat;
  }
  chat->Refresh(record);
  return chat;
}

// --- What is unread

int ChatManager::NewCount() const {
  const FriendManager& known = FriendManager::Get();
  return newUnknownMessages + int(std::ranges::count_if(chats, [&](const ChatPtr& chat) {
           int64_t target = chat->GetTargetID();
           return chat->id >= 0 && chat->IsNew() && (target == 0 || !known.initialized || known.IsFriend(target));
         }));
}

int ChatManager::NewDirectMessageCount() const {
  int count = 0;
  for (const ChatPtr& chat : chats) count += chat->type == ChatType::Direct ? chat->NewCount() : 0;
  return count;
}

bool ChatManager::BadgeNewDirectMessages() const {
  return bool(FindChat([](const Chat& chat) { return chat.type == ChatType::Direct && chat.IsNew(); }));
}

bool ChatManager::BadgeNewDirectMessagesFromFriend() const {
  return bool(FindChat([](const Chat& chat) { return chat.type == ChatType::Direct && chat.IsNewFromFriend(); }));
}

// --- Joining

void ChatManager::RequestJoinChat(int64_t chatID, Joined joined, bool isLoading) {
  JoinChat request;
  request.set_chat_id(chatID);
  Join(request, std::move(joined), isLoading);
}

void ChatManager::RequestJoinTargetChat(int64_t targetID, Joined joined, bool isLoading) {
  JoinChat request;
  request.set_target_id(targetID);
  Join(request, std::move(joined), isLoading);
}

// For 0 `joined` is not called either, so a caller must not wait for it. The same holds for
// RequestJoinCustomChat when the channel is held.
void ChatManager::RequestJoinClanChat(int64_t clanID, Joined joined) {
  JoinChat request;
  request.set_clan_id(clanID);
  if (clanID != 0) Join(request, std::move(joined));
}

void ChatManager::RequestJoinEdgeServerChat(int64_t edgeServerID, Joined joined) {
  JoinChat request;
  request.set_edge_server_id(edgeServerID);
  Join(request, std::move(joined));
}

void ChatManager::RequestJoinCustomChat(const std::string& customName, Joined joined) {
  JoinChat request;
  request.set_custom_name(customName);
  if (!GetChatByCustomName(customName)) Join(request, std::move(joined));
}

void ChatManager::RequestJoinRoomChat(int64_t roomID, Joined joined) {
  // Goes out before the join, so that the server hears of the leaving first. The old roomChat is
  // held until the reply brings its successor.
  RequestLeaveRoomChat();
  JoinChat request;
  request.set_room_id(roomID);
  Join(request, std::move(joined));
}

void ChatManager::Join(const JoinChat& request, Joined joined, bool isLoading) {
  auto reply = [joined](const JoinChat::Result& result) { Get().HandleJoinChatResult(result, joined); };
  auto failed = [joined](int status) {
    clientHooks.showFailure(status);
    joined(nullptr);
  };
  WorldClient::Get().SendPacket(nullptr, request, reply, {.failed = failed, .withLoading = isLoading});
}

void ChatManager::HandleJoinChatResult(const JoinChat::Result& result, const Joined& joined) {
  constexpr int couldBeFriend = -3;
  if (!StatusCode::IsSuccess(result.status())) {
    if (!result.message().empty() && result.target_status() == couldBeFriend) {
      // Only the id is captured, because the result is gone by the time the player answers.
      Confirm(nullptr, result.message(), [id = result.target_id()] { FriendManager::Get().AddFriend(id); });
    } else if (!result.message().empty()) {
      GameManager::Get().ShowAlert(result.message());
    }
    return joined(nullptr);
  }
  // The order matters. UpdateMessages needs the type that GetOrUpdateChat sets, and the selection
  // is made before `joined` runs so that JoinQuietly can undo it there. CHAT_UPDATED comes last,
  // when the selection is final.
  ChatPtr chat = GetOrUpdateChat(result.chat());
  chat->UpdateMessages(result.messages());
  selectedChatID = chat->id;
  joined(chat);
  gameEvents.DispatchEvent(GameEventType::CHAT_UPDATED, chat);
}

// Channels, clan and room are joined by name or id right away. Direct chats are first compared
// with the server's list, so that only those with missed lines cost a join. With nothing held, as
// at a first login, nothing is sent.
void ChatManager::JoinAgain() {
  std::vector<ChatPtr> held = chats;
  if (roomChat) held.push_back(roomChat);
  for (const ChatPtr& chat : held) {
    JoinChat request;
    if (chat->type == ChatType::Custom) request.set_custom_name(chat->data->custom_name());
    if (chat->type == ChatType::Clan) request.set_clan_id(chat->data->clan_id());
    if (chat->type == ChatType::Room) request.set_room_id(chat->data->room_id());
    // For the other types no field was set, so the request is empty and is skipped.
    if (request.ByteSizeLong() > 0) JoinQuietly(request, chat);
  }
  auto hear = [](const network::ListChat::Result& list) {
    for (const TChat& record : list.chats()) Get().JoinIfMissed(record);
  };
  const bool hasDirect = std::ranges::count(chats, ChatType::Direct, &Chat::type) > 0;
  if (hasDirect) WorldClient::Get().SendPacket(nullptr, network::ListChat(), hear, {.failed = [](int) {}});
}

// Direct lines come without a join, and of many partners few have written meanwhile.
void ChatManager::JoinIfMissed(const TChat& record) {
  const ChatPtr held = FindChat([&](const Chat& chat) { return chat.id == record.id(); });
  // If the last held line is 120 and the list says 125, the chat is joined to fetch what is
  // missing; at 120 nothing is sent. Chats that are not held are left alone.
  if (!held || held->lastMessageID >= record.last_message_id()) return;
  JoinChat request;
  request.set_chat_id(record.id());  // by its partner it would count as read
  JoinQuietly(request, held);
}

// Whatever the player looks at stays. One that is closed to the player by now is joined anew when it is opened again.
void ChatManager::JoinQuietly(const JoinChat& request, const ChatPtr& held) {
  auto reply = [held](const JoinChat::Result& result) {
    // A refused chat is dropped without an alert. A room chat is not in `chats`, so for it this
    // changes nothing. When the request itself fails, the chat stays as it is.
    if (!StatusCode::IsSuccess(result.status())) return void(std::erase(Get().chats, held));
    // Read when the reply comes, not when the request goes out, as the player may have opened
    // another chat in between. HandleJoinChatResult selects the joined chat, and the callback puts
    // the earlier choice back; if both are the same chat, its fetched lines count as read.
    const int64_t selected = Get().selectedChatID;
    Get().HandleJoinChatResult(result, {nullptr, [=](const ChatPtr& joined) {
                                          Get().selectedChatID = selected;
                                          if (joined && joined->id == selected) joined->ReadLatest();
                                        }});
  };
  WorldClient::Get().SendPacket(nullptr, request, reply, {.failed = [](int) {}});
}

// Adds and refreshes chats but removes none that the list lacks, and leaves held lines alone. The
// unknown lines start again at 0, since their chats are now expected among the listed ones. A
// failure reaches only `done`; the player is shown nothing here.
void ChatManager::RequestChatList(OwnedCall<bool> done) {
  auto reply = [done](const network::ListChat::Result& result) {
    if (!StatusCode::IsSuccess(result.status())) return done(false);
    Get().newUnknownMessages = 0;
    for (const TChat& record : result.chats()) Get().GetOrUpdateChat(record);
    gameEvents.DispatchEvent(GameEventType::CHAT_LIST_UPDATED);
    done(true);
  };
  WorldClient::Get().SendPacket(nullptr, network::ListChat(), reply, {.failed = [done](int) { done(false); }});
}

// --- Lines

void ChatManager::SendMessage(int64_t chatID, const std::string& text) {
  network::WriteChat line;
  line.set_chat_id(chatID);
  line.set_text(text);
  WorldClient::Get().SendPacket(line);
}

void ChatManager::HandleEvent(const GameEvent& event) {
  // The edge connection is gone by now, so the leaving is told over the world connection.
  if (event.type == GameEventType::EDGE_SOCKET_DISCONNECTED) return Get().RequestLeaveEdgeServerChat();
  auto* packet = event.args[0].As<network::Packet>();
  if (!packet) return;
  if (packet->type() == network::Packet::WriteChat) Get().HandlePushedLine(Utility::Get<network::WriteChat>(*packet));
}

void ChatManager::HandlePushedLine(const network::WriteChat& push) {
  ChatPtr chat = GetChat(push.chat_id());
  if (!chat) {
    if (newUnknownMessages < INT_MAX) newUnknownMessages++;
    // A single line is enough to set up a direct chat, as its two players are known: the sender
    // and the player as target, which makes GetTargetID give the sender. A line for another kind
    // of chat is only counted.
    if (push.chat_type() != TChat::Direct || !MyPlayer::Get()) return;
    TChat record;
    record.set_id(push.chat_id());
    record.set_sender_id(push.message().sender_id());
    record.set_sender_name(push.message().sender_name());
    record.set_target_id(MyPlayer::Get()->ID());
    record.set_target_name(MyPlayer::Get()->Name());
    chat = GetOrUpdateChat(record);
  }
  ChatLine line = chat->AddMessage(push.message());
  // readID moves on before either event goes out, so listeners of CHAT_MESSAGES_UPDATED already
  // find the line read if its chat is the selected one.
  if (chat->id == selectedChatID) {
    chat->readID = std::max(chat->readID, line->id);
    gameEvents.DispatchEvent(GameEventType::CHAT_MESSAGES_READ, chat, line);
  }
  gameEvents.DispatchEvent(GameEventType::CHAT_MESSAGES_UPDATED, chat, line);
}

// --- Leaving

void ChatManager::RequestLeaveRoomChat() {
  network::LeaveChat leave;
  leave.set_leave_room_chat(true);
  if (roomChat) WorldClient::Get().SendPacket(leave);
}

void ChatManager::RequestLeaveEdgeServerChat() {
  network::LeaveChat leave;
  leave.set_leave_edge_server_chat(true);
  if (edgeServerChat) WorldClient::Get().SendPacket(leave);
}

// Does not wait for an answer: the chats are gone locally at once, and no event tells of it. Room
// and edge chats are kept.
void ChatManager::RequestLeaveChats(bool isLoading) {
  network::LeaveChat leave;
  leave.set_leave_chats(true);
  isLoading ? WorldClient::Get().SendPacket(nullptr, leave, nullptr, {.withLoading = true})
            : WorldClient::Get().SendPacket(leave);
  selectedChatID = 0;
  chats.clear();
  customChat.clear();
}

void ChatManager::CloseChat(int64_t id, OwnedCall<bool> done) {
  network::CloseChat request;
  request.set_chat_id(id);
  // The chat is looked up by id when the reply comes, because the list may have changed since.
  // Until the server agrees nothing is removed. `done` hears before the event goes out, the
  // reverse of RequestChatList.
  auto reply = [id, done](const network::CloseChat::Result& result) {
    if (!StatusCode::IsSuccess(result.status())) return done(false);
    ChatManager& all = Get();
    std::erase_if(all.chats, [&](const ChatPtr& chat) { return chat->id == id; });
    for (ChatPtr* slot : {&all.edgeServerChat, &all.roomChat}) {
      if (*slot && (*slot)->id == id) *slot = nullptr;
    }
    done(true);
    gameEvents.DispatchEvent(GameEventType::CHAT_LIST_UPDATED);
  };
  WorldClient::Get().SendPacket(nullptr, request, reply, {.failed = [done](int) { done(false); }, .withLoading = true});
}

static void JoinRoomChat(const network::JoinRoom::Result& joined) {
  // A success may come without a room, and there would then be no id to join with.
  if (StatusCode::IsSuccess(joined.status()) && joined.has_room()) {
    ChatManager::Get().RequestJoinRoomChat(joined.room().id());
  }
}

const PushHandlers pushes{JoinRoomChat};
// This is constructed at program start. The lambda puts off Get(), and with it the manager's
// constructor, until a login runs it.
const AfterLogin joinAgain([] { ChatManager::Get().JoinAgain(); });
