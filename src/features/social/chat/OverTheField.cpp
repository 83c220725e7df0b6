// What the chat puts over the field: bubbles over those who speak in the room, and a log of what the player finds.
#include "core/Colors.h"
#include "core/NumberTexts.h"
#include "engine/stage/Stage.h"
#include "features/social/chat/ChatManager.h"
#include "items/RewardRules.h"
#include "net/Pushed.h"
#include "net/messages/progress.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Sounds.h"
#include "shell/items/ItemTexts.h"
#include "ui/lists/GameObjectGenerator.h"
#include "units/body/UnitStarter.h"
#include "world/CoversField.h"
#include "world/GameContainer.h"

// Stands over who speaks, and beside what the display has there.
class KeepsClear : public Component {
 public:
  // Set by SpeechBubbles when a line is shown, and applied anew in every frame.
  float height = 0;

  void LateUpdate() override {
    // Goes back to the usual place first. The shift at the end is added to the position, so
    // without this the shifts of earlier frames would pile up.
    node->SetPosition({0, height});
    const Rect world = node->GlobalRect(), usual = Rect::Between(ToCanvas(world.Min()), ToCanvas(world.Max()));
    Rect free = usual;
    const Rect screen = TheScreen().SafeArea();
    if (screen.Contains(usual.At({0.5f, 0}))) {  // who has left the screen takes his words along
      // On a screen from -500 to 500, words 200 wide at 400 are moved to 300. The left edge is
      // applied last and wins if they are wider than the screen.
      free.x = std::max(std::min(free.x, screen.Max().x - free.width), screen.x);
    }
    for (const Rect& area : CoversField::Areas()) {
      // Each area is tested against the words where the areas before it have put them.
      if (area.Overlaps(free)) MoveAside(free, area);
    }
    node->SetGlobalPosition(node->GlobalPosition() + ToWorld(free.Min()) - ToWorld(usual.Min()));
  }

 private:
  // Towards the middle of the screen, the shorter way
  static void MoveAside(Rect& words, const Rect& area) {
    constexpr float gap = 8;
    // With an area of x 100 to 300 and y 200 to 400, and words of x 80 to 180 and y 180 to 240,
    // aside is 100 - 8 - 180 = -88 and up is 200 - 8 - 240 = -48. The shorter way wins, and y
    // changes by -48.
    const float aside = area.Center().x < 0 ? area.Max().x + gap - words.x : area.x - gap - words.Max().x;
    const float up = area.Center().y < 0 ? area.Max().y + gap - words.y : area.y - gap - words.Max().y;
    std::abs(aside) < std::abs(up) ? words.x += aside : words.y += up;
  }
};
REGISTER(KeepsClear)

class SpeechBubbles : public EventBehaviour {
  FIELDS(EventBehaviour)
 public:
  void HandleEvent(const GameEvent& event) override {
    const ChatPtr* chat = event.type == GameEventType::CHAT_MESSAGES_UPDATED ? event.args[0].As<ChatPtr>() : nullptr;
    if (chat && (*chat)->data->room_id() != 0) Show(*event.args[1].As<ChatMessage>());
  }

 private:
  static void Show(const ChatMessage& line) {
    constexpr float growing = 0.3f, staying = 5;
    GameContainer* field = GameContainer::Get();
    MovableUnit* unit = field && line.senderID != 0 ? field->GetUnitByPlayerID(line.senderID) : nullptr;
    // The speaker may have no unit on this field, or one without a starter; his line then gets no
    // bubble.
    if (!unit || !unit->starter) return;
    const UnitStarter& above = *unit->starter;
    Node* bubble = above.canvasAlwaysOn->Find("SpeechBubble");
    if (!bubble) bubble = Instantiate("SpeechBubble", above.canvasAlwaysOn.Get());
    bubble->Find<Label>("Text")->SetLiteralText(line.text);
    bubble->Get<KeepsClear>()->height = above.canvasUI->IsActiveSelf() ? above.canvasUI->Height() : 0;  // over the name
    // The line before may still have its shrinking scheduled. If a second line comes after 4
    // seconds, that tween would close the bubble a second later instead of giving the new words
    // their full 5.
    StopTweens(bubble);
    bubble->SetActive(true);
    bubble->SetScale(0);
    ScaleTo(bubble, 1, growing).SetEase(Ease::OutCirc);
    ScaleTo(bubble, 0, growing).SetEase(Ease::OutCirc).SetDelay(staying).Then([bubble] { bubble->SetActive(false); });
    PlayFX("Charack_Check", *bubble);
  }
};
REGISTER(SpeechBubbles)

// ---

// What came in lately, line by line
class ItemLog : public EventBehaviour {
  FIELDS(EventBehaviour, logTable)
 public:
  void HandleEvent(const GameEvent& event) override {
    if (auto got = Pushed<network::ShowGotItems>(event); got && got->show_log()) {
      ShowLog(ToPointers(got->items()), got->inventory_full());
    }
  }

  void ShowLog(ItemList items, bool inventoryFull) {
    Utility::UpdateAddItems(items);
    for (const ItemPtr& item : items) {
      if (!GetData(*item)) continue;
      // A single item is logged by its name alone; from 2 on the number stands before it.
      const int64_t count = GetItemCount(*item);
      ShowLog(L("ShowLog", (count < 2 ? "" : Utility::ToUnitString(count)) + " " + GetName(*item)),
              NamedColor("yellow"));
    }
    if (inventoryFull) ShowLog(L("ShowLog_InventoryFull"), NamedColor("red"));
  }

  // The 16 labels are used in turn: `next` goes from 15 back to 0, so the seventeenth message
  // takes over the label of the first, whether or not that has faded. Its tweens are stopped for
  // this, or the old fade would hide the new text.
  void ShowLog(std::string_view message, Color color) {
    constexpr int count = 16;
    constexpr float staying = 2, fading = 0.5f;
    if (lines.empty()) {
      logTable->Initialize(count, [this](int, Node& line) {
        line.opacity = 0;
        lines.push_back(line.Get<Label>());
      });
    }
    Label& line = *lines[next];
    next = (next + 1) % lines.size();
    line.SetText(message);
    line.color = color.WithAlpha(0.7f);
    StopTweens(line.node);
    line.node->opacity = 1;
    FadeTo(line.node, 0, fading).SetDelay(staying);
    line.node->SetSiblingIndex(-1);
  }

 private:
  Ref<GameObjectGenerator> logTable;
  std::vector<Ref<Label>> lines;  // made when the first is needed
  size_t next = 0;                // of them
};
REGISTER(ItemLog)
