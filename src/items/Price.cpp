/*
 * Turns prices into a text with an icon and puts both on a button or tag. An offer passes through
 * PriceOf, which settles the kind of price, then GetPriceInfo, and ends in the local Draw. A bare
 * currency and amount enter by ShowPrice, which checks the player's holding and colours the text,
 * or by DrawPrice, which takes the text as given. Draw accepts a null label or image and fills
 * whichever is there.
 */
#include "items/Price.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/RealPrice.h"
#include "data/ResourceItem.h"
#include "engine/elements/Surface.h"
#include "items/cells/Cell_Cost.h"
#include "platform/Services.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"

namespace {

const Picture* IconOf(int dataID) {
  const ResourceItem* item = ResourceItem::Get(dataID);
  return item ? item->sprite.Get() : nullptr;
}

// The prices of offers have pictures of their own.
constexpr std::pair<int, GlobalData::Sprite GlobalData::*> priceIcons[] = {
    {ItemIDs::SPAWN_TICKET, &GlobalData::spriteSpawnTicket},
    {ItemIDs::SPAWN_PET_TICKET, &GlobalData::spriteSpawnPetTicket},
    {ItemIDs::SILK, &GlobalData::spriteSilk},
    {ItemIDs::VIP_MILEAGE, &GlobalData::spriteMileage},
    {ItemIDs::CLAN_TOKEN, &GlobalData::spriteClanToken},
    {ItemIDs::SPAWN_RELIC_TICKET, &GlobalData::spriteSpawnRelicTicket},
    {ItemIDs::WORLD_COIN, &GlobalData::spriteWorldCoin},
    {ItemIDs::RUBY, &GlobalData::spriteRuby},
    {ItemIDs::COIN, &GlobalData::spriteCoin},
    {ItemIDs::ROZUR, &GlobalData::spriteRozur}};

const Picture* PriceIconOf(int currencyID) {
  for (auto [id, icon] : priceIcons) {
    // The table holds pointers to members, so it can be constant while the picture is read from
    // GlobalData at the time of the call.
    if (id == currencyID) return GlobalData::Get().*icon;
  }
  return IconOf(currencyID);
}

std::string ToPriceText(int currencyID, int64_t amount) {
  return currencyID == ItemIDs::COIN ? Utility::ToUnitString(amount) : Utility::ToMoneyNum(amount);
}

PriceInfo InCurrency(const Price& price, const PriceOptions& options) {
  int64_t amount = price.amount;
  // The default count of -1 leaves the amount alone, while 0 makes it 0 and 10 turns 50 into 500.
  // A product too large for 64 bits stays at the largest value instead of wrapping.
  if (options.count >= 0 && __builtin_mul_overflow(amount, options.count, &amount)) amount = INT64_MAX;
  // A material keeps its item's own picture and a bare number, whatever `useStrings` says.
  if (price.kind == Price::MATERIAL)
    return {Utility::ToMoneyNum(amount), IconOf(price.currencyID), price.currencyID, amount};
  // Only these three currencies have words; any other shows the plain number even with
  // `useStrings`.
  const char* words = price.currencyID == ItemIDs::RUBY    ? "CashPrice_F"
                      : price.currencyID == ItemIDs::COIN  ? "Price_F"
                      : price.currencyID == ItemIDs::ROZUR ? "RozurPrice_F"
                                                           : nullptr;
  std::string text = ToPriceText(price.currencyID, amount);
  if (options.useStrings && words) text = L(words, text);
  return {text, PriceIconOf(price.currencyID), price.currencyID, amount};
}

void Draw(std::string_view text, const Picture* icon, Label* txtPrice, Image* imgPriceType) {
  if (txtPrice) txtPrice->SetText(text);
  if (!imgPriceType) return;
  imgPriceType->SetPicture(icon);
  // Without an icon the image is switched off, so a reused button does not keep an empty or
  // earlier picture.
  imgPriceType->node->SetActive(icon);
}

}  // namespace

PriceInfo GetPriceInfo(const ResourceItem& offer, const PriceOptions& options) {
  const Price price = PriceOf(offer, options.monies);
  switch (price.kind) {
    case Price::CURRENCY:
    case Price::MATERIAL:
      return InCurrency(price, options);
    case Price::STORE:
      // Only the text is set here, and `options.count` does not change it. The icon stays null,
      // which makes Draw hide the image.
      return {GetProductPrice(&offer)};
    case Price::ADVERT:
      return {L("WatchAD"), GlobalData::Get().spriteWatchAD};
    // What is free borrows the coin's picture, but its currency id stays 0, so callers must not
    // tell the currency by the icon.
    default:
      return {L("Free"), GlobalData::Get().spriteCoin};
  }
}

void Utility::ApplyPriceInfo(const ResourceItem& offer, Node& holder, const PriceOptions& options) {
  ApplyPriceInfo(offer, holder.Find<Label>("Amount"), holder.Find<Image>("Coin"), options);
}

void Utility::ApplyPriceInfo(const ResourceItem& offer, Label* txtPrice, Image* imgPriceType,
                             const PriceOptions& options) {
  PriceInfo price = GetPriceInfo(offer, options);
  Draw(price.text, price.icon, txtPrice, imgPriceType);
}

bool ShowPrice(Node& holder, int currencyID, int64_t amount) {
  bool isEnough = Utility::MaterialInfo(currencyID, amount).HasEnoughMaterial();
  std::string text = ToPriceText(currencyID, amount);
  // The colour and the returned value come from the same check and so cannot disagree.
  DrawPrice(holder, currencyID, isEnough ? text : Utility::ColorText(text, GlobalData::Get().scarceColor));
  return isEnough;
}

void DrawPrice(Node& holder, int currencyID, std::string_view amount) {
  // Only rubies take their picture from the price icons here. Other currencies show the picture of
  // their item, which may differ from the one GetPriceInfo gives for an offer.
  DrawPrice(holder, currencyID == ItemIDs::RUBY ? PriceIconOf(currencyID) : IconOf(currencyID), amount);
}

void DrawPrice(Node& holder, const Picture* icon, std::string_view amount) {
  Draw(amount, icon, holder.Find<Label>("Amount"), holder.Find<Image>("Coin"));
}

// Needs a Surface on the button and a child named "Label". It sets both looks in full, so it must
// also be called with false to bring the white words back.
void ShowMissing(Node& button, bool isMissing) {
  button.Get<Surface>()->SetLook(isMissing ? "plain" : "main");
  button.Find<Label>("Label")->color = isMissing ? Color{1, 0, 0} : Color{1, 1, 1};
}

std::string GetProductPrice(const ResourceItem* offer) {
  if (!offer) return "";
  if (const StoreOffer* product = Platform().store->Find(offer->GetMarketID())) return product->priceText;
  // A negative price gives no text, while 0 still gives one.
  return offer->realPrice >= 0 ? RealPrice::Of(offer->realPrice).text : "";
}
