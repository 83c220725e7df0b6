#include <fmt/format.h>
#include <gmock/gmock.h>

#include <list>
#include <nlohmann/json.hpp>

#include "core/ItemIDs.h"
#include "core/ServerMoment.h"
#include "core/TownMap.h"
#include "data/ResourceManager.h"
#include "data/ResourceUnit.h"
#include "data/TableElement.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/SafeFile.h"
#include "engine/storage/UserFolder.h"
#include "features/shop/Catalogue.h"
#include "features/shop/PurchaseManager.h"
#include "features/shop/Shop.h"
#include "features/shop/draws/DrawRules.h"
#include "features/shop/draws/Draws.h"
#include "features/shop/offers/OfferRules.h"
#include "features/shop/offers/TimeSpecials.h"
#include "features/shop/passes/PassRules.h"
#include "game/autoplay/Copies.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/LayoutFaults.h"
#include "game/autoplay/SignInAtOnce.h"
#include "items/received/Received.h"
#include "lobby/Scene_Lobby.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"
#include "platform/desktop/Forms.h"
#include "prefs/GamePrefs.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"
#include "server/model/Levels.h"
#include "server/model/Periods.h"
#include "server/model/model.pb.h"
#include "shell/AfterLogin.h"
#include "shell/GameManager.h"
#include "shell/TablesLoaded.h"
#include "shell/player/MyPlayer.h"
#include "shell/scenes/Connections.h"
#include "tests/Changed.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "tests/rules/Someone.h"

using namespace SampleWorld;
using namespace ItemIDs;
using network::BuyCashItem;

namespace {

constexpr int cleanRoad = 1900110, firstLantern = 1900101, weeklyPick = 1900104, spareWicks = 1900133,
              fortuneSlip = 1900293;
constexpr int advertRubies = 1900123, tenWeapons = 1900202, monthlyPass = 1900601, eventPass = 1900602,
              huntersRoad = 1900610;

const ResourceItem& Item(int id) { return *ResourceItem::Get(id); }

BuyCashItem::Result Buy(int id, const std::string& receipt = "") {
  BuyCashItem request;
  request.set_item_id(id);
  request.set_receipt(receipt);
  return Ask(request);
}

std::string Receipt(int id, const std::string& transaction) {
  return fmt::format(R"({{"store":"desktop","product":"{}","transaction":"{}"}})", Item(id).androidID, transaction);
}

// All that the game knew of purchases is gone but for what is on the disk; then the player signs in.
void KillAndStartAgain() {
  PurchaseManager::Get().node->Destroy();
  Platform().store = MakeStore();
  AfterLogin::Call();
  Pass(1);
}

bool HasUnconfirmedPurchase() {
  bool isEmpty = true;
  SafeFile(UserFolder() / "purchases.json").Read([&](const std::string& bytes) { isEmpty = bytes == "[]"; });
  return !isEmpty;
}

// A connection that comes back makes the scene anew, which the next test must not see.
void LeaveAdvert() {
  Sees("Desktop_Advert/~Thank you!");
  Pass(2);
  ArrivesIn(MapIDs::LOBBY);
  TapOn("Desktop_Advert/CloseButton");
  SeesNoMore("Desktop_Advert");
}

std::map<int, int64_t> MailedRewards() {
  std::map<int, int64_t> rewards;
  for (const network::TMail& mail : MyAccount().Kept<network::TMailbox>().mails()) {
    if (mail.text() == "Mail_PassRewards") rewards[mail.item().data_id()] += GetItemCount(mail.item());
  }
  return rewards;
}

// With what waits in the mailbox, and the days for which something lasts; but for the patron's points, of which each
// level takes more.
std::map<int, int64_t> Possessions() {
  std::map<int, int64_t> owned;
  auto count = [&](const network::TItem& item) {
    const int64_t days = item.until_at() > 0 ? (item.until_at() - ServerSeconds() + 3600) / 86400 : 0;
    if (item.data_id() != VIP_POINT) owned[item.data_id()] += GetItemCount(item) + 1000 * days;
  };
  for (const network::TItem& item : MyAccount().Player().private_bag().items()) count(item);
  for (const network::TMail& mail : MyAccount().Kept<network::TMailbox>().mails()) {
    if (mail.text() != "Mail_PatronLevel") count(mail.item());
  }
  owned[COIN] = Owned(COIN), owned[RUBY] = Owned(RUBY);
  return owned;
}

// A phone's, at which one may order now and pay at a counter days later.
struct SlowStore : Store {
  void Start(std::vector<StoreProduct>, StoreEvents listener) override {
    events = std::move(listener);
    events.started("");
  }
  const StoreOffer* Find(const std::string&) const override { return &offer; }
  void Buy(const std::string& productID, const std::string& orderID) override {
    orders.push_back(
        {productID, "slow", R"({"store":"desktop","transaction":"slow","product":")" + productID + "\"}", orderID});
  }
  void Confirm(const std::string&) override {}
  void Restore(std::function<void(bool)>) override {}

  StoreOffer offer;
  StoreEvents events;
  std::vector<Purchase> orders;
};

// A row of the tables as an update has changed it, until the test ends.
struct ChangedRow {
  explicit ChangedRow(int id)
      : row(const_cast<ResourceItem&>(Item(id))),
        buyable(row.buyable),
        weeklyLimit(row.weeklyLimit),
        untilAt(row.untilAt) {}
  ~ChangedRow() { row.buyable = buyable, row.weeklyLimit = weeklyLimit, row.untilAt = untilAt; }
  ResourceItem& row;

 private:
  const bool buyable;
  const int weeklyLimit;
  const std::optional<DateTime> untilAt;
};

struct Counter : EventListener {
  explicit Counter(GameEventType type) { gameEvents.AddGameEventListener(type, this); }
  void HandleEvent(const GameEvent&) override { count++; }
  int count = 0;
};

}  // namespace

// --- Real money

TEST(PaidPurchase, ComesOnceWithItsChoiceWheneverTheGameIsKilled) {
  Session game;
  const std::function<void()> moments[] = {
      [] {
        PurchaseManager::Get().node->Destroy(), WorldClient::Get().logined = false, PurchaseManager::Get().Init();
      },                                                             // in the store
      [] { WorldClient::Get().logined = false; },                    // before it is sent
      [] { RefuseNext(BuyCashItem(), StatusCode::LOGIN_EXPIRED); },  // before the server took it
      [] { RefuseNext(BuyCashItem(), StatusCode::NOT_BUYABLE); },
      [] { RefuseNext(BuyCashItem(), StatusCode::INVALID_ITEM_DATA); },  // its tables are older
      [] { LoseNextReply(BuyCashItem()); }};                             // before its answer
  for (auto& goWrong : moments) {
    SkipTime(7 * oneDay);  // there are two a week
    KillAndStartAgain();
    const int64_t silk = Owned(SILK), lots = Owned(SPAWN_TICKET);
    PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
    goWrong();
    TapOn("Desktop_Store/Yes");
    WorldClient::Get().logined = true;
    Pass(replyTimeOut);
    EXPECT_TRUE(HasUnconfirmedPurchase());

    KillAndStartAgain();
    KillAndStartAgain();
    EXPECT_FALSE(HasUnconfirmedPurchase());
    EXPECT_EQ(Owned(SILK), silk + 15) << &goWrong - moments;
    EXPECT_EQ(Owned(SPAWN_TICKET), lots);
    CloseScreens();
  }
}

TEST(PaidPurchase, IsNotBegunWhileItsOrderCannotBeKept) {
  Session game;
  AllowError("orders.json cannot be written");
  const std::filesystem::path obstacle = UserFolder() / "orders.json.next";  // in the way of the file to write
  std::filesystem::create_directories(obstacle);
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  Pass(1);
  EXPECT_EQ(CountShown("Desktop_Store"), 0);
  std::filesystem::remove(obstacle);
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  TapOn("Desktop_Store/No");
}

