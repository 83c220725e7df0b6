// What the servers promise whatever a client sends, and whenever they are ended.
#include "../engine/TestTools.h"
#include "Visitor.h"
#include "WorldFixture.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/clans.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/rankings.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/social.pb.h"
#include "server/Players.h"
#include "server/accounts.pb.h"
#include "server/model/Pace.h"

namespace {

// Starts servers of its own for nearly every promise, lets one visitor misbehave over a real
// connection and then asks whether a well-behaved one still gets its answers. A Guest signs in to
// both servers, while bare Visitors connect without doing so. Limits are read from outside, by the
// packets that reach the others, and from inside, by the counts in servers.mishaps.heard, which
// are cleared just before a flood. The clock stands still from the constructor on, so time passes
// for the servers' rules only where a test moves it. WouldBeFound looks at the disk alone.
struct LimitsTest : testing::Test {
  LimitsTest() { StopClock(1'750'000'000); }

  // A player who is signed in to both servers. The members are set up in the order of their
  // declaration, and this order is needed: the edge is told the sns_id that the world's answer
  // brought. The constructor returns only after WelcomeField, so tests may count on the player
  // being in the field.
  struct Guest {
    explicit Guest(LocalServers& servers)
        : world(servers, servers.options.worldPort),
          login(world.Ask<network::LoginResult>(network::Login())),
          edge(servers, servers.options.edgePort) {
      network::LoginEdge request;
      request.set_sns_id(login.sns_id());
      request.set_chain_id(1);
      edge.Send(request);
      edge.Await<network::WelcomeField>();
      account = servers.accounts.Find(login.player().id());
    }
    int SignUp(std::string_view name) {
      network::Signup request;
      request.set_name(std::string(name));
      return world.Ask<network::Signup::Result>(request).status();
    }
    void AskBoth() {
      world.Ask<network::GetServers::Result>(network::GetServers());
      edge.Ask<network::GetRooms::Result>(network::GetRooms());
    }
    Visitor world;
    const network::LoginResult login;
    Visitor edge;
    // Belongs to servers.accounts and not to the guest. Tests change the record through it, past
    // the checks that a request would meet.
    Account* account = nullptr;
  };

  // What a start after a power cut would find
  bool WouldBeFound(auto&& isThere) const {
    // The copy is taken while the servers still run, so it holds only what has reached the disk by
    // now, and opening it cannot disturb the folder in use.
    TempFolder left;
    std::filesystem::copy(folder.path, left.path, std::filesystem::copy_options::recursive);
    Accounts accounts(left.path);
    return isThere(accounts);
  }

  TempFolder folder;
};

TEST_F(LimitsTest, ANameIsOneThatCanBeStoredAndIsStoredBeforeItIsConfirmed) {
  using namespace std::literals;
  LocalServers servers({.folder = folder.path});
  Guest guest(servers);
  // These are valid UTF-8 but show nothing: a zero-width space, and two Hangul fillers around a
  // space.
  for (std::string_view name : {"\u200B"sv, "\u3164 \u3164"sv}) EXPECT_EQ(guest.SignUp(name), StatusCode::WRONG_NAME);
  // A line break and a NUL, bytes that are not UTF-8, and an encoded surrogate, which UTF-8
  // forbids. The sv suffix matters: without it the first name would end before its NUL.
  for (std::string_view name : {"a\nb\0c"sv, "\xff\xfe!!"sv, "\xed\xa0\x80"sv}) {
    EXPECT_EQ(guest.SignUp(name), StatusCode::WRONG_NAME);
    network::CreateClan clan;
    clan.set_name(std::string(name));
    EXPECT_EQ(guest.world.Ask<network::CreateClan::Result>(clan).status(), StatusCode::WRONG_NAME);
    network::CreateRoom room;
    room.set_map_id(MapIDs::LOBBY);
    room.set_name(std::string(name));
    EXPECT_EQ(guest.edge.Ask<network::JoinRoom::Result>(room).status(), StatusCode::WRONG_NAME);
  }
  EXPECT_EQ(guest.SignUp("등불지기"), StatusCode::SUCCESS);
  // Nothing asks for a save between the answer and this look at the disk, so the name must have
  // been written before SUCCESS was sent.
  EXPECT_TRUE(WouldBeFound([](Accounts& stored) { return stored.FindByName("등불지기") != nullptr; }));
}

TEST_F(LimitsTest, AFloodOfSkillsDoesNotReachTheOthers) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers), rude(servers);
  network::PackedUnitPackets flood;
  for (int i = 0; i < 2000; i++) flood.add_unit_shot_skills()->set_data_skill_id(1001);
  rude.edge.Send(flood);
  // Leaving marks the end of the flood: once the calm guest sees PlayerLeft, it has counted what
  // was passed on before.
  rude.edge.Send(network::LeaveRoom());
  int uses = 0;
  calm.edge.Next([&](const network::Packet& packet) {
    uses += packet.type() == network::Packet::UnitShotSkill;
    return packet.type() == network::Packet::PlayerLeft;
  });
  // Some uses must pass, as in a lively fight, but far fewer than the 2000 that were sent.
  EXPECT_GT(uses, 100);
  EXPECT_LT(uses, 500);
}

template <class Request>
network::Packet Make(const std::string& text) {
  return Utility::MakePacket(WorldFixture::Make<Request>(text));
}

TEST_F(LimitsTest, WhoFloodsIsAnsweredInTurnAndThenThrownOut) {
  // Where a row uses its number, the requests differ, so that they cannot be taken for one
  // repeated request: every login, for instance, names another sns_id.
  const struct {
    const char* what;
    bool isForEdge;
    network::Packet (*make)(int number);
  } floods[] = {
      {"rooms", true, [](int) { return Make<network::CreateRoom>("map_id: 10000"); }},
      {"moves", true, [](int i) { return Make<network::UnitMove>(fmt::format("pos_x: {}", i % 5)); }},
      {"channels", false, [](int i) { return Make<network::JoinChat>(fmt::format("custom_name: '{}'", i)); }},
      {"accounts", false, [](int i) { return Make<network::Login>(fmt::format("sns_id: '{}'", i)); }},
      {"changes", false, [](int i) { return Make<network::ChangeIntroduction>(fmt::format("text: '{}'", i)); }},
      {"boards", false, [](int) { return Make<network::GetRankings>("type: 1"); }},
  };
  LocalServers servers({.folder = folder.path, .pingSeconds = 0.3});
  Guest calm(servers);
  for (auto& flood : floods) {
    SCOPED_TRACE(flood.what);
    Guest rude(servers);
    Visitor& line = flood.isForEdge ? rude.edge : rude.world;
    std::string all;
    // Cleared only after the rude guest has signed in, or its own Login would count towards the
    // flood of accounts.
    servers.mishaps.heard.clear();
    for (int i = 0; i < 4000; i++) all += MakeFrame(flood.make(i));
    // The 4000 frames go out in one piece before the calm guest asks. At most 40 of them may be
    // heard by the time it has both answers, so the servers must take turns between connections
    // and not empty one first.
    line.SendBytes(all);
    calm.AskBoth();
    EXPECT_LE(servers.mishaps.heard[flood.make(0).type()], 40) << "before the others had their answers";
    EXPECT_TRUE(line.IsThrownOut());
  }
  // The first flood alone asked for 4000 rooms.
  EXPECT_LE(servers.rooms.On(MapIDs::LOBBY).size(), 2u);
}

// Gives 300 frames of the same request as one string, for SendBytes to send at once.
std::string Often(const google::protobuf::Message& request) {
  std::string frames;
  for (int i = 0; i < 300; i++) frames += MakeFrame(Utility::MakePacket(request));
  return frames;
}

TEST_F(LimitsTest, WhoReadsNothingGetsNoMoreAnswers) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers), deaf(servers);
  // Makes the player large, so that login answers nobody reads pile up quickly: 300 introductions
  // of this length come to 30 MB.
  deaf.account->Player().mutable_details()->set_introduction(std::string(100'000, 'x'));
  network::Login login;
  login.set_sns_id(deaf.login.sns_id());
  login.set_chain_id(deaf.account->Record().chain_id());
  servers.mishaps.heard.clear();
  deaf.world.SendBytes(Often(login));
  // A hundred rounds give the servers ample opportunity to go on with the 300 logins. They must
  // have stopped before the 50th, since the deaf guest takes no answers.
  for (int i = 0; i < 100; i++) calm.AskBoth();
  EXPECT_LT(servers.mishaps.heard[network::Packet::Login], 50);
}

TEST_F(LimitsTest, WhoWritesMoreThanPeopleDoIsNotHeard) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers), rude(servers);
  auto join = WorldFixture::Make<network::JoinChat>("custom_name: 'Square'");
  const int64_t chat = calm.world.Ask<network::JoinChat::Result>(join).chat().id();
  rude.world.Ask<network::JoinChat::Result>(join);
  rude.world.SendBytes(Often(WorldFixture::Make<network::WriteChat>(fmt::format("chat_id: {} text: 'Buy!'", chat))));
  int lines = 0;
  // The comma makes the result false whatever arrives, so Next does not stop at a packet but
  // listens for the full 2 seconds.
  calm.world.Next(
      [&](const network::Packet& packet) { return lines += packet.type() == network::Packet::WriteChat, false; }, 2);
  EXPECT_GT(lines, 10);
  EXPECT_LT(lines, 60);

  // Leaves its loop only by the exception that KeepPace throws. The clock stands still, so no time
  // passes in which the account could earn new patience.
  auto flood = [&] {
    while (true) KeepPace(*rude.account);
  };
  EXPECT_THROW(flood(), Refusal);
  // An hour back: what was noted at the later time must not keep the player silent until the clock
  // gets there again.
  AdvanceClock(-3600);
  EXPECT_NO_THROW(KeepPace(*rude.account)) << "the servers' clock was wrong";
}

