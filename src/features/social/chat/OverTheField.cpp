// What the chat puts over the field: bubbles over those who speak in the room, and a log of what the player finds.
#include "core/ShortAmount.h"
#include "features/social/chat/ChatManager.h"
#include "items/RewardRules.h"
#include "shell/items/ItemTexts.h"
#include "ui/lists/GameObjectGenerator.h"
#include "units/body/UnitStarter.h"
#include "world/GameContainer.h"

class SpeechBubbles : public EventBehaviour {
  FIELDS(EventBehaviour)
 public:
  void HandleEvent(const GameEvent& event) override {
    const ChatPtr* chat = event.type == GameEventType::CHAT_MESSAGES_UPDATED ? event.args[0].As<ChatPtr>() : nullptr;
    if (chat && (*chat)->type == ChatType::Room) Show(*event.args[1].As<ChatMessage>());
  }

 private:
  static void Show(const ChatMessage& line);
};
REGISTER(SpeechBubbles)

void SpeechBubbles::Show(const ChatMessage& line) {
  constexpr float growing = 0.3f, staying = 5;
  GameContainer* field = GameContainer::Get();
  MovableUnit* unit = field && line.senderID != 0 ? field->GetUnitByPlayerID(line.senderID) : nullptr;
  if (!unit || !unit->starter) return;
  const UnitStarter& above = *unit->starter;
  Node* bubble = above.canvasAlwaysOn->Find("SpeechBubble");
  if (!bubble) bubble = Instantiate("SpeechBubble", above.canvasAlwaysOn.Get());
  bubble->SetY(above.canvasUI->IsActiveSelf() ? above.canvasUI->Height() : 0);  // over its name
  bubble->Find<Label>("Text")->SetLiteralText(line.text);
  StopTweens(bubble);
  bubble->SetActive(true);
  bubble->SetScale(0);
  ScaleTo(bubble, 1, growing).SetEase(Ease::OutCirc);
  ScaleTo(bubble, 0, growing).SetEase(Ease::OutCirc).SetDelay(staying).Then([bubble] { bubble->SetActive(false); });
  GameManager::Get().PlayFX("Charack_Check");
}

// ---

class ItemLog : public EventBehaviour {
  FIELDS(EventBehaviour, logTable)
 public:
  void HandleEvent(const GameEvent& event) override;

 private:
  static constexpr int MAX_LOG = 16;

  void ShowLog(ItemList items, bool inventoryFull);
  void ShowLog(const std::string& message, Color color);

  Ref<GameObjectGenerator> logTable;
  std::vector<Ref<Node>> logLines;  // made when the first is needed, and used in turn
  size_t next = 0;
};
REGISTER(ItemLog)

void ItemLog::HandleEvent(const GameEvent& event) {
  auto* packet = event.type == GameEventType::SOCKET_GOT_PACKET ? event.args[0].As<network::Packet>() : nullptr;
  if (!packet || packet->type() != network::Packet::ShowGotItems) return;
  auto got = Utility::Get<network::ShowGotItems>(*packet);
  if (got.show_log()) ShowLog(ToPointers(got.items()), got.inventory_full());
}

void ItemLog::ShowLog(ItemList items, bool inventoryFull) {
  Utility::UpdateAddItems(items);
  for (const ItemPtr& item : items) {
    if (!GetData(*item)) continue;
    std::string count = GetItemCount(*item) < 2 ? "" : LongAmount(GetItemCount(*item)) + " ";
    ShowLog(L("ShowLog", count + GetName(*item)), {1, 0.92f, 0.016f, 0.7f});
  }
  if (inventoryFull) ShowLog(L("ShowLog_InventoryFull"), {1, 0, 0, 0.7f});
}

void ItemLog::ShowLog(const std::string& message, Color color) {
  constexpr float staying = 2, fading = 0.5f;
  if (logLines.empty()) {
    logTable->Initialize(MAX_LOG, [this](int, Node& line) {
      line.opacity = 0;
      logLines.push_back(&line);
    });
  }
  Node* line = logLines[next++ % MAX_LOG].Get();
  line->Find<Label>("Text")->SetText(message);
  line->Find<Label>("Text")->color = color;
  StopTweens(line);
  line->opacity = 1;
  FadeTo(line, 0, fading).SetDelay(staying);
  line->SetSiblingIndex(-1);
}
