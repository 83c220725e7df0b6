// Somebody taps on and on in one place while what lies there changes.
#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "engine/input/PushInput.h"
#include "engine/input/ScreenChange.h"
#include "engine/stage/Stage.h"
#include "features/progression/conversations/Conversations.h"
#include "features/social/friends/FriendManager.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/SocialSteps.h"
#include "game/tour/BagSteps.h"
#include "game/tour/Raids.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/edge/RoomRun.h"
#include "server/model/Items.h"
#include "shell/Ask.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/player/PlayerItems.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "units/MovableUnit.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

struct QuickTaps : testing::TestWithParam<double> {
  Session game;

  static Vec2 PlaceOf(const std::string& path) {
    Pass(1);
    return Sees(path).GlobalRect().Center();
  }
  static void Tap(Vec2 place) {
    constexpr double held = 0.08;
    PushTouch(0, TouchPhase::Began, place);
    Pass(held);
    PushTouch(0, TouchPhase::Ended, place);
    Pass(GetParam() - held);
  }
  // Nobody stops at once.
  static void TapUntil(const std::function<bool()>& isOver, Vec2 place) {
    constexpr double reaction = 0.4;
    for (int taps = 0; !isOver(); taps++) {
      ASSERT_LT(taps, 100);
      Tap(place);
    }
    for (double until = Time().real + reaction; Time().real < until;) Tap(place);
    Pass(2);
  }
};

struct KnownWays : QuickTaps {};  // all taps count

bool IsOpen(const char* screen) { return bool(GameManager::Get().GetPopup(screen)); }

TEST_P(QuickTaps, ThroughASpeechOverTheAltarDrawNothing) {
  OpenLink("Popup_Gacha");
  const Vec2 place = PlaceOf("Popup_Gacha/Draw");
  const int64_t rubies = Owned(ItemIDs::RUBY);
  ShowConversation(1012, {.maskClickable = true});
  Pass(1);
  TapUntil([] { return !IsOpen("Popup_Dialog2"); }, place);
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies);
  EXPECT_FALSE(IsOpen("Popup_GachaResult"));
}

TEST_P(KnownWays, ThroughASpeech) {
  for (bool isBeside : {false, true}) {
    ShowConversation(1012, {.maskClickable = true});
    Vec2 place = PlaceOf("Popup_Dialog2/Page");
    if (isBeside) place.x = SceneCanvas()->GlobalRect().x + 10;  // at the edge of the screen
    int taps = 0;
    for (; IsOpen("Popup_Dialog2") && taps < 20; taps++) Tap(place);
    EXPECT_EQ(taps, 4) << "two lines, and a tap ends the typing of each";
  }
}

TEST_P(QuickTaps, OnAWeaponBeginNoOtherRaid) {
  GoTo(kilnLord);
  WaitFor("the fight", [] { return Room::Get() && Room::Get()->State() == RoomState::PLAYING; });
  const Vec2 place = PlaceOf("Combat/Thumb/Skill3");
  const int joined = CountSent(network::JoinRoom());
  Tap(place);
  MyServerRoom().run->Win();
  Pass(0.1);  // so that the result opens well before a tap
  TapUntil([] { return IsOpen("Popup_GameResult_Coop"); }, place);
  EXPECT_EQ(CountSent(network::JoinRoom()), joined);
}

TEST_P(KnownWays, ThroughMenus) {
  std::vector<Vec2> places;
  for (const char* step : {"Mail", "Popup_Mailbox/Close", "Hud/Menu", "Popup_LobbyMenu/~Draw", "Altars/Pets"}) {
    places.push_back(PlaceOf(step));
    TapOn(step);
  }
  places.push_back(PlaceOf("Popup_Gacha/Chances"));
  CloseScreens();
  Pass(1);
  for (Vec2 place : places) Tap(place);
  EXPECT_TRUE(IsOpen("Popup_ProbsInfo"));
}