TEST_F(LimitsTest, WhoSaysNothingMakesWayForNewcomers) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers);
  Visitor choosing(servers, servers.options.worldPort);  // how to sign in
  // This visitor has spoken but not signed in. The 250 silent connections must not cost it its
  // place, as the same question after them shows.
  choosing.Ask<network::Hello::Result>(network::Hello());
  std::list<Visitor> silent;
  for (int i = 0; i < 250; i++) silent.emplace_back(servers, servers.options.edgePort);
  choosing.Ask<network::Hello::Result>(network::Hello());
  Guest late(servers);
  calm.AskBoth();
}

TEST_F(LimitsTest, WhoHasFallenSilentMakesWayForNewcomers) {
  LocalServers servers({.folder = folder.path});
  Visitor choosing(servers, servers.options.worldPort);
  std::list<Visitor> silent;
  // With the one who is choosing, this makes 200 connections. Each has spoken once, so having said
  // something at some time is not enough to keep a place.
  for (int i = 0; i < 199; i++) silent.emplace_back(servers, servers.options.worldPort).Send(network::Ping());
  // Stops at no packet and so lasts the whole 8 seconds, in which the others fall silent.
  choosing.Next([](auto&) { return false; }, 8);
  Visitor late(servers, servers.options.worldPort), later(servers, servers.options.worldPort);
  for (Visitor* one : {&choosing, &late, &later}) one->Ask<network::Hello::Result>(network::Hello());
}

