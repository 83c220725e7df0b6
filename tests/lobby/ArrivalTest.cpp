// From the start of the program to the lobby, against the real local servers.
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>

#include "WholeGame.h"
#include "core/Config.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "engine/controls/TextInput.h"
#include "engine/frame/DeviceClock.h"
#include "engine/physics/Body.h"
#include "engine/storage/PreferenceStore.h"
#include "features/shop/draws/Draws.h"
#include "game/autoplay/SignInAtOnce.h"
#include "lobby/LobbyHooks.h"
#include "net/Envelope.h"
#include "net/messages/rooms.pb.h"
#include "platform/Services.h"
#include "prefs/GameSettings.h"
#include "server/Players.h"
#include "shell/login/LoginTexts.h"
#include "shell/player/MyPlayer.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/Connections.h"
#include "shell/scenes/SceneLoader.h"
#include "shell/scenes/Scene_Base.h"
#include "tests/LostLine.h"
#include "tests/SampleWorld.h"
#include "tests/engine/TestTools.h"

using testing::ElementsAre;
using testing::IsEmpty;
namespace fs = std::filesystem;

using Arriving = WholeGame;

TEST(NewDevice, AsksInItsLanguageBeforeTheTextsAreThere) {
  Session session{{.begin = Begin::AtLogin, .language = "Korean"}};
  Sees("Popup_Alert");
  EXPECT_EQ(TextOf("Popup_Alert/Yes"), "예");
}

TEST(Reviews, AreAskedForOnce) {
  Session session{{.as = "beginner"}};
  SkipTime(8 * oneDay);
  auto comesBack = [] {
    StartAgain();
    ArrivesIn(MapIDs::LOBBY);
    Pass(10);
  };
  comesBack();
  GameManager::Get().HideAllPopups("Popup_Dialog2");  // the day's gifts
  TapOn("Popup_Dialog2/Next");
  TapOn("Popup_Dialog2/Next");
  TapOn("Desktop_Review/No");
  comesBack();
  CloseScreens();
  Pass(5);
  EXPECT_EQ(CountShown("Popup_Dialog2") + CountShown("Desktop_Review"), 0);
}

TEST(Offers, WaitForTheSceneThatIsOnItsWay) {
  Session session;
  CloseScreens();
  QuickMove::JoinTown();
  WaitFor("the change of scenes", [] { return SceneLoader::Get().IsLoading(); });
  MyPlayer::Get()->recordedShowPopups.Add("0|0|Popup_RecommendShopItem:1900187");
  StopClock(DeviceTime() + 1);  // they open once a second
  ArrivesIn(MapIDs::LOBBY);
  Sees("Popup_RecommendShopItem");
}

TEST_F(Arriving, ANewPlayerIsAskedForEverythingOnce) {
  struct Counts : Analytics {
    std::vector<std::string> events;
    void Log(const std::string& event, const Values&) override { events.push_back(event); }
    void SetUser(const std::string&) override {}
  };
  auto* counts = new Counts;
  Platform().analytics.reset(counts);
  ASSERT_TRUE(PlayUntil(IsInLobby));
  Pass(0.1);
  for (const char* notice : {"Popup_Loading", "Popup_Toast"}) std::erase(shown, notice);
  EXPECT_THAT(shown, ElementsAre("Popup_Alert", "Popup_Alert", "Popup_Policy", "Popup_SelectEdgeServer",
                                 "Popup_SelectCharacter"));
  int64_t player = MyPlayer::Get()->ID();

  shown.clear();
  MyPlayer::Destroy();
  SceneLoader::Get().GoScene(SceneLoader::login);
  ASSERT_TRUE(Until(IsInLobby));
  EXPECT_EQ(MyPlayer::Get()->ID(), player);
  std::erase(shown, "Popup_Loading");
  EXPECT_THAT(shown, testing::Each("Popup_SelectCharacter"));
  for (const char* step : {"First_Login", "First_Server_Select"})
    EXPECT_EQ(std::ranges::count(counts->events, step), 1);
}

TEST_F(Arriving, WhoseHomeServerIsNoMorePlaysOnOneThatIs) {
  selectedChainID.Set(3);
  ASSERT_TRUE(PlayUntil([] { return bool(MyPlayer::Get()); }));
  EXPECT_EQ(MyPlayer::Get()->Public().chain_id(), 1);
}

