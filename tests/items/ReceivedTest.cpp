#include "items/received/Received.h"

#include "core/ItemIDs.h"
#include "engine/stage/Stage.h"
#include "items/tooltip/Popup_ItemTooltip.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/using.pb.h"
#include "shell/player/MyPlayer.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"

using namespace SampleWorld;

namespace {

constexpr int lanternChest = 1490001, wishLantern = 1490002;

std::vector<network::TItem> Items(std::vector<std::pair<int, int>> counts) {
  std::vector<network::TItem> items;
  for (auto [dataID, count] : counts) {
    items.emplace_back().set_data_id(dataID);
    items.back().set_count(count);
  }
  return items;
}

struct Received : testing::Test {
  Session game;

  ReceivedOptions From(int source) {
    return {.source = source, .closed = {nullptr, [this] { closed++; }}};
  }
  int closed = 0;
};

TEST_F(Received, NothingOpensForNothingButTheCallerGoesOn) {
  EXPECT_FALSE(ShowReceived(Items({{987654, 1}, {tea, 0}}), From(0)));
  EXPECT_EQ(closed, 1);
}

TEST_F(Received, TheListFoldsLargeCurrencies) {
  ShowReceived(Items({{ItemIDs::BIG_COIN, 25}, {ItemIDs::COIN, 500}}), From(0));
  Pass(1);
  EXPECT_EQ(CountShown("Cell_Received"), 1);
  PressBack();
  EXPECT_EQ(closed, 1);
}

TEST_F(Received, TheListShowsForEachHowNearItsNextLevelIs) {
  ShowReceived(Items({{ItemIDs::COIN, 5}, {lamplightersRobe, 1}, {emberPinwheel, 1}}));
  Pass(1);
  EXPECT_EQ(CountShown("Cell_Received/Gauge"), 3);
}

TEST_F(Received, TheChestShowsTheBestFirst) {
  std::vector<network::TItem> items = Items({{ItemIDs::COIN, 5}, {emberPinwheel, 1}});
  items[1].set_grade(2);
  ShowReceived(items, From(lanternChest));
  Pass(3);
  EXPECT_NE(TextOf("Popup_GotItems/Cell_Received#1").find("Ember"), std::string::npos);
  TapOn("Popup_GotItems/OK");
  EXPECT_EQ(closed, 1);
}

TEST_F(Received, TheLanternRevealsEachKindOnce) {
  ShowReceived(Items({{tea, 1}, {emberPinwheel, 1}, {tea, 2}}), From(wishLantern));
  Pass(1);
  PressBack();
  EXPECT_EQ(CountShown("Skip"), 0);
  Pass(8.2);
  EXPECT_EQ(CountShown("UI/~x3"), 1);
  TapOn("UI/OK");
  EXPECT_EQ(closed, 0);
  TapOn("UI/OK");
  EXPECT_EQ(closed, 1);
}

TEST_F(Received, ThereIsOneTooltipAtMostUntilAPressBesideIt) {
  Ref<Popup_ItemTooltip> first = Popup_ItemTooltip::Show(tea);
  EXPECT_FALSE(Popup_ItemTooltip::Show(987654));
  EXPECT_FALSE(first);

  ShowReceived(Items({{tea, 1}}));
  TapOn("Cell_Received/Item");
  Sees("Popup_ItemTooltip");
  TapOn("Popup_GotItems_Simple/Header");
  SeesNoMore("Popup_ItemTooltip");
}

TEST_F(Received, ATooltipUsesWhatIsOwnedOnceThePlayerAgrees) {
  for (const char* answer : {"No", "Yes"}) {
    Popup_ItemTooltip::Show(*MyPlayer::Get()->GetItemByDataID(tea))->Act("OnUse", {});
    SeesNoMore("Popup_ItemTooltip");
    TapOn("Popup_Alert/" + std::string(answer));
    EXPECT_EQ(CountSent(network::UseCashItem()), answer == std::string("Yes"));
  }
}

TEST_F(Received, TheButtonStaysInSightWhenThePhoneIsTurned) {
  const std::vector<network::TItem> many(24, Items({{emberPinwheel, 1}})[0]);
  for (ReceivedForm form : {ReceivedForm::List, ReceivedForm::Box, ReceivedForm::Grid}) {
    for (auto [width, height] : {std::pair{720, 1280}, {1280, 720}, {1024, 768}}) {
      Resize(width, height);
      ShowReceived(many, {.form = form, .cleanAddItems = false});
      Pass(3);
      Resize(height, width);
      Pass(1);
      const Rect screen = TheScreen().SafeArea(), button = Sees("OK").GlobalRect();
      EXPECT_TRUE(screen.Contains(button.Min()) && screen.Contains(button.Max())) << int(form) << " at first " << width;
      CloseScreens();
    }
  }
}

}  // namespace
