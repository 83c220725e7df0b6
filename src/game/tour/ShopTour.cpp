/*
 * Buys offers, draws and climbs passes through the screens, and compares what the account owns
 * before and after. The small helpers carry the steps that recur: PayInStore answers the store and
 * hands over to TakeGoods, which sees the goods and puts them away, while WatchAdvert sits through
 * an advert. Where a road keeps a balance in a constant, a step added before its check must not
 * change that balance. The samples open one screen each, some after giving the item that it needs.
 */
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "features/shop/Shop.h"
#include "features/shop/draws/Draws.h"
#include "game/tour/Tour.h"
#include "net/messages/items.pb.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"

// Buying in every way, drawing, and climbing the passes.

namespace {

constexpr int firstLantern = 1900101, tonics = 1900131, moss = 2600020, frostNumbers = 1900152, tenWeapons = 1900202;
constexpr int luckyHand = 1900181, weaponCharm = 1900291, ink = 50702, stone = 50615;

// Opens the purchase question without the shop's shelves. Nothing is confirmed here: the caller
// taps OK or goes back.
void Ask(int offerID) { ConfirmPurchase({&RowOf(offerID)}, {}); }

// Waits on both sides of the press. Without the first wait the press could close another screen,
// and without the last a second call could be met by the old popup.
void TakeGoods() {
  Sees("Popup_GotItems_Simple");
  PressBack();
  SeesNoMore("Popup_GotItems_Simple");
}

// For offers that lead to the store. Those paid in another way, or free, call TakeGoods alone.
void PayInStore() {
  TapOn("Desktop_Store/Yes");
  TakeGoods();
}

void WatchAdvert() {
  Sees("Desktop_Advert");
  // Lets the advert run before it is closed, since the callers go on to use what it pays for.
  Pass(6);
  TapOn("Desktop_Advert/CloseButton");
  Pass(1);
}

void OpenDraws() {
  TapOn("Hud/Menu");
  TapOn("Popup_LobbyMenu/~Draw");
}

}  // namespace

SAMPLE(Popup_BuyItem) { Ask(firstLantern); }
SAMPLE(Popup_BuyItem_Avatar) { Ask(moss); }
SAMPLE(Popup_BuyItem_DamageSkin) { Ask(frostNumbers); }
SAMPLE(Popup_BuyItemMultiple) { BuyOffer(nullptr, {ResourceItem::Get(tonics)}); }
SAMPLE(Popup_LevelPackage_Promotion) { OpenLink("Popup_LevelPackage_Promotion:1900103"); }
SAMPLE(Popup_DailyRewardsPackage_Promotion) { OpenLink("Popup_DailyRewardsPackage_Promotion:1900102"); }
SAMPLE(Popup_RecommendShopItem) { OpenLink("Popup_RecommendShopItem:1900181"); }
SAMPLE(Popup_GamePass) { OpenLink("Popup_GamePass:1900610:1900620:1900630:1900650:1900640"); }

SAMPLE(Popup_GachaBonusEXP) {
  Give(weaponCharm, 1);
  OpenLink("Popup_GachaBonusEXP:SPAWN_SHURIKEN");
}

SAMPLE(Popup_GachaResult) {
  std::vector<network::TItem> cards(12);  // with a lucky streak
  // The index runs from 0 to 11 over the twelve cards, so the data ids go from 10201 to 10206 and
  // then through the same six again.
  for (int i = 0; network::TItem & card : cards) card.set_data_id(10201 + i++ % 6), card.set_count(1);
  ShowGachaResult(*ResourceItem::Get(tenWeapons), ToPointers(cards), true);
}