TEST_F(Arriving, LostConnectionsComeBack) {
  Arrive();
  int64_t player = MyPlayer::Get()->ID();
  struct Loss {
    const char* what;
    std::function<void()> happen;
  } losses[] = {{"that to the world server", [] { WorldClient::Get().Close(); }},
                {"that to the edge server", [] { EdgeClient::Get().Close(); }},
                {"both, with their servers", [this] { session.StartServers(); }}};
  for (auto& [what, happen] : losses) {
    edgeLogins = 0;
    happen();
    ASSERT_TRUE(Until([&] { return game.IsLoading(); })) << what;
    ASSERT_TRUE(Until([&] { return edgeLogins > 0 && IsInLobby() && WorldClient::Get().logined; })) << what;
    Pass(0.1);
    EXPECT_FALSE(game.IsLoading()) << what;
    EXPECT_EQ(MyPlayer::Get()->ID(), player) << what;
    EXPECT_EQ(AlertText(), "") << what;
  }
}

TEST_F(Arriving, OutagesEndNoGameInWhichADrawWasShown) {
  constexpr int draw = 1900202;
  Arrive();
  for (int outages = 0; outages < 3; outages++) {
    network::TItem card;
    card.set_data_id(ItemIDs::COIN);
    ShowGachaResult(*ResourceItem::Get(draw), {std::make_shared<const network::TItem>(card)}, false);
    session.StopServers();
    Until([&] { return bool(game.GetPopup<Popup_Alert>()); });
    session.StartServers();
    ASSERT_TRUE(PlayUntil(IsInLobby)) << outages;
    Pass(2);
  }
}

TEST_F(Arriving, AnotherDeviceKeepsTheGameUntilSomebodyTapsHere) {
  Arrive();
  network::Login login;
  login.set_sns_id(Connections::Get().accountID);
  login.set_chain_id(Connections::Get().GetChainID());
  login.set_device_id("tablet");
  network::LoginResult result;
  auto device = [] { return static_cast<WorldPlayer*>(MyAccount().client)->device; };
  for (bool isLineLost : {true, false}) {
    Company::Connection tablet(TheServers().options.worldPort);
    {
      std::optional<LostLine> line;
      if (isLineLost) line.emplace();
      tablet.Ask(network::Hello());
      tablet.Ask(login, result);
      Pass(5);
    }
    Sees(isLineLost ? "Popup_Alert/~another device" : "Popup_Alert/~connection was lost");
    TapOn("Popup_Alert/OK");
    Sees("Connect");
    Pass(5);
    EXPECT_EQ(device(), "tablet");
    TapOn("Connect");
    ASSERT_TRUE(Until(IsInLobby));
    EXPECT_NE(device(), "tablet");
  }
}

TEST_F(Arriving, ANameWhoseReplyIsLostIsNotAskedForAgain) {
  ASSERT_TRUE(PlayUntil(IsInLobby));
  LoseNextReply(network::Signup());
  TapOn("Popup_SelectCharacter/OK");
  TypeInto("Popup_Input/Input", "Wick");
  TapOn("Popup_Input/OK");
  Pass(replyTimeOut);
  SeesNoMore("Popup_SelectCharacter");
  SeesNoMore("Popup_Input");
  EXPECT_EQ(MyPlayer::Get()->Name(), "Wick");
}

TEST_F(Arriving, ANameThatIsTakenWithoutARecordIsAskedForAgain) {
  ASSERT_TRUE(PlayUntil(IsInLobby));
  const int64_t player = MyPlayer::Get()->ID();
  RefuseNext(network::Signup(), StatusCode::SUCCESS, "");
  for (int i = 0; i < 2; i++) {
    TapOn("Popup_SelectCharacter/OK");
    TypeInto("Popup_Input/Input", "Wick");
    TapOn("Popup_Input/OK");
    Pass(5);
    EXPECT_EQ(MyPlayer::Get()->ID(), player);
  }
  EXPECT_EQ(MyPlayer::Get()->Name(), "Wick");
}

TEST_F(Arriving, ARefusalIsToldAndMayEnd) {
  TheServers().options.refusal = "Closed for the festival.";
  ASSERT_TRUE(PlayUntil([&] { return AlertText() == "Closed for the festival."; }));
  TheServers().options.refusal = "";
  Arrive();
}

