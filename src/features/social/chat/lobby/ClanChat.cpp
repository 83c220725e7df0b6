// The tab of the player's clan.
#include "core/Constants.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "net/messages/players.pb.h"
#include "shell/player/MyPlayer.h"

class ClanChat : public ChatTab {
  FIELDS(ChatTab)
 public:
  ClanChat() : ChatTab(ChatType::Clan) {}

  void Open() override {
    clanID = MyClanID();
    ChatPtr held = ChatManager::Get().GetClanChat();
    if (clanID == 0) {
      held = std::make_shared<Chat>();
      held->messages.Add(ChatMessage::OfClient(ChatMessageType::NORMAL, "", L("LobbyChat_Content_ClanNone"), 0));
    }
    Panel().SetChat(held);
    if (!held) ChatManager::Get().RequestJoinClanChat(clanID, Panel().ShowWhenJoined());
  }

  void HandleEvent(const GameEvent& event) override {
    if (event.type == GameEventType::MY_PLAYER_UPDATED && IsChosen() && clanID != MyClanID()) Open();
  }

 private:
  static int64_t MyClanID() { return MyPlayer::Get() ? MyPlayer::Get()->Public().clan_id() : 0; }

  int64_t clanID = 0;  // whose chat shows
};
REGISTER(ClanChat)