ROAD(Shop) {
  TapOn("Hud/~Shop");
  TakePicture("deals");
  // Read before the purchase, so that the check after it measures only the package.
  const int64_t rubies = Owned(ItemIDs::RUBY);
  TapOn("Offer~First Lantern");
  TakePicture("confirm");
  TapOn("Popup_BuyItem/OK");
  TakePicture("store");
  PayInStore();
  Expect(Owned(ItemIDs::RUBY) == rubies + 300, "the package's rubies");

  TapOn("Offer~Thirty Moons");
  TakePicture("daily-package");
  TapOn("Popup_DailyRewardsPackage_Promotion/Buy");
  PayInStore();
  TapOn("Offer~Stone Stairs");
  TakePicture("level-package");
  TapOn("Popup_LevelPackage_Promotion/Buy");
  PayInStore();
  TapOn("Offer~Pick of the Week");
  // The choice decides what arrives: the check for 45 tickets below holds for the second line's
  // pick.
  TapOn("Popup_BuyItem/Line#2/Pick");
  TakePicture("choice");
  TapOn("Popup_BuyItem/OK");
  PayInStore();
  Expect(Owned(ItemIDs::SPAWN_PET_TICKET) == 45, "the chosen lots");
  // A bought package must still stand on the shelves, which the next picture shows.
  Sees("Shelves/Offer~Thirty Moons");
  TakePicture("deals-bought");

  TapOn("Pages/Page~Today");
  TakePicture("today");
  TapOn("Offer~Free");
  TapOn("Popup_BuyItem/OK");
  TakeGoods();
  TapOn("Shelves/Reset");
  WatchAdvert();
  SeesNoMore("Shelves/Reset");
  TapOn("Offer~Cup of Tea");
  WatchAdvert();
  // One of three cups is used up by now, so the limit has to read 2/3.
  Expect(TextOf("Offer~Cup of Tea/Limit").find("2/3") != std::string::npos, "two more cups");

  TapOn("Pages/Page~Goods");
  TakePicture("supplies");
  Sees("Shelves/Offer~Relic Dust");
  TakePicture("supplies-by-level");
  TapOn("Offer~Heart Tonic");
  TakePicture("quantity");
  TapOn("Quantity#2");
  TakeGoods();
  // TakeGoods closed only the goods; this closes the quantity popup that is still open beneath.
  PressBack();
  // Ink pays for the exchange, so it has to be there before the offers are tapped.
  Give(ink, 5);
  TapOn("Kinds/Kind~Exchange");
  TakePicture("exchange");
  TapOn("Offer~Handful of Coins");
  TapOn("Popup_Alert/Yes");
  // Read after the coins are bought and just before the stone, so that the difference is the one
  // stone of Quantity#1.
  const int64_t stones = Owned(stone);
  TapOn("Offer~Polishing Stone");
  TapOn("Quantity#1");
  TakeGoods();
  PressBack();
  Expect(Owned(stone) == stones + 1, "a stone for ink");

  TapOn("KindsOn");
  TakePicture("looks");
  TapOn("Offer~Festival Guest");
  TapOn("Popup_BuyItem/OK");
  TakeGoods();
  TakePicture("looks-for-a-week");
  TapOn("Offer~Frost Numbers");
  TakePicture("damage-skin");
  TapOn("Popup_BuyItem_DamageSkin/OK");
  TakeGoods();
  // Opened only for its picture: the press back below leaves the avatar unbought.
  Ask(moss);
  TakePicture("avatar");
  PressBack();

  TapOn("PagesOn");
  TakePicture("rubies");
  TapOn("Offer~1,200 Rubies");
  TapOn("Popup_BuyItem/OK");
  PayInStore();
  // The first purchase has to take the Replace part off the offer, and the next picture shows the
  // offer without it.
  SeesNoMore("Offer~1,200 Rubies/Replace");
  TakePicture("rubies-after-the-first");
  TapOn("Offer~Thank You/~Thank You");
  Sees("Popup_GotItems_Simple");
  // Closes the shop along with the goods, which is why it is opened again by link.
  CloseScreens();
  OpenLink("Popup_Shop");
  TapOn("VIPLink");
  TakePicture("vip");
  TapOn("VIP/Gifts");
  TakePicture("vip-gifts");
}

// What the shop has for the level that one has just reached
ROAD(LevelDeals, .as = "beginner") {
  RaiseTo(MyAccount(), 30);
  // Gives the new level a moment to reach the screens. Whatever it opens is then closed, so that
  // the shop comes up in front.
  Pass(1);
  CloseScreens();
  OpenLink("Popup_Shop");
  Sees("Shelves/Offer~Wayfarer's Pack");
  TakePicture("wayfarer");
}

ROAD(Offers) {
  OpenLink("Popup_RecommendShopItem:1900181");
  TakePicture("offer");
  PressBack();
  // Taken after going back, when the offer just seen has its place in the lobby as
  // HUD_TimeSpecials.
  TakePicture("offers-in-lobby");
  TapOn("HUD_TimeSpecials");
  TakePicture("offers");
  TapOn("Card~Lucky Hand/Buy");
  TakeGoods();
  Expect(Owned(luckyHand) == 1, "the offer");
  TapOn("Card~Well Travelled/Buy");
  PayInStore();
  // With both offers bought, the list has to close by itself and its button has to leave the lobby
  // too.
  SeesNoMore("Popup_RecommendShopItems");
  SeesNoMore("HUD_TimeSpecials");
}

