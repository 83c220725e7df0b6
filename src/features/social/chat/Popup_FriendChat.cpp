// The chat with one friend, on a screen of its own.
#include "core/Constants.h"
#include "core/Parse.h"
#include "core/TimeTexts.h"
#include "data/BadWordFilter.h"
#include "engine/controls/TextInput.h"
#include "engine/input/Input.h"
#include "engine/text/Markup.h"
#include "features/social/chat/Cell_Speech.h"
#include "features/social/chat/ChatRules.h"
#include "features/social/players/Players.h"
#include "items/cells/Cell_Player.h"
#include "net/StatusCode.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "ui/lists/UITableView.h"
#include "ui/texts/GameTexts.h"

// Shows the chat with one friend in a popup and holds the cell and the text measuring that the
// lobby's chat shares. Initialize names the friend and asks to join, and Joined stores the chat.
// From then on each event about this chat redraws it, with Refresh copying its normal lines for
// the table. While the popup is open its chat may be the selected one in ChatManager, so the id
// selected before is kept and put back on hiding.
REGISTER(Cell_Speech)

void Cell_Speech::Show(const ChatMessage& line) {
  txtBody->SetLiteralText(line.text);
  // A time of 0 means that none is known, and the label stays empty.
  txtCreatedAt->SetText(line.createdAt ? Utility::ToPrettyFormatAgo(int64_t(worldClock.ServerTime()) - line.createdAt)
                                       : "");
}

// Lays the text out at the wanted width of a label kept for this, so the result fits only a cell
// whose label is as wide and has the same font. Tags take effect here: what a player has written
// must be escaped first, as the callers do.
float MeasureText(Label& txtForCalc, std::string_view text) {
  txtForCalc.SetText(std::string(text) + "<b></b>");  // words are never the key of a text
  return std::floor(txtForCalc.WishHeight(txtForCalc.node->WantedSize().x).preferred);
}

class Popup_FriendChat : public UIPopup, public UIAdvancedTableViewDelegate {
  FIELDS(UIPopup, cellPlayer, txtOnline, table, txtChat, input, goKeyboard)
  ACTIONS(OnSubmit, OnChatClick)
 public:
  void Initialize(const network::TPlayer& player) {
    targetID = player.id();
    cellPlayer->Refresh(player.public_());
    txtOnline->SetText(Utility::GetPlayerOnlineText(player.public_()));
    const int64_t lastSelectedChat = ChatManager::Get().selectedChatID;
    onHide.Add(this, [lastSelectedChat] { ChatManager::Get().selectedChatID = lastSelectedChat; });
    // The reply can come after the popup was closed. The chat is not shown then, and the former
    // selection is written once more, since onHide may have run long before.
    auto joined = [this, lastSelectedChat](const ChatPtr& one) {
      if (IsOpen()) return Joined(one);
      ChatManager::Get().selectedChatID = lastSelectedChat;
    };
    ChatManager::Get().RequestJoinTargetChat(targetID, {this, joined}, WithLoading);
  }

  void InitializeUsingToken(const std::vector<std::string>& tokens) override {
    // A token that is no number becomes -1. If no friend is found, targetID stays 0 and Started
    // hides the popup.
    if (PlayerPtr known = FriendManager::Get().friends.Find(Utility::TryParse<int64_t>(At(tokens, 0)).value_or(-1)))
      Initialize(*known);
  }

  void Started() override {
    if (targetID == 0) return Hide();
    table->Initialize(this);
    UIPopup::Started();
  }

  void Refresh() override {
    lines.clear();
    if (!chat) return;
    std::ranges::copy_if(chat->messages, std::back_inserter(lines),
                         [](const ChatLine& line) { return line->type == ChatMessageType::NORMAL; });
    // Forgets the heights of lines that have dropped out at the top. If the first line left has id
    // 40, all below 40 go; this relies on ids that rise from line to line.
    if (!lines.empty()) heights.erase(heights.begin(), heights.lower_bound(lines[0]->id));
    table->ReloadData();
    if (!table->IsDragging()) table->ScrollsToBottom();
  }