TEST(PaidPurchase, IsRefusedByTheBackKeyWhichClosesNothingBehind) {
  Session game;
  OpenLink("Popup_Shop");
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  Pass(0.2);
  PressBack();
  SeesNoMore("Desktop_Store");
  Sees("Popup_Shop");
}

TEST(PaidPurchase, ComesAlsoWhenTheOfferHasBeenWithdrawn) {
  Session game;
  const int64_t silk = Owned(SILK);
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  WorldClient::Get().logined = false;
  TapOn("Desktop_Store/Yes");
  WorldClient::Get().logined = true;
  ChangedRow withdrawn(weeklyPick);
  withdrawn.row.buyable = false;
  KillAndStartAgain();
  EXPECT_EQ(Owned(SILK), silk + 15);
  EXPECT_FALSE(HasUnconfirmedPurchase());
}

TEST(PaidPurchase, WaitsForWhoHasPaid) {
  Session game;
  const std::string payer = Connections::Get().accountID;
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  WorldClient::Get().logined = false;
  TapOn("Desktop_Store/Yes");
  SignOutAtOnce();
  SignInAtOnce("GUEST_another_of_this_device");
  for (const char* button : {"Terms", "Privacy", "Confirm"}) TapOn(std::string("Popup_Policy/") + button);
  ArrivesIn(MapIDs::LOBBY);
  Counter told(GameEventType::PURCHASE_COMPLETED);
  KillAndStartAgain();
  EXPECT_EQ(told.count, 0) << "the title would sign in at once, and nobody could choose the payer's server";
  EXPECT_TRUE(HasUnconfirmedPurchase());
  SignOutAtOnce();
  SignInAtOnce(payer);
  WaitFor("the purchase", [] { return !HasUnconfirmedPurchase(); });
}

TEST(PaidPurchase, KeepsItsChoiceWhileItsPaymentIsHeldBack) {
  Session game;
  const int64_t silk = Owned(SILK), lots = Owned(SPAWN_TICKET);
  PurchaseManager::Get().node->Destroy();
  auto& store = static_cast<SlowStore&>(*(Platform().store = std::make_unique<SlowStore>()));
  AfterLogin::Call();
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 0);
  store.events.failed(store.orders[1].orderID, "UserCancelled");
  store.events.completed(store.orders[0]);
  PurchaseManager::Get().SendReceipts();
  Pass(1);
  EXPECT_EQ(CountSent(BuyCashItem()), 1);
  EXPECT_EQ(Owned(SILK), silk + 15);
  EXPECT_EQ(Owned(SPAWN_TICKET), lots);
  KillAndStartAgain();
}

TEST(PaidPurchase, IsStillSeenWhenTheConnectionEndedBehindTheStore) {
  Session game;
  PurchaseManager::RequestPurchase(&Item(firstLantern));
  WorldClient::Get().Close();
  TapOn("Desktop_Store/Yes");
  WaitFor("the goods", [] { return CountShown("Popup_GotItems_Simple") > 0; }, 8);
}

TEST(PaidPurchase, OfAnotherDeviceIsNotTakenForACancelledOrder) {
  Session game;
  PurchaseManager::RequestPurchase(&Item(weeklyPick), 2);
  TapOn("Desktop_Store/No");
  const int64_t silk = Owned(SILK), lots = Owned(SPAWN_TICKET);
  const nlohmann::json purchase = {
      {"productID", Item(weeklyPick).androidID}, {"transactionID", "a"}, {"receipt", Receipt(weeklyPick, "a")}};
  SafeFile(UserFolder() / "purchases.json").Write(nlohmann::json::array({purchase}).dump());
  KillAndStartAgain();
  EXPECT_EQ(Owned(SPAWN_TICKET), lots + 20);
  EXPECT_EQ(Owned(SILK), silk);
}

TEST(PaidPurchase, IsNotPaidForAgainBeforeItHasCome) {
  Session game;
  LoseNextReply(BuyCashItem());
  PurchaseManager::RequestPurchase(&Item(monthlyPass));
  TapOn("Desktop_Store/Yes");
  Pass(replyTimeOut);
  EXPECT_TRUE(HasUnconfirmedPurchase());
  PurchaseManager::RequestPurchase(&Item(monthlyPass));
  Pass(1);
  SeesNoMore("Desktop_Store");
  EXPECT_TRUE(PassOf(Item(monthlyPass))->IsTrackActivated(1));
  EXPECT_FALSE(HasUnconfirmedPurchase());
}

TEST(PaidPurchase, ThatIsRefusedCanBeMadeAgain) {
  Session game;
  RefuseNext(BuyCashItem(), StatusCode::BAD_REQUEST);
  PurchaseManager::RequestPurchase(&Item(weeklyPick));
  TapOn("Desktop_Store/Yes");
  Pass(1);
  PurchaseManager::RequestPurchase(&Item(weeklyPick));
  TapOn("Desktop_Store/No");
  Counter told(GameEventType::PURCHASE_COMPLETED);
  KillAndStartAgain();
  EXPECT_EQ(told.count, 0) << "nor could the payer";
}

TEST(PaidPurchase, NeedsAFreshReceiptOfItsOwnProduct) {
  Session game;
  EXPECT_EQ(Buy(firstLantern).status(), StatusCode::NOT_BUYABLE);
  EXPECT_EQ(Buy(firstLantern, Receipt(weeklyPick, "a")).status(), StatusCode::NOT_BUYABLE);
  EXPECT_EQ(Buy(firstLantern, Receipt(firstLantern, "a")).status(), StatusCode::SUCCESS);
  EXPECT_EQ(Buy(firstLantern, Receipt(firstLantern, "a")).status(), StatusCode::ITEM_HAS_ALREADY_BEEN_SOLD);
  EXPECT_FALSE(RefreshItemCell(nullptr, {&Item(firstLantern)}));
}

TEST(PaidPurchase, IsCancelledWhileTheStoreIsNotReady) {
  Session game;
  Counter cancelled(GameEventType::PURCHASE_CANCELLED);
  PurchaseManager::Get().node->Destroy();
  PurchaseManager::RequestPurchase(&Item(firstLantern));
  EXPECT_EQ(cancelled.count, 1);
}

TEST(PaidPurchase, OfWhatNewTablesHaveBroughtNeedsNoRestart) {
  Session game;
  Changed<std::string> product(Item(1900161).androidID, "brand_new");
  tablesLoaded();
  PurchaseManager::RequestPurchase(&Item(1900161));
  TapOn("Desktop_Store/No");
}

// By another device, or with a tap too many. What can't be had twice is refused, so that the store pays it back.
TEST(PaidPurchase, BringsTheSameTwiceOrKeepsItsReceipt) {
  Session game;
  std::set<int> refused;
  for (const ResourceItem* offer : ResourceManager::Get().Items()) {
    if (offer->realPrice < 1) continue;
    std::map<int, int64_t> gains[2];
    for (auto& gain : gains) {
      const std::map<int, int64_t> before = Possessions();
      const int status = Buy(offer->id, Receipt(offer->id, fmt::format("{}/{}", offer->id, &gain - gains))).status();
      Pass(1.5);  // some comes by mail
      for (auto [id, amount] : Possessions()) {
        auto had = before.find(id);
        if (const int64_t more = amount - (had == before.end() ? 0 : had->second)) gain[id] = more;
      }
      EXPECT_FALSE(gain.empty() && StatusCode::IsSuccess(status)) << offer->id;
      if (status == StatusCode::NOT_BUYABLE) refused.insert(offer->id);
    }
    if (!refused.contains(offer->id)) EXPECT_EQ(gains[0], gains[1]) << offer->id;
  }
  EXPECT_THAT(refused, testing::ElementsAre(monthlyPass, eventPass, huntersRoad, huntersRoad + 1));
}

