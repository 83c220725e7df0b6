// The chat over the field: one line while it is folded, else the lines of a channel, the room, the clan or a friend.
#include <set>

#include "core/Constants.h"
#include "core/Parse.h"
#include "data/BadWordFilter.h"
#include "data/GameData.h"
#include "engine/controls/DropDown.h"
#include "engine/controls/TextInput.h"
#include "engine/elements/Plain.h"
#include "engine/elements/Surface.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"
#include "engine/text/Markup.h"
#include "features/social/chat/Cell_Speech.h"
#include "features/social/chat/ChatRules.h"
#include "features/social/players/Players.h"
#include "lobby/LobbyHooks.h"
#include "net/messages/clans.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "ui/lists/UITabBar.h"

// Shows one chat at a time, folded to its last line or opened as a table. A choice of tab, channel
// or friend ends in SetChat, with a chat already held or with a placeholder until the join is
// answered. Rows live in `shown`: Rebuild fills them anew, while lines that arrive through
// HandleEvent are appended and only set isStale, so that LateUpdate draws them once a frame.
// Direct lines also feed the list of chatted friends and their badges, which Refresh checks
// against the friend list. The text field has its own state, isInput, which Update ends when the
// player turns elsewhere.
class LobbyChat : public EventBehaviour, public UIAdvancedTableViewDelegate {
  FIELDS(EventBehaviour, panelClosed, panelOpen, table, txtOneLine, tabHeader, tabChangeChannel, newBadge, goFriendChat,
         tableFriendChat, txtEmpty, btInput, input, txtForCalc, txtForCalc2, colorChat, colorMyChat)
  ACTIONS(OnOpen, OnHeader, OnChannel, OnSettings, OnAddFriendChat, OnInput, OnSubmit, OnChatClick)
 public:
  void Started() override;
  void Refresh() override;
  void HandleEvent(const GameEvent& event) override;
  void Update() override;
  void LateUpdate() override;

 private:
  // Compared with the index that tabHeader gives, so the order must stay that of the tabs in the
  // header.
  enum Tab { TAB_CHANNEL_SELECT, TAB_CHANNEL_ROOM, TAB_CHANNEL_CLAN, TAB_CHANNEL_FRIEND };
  static constexpr int mostLetters = 50;                   // but for game masters
  // The order counts twice: PrefabIndexForRow returns these as indexes, and GetHeightForRow takes
  // every kind from Theirs on for a row of a direct chat.
  enum RowKind { Notice, Named, FollowOn, Theirs, Mine };  // the templates of the table

  static inline GameHashSetPrefs<int64_t> chattedFriendIDs{"LobbyChat_ChattedFriendIDs", true, true};
  // An index into `channels`, not a name, so it can be out of range when the list has become
  // shorter; Started cuts it down.
  static inline GamePrefs<int> lobbyChatMode{"LobbyChat.Mode", 0, true, true};

  bool IsOn(Tab tab) const { return tabHeader->Selected() == tab; }
  bool IsOpen() const { return panelOpen->IsActiveSelf(); }
  static bool IsGM() { return MyPlayer::Get() && MyPlayer::Get()->Public().is_gm(); }
  static bool IsMine(const ChatMessage& line) { return MyPlayer::Get() && line.senderID == MyPlayer::Get()->ID(); }

  void OnOpen(bool open);
  void OnSettings();
  void ApplySettings();

  void OnHeader();
  void OnChannel();
  void ShowClanChat();
  void ShowFriend(int64_t id);
  void OnAddFriendChat();
  void FillFriend(int64_t id, Surface& cell);
  ChatManager::Joined ShowWhenJoined();
  void SetChat(ChatPtr chat);
  void Rebuild();

  void HandleLine(const ChatPtr& chat, const ChatLine& line);
  void HandleClanLine(const ChatLine& line);
  void HandleDirectLine(const ChatLine& line);
  void HandleSystemLine(int64_t kind, const std::string& text);

  int NumberOfRows() override { return int(shown.rows.size()); }
  int PrefabIndexForRow(int row) override;
  float GetHeightForRow(int row) override;
  void RefreshCellForRow(int row, Node& cell) override;
  void RowClicked(int row) override;

  void OnInput(bool open);
  void OnChatClick();
  void OnSubmit();
  bool OnBack();

