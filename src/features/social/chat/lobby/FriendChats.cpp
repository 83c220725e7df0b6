// The tab of the friends who were chatted with: a list of them, and the chat with the chosen one.
#include "engine/elements/Surface.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "features/social/players/Players.h"
#include "net/messages/players.pb.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"

class FriendChats : public ChatTab {
  FIELDS(ChatTab, tableFriendChat)
  ACTIONS(OnAddFriendChat)
  REDRAWS_ON(FRIEND_LIST_CHANGED)
 public:
  FriendChats() : ChatTab(ChatType::Direct) {}

  void Open() override {
    Panel().SetChat(FindOrNone(friendChats, selectedChattedFriendID));
    FriendManager::Get().WhenLoaded({this, [this] { Redraw(); }});
  }

  void Refresh() override {
    if (IsChosen() && FriendManager::Get().initialized) ForgetStrangers();
    Panel().ShowNewsOfFriends(!friendChatNewBadges.empty());
    if (!IsChosen()) return;
    const std::vector<int64_t> ids = FriendManager::Get().initialized ? chattedFriendIDs.Get() : std::vector<int64_t>();
    tableFriendChat->Initialize(
        this, ids, [this, ids](int row, Surface& cell) { Fill(At(ids, row), cell); },
        [this, ids](int row) { Choose(At(ids, row)); });
  }

  void HandleEvent(const GameEvent& event) override {
    using enum GameEventType;
    const ChatPtr* chat = event.args[0].As<ChatPtr>();
    if (event.type == CHAT_MESSAGES_READ && IsChosen() && friendChatNewBadges.erase(Panel().Shown().GetTargetID()))
      Redraw();
    if (event.type != CHAT_MESSAGES_UPDATED || !chat || (*chat)->type != ChatType::Direct) return;
    FriendManager::Get().WhenLoaded({this, [this, line = event.args[1].Share<ChatMessage>()] {
                                       if (Alive() && line->IsFromOther()) HandleLine(*line);
                                     }});
  }

 private:
  static inline GameHashSetPrefs<int64_t> chattedFriendIDs{"LobbyChat_ChattedFriendIDs",
                                                           {.autoSave = true, .eachChain = true}};

  void Choose(int64_t id) {
    chattedFriendIDs.Add(id);
    selectedChattedFriendID = id;
    Redraw();
    const ChatPtr joined = FindOrNone(friendChats, id);
    Panel().SetChat(joined);
    if (joined) return;
    auto show = [this, id, show = Panel().ShowWhenJoined()](const ChatPtr& chat) {
      if (chat) friendChats[id] = chat;
      show(chat);
    };
    ChatManager::Get().RequestJoinTargetChat(id, {this, show}, WithLoading);
  }

  void Close(int64_t id) {
    Forget(id);
    Redraw();
  }

  void Forget(int64_t id) {
    chattedFriendIDs.Remove(id);
    friendChats.erase(id);
    if (id != selectedChattedFriendID) return;
    selectedChattedFriendID = -1;
    Panel().SetChat(nullptr);  // what is written there would reach nobody
  }

  // --- Drawing

  void ForgetStrangers() {
    for (int64_t id : std::vector(chattedFriendIDs.Get())) {
      if (FriendManager::Get().IsFriend(id)) continue;
      friendChatNewBadges.erase(id);
      Forget(id);
    }
  }

  void Fill(int64_t id, Surface& cell) {
    PlayerPtr player = FriendManager::Get().friends.Find(id);
    cell.SetLook(id == selectedChattedFriendID ? "on" : "rest");
    cell.node->Find<Label>("Name")->SetLiteralText(player ? player->public_().name() : "");
    cell.node->Find("New")->SetActive(friendChatNewBadges.contains(id));
    cell.node->Find<Button>("Close")->SetOnClick(this, [this, id] { Close(id); });
  }

  // --- What comes

  void HandleLine(const ChatMessage& line) {
    if (FriendManager::Get().IsBanned(line.senderID)) return;
    chattedFriendIDs.Add(line.senderID);
    Redraw();
    if (Panel().IsOpen() && IsChosen()) return;
    friendChatNewBadges.insert(line.senderID);
    GameManager::Get().ShowToast(GetDirectSummary(line));
  }

  void OnAddFriendChat() {
    SelectFriendToChat({this, [this](int64_t id) {
                          if (Alive()) Choose(id);
                        }});
  }

  Ref<UITableView> tableFriendChat;

  int64_t selectedChattedFriendID = -1;
  std::map<int64_t, ChatPtr> friendChats;
  std::set<int64_t> friendChatNewBadges;  // who has written lines that the player has not seen
};
REGISTER(FriendChats)