TEST_P(KnownWays, ToPiecesThatArePutOnInTurn) {
  const int pieces[] = {SampleWorld::lamplightersRobe, SampleWorld::waxGloves, 31003};
  for (int piece : pieces) Give(piece, 1);
  OpenLink("Popup_Inventory:1");
  TapOn("PiecesTab");
  std::vector<Vec2> slots;
  for (int piece : pieces) slots.push_back(PlaceOf(SlotOf(piece, "Pieces")));
  TapOn(SlotOf(pieces[0], "Pieces"));
  const Vec2 putOn = PlaceOf("StatPage/Equip"), close = PlaceOf("Popup_EquipmentInfo/Close");
  TapOn("Popup_EquipmentInfo/Close");
  Pass(1);
  for (Vec2 slot : slots) {
    for (Vec2 place : {slot, putOn, close}) Tap(place);
  }
  for (int piece : pieces) EXPECT_TRUE(IsWorn(*MyPlayer::Get()->GetItemByDataID(piece))) << piece;
}

TEST_P(QuickTaps, OnSomebodyLeaveHisMenuOpen) {
  Company mina("Mina");
  StandBesideMe(mina);
  const Vec2 place = ToCanvas(GameContainer::Get()->GetUnitByPlayerID(mina.ID())->position + Vec2{0, 0.8f});
  for (int i = 0; i < 2; i++) Tap(place);
  EXPECT_TRUE(IsOpen("Popup_PlayerMenu"));
}

TEST_P(KnownWays, ToAnUpgradeThatIsRepeated) {
  OpenLink("Popup_Stats");
  const Vec2 place = PlaceOf("Popup_Stats_Cell#2/Upgrade");
  const int sent = CountSent(network::LevelUpItem());
  for (int i = 0; i < 5; i++) Tap(place);
  EXPECT_EQ(CountSent(network::LevelUpItem()), sent + 5);
}

TEST_P(KnownWays, OutOfOneScreenAfterTheOther) {
  OpenLink("Popup_Clan");
  OpenLink("Popup_Ranking");
  const Vec2 place = PlaceOf("Popup_Ranking/Close");
  for (int i = 0; i < 3; i++) Tap(place);
  EXPECT_FALSE(IsOpen("Popup_Clan"));
}

TEST_P(QuickTaps, OnTheChoiceOfPetsLetNobodyGo) {
  TapOn("Hud/~Pets");
  TapOn("Pages/~Release");
  TapOn("ReleaseSelector");
  TapOn("SelectAll");
  const Vec2 place = PlaceOf("Popup_SelectPet/Ok");
  for (int i = 0; i < 4; i++) Tap(place);
  EXPECT_EQ(CountSent(network::DecomposeItem()), 0);
}

TEST_P(QuickTaps, OnWhatWasBoughtBuyNoMore) {
  OpenLink("Popup_Shop:1900131");
  TapOn("Offer~Heart Tonic");
  TapOn("Quantity#2");
  const Vec2 place = PlaceOf("Popup_GotItems_Simple/OK");
  const int bought = CountSent(network::BuyCashItem());
  for (int i = 0; i < 2; i++) Tap(place);
  EXPECT_EQ(CountSent(network::BuyCashItem()), bought);
}

TEST_P(QuickTaps, OnDeletingAnAccountAreNoConsentAlsoAsTheButtonMoves) {
  OpenLink("Popup_DeleteAccount");
  TypeInto("Popup_DeleteAccount/Input", std::string(MyPlayer::Get()->Name()));  // that record is replaced meanwhile
  const Vec2 place = PlaceOf("Popup_DeleteAccount/Button");
  Tap(place);
  Tap(place + Vec2{0, 40});
  EXPECT_EQ(CountSent(network::DeletePlayer()), 0);
}

TEST_P(QuickTaps, OnAnAlertAgreeToNothingThatIsAskedNext) {
  bool isAnswered = false;
  auto ask = [&](int) {
    GameManager::Get().ShowAlert(Scene(), AlertType::YES_NO, "Throw it away?", [&](int) { isAnswered = true; });
  };
  GameManager::Get().ShowAlert(Scene(), AlertType::OK, "Your bag is full.", ask);
  const Vec2 place = PlaceOf("Popup_Alert/OK") + Vec2{150, 0};
  for (int i = 0; i < 2; i++) Tap(place);
  EXPECT_TRUE(Sees("Popup_Alert/Yes").GlobalRect().Contains(place));
  EXPECT_FALSE(isAnswered);
}

