/*
 * Opens an alert from its screen file and fills it in through setters that return the alert, so
 * that more of them can follow Show. Both answers, a cancel and the end of the countdown meet in
 * Answer, which calls the common callback, then the one for that answer, and hides the alert.
 * Descriptions go through ShowSections, where a text can also rename the buttons. Prices in coins,
 * rubies or another currency go through ShowPrice, which switches to the buttons of a purchase.
 */
#include "ui/popups/Popup_Alert.h"

#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "data/ResourceItem.h"
#include "net/messages/items.pb.h"
#include "rules/Items.h"
#include "ui/GlobalData.h"
#include "ui/Nodes.h"
#include "ui/SizeLimit.h"
#include "ui/texts/GameTexts.h"

REGISTER(Popup_Alert)

// A question may bring its answer along: "Leave the clan?<yes=Leave>" is answered by Leave or Cancel, not Yes or No.
static std::string TakeAnswer(std::string& question) {
  constexpr std::string_view tag = "<yes=";
  const size_t start = question.find(tag);
  // Without a tag, start is npos and a search from there finds nothing, so the next line covers a
  // missing tag as well as an unclosed one.
  const size_t end = question.find('>', start);
  if (start == question.npos || end == question.npos) return "";
  // For "Leave the clan?<yes=Leave>" start is 15 and end is 25: the answer is the 5 characters
  // from 20 on, and the erase takes 11 from 15 on. An empty "<yes=>" is cut out too, but the
  // buttons keep their words.
  std::string answer = question.substr(start + tag.size(), end - start - tag.size());
  question.erase(start, end + 1 - start);
  return answer;
}

Ref<Popup_Alert> Popup_Alert::Show(Object* owner, Type type, std::string_view text, Callback callback) {
  return Open("Popup_Alert", owner, type, text, std::move(callback));
}

Ref<Popup_Alert> Popup_Alert::Open(std::string_view file, Object* owner, Type type, std::string_view text,
                                   Callback callback) {
  // If the screen that opens is not an alert, the cast gives null: nothing is initialized and the
  // caller gets an empty Ref.
  Ref<Popup_Alert> alert = dynamic_cast<Popup_Alert*>(PopupHost::Get().ShowPopup(file).Get());
  if (alert) alert->Initialize(owner, type, text, std::move(callback));
  return alert;
}

void Popup_Alert::Created() {
  UIPopup::Created();
  // It starts as a plain message. The price and the items stay hidden until SetPriceText or
  // SetItems turns them on.
  SetButtonType(Type::OK);
  btCurrency->node->SetActive(false);
  panelItems->SetActive(false);
}

void Popup_Alert::Initialize(Object* owner, Type type, std::string_view text, Callback callback,
                             const AlertOptions& options) {
  SetDesc(text);
  SetButtonType(type);
  // A ruby price of 0 or more goes before the one in coins. Show passes no options, so the real
  // price of a purchase has to be set after it.
  if (type == Type::YES_BUY_NO) options.cashPrice < 0 ? SetBuyInfo(options.price) : SetCashBuyInfo(options.cashPrice);
  SetCallback(owner, std::move(callback));
  SetTitle(L("Alert"));
  if (options.timer > 0) Run(CountDown(options.timer));
}

Routine Popup_Alert::CountDown(float seconds) {
  // From 3 the title shows 3, 2 and 1, a second each, and then the answer is NO. The title is
  // written anew each time, so one set by a caller does not last while this runs.
  for (; seconds > 0.5f; seconds--) {
    SetTitle(Utility::SFormat("{0} ({1})", L("Alert"), int(seconds)));
    co_await Seconds(1);
  }
  OnNo();
}

// --- Answers

void Popup_Alert::Answer(CallBackIndex answer) {
  PlayClick();
  // The exchange empties the callback before it runs, so a second press, or an answer given from
  // inside it, cannot call it again. Both callbacks run before the alert is hidden.
  if (auto call = std::exchange(both.call, {})) Guard(TypeName(), "an answer", [&] { call(answer); });
  // The answer is the index into an array of two, so OK and NO have to stay within 0 and 1.
  if (auto call = std::exchange(only[answer].call, {})) Guard(TypeName(), "an answer", call);
  Hide();
}

Popup_Alert& Popup_Alert::SetCallback(Object* owner, Callback callback) {
  both = {Keep(owner), std::move(callback)};
  return *this;
}

Popup_Alert& Popup_Alert::SetOkCallback(Object* owner, std::function<void()> callback) {
  only[OK] = {Keep(owner), std::move(callback)};
  return *this;
}

Popup_Alert& Popup_Alert::SetNoCallback(Object* owner, std::function<void()> callback) {
  only[NO] = {Keep(owner), std::move(callback)};
  return *this;
}

Popup_Alert& Popup_Alert::SetButtonType(Type type) {
  btOK->node->SetActive(type == Type::OK);
  btYes->node->SetActive(type == Type::YES_NO);
  btYesBuy->node->SetActive(type == Type::YES_BUY_NO);
  btYesShop->node->SetActive(type == Type::YES_SHOP_NO);
  btNo->node->SetActive(type != Type::OK);
  // The word stays when the type changes later, as nothing here puts the former one back.
  if (type == Type::YES_BUY_NO || type == Type::YES_SHOP_NO) btNo->node->Find<Label>("Label")->SetText(L("Cancel"));
  return *this;
}

Popup_Alert& Popup_Alert::ShowButtons(bool show) {
  goButtons->SetActive(show);
  return *this;
}

// --- Words

Popup_Alert& Popup_Alert::SetTitle(std::string_view title) {
  txtTitle->SetText(title);
  return *this;
}

