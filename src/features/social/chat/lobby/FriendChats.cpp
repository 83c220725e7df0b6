// The tab of the friends who were chatted with: a list of them, and the chat with the chosen one.
#include "engine/elements/Surface.h"
#include "features/social/chat/lobby/LobbyChat.h"
#include "features/social/players/Players.h"

class FriendChats : public ChatTab {
  FIELDS(ChatTab, tableFriendChat)
  ACTIONS(OnAddFriendChat)
  REDRAWS_ON(FRIEND_LIST_CHANGED, CHAT_LIST_UPDATED)
 public:
  FriendChats() : ChatTab(ChatType::Direct) {}
  void Open() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;

 private:
  static inline GameHashSetPrefs<int64_t> chattedFriendIDs{"LobbyChat_ChattedFriendIDs", true, true};

  int64_t LatestID() const;
  void Choose(int64_t id);
  void Forget(int64_t id);
  void ForgetStrangers();
  void ListThoseWithNews();
  static bool HasNews(int64_t id);
  void Fill(int64_t id, Surface& cell);
  void HandleLine(const ChatMessage& line);
  void OnAddFriendChat() {
    SelectFriendToChat({this, [this](int64_t id) {
                          if (Alive()) Choose(id);
                        }});
  }

  Ref<UITableView> tableFriendChat;

  int64_t selectedID = -1;
  std::map<int64_t, ChatPtr> joined;
};
REGISTER(FriendChats)

void FriendChats::Open() {
  const int64_t id = LatestID();
  id > 0 ? Choose(id) : Panel().Show(nullptr);
  FriendManager::Get().WhenLoaded({this, [this] { Redraw(); }});
}

// Whose lines are still to be read, else whom the player has chosen, else who was talked to last
int64_t FriendChats::LatestID() const {
  auto rank = [this](int64_t id) {
    const ChatPtr chat = ChatManager::Get().GetChatByTargetID(id);
    return std::tuple(HasNews(id), id == selectedID, chat ? chat->updatedAt : 0);
  };
  std::vector<int64_t> ids = chattedFriendIDs.Get();
  std::erase_if(ids, [](int64_t id) { return !FriendManager::Get().IsFriend(id); });
  const auto latest = std::ranges::max_element(ids, {}, rank);
  return latest == ids.end() ? -1 : *latest;
}

void FriendChats::Choose(int64_t id) {
  chattedFriendIDs.Add(id);
  selectedID = id;
  Redraw();
  Panel().Show(FindOrNone(joined, id));
  if (Panel().Shown().messages.size() > 0) return;  // else it is new here, or has missed some
  auto show = [this, id, show = Panel().ShowWhenJoined()](const ChatPtr& chat) {
    if (chat) joined[id] = chat;
    show(chat);
  };
  ChatManager::Get().RequestJoinTargetChat(id, {this, show}, true);
}

void FriendChats::Forget(int64_t id) {
  chattedFriendIDs.Remove(id);
  joined.erase(id);
  Redraw();
  if (id != selectedID) return;
  selectedID = -1;
  if (IsChosen()) Panel().Show(nullptr);
}

// --- Drawing

void FriendChats::Refresh() {
  Panel().ShowNewsOfFriends(ChatManager::Get().BadgeNewDirectMessagesFromFriend());
  const std::vector<int64_t> ids = FriendManager::Get().initialized ? chattedFriendIDs.Get() : std::vector<int64_t>();
  tableFriendChat->Initialize(
      this, int(ids.size()), [this, ids](int row, Surface& cell) { Fill(At(ids, row), cell); },
      [this, ids](int row) { Choose(At(ids, row)); });
}

void FriendChats::Fill(int64_t id, Surface& cell) {
  PlayerPtr player = FriendManager::Get().friends.Find(id);
  cell.SetLook(id == selectedID ? "on" : "rest");
  cell.node->Find<Label>("Name")->SetLiteralText(player ? player->public_().name() : "");
  cell.node->Find("New")->SetActive(HasNews(id));
  cell.node->Find<Button>("Close")->SetOnClick(this, [this, id] { Forget(id); });
}

// --- What comes

void FriendChats::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  const ChatPtr* chat = event.args[0].As<ChatPtr>();
  if (event.type == FRIEND_LIST_CHANGED) ForgetStrangers();
  if (event.type == FRIEND_LIST_CHANGED || event.type == CHAT_LIST_UPDATED) ListThoseWithNews();
  if (event.type == CHAT_MESSAGES_READ && !chat) Redraw();
  if (event.type != CHAT_MESSAGES_UPDATED || !chat || (*chat)->type != ChatType::Direct) return;
  FriendManager::Get().WhenLoaded({this, [this, line = event.args[1].Share<ChatMessage>()] {
                                     if (Alive() && line->IsFromOther()) HandleLine(*line);
                                   }});
}

void FriendChats::ForgetStrangers() {
  const FriendManager& known = FriendManager::Get();
  for (int64_t id : std::vector(chattedFriendIDs.Get())) {
    if (!known.initialized || known.IsFriend(id)) continue;
    Forget(id);
  }
}

// Who has written while the player was away or the line was lost
void FriendChats::ListThoseWithNews() {
  for (const PlayerPtr& player : FriendManager::Get().friends.Values()) {
    if (HasNews(player->id())) chattedFriendIDs.Add(player->id());
  }
}

bool FriendChats::HasNews(int64_t id) {
  const ChatPtr chat = ChatManager::Get().GetChatByTargetID(id);
  return chat && chat->IsNew();
}

void FriendChats::HandleLine(const ChatMessage& line) {
  if (FriendManager::Get().IsBanned(line.senderID)) return;
  chattedFriendIDs.Add(line.senderID);
  const ChatPtr chat = ChatManager::Get().GetChatByTargetID(line.senderID);
  const bool isWatched = Panel().IsWatched() && IsChosen();
  if (chat && chat->IsNew() && !isWatched) GameManager::Get().ShowToast(GetDirectSummary(line));
  Redraw();
}
