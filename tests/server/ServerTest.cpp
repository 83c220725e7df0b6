/*
 * Runs the world server and the edge server inside the test process and plays clients against them
 * over their ports, with protobuf messages. A player logs in on the world server first, then shows
 * the sns_id from that reply to the edge server, and from there enters rooms. Tests check what
 * comes back, and also reach past the network into servers->rooms and servers->accounts to place
 * units, set health or move a room's time on. Since the clock is stopped, time passes through
 * waiting visitors and explicit Update calls. A silent edge login often serves as a barrier: once
 * its reply is there, what was sent before on that connection has been handled.
 */
#include <optional>

#include "../engine/TestTools.h"
#include "Visitor.h"
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "core/RoomMode.h"
#include "net/StatusCode.h"
#include "net/messages/account.pb.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/rooms.pb.h"
#include "server/Handlers.h"
#include "server/Players.h"
#include "server/Tables.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Triggers.h"
#include "server/model/Goals.h"
#include "server/model/Items.h"

using network::Packet;

namespace {

struct ServerTest : TablesFixture {
  ServerTest() {
    // The clock stands before the servers start, so they begin at the same moment in every run.
    StopClock(1'750'000'000);  // it moves while a visitor waits
    Start();
  }

  // Serves as a restart too: the old servers are gone before new ones are built from the current
  // options, so two pairs never share the folder. Change options first, then call this, and make
  // visitors and players afterwards, since they are built on the servers of that moment.
  void Start() {
    servers.reset();
    servers.emplace(options);
  }

  // One player, on both servers.
  struct Player {
    // Logs in on the world server alone; the edge needs Enter or LogInEdge. Later logins use the
    // sns_id of the reply, not the argument, so new and returning accounts take the same path.
    explicit Player(ServerTest& test, const std::string& snsID = "") : test(test) {
      network::Login request;
      request.set_sns_id(snsID);
      login = world.Ask<network::LoginResult>(request);
      EXPECT_EQ(login.status(), StatusCode::SUCCESS);
    }
    int64_t ID() const { return login.player().id(); }
    // A silent login brings just its result, while one that is not silent also joins a room, which
    // Enter relies on.
    network::LoginEdge::Result LogInEdge(bool isSilent) {
      network::LoginEdge request;
      request.set_sns_id(login.sns_id());
      request.set_chain_id(1);
      request.set_silent(isSilent);
      return edge.Ask<network::LoginEdge::Result>(request);
    }
    // Takes the messages of a full entry in turn: login result, joined room, field. The world
    // server reports the new map as well, and reading that here keeps it from being taken for a
    // later PlayerUpdated.
    network::WelcomeField Enter() {
      EXPECT_EQ(LogInEdge(false).status(), StatusCode::SUCCESS);
      room = edge.Await<network::JoinRoom::Result>().room();
      auto field = edge.Await<network::WelcomeField>();
      EXPECT_EQ(world.Await<network::PlayerUpdated>().player().public_().current_map_id(), room.map_id());
      return field;
    }

    // Replaces room and yields a new field, so unit IDs from an earlier field no longer apply to
    // the player. Unlike Enter it leaves the world server's PlayerUpdated unread and does not
    // check the status.
    network::WelcomeField GoTo(int mapID) {
      network::JoinRoom request;
      request.set_map_id(mapID);
      room = edge.Ask<network::JoinRoom::Result>(request).room();
      return edge.Await<network::WelcomeField>();
    }
    // Clients report hits themselves, including those a monster lands on them, so the attacker may
    // be any unit. The hits travel in one packet and nothing is awaited: a test that reads the
    // outcome directly needs a barrier first.
    void Hit(int64_t attackerID, int64_t targetID, int skillID, int times) {
      network::PackedUnitPackets batch;
      for (int i = 0; i < times; i++) {
        network::UnitAttacked& hit = *batch.add_unit_attacks();
        hit.set_attacker_id(attackerID);
        hit.set_target_id(targetID);
        hit.set_data_skill_id(skillID);
      }
      edge.Send(batch);
    }
    // From nearby, with the first weapon; gives back how many hits it took.
    int Kill(const network::TUnit& prey, int64_t myID) {
      constexpr double throwsEach = 0.6;  // seconds
      int64_t health = prey.hp();
      // The count rises with the hits the server reports, not with those sent.
      for (int hits = 0; health > 0 && hits < 2000;) {
        EdgeRoom& place = *test.servers->rooms.Find(room.id());
        // Both units are looked up by ID in each round instead of being kept across Update. The
        // player is put back 3 beside the prey's home, wherever the fight has taken it meanwhile.
        place.Find(myID)->position = place.Find(prey.id())->nature.home + Vec2{3, 0};
        // Gives the weapon the time for one throw. Without it hits would pile up faster than the
        // weapon can make them, and such hits do not all count, as HitsAreThoseThatAWeaponCanMake
        // shows.
        test.servers->rooms.Update(throwsEach);
        Hit(myID, prey.id(), 1001, 1);
        network::PackedUnitPackets news = edge.AwaitNews([](auto& one) { return one.unit_attacks_size() > 0; });
        for (const network::UnitAttacked& hit : news.unit_attacks()) {
          // The packet carries the health left after the hit, so it has to fall with each one.
          EXPECT_LT(hit.hp(), health);
          health = hit.hp();
          hits++;
        }
        if (health <= 0) return hits;
      }
      // Reached after 2000 reported hits, or at once if the prey had no health to begin with.
      ADD_FAILURE() << "it does not die";
      return 0;
    }

    ServerTest& test;
    // Built from test, so they must stay declared after it. Both connect before the constructor's
    // body sends the login.
    Visitor world{*test.servers, test.servers->options.worldPort}, edge{*test.servers, test.servers->options.edgePort};
    network::LoginResult login;
    // The room joined last; its ID is the key to the server's own EdgeRoom.
    network::TRoom room;
  };

  ServerOptions options{.folder = folder.path};
  // Declared after options, from which it is built, and so destroyed before them.
  std::optional<LocalServers> servers;
};

// Unit news can arrive at any moment, packed or compressed. Tests that look for the very next
// event skip it with this.
bool IsAboutUnits(const Packet& packet) {
  return packet.type() == Packet::PackedUnitPackets || packet.type() == Packet::CompressedPackedUnitPackets;
}

// The first of that kind, but for this one.
const network::TUnit& FindUnit(const network::WelcomeField& field, int dataID, int64_t without = 0) {
  auto found =
      std::ranges::find_if(field.units(), [&](auto& unit) { return unit.data_id() == dataID && unit.id() != without; });
  if (found == field.units().end()) throw std::runtime_error("nobody of kind " + std::to_string(dataID));
  // Refers into the field passed in, which has to outlive the result. With a temporary, as in
  // FindUnit(player.Enter(), 1001).id(), take what is needed within the same expression.
  return *found;
}

}  // namespace

TEST_F(ServerTest, PlayersSeeEachOther) {
  Player a(*this), b(*this);
  network::WelcomeField first = a.Enter();
  EXPECT_GE(first.units_size(), 3);
  network::WelcomeField second = b.Enter();
  EXPECT_EQ(b.room.players_size(), 2);
  // The own unit comes in me() and not among the units, so the second player gets what the first
  // one got plus the first one's unit: 3 become 4.
  EXPECT_EQ(second.units_size(), first.units_size() + 1);
  EXPECT_EQ(a.edge.Await<network::UnitJoined>().unit().player_id(), b.ID());
  EXPECT_EQ(a.edge.Await<network::PlayerJoined>().player().id(), b.ID());

  network::UnitMove step;
  step.set_unit_id(first.me().id());  // of another unit, such as the own one of the last field: it moves nobody
  step.set_pos_x(7);
  b.edge.Send(step);
  step.set_unit_id(second.me().id());
  step.set_pos_x(2);
  step.set_vel_x(5);
  b.edge.Send(step);
  // The step for the foreign unit was sent first. Had it been passed on, it would arrive here with
  // x = 7, so this one wait proves both the refusal and the relay.
  auto seen = a.edge.Await<network::UnitMove>();
  EXPECT_EQ(seen.unit_id(), second.me().id());
  EXPECT_EQ(seen.pos_x(), 2);
  EXPECT_EQ(seen.vel_x(), 5);
  // The step was sent without a timestamp; the server fills it in.
  EXPECT_GT(seen.timestamp(), 1e9);

  // Silent logins change nothing, but for what has changed.
  b.LogInEdge(true);
  b.LogInEdge(true);
  network::Signup signup;
  signup.set_name("Wick");
  EXPECT_EQ(b.world.Ask<network::Signup::Result>(signup).status(), StatusCode::SUCCESS);
  EXPECT_EQ(a.world.Ask<network::Signup::Result>(signup).status(), StatusCode::ALREADY_EXIST_NAME);
  b.LogInEdge(true);
  // The first packet not about units must already be the new name. Had one of the two silent
  // logins before the signup announced anything, that would stand here instead.
  Packet next = a.edge.Next([](auto& packet) { return !IsAboutUnits(packet); });
  EXPECT_EQ(Utility::Get<network::RoomPlayerUpdated>(next).player().public_().name(), "Wick");

  b.edge.Send(network::LeaveRoom());
  EXPECT_EQ(a.edge.Await<network::UnitLeft>().unit_id(), second.me().id());
  EXPECT_EQ(a.edge.Await<network::PlayerLeft>().player_id(), b.ID());
}

// Whether anybody has written a handler or not, and whoever asks: the reply names a status.
// "SignupResult" is Signup.Result; a few have a message of that very name.
static std::unique_ptr<google::protobuf::Message> EmptyReply(const std::string& type) {
  using namespace google::protobuf;
  // "SignupResult" is found at the first try as network.Signup.Result. "LoginResult" fails as
  // network.Login.Result and is found at the second as network.LoginResult. If neither exists, the
  // result is null.
  for (std::string name : {type.substr(0, type.rfind("Result")) + ".Result", type}) {
    const Descriptor* found = DescriptorPool::generated_pool()->FindMessageTypeByName("network." + name);
    // The prototype belongs to the factory; New makes a separate message that the caller owns.
    if (found) return std::unique_ptr<Message>(MessageFactory::generated_factory()->GetPrototype(found)->New());
  }
  return nullptr;
}

// Walks through the packet types and sends an empty request for each that has a reply type, to
// both servers, first as a stranger and then signed in. A new request type is covered without any
// change here.
TEST_F(ServerTest, EveryRequestIsAnswered) {
  std::set<std::string> withoutMessage, unanswered;
  const auto* types = Packet::Type_descriptor();
  for (bool isSignedIn : {false, true}) {
    Player player(*this);
    player.Enter();
    Visitor stranger(*servers, servers->options.worldPort), edgeStranger(*servers, servers->options.edgePort);
    for (Visitor* visitor : {isSignedIn ? &player.world : &stranger, isSignedIn ? &player.edge : &edgeStranger}) {
      for (int i = 0; i < types->value_count(); i++) {
        std::string name = types->value(i)->name();
        // A type is a request if another is named after it with "Result" added. CreateRoom is the
        // exception, as it is answered like a join.
        const auto* reply = types->FindValueByName(name == "CreateRoom" ? "JoinRoomResult" : name + "Result");
        if (!reply) continue;
        Packet request;
        request.set_id(++visitor->lastID);
        request.set_type(types->value(i)->number());
        // A packet's body is the field whose number equals its type, so an empty one can be added
        // without knowing the message class.
        request.mutable_unknown_fields()->AddLengthDelimited(request.type(), "");
        visitor->Send(request);
        // Other packets may arrive in between, so the answer is picked by the ID the request
        // carried.
        Packet answer = visitor->Next([&](auto& packet) { return packet.id() == visitor->lastID; });
        EXPECT_EQ(answer.type(), reply->number()) << name;
        auto result = EmptyReply(reply->name());
        if (!result) withoutMessage.insert(name);
        const bool isUsed = result && result->GetDescriptor()->file()->name() != "net/messages/unused.proto";
        const int type = request.type();
        // A handler on either server will do. Types without a reply message, or with one from
        // unused.proto, are excused.
        if (isUsed && !HandlersOf<WorldPlayer>().Has(type) && !HandlersOf<EdgePlayer>().Has(type))
          unanswered.insert(name);
        EXPECT_TRUE(!result || Utility::Read(answer, *result)) << name;
      }
    }
  }
  // Compared as a whole set, so it fails both when another reply lacks its message and when one of
  // these three gets one.
  EXPECT_EQ(withoutMessage,
            (std::set<std::string>{"CompleteCollection", "GetCollection", "PutMapTile"}));  // numbers only
  EXPECT_EQ(unanswered, std::set<std::string>()) << "what clients ask for has a handler";
}

TEST_F(ServerTest, AccountsOutliveTheServers) {
  network::TPlayer before;
  std::string login;
  {
    // The block ends this player before Start replaces the servers it is connected to.
    Player player(*this);
    login = player.login.sns_id();
    player.world.Send(network::AgreeTerms());
    before = player.world.Await<network::PlayerUpdated>().player();
    player.world.Await<network::AgreeTerms::Result>();  // comes when the change is known
  }
  Start();
  Player again(*this, login);
  EXPECT_GT(before.public_().agreed_terms_at(), 0u);
  EXPECT_EQ(again.login.player().public_().agreed_terms_at(), before.public_().agreed_terms_at());
  EXPECT_EQ(again.ID(), before.id());
  EXPECT_EQ(again.login.player().private_().game_money(), before.private_().game_money());
  // The sns_id is enough to get into the account, as the login above shows, so no file may contain
  // it as plain text.
  for (auto& file : std::filesystem::directory_iterator(folder.path))
    EXPECT_EQ(ReadTestFile(file).find(login), std::string::npos) << file;

  Player elsewhere(*this, login);  // with the same account
  // An account plays in one place at a time: the newer login stays and the older one is told to
  // go.
  again.world.Await<network::Disconnected>();
}

TEST_F(ServerTest, LoginsCanBeRefused) {
  network::Login request;
  request.set_client_version(1002003);
  // One above the version in the request, so the smallest possible difference is already refused.
  options.minClientVersion = 1002004;
  Start();
  {
    Visitor old(*servers, servers->options.worldPort);
    EXPECT_EQ(old.Ask<network::Hello::Result>(network::Hello()).min_client_version_android(), 1002004);
    EXPECT_EQ(old.Ask<network::LoginResult>(request).status(), StatusCode::LOW_VERSION);
  }
  // Replaces the options as a whole, which also puts minClientVersion back to its default. The
  // same request is now turned down for the other reason.
  options = {.folder = folder.path, .refusal = "Closed for the festival"};
  Start();
  Visitor guest(*servers, servers->options.worldPort);
  EXPECT_EQ(guest.Ask<network::LoginResult>(request).message(), "Closed for the festival");

  network::LoginEdge unknown;
  // The edge server knows logins from the world server, and this one never went there.
  unknown.set_sns_id("nobody");
  Visitor edge(*servers, servers->options.edgePort);
  EXPECT_EQ(edge.Ask<network::LoginEdge::Result>(unknown).status(), StatusCode::LOGIN_EXPIRED);
}

TEST_F(ServerTest, OnlyTheDeviceThatPlaysComesToTheField) {
  network::Login login;
  login.set_sns_id("somebody");
  login.set_device_id("tablet");
  Visitor world(*servers, servers->options.worldPort);
  EXPECT_EQ(world.Ask<network::LoginResult>(login).status(), StatusCode::SUCCESS);
  // Each call connects anew and leaves again on return. The world server's login above fixed the
  // device, and the edge compares with it.
  auto enter = [&](const std::string& device) {
    network::LoginEdge request;
    request.set_sns_id("somebody");
    request.set_chain_id(1);
    request.set_device_id(device);
    return Visitor(*servers, servers->options.edgePort).Ask<network::LoginEdge::Result>(request).status();
  };
  EXPECT_EQ(enter("phone"), StatusCode::LOGIN_EXPIRED);
  EXPECT_EQ(enter("tablet"), StatusCode::SUCCESS);
}

TEST_F(ServerTest, BadClientsHarmNobody) {
  // Pings this frequent let the silent player at the end be dropped without a long wait.
  options.pingSeconds = 0.01;
  Start();
  Player player(*this);
  player.Enter();

  Visitor rude(*servers, servers->options.edgePort);
  rude.SendBytes("GET / HTTP/1.1\r\n\r\n");
  EXPECT_TRUE(rude.IsThrownOut());

  Packet damaged;
  damaged.set_type(Packet::UnitMove);
  // A proper packet around a body that does not parse as a UnitMove, unlike the bytes above, which
  // are no packet at all.
  damaged.mutable_unknown_fields()->AddLengthDelimited(Packet::UnitMove, "\xFF\xFF");
  network::UnitMove nowhere;
  nowhere.set_pos_x(NAN);
  player.edge.Send(damaged);
  player.edge.Send(nowhere);
  // An answer on the same connection shows that neither the damaged packet nor the NaN position
  // cost the player its place.
  EXPECT_EQ(player.LogInEdge(true).status(), StatusCode::SUCCESS);

  // Lives until the end of the test, so the UnitLeft below comes from the server giving up on it
  // and not from its own departure.
  auto asleep = std::make_unique<Player>(*this);  // never answers a ping
  asleep->Enter();
  EXPECT_EQ(player.edge.Await<network::UnitJoined>().unit().player_id(), asleep->ID());
  player.edge.Await<network::UnitLeft>();
}

// The first hour in short, by the game's own tables: from the first hit to what the boss leaves.
TEST_F(ServerTest, AHunt) {
  LoadContent();
  Player player(*this);
  player.Enter();
  network::WelcomeField field = player.GoTo(10101);
  EXPECT_EQ(player.login.player().game().equip_items(0).data_id(), 10201);

  // A monster that is hit comes, and strikes back.
  const network::TUnit& blot = FindUnit(field, 2001);
  int hits = player.Kill(blot, field.me().id());
  EXPECT_GE(hits, 2);
  EXPECT_LE(hits, 8);
  EXPECT_EQ(player.edge.Await<network::ShowGotItems>().unit_id(), blot.id());
  EXPECT_GT(servers->accounts.Find(player.ID())->Player().private_().exp(), 0);
  // The field is a picture from the moment of joining and still lists the dead blot, so that one
  // has to be left out.
  const network::TUnit& second = FindUnit(field, 2001, blot.id());
  EdgeRoom& room = *servers->rooms.Find(player.room.id());
  EdgeUnit &me = *room.Find(field.me().id()), &hunter = *room.Find(second.id());
  me.position = hunter.position + Vec2{3, 0};
  player.edge.AwaitNews([&](auto& news) {
    return std::ranges::any_of(news.unit_shot_skills(), [&](auto& cast) { return cast.unit_id() == hunter.ID(); });
  });
  // They started 3 apart and the player has not moved, so the monster has walked.
  EXPECT_LT(Distance(me.position, hunter.position), 2);

  // It can kill. With a ticket one goes on where one fell, else in town.
  for (bool hasTicket : {true, false}) {
    // With one health point left, a single hit is sure to kill.
    me.record->set_hp(1);
    // A monster's hits carry its own kind as the skill, here 2001 and for the boss 2003.
    player.Hit(hunter.ID(), me.ID(), 2001, 1);
    network::RespawnNow respawn;
    respawn.set_use_ticket(hasTicket);
    EXPECT_EQ(player.edge.Ask<network::RespawnNow::Result>(respawn).status(), StatusCode::SUCCESS);
    if (!hasTicket) break;
    EXPECT_GT(me.record->hp(), 1);
    // Back on its feet, the player has nothing to respawn from. The round without a ticket leaves
    // the loop earlier, since it ends in another room, where me no longer stands for the player.
    EXPECT_EQ(player.edge.Ask<network::RespawnNow::Result>(respawn).status(), StatusCode::CANNOT_DO_NOW);
  }
  EXPECT_EQ(player.edge.Await<network::WelcomeField>().field().data_id(), MapIDs::LOBBY);

  field = player.GoTo(10102);
  const network::TUnit& boss = FindUnit(field, 2003);
  EdgeRoom& arena = *servers->rooms.Find(player.room.id());
  EdgeUnit& fighter = *arena.Find(field.me().id());
  // Enough to outlast a boss that takes more than 50 hits; otherwise the fighter could fall before
  // the fight is over.
  fighter.record->set_max_hp(1'000'000);
  fighter.record->set_hp(1'000'000);
  EXPECT_GT(player.Kill(boss, field.me().id()), 50);
  std::set<int> loot;
  // A set, so the order in which the three drops are announced does not matter.
  for (int i = 0; i < 3; i++) loot.insert(player.edge.Await<network::DropItemAdded>().drop_item().item().data_id());
  EXPECT_TRUE(loot.contains(50704)) << "the lamp";
  // The test has not asked for any item; the server takes it away by itself while the test waits.
  EXPECT_GT(player.edge.Await<network::DropItemRemoved>().drop_item_id(), 0);
}

TEST_F(ServerTest, HitsAreThoseThatAWeaponCanMake) {
  constexpr int pinwheel = 1001, notInASlot = 1005;
  LoadContent();
  Player player(*this);
  player.Enter();
  const network::WelcomeField field = player.GoTo(10102);
  EdgeRoom& room = *servers->rooms.Find(player.room.id());
  EdgeUnit &me = *room.Find(field.me().id()), &boss = *room.Find(FindUnit(field, 2003).id());
  // Claims 900 hits at once from the given distance and returns the share of health the boss has
  // left, 1 meaning unhurt. The silent login makes sure the hits are handled before the health is
  // read. Damage stays between calls, so the cases that must do nothing come first.
  auto healthAfter = [&](int skillID, float distance) {
    me.position = boss.position + Vec2{distance, 0};
    player.Hit(me.ID(), boss.ID(), skillID, 900);
    player.LogInEdge(true);
    return double(boss.record->hp()) / double(boss.record->max_hp());
  };
  EXPECT_EQ(healthAfter(notInASlot, 3), 1);
  EXPECT_EQ(healthAfter(pinwheel, 40), 1);
  const double left = healthAfter(pinwheel, 3);
  EXPECT_LT(left, 1);
  // Of the 900 hits claimed just those count that the weapon could have thrown in the time, so
  // less than a fifth of the health is gone.
  EXPECT_GT(left, 0.8);
}

TEST_F(ServerTest, AnAllyHelpsTheFallenUp) {
  LoadRows({{"Maps", R"(<Map ID="10000" Mode="1"/><Map ID="7" Mode="1" Tags="RESCUE_PLAYER"/>)"}});
  Player helper(*this), fallen(*this);
  helper.Enter();
  fallen.Enter();
  // Each of the first three cases breaks one condition: 9 is too far, the helper is dead, the map
  // lacks RESCUE_PLAYER. The last meets them all, and it must stay last because the news checked
  // after the loop is about it.
  const struct {
    int mapID;
    float distance;
    bool isHelperDead, getsUp;
  } cases[] = {{7, 9, false, false}, {7, 1, true, false}, {MapIDs::LOBBY, 1, false, false}, {7, 1, false, true}};
  for (auto& one : cases) {
    // Both join again for each case, even on the same map, so the units are looked up anew.
    int64_t helperID = helper.GoTo(one.mapID).me().id(), fallenID = fallen.GoTo(one.mapID).me().id();
    EdgeRoom& room = *servers->rooms.Find(helper.room.id());
    EdgeUnit &me = *room.Find(helperID), &other = *room.Find(fallenID);
    me.record->set_dead(one.isHelperDead);
    other.record->set_dead(true);
    other.position = me.position + Vec2{one.distance, 0};
    network::RescueUnit request;
    request.set_target_unit_id(fallenID);
    helper.edge.Send(request);
    helper.LogInEdge(true);  // its reply comes after that
    ASSERT_EQ(!other.record->dead(), one.getsUp) << one.mapID << " " << one.distance;
  }
  network::PackedUnitPackets news = fallen.edge.AwaitNews([](auto& one) { return one.unit_updates_size() > 0; });
  // Whoever is helped up returns with half of the full health, rounded down.
  EXPECT_EQ(news.unit_updates(0).unit().hp(), news.unit_updates(0).unit().max_hp() / 2);
}

TEST_F(ServerTest, QuestsGoStepByStep) {
  constexpr int reedBank = 10101, blot = 2001, oil = 50701;
  constexpr int quest = 1000, bringOil = 1001, defeatBlots = 1002, conquest = 61001;
  LoadContent();
  Player player(*this);
  Account& account = *servers->accounts.Find(player.ID());
  // param1 holds the progress of an achievement.
  auto done = [&](int id) { return AchievementOf(account, id).param1(); };
  auto takeReward = [&](int id) {
    network::GetAchievementReward request;
    request.set_id(id);
    return player.world.Ask<network::GetAchievementReward::Result>(request).status() == StatusCode::SUCCESS;
  };
  // Counts one kill twice over, for the kind of monster and for the map. It calls the account
  // directly, so no room or fight is needed.
  auto defeat = [&](int mapID, int unitID) {
    CountDeed(account, {Tag::ACH_DEFEAT_MONSTER, unitID, 1, mapID});
    CountDeed(account, {Tag::CONQUER, mapID, 1, mapID});
  };
  account.Player().mutable_public_()->set_current_map_id(reedBank);
  defeat(reedBank, blot);
  defeat(MapIDs::LOBBY, blot);
  // Two blots fell, but just the one at the reed bank counts for its conquest.
  EXPECT_EQ(done(conquest), 1);
  EXPECT_EQ(done(defeatBlots), 0);  // the oil comes first

  Give(account, oil, 4);
  EXPECT_FALSE(takeReward(bringOil));
  // Four were too few. Now there are 8, five go with the reward, and 3 remain.
  Give(account, oil, 4);
  int64_t coins = account.Player().private_().game_money();
  EXPECT_TRUE(takeReward(bringOil));
  // A reward is given once. The checks of coins and oil below come after this second try, so they
  // would show a double payment.
  EXPECT_FALSE(takeReward(bringOil));
  EXPECT_EQ(account.Player().private_().game_money(), coins + 200);
  EXPECT_EQ(CountOf(account, oil), 3) << "five are handed over";

  defeat(reedBank, blot);
  // Another kind, 2011, on the same map leaves the count at 1.
  defeat(reedBank, blot + 10);
  EXPECT_EQ(done(defeatBlots), 1);
  EXPECT_EQ(done(quest), 1);
}

TEST_F(ServerTest, WallsStopMonsters) {
  LoadContent();
  Place town = *FindPlace(MapIDs::LOBBY);
  EXPECT_FALSE(town.IsFree({-6, -5.8f})) << "the canal";
  EXPECT_TRUE(town.IsFree({0.26f, -5.8f})) << "its bridge";

  // A habit that does nothing, so the units move by WalkTo alone.
  constexpr auto stay = [](EdgeRoom&, EdgeUnit&) {};
  int64_t lastUnitID = 0;
  EdgeRoom room({.mapID = 1,
                 .mode = RoomMode::FIELD,
                 .maxPlayers = 1,
                 .bounds = {-10, -10, 20, 20},
                 .walls = {{{-1, -8}, {1, -8}, {1, 8}, {-1, 8}}, {{-6, -6}, {-5, -6}, {-5, -4}, {-6, -4}}}},
                1, lastUnitID);
  // The way from x = -4 to 4 at y = 0 leads straight into the tall wall, which spans x from -1 to
  // 1. The unit has to halt before it and not push on.
  EdgeUnit& stopped = room.Add({.home = {-4, 0}, .habit = stay, .speed = 3}, {-4, 0});
  EdgeUnit& aside = room.Add({.home = {-8, -4.5f}, .habit = stay, .speed = 3}, {-8, -4.5f});
  room.WalkTo(stopped, {4, 0});
  // The straight line at y = -4.5 cuts the small block, which reaches from y = -6 to -4, so half a
  // unit of sidestep gets around it.
  room.WalkTo(aside, {-3, -4.5f});
  // Five seconds in small steps. At speed 3 that allows 15 units for a straight distance of 5,
  // leaving time for the detour.
  for (int i = 0; i < 50; i++) room.Update(0.1);
  EXPECT_LT(stopped.position.x, -1);
  EXPECT_EQ(stopped.velocity, Vec2());
  EXPECT_LT(Distance(aside.position, {-3, -4.5f}), 0.1f) << "around the small one";
}

TEST_F(ServerTest, APetFollowsFallsAndComesBack) {
  LoadContent();
  Player player(*this);
  const int64_t petID = player.login.player().public_().support_pets(0).id();
  player.Enter();
  network::WelcomeField field = player.GoTo(10101);
  EdgeRoom& room = *servers->rooms.Find(player.room.id());
  EdgeUnit& me = *room.Find(field.me().id());
  // Moves the room on and then looks the pet up again, since it gets removed and added during the
  // test. Null means it is not in the room.
  auto pet = [&](double later) {
    room.Update(later);
    return room.Find(me.pets[petID]);
  };
  // Goes to the world server, while the pet's unit lives in an edge room. The room takes the
  // change over in its next Update, hence the pet(0.2) after each use.
  auto use = [&](int what, int slot) {
    network::UseCashItem request;
    request.set_item_id(petID);
    request.set_param1(what);
    request.set_param2(slot);
    return player.world.Ask<network::UseCashItem::Result>(request).status();
  };
  ASSERT_TRUE(pet(0.2));
  me.position = {16, 24};
  EXPECT_LT(Distance(pet(6)->position, me.position), 2.5f) << "over the river";
  EXPECT_EQ(use(0, 0), StatusCode::SUCCESS);
  EXPECT_FALSE(pet(0.2));
  EXPECT_EQ(use(1, 3), StatusCode::BAD_REQUEST);
  EXPECT_EQ(use(1, -2), StatusCode::SUCCESS);
  ASSERT_TRUE(pet(0.2));
  // A copy, as me.stats changes when the pet falls.
  const std::vector<float> strength = me.stats;

  player.Hit(FindUnit(field, 2001).id(), pet(0)->ID(), 2001, 500);
  EXPECT_GT(player.world.Await<network::CashItemUpdated>().items(0).option().pet_option().respawn_at(), 0);
  EXPECT_FALSE(pet(2));
  EXPECT_EQ(use(0, 0), StatusCode::CANNOT_DO_NOW);
  EXPECT_NE(me.stats, strength) << "without its support";
  Account& account = *servers->accounts.Find(player.ID());
  account.FindItem(petID)->mutable_option()->mutable_pet_option()->clear_respawn_at();  // its time is over
  // Changing the item by hand informs nobody; this passes it on, so that the room brings the pet
  // back.
  account.Tell();
  ASSERT_TRUE(pet(0.2));
  EXPECT_EQ(me.stats, strength);

  // The ID is kept because me cannot be used once the player has left the room, and pet() goes
  // through me.
  const int64_t left = pet(0)->ID();
  player.GoTo(MapIDs::LOBBY);
  room.Update(0.2);
  EXPECT_FALSE(room.Find(left));
}

TEST_F(ServerTest, TownspeopleAnswerAndTheBossShouts) {
  LoadRows({{"Maps", R"(<Map ID="10000" Mode="1"/><Map ID="10001" Mode="1" BossID="2003"/>)"},
            {"Units", R"(<Unit ID="1001" SpawnMapID="10000" Tags="NPC"/><Unit ID="2003" AwareDistance="9"/>)"},
            {"GameData", R"(<StringArray Key="Speech_1001">Speech_TeaKeeper_1,Speech_TeaKeeper_2</StringArray>
              <StringArray Key="Speech_2003">Speech_Lampback_1,Speech_Lampback_2</StringArray>)"}});
  Player player(*this);
  network::UnitTriggered word;
  word.set_unit_id(FindUnit(player.Enter(), 1001).id());
  // Two lines for three questions: after the last one the speaker starts over.
  for (const char* line : {"/dialog Speech_TeaKeeper_1", "/dialog Speech_TeaKeeper_2", "/dialog Speech_TeaKeeper_1"}) {
    player.edge.Send(word);
    auto answer = player.edge.Await<network::Say>();
    EXPECT_EQ(answer.unit_id(), word.unit_id());
    EXPECT_EQ(answer.text(), line);
  }
  player.GoTo(10001);
  EXPECT_EQ(player.edge.Await<network::Say>().unit_data_id(), 2003);
  // The 2 limits the wait. If no Say arrives in that time, Next returns a packet of type 0, which
  // is what is hoped for here.
  EXPECT_EQ(player.edge.Next([](auto& one) { return one.type() == Packet::Say; }, 2).type(), 0) << "once is enough";
}

TEST_F(ServerTest, ABossThrowsPlayersBack) {
  LoadRows({{"Maps", R"(<Map ID="10000" Mode="1"/><Map ID="10001" Mode="1" BossID="2003"/>)"},
            {"Units", R"(<Unit ID="2003" Tags="BOSS"/>)"}});
  Player player(*this);
  player.Enter();
  const network::WelcomeField field = player.GoTo(10001);
  const int64_t myID = field.me().id(), bossID = FindUnit(field, 2003).id();
  EdgeRoom& room = *servers->rooms.Find(player.room.id());
  // A sure critical hit takes chance out of the test, and the attack of 1 below keeps the blow
  // small.
  room.Find(bossID)->stats[size_t(UnitStat::CRITICAL_PERCENT)] = 100;
  room.Find(bossID)->stats[size_t(UnitStat::ATTACK)] = 1;
  room.Find(myID)->position = room.Find(bossID)->position + Vec2{2, 0};
  player.Hit(bossID, myID, 2003, 1);
  auto push = player.edge.Await<network::UnitKnockbacked>();
  EXPECT_EQ(push.unit_id(), myID);
  // The player stands 2 to the right of the boss, so a push away has a positive x, and the product
  // is how far it goes that way.
  EXPECT_GT(push.dir_x() * push.distance(), 1);
}

TEST_F(ServerTest, TheFlagStandsWhereThePlayerHunts) {
  LoadRows({{"Maps", R"(<Map ID="10000" Mode="1" Type="LOBBY"/><Map ID="10001" Mode="1" Type="DUNGEON"/>)"},
            {"Items", R"(<Item ID="-36"/>)"}});
  Player player(*this);
  player.Enter();
  // Asks for a flag on the given map at -3, 8.
  auto plant = [&](int mapID) {
    network::UseCashItem request;
    request.set_item_data_id(ItemIDs::MAP_FLAG);
    request.set_param1(mapID);
    request.set_param2(-3);
    request.set_param3(8);
    return player.world.Ask<network::UseCashItem::Result>(request).status();
  };
  // The player does stand on this map, so it is the LOBBY type that rules it out.
  EXPECT_EQ(plant(10000), StatusCode::BAD_REQUEST);
  EXPECT_EQ(plant(10001), StatusCode::BAD_REQUEST) << "the player is not there";
  player.GoTo(10001);
  EXPECT_EQ(plant(10001), StatusCode::SUCCESS);
  const network::TItem& flag = *servers->accounts.Find(player.ID())->FindItemByDataID(ItemIDs::MAP_FLAG);
  // The item itself keeps the map and the spot in its three params.
  EXPECT_EQ(std::tuple(flag.count(), flag.param1(), flag.param2(), flag.param3()), std::tuple(1, 10001, -3, 8));
}

void Echo(EdgePlayer& me, const network::GameEventTriggered& event) { me.Send(event); }
// Creating this object registers the handler for type 9001. It happens before any test runs, and
// nothing else needs to refer to it.
const TriggerHandlers triggers{{9001, Echo}};

TEST_F(ServerTest, GameEventsGoToWhoListedTheirType) {
  Player player(*this);
  player.Enter();
  network::GameEventTriggered event;
  // The type nobody listed goes first. Were it echoed as well, the wait below would see 9002.
  for (int type : {9002, 9001}) {
    event.set_type(type);
    player.edge.Send(event);
  }
  EXPECT_EQ(player.edge.Await<network::GameEventTriggered>().type(), 9001);
}

TEST_F(ServerTest, AGameFromStartToEnd) {
  LoadRows({{"Maps", R"(<Map ID="10000" Mode="1"/><Map ID="10001" Mode="101" Type="RAID_GOD" MaxPlayers="4"/>)"}});
  Player player(*this);
  player.Enter();
  network::CreateRoom request;
  request.set_map_id(10001);
  EXPECT_EQ(player.edge.Ask<network::JoinRoom::Result>(request).room().state(), RoomState::IDLE);
  std::vector<int> states;
  // Each message leads through two states: one follows at once, the other when the room's time
  // moves on by 5 seconds. StartGame gives FINAL_READY and then PLAYING. The Update after the
  // second state changes nothing while the game is being played.
  auto change = [&](const google::protobuf::Message& message) {
    player.edge.Send(message);
    for (int i = 0; i < 2; i++) {
      states.push_back(player.edge.Await<network::RoomUpdated>().room().state());
      servers->rooms.Update(5);
    }
  };
  change(network::StartGame());
  change(network::PlayerEndGame());
  EXPECT_EQ(states,
            (std::vector<int>{RoomState::FINAL_READY, RoomState::PLAYING, RoomState::WILL_ENDED, RoomState::ENDED}));
}

TEST_F(ServerTest, GameTablesDecide) {
  LoadRows(
      {{"Maps", R"(<Map ID="10000" Mode="1"/><Map ID="10001" Mode="1" MonsterID="7"/>)"},
       {"Units", R"(<Unit ID="6" SpawnMapID="10000" Tags="NPC"/><Unit ID="7"/>)"},
       {"Items",
        R"(<Item ID="9" Type="POTION" Buyable="true" Price="30"/><Item ID="10"><AddItem ID="9" Count="2"/></Item>)"}});
  Player player(*this);
  network::WelcomeField town = player.Enter();
  // The table has one townsperson for this map, and the player's own unit is not listed.
  ASSERT_EQ(town.units_size(), 1);
  EXPECT_EQ(town.units(0).data_id(), 6);

  network::JoinRoom travel;
  travel.set_map_id(10001);
  EXPECT_EQ(player.edge.Ask<network::JoinRoom::Result>(travel).room().map_id(), 10001);
  network::WelcomeField wild = player.edge.Await<network::WelcomeField>();
  EXPECT_EQ(wild.units(0).data_id(), 7);
  player.world.Await<network::PlayerUpdated>();  // knows the map too
  // No row has this map, so there is no room to join.
  travel.set_map_id(3);
  EXPECT_EQ(player.edge.Ask<network::JoinRoom::Result>(travel).status(), StatusCode::NOT_EXIST_ROOM);

  network::BuyCashItem purchase;
  purchase.set_item_id(9);
  purchase.set_cnt(3);
  player.world.Send(purchase);
  // Three potions at 30 cost 90, which leaves 910 of the 1000 a new player has.
  EXPECT_EQ(player.world.Await<network::PlayerPartUpdated>().player().game_money(), 910);
  EXPECT_EQ(player.world.Await<network::CashItemUpdated>().items(0).count(), 3);
  // That would cost 30000, far more than the 910 left.
  purchase.set_cnt(1000);
  EXPECT_EQ(player.world.Ask<network::BuyCashItem::Result>(purchase).status(), StatusCode::NOT_ENOUGH_GAME_MONEY);
}
