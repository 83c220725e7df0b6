#pragma once
// The chat over the field: one line while it is folded, else the lines of one chat. Which one that is, each of its tabs
// says in a file of its own: ChannelChat, RoomChat, ClanChat, FriendChats. ChatLines draws what is said, and ChatInput
// is where the player writes. All of them are components of one node.
#include "core/EventBehaviour.h"
#include "features/social/chat/lobby/ChatLines.h"
#include "ui/lists/UITabBar_Old.h"

class LobbyChat : public EventBehaviour {
  FIELDS(EventBehaviour, panelClosed, panelOpen, newBadge, txtOneLine, tabHeader)
  ACTIONS(OnOpen, OnHeader, OnSettings)
  REDRAWS_ON(CHAT_UPDATED, CHAT_MESSAGES_UPDATED, SHOW_CENTER_LABEL)
 public:
  // --- For the tabs
  void SetChat(ChatPtr chat);            // null while there is none
  ChatManager::Joined ShowWhenJoined();  // unless the player has moved on by then
  const Chat& Shown() const { return *chat; }
  ChatType Chosen() const { return tabHeader->Value<ChatType>(); }  // what the chosen tab is for
  bool IsOpen() const { return panelOpen->IsActiveSelf(); }
  void ReadShown();  // and take what comes for read, while the player watches it
  void ShowNewsOfFriends(bool on);

  void Started() override;
  void Refresh() override;
  void Update() override;
  void Deactivated() override;

 private:
  ChatLines& Lines() const { return *node->Get<ChatLines>(); }
  void OnOpen(bool open);
  void OnHeader();
  void OnSettings();
  void ApplySettings();
  bool IsWatched() const;  // neither folded nor covered

  Ref<Node> panelClosed, panelOpen, newBadge;
  Ref<Label> txtOneLine;
  Ref<UITabBar_Old> tabHeader;

  ChatPtr chat = std::make_shared<Chat>();
  bool wasWatched = false;
  int choices = 0;  // of chats; tells a late reply that the player has moved on
};

class ChatTab : public EventBehaviour {
 public:
  explicit ChatTab(ChatType type) : type(type) {}
  virtual void Open() = 0;  // the player has chosen it
  virtual void Leave() {}   // or another one
  void Started() override {
    EventBehaviour::Started();
    if (IsChosen()) Open();
  }

  const ChatType type;

 protected:
  LobbyChat& Panel() const { return *node->Get<LobbyChat>(); }
  bool IsChosen() const { return Panel().Chosen() == type; }
};
