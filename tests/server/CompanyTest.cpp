// Three players in every kind of place, who do whatever comes to their minds: what each of them sees is what is there.
#include <map>
#include <set>

#include "RunFixture.h"
#include "core/RoomMode.h"
#include "data/MapType.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "engine/base/Log.h"
#include "net/messages/field.pb.h"
#include "net/messages/social.pb.h"
#include "net/records/Rooms.h"
#include "rules/RoomKinds.h"
#include "server/Prepared.h"
#include "server/model/Goals.h"
#include "server/model/model.pb.h"
#include "server/world/clan/Clans.h"

using namespace network;

namespace {

// What a client knows of its room
struct Eyes {
  TRoom room;
  std::map<int64_t, bool> units;  // by id, whether they are dead

  // A packet is tried against one message after another, and isA both compares the type and fills
  // the record, so each branch runs only with a record that could be read.
  void See(const Packet& packet) {
    auto isA = [&](auto& record) { return packet.type() == Utility::TypeOf(record) && Utility::Read(packet, record); };
    // An answer without a room is a refusal, and the client stays with the room it knows.
    if (JoinRoom::Result one; isA(one) && one.has_room()) room = one.room();
    if (RoomUpdated one; isA(one)) room = one.room();
    if (ModeVariablesUpdated one; isA(one)) *room.mutable_mode_variables() = one.mode_variables();
    if (PlayerJoined one; isA(one)) AddPlayer(room, one.player());
    if (RoomPlayerUpdated one; isA(one)) UpdatePlayer(room, one.player());
    if (PlayerLeft one; isA(one)) RemovePlayer(room, one.player_id());
    if (WelcomeField one; isA(one)) {
      // Entering a field starts the list anew with the player's own unit, so units of the field
      // before cannot linger as ghosts.
      units = {{one.me().id(), one.me().dead()}};
      for (const TUnit& unit : one.units()) units[unit.id()] = unit.dead();
    }
    if (UnitJoined one; isA(one)) units[one.unit().id()] = one.unit().dead();
    if (UnitLeft one; isA(one)) units.erase(one.unit_id());
    if (PackedUnitPackets one; isA(one)) Hear(one);
    // The same news can come compressed; it is unpacked and then heard like the plain kind.
    if (CompressedPackedUnitPackets one; isA(one)) {
      PackedUnitPackets news;
      news.ParseFromString(Utility::Decompress(one.packet()));
      Hear(news);
    }
  }
  void Hear(const PackedUnitPackets& news) {
    for (const UnitUpdated& one : news.unit_updates()) {
      // Updates of units the client has not met are passed over. Writing without asking first
      // would add them to the map, and they would look like units that had properly joined.
      if (units.contains(one.unit().id())) units[one.unit().id()] = one.unit().dead();
    }
  }
  std::set<int64_t> Players() const {
    std::set<int64_t> ids;
    for (const TPlayer& one : room.players()) ids.insert(one.id());
    return ids;
  }
};

struct Company : RunFixture {
  struct Guest {
    std::string secret;
    Account* account;
    std::unique_ptr<Visitor> edge;
    Eyes eyes;
  };

  Company() {
    constexpr double christmas = 1'798'459'200;
    StopClock(christmas);
    StartWithContent();
    for (std::string name : {"Mina", "Noor", "Haru"}) {
      Account& account = AddPlayer(*servers, name, "veteran", name);
      guests.push_back({name, &account, EnterTown(name), {}});
    }
    // All three are in one clan, which gets its experience before the other two are enrolled, so
    // that places meant for clans are open to them together.
    KeptClan& clan = FoundClan(*guests[0].account, {});
    clan.mutable_record()->set_exp(1'000'000);
    for (int i : {1, 2}) Enrol(*guests[size_t(i)].account, clan);
    // The listener captures nothing and writes to the static list, so it does not depend on this
    // object. The former one is kept and put back by the destructor.
    before = SetLogListener([](LogLevel level, const std::string& line) {
      if (level == LogLevel::Error) errors.push_back(line);
    });
  }
  ~Company() override { SetLogListener(before); }

