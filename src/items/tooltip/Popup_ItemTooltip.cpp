#include "items/tooltip/Popup_ItemTooltip.h"

#include "core/Parse.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "engine/input/Input.h"
#include "engine/stage/Stage.h"
#include "items/tooltip/Explanations.h"
#include "net/messages/units.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemScreens.h"
#include "shell/items/ItemTexts.h"
#include "shell/player/MyPlayer.h"
#include "ui/Nodes.h"
#include "ui/texts/GameTexts.h"

REGISTER(Popup_ItemTooltip)

namespace {

const bool explainsBuffs = (showBuffTooltip = [](const network::TBuff& buff) { Popup_ItemTooltip::Show(buff); }, true);

network::TItem ItemOfKind(int dataID) {
  network::TItem item;
  item.set_data_id(dataID);
  return item;
}

// The button under the finger, else the finger's own place.
Rect PressedArea() {
  Node* touched = Touches().empty() ? nullptr : Touches()[0].touched.Get();
  if (const Button* button = touched ? touched->GetInParents<Button>() : nullptr) return button->node->GlobalRect();
  return {PointerInCanvas().x, PointerInCanvas().y, 0, 0};
}

}  // namespace

// --- Opening

auto Popup_ItemTooltip::Show(const network::TItem& item, const Node* target) -> Opened {
  Opened opened = Open(target);
  opened->ShowItem(item);
  return opened;
}

auto Popup_ItemTooltip::Show(int itemID, const Node* target) -> Opened { return Show(ItemOfKind(itemID), target); }

auto Popup_ItemTooltip::Show(const network::TBuff& buff, const Node* target) -> Opened {
  Opened opened = Open(target);
  opened->ShowBuff(buff);
  return opened;
}

auto Popup_ItemTooltip::Show(std::string_view name, std::string_view desc, const std::vector<ItemTooltip_Cell>& cells,
                             const Node* target) -> Opened {
  Opened opened = Open(target);
  opened->ShowWords(name, desc, !cells.empty());
  opened->panelCells->SetActive(!cells.empty());
  for (const ItemTooltip_Cell& cell : cells) {
    Node* copy = opened->goCell->Clone();
    copy->Find<Image>("Picture")->SetPicture(cell.sprite);
    copy->Find<Label>("Caption")->SetText(cell.text);
  }
  if (name.empty() && desc.empty()) opened->Hide();
  return opened;
}

void Popup_ItemTooltip::InitializeUsingToken(const std::vector<std::string>& tokens) {
  ShowItem(ItemOfKind(Utility::TryParse<int>(Utility::GetSafe(tokens, 0)).value_or(0)));
}

auto Popup_ItemTooltip::Open(const Node* target) -> Opened {
  Opened opened = GameManager::Get().ShowPopup<Popup_ItemTooltip>();
  if (target) opened->PointAt(target);
  return opened;
}

void Popup_ItemTooltip::Created() {
  UIPopup::Created();
  GameManager::Get().HideAllPopupByType<Popup_ItemTooltip>(this);
  PointAt(nullptr);
}

void Popup_ItemTooltip::PointAt(const Node* target) {
  const Rect pressed = target ? target->GlobalRect() : PressedArea();
  goSpot->SetSize(SeenFrom(*node, pressed).Size());
  goSpot->SetGlobalPosition(pressed.Center());
  Place();
}

// The kit's tooltip finds its height by itself. Sideways it keeps a twentieth of the screen free.
void Popup_ItemTooltip::Place() {
  const Rect area = SeenFrom(*node, goSpot->GlobalRect()), screen = SeenFrom(*node, TheScreen().SafeArea());
  float leeway = std::max(0.45f * screen.width - tooltip->node->Width() / 2, 0.0f);
  tooltip->node->SetX(std::clamp(area.Center().x - screen.Center().x, -leeway, leeway));
}

void Popup_ItemTooltip::SetBackground(TooltipBackgroundType type) {
  background->SetLook(NameOf(type));
  tooltip->arrow->SetActive(type == TooltipBackgroundType::BLACK);
}

void Popup_ItemTooltip::Update() {
  if (buffEnd > 0) ShowTimeLeft();
  HideIfClickedOutside(*tooltip->node);
}

// --- What it says

void Popup_ItemTooltip::ShowItem(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return Hide();
  itemID = item.id();
  itemName = GetName(item);

  cellItem->node->SetActive(true);
  cellItem->Refresh(data);
  std::string kind = L(data->type);
  txtKind->SetText(data->grade > 0 ? Utility::ToGradeText(data->grade, false) + " · " + kind : kind);
  if (Tag element = Utility::GetElementTag(*data); element != Tag::UNKNOWN) {
    txtNote->SetText(Utility::ElementStatToSpriteString(element) + " " + L(NameOf(element)));
  }

  std::vector<EffectBlock> effects = GetEffectBlocks(item);
  ShowEffects(effects);
  ShowWords(data->grade > 0 ? Utility::ToGradeColoring(data->name, data->grade) : data->name, GetTooltipDesc(item),
            !effects.empty());
}

void Popup_ItemTooltip::ShowEffects(const std::vector<EffectBlock>& blocks) {
  for (const EffectBlock& block : blocks) {
    Node* effect = goEffect->Clone();
    effect->Find<Label>("Heading")->SetText(block.title);
    for (auto& [name, value] : block.lines) {
      Node* line = effect->Find("Line")->Clone();
      line->Find<Label>("Stat")->SetText(name);
      line->Find<Label>("Value")->SetText(value);
    }
  }
}

void Popup_ItemTooltip::ShowBuff(const network::TBuff& buff) {
  const ResourceBuff* data = GetData(buff);
  if (!data) return Hide();
  goSign->SetActive(true);
  imgSign->SetPicture(data->sprite.Get());
  ShowWords(GetBuffTitle(buff), Utility::SFormat(data->desc, buff.stack()));
  buffEnd = buff.until_at();
  ShowTimeLeft();
}

void Popup_ItemTooltip::ShowTimeLeft() {
  int seconds = Saturate<int>(buffEnd - worldClock.Time());
  txtKind->SetText(seconds > 0 ? L("TimeLeft_F", Utility::BeautyTimeHHMMSS(seconds, 2)) : "");
}

void Popup_ItemTooltip::ShowWords(std::string_view name, std::string_view desc, bool hasMore) {
  txtName->SetText(name);
  txtDesc->SetText(desc);
  goHead->SetActive(!name.empty());
  goDivider->SetActive(!name.empty() && (hasMore || !desc.empty()));
}

void Popup_ItemTooltip::OnUse() {
  PlayClick();
  if (itemID)
    Confirm(nullptr, L("Alert_UseItem", itemName),
            [id = itemID] { Use(nullptr, {.itemID = id, .param1 = 0, .param2 = 0, .targetID = 0}); });
  Hide();
}