// Another device was quicker.
TEST(PaidPurchase, OfWhatIsOpenAlreadyIsPaidBack) {
  Session game;
  PurchaseManager::RequestPurchase(&Item(huntersRoad));
  Sees("Desktop_Store");
  Buy(huntersRoad, Receipt(huntersRoad, "other phone"));
  TapOn("Desktop_Store/Yes");
  Pass(1);
  for (bool isKept : {true, false}) {
    EXPECT_EQ(HasUnconfirmedPurchase(), isKept);
    SkipTime(4 * oneDay);
    KillAndStartAgain();
  }
}

// The game was open all the time, and the store starts again with what new tables sell.
TEST(PaidPurchase, ThatWasPaidBackBringsNothingMore) {
  Session game;
  PurchaseManager::RequestPurchase(&Item(monthlyPass));
  Sees("Desktop_Store");
  Buy(monthlyPass, Receipt(monthlyPass, "other phone"));
  TapOn("Desktop_Store/Yes");
  Pass(1);
  CloseScreens();
  SkipTime(14 * oneDay);
  Pass(2);
  Changed<std::string> product(Item(1900161).androidID, "brand_new");
  tablesLoaded();
  EXPECT_FALSE(HasUnconfirmedPurchase());
  AfterLogin::Call();
  Pass(1);
  EXPECT_FALSE(PassOf(Item(monthlyPass))->IsTrackActivated(1)) << "of the new month";
}

TEST(PaidPurchase, RaisesThePatronAndSendsReachedSteps) {
  Session game;
  Buy(1900103, Receipt(1900103, "a"));
  Pass(2);
  EXPECT_EQ(RecordOf(MyAccount(), VIP_POINT).level(), 2);
  EXPECT_EQ(RecordOf(MyAccount(), VIP_POINT).exp(), 60);
  EXPECT_EQ(RecordOf(MyAccount(), 1900103).param1(), 0b1111);
}

// --- Offers

TEST(Shop, CountsALimitDownAndBeginsAnewNextDay) {
  Session game;
  for (const char* left : {"3/3 today", "2/3 today", "1/3 today"}) {
    EXPECT_EQ(JudgeOffer({&Item(spareWicks)}).limit, left);
    EXPECT_TRUE(RefreshItemCell(nullptr, {&Item(spareWicks)}));
    Buy(spareWicks);
  }
  EXPECT_FALSE(RefreshItemCell(nullptr, {&Item(spareWicks)}));
  SkipTime(oneDay);
  EXPECT_TRUE(RefreshItemCell(nullptr, {&Item(spareWicks)}));
}

TEST(Shop, TellsTheLastOfSeveralLimitsWhicheverIsUsedUp) {
  Session game;
  ChangedRow wicks(spareWicks);
  wicks.row.weeklyLimit = 5;
  for (int bought = 0; bought < 3; bought++) Buy(spareWicks);
  EXPECT_EQ(JudgeOffer({&wicks.row}).limit, "2/5 this week");
  EXPECT_FALSE(RefreshItemCell(nullptr, {&wicks.row}));
}

TEST(Shop, EndsAWeeklyCountdownOnMondayAtMidnight) {
  Session game;
  const DateTime monday = std::chrono::sys_days(std::chrono::year(2026) / 6 / 22);
  EXPECT_EQ(JudgeOffer({&Item(weeklyPick)}).untilAt, ServerMoment(worldClock, monday));
}

TEST(Shop, PutsSoldOutDealsLastOrAway) {
  constexpr int monthOfMoons = 2000007;
  Session game({.as = "beginner"});
  Buy(firstLantern, Receipt(firstLantern, "a"));
  const Catalogue catalogue = Catalogue::OfNow();
  std::vector<int> listed;
  for (const ShopRow& row : catalogue.RowsOf(*catalogue.groups[0][0])) listed.push_back(row.offers[0]->id);
  EXPECT_EQ(listed, (std::vector{cleanRoad, 1900102, 1900103, weeklyPick, monthOfMoons, firstLantern}));
}

TEST(Shop, OffersFollowTheLevelAndEachOther) {
  constexpr int wayfarersPack = 1900106, firstRubies = 1900167, usualRubies = 1900163;
  Session game({.as = "beginner"});
  auto isOnTop = [] {
    const Catalogue catalogue = Catalogue::OfNow();
    const std::vector<ShopRow> rows = catalogue.RowsOf(*catalogue.groups[0][0]);
    return std::ranges::any_of(rows, [](const ShopRow& row) { return row.offers[0]->id == wayfarersPack; });
  };
  for (auto [level, shows] : {std::pair(19, false), {20, true}, {50, false}}) {
    RaiseTo(MyAccount(), level);
    Pass(0.3);
    EXPECT_EQ(isOnTop(), shows) << level;
  }
  EXPECT_EQ(ResolveOffer(Item(firstRubies)).resItem, &Item(firstRubies));
  Buy(firstRubies, Receipt(firstRubies, "a"));
  EXPECT_EQ(ResolveOffer(Item(firstRubies)).resItem, &Item(usualRubies));
}

// What stands behind the third place of a row, nobody ever sees.
TEST(Shop, ShowsAllThatItsPagesSell) {
  Session game;
  for (const ResourceItem* page : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_SHOP)) {
    for (const AddItemGroup& row : page->addItemGroups) EXPECT_LE(row.addItems.Count(), 3) << page->id;
  }
}

TEST(Shop, APromotionBringsItsOfferOnce) {
  Session game({.as = "beginner"});
  auto isOffered = [] {
    GoTo(MapIDs::LOBBY);
    Pass(10);
    const bool isShown = CountShown("Popup_RecommendShopItem") > 0;
    CloseScreens();
    return isShown;
  };
  EXPECT_FALSE(isOffered());
  MyAccount().Player().mutable_public_()->set_mission_grade(2);
  EXPECT_TRUE(isOffered());
  EXPECT_FALSE(isOffered());
}

TEST(Shop, WrapsSortKeys) {
  pugi::xml_document table;
  table.load_string(R"(<Item ID="1" Tags="TOP_PACKAGE" Order="2" MinLevel="10"/>)");
  EXPECT_EQ(TopPackageSortKey(*ParseSmart<ResourceItem>(SmartXmlNode(table.first_child())), 1, {}), 8);
}

TEST(Shop, LeadsToNoPatronsPageOnceThatIsGone) {
  Session game;
  OpenLink("Popup_Shop");
  Sees("Popup_Shop/VIPLink");
  std::list<Changed<bool>> hidden;
  for (const ResourceItem* page : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_VIP_SHOP))
    hidden.emplace_back(page->visible, false);
  SkipTime(oneDay);
  Pass(1);
  Sees("Popup_Shop");
  EXPECT_EQ(CountShown("Popup_Shop/VIPLink"), 0);
}

TEST(Shop, ComesBackToTheChosenSubTab) {
  Session game;
  OpenLink("Popup_Shop");
  for (const char* tab : {"Pages/Page~Goods", "Kinds/Kind~Exchange", "Pages/Page~Today", "Pages/Page~Goods"})
    TapOn(tab);
  Sees("Shelves/~Coins for rubies");
}

// A page that stands behind another one of its tab, too.
TEST(Shop, OpensOnThePageThatSellsWhatIsWanted) {
  Session game;
  OpenLink("Popup_Shop:AVATAR");
  Sees("Shelves/~Numbers for your hits");
}

