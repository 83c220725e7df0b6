// What a lost line, a refusal and a lost reply cost who is in the game already.
#include "shell/scenes/Connections.h"

#include <sys/socket.h>
#include <unistd.h>

#include "core/ItemIDs.h"
#include "data/ResourceMap.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/storage/UserFolder.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "net/Envelope.h"
#include "net/Frames.h"
#include "net/messages/account.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/notices.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "platform/SignIn.h"
#include "rules/Modes.h"
#include "server/Players.h"
#include "server/edge/RoomRun.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"
#include "shell/player/PlayState.h"
#include "shell/rooms/QuickMove.h"
#include "shell/scenes/SceneLoader.h"
#include "tests/LostLine.h"
#include "tests/Playing.h"
#include "tests/SampleWorld.h"
#include "world/Room.h"

namespace fs = std::filesystem;

namespace {

bool IsInField() { return Connections::Get().Awaits() == Awaited::Nothing && !SceneLoader::Get().IsLoading(); }

// A second edge server at the same place, or wherever its address leads.
void AddServer(int id, const std::string& host = "") {
  network::LoginResult login = *Connections::Get().loginResult;
  network::TEdgeServer& other = *login.add_edge_servers();
  other = login.edge_servers(0);
  other.set_id(id);
  other.set_name("Second");
  if (!host.empty()) other.set_host(host);
  Connections::Get().loginResult = std::make_shared<const network::LoginResult>(login);
}

}  // namespace

TEST(Connections, WhoeverWasHuntingIsTheSameAfterEachMishap) {
  Session game({.map = reedBank});
  const int64_t player = MyPlayer::Get()->ID();
  auto isBack = [&](const char* after) {
    WaitFor("the field", IsInField);
    ArrivesIn(reedBank);
    EXPECT_EQ(MyPlayer::Get()->ID(), player) << after;
    EXPECT_EQ(CountShown("Popup_Loading") + CountShown("Popup_Alert"), 0) << after;
  };
  {
    LostLine line;
    Pass(15);
    Sees("Popup_Loading");
  }
  isBack("a lost line");
  LoseNextReply(network::Login());
  WorldClient::Get().Close();
  Pass(replyTimeOut);
  isBack("a lost reply of the world server");
  LoseNextReply(network::LoginEdge());
  EdgeClient::Get().Close();
  Pass(replyTimeOut);
  isBack("a lost reply of the edge server");
  StartAgain();
  isBack("a new start");
}

TEST(Connections, ManyShortBreaksAreNoLongOne) {
  Session game;
  for (Client* line : std::initializer_list<Client*>{&EdgeClient::Get(), &WorldClient::Get()}) {
    for (int i = 0; i < 21; i++) {
      line->Close();
      WaitFor("the field", IsInField);
    }
  }
}

TEST(Connections, ALineThatEndsWithoutAWordIsTakenUpAgain) {
  Session game;
  for (Client* line : std::initializer_list<Client*>{&EdgeClient::Get(), &WorldClient::Get()}) {
    line->CloseSilently();
    Pass(6);
    WaitFor("the field", IsInField);
    EXPECT_TRUE(line->IsConnected());
  }
  GameManager::Get().ShowAlert("It waits until this is read.");
  EdgeClient::Get().CloseSilently();
  Pass(12);
  EXPECT_FALSE(EdgeClient::Get().IsConnected());
  TapOn("Popup_Alert/OK");
  Pass(6);
  WaitFor("the field", IsInField);
}

TEST(Connections, ALoginWhoseLineEndsWithoutAWordIsRepeated) {
  Session game;
  for (auto [line, reply] : {std::pair<Client*, Awaited>(&WorldClient::Get(), Awaited::WorldReply),
                             {&EdgeClient::Get(), Awaited::EdgeReply}}) {
    line->Close();
    WaitFor("the login", [=] { return Connections::Get().Awaits() == reply; });
    line->CloseSilently();
    WaitFor("the field", IsInField);
    SeesNoMore("Popup_Loading");
  }
}