  // With what the way in costs
  void Equip(const Guest& one, const ResourceMap& map) {
    // An id of 0 means that the map asks for no such ticket. Counts are set, not added, so
    // repeated calls refill what was spent, and at least one is given where the map states no
    // number. The ticket for a challenge is always among them, since a challenge can come up in
    // any place.
    for (int id : {map.ticket, map.clanTicket, int(ItemIDs::TICKET_MAKGORA)}) {
      if (id != 0) RecordOf(*one.account, id).set_count(std::max(map.requiredTicketCnt, 1));
    }
    // Places of this type open by monsters defeated in the same world, so each huntable field
    // there is credited with as many as the threshold asks.
    for (const ResourceMap* field : ResourceManager::Get().GetMapsByWorld(map.world)) {
      if (map.type == MapType::FALLEN && field->IsHuntable())
        CountDeed(*one.account, {Tag::ACH_DEFEAT_MONSTER, 0, map.scoreThreshold, field->id});
    }
  }

  static int64_t IDOf(const Guest& one) { return one.account->Player().id(); }
  EdgePlayer* PlayerOf(const Guest& one) { return servers->rooms.FindPlayer(IDOf(one)); }
  void Look() {
    for (Guest& one : guests) {
      // The handler takes in the packet and answers false, so no packet ends the wait and all that
      // arrive within the short time are read. Guests without a line have nothing to read.
      if (one.edge) one.edge->Next([&](const Packet& packet) { return one.eyes.See(packet), false; }, 0.01);
    }
  }
  // What this one sees otherwise than it is; empty when all is right.
  std::string MistakenIn(const Guest& one) {
    // Compares in both directions. The sets are filled from the server's room first; each unit the
    // client knows is looked up there and struck from the set, so what remains at the end is what
    // the client has missed.
    EdgePlayer* player = PlayerOf(one);
    if (!player) return "is nowhere";
    EdgeRoom& room = player->Room();
    std::set<int64_t> there, units;
    for (EdgePlayer* other : room.Players()) {
      there.insert(other->Me().Player().id());
      units.insert(other->Unit().ID());
    }
    for (EdgeUnit* monster : room.Monsters()) units.insert(monster->ID());
    // Comes before the other comparisons, which would say little about two different rooms.
    if (one.eyes.room.id() != room.record->id()) return "is in another room";
    if (one.eyes.Players() != there) return "sees others as players";
    // Somebody who is looking at the end of a run may still have the state and master from that
    // moment, so these two are compared only for the others.
    if (!room.run->Find(player->Me().Player().id())->seesEnd) {
      if (one.eyes.room.state() != room.record->state()) return "sees another state";
      if (one.eyes.room.master_player_id() != room.record->master_player_id()) return "sees another master";
    }
    for (auto [id, isDead] : one.eyes.units) {
      EdgeUnit* unit = room.Find(id);
      if (!unit) return "sees a ghost";
      if (isDead != unit->record->dead()) return fmt::format("sees {} dead or alive", unit->record->data_id());
      units.erase(id);
    }
    return units.empty() ? "" : "does not see a unit";
  }
  // News may still be on their way.
  void Compare(const std::string& after) {
    for (Guest& one : guests) {
      std::string mistake;
      // Looks at least once and up to five times, but again only while something is still wrong. A
      // guest whose line is lost is skipped and counts as right. Each look reads for all guests,
      // so the later ones are often up to date already.
      for (int i = 0; i < 5 && one.edge && (i == 0 || !mistake.empty()); i++) Look(), mistake = MistakenIn(one);
      ASSERT_EQ(mistake, "") << one.secret << ", " << after;
    }
    // An error in the log fails the step too, even when the guests agree on what they see.
    ASSERT_TRUE(errors.empty()) << errors[0] << ", " << after;
  }

  std::vector<Guest> guests;
  LogListener before;
  static inline std::vector<std::string> errors;
};

// One of each kind, as large as they come
std::vector<const ResourceMap*> EveryKindOfPlace() {
  // The number of players is part of the key, so two maps that differ only in size both stay. Of
  // maps alike in type, mode and size, emplace keeps the first and ignores the rest.
  std::map<std::tuple<MapType, int, int>, const ResourceMap*> kinds;
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    const bool isEntered = !map->fileNames.empty() && map->type != MapType::TUTORIAL;
    if (isEntered) kinds.emplace(std::tuple(map->type, map->mode, map->maxPlayers), map);
  }
  auto rows = kinds | std::views::values;
  return {rows.begin(), rows.end()};
}

