#include "features/social/chat/lobby/ChatLines.h"

#include "core/Constants.h"
#include "engine/controls/TouchArea.h"
#include "engine/elements/Plain.h"
#include "engine/text/Markup.h"
#include "features/social/chat/Cell_Speech.h"
#include "features/social/players/Players.h"
#include "net/messages/clans.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"
#include "shell/player/MyPlayer.h"

REGISTER(ChatLines)

void ChatLines::Started() {
  table->Initialize(this);
  EventBehaviour::Started();
}

void ChatLines::Show(ChatPtr given, ChatType ofTab) {
  chat = std::move(given);
  type = ofTab;
  Rebuild();
  table->ScrollsToBottom();
}

void ChatLines::Rebuild() {
  shown.Rebuild(*chat, ChatOptions::systemMessage.Get() && type != ChatType::Direct);
  if (table->node->IsActive()) table->ReloadData();
  Redraw();
}

ChatLine ChatLines::Last() const { return shown.rows.size() == 0 ? nullptr : shown.rows[shown.rows.size() - 1].line; }

void ChatLines::Refresh() {
  if (!table->node->IsActive()) return;
  const bool isAtEnd = !table->IsScrolling();
  table->ReloadData();
  if (isAtEnd) table->ScrollsToBottom();
}

// What is said elsewhere would scroll these.
void ChatLines::HandleEvent(const GameEvent& event) {
  using enum GameEventType;
  const ChatPtr* changed = event.args[0].As<ChatPtr>();
  if (event.type == CHAT_UPDATED && changed && *changed == chat) Rebuild();
  if (event.type == CHAT_MESSAGES_UPDATED && changed && (*changed)->id == chat->id) {
    shown.Append(event.args[1].Share<ChatMessage>());
    Redraw();
  }
  const std::string* said = event.type == SHOW_CENTER_LABEL ? event.args[1].As<std::string>() : nullptr;
  if (!said || said->empty()) return;
  const int kind =
      event.args[0].Number() == CenterLabelType::CHAT_ONLY ? ChatMessageType::WORLD_CHAT_ONLY : ChatMessageType::NOTICE;
  if (shown.AddSystemLine(ChatMessage::OfClient(kind, "", *said, Saturate<uint32_t>(worldClock.ServerTime()))))
    Redraw();
}

// --- Rows

int ChatLines::PrefabIndexForRow(int section, int row) {
  const ChatMessage& line = *shown.rows[row].line;
  if (type == ChatType::Direct) return line.IsMine() ? Mine : Theirs;
  if (!IsSpoken(line)) return Notice;
  const ChatMessage* before = row > 0 ? shown.rows[row - 1].line.get() : nullptr;
  return before && IsSpoken(*before) && before->senderID == line.senderID ? FollowOn : Named;
}

float ChatLines::GetHeightForRow(int section, int row) {
  const int kind = PrefabIndexForRow(0, row);
  auto& [line, height] = shown.rows[row];
  if (height < 0) {
    height = kind >= Theirs ? MeasureText(*txtForCalc2, EscapeTags(line->text))
                            : MeasureText(*txtForCalc, GetLineText(*line));
  }
  const bool goesOn = row + 1 < NumberOfRowsInSection(0) && PrefabIndexForRow(0, row + 1) == FollowOn;
  if (kind == Notice) return std::max(height + 16, 60.0f);
  if (kind == Named) return height + 60 + (goesOn ? 20 : 30);
  if (kind == FollowOn) return height + (goesOn ? 5 : 15);
  return height + 100;
}

void ChatLines::RefreshCellForRow(int section, int row, Node& cell) {
  if (row >= NumberOfRowsInSection(0)) return;  // the table learns of it at the end of the frame
  const ChatMessage& line = *shown.rows[row].line;
  if (auto* speech = cell.Get<Cell_Speech>()) return speech->Show(line);
  cell.Get<TouchArea>()->pressed.Set(this, [this, pressed = shown.rows[row].line] { touched = pressed; });
  if (auto* ground = cell.Get<Box>()) ground->color = line.IsMine() ? colorMyChat : colorChat;
  if (Label* name = cell.Find<Label>("Name")) {
    name->SetText(GetNameHeader(line, type == ChatType::Clan));
  }
  Label& text = *cell.Find<Label>("Text");
  IsSpoken(line) ? text.SetLiteralText(line.text) : text.SetText(GetLineText(line));
}

void ChatLines::RowClicked(int section, int row) {
  tapped();
  if (type == ChatType::Direct || !touched || !touched->IsFromOther()) return;
  auto show = [isClan = type == ChatType::Clan](network::GetPlayerInfo::Result result) {
    if (const auto& clan = MyPlayer::Get()->TClan(); clan && isClan) {
      auto member = std::ranges::find(clan->players(), result.player().id(), &network::TPlayer::id);
      if (member != clan->players().end() && member->has_clan())
        *result.mutable_player()->mutable_clan() = member->clan();
    }
    ShowPlayerMenu(isClan ? PlayerMenuType::CLAN : PlayerMenuType::FIELD, result.player());
  };
  Ask(this, About<network::GetPlayerInfo>(touched->senderID), show);
}