// The account has no character any more, or the server is halfway through its own start.
TEST_F(Arriving, ALoginThatLeadsNowhereIsToldAndMayBeTriedAgain) {
  RefuseNext(network::Login(), StatusCode::SUCCESS, "");
  ASSERT_TRUE(PlayUntil([] { return Connections::Get().Awaits() == Awaited::Farewell; }));
  Sees("Popup_Alert/~" + L("AlertLoginFailed"));
  Arrive();
}

TEST_F(Arriving, AnOldClientGetsNoFurther) {
  TheServers().options.minClientVersion = 1'000'000'000;
  ASSERT_TRUE(Until([&] { return bool(game.GetPopup("Popup_UpdateRequired")); }));
  Pass(2);
  game.BackPopup();
  EXPECT_TRUE(game.GetPopup("Popup_UpdateRequired"));
  EXPECT_FALSE(game.scene->node->Find("Guest")->IsActive());
}

TEST_F(Arriving, WhomAServerPutsNowhereChoosesAnew) {
  struct Nowhere : EventListener {
    Nowhere() { gameEvents.AddGameEventListener(GameEventType::EDGE_SERVER_LOGINED, this); }
    void HandleEvent(const GameEvent&) override {
      if (times++ > 0) return;
      edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(network::JoinRoom::Result()));
    }
    int times = 0;
  } nowhere;
  ASSERT_TRUE(PlayUntil([&] { return nowhere.times > 0; }));
  TapOn("Popup_Alert/OK");
  TapOn("Popup_SelectEdgeServer/Words");
  EXPECT_TRUE(Until(IsInLobby));
}

TEST_F(Arriving, ADeadEdgeServerBringsTheListBackAtOnce) {
  Arrive();
  const auto connect = Link::connectWithin;
  Link::connectWithin = [=, edge = TheServers().options.edgePort](int port) {
    return port == edge ? -1 : connect(port);
  };
  EdgeClient::Get().Close();
  TapOn("Popup_Alert/OK");
  for (int tries = 0; tries < 2; tries++) {
    TapOn("Popup_SelectEdgeServer/Words");
    Pass(3);
    EXPECT_EQ(CountShown("Popup_SelectEdgeServer"), 1);
  }
  Link::connectWithin = connect;
  TapOn("Popup_SelectEdgeServer/Words");
  EXPECT_TRUE(Until(IsInLobby));
}

TEST_F(Arriving, AnEdgeServerThatNeverAnswersIsNotTriedForEver) {
  Arrive();
  const auto connect = Link::connectWithin;
  int line[2];
  ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, line), 0);
  Link::connectWithin = [&, edge = TheServers().options.edgePort](int port) {
    return port == edge ? line[0] : connect(port);
  };
  SceneLoader::Get().GoToLogin();
  Pass(replyTimeOut);
  Link::connectWithin = connect;
  close(line[1]);
  TapOn("Popup_Alert/OK");
  TapOn("Popup_SelectEdgeServer/Words");
  EXPECT_TRUE(Until(IsInLobby));
}

TEST_F(Arriving, WhoComesBackToOtherTablesLoadsThemAndGoesOn) {
  Arrive();
  RefuseNext(network::Login(), StatusCode::CANNOT_DO_NOW, "AlertNewTables");
  WorldClient::Get().Close();
  Sees("Popup_Alert");
  TapOn("Popup_Alert/OK");
  EXPECT_TRUE(Until([] { return SceneLoader::Get().SceneName() == SceneLoader::login; }));
  EXPECT_TRUE(Until(IsInLobby)) << "without a tap";
}

TEST_F(Arriving, AMissingPackIsToldAndGoneOnWith) {
  const ServerOptions& options = TheServers().options;
  fs::path pack = options.packs / "veraveda_android/Units.assetpack", aside = options.folder / "aside";
  AssetBundleManager::Get().Clear();
  fs::rename(pack, aside);
  ASSERT_TRUE(PlayUntil([&] { return AlertText() == LoginTexts::DownloadFailed(); }));
  fs::rename(aside, pack);
  Arrive();
}