TEST(Shop, OnAPhonesSideTabsAndOffersKeepTheirLines) {
  Session game;
  Resize(1560, 720);
  OpenLink("Popup_Shop");
  Pass(0.5);
  const float tabs = Sees("Popup_Shop/Pages").GlobalRect().y;
  for (const char* tab : {"Pages/Page~Goods", "Pages/Page~Today", "Pages/Page~Deals"}) {
    TapOn(tab);
    Pass(0.5);
    EXPECT_EQ(Sees("Popup_Shop/Pages").GlobalRect().y, tabs) << tab;
    Node* left = nullptr;  // the row before, while it is in the same line
    for (Node* row : Sees("Popup_Shop/Shelves/Content").Children()) {
      if (!row->IsActive()) continue;
      if (left && left->GlobalRect().Max().y == row->GlobalRect().Max().y)
        EXPECT_EQ(left->Find("Offers")->GlobalRect().Max().y, row->Find("Offers")->GlobalRect().Max().y) << tab;
      left = row;
    }
  }
}

TEST(Shop, SellsASlotOfTheStallOnceADay) {
  Session game;
  EXPECT_TRUE(IsFreeProduct());
  OpenLink("Popup_Shop");
  TapOn("Popup_Shop/~Today");
  EXPECT_EQ(Buy(RANDOM_SHOP_1).status(), StatusCode::SUCCESS);
  EXPECT_EQ(Buy(RANDOM_SHOP_1).status(), StatusCode::NOT_TODAY_ANYMORE);
  EXPECT_FALSE(ResolveOffer(Item(RANDOM_SHOP_1)).buyable);
  EXPECT_FALSE(IsFreeProduct());
  SkipTime(oneDay);
  Pass(2);
  EXPECT_TRUE(IsFreeProduct());
}

// Whatever becomes of the request, and however often the player taps
TEST(Shop, GivesOnePieceForOnePrice) {
  constexpr int ink = 50702, luckyHand = 1900181, moonstone = 50619;
  Session game;
  Give(ink, 100);
  Give(ROZUR, 100);
  const network::CreateItem craft;
  const BuyCashItem buy;
  const struct {
    const char *link, *offer, *button;
    const google::protobuf::Message& request;
    std::pair<int, int64_t> price, goods;
  } deals[] = {{"Popup_Shop:1900133", "Offer~Spare Wicks", "Popup_BuyItem/OK", buy, {RUBY, 30}, {spareWick, 5}},
               {"Popup_Shop:1900131", "Offer~Heart Tonic", "Quantity#2", buy, {COIN, 150}, {heartTonic, 10}},
               {"Popup_Shop:1900144", "Offer~Polishing Stone", "Quantity#1", craft, {ink, 5}, {polishingStone, 1}},
               {"Popup_Shop:1900126", "Offer~10 Moonstones", "Popup_BuyItem/OK", buy, {ROZUR, 5}, {moonstone, 10}},
               {"Popup_RecommendShopItem:1900181", nullptr, "Card/Buy", buy, {RUBY, 300}, {luckyHand, 1}},
               {"Popup_SeasonPass:1", "Steps/Skip", "Popup_Alert/YesBuy", buy, {RUBY, 80}, {monthlyPass, 1}},
               {"Popup_Gacha", nullptr, "Spawns/Draw~Draw 10", buy, {RUBY, 270}, {0, 0}}};
  for (auto& deal : deals) {
    for (const bool isRefused : {true, false}) {
      OpenLink(deal.link);
      if (deal.offer) TapOn(deal.offer);
      const int64_t money = Owned(deal.price.first), goods = Owned(deal.goods.first);
      isRefused ? RefuseNext(deal.request) : LoseNextReply(deal.request);
      Button& button = *Sees(deal.button).Get<Button>();
      for (int taps = 0; taps < 2; taps++) button.onClick();
      Pass(isRefused ? 1 : replyTimeOut);
      EXPECT_EQ(money - Owned(deal.price.first), isRefused ? 0 : deal.price.second) << deal.link << isRefused;
      EXPECT_EQ(Owned(deal.goods.first) - goods, isRefused ? 0 : deal.goods.second) << deal.link << isRefused;
      CloseScreens();
    }
  }
}

// TapOn holds what is said beside what comes.
static std::vector<std::string> BuyOne(const Offer& offer) {
  const Price price = PriceOf(*offer.resItem, offer.monies);
  if (price.kind != Price::CURRENCY) return {};
  Give(price.currencyID, price.amount);
  BuyOffer(nullptr, offer);
  Pass(0.5);
  if (FindShown("Popup_BuyItem/OK").empty()) return {};
  if (CountShown("Popup_BuyItem/Pick") > 0) TapOn("Popup_BuyItem/Pick#1");
  TapOn("Popup_BuyItem/OK");
  return {CountSent(BuyCashItem()) > 0 ? "bought" : "not bought"};
}

TEST(Shop, BringsWhatItsQuestionsSay) {
  Session game;
  int bought = 0;
  for (const ResourceItem* page : ResourceManager::Get().GetItemsByTag(Tag::CLIENT_SHOP)) {
    for (const ShopRow& row : Catalogue::OfNow().RowsOf(*page)) {
      for (const ResourceItem* listed : row.offers) {
        const Offer offer = ResolveOffer(*listed).WithPrices();
        if (!JudgeOffer(offer).buyable) continue;
        for (const std::string& line : InACopy(30, [&] { return BuyOne(offer); })) {
          EXPECT_EQ(line, "bought") << listed->id;
          bought++;
        }
      }
    }
  }
  EXPECT_GT(bought, 20);
}

// At midnight, say, while the player thinks about it.
TEST(Shop, SellsNothingElseThanWhatThePlayerHasRead) {
  constexpr int ofNewerTables = 999'999'999;
  Session game;
  auto restock = [](int goods, int price) {
    network::TItem& slot = RecordOf(MyAccount(), RANDOM_SHOP_END);
    slot.set_param1(goods), slot.set_param2(10), slot.set_param4(price);
    Pass(0.2);
  };
  const int64_t rubies = Owned(RUBY);
  for (auto [goods, price] : {std::pair(COIN, 120), {ofNewerTables, 60}}) {
    restock(COIN, 60);
    BuyOffer(nullptr, ResolveOffer(Item(RANDOM_SHOP_END)));
    restock(goods, price);
    TapOn("Popup_BuyItem/OK");
    EXPECT_EQ(CountSent(BuyCashItem()), 0);
    EXPECT_EQ(Owned(RUBY), rubies);
  }
}

TEST(Shop, GivesWhatAnAdvertHasPaidForOnceTheFieldIsBack) {
  Session game;
  const int64_t rubies = Owned(RUBY);
  BuyOffer(nullptr, {&Item(advertRubies)});
  Sees("Desktop_Advert/~Thank you!");
  TapOn("Desktop_Advert/CloseButton");
  EdgeClient::Get().Close();  // it comes back after some seconds
  WaitFor("the rubies", [=] { return Owned(RUBY) == rubies + 10; });
  ArrivesIn(MapIDs::LOBBY);
}

TEST(Shop, GivesWhatAnAdvertHasPaidForAlsoWhenTheLinesHaveDiedWithoutAWord) {
  for (const bool isOfWorld : {false, true}) {
    Session game({.line = {.isCut = true}});
    const int64_t rubies = Owned(RUBY);
    isOfWorld ? WatchAdvert([] { Buy(nullptr, ItemIDs::RANDOM_SHOP); }) : BuyOffer(nullptr, {&Item(advertRubies)});
    Sees("Desktop_Advert/~Thank you!");
    game.line.CutAfter(1, Cut::Both, 30);
    EdgeClient::Get().SendPacket(network::TrackScene());
    Pass(1);
    WorldClient::Get().ResetLastPingAt();  // that line is missed a little later
    TapOn("Desktop_Advert/CloseButton");
    WaitFor("the reward", [=] { return isOfWorld ? CountSent(BuyCashItem()) == 1 : Owned(RUBY) == rubies + 10; }, 40);
  }
}

