#include "items/tooltip/Popup_ItemTooltip.h"

#include <algorithm>

#include "core/Parse.h"
#include "core/TimeTexts.h"
#include "data/ResourceBuff.h"
#include "data/ResourceItem.h"
#include "engine/input/Input.h"
#include "items/tooltip/Explanations.h"
#include "net/messages/items.pb.h"
#include "net/messages/units.pb.h"
#include "shell/Ask.h"
#include "shell/items/ItemScreens.h"
#include "shell/items/ItemTexts.h"

REGISTER(Popup_ItemTooltip)

const bool explainsBuffs = showBuffTooltip.Fill([](auto& buff) { Popup_ItemTooltip::Show(buff); });

constexpr Vec2 aboveFinger{0, 10};
constexpr float widestPlate = 960;

static network::TItem ItemOfKind(int dataID) {
  network::TItem item;
  item.set_data_id(dataID);
  return item;
}

// Of a side of the screen that begins at `start`, a twentieth at either end stays free of what reaches so far before
// and after its place.
static float KeepInside(float wanted, float start, float length, float before, float after) {
  const float least = start + 0.05f * length + before, most = start + 0.9525f * length - after;
  if (most < least) return (least + most) / 2;  // it takes more room than that
  return wanted < least ? least : std::min(wanted, most);
}

// Where a text of too many lines goes on in a second column: at the end of a line, or of the text.
static size_t HalfOf(std::string_view text) {
  constexpr int most = 16;
  const int lines = int(std::ranges::count(text, '\n')) + 1;
  if (lines <= most) return text.size();
  size_t end = 0;
  for (int line = 0; line < (lines + 1) / 2; line++) end = text.find('\n', end) + 1;
  return end - 1;
}

// --- Opening

auto Popup_ItemTooltip::Show(const network::TItem& item, Point mousePt, Point canvasPt, Type, const Callback&,
                             TooltipBackgroundType bgImageType) -> Opened {
  Opened opened = Open(mousePt, canvasPt);
  opened->background->SetLook(NameOf(bgImageType));
  opened->ShowItem(item);
  return opened;
}

auto Popup_ItemTooltip::Show(int itemID, Point mousePt, Point canvasPt, Type type, const Callback& callback,
                             TooltipBackgroundType bgImageType) -> Opened {
  return Show(ItemOfKind(itemID), mousePt, canvasPt, type, callback, bgImageType);
}

auto Popup_ItemTooltip::Show(const network::TBuff& buff, Point mousePt, Point canvasPt, Type, const Callback&)
    -> Opened {
  Opened opened = Open(mousePt, canvasPt);
  opened->ShowBuff(buff);
  return opened;
}

auto Popup_ItemTooltip::Show(std::string_view name, std::string_view desc, const std::vector<ItemTooltip_Cell>& cells,
                             Point mousePt) -> Opened {
  Opened opened = Open(mousePt, {});
  opened->ShowWords(name, desc);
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

auto Popup_ItemTooltip::Open(Point mousePt, Point canvasPt) -> Opened {
  Opened opened = GameManager::Get().ShowPopup<Popup_ItemTooltip>();
  if (mousePt)
    opened->place = *mousePt + aboveFinger;
  else if (canvasPt)
    opened->place = *canvasPt;
  return opened;
}

void Popup_ItemTooltip::Created() {
  UIPopup::Created();
  GameManager::Get().HideAllPopupByType<Popup_ItemTooltip>(this);
  place = PointerInCanvas() + aboveFinger;
  Run(Relayout());
}

// Its size is known a frame later, that of a screen that was turned after two.
Routine Popup_ItemTooltip::Relayout(int frames) {
  background->node->opacity = 0;
  co_await Frames(frames);
  background->node->opacity = 1;
  Place();
}

void Popup_ItemTooltip::Place() {
  const Rect screen = node->GlobalRect(), plate = background->node->GlobalRect();
  const Vec2 now = background->node->GlobalPosition();
  background->node->SetGlobalPosition(
      {KeepInside(place.x, screen.x, screen.width, now.x - plate.x, plate.Max().x - now.x),
       KeepInside(place.y, screen.y, screen.height, now.y - plate.y, plate.Max().y - now.y)});
}

void Popup_ItemTooltip::Update() {
  if (buffEnd) ShowTimeLeft();
  HideIfClickedOutside(*background->node);
}

// --- What it says

void Popup_ItemTooltip::ShowItem(const network::TItem& item) {
  const ResourceItem* data = GetData(item);
  if (!data) return Hide();
  itemID = item.id();
  itemName = GetName(item);
  ShowWords(data->name, GetTooltipText(item));
}

void Popup_ItemTooltip::ShowBuff(const network::TBuff& buff) {
  const ResourceBuff* data = GetData(buff);
  if (!data) return Hide();
  ShowWords(GetBuffTitle(buff), Utility::SFormat(data->desc, buff.stack()));
  buffEnd = {edgeClock, buff.until_at()};
}

void Popup_ItemTooltip::ShowTimeLeft() {
  const int seconds = Saturate<int>(buffEnd.Left());
  txtDesc->SetText(seconds > 0 ? Utility::BeautyTimeHHMMSS(seconds, 2) : "");
}

void Popup_ItemTooltip::ShowWords(std::string_view name, std::string_view desc) {
  txtName->SetText(name);
  const size_t half = HalfOf(desc);
  txtDesc->SetText(desc.substr(0, half));
  txtRest->SetText(half < desc.size() ? desc.substr(half + 1) : "");
  if (half < desc.size()) background->node->SetWidth(widestPlate);
}

void Popup_ItemTooltip::OnUse() {
  PlayClick();
  if (itemID)
    Confirm(nullptr, L("Alert_UseItem", itemName),
            [id = itemID] { UseCashItem(nullptr, id, {.param1 = 0, .param2 = 0, .targetItemID = 0}); });
  Hide();
}