Popup_Alert& Popup_Alert::SetDescriptions(const std::vector<std::string>& texts) {
  std::vector<Section> sections;
  for (const std::string& text : texts) sections.push_back({"", text});
  // Headings are left empty on purpose here, so only the texts decide whether the panel shows. The
  // other overload wants both parts of each section.
  ShowSections(sections, std::ranges::none_of(texts, &std::string::empty));
  return *this;
}

Popup_Alert& Popup_Alert::SetDescriptions(const std::vector<Section>& sections) {
  auto isPart = [](const Section& section) { return section.first.empty() || section.second.empty(); };
  ShowSections(sections, std::ranges::none_of(sections, isPart));
  return *this;
}

void Popup_Alert::ShowSections(const std::vector<Section>& sections, bool areWhole) {
  // One incomplete entry hides the whole panel, and so does an empty list. An alert opened without
  // a text starts this way.
  panelDesc->SetActive(areWhole && !sections.empty());
  constexpr int lines = 5;  // so many are a list, which one reads from its left edge
  for (auto& [block, index, section] : Utility::GetRecycleChildren(goDesc.Get(), sections, {.useTemplateCell = true})) {
    auto& [heading, text] = section;
    // This has to come before the text is shown, because it cuts the tag out of it. Yes and Buy
    // both get the answer, whichever of them is visible; with tags in several sections the last
    // one wins.
    if (const std::string answer = TakeAnswer(text); !answer.empty()) {
      btYes->node->Find<Label>("Label")->SetText(answer);
      txtBuy->SetText(answer);
      btNo->node->Find<Label>("Label")->SetText(L("Cancel"));
    }
    block->Find<Label>("Text_Title")->SetText(heading);
    Label& words = *block->Find<Label>("Text_Desc");
    words.SetText(text);
    // Line breaks are counted, not lines: a text with four of them, so five lines, is still
    // centred, and a fifth break moves it to the left.
    words.align = std::ranges::count(text, '\n') < lines ? TextAlign::Center : TextAlign::Left;
  }
}

Popup_Alert& Popup_Alert::SetDescScrollEnableLineCount(int lines) {
  // Only blocks that exist by now are reached, so the descriptions come first.
  for (Node* block : goDesc->Parent()->Children()) {
    const Label& words = *block->Find<Label>("Text_Desc");
    SizeLimit& view = *block->GetInChildren<SizeLimit>();
    // Three lines at 40 units each make a view 120 high.
    view.height = float(lines) * words.font.units;
    view.node->LayoutChanged();
  }
  return *this;
}

// --- Items

Popup_Alert& Popup_Alert::SetItems(std::vector<network::TItem> items) {
  Utility::UpdateAddItems(items);
  // The loop below uses each record without a check, so items that have none must go first. The
  // panel shows even if no item is left.
  std::erase_if(items, [](auto& item) { return !ResourceItem::Get(item.data_id()); });
  panelItems->SetActive(true);
  for (auto& [row, index, item] : Utility::GetRecycleChildren(goItem.Get(), items, {.useTemplateCell = true})) {
    const ResourceItem& record = *ResourceItem::Get(item.data_id());
    row->Find<Image>("Icon")->SetPicture(record.sprite.Get());
    row->Find<Label>("Name")->SetText(record.name);
    row->Find<Label>("Count")->SetText(GetItemCountText(record.id, GetItemCount(item), true));
  }
  return *this;
}

// --- Prices

Popup_Alert& Popup_Alert::SetBuyInfo(int64_t price) {
  ShowPrice(GlobalData::Get().spriteCoin, price);
  return *this;
}

Popup_Alert& Popup_Alert::SetCashBuyInfo(int64_t price) {
  ShowPrice(GlobalData::Get().spriteRuby, price);
  return *this;
}

Popup_Alert& Popup_Alert::SetBuyInfo(const ResourceItem& wanted) { return SetBuyInfoBundleCount(wanted, 1); }

Popup_Alert& Popup_Alert::SetBuyInfoBundleCount(const ResourceItem& wanted, int64_t count) {
  // Coins go before rubies: 3 of an item at 200 coins show 600. An item with neither price leaves
  // the alert as it was, buttons included.
  if (wanted.price > 0) return SetBuyInfo(count * wanted.price);
  if (wanted.cashPrice > 0) return SetCashBuyInfo(count * wanted.cashPrice);
  return *this;
}

Popup_Alert& Popup_Alert::SetBuyInfo(const ResourceItem& currency, int64_t price, std::string_view buyText) {
  ShowPrice(currency.sprite.Get(), price);
  if (!buyText.empty()) SetBuyText(buyText);
  if (currency.id > 0) {
    // The id is copied into the handler, which therefore does not depend on the record later.
    btCurrency->SetOnClick(this, [this, id = currency.id] { ShowPopup("Popup_ItemTooltip:" + std::to_string(id)); });
  }
  return *this;
}

Popup_Alert& Popup_Alert::SetBuyInfo(int currencyItemID, int64_t price) {
  const ResourceItem* currency = ResourceItem::Get(currencyItemID);
  // An id without a record changes nothing.
  return currency ? SetBuyInfo(*currency, price) : *this;
}

void Popup_Alert::ShowPrice(const Picture* currency, int64_t price) {
  SetButtonType(Type::YES_BUY_NO);
  imgPriceType->SetPicture(currency);
  SetPriceText(Utility::ToMoneyNum(price));
}

Popup_Alert& Popup_Alert::SetPriceText(std::string_view text) {
  // Called by itself, this shows the price but leaves the type of the buttons alone.
  btCurrency->node->SetActive(true);
  txtPrice->SetText(text);
  return *this;
}

Popup_Alert& Popup_Alert::SetBuyText(std::string_view text) {
  txtBuy->SetText(text);
  return *this;
}
