#pragma once
// The player's chats with their latest lines. It tells what happens to them as events of the game: CHAT_UPDATED,
// CHAT_MESSAGES_READ, CHAT_MESSAGES_UPDATED and CHAT_LIST_UPDATED, whose arguments are a ChatPtr and a ChatMessage.
#include <google/protobuf/repeated_ptr_field.h>

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "core/Collections.h"
#include "core/EventBus.h"
#include "engine/base/Upcall.h"
#include "engine/object/OwnedCall.h"
#include "net/messages/Names.h"
#include "net/records/Records.h"

ENUM(ChatType, Direct, Clan, Group, Edge, Room, Custom)  // as servers number them
constexpr size_t chatLinesKept = 100;

struct ChatMessage {
  int64_t id = 0;  // 0: the client has made it
  int type = 0;    // ChatMessageType
  int64_t senderID = 0;
  std::string senderName;
  int senderRank = 0, senderGrade = 0, senderEmblemID = 0;
  std::string text;
  uint32_t createdAt = 0;
  int localDate = 0;  // 20250307, on the player's wall
  int64_t param1 = 0, param2 = 0;

  bool IsMine() const;
  bool IsFromOther() const;  // another player has written it
  static std::shared_ptr<const ChatMessage> Of(const network::TChatMessage& record);
  static std::shared_ptr<const ChatMessage> OfClient(int type, std::string senderName, std::string text,
                                                     uint32_t createdAt);
};
using ChatLine = std::shared_ptr<const ChatMessage>;

class Chat {
 public:
  Chat();  // a placeholder, with the id 0

  int64_t id = 0;
  ChatType type = ChatType::Direct;
  RecordPtr<network::TChat> data;
  std::string name, lastMessage;
  int64_t lastMessageID = 0, updatedAt = 0, readID = 0;
  CyclicList<ChatLine> messages{chatLinesKept};

  // The other player of a direct chat
  int64_t GetTargetID() const;
  const std::string& GetTargetName() const;

  bool IsNew() const;
  bool IsNewFromFriend() const;
  int NewCount() const;  // of the lines that it holds
  void ReadLatest();

  void Refresh(network::TChat record);
  void UpdateMessages(const google::protobuf::RepeatedPtrField<network::TChatMessage>& records);
  ChatLine AddMessage(const network::TChatMessage& record);
};
using ChatPtr = std::shared_ptr<Chat>;

class ChatManager final : EventListener {
 public:
  static ChatManager& Get();

  int64_t selectedChatID = 0;  // which the player sees: its lines count as read when they come
  int newUnknownMessages = 0;  // lines for chats that were not held

  // --- Null when it is not held
  ChatPtr GetChat(int64_t id) const;
  ChatPtr GetCustomChat(const std::string& name) const { return FindOrNone(customChat, name); }
  ChatPtr GetChatByTargetID(int64_t playerID) const;
  ChatPtr GetChatByCustomName(const std::string& name) const;
  ChatPtr GetChatByClanID(int64_t clanID) const;
  ChatPtr GetClanChat() const;
  ChatPtr GetEdgeChat() const { return edgeServerChat; }
  ChatPtr GetRoomChat() const { return roomChat; }
  ChatPtr GetOrUpdateChat(const network::TChat& record);

  // --- What is unread
  int NewCount() const;  // of chats
  int NewDirectMessageCount() const;
  bool IsNewClanChatMessage() const { return GetClanChat() && GetClanChat()->IsNew(); }
  bool BadgeNewDirectMessages() const;
  bool BadgeNewDirectMessagesFromFriend() const;

  // --- Joining. `joined` hears the chat, or null when that has failed; the player has then read why.
  using Joined = OwnedCall<const ChatPtr&>;
  void RequestJoinChat(int64_t chatID, Joined joined = {}, bool isLoading = false);
  void RequestJoinTargetChat(int64_t targetID, Joined joined = {}, bool isLoading = false);
  void RequestJoinClanChat(int64_t clanID, Joined joined = {});  // nothing happens for 0
  void RequestJoinEdgeServerChat(int64_t edgeServerID, Joined joined = {});
  void RequestJoinCustomChat(const std::string& customName, Joined joined = {});  // nor for one that is held
  void RequestJoinRoomChat(int64_t roomID, Joined joined = {});
  void RequestChatList(OwnedCall<bool> done = {});
  void JoinAgain();  // after each login: a new connection is in no chat

  // It shows when the server hands it back.
  void SendMessage(int64_t chatID, const std::string& text);

  // --- Leaving. The chats of room and edge server stay where they are.
  void RequestLeaveRoomChat();
  void RequestLeaveEdgeServerChat();
  void RequestLeaveChats(bool isLoading = false);
  void CloseChat(int64_t id, OwnedCall<bool> done = {});
  void LeaveChat() { selectedChatID = 0; }

 private:
  ChatManager();
  void HandleEvent(const GameEvent& event) override;
  void HandlePushedLine(const network::WriteChat& push);
  void JoinIfMissed(const network::TChat& record);
  void JoinQuietly(const network::JoinChat& request, const ChatPtr& held);
  void Join(const network::JoinChat& request, Joined joined, bool isLoading = false);
  void HandleJoinChatResult(const network::JoinChat_Result& result, const Joined& joined);
  ChatPtr FindChat(const std::function<bool(const Chat&)>& fits) const;

  std::vector<ChatPtr> chats;  // all but these two:
  ChatPtr edgeServerChat, roomChat;
  std::map<std::string, ChatPtr> customChat;  // the channels among them
};

// The developer's tools fill this in. It is offered each typed line first, and says whether that was for it.
inline Upcall<bool(const std::string& line)> takeChatCommand;