TEST(Connections, AFieldWithoutALineGivesWayToTheTitle) {
  Session game;
  Preferences().SetText("CHAIN_1_TUTORIAL", "INTRO_1_DIALOG_PC");  // which needs one
  WorldClient::Get().CloseSilently();
  SceneLoader::Get().GoScene(SceneLoader::lobby, true);
  WaitFor("the title", [] { return SceneLoader::Get().SceneName() == SceneLoader::login; });
}

TEST(Connections, TheFieldHearsOfANewDay) {
  Session game;
  const int before = CountSent(network::LoginEdge());
  MyAccount().client->Send(network::DayContinued());
  Pass(1);
  EXPECT_EQ(CountSent(network::LoginEdge()), before + 1);
}

TEST(Connections, AGameForOneStandsStillUntilThePlayerIsBack) {
  Session game;
  for (int mapID :
       {kilnLord, moonTower, GetConquestMaps(worldClock.ServerDateTime())[0][0]->id + 1, SampleWorld::abyssOfInk}) {
    SCOPED_TRACE(mapID);
    mapID == moonTower ? QuickMove::CreateRoom(*ResourceMap::Get(mapID), {.wave = 4}) : GoTo(mapID);
    if (mapID == SampleWorld::abyssOfInk) TapOn("ModeManagerChaos/Play");
    WaitForState(RoomState::PLAYING);
    const EdgeRoom& room = MyServerRoom();
    const int64_t tickets = Owned(room.run->map.ticket);
    network::TUnit& hero = *room.Players()[0]->Unit().record;
    hero.set_hp(hero.max_hp() / 2);
    const double left = room.record->timer_until_at() - Utility::GetSystemTime();
    {
      LostLine line;
      Pass(15);
    }
    WaitFor("the field", IsInField);
    ASSERT_EQ(&MyServerRoom(), &room);
    const double passed = mapID == moonTower ? 15 : 0;  // it is ranked
    EXPECT_NEAR(room.record->timer_until_at() - Utility::GetSystemTime(), left - passed, 5);
    EXPECT_LT(hero.hp(), hero.max_hp() * 3 / 4);
    EXPECT_EQ(Owned(room.run->map.ticket), tickets);
    WinRun();
    WaitFor("the result", [] { return !GameManager::Get().GetPopups<UIPopup>().empty(); });
    GoTo(MapIDs::LOBBY);
  }
}

TEST(Connections, ALongAbsenceEndsInOneAlert) {
  Session game;
  LostLine line;
  Pass(25);
  Sees("Popup_Alert/~Signing in failed");
  EXPECT_EQ(CountShown("Popup_Alert"), 1);
  EXPECT_EQ(CountShown("Popup_Loading"), 0);
}

TEST(Connections, WhoIsNotWantedDoesNotTryAgain) {
  Session game;
  int tries = 0;
  LostLine line([&](int) {
    int ends[2];
    tries++;
    socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, ends);
    const std::string farewell = MakeFrame(Utility::MakePacket(network::Disconnected()));
    EXPECT_EQ(write(ends[1], farewell.data(), farewell.size()), ssize_t(farewell.size()));
    close(ends[1]);
    return ends[0];
  });
  Sees("Popup_Alert/~connection was lost");
  Pass(30);
  EXPECT_EQ(tries, 1);
}

TEST(Connections, AnOldClientIsToldOnce) {
  Session game;
  TheServers().options.minClientVersion = 1'000'000'000;
  WorldClient::Get().Close();
  Pass(60);
  EXPECT_EQ(GameManager::Get().GetPopups<UIPopup>().size(), 1u);
  Sees("Popup_UpdateRequired");
}

TEST(Connections, NewTermsCanBeAgreedToAfterALostLine) {
  Session game;
  MyAccount().Player().mutable_public_()->set_agreed_terms_at(0);
  WorldClient::Get().Close();
  TapOn("Popup_Policy/Terms");
  TapOn("Popup_Policy/Privacy");
  WorldClient::Get().Close();  // the screen belongs to the line
  TapOn("Popup_Policy/Terms");
  TapOn("Popup_Policy/Privacy");
  TapOn("Popup_Policy/Confirm");
  WaitFor("the field", IsInField);
}