TEST(Shop, WhoWaitsForAnAdvertsRewardMayReadThatTheLineIsGone) {
  Session game;
  bool isEarned = false;
  WatchAdvert([&] { isEarned = true; });
  LeaveAdvert();
  Sees("Popup_Loading");
  MyAccount().client->Dismiss();
  TapOn("Popup_Alert/OK");
  StartAgain();
  WaitFor("the reward", [&] { return isEarned; });
}

TEST(Shop, GivesWhoIsSparedAdvertsTheirRewardsAtOnce) {
  Session game;
  const Changed isSpared(platformHooks.ownsAdFree, [] { return true; });
  bool isEarned = false;
  WatchAdvert([&] { isEarned = true; });
  EXPECT_TRUE(isEarned);
}

TEST(Shop, CountsSomeAdvertsOnTheDeviceAndAnewEachDay) {
  Session game;
  const ResourceItem& tea = Item(1900121);
  for (int i = 0; i < tea.maxCount; i++) CountLocalAdvert(tea);
  BuyOffer(nullptr, {&tea});
  Sees("Popup_Toast/~" + tea.name);
  EXPECT_EQ(CountShown("Desktop_Advert"), 0);
  SkipTime(oneDay);
  EXPECT_EQ(AdvertsWatchedToday(tea), 0);
}

TEST(Shop, ShowsARefusalOnce) {
  Session game;
  OpenLink("Popup_RecommendShopItem:1900181");
  RefuseNext(BuyCashItem());
  TapOn("Card/Buy");
  EXPECT_EQ(GameManager::Get().GetPopups<Popup_Alert>().size(), 1u);
  TapOn("Popup_Alert/OK");
  EXPECT_FALSE(IsSwitchedOff("Card/Buy"));
}

TEST(Shop, ARecommendedOfferWithoutALimitOfTimeCanBeBought) {
  Session game;
  ASSERT_EQ(Item(spareWicks).clientTimeLimit, 0);
  OpenLink("Popup_RecommendShopItem:1900133");
  Pass(1);
  TapOn("Card/Buy");
  SeesNoMore("Popup_RecommendShopItem");
  EXPECT_EQ(CountSent(BuyCashItem()), 1);
}