  Ref<Node> panelClosed, panelOpen, goFriendChat, newBadge, btInput;
  Ref<UITableView> table, tableFriendChat;
  Ref<Label> txtOneLine, txtEmpty, txtForCalc, txtForCalc2;
  Ref<UITabBar> tabHeader;
  Ref<DropDown> tabChangeChannel;
  Ref<TextInput> input;
  Color colorChat{1, 1, 1, 0}, colorMyChat{0.489f, 1, 0.485f, 0.5f};

  std::vector<ChatChannel> channels;
  // Never null. While nothing is joined it is an empty Chat, and id 0 is the sign for that:
  // ShowFriend then asks to join and OnSubmit sends nothing.
  ChatPtr selectedChat = std::make_shared<Chat>();
  int choices = 0;  // of chats; tells a late reply that the player has moved on
  ShownLines shown;
  bool isStale = false;  // however many lines come, they are drawn once a frame
  int64_t clanID = 0, selectedChattedFriendID = -1;
  std::map<int64_t, ChatPtr> friendChats;  // that were joined
  std::set<int64_t> friendChatNewBadges;
  bool isInput = false;
  SendThrottle throttle;
};
REGISTER(LobbyChat)

void LobbyChat::Started() {
  EventBehaviour::Started();
  const GameData& data = GameData::Get();
  bool isNewbie = MyPlayer::Get() && MyPlayer::Get()->Level() < data.GetInt("NewbieChatImpossibleLevel", 0);
  channels = GetChatChannels(data.GetIntArray("LobbyChat_Supported"), GetLanguage(), selectedChainID.Get(), isNewbie);
  std::vector<DropDown::Option> labels;
  for (const ChatChannel& channel : channels) labels.push_back({L(channel.labelKey)});
  tabChangeChannel->SetOptions(std::move(labels));
  // With 3 channels and a saved 5 this selects 2; without channels it gives -1. The options must
  // be set before, and OnHeader below then opens the channel that is selected here.
  tabChangeChannel->SetSilently(std::min(lobbyChatMode.Get(), int(channels.size()) - 1));
  table->Initialize(this);
  OnHeader();
  ApplySettings();
  // The hook tests its Ref first and answers false when the panel is gone. Otherwise it closes the
  // input and tells whether there was one to close.
  lobbyHooks.closeChatInput = [panel = Ref(this)] { return panel && panel->OnBack(); };
}

// --- The panel

void LobbyChat::OnOpen(bool open) {
  if (!open) OnInput(false);
  panelOpen->SetActive(open);
  panelClosed->SetActive(!open);
  if (open && IsOn(TAB_CHANNEL_FRIEND)) selectedChat->ReadLatest();
  // While the panel is folded, LateUpdate clears the flag without reloading the table. Opening
  // must therefore set it again, or the table would show the rows of its last reload.
  isStale = true;
}

void LobbyChat::OnSettings() {
  GameManager::Get().ShowPopup("Popup_LobbyChat_Menu")->onHide.Add(this, [this] { ApplySettings(); });
}

void LobbyChat::ApplySettings() {
  // The options decide which system lines are rows and how names read, so the rows are made anew.
  // The height needs no call here, since Update compares it with the option in each frame.
  Rebuild();
  panelOpen->opacity = ChatOptions::PanelOpacity();
}

// It stands on the lobby's buttons or on the keyboard, and never leaves the screen.
void LobbyChat::Update() {
  constexpr float buttons = 168, top = 32;
  const bool isCovered = GameManager::Get().IsPopupOpening();
  const float scale = node->GlobalRect().width / node->Width();  // the display is larger in landscape
  // The keyboard's height is divided by the scale to get the panel's own units. A keyboard of 600
  // at scale 2 takes 300, of which the 168 for the buttons are free already, so the panel rises by
  // 132. In a parent 1400 high, 1400 - 168 - 132 - 32 leaves 1068, even if the option asks for
  // 1200. Under a popup the panel stays down.
  const float lifted = isCovered ? 0 : std::max(GameManager::Get().KeyboardHeight() / scale - buttons, 0.0f);
  const float height = std::min(ChatOptions::PanelHeight(), node->Parent()->Height() - buttons - lifted - top);
  panelOpen->SetY(lifted);
  if (std::abs(panelOpen->WantedSize().y - height) > 0.01f) panelOpen->SetHeight(height);
  if (!isInput) return;
  const bool isLeft = PointerWentDown() && !panelOpen->GlobalRect().Contains(PointerInCanvas());
  // Losing the focus closes the field only when it is empty, so a half-written line stays in view.
  // A popup or a press outside the panel closes it in any case, but OnInput leaves the text in it.
  if (isCovered || isLeft || (!input->IsFocused() && input->Value().empty())) OnInput(false);
}

