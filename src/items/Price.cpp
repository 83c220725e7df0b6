#include "items/Price.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
#include "core/RealPrice.h"
#include "core/ShortAmount.h"
#include "data/ResourceItem.h"
#include "items/cells/Cell_Cost.h"
#include "platform/Services.h"
#include "ui/GlobalData.h"
#include "ui/texts/GameTexts.h"

namespace {

const Picture* IconOf(int dataID) {
  const ResourceItem* item = ResourceItem::Get(dataID);
  return item ? item->sprite.Get() : nullptr;
}

PriceInfo Priced(int64_t amount, int count, int currencyID, const Picture* icon) {
  if (count >= 0 && __builtin_mul_overflow(amount, count, &amount)) amount = INT64_MAX;
  std::string text = currencyID == ItemIDs::COIN ? LongAmount(amount) : Utility::ToMoneyNum(amount);
  return {text, icon, currencyID, amount};
}

void Draw(std::string_view text, const Picture* icon, Label* txtPrice, Image* imgPriceType) {
  if (txtPrice) txtPrice->SetText(text);
  if (!imgPriceType) return;
  imgPriceType->SetPicture(icon);
  imgPriceType->node->SetActive(icon);
}

}  // namespace

PriceInfo GetPriceInfo(const ResourceItem& offer, const PriceOptions& options) {
  using namespace ItemIDs;
  const GlobalData& shared = GlobalData::Get();
  const struct {
    int price, currencyID;
    const Picture* icon;
  } tokens[] = {{offer.spawnTicketPrice, SPAWN_TICKET, shared.spriteSpawnTicket},
                {offer.spawnPetTicketPrice, SPAWN_PET_TICKET, shared.spriteSpawnPetTicket},
                {offer.silkPrice, SILK, shared.spriteSilk},
                {offer.rankHonorPrice, RANK_HONOR_TOKEN, IconOf(RANK_HONOR_TOKEN)},
                {offer.mileagePrice, VIP_MILEAGE, shared.spriteMileage},
                {offer.clanPrice, CLAN_TOKEN, shared.spriteClanToken},
                {offer.spawnRelicTicketPrice, SPAWN_RELIC_TICKET, shared.spriteSpawnRelicTicket},
                {offer.worldCoinPrice, WORLD_COIN, shared.spriteWorldCoin}};
  for (auto [price, currencyID, icon] : tokens) {
    if (price >= 0) return Priced(price, options.count, currencyID, icon);
  }
  if (offer.realPrice >= 0) return {GetProductPrice(&offer)};

  const struct {
    int64_t given, own;
    int currencyID;
    const Picture* icon;
    const char* wordsKey;
  } monies[] = {{options.cashPrice, offer.cashPrice, RUBY, shared.spriteRuby, "CashPrice_F"},
                {options.price, offer.price, COIN, shared.spriteCoin, "Price_F"},
                {options.rozurPrice, offer.rozurPrice, ROZUR, shared.spriteRozur, "RozurPrice_F"}};
  for (auto [given, own, currencyID, icon, wordsKey] : monies) {
    int64_t price = given < 0 ? own : given;
    if (price <= 0) continue;
    PriceInfo info = Priced(price, options.count, currencyID, icon);
    if (options.useStrings) info.text = L(wordsKey, info.text);
    return info;
  }
  if (offer.type == ItemType::RECIPE && !offer.materialItems.empty() && offer.materialItems[0].count > 0) {
    const MaterialItem& material = offer.materialItems[0];
    return Priced(material.count, options.count, material.id, IconOf(material.id));
  }
  if (offer.ContainsTag(Tag::AD_SHOP)) return {L("WatchAD"), shared.spriteWatchAD};
  return {L("Free"), shared.spriteCoin};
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
  bool isEnough = ItemCost(currencyID, amount).IsEnough();
  std::string text = LongAmount(amount);
  Draw(isEnough ? text : Utility::ColorText(text, GlobalData::Get().scarceColor), IconOf(currencyID),
       holder.Find<Label>("Amount"), holder.Find<Image>("Coin"));
  return isEnough;
}

std::string GetProductPrice(const ResourceItem* offer) {
  if (!offer) return "";
  if (const StoreOffer* product = Platform().store->Find(offer->androidID)) return product->priceText;
  return offer->realPrice >= 0 ? RealPrice::Of(offer->realPrice).text : "";
}
