// The tab of the player's clan. While another one shows, its lines come as short notices.
#include "core/Constants.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "features/social/friends/FriendManager.h"
#include "prefs/GameSettings.h"

class ClanChat : public ChatTab {
  FIELDS(ChatTab)
 public:
  ClanChat() : ChatTab(ChatType::Clan) {}
  void Open() override;
  void HandleEvent(const GameEvent& event) override;

 private:
  static int64_t MyClanID() { return MyPlayer::Get() ? MyPlayer::Get()->Public().clan_id() : 0; }
  static void Tell(const ChatPtr& chat, const ChatMessage& line);

  int64_t clanID = 0;  // whose chat shows
};
REGISTER(ClanChat)

void ClanChat::Open() {
  clanID = MyClanID();
  ChatPtr held = ChatManager::Get().GetClanChat();
  if (clanID == 0) {
    held = std::make_shared<Chat>();
    held->messages.Add(ChatMessage::OfClient(ChatMessageType::NORMAL, "", L("LobbyChat_Content_ClanNone"), 0));
  }
  Panel().Show(held);
  if (!held) ChatManager::Get().RequestJoinClanChat(clanID, Panel().ShowWhenJoined());
}

void ClanChat::HandleEvent(const GameEvent& event) {
  if (event.type == GameEventType::MY_PLAYER_UPDATED && IsChosen() && clanID != MyClanID()) Open();
  const ChatPtr* chat = event.type == GameEventType::CHAT_MESSAGES_UPDATED ? event.args[0].As<ChatPtr>() : nullptr;
  if (chat && (*chat)->type == ChatType::Clan && !IsChosen()) Tell(*chat, *event.args[1].As<ChatMessage>());
}

void ClanChat::Tell(const ChatPtr& chat, const ChatMessage& line) {
  if (line.IsMine() || FriendManager::Get().IsBanned(line.senderID) || !gameSettings.clanChatAlarm.Get()) return;
  Notify(chat, line);
}