TEST(Connections, AnotherEdgeServerTakesThePlayerOver) {
  Session game;
  AddServer(2);
  std::string heard;
  Connections::Get().ConnectEdgeServer(2, {nullptr, [&](bool worked) { heard += worked ? "yes" : "no"; }}, {});
  Pass(0.2);
  EXPECT_FALSE(EdgeClient::Get().IsConnected());  // the old one lets go at once
  WaitFor("the field", IsInField);
  EXPECT_EQ(heard, "yes");
}

TEST(Connections, AnAddressThatCannotBeReadLeavesTheChoice) {
  Session game;
  Connections::Get().Await(Awaited::Server);
  Sees("Popup_SelectEdgeServer/Words");
  AddServer(2, "nowhere");
  Connections::Get().ConnectEdgeServer(2, {}, {.force = true});
  TapOn("Popup_Alert/OK");
  TapOn("Popup_SelectEdgeServer/Words");
  WaitFor("the field", IsInField);
}

TEST(Connections, AnEmptyListOfServersFillsByItself) {
  Session game;
  network::LoginResult login = *Connections::Get().loginResult;
  login.clear_edge_servers();
  Connections::Get().loginResult = std::make_shared<const network::LoginResult>(login);
  LoseNextReply(network::GetServers());
  Connections::Get().Await(Awaited::Server);
  TapOn("Servers/~Server 1");
  WaitFor("the field", IsInField);
}

TEST(Connections, WhoseCharacterIsGoneComesToTheTitle) {
  Session game;
  MyAccount().client->Send(network::LoginResult());
  WaitFor("the title", [] { return SceneLoader::Get().SceneName() == SceneLoader::login; });
}

TEST(Connections, ALoginEndsWithItsLine) {
  Session game;
  const network::LoginResult login = *Connections::Get().loginResult;
  LostLine line;
  worldEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(login));
  EXPECT_EQ(Connections::Get().Awaits(), Awaited::WorldLine);
}

TEST(Connections, NobodyWinsAnythingBeforeTheSignIn) {
  Session game;
  StartAgain();
  game.Frame();
  ASSERT_FALSE(MyPlayer::Get());
  network::ShowGotItems prize;
  prize.set_show_popup(true);
  network::TItem& coin = *prize.add_items();
  coin.set_data_id(ItemIDs::COIN);
  coin.set_count(1);
  worldEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(prize));
  EXPECT_FALSE(GameManager::Get().GetPopup("Popup_GotItems"));
  WaitFor("the field", IsInField);
}

TEST(Connections, ABlockedNetworkCostsNoGuest) {
  Session game;
  const std::string guest = StoredAccount(LoginType::GUEST);
  for (int status : {StatusCode::SAME_IP_JOIN_BLOCKED, StatusCode::GUEST_JOIN_BLOCKED, StatusCode::IP_JOIN_BLOCKED}) {
    RefuseNext(network::Login(), status, "Not from here.");
    WorldClient::Get().Close();
    Sees("Popup_Alert/~Not from here.");
    EXPECT_EQ(StoredLoginType(), LoginType::NONE);
    EXPECT_EQ(StoredAccount(LoginType::GUEST), guest);
    StartAgain();
    WaitFor("the field", IsInField);
  }
}

TEST(Connections, AnAccountThatTheDeviceCannotStoreIsToldAndStoredLater) {
  Session game;
  AllowError("cannot be written");
  const fs::path obstacle = UserFolder() / "secrets.next";  // in the way of the file to write
  fs::create_directories(obstacle);
  StoreAccount(LoginType::GUEST, "GUEST_of_a_full_device");
  Pass(60);
  TapOn("Popup_Alert/OK");
  fs::remove(obstacle);
  Pass(61);
  EXPECT_EQ(CountShown("Popup_Alert"), 0);
  EXPECT_EQ(OpenProtectedFiles(UserFolder())->Get("GUEST_SNS_ID"), "GUEST_of_a_full_device");
}