void LobbyChat::LateUpdate() {
  if (!std::exchange(isStale, false)) return;
  if (shown.rows.size() == 0) {
    txtOneLine->SetText(L("LobbyChat_Quiet"));
  } else {
    const ChatMessage& last = *shown.rows[NumberOfRows() - 1].line;
    txtOneLine->SetText(IsOn(TAB_CHANNEL_FRIEND) ? GetDirectSummary(last) : GetSummary(last, IsOn(TAB_CHANNEL_CLAN)));
  }
  if (!IsOpen()) return;
  if (!table->IsScrolling()) table->ScrollsToBottom();
  table->ReloadData();
}

// --- Which chat shows

void LobbyChat::OnHeader() {
  tabChangeChannel->node->SetActive(IsOn(TAB_CHANNEL_SELECT) && !channels.empty());
  goFriendChat->SetActive(IsOn(TAB_CHANNEL_FRIEND));
  if (IsOn(TAB_CHANNEL_SELECT)) OnChannel();
  if (IsOn(TAB_CHANNEL_ROOM)) SetChat(ChatManager::Get().GetRoomChat());
  if (IsOn(TAB_CHANNEL_CLAN)) ShowClanChat();
  if (IsOn(TAB_CHANNEL_FRIEND)) {
    // Only looks up what was joined since this panel was made. Until a friend is picked there is
    // no such chat, and the placeholder asks for one.
    SetChat(FindOrNone(friendChats, selectedChattedFriendID));
    FriendManager::Get().WhenLoaded({this, [this] { Refresh(); }});
  }
}

void LobbyChat::OnChannel() {
  const ChatChannel* channel = Utility::TryGet(channels, tabChangeChannel->Value());
  ChatPtr held = channel ? ChatManager::Get().GetChatByCustomName(channel->name) : nullptr;
  // Must come before ShowWhenJoined below. With nothing held, SetChat raises `choices`, and the
  // callback has to remember the raised number; made earlier, it would take its own reply for a
  // late one.
  SetChat(held);
  if (!channel) return;
  lobbyChatMode.Set(tabChangeChannel->Value());
  if (!held) ChatManager::Get().RequestJoinCustomChat(channel->name, ShowWhenJoined());
}

void LobbyChat::ShowClanChat() {
  clanID = MyPlayer::Get() ? MyPlayer::Get()->Public().clan_id() : 0;
  ChatPtr held = ChatManager::Get().GetClanChat();
  if (clanID == 0) {
    // Without a clan a chat is made up to carry one notice. As it is not null no join is
    // requested, and its id of 0 keeps OnSubmit from sending to it.
    held = std::make_shared<Chat>();
    held->messages.Add(ChatMessage::OfClient(ChatMessageType::NORMAL, "", L("LobbyChat_Content_ClanNone"), 0));
  }
  SetChat(held);
  if (!held) ChatManager::Get().RequestJoinClanChat(clanID, ShowWhenJoined());
}

void LobbyChat::ShowFriend(int64_t id) {
  chattedFriendIDs.Add(id);
  selectedChattedFriendID = id;
  Refresh();
  SetChat(FindOrNone(friendChats, id));
  if (selectedChat->id != 0) return;
  // The chat is stored under its friend even when the player has moved on meanwhile, so the next
  // pick finds it at once. Only showing it depends on `choices`. A failed join stores nothing, and
  // the next pick asks again.
  auto joined = [this, id, show = ShowWhenJoined()](const ChatPtr& chat) {
    if (chat) friendChats[id] = chat;
    show(chat);
  };
  ChatManager::Get().RequestJoinTargetChat(id, {this, joined}, true);
}

void LobbyChat::OnAddFriendChat() {
  SelectFriendToChat({this, [this](int64_t id) {
                        if (Alive()) ShowFriend(id);
                      }});
}

