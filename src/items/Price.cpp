#include "items/Price.h"

#include "core/ItemIDs.h"
#include "core/Localization.h"
#include "core/NumberTexts.h"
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

// What is not set stays so, however many are bought.
int64_t Times(int64_t amount, int count) {
  if (amount < 0 || count < 0) return amount;
  int64_t all;
  return __builtin_mul_overflow(amount, count, &all) ? INT64_MAX : all;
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
  using Utility::ToMoneyNum;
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
    if (int64_t all = Times(price, options.count); all >= 0) return {ToMoneyNum(all), icon, currencyID, all};
  }
  if (offer.realPrice >= 0) return {GetProductPrice(&offer)};

  auto total = [&](int64_t given, int64_t own) { return Times(given < 0 ? own : given, options.count); };
  auto worded = [&](const char* key, std::string amount) { return options.useStrings ? L(key, amount) : amount; };
  if (int64_t all = total(options.cashPrice, offer.cashPrice); all > 0) {
    return {worded("CashPrice_F", ToMoneyNum(all)), shared.spriteRuby, RUBY, all};
  }
  if (int64_t all = total(options.price, offer.price); all > 0) {
    return {worded("Price_F", Utility::ToUnitString(all, 2)), shared.spriteCoin, COIN, all};
  }
  if (int64_t all = total(options.rozurPrice, offer.rozurPrice); all > 0) {
    return {worded("RozurPrice_F", ToMoneyNum(all)), shared.spriteRozur, ROZUR, all};
  }
  if (offer.type == ItemType::RECIPE && !offer.materialItems.empty()) {
    const MaterialItem& material = offer.materialItems[0];
    int64_t all = Times(material.count, options.count);
    if (all > 0) return {ToMoneyNum(all), IconOf(material.id), material.id, all};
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
  std::string text = LongAmount(double(amount));
  Draw(isEnough ? text : Utility::ColorText(text, GlobalData::Get().scarceColor), IconOf(currencyID),
       holder.Find<Label>("Amount"), holder.Find<Image>("Coin"));
  return isEnough;
}

std::string GetProductPrice(const ResourceItem* offer) {
  if (!offer) return "";
  if (const StoreOffer* product = Platform().store->Find(offer->androidID)) return product->priceText;
  return offer->realPrice >= 0 ? "₩" + Utility::ToMoneyNum(offer->realPrice) : "";
}