  // A line of another chat would scroll this one.
  void HandleEvent(const GameEvent& event) override {
    using enum GameEventType;
    const bool isOfChat = event.type == CHAT_MESSAGES_UPDATED || event.type == CHAT_UPDATED;
    const ChatPtr* updated = isOfChat ? event.args[0].As<ChatPtr>() : nullptr;
    if (updated && chat && (*updated)->id == chat->id) Redraw();
  }

  // Makes room for the keyboard
  void LateUpdate() override {
    constexpr float belowField = 150;  // of the window
    // A keyboard of 600 needs 450 more room; one of up to 150 needs none.
    float covered = std::max(ScreenKeyboardHeight() - belowField, 0.0f);
    if (std::abs(goKeyboard->WantedSize().y - covered) > 0.01f) goKeyboard->SetHeight(covered);
  }

 private:
  void Joined(const ChatPtr& joined) {
    if (!joined) return Hide();
    chat = joined;
    chat->ReadLatest();
    Redraw();
  }

  void OnSubmit() {
    if (!chat) return;
    // Tested before the field is emptied, so the text stays when the other is no longer a friend.
    // A line sent less than leastGap after the last one is dropped after the emptying and is gone.
    if (!FriendManager::Get().IsFriend(chat->GetTargetID())) {
      return Utility::ToToast(std::to_string(StatusCode::NOT_FRIEND));
    }
    const std::string text(Utility::Trim(input->Value()));
    input->SetSilently("");
    if (text.empty() || worldClock.ServerTime() < blockSubmitUntilAt) return;
    blockSubmitUntilAt = worldClock.ServerTime() + SendThrottle::leastGap;
    network::WriteChat line;
    line.set_chat_id(chat->id);
    line.mutable_message()->set_id(0);  // servers read no line without this and the next two
    line.mutable_message()->set_sender_id(0);
    line.mutable_message()->set_created_at(0);
    line.mutable_message()->set_text(BadWordFilter::FilterString(text));
    line.mutable_message()->set_type(ChatMessageType::NORMAL);
    line.mutable_message()->set_param1(0);
    WorldClient::Get().SendPacket(line);
  }

  void OnChatClick() {
    if (!table->IsDragging()) input->Unfocus();
  }

  int NumberOfRowsInSection(int section) override { return int(lines.size()); }
  int PrefabIndexForRow(int section, int row) override { return At(lines, row)->IsMine() ? 0 : 1; }

  float GetHeightForRow(int section, int row) override {
    constexpr float least = 50, around = 120;
    const ChatMessage& line = *At(lines, row);
    // Each line is measured once, by its id. A text of 20 is raised to 50 and gives 170 with the
    // space around it; one of 80 gives 200.
    auto [height, isNew] = heights.try_emplace(line.id);
    if (isNew) height->second = std::max(MeasureText(*txtChat, EscapeTags(line.text)), least) + around;
    return height->second;
  }

  void RefreshCellForRow(int section, int row, Node& cell) override { cell.Get<Cell_Speech>()->Show(*At(lines, row)); }

  Ref<Cell_Player> cellPlayer;
  Ref<Label> txtOnline, txtChat;
  Ref<UITableView> table;
  Ref<TextInput> input;
  Ref<Node> goKeyboard;  // the room that the keyboard takes

  int64_t targetID = 0;
  ChatPtr chat;  // null until it is joined
  std::vector<ChatLine> lines;
  std::map<int64_t, float> heights;  // by line
  double blockSubmitUntilAt = 0;
};
REGISTER(Popup_FriendChat)

void ShowFriendChat(const network::TPlayer& player) {
  // An open popup of this kind is hidden before the next one notes the selected chat, as each
  // writes back on hiding what it found.
  GameManager::Get().HideAllPopupByType<Popup_FriendChat>();
  GameManager::Get().ShowPopup<Popup_FriendChat>()->Initialize(player);
}