// Remembers the number of the choice at the time of the request. If it was 4 and the player then
// opens another channel, SetChat makes it 5, and the reply only sets the current chat once more,
// which also writes its id to ChatManager's selectedChatID.
ChatManager::Joined LobbyChat::ShowWhenJoined() {
  return {this, [this, choice = choices](const ChatPtr& chat) {
            if (Alive()) SetChat(choice == choices ? chat : selectedChat);
          }};
}

// Null shows a placeholder.
void LobbyChat::SetChat(ChatPtr chat) {
  // Null counts as a choice even when a placeholder shows already: going from one unjoined channel
  // to the next must make the first one's reply late. Setting the same chat again leaves the
  // number alone, so requests under way stay valid.
  if (!chat || chat != selectedChat) choices++;
  selectedChat = chat ? chat : std::make_shared<Chat>();
  selectedChat->ReadLatest();
  ChatManager::Get().selectedChatID = selectedChat->id;
  bool needsFriend = IsOn(TAB_CHANNEL_FRIEND) && selectedChat->id == 0;
  txtEmpty->SetText(needsFriend ? L("LobbyChat_ChooseFriend") : L("LobbyChat_Quiet"));
  Rebuild();
  table->ScrollsToBottom();
}

void LobbyChat::Rebuild() {
  shown.Rebuild(*selectedChat, ChatOptions::systemMessage.Get() && !IsOn(TAB_CHANNEL_FRIEND));
  if (IsOpen()) table->ReloadData();
  isStale = true;
}

// --- The friends who were chatted with

void LobbyChat::Refresh() {
  if (!Alive()) return;
  const FriendManager& known = FriendManager::Get();
  // Loops over a copy, because Remove changes the saved set. Nobody is dropped before the friend
  // list is loaded, or everyone in the set would count as a stranger and be forgotten.
  for (int64_t id : std::vector(chattedFriendIDs.Get())) {
    if (!known.initialized || known.IsFriend(id)) continue;
    chattedFriendIDs.Remove(id);
    friendChats.erase(id);
    friendChatNewBadges.erase(id);
  }
  newBadge->SetActive(!friendChatNewBadges.empty());
  tabHeader->GetTab(TAB_CHANNEL_FRIEND)->SetBadges(!friendChatNewBadges.empty());
  if (!IsOn(TAB_CHANNEL_FRIEND)) return;
  const std::vector<int64_t> ids = known.initialized ? chattedFriendIDs.Get() : std::vector<int64_t>();
  // Both callbacks keep their own copy of the ids, so a row goes on meaning the same friend if the
  // set changes before the list is filled again.
  tableFriendChat->Initialize(
      this, int(ids.size()), [this, ids](int row, Surface& cell) { FillFriend(At(ids, row), cell); },
      [this, ids](int row) { ShowFriend(At(ids, row)); });
}

void LobbyChat::FillFriend(int64_t id, Surface& cell) {
  PlayerPtr player = FriendManager::Get().friends.Find(id);
  cell.SetLook(id == selectedChattedFriendID ? "on" : "rest");
  cell.node->Find<Label>("Name")->SetLiteralText(player ? player->public_().name() : "");
  cell.node->Find("New")->SetActive(friendChatNewBadges.contains(id));
  // Takes the friend off the list, not out of the friends: his next line puts him back through
  // HandleDirectLine. If his chat is showing, SetChat(nullptr) also makes a pending join late.
  cell.node->Find<Button>("Close")->click.Set(this, [this, id] {
    chattedFriendIDs.Remove(id);
    friendChats.erase(id);
    if (id == selectedChattedFriendID) SetChat(nullptr);
    Refresh();
  });
}

// --- What comes