TEST_F(Arriving, TheFieldHearsOfManyChangesOnce) {
  Arrive();
  edgeLogins = 0;
  for (int i = 0; i < 3; i++) LoginEdgeQuick(), Pass(0.2);
  EXPECT_EQ(edgeLogins, 0);
  Pass(1);
  EXPECT_EQ(edgeLogins, 1);

  std::string heard;
  Connections::Get().LoginEdgeServer({nullptr, [&](bool worked) { heard += worked ? "yes" : "no"; }});
  EXPECT_TRUE(Until([&] { return heard == "yes"; }));
  EXPECT_EQ(edgeLogins, 2);
  EXPECT_THAT(shown, IsEmpty());  // and the player stays where they are
}

TEST_F(Arriving, ADeletedAccountIsGone) {
  Arrive();
  int64_t player = MyPlayer::Get()->ID();
  network::Signup signup;
  signup.set_name("Wick");
  WorldClient::Get().SendPacket(
      nullptr, signup, [](const network::Signup::Result& result) { MyPlayer::Get()->SetTPlayer(result.player()); });
  ASSERT_TRUE(Until([] { return MyPlayer::Get()->Name() == "Wick"; }));
  gameSettings.fxVolume.Set(0.25f);

  auto farewell = game.ShowPopup("Popup_DeleteAccount");
  Pass(0.1);
  auto input = farewell->node->Find<TextInput>("Input");
  for (auto [name, isAsked] : {std::pair("wick", true), {"Wick", false}}) {
    input->Set(name);
    farewell->OnOK();
    EXPECT_EQ(input->node->IsActive(), isAsked) << name;
  }
  EXPECT_EQ(MyPlayer::Get()->ID(), player);
  farewell->OnOK();
  ASSERT_TRUE(Until([] { return SceneLoader::Get().SceneName() == SceneLoader::login; }));
  EXPECT_EQ(gameSettings.fxVolume.Get(), 1);
  EXPECT_TRUE(Preferences().Has("AssetHash_Units")) << "else all packs have to come again";
  EXPECT_EQ(StoredLoginType(), LoginType::GUEST);

  ASSERT_TRUE(PlayUntil(IsInLobby));
  EXPECT_NE(MyPlayer::Get()->ID(), player);
  EXPECT_EQ(MyPlayer::Get()->Name(), "");
  EXPECT_GT(Connections::Get().GetChainID(), 0) << "where the next start looks for the new character";
}

TEST_F(Arriving, TheEventBoardGetsItsNotices) {
  bool hasHeard = false;
  const auto before = std::exchange(lobbyHooks.handleGetNotices, [&](auto&) { hasHeard = true; });
  Arrive();
  EXPECT_TRUE(Until([&] { return hasHeard; }));
  lobbyHooks.handleGetNotices = before;
}

TEST_F(Arriving, ALineThatIsLostBetweenTwoScenesComesBack) {
  Arrive();
  SceneLoader::Get().GoScene(SceneLoader::lobby, true);
  session.StartServers();
  edgeLogins = 0;
  EXPECT_TRUE(Until([&] { return edgeLogins > 0 && IsInLobby(); }));
}

TEST_F(Arriving, WhoEndsTheGameInTheFieldIsBackInTown) {
  Arrive();
  auto isIn = [](int map) {
    return [=] { return playState.map && playState.map->id == map && !QuickMove::IsLoading(); };
  };
  ASSERT_TRUE(Until(isIn(MapIDs::LOBBY)));
  QuickMove::JoinField(reedBank, "");
  ASSERT_TRUE(Until(isIn(reedBank)));
  game.scene->QuitJoinLobby();
  EXPECT_TRUE(Until(isIn(MapIDs::LOBBY)));
}

// Every room begins the scene anew.
TEST_F(Arriving, ScenesLeaveNothingBehind) {
  Arrive();
  auto count = [](auto& count, const Node& node) -> size_t {
    size_t all = 1 + node.Components().size();
    for (const Node* child : node.Children()) all += count(count, *child);
    return all;
  };
  size_t before = 0;
  for (int round = 0; round < 4; round++) {
    Ref<Scene_Base> last = game.scene;
    QuickMove::JoinTown();
    ASSERT_TRUE(Until([&] { return !last && playState.map && !QuickMove::IsLoading(); }));
    Pass(2);
    std::vector<FoundShape> shapes;
    Physics().Find(Hull::Circle(1000, {}), PhysicsWorld::AllLayers, shapes);
    size_t now = count(count, *Scene()) + count(count, *Always()) + shapes.size();
    if (round > 1) EXPECT_EQ(now, before);  // the first ones fill the pools
    before = now;
  }
}