TEST(Shop, ForgetsOffersThatAreOverOrBroken) {
  Session game({.as = "beginner"});
  auto& records = Scene_Lobby::clientTimeLimitedShopItems;
  for (const char* record : {"1900181", "x|99", "7654321|4000000000", "1900181|5", "1900181|4000000000"})
    records.Add(record);
  EXPECT_EQ(GetTimeSpecials(), (std::vector{TimeSpecial{1900181, 4'000'000'000}}));
  EXPECT_EQ(records.Get().size(), 1u);
}

TEST(Shop, ARewardThatWaitsMarksItsPage) {
  Session game({.as = "beginner"});
  auto marked = [] {
    return std::ranges::count_if(ResourceManager::Get().GetItemsByTag(Tag::CLIENT_SHOP),
                                 [](auto* page) { return Sells(*page, cleanRoad) && HasNews(*page); });
  };
  EXPECT_EQ(marked(), 0);
  AchievementOf(MyAccount(), Item(cleanRoad).achievementID).set_state(GoalState::COMPLETED);
  Pass(0.3);
  EXPECT_EQ(marked(), 1);
}

TEST(Shop, ItsDotGoesWithTheLastFreeBlessing) {
  Session game;
  EXPECT_TRUE(IsFreeBuff());
  for (const ResourceItem* offer : ResourceManager::Get().GetItemsByTag(Tag::AD_SHOP)) {
    for (int watched = 0; offer->type == ItemType::POTION && watched < offer->maxCount; watched++) Buy(offer->id);
  }
  Pass(0.3);
  EXPECT_FALSE(IsFreeBuff());
}

TEST(Shop, CountsTheAdvertsOfOneDayAndPlayerOnTheDevice) {
  Session game;
  const auto offer = Row<ResourceItem>("<Item ID='7' Tags='CLIENT_ITEM'/>");
  CountLocalAdvert(*offer);
  CountLocalAdvert(*offer);
  EXPECT_EQ(AdvertsWatchedToday(*offer), 2);
  SkipTime(oneDay);
  EXPECT_EQ(AdvertsWatchedToday(*offer), 0);
  CountLocalAdvert(*offer);
  SignOutAtOnce();
  SignInAtOnce("GUEST_another");
  WaitFor("the other account", [] { return MyPlayer::Get() != nullptr; });
  EXPECT_EQ(AdvertsWatchedToday(*offer), 0);
}

TEST(Shop, AnAdvertRewardsWhoHasSeenItAlsoAfterANewSignIn) {
  for (bool isAnother : {false, true}) {
    Session game;
    bool isEarned = false;
    WatchAdvert([&] { isEarned = true; });
    Sees("Desktop_Advert");
    if (isAnother) {
      AddPlayer(TheServers(), "Ash", "veteran", "GUEST_ash");
      SignOutAtOnce();
      SignInAtOnce("GUEST_ash");
    } else {
      StartAgain();
    }
    LeaveAdvert();
    Pass(1);
    EXPECT_EQ(isEarned, !isAnother);
  }
}

TEST(Shop, TakesACouponOnceAndWithinItsDates) {
  Session game;
  const int64_t rubies = Owned(RUBY);
  for (const char* code : {"lantern", "LANTERN", "firstsnow", "guess"}) {
    Coupon(code).UseCoupon();
    Pass(1);
  }
  EXPECT_EQ(Owned(RUBY), rubies + 100);
  EXPECT_EQ(Coupon("Lantern").Status(), StatusCode::ALREADY_USED_COUPON);
  EXPECT_EQ(Coupon("firstsnow").Status(), StatusCode::UNAVAILABLE_COUPON);
}

// --- Draws

TEST(Draws, FollowTheChancesThatAreShown) {
  Session game;
  for (Tag kind : drawTabs) {
    for (const ResourceItem* rates : GetRateRows(kind)) {
      float sum = 0;
      for (const AddItem& line : rates->addItems.Values()) sum += ChanceOf(line);
      EXPECT_NEAR(sum, 100, 0.001) << rates->id;
    }
  }
  constexpr int slips = 5000;
  Give(fortuneSlip, slips);
  network::CreateItem request;
  request.set_item_data_id(1900206);
  request.set_cnt(slips);
  std::map<int, int64_t> byGrade;
  for (const auto result = Ask(request); const network::TItem& card : result.add_items())
    byGrade[GetData(card)->grade] += GetItemCount(card);
  int64_t all = 0;  // with those of the streak
  for (auto [grade, count] : byGrade) all += count;
  for (int grade : {1, 2}) {
    const float shown = ChanceOf(*GetRateRows(Tag::SPAWN_SHURIKEN)[0]->addItems.GetSafe(grade - 1));
    EXPECT_NEAR(100.0 * byGrade[grade] / all, shown, 2.5);
  }
  EXPECT_LT(GetSpawnEXPNeeded(Tag::SPAWN_SHURIKEN), 1);
  EXPECT_TRUE(GetCeiling(Tag::SPAWN_SHURIKEN).claimable);
}

TEST(Draws, LeadToTheNextSureRewardOnceOneIsTaken) {
  Session game;
  const auto goals = GetSpawnLevelAchs(Tag::SPAWN_PET);
  ASSERT_EQ(goals.size(), 2u);
  for (size_t taken = 0; taken < goals.size(); taken++) {
    for (size_t i = 0; i < goals.size(); i++)
      RestartGoal(MyAccount(), *goals[i], i < taken ? GoalState::GOT_REWARD : GoalState::DOING);
    Pass(0.5);
    EXPECT_EQ(GetCeiling(Tag::SPAWN_PET).shown, goals[taken]);
  }
}

TEST(Draws, BringInTheFirstTenWhatNobodyFindsInTheFirstFields) {
  Session game({.as = "beginner"});
  std::set<int> known;
  for (const ItemPtr& weapon : MyPlayer::Get()->GetItemsByType(ItemType::WEAPON)) known.insert(weapon->data_id());
  const struct {
    int monster, highestGrade;
  } finds[] = {{blot, 1}, {2011, 1}, {2002, 1}, {2012, 1}, {lampback, 2}};
  for (auto [monster, highestGrade] : finds) {
    for (const AddItem& line : ResourceUnit::Get(monster)->dropAddItems) {
      if (Item(line.id).type != ItemType::WEAPON) continue;
      EXPECT_LE(Item(line.id).grade, highestGrade) << monster;
      known.insert(line.id);
    }
  }
  Give(RUBY, 300);
  EXPECT_EQ(Buy(tenWeapons).status(), StatusCode::SUCCESS);
  Pass(0.2);
  const ResourceAchievement* sure = GetCeiling(Tag::SPAWN_SHURIKEN).claimable;
  ASSERT_TRUE(sure);
  EXPECT_FALSE(known.contains(sure->addItems[0].id));
}

TEST(Draws, ShineForWhatIsRareOfItsKindAndGrowFasterWithABonus) {
  constexpr int luckyClover = 1900291;
  Session game({.as = "beginner"});
  using enum ItemType;
  for (auto [kind, type, commonGrade] : {std::tuple(Tag::SPAWN_SHURIKEN, WEAPON, 3),  // of these 15%, then 3%
                                         {Tag::SPAWN_PET, PET, 2},
                                         {Tag::SPAWN_PET, MATERIAL, 3},
                                         {Tag::SPAWN_SKIN, MATERIAL, 3},
                                         {Tag::SPAWN_SKIN, AVATAR, 0}}) {
    ResourceItem drawn;
    drawn.type = type;
    drawn.grade = commonGrade;
    EXPECT_EQ(IsHighlight(kind, drawn), type == AVATAR) << NameOf(kind) << NameOf(type);
    drawn.grade++;
    EXPECT_TRUE(IsHighlight(kind, drawn)) << NameOf(kind) << NameOf(type);
  }
  EXPECT_EQ(GetBonusEXP(&Item(tenWeapons), Tag::UNKNOWN), 0);
  Give(luckyClover, 1);
  Pass(0.2);
  EXPECT_EQ(GetBonusEXP(&Item(tenWeapons), Tag::UNKNOWN), 20);
}

TEST(Draws, GiveNothingButWeaponsThatMonstersOfTheFirstFieldsDrop) {
  Session game;
  std::set<int> found;
  for (int monster : {2001, 2011, 2002, 2012, 2003}) {
    for (const AddItem& line : ResourceUnit::Get(monster)->dropAddItems) found.insert(line.id);
  }
  for (Tag kind : drawTabs) {
    for (const AddItem& line : GetRateRows(kind)[0]->addItems.Values()) {
      for (const AddItem& prize : Item(line.id).addItems.Values()) {
        const ResourceItem& item = Item(prize.id);
        EXPECT_TRUE(item.type == ItemType::WEAPON || !found.contains(item.id)) << item.id;
      }
    }
  }
}

TEST(Draws, GoOnAfterALostReplyAndTellARefusedTicket) {
  Session game;
  Give(fortuneSlip, 2);
  OpenLink("Popup_Gacha");
  LoseNextReply(BuyCashItem());
  TapOn("Spawns/Draw~Draw 10");
  Pass(replyTimeOut);
  RefuseNext(network::CreateItem());
  TapOn("Spawns/Draw~Use slips");
  Sees("Popup_Alert/~Not now");
  TapOn("Popup_Alert/OK");
  TapOn("Popup_Gacha/Close");
  SeesNoMore("Popup_Gacha");
}

TEST(Draws, MayBeTriedAgainAtOnceAfterARefusal) {
  Session game;
  Buy(GetSpawnAD(Tag::SPAWN_SHURIKEN).product->id);  // the first of a day blocks nothing
  OpenLink("Popup_Gacha");
  for (bool isRefused : {true, false}) {
    if (isRefused) RefuseNext(BuyCashItem());
    TapOn("Spawns/Draw~Free");
    Sees("Desktop_Advert/~Thank you!");
    TapOn("Desktop_Advert/CloseButton");
    if (isRefused) TapOn("Popup_Alert/OK");
  }
  Sees("Popup_GachaResult");
}

TEST(Draws, ComeAfterTheirAdvertAlsoWhenAConnectionHasEndedBehindIt) {
  for (Client* lost : std::array<Client*, 2>{&WorldClient::Get(), &EdgeClient::Get()}) {
    Session game;
    OpenLink("Popup_Gacha");
    TapOn("Spawns/Draw~Free");
    Sees("Desktop_Advert/~Thank you!");
    lost->Close();  // with the field's, all screens go
    LeaveAdvert();
    Sees("Popup_GachaResult");
    EXPECT_EQ(CountSent(BuyCashItem()), 1);
  }
}

TEST(Draws, TakeAllSlipsThatTheirButtonNames) {
  Session game;
  Give(fortuneSlip, 10'500);
  OpenLink("Popup_Gacha");
  TapOn("Spawns/Draw~Use slips");
  EXPECT_EQ(Owned(fortuneSlip), 0);
}

TEST(Draws, ShowNoAdvertForADrawThatWouldBeIgnored) {
  Session game;
  OpenLink("Popup_Gacha");
  Button& free = *Sees("Spawns/Draw~Free").Get<Button>();
  LoseNextReply(BuyCashItem());
  TapOn("Spawns/Draw~Draw 10");
  free.onClick();
  EXPECT_EQ(CountShown("Desktop_Advert"), 0);
}

TEST(Draws, ShowNoEmptyCardOnceASkinsRewardIsTaken) {
  Session game;
  OpenLink("Popup_Gacha:2");
  Sees("Popup_Gacha/Progress/~Guaranteed");
  AchievementOf(MyAccount(), 660001).set_state(GoalState::GOT_REWARD);
  SeesNoMore("Popup_Gacha/Progress");
}

// Slips draw as many at once.
TEST(Draws, LeaveTheButtonsBelowThirtyCardsFree) {
  Session game;
  constexpr int fan = 10202;
  std::vector<network::TItem> cards(30);
  for (network::TItem& card : cards) card.set_data_id(fan), card.set_count(1);
  for (auto [width, height] : {std::pair{720, 1280}, {1560, 720}}) {
    Resize(width, height);
    ShowGachaResult(*GetSpawnAD(Tag::SPAWN_SHURIKEN).product, ToPointers(cards), true);
    Sees("Popup_GachaResult/Exit");
    Pass(3);
    EXPECT_THAT(LayoutFaults(), testing::IsEmpty()) << width;
    CloseScreens();
  }
}

TEST(Draws, BlockTheFreeOneForAWhile) {
  Session game;
  const ResourceItem& product = *GetSpawnAD(Tag::SPAWN_SHURIKEN).product;
  Buy(product.id);
  DelayAdvertDraw(product);
  const std::string chain = std::to_string(selectedChainID.Get()), id = std::to_string(product.id);
  EXPECT_GT(Preferences().GetInt("CHAIN_" + chain + "_AD_SHOP_DATE_DELAYED_LIMIT_" + id), 0);
  EXPECT_TRUE(GetSpawnAD(Tag::SPAWN_SHURIKEN).delayed);
  EXPECT_NEAR(GetSpawnAD(Tag::SPAWN_SHURIKEN).freeAt.Left(), product.clientBuyDelay, 2);
  EXPECT_TRUE(ListDraws(Tag::SPAWN_SHURIKEN, RUBY, 2).isAdvertLeftOut);
  SkipTime(product.clientBuyDelay + 1);
  EXPECT_EQ(ListDraws(Tag::SPAWN_SHURIKEN, RUBY, 2).products, (std::vector{&product, &Item(tenWeapons)}));
}

TEST(Draws, CanBeClosedWhateverCame) {
  Session game;
  std::vector<network::TItem> cards(2);
  cards[0].set_data_id(7654321);
  cards[1].set_data_id(COIN);
  for (int productID : {tenWeapons, spareWicks}) {
    int closings = 0;
    ShowGachaResult(Item(productID), ToPointers(cards), false, {nullptr, [&](auto*) { closings++; }});
    TapOn("Popup_GachaResult/Exit");
    SeesNoMore("Popup_GachaResult");
    EXPECT_EQ(closings, 1);
  }
}

TEST(Draws, ShowTheHighestGradeFirst) {
  Session game({.as = "veteran+toys"});
  std::vector<network::TItem> cards(3);
  for (size_t i = 0; i < cards.size(); i++) cards[i].set_data_id(std::array{COIN, pinwheel, emberPinwheel}[i]);
  ShowGachaResult(Item(tenWeapons), ToPointers(cards), true);
  Sees("Popup_GachaResult/Exit");
  TapOn("Popup_GachaResult/Best");
  Sees("Popup_ItemTooltip/~Ember Pinwheel");
}

// --- Passes

TEST(Passes, ClaimEachPaidTrackFromWhereItStands) {
  Session game;
  network::TItem& own = RecordOf(MyAccount(), huntersRoad);
  own.set_param1(2);
  own.set_param2(2);
  Pass(2);
  std::vector<int> tracks;
  for (const RewardClaim& claim : PassOf(Item(huntersRoad))->GetClaims()) tracks.push_back(claim.track);
  EXPECT_EQ(tracks, (std::vector{0, 2, 2, 2}));

  network::UseCashItem unpaid;
  unpaid.set_item_id(own.id());
  unpaid.set_param1(1);
  EXPECT_EQ(Ask(unpaid).status(), StatusCode::CANNOT_DO_NOW);
}

TEST(Passes, OpenWhereRewardsWaitOrElseAtTheFirstThatGoesOn) {
  Session game;
  const std::vector<PassPtr> passes{PassOf(Item(UTILITY_DAILY_RAROREV_PASS_BONUS)), PassOf(Item(huntersRoad)),
                                    PassOf(Item(huntersRoad))};
  EXPECT_EQ(ChooseFirstPass(passes), 1);
  OpenLink("Popup_GamePass:1900610");
  TapOn("Popup_GamePass/ReceiveAll");
  Sees("Popup_GotItems_Simple");
  EXPECT_EQ(ChooseFirstPass(passes), 0);
}

TEST(Passes, OfTheDayGiveBothGiftsOnce) {
  constexpr int firstDailyGoal = 62001;
  Session game;
  network::TItem paid = GiftOf(UTILITY_DAILY_RAROREV_PASS_BONUS);
  paid.set_days(30);
  Give(MyAccount(), paid);
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(firstDailyGoal), 10);
  Pass(0.3);
  const PassPtr pass = PassOf(Item(UTILITY_DAILY_RAROREV_PASS_BONUS));
  const std::vector<RewardClaim> claims = pass->GetClaims();
  ASSERT_EQ(claims.size(), 2u);
  for (const RewardClaim& claim : claims) {
    network::GetAchievementReward request;
    request.set_id(claim.goalID);
    request.set_special(claim.special);
    EXPECT_EQ(Ask(request).status(), StatusCode::SUCCESS);
  }
  Pass(0.3);
  EXPECT_TRUE(pass->GetClaims().empty());
}

TEST(Passes, LightTheDeedThatIsDoneAndNotTheOneBefore) {
  Session game;
  for (auto [link, screen, passID] :
       {std::tuple("Popup_SeasonPass:0", "Popup_SeasonPass", int(UTILITY_DAILY_RAROREV_PASS_BONUS)),
        std::tuple("Popup_GamePass:1900650", "Popup_GamePass", 1900650)}) {
    const PassPtr pass = PassOf(Item(passID));
    const int first = pass->ClaimOf(0, 0).goalID, second = pass->ClaimOf(1, 0).goalID;
    for (int goal : {first, second}) AchievementOf(MyAccount(), goal).set_state(GoalState::DOING);
    AdvanceGoal(MyAccount(), *ResourceAchievement::Get(second), 10000);
    Pass(1);
    OpenLink(link);
    EXPECT_FALSE(pass->IsReached(0)) << link;
    EXPECT_TRUE(pass->IsReached(1)) << link;
    EXPECT_EQ(CountShown(std::string(screen) + "/Reached"), 1);
    CloseScreens();
  }
}

TEST(Passes, AreNotSoldOnceTheyHaveEnded) {
  Session game;
  for (auto [link, closes, id] : {std::tuple("Popup_GamePass:1900610", false, huntersRoad),
                                  std::tuple("Popup_SeasonPass_Promotion_Event", true, eventPass)}) {
    ChangedRow pass(id);
    pass.row.untilAt = worldClock.ServerDateTime() + std::chrono::minutes(1);
    OpenLink(link);
    SkipTime(oneHour);
    Pass(1);
    if (closes) SeesNoMore(link);
    PurchaseManager::RequestPurchase(&Item(id));
    Pass(0.5);
    SeesNoMore("Desktop_Store");
    CloseScreens();
  }
}

TEST(Passes, SendWhatWasReachedAndPaidForWhenTheyHaveEnded) {
  Session game;
  ChangedRow road(huntersRoad);
  road.row.untilAt = worldClock.ServerDateTime() + std::chrono::minutes(1);
  const int reached = PassOf(Item(huntersRoad))->GetStep();
  ASSERT_GT(reached, 2);
  SkipTime(oneHour);
  Pass(2);
  auto mailed = MailedRewards();
  EXPECT_EQ(mailed[COIN], 3000);
  EXPECT_EQ(mailed[RUBY], 0);
  Buy(huntersRoad, Receipt(huntersRoad, "late"));  // the store's page was still open
  Pass(2);
  mailed = MailedRewards();
  EXPECT_EQ(mailed[COIN], 3000);
  EXPECT_EQ(mailed[RUBY], 100);
  EXPECT_TRUE(PassOf(Item(huntersRoad))->GetClaims().empty());
}

TEST(Passes, GiveSecondGiftsOnlyToWhoHasPaid) {
  constexpr int firstDailyGoal = 62001, firstPermittedGoal = 1900311, permit = 1900622;
  Session game;
  network::GetAchievementReward paid;
  paid.set_id(firstPermittedGoal);
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(firstPermittedGoal), 1000);
  EXPECT_EQ(Ask(paid).status(), StatusCode::CANNOT_DO_NOW);
  Give(permit, 1);
  EXPECT_EQ(Ask(paid).status(), StatusCode::SUCCESS);

  Give(UTILITY_DAILY_RAROREV_PASS_BONUS, 1);
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(firstDailyGoal), 10);
  SkipTime(oneDay);
  Pass(2);
  EXPECT_EQ(MailedRewards()[RUBY], 10) << "what the player has not taken by midnight comes by mail";
}

TEST(Passes, SellAStepForThePriceThatWasRead) {
  Session game;
  const PassPtr pass = PassOf(Item(monthlyPass));
  const int64_t rubies = Owned(RUBY);
  const int price = pass->GetStepPrice();
  EXPECT_TRUE(pass->GetUntilAt().IsAhead()) << "its month ends, which one reads before one pays";
  OpenLink("Popup_SeasonPass:1");
  TapOn("Steps/Skip");
  for (const ResourceAchievement* mission :
       ResourceManager::Get().GetAchievementsBySeasonID(monthlyPass) | std::views::take(7))
    AdvanceGoal(MyAccount(), *mission, TargetOf(*mission));
  Pass(2);
  ASSERT_GT(pass->GetStepPrice(), price);
  TapOn("Popup_Alert/YesBuy");
  EXPECT_EQ(Owned(RUBY), rubies);
  TapOn("Popup_Alert/YesBuy");  // asks again, with the new price
  EXPECT_EQ(Owned(RUBY), rubies - 120);
}

TEST(Passes, ShowHowFarAllPlayersHaveComeMeanwhile) {
  Session game;
  OpenLink("Popup_SeasonPass:2");
  const std::string before = TextOf("GoalBar");
  Pass(11);
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2002, 4000});
  Pass(1);
  EXPECT_NE(TextOf("GoalBar"), before);
}