void LobbyChat::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  const ChatPtr* chat = event.args[0].As<ChatPtr>();
  if (event.type == CHAT_MESSAGES_UPDATED && chat) HandleLine(*chat, event.args[1].Share<ChatMessage>());
  if (event.type == SHOW_CENTER_LABEL && event.args[1].As<std::string>()) {
    HandleSystemLine(event.args[0].Number(), *event.args[1].As<std::string>());
  }
  if (event.type == CHAT_UPDATED && chat) {
    if (*chat == selectedChat) Rebuild();
    if ((*chat)->type == ChatType::Room) {
      ChatManager::Get().selectedChatID = selectedChat->id;  // it is joined by itself, whatever shows
      if (IsOn(TAB_CHANNEL_ROOM)) SetChat(*chat);
    }
  }
  if (event.type == CHAT_MESSAGES_READ && !chat) {
    // A badge goes only when the direct chat is known and has nothing new; for a chat that cannot
    // be found it stays.
    auto isRead = [](int64_t id) {
      ChatPtr direct = ChatManager::Get().GetChatByTargetID(id);
      return direct && !direct->IsNew();
    };
    if (std::erase_if(friendChatNewBadges, isRead) > 0) Refresh();
  }
  if (event.type == FRIEND_LIST_CHANGED) Refresh();
  // The player is updated for many reasons. Comparing with the clan that ShowClanChat noted makes
  // the chat change only when the clan did.
  if (event.type == MY_PLAYER_UPDATED && IsOn(TAB_CHANNEL_CLAN) && clanID != MyPlayer::Get()->Public().clan_id()) {
    ShowClanChat();
  }
}

void LobbyChat::HandleLine(const ChatPtr& chat, const ChatLine& line) {
  if (chat->id == selectedChat->id) {
    shown.Append(line);
    isStale = true;
  }
  if (line->senderID <= 0 || IsMine(*line)) return;
  if (chat->type == ChatType::Clan) HandleClanLine(line);
  // The friend list is needed first, to know who is banned and whom Refresh may keep. The line is
  // captured by value, as this may run later.
  if (chat->type == ChatType::Direct) FriendManager::Get().WhenLoaded({this, [this, line] { HandleDirectLine(line); }});
}

void LobbyChat::HandleClanLine(const ChatLine& line) {
  // No toast while the clan's tab is selected, even when folded, since the one-line view shows the
  // line then.
  if (IsOn(TAB_CHANNEL_CLAN) || FriendManager::Get().IsBanned(line->senderID)) return;
  if (GameManager::Get().clanChatAlarm.Get()) GameManager::Get().ShowToast(GetDirectSummary(*line));
}

void LobbyChat::HandleDirectLine(const ChatLine& line) {
  if (!Alive() || FriendManager::Get().IsBanned(line->senderID)) return;
  chattedFriendIDs.Add(line->senderID);
  const bool isWatched = IsOpen() && IsOn(TAB_CHANNEL_FRIEND);
  const ChatPtr chat = ChatManager::Get().GetChatByTargetID(line->senderID);
  // Seen means that the chat has nothing unread and is in view, here or in the popup. A line from
  // another friend while the friend tab is open gets a badge but no toast; with the panel folded
  // or on another tab it gets both, if the alarm is on. A sender who is no friend is added above
  // and dropped again by Refresh.
  const bool isSeen = chat && !chat->IsNew() && (isWatched || GameManager::Get().GetPopup("Popup_FriendChat"));
  if (!isSeen) friendChatNewBadges.insert(line->senderID);
  if (!isSeen && !isWatched && GameManager::Get().chatAlarm.Get())
    GameManager::Get().ShowToast(GetDirectSummary(*line));
  Refresh();
}

void LobbyChat::HandleSystemLine(int64_t kind, const std::string& text) {
  if (text.empty()) return;
  int type = kind == CenterLabelType::CHAT_ONLY ? ChatMessageType::WORLD_CHAT_ONLY : ChatMessageType::NOTICE;
  // `|=` calls AddSystemLine even when isStale is set already. Written with `||` the call would be
  // skipped, and the second system line of a frame would be lost.
  isStale |= shown.AddSystemLine(ChatMessage::OfClient(type, "", text, Saturate<uint32_t>(worldClock.Time())));
}

// --- Rows

int LobbyChat::PrefabIndexForRow(int row) {
  const ChatMessage& line = *shown.rows[row].line;
  if (IsOn(TAB_CHANNEL_FRIEND)) return IsMine(line) ? Mine : Theirs;
  if (!IsSpoken(line)) return Notice;
  const ChatMessage* before = row > 0 ? shown.rows[row - 1].line.get() : nullptr;
  return before && IsSpoken(*before) && before->senderID == line.senderID ? FollowOn : Named;
}