TEST_P(QuickTaps, OnDrawnCardsBuyNoMoreBeforeThePriceIsSeen) {
  Give(ItemIDs::RUBY, 1000);
  OpenLink("Popup_Gacha");
  TapOn("Spawns/Draw~Draw 10");
  const Vec2 place = PlaceOf("Retry/Draw#2");
  TapOn("Popup_GachaResult/Exit");
  TapOn("Spawns/Draw~Draw 10");
  Pass(0.5);
  const int64_t rubies = Owned(ItemIDs::RUBY);
  TapUntil([] { return CountShown("Retry/Draw#2") > 0; }, place);
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies);
  for (int i = 0; i < 20; i++) Tap(place);
  Pass(1);
  EXPECT_LT(Owned(ItemIDs::RUBY), rubies) << "who taps on wants it";
}

// On some phones what the first one opens has such a button under the finger.
TEST_P(QuickTaps, OnWhatOpensAWindowUseNothingThere) {
  auto openBag = [] {
    constexpr int inTheLowestRow = 16;
    Give(BagItems::festivalBox, 1);
    OwnedItem(MyAccount(), MyPlayer::Get()->GetItemByDataID(BagItems::festivalBox)->id()).set_slot(inTheLowestRow);
    Give(BagItems::festivalBox, 1);  // so that the player hears of the slot
    OpenLink("Popup_Inventory");
    return SlotOf(BagItems::festivalBox);
  };
  struct Case {
    int width, height;
    std::function<std::string()> open;  // what is tapped
    const char* opened;
  };
  const Case cases[] = {
      {720, 1280, openBag, "Popup_GachaItem"},
      {1280, 720, [] { return OpenLink("Popup_WeaponInfo:10201"), "Popup_WeaponInfo/Upgrade"; }, "Popup_WeaponUpgrade"},
  };
  auto countUses = [] { return CountSent(network::UseCashItem()) + CountSent(network::UpgradeItem()); };
  for (const Case& c : cases) {
    Resize(c.width, c.height);
    const Vec2 place = PlaceOf(c.open());
    const int before = countUses();
    for (int i = 0; i < 2; i++) Tap(place);
    Pass(1);
    EXPECT_EQ(countUses(), before) << c.opened;
    EXPECT_TRUE(IsOpen(c.opened)) << c.opened;
    CloseScreens();
  }
}

INSTANTIATE_TEST_SUITE_P(Rhythms, QuickTaps, testing::Values(0.2, 0.3, 0.4, 0.5));
INSTANTIATE_TEST_SUITE_P(Rhythms, KnownWays, testing::Values(0.3, 0.4, 0.5));

TEST(Hammering, OnARequestBefriendsNobodyElse) {
  Session game;
  Company mina("Mina"), noor("Noor");
  for (Company* one : {&mina, &noor}) one->world.Ask(About<network::AddFriend>(MyPlayer::Get()->ID()));
  AwaitNews();
  OpenLink("Popup_Friends");
  TapOn("TabRequests");
  const Vec2 place = Sees("Popup_Friends/Add#1").GlobalRect().Center();
  const int added = CountSent(network::AddFriend());
  Pass(1);
  for (int i = 0; i < 20; i++) PushTap(place), Pass(0.2);
  EXPECT_EQ(CountSent(network::AddFriend()), added + 1);
}

TEST(Hammering, OnTravelLeadsNowhere) {
  Session game;
  const int map = playState.map->id;
  TapOn("PlayerInfo/Menu");
  const Vec2 place = Sees("Popup_LobbyMenu/QuickMove").GlobalRect().Center();
  Pass(0.5);
  for (int i = 0; i < 2; i++) PushTap(place), Pass(0.2);
  Pass(3);
  EXPECT_EQ(playState.map->id, map);
  EXPECT_TRUE(IsOpen("Popup_QuickMove"));
}

