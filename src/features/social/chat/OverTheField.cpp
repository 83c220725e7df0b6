// What the chat puts over the field: bubbles over those who speak in the room, and a log of what the player finds.
#include "core/Colors.h"
#include "core/Constants.h"
#include "core/NumberTexts.h"
#include "engine/elements/Rows.h"
#include "engine/elements/Surface.h"
#include "engine/frame/Time.h"
#include "engine/stage/Stage.h"
#include "features/social/chat/ChatManager.h"
#include "items/RewardRules.h"
#include "net/Pushed.h"
#include "shell/Sounds.h"
#include "shell/items/ItemTexts.h"
#include "ui/GlobalData.h"
#include "ui/lists/GameObjectGenerator.h"
#include "ui/popups/PassingNotice.h"
#include "units/body/UnitStarter.h"
#include "world/CoversField.h"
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
  bubble->Find<Label>("Text")->SetLiteralText(line.text);
  StopTweens(bubble);
  bubble->SetActive(true);
  bubble->SetScale(0);
  ScaleTo(bubble, 1, growing).SetEase(Ease::OutCirc);
  ScaleTo(bubble, 0, growing).SetEase(Ease::OutCirc).SetDelay(staying).Then([bubble] { bubble->SetActive(false); });
  PlayFX("Charack_Check");
}

// ---

// What came in lately, in a few lines at the edge. It is silent while somebody speaks there; that the bag is full it
// says afterwards.
class ItemLog : public EventBehaviour {
  FIELDS(EventBehaviour, logTable)
 public:
  void HandleEvent(const GameEvent& event) override;
  void LateUpdate() override;

 private:
  static constexpr int mostLines = 4;

  struct Line {
    Ref<Node> node;
    std::string name;
    int64_t count = 0;
    double shownAt = 0;  // Time().real
  };

  void StandAboveOthers();
  Line& Show(const Picture* icon, const std::string& name, int64_t count, Color color);
  void Praise(Line& line, const ResourceItem& find);
  Line& LineFor(const std::string& name);

  Ref<GameObjectGenerator> logTable;
  std::vector<Line> lines;  // made when the first is needed
  bool warnsOfFullBag = false;
};
REGISTER(ItemLog)

namespace {

// What is worn or called out, of a high grade
bool IsTreasure(const ResourceItem& item) {
  constexpr int rare = 3;
  const bool isPutToUse =
      item.type == ItemType::WEAPON || item.type == ItemType::PET || EquipSlot::GetSlot(int(item.type)) >= 0;
  return isPutToUse && item.grade >= rare;
}

void Dress(Node& line, std::string_view font, float height, bool shines) {
  ReadText(font, line.Find<Label>("Text")->font);
  line.Find("Shine")->SetActive(shines);
  line.SetHeight(height);
  line.LayoutChanged();
}

constexpr float fading = 0.5f;

}  // namespace

void ItemLog::HandleEvent(const GameEvent& event) {
  auto got = Pushed<network::ShowGotItems>(event);
  if (!got || !got->show_log()) return;
  ItemList items = ToPointers(got->items());
  Utility::UpdateAddItems(items);
  for (const ItemPtr& item : items) {
    const ResourceItem* data = GetData(*item);
    if (!data) continue;
    Line& line = Show(data->sprite.Get(), GetName(*item), GetItemCount(*item), Surface::paperLit);
    if (IsTreasure(*data)) Praise(line, *data);
  }
  warnsOfFullBag |= got->inventory_full();
}

void ItemLog::LateUpdate() {
  StandAboveOthers();
  const bool isSilent(GameManager::Get().GetPopup("Popup_UnitDialog"));
  node->opacity = isSilent ? 0 : 1;
  if (isSilent || !std::exchange(warnsOfFullBag, false)) return;
  Show(nullptr, L("ShowLog_InventoryFull"), 0, NamedColor("loss"));
}

// Above notices, and above buttons that some players have there.
void ItemLog::StandAboveOthers() {
  constexpr float gap = 4;
  Column& column = *node->Get<Column>();
  Rect own = node->LocalRect();
  own.height -= column.padding.bottom;
  std::vector<Rect> taken = CoversField::Areas();
  for (const Ref<PassingNotice>& notice : GameManager::Get().GetPopups<PassingNotice>()) {
    if (notice->node->opacity > 0 && notice->contents) taken.push_back(notice->contents->GlobalRect());
  }
  float below = 0;
  for (const Rect& area : taken) {
    const Rect other = SeenFrom(*node, area);
    if (other.Overlaps(own)) below = std::max(below, other.Max().y - own.y + gap);
  }
  if (std::exchange(column.padding.bottom, below) != below) node->LayoutChanged();
}

// More of what a line still tells is added to it.
ItemLog::Line& ItemLog::Show(const Picture* icon, const std::string& name, int64_t count, Color color) {
  constexpr float staying = 2;
  Line& line = LineFor(name);
  line.count += count;
  line.shownAt = Time().real;
  Label& text = *line.node->Find<Label>("Text");
  const std::string amount = line.count > 1 ? Utility::ToUnitString(line.count) + " " : "";
  text.SetText(count > 0 ? L("ShowLog", amount + name) : name);
  text.color = color;
  line.node->Find<Image>("Icon")->SetPicture(icon);
  Dress(*line.node, "tiny", 46, false);
  StopTweens(line.node.Get());
  line.node->SetActive(true);
  line.node->opacity = 1;
  FadeTo(line.node.Get(), 0, fading).SetDelay(staying).Then([faded = line.node] { faded->SetActive(false); });
  return line;
}

void ItemLog::Praise(Line& line, const ResourceItem& find) {
  constexpr float staying = 6;
  Dress(*line.node, "small", 51, true);
  line.node->Find<Label>("Text")->color = GlobalData::Get().GetGradeColor(find.grade).WithAlpha(1);
  line.shownAt += staying;  // others make room first
  StopTweens(line.node.Get());
  FadeTo(line.node.Get(), 0, fading).SetDelay(staying).Then([faded = line.node] { faded->SetActive(false); });
  PlayFX("getReward");
}

ItemLog::Line& ItemLog::LineFor(const std::string& name) {
  if (lines.empty()) {
    logTable->Initialize(mostLines, [this](int, Node& line) {
      line.opacity = 0;
      line.SetActive(false);
      lines.push_back({&line});
    });
  }
  auto shown = std::ranges::find_if(lines, [&](const Line& one) { return one.name == name && one.node->opacity > 0; });
  if (shown != lines.end()) return *shown;
  Line& line = *std::ranges::min_element(lines, {}, &Line::shownAt);
  line.name = name;
  line.count = 0;
  line.node->SetSiblingIndex(-1);
  return line;
}