TEST_F(LimitsTest, WhoPassesByMakesWayForNewcomers) {
  LocalServers servers({.folder = folder.path});
  Guest regular(servers);
  // The regular guest signed in 1000 seconds before the passers-by, and must still be answered at
  // the end.
  StopClock(1'750'000'000 + 1000);
  std::list<Visitor> passersBy;
  for (int i = 0; i < 420; i++)
    passersBy.emplace_back(servers, servers.options.worldPort).Ask<network::LoginResult>(network::Login());
  // With the regular guest 421 accounts signed in, so some of the passers-by must have been
  // forgotten again.
  EXPECT_LT(servers.accounts.All().size(), 410u);
  Guest late(servers);
  late.AskBoth();
  regular.AskBoth();
}

TEST_F(LimitsTest, TextsHaveALongestLength) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers), rude(servers);
  const std::string text(100'000, 'x');
  network::ChangeIntroduction introduction;
  introduction.set_text(text);
  rude.world.Send(introduction);
  network::Login login;
  login.set_country(text);
  // The introduction was sent without waiting. This answer comes later on the same connection, so
  // the next line can rely on the introduction having been dealt with.
  EXPECT_EQ(rude.world.Ask<network::LoginResult>(login).status(), StatusCode::NAME_TOO_LONG);
  EXPECT_EQ(rude.account->Player().details().introduction(), "");
  // Only the length is sent, highest byte first: 0x01000000 is 16,777,216. The connection must end
  // on the announcement, without waiting for a body. The explicit 4 keeps the zero bytes.
  rude.world.SendBytes(std::string("\x01\0\0\0", 4));  // a frame of 16 MB
  EXPECT_TRUE(rude.world.IsThrownOut());
  calm.AskBoth();
}

