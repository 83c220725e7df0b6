// The tab of those who are in the same room. Its chat is joined by itself.
#include "features/social/chat/lobby/LobbyChat.h"

class RoomChat : public ChatTab {
  FIELDS(ChatTab)
 public:
  RoomChat() : ChatTab(ChatType::Room) {}
  void Open() override { Panel().SetChat(ChatManager::Get().GetRoomChat()); }

  void HandleEvent(const GameEvent& event) override {
    const ChatPtr* chat = event.type == GameEventType::CHAT_UPDATED ? event.args[0].As<ChatPtr>() : nullptr;
    if (!chat || (*chat)->type != ChatType::Room) return;
    Panel().ReadShown();  // joining has changed what is read
    if (IsChosen()) Open();
  }
};
REGISTER(RoomChat)