TEST_F(Company, EverybodySeesWhatIsThere) {
  constexpr int steps = 50;
  // The fixed seed makes the choice of guests and deeds repeatable, so a failing step can be
  // sought again by its number.
  SeededRandom luck(1);
  size_t played = 0;
  const std::vector<const ResourceMap*> places = EveryKindOfPlace();
  // The guests are not reset between places: who is still in a room of the last map acts from
  // there, and moving between rooms is tried as well.
  for (const ResourceMap* map : places) {
    SCOPED_TRACE(fmt::format("{} {}", map->id, map->name));
    // This may be the one who acts, so following, sending away and challenging oneself are tried
    // too.
    auto somebody = [&]() -> Guest& { return guests[luck.Next(3)]; };
    auto about = [&](const char* format, const Guest& one) { return fmt::format(fmt::runtime(format), IDOf(one)); };
    // Falling is a strike of the player's own unit against itself and happens only while the run
    // is playing. Striking fells the first monster, if there is one.
    auto fight = [&](Guest& one, bool falls) {
      EdgePlayer* player = PlayerOf(one);
      if (!player) return;
      const auto foes = player->Room().Monsters();
      if (falls && player->Room().run->IsPlaying()) StrikeDown(player->Room(), player->Unit(), player->Unit());
      if (!falls && !foes.empty()) StrikeDown(player->Room(), player->Unit(), *foes[0]);
    };
    const std::pair<const char*, std::function<void(Guest&)>> deeds[] = {
        {"comes", [&](Guest& one) { one.edge->Send(Make<JoinRoom>(fmt::format("map_id: {}", map->id))); }},
        {"opens a room", [&](Guest& one) { one.edge->Send(Make<CreateRoom>(fmt::format("map_id: {}", map->id))); }},
        {"follows", [&](Guest& one) { one.edge->Send(Make<FollowFriend>(about("player_id: {}", somebody()))); }},
        {"starts", [](Guest& one) { one.edge->Send(StartGame()); }},
        {"leaves", [](Guest& one) { one.edge->Send(LeaveRoom()); }},
        {"loses the line", [](Guest& one) { one.edge.reset(); }},
        {"signs in again", [&](Guest& one) { auto last = std::exchange(one.edge, EnterTown(one.secret)); }},
        {"falls", [&](Guest& one) { fight(one, true); }},
        {"strikes", [&](Guest& one) { fight(one, false); }},
        {"gives up", [](Guest& one) { one.edge->Send(PlayerEndGame()); }},
        {"gets up", [](Guest& one) { one.edge->Send(RespawnNow()); }},
        {"sends away", [&](Guest& one) { one.edge->Send(Make<KickRoomPlayer>(about("player_id: {}", somebody()))); }},
        {"is challenged",
         [&](Guest& one) {
           Guest& other = somebody();
           // Only the acting guest is sure to have a line; the other may have lost it in an
           // earlier step.
           if (!other.edge) return;
           other.edge->Send(Make<InviteMakgora>(about("player_id: {}", one)));
           one.edge->Send(Make<AcceptInviteMakgora>(about("player_id: {} accept: true", other)));
         }},
        {"waits", [&](Guest&) { Pass(4); }},
    };
    bool hasBeenThere = false;
    for (int step = 0; step < steps; step++) {
      std::string done;
      // No time is passed between the two deeds, so the second meets the servers before they have
      // dealt with the first. That is where joining, leaving and kicking can cross.
      for (int i = 0; i < 2; i++) {  // in the same turn of the servers
        Guest& one = somebody();
        // The deeds use the line without asking, so who has lost it signs in again first.
        if (!one.edge) one.edge = EnterTown(one.secret);
        Equip(one, *map);
        const auto& [name, deed] = deeds[luck.Next(std::size(deeds))];
        done += fmt::format("{} {}, ", one.secret, name);
        deed(one);
      }
      // Lets the servers work through both deeds and send their news before anything is compared.
      Pass(0.2);
      Compare(fmt::format("step {}: {}", step, done));
      // A failed assertion within Compare leaves only that method, so the test has to stop by
      // itself.
      if (HasFatalFailure()) return;
      // One room on the map at the end of any step is enough to count the place as visited.
      hasBeenThere |= !servers->rooms.On(map->id).empty();
    }
    played += hasBeenThere;
  }
  // Guards against a run in which nobody gets in anywhere and all comparisons pass for nothing. Of
  // 30 places at least 21 must have been entered.
  EXPECT_GT(played, places.size() * 2 / 3) << "the others are out of season";
}

}  // namespace