TEST(Passes, StandLockedBeforeTheirDeedAndAreHiddenOutsideTheirDates) {
  Session game({.as = "beginner", .at = "2027-01-03 12:00"});
  const std::string link = "Popup_GamePass:1900610:1900630:1900640";
  OpenLink(link);
  EXPECT_EQ(CountShown("Passes/Pass"), 2) << "that of the year has not begun";
  TapOn("Passes/Pass~Craft");
  Sees("Popup_Toast/~Light Blossom Path first");
  CloseScreens();
  AchievementOf(MyAccount(), blossomPathLit).set_state(GoalState::COMPLETED);
  SkipTime(7 * oneDay);
  OpenLink(link);
  EXPECT_EQ(CountShown("Passes/Pass"), 3);
  TapOn("Passes/Pass~Craft");
  Sees("Popup_GamePass/~Raise 5 times");
}

TEST(Passes, ThatOfADayBeginsAnewAtMidnight) {
  Session game;
  const PassPtr pass = PassOf(Item(1900650));
  CountDeed(MyAccount(), {Tag::ACH_DEFEAT_MONSTER, 2011, 50});
  Pass(0.2);
  OpenLink("Popup_GamePass:1900650");
  TapOn("Popup_GamePass/ReceiveAll");
  Sees("Popup_GotItems_Simple");
  EXPECT_EQ(pass->GetStep(), 1);
  SkipTime(oneDay);
  EXPECT_EQ(pass->GetStep(), 0);
}