// On a phone each touch is another finger, and a slow frame may have the end of one and the beginning of the next.
TEST(Hammering, OnAPriceInMoneyOpensOneStore) {
  Session game;
  OpenLink("Popup_GamePass:1900610");
  const Vec2 place = Sees("Head/Activate#1").GlobalRect().Center();
  Pass(1);
  PushTouch(7, TouchPhase::Began, place);
  Pass(0.1);
  PushTouch(7, TouchPhase::Ended, place);
  PushTouch(8, TouchPhase::Began, place);
  Pass(0.1);
  PushTouch(8, TouchPhase::Ended, place);
  Pass(1);
  EXPECT_EQ(FindActive("Desktop_Store").size(), 1u);
}

// In a fight one taps all the time, and what ends it comes by itself.
TEST(CalmTaps, DoNothingOnWhatComesByItselfBeforeItIsRead) {
  Session game;
  for (std::string path : {"Popup_GameResult_Coop/Again", "Popup_PlayerDead/Ticket", "Popup_PlayerDead/Leave",
                           "Popup_GotInvite/Accept", "Popup_RecommendShopItem/Buy"}) {
    OpenSample(path.substr(0, path.find('/')));
    Pass(0.7);
    EXPECT_FALSE(IsTappable(*FindActive(path)[0])) << path;
    Pass(0.7);
    EXPECT_TRUE(IsTappable(*FindActive(path)[0])) << path;
    CloseScreens();
  }
}

TEST(CalmTaps, DownTheListAddWhomTheyAreAimedAt) {
  Session game({.as = "veteran+popular", .line = {.delay = 0.03}});
  OpenLink("Popup_Friends");
  TapOn("TabFind");
  const FriendManager& known = FriendManager::Get();
  const PlayerList shown = known.recommends.Values();
  std::vector<Vec2> places;
  for (const char* row : {"Cell#1/Add", "Cell#2/Add", "Cell#3/Add", "Cell#4/Add"}) {
    places.push_back(Sees(row).GlobalRect().Center());
  }
  Pass(1);
  for (Vec2 place : places) PushTap(place), Pass(0.45);
  Pass(1);
  PushTap(places[0]);  // where nobody is asked any more
  Pass(1);
  EXPECT_FALSE(IsOpen("Popup_PlayerMenu"));
  for (size_t i = 0; i < places.size(); i++) {
    EXPECT_TRUE(known.IsFollowing(shown[i]->id()) || known.IsFriend(shown[i]->id())) << "row " << i + 1;
  }
  TapOn("TabRequests");
  const Vec2 second = Sees("Cell#2/Remove").GlobalRect().Center();
  TapOn("Cell#1/Remove");
  Pass(0.45);
  PushTap(second);
  Pass(1);
  EXPECT_TRUE(known.followers.Values().empty()) << "both are declined";
}

// One tap hurries what ends just then, and hits what comes in its place.
TEST(LateTaps, OnDrawnCardsBuyNoMore) {
  Session game;
  Give(ItemIDs::RUBY, 1000);
  OpenLink("Popup_Gacha");
  TapOn("Spawns/Draw~Draw 10");
  const Vec2 place = Sees("Retry/Draw#2").GlobalRect().Center();
  const int64_t rubies = Owned(ItemIDs::RUBY);
  PushTap(place);
  Pass(3);
  EXPECT_EQ(Owned(ItemIDs::RUBY), rubies);
}

TEST(LateTaps, OnWordsChooseNothing) {
  Session game;
  OpenLink("Popup_Dialog2:1450003");
  PushTap(Sees("Popup_Dialog2/Actions/Label").GlobalRect().Center());
  Pass(1);
  EXPECT_GT(CountShown("Popup_Dialog2/Actions/Label"), 0);
}

TEST(NextTap, IsHeardBesideAButtonThatHasJustTurned) {
  Session game;
  OpenOwned("Popup_EquipmentInfo", BagItems::coat);
  TapOn("StatPage/Equip");
  EXPECT_TRUE(IsTooEarlyAt(Sees("StatPage/Equip").GlobalRect().Center()));
  EXPECT_FALSE(IsTooEarlyAt(Sees("Popup_EquipmentInfo/Lock").GlobalRect().Center()));

  OpenLink("Popup_Closet:2");
  TapOn("Skins/Cell#2");
  TapOn("Popup_Closet/Equip");
  EXPECT_FALSE(IsTooEarlyAt(Sees("Skins/Cell#1").GlobalRect().Center()));
}

}  // namespace