ROAD(Draws) {
  // Given ahead for the picture of the charms further down.
  Give(weaponCharm, 1);
  OpenDraws();
  TakePicture("weapon-altar");
  const int64_t rubies = Owned(ItemIDs::RUBY);
  TapOn("Spawns/Draw~Draw 10");
  TakePicture("lots-rattle", 1.4);
  Sees("Popup_GachaResult");
  TakePicture("cards-turn", 1);
  Sees("Popup_GachaResult/Exit");
  TakePicture("ten-weapons");
  TapOn("Retry/Draw~Draw 10");
  TapOn("Popup_GachaResult/Exit");
  // Two draws, the first from the altar and the second by Retry, cost 270 each: 2 * 270 = 540. The
  // free draw comes only after this check.
  Expect(Owned(ItemIDs::RUBY) == rubies - 540, "two draws of ten");
  TakePicture("sure-reward");
  TapOn("Popup_Gacha/Take");
  TakeGoods();
  TapOn("Popup_Gacha/Chances");
  TakePicture("chances");
  PressBack();
  TapOn("Popup_Gacha/BonusEXP");
  TakePicture("charms");
  PressBack();
  TapOn("Spawns/Draw~Free");
  WatchAdvert();
  TapOn("Popup_GachaResult/Exit");

  TapOn("Altars/Pets");
  TapOn("Popup_Gacha/Currency");
  TakePicture("pet-altar");
  TapOn("Spawns/Draw~Draw 10");
  // One egg is opened by hand and the rest by OpenAll; the wait for Exit then keeps the picture
  // until the cards are done.
  TapOn("Popup_GachaResult/Card#2");
  TakePicture("eggs");
  TapOn("Popup_GachaResult/OpenAll");
  Sees("Popup_GachaResult/Exit");
  TakePicture("ten-pets");
  TapOn("Popup_GachaResult/Exit");
  // Ten tickets are spent on the one draw, so the account has to come to it with 30.
  Expect(Owned(ItemIDs::SPAWN_PET_TICKET) == 20, "ten lots");

  TapOn("Altars/Skins");
  TakePicture("skin-altar");
  TapOn("Popup_Gacha/Switch");
  TapOn("Spawns/Draw#1");
  Sees("Popup_GachaResult/Exit");
  TakePicture("one-skin");
  CloseScreens();
  OpenLink("Popup_Gacha_ShurikenInfo");
  TakePicture("chances-by-link");
}

ROAD(Passes) {
  TapOn("HUD_SeasonPass");
  TakePicture("daily-pass");
  TapOn("Popup_SeasonPass/Buy");
  TakePicture("daily-pass-offer");
  TapOn("Popup_SeasonPass_Promotion_Daily/Info");
  TakePicture("daily-box");
  PressBack();
  TapOn("Popup_SeasonPass_Promotion_Daily/Buy");
  PayInStore();
  TapOn("Popup_SeasonPass/ReceiveAll");
  TakeGoods();

  TapOn("Passes/Pass#2");
  TakePicture("monthly-pass");
  TapOn("Popup_SeasonPass/Buy");
  TakePicture("monthly-pass-offer");
  TapOn("Popup_SeasonPass_Promotion_Monthly/Buy");
  PayInStore();
  TapOn("Steps/Skip");
  TapOn("Popup_Alert/YesBuy");
  // Read after the skip is paid, so that its price stays out of the sum and the 280 come from the
  // rewards alone.
  const int64_t rubies = Owned(ItemIDs::RUBY);
  TapOn("Popup_SeasonPass/ReceiveAll");
  TakePicture("monthly-rewards");
  TakeGoods();
  Expect(Owned(ItemIDs::RUBY) == rubies + 280, "five steps of both tracks");

  TapOn("Passes/Pass#3");
  TakePicture("event-pass");
  // Here the rewards are taken before the pass is bought, unlike the two passes above. The offer
  // that follows is only pictured and then closed.
  TapOn("Popup_SeasonPass/ReceiveAll");
  TakeGoods();
  TapOn("Popup_SeasonPass/Buy");
  TakePicture("event-pass-offer");
  CloseScreens();

  TapOn("Hud/~Journeys");
  TakePicture("game-pass");
  TapOn("Head~Gold/Activate");
  PayInStore();
  TapOn("Popup_GamePass/ReceiveAll");
  TakeGoods();
  TakePicture("game-pass-claimed");
  // Moves to another pass, so the same Head~Gold/Activate now buys a different one and needs its
  // own payment.
  TapOn("Passes/Pass#2");
  TapOn("Head~Gold/Activate");
  PayInStore();
  TakePicture("achievement-pass");
  TapOn("Passes/Pass~Craft");
  TakePicture("pass-with-named-steps");
}