TEST(Passes, RunOneBatchAtATimeAndEndItAtATimeOut) {
  Session game;
  OpenLink("Popup_GamePass:1900610");
  const int before = CountSent(network::UseCashItem());
  LoseNextReply(network::UseCashItem());
  Button& button = *Sees("Popup_GamePass/ReceiveAll").Get<Button>();
  button.onClick();
  button.onClick();
  Pass(replyTimeOut + 1);
  EXPECT_EQ(CountSent(network::UseCashItem()), before + 1);
  EXPECT_FALSE(GameManager::Get().IsLoading());
  EXPECT_FALSE(MyPlayer::Get()->SkipRefreshEdge());
  button.onClick();
  WaitFor("the next reward", [=] { return CountSent(network::UseCashItem()) == before + 2; });
  LoseNextReply(network::UseCashItem());
  Pass(replyTimeOut + 1);
  Sees("Popup_GotItems_Simple");  // with what came before the reply was lost
  EXPECT_EQ(CountSent(network::UseCashItem()), before + 3);
  EXPECT_TRUE(PassOf(Item(huntersRoad))->GetClaims().empty());
}

TEST(Passes, OfASeasonGiveOneRewardAfterTheOther) {
  Session game;
  RecordOf(MyAccount(), monthlyPass).set_param2(2);
  Pass(1.5);  // the server counts each second how far the missions have led
  const PassPtr pass = PassOf(Item(monthlyPass));
  ASSERT_GE(pass->GetStep(), 4);
  for (int step = 0; step < pass->GetStep(); step++) {
    EXPECT_EQ(pass->IsStepGotReward(step, 0), step < 2) << step;
    EXPECT_EQ(pass->IsStepCompleted(step, 0), step == 2) << step;
    EXPECT_FALSE(pass->IsStepCompleted(step, 1)) << step << ", unpaid";
  }
  EXPECT_EQ(std::ssize(pass->GetClaims()), pass->GetStep() - 2);
}

TEST(Passes, CountSharedGoalsAndBeginAnewEachMonth) {
  Session game;
  for (auto [value, shown, reached, next] : {std::array{0, 1, 0, 300}, {1500, 3, 2, 3500}, {20000, 6, 6, 10000}}) {
    const SharedGoals goals = SharedGoals::Of(Item(eventPass), value);
    EXPECT_EQ((std::array{goals.shownLevel, goals.reached, int(goals.next)}), (std::array{shown, reached, next}));
  }
  Buy(monthlyPass, Receipt(monthlyPass, "a"));
  EXPECT_EQ(PassOf(Item(monthlyPass))->GetClaims().size(), 8u);
  EXPECT_TRUE(MailedRewards().empty());
  SkipTime(14 * oneDay);
  Pass(2);
  EXPECT_EQ(PassOf(Item(monthlyPass))->GetStep(), 0);
  EXPECT_FALSE(PassOf(Item(monthlyPass))->IsTrackActivated(1));
  EXPECT_EQ(MailedRewards()[RUBY], 100 + 40) << "of the golden track, and for the town's sweep";
  EXPECT_EQ(PassOf(Item(huntersRoad))->GetStep(), 3);
}

TEST(Passes, PaidForInTheLastMonthBringWhatWasReachedInIt) {
  Session game;
  nlohmann::json receipt = nlohmann::json::parse(Receipt(monthlyPass, "a"));
  receipt["paidAt"] = worldClock.ServerTime();
  SkipTime(14 * oneDay);
  Pass(2);
  for (bool isOpen : {false, true}) {
    EXPECT_TRUE(StatusCode::IsSuccess(Buy(monthlyPass, receipt.dump()).status()));
    EXPECT_EQ(MailedRewards()[RUBY], 100 + 40) << "of the golden track, and for the town's sweep";
    EXPECT_EQ(PassOf(Item(monthlyPass))->IsTrackActivated(1), isOpen);
    receipt["transaction"] = "b", receipt["paidAt"] = worldClock.ServerTime();
  }
}

TEST(Passes, ASecondTrackPaidForInTheLastMonthBringsItsOwnRewards) {
  Session game;
  const Changed monthly(Item(huntersRoad).tags, {Tag::MONTHLY});
  constexpr int goldenRoad = huntersRoad + 1;
  nlohmann::json receipt = nlohmann::json::parse(Receipt(goldenRoad, "a"));
  receipt["paidAt"] = worldClock.ServerTime();
  SkipTime(14 * oneDay);
  Pass(2);
  const int64_t before = MailedRewards()[RUBY];
  Buy(goldenRoad, receipt.dump());
  EXPECT_EQ(MailedRewards()[RUBY], before + 300);
}

TEST(Passes, MailWhatWasReachedWhenItsPermitEnds) {
  constexpr int firstPermittedGoal = 1900311, permit = 1900622, weaponLot = -38, firstDailyGoal = 62001;
  Session game;
  for (int payment : {permit, int(UTILITY_DAILY_RAROREV_PASS_BONUS)}) {
    network::TItem paid = GiftOf(payment);
    paid.set_days(30);
    Give(MyAccount(), paid);
  }
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(firstPermittedGoal), 10);
  SkipTime(29 * oneDay);
  Pass(2);
  SkipTime(oneDay - oneHour);
  AdvanceGoal(MyAccount(), *ResourceAchievement::Get(firstDailyGoal), 10);
  auto before = MailedRewards();  // of other passes
  SkipTime(2 * oneHour);
  Pass(2);
  EXPECT_EQ(MailedRewards()[weaponLot], before[weaponLot] + 10);
  EXPECT_EQ(MailedRewards()[RUBY], before[RUBY] + 600 + 10) << "of that road, and the daily pass's second gift";
  EXPECT_EQ(StateOfGoal(MyAccount(), firstPermittedGoal), GoalState::GOT_REWARD);
}