float LobbyChat::GetHeightForRow(int row) {
  const int kind = PrefabIndexForRow(row);
  auto& [line, height] = shown.rows[row];
  // Only the height of the text is kept in the row. The space around it is added on each call,
  // because it changes with the next row: a Named text of 40 takes 40 + 44 + 15 = 99 while it is
  // last, and 89 once a FollowOn comes below it.
  if (height < 0) {
    height = kind >= Theirs ? MeasureText(*txtForCalc2, EscapeTags(line->text))
                            : MeasureText(*txtForCalc, GetLineText(*line));
  }
  const bool goesOn = row + 1 < NumberOfRows() && PrefabIndexForRow(row + 1) == FollowOn;
  if (kind == Notice) return std::max(height + 16, 60.0f);
  if (kind == Named) return height + 44 + (goesOn ? 5 : 15);
  if (kind == FollowOn) return height + (goesOn ? 5 : 15);
  return height + 100;
}

void LobbyChat::RefreshCellForRow(int row, Node& cell) {
  if (row >= NumberOfRows()) return;  // the table learns of it at the end of the frame
  const ChatMessage& line = *shown.rows[row].line;
  if (auto* speech = cell.Get<Cell_Speech>()) return speech->Show(line);
  if (auto* ground = cell.Get<Box>()) ground->color = IsMine(line) ? colorMyChat : colorChat;
  if (Label* name = cell.Find<Label>("Name")) {
    name->SetText(GetNameHeader(line, IsOn(TAB_CHANNEL_CLAN), ChatOptions::rankInfo.Get()));
  }
  Label& text = *cell.Find<Label>("Text");
  // A spoken line is set literally, so tags typed by a player appear as letters. Other lines come
  // from GetLineText, whose tags take effect.
  IsSpoken(line) ? text.SetLiteralText(line.text) : text.SetText(GetLineText(line));
}

void LobbyChat::RowClicked(int row) {
  OnChatClick();
  const ChatMessage& line = *shown.rows[row].line;
  if (line.senderID <= 0 || IsMine(line) || IsOn(TAB_CHANNEL_FRIEND)) return;
  // The tab is noted at the click, since the player may have changed it before the reply comes.
  // For a clan member, the clan data in the reply is replaced by what the player's own clan holds
  // on him, if it has any.
  auto reply = [isClan = IsOn(TAB_CHANNEL_CLAN)](network::GetPlayerInfo::Result result) {
    if (const auto& clan = MyPlayer::Get()->Clan(); clan && isClan) {
      auto member = std::ranges::find(clan->players(), result.player().id(), &network::TPlayer::id);
      if (member != clan->players().end() && member->has_clan())
        *result.mutable_player()->mutable_clan() = member->clan();
    }
    ShowPlayerMenu(isClan ? PlayerMenuType::CLAN : PlayerMenuType::FIELD, result.player());
  };
  Load(this, About<network::GetPlayerInfo>(line.senderID), reply);
}

// --- Writing

void LobbyChat::OnInput(bool open) {
  isInput = open;
  if (!open) input->Unfocus();
  input->node->SetActive(open);
  btInput->SetActive(!open);
  if (!IsGM()) input->characterLimit = mostLetters;
  if (open) input->Focus();
}

void LobbyChat::OnChatClick() {
  if (!table->IsDragged()) OnInput(false);
}

bool LobbyChat::OnBack() {
  const bool wasInput = isInput;
  // OnInput clears isInput, so the answer has to be saved before.
  OnInput(false);
  return wasInput;
}

void LobbyChat::OnSubmit() {
  const std::string line(Utility::Trim(input->Value()));
  input->SetSilently("");
  if (isInput) input->Focus();
  // Commands are taken before the throttle is asked, so they don't count as lines and need no
  // joined chat. The field was emptied before this, whatever becomes of the line.
  if (line.empty() || takeChatCommand(line)) return;
  const SendThrottle::Verdict verdict = throttle.Ask(Time().game);
  if (verdict == SendThrottle::Verdict::Wait) GameManager::Get().ShowCenterLabel(L("LobbyChat_Wait"), {1, 0, 0, 1});
  if (verdict != SendThrottle::Verdict::Send || selectedChat->id == 0) return;
  ChatManager::Get().SendMessage(selectedChat->id,
                                 line.find('/') == line.npos ? BadWordFilter::FilterString(line) : line);
}