TEST_F(LimitsTest, NoTextSpoilsWhatIsStored) {
  int64_t id = 0;
  {
    LocalServers servers({.folder = folder.path});
    Guest rude(servers);
    id = rude.account->Player().id();
    // Two texts that are not UTF-8, then a control character with a quote, braces and a backslash,
    // which could upset a stored text format. Whether a text is accepted is left open; only the
    // stored account must stay readable.
    for (const char* text : {"\xff\xfe!", "\xed\xa0\x80", "a\x01\"}{\\"}) {
      network::ChangeIntroduction introduction;
      introduction.set_text(text);
      rude.world.Exchange(introduction);
      EXPECT_TRUE(servers.accounts.SaveNow()) << text;
      EXPECT_TRUE(WouldBeFound([id](Accounts& stored) { return stored.Find(id) != nullptr; })) << text;
    }
  }
  // The servers have ended with the block above, so this reads the folder itself as they left it.
  EXPECT_TRUE(Accounts(folder.path).Find(id));
}

TEST_F(LimitsTest, WhatCannotBeSentEndsOneConnection) {
  LocalServers servers({.folder = folder.path});
  Guest calm(servers);
  EdgeRoom& town = *servers.rooms.On(MapIDs::LOBBY).front();
  {
    Guest grown(servers);
    // The introduction alone fills the largest message, so no message that carries it along with
    // anything else can fit.
    grown.account->Player().mutable_details()->set_introduction(std::string(maxMessageSize, 'x'));
    EXPECT_TRUE(grown.world.IsThrownOut());
    town.record->set_name(std::string(maxMessageSize, 'x'));
    town.UpdateRoom();
  }
  calm.AskBoth();
  // Only the calm guest remains: the grown one left with its block, and a room record too large to
  // send has not cost the calm one its place.
  EXPECT_EQ(town.Players().size(), 1u);
}

TEST_F(LimitsTest, ATownHasNoMaster) {
  LocalServers servers({.folder = folder.path});
  Guest first(servers), second(servers);
  network::KickRoomPlayer kick;
  // The first guest was there before the second, which still gives it no right to throw anyone out
  // or to change the room.
  kick.set_player_id(second.account->Player().id());
  EXPECT_EQ(first.edge.Ask<network::KickRoomPlayer::Result>(kick).status(), StatusCode::MASTER_ONLY);
  auto edit = WorldFixture::Make<network::EditRoom>("name: 'Mine' is_private: true");
  EXPECT_EQ(first.edge.Ask<network::EditRoom::Result>(edit).status(), StatusCode::MASTER_ONLY);
}

}  // namespace
