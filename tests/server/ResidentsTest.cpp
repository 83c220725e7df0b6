// Residents who are out: when they come and go, and what they must not cost anybody.
#include "RunFixture.h"
#include "core/RoomMode.h"
#include "data/ResourceManager.h"
#include "net/messages/field.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/social.pb.h"
#include "rules/Maps.h"
#include "server/edge/residents/Answers.h"
#include "server/edge/residents/Locals.h"
#include "server/edge/residents/RaidCompany.h"
#include "server/edge/residents/Talk.h"
#include "server/edge/residents/Ways.h"
#include "server/world/clan/Clans.h"
#include "server/world/social/Social.h"

using namespace network;

namespace {

constexpr int blot = 1, ticket = 2;

struct Residents : RunFixture {
  void Open(const std::string& maps, int most = 5, const std::string& items = "") {
    const std::string levels = "1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1,1";
    StartWithMaps(maps,
                  {{"GameData",
                    fmt::format("<StringArray Key='Residents'>Ada,Bo,Cy,Dee,Eli,Fay,Gus,Hal,Ida,Jo,Kit,Lu</StringArray>"
                                "<LongArray Key='EXPs'>{0}</LongArray>"
                                "<LongArray Key='WorldEXPs'>{0}</LongArray> <Int Key='MaxFriends'>2</Int>",
                                levels)},
                   {"Items", items}});
    servers->options.residentsOut = most;
  }
  std::unique_ptr<Visitor> Join(const std::string& name, int mapID) {
    Account& account = servers->accounts.Create(name, 1);
    account.Player().mutable_public_()->set_name(name);
    Give(account, ticket, 3);
    auto guest = EnterTown(name);
    EXPECT_EQ(guest->Ask<JoinRoom::Result>(Make<JoinRoom>(fmt::format("map_id: {}", mapID))).status(), 0);
    return guest;
  }
  auto& Here() { return Room().run->locals->all; }
  // Lines are read anew at each start, and are said once each.
  void Teach(const std::vector<std::string>& kinds) {
    std::string texts;
    for (const std::string& kind : kinds)
      texts += fmt::format("<String Key='Resident_{0}_1'>{0}, {{0}}!</String>", kind);
    WriteTestFile(folder / "texts/Strings.xml", "<Strings>" + texts + "</Strings>");
  }
  int Invite(Account& resident) {
    return Ask<InviteFriend>("player_id: {} room_id: {}", resident.Player().id(), Room().record->id()).status();
  }
  std::string LastLetterOf(Account& friendly) {
    return Ask<JoinChat>("target_id: {}", friendly.Player().id()).chat().last_message();
  }
};

TEST_F(Residents, ComeWhereFewPlayersAreAndGoWithTheLast) {
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EXPECT_EQ(Here().size(), 3);
  auto second = Join("Noor", 20), third = Join("Haru", 20);
  Pass(1.1);
  EXPECT_EQ(Here().size(), 1);
  auto fourth = Join("Mina", 20);
  Pass(1.1);
  EXPECT_EQ(Here().size(), 0);
  EdgeRoom& field = Room();
  for (auto* one : {&second, &third, &fourth}) one->reset();
  for (int i = 0; i < 7; i++) {
    edge->Send(Say());  // else the line would count as broken
    Pass(9);
  }
  EXPECT_GT(Here().size(), 0) << "others come again";
  edge->Send(LeaveRoom());
  Pass(0.2);
  EXPECT_TRUE(field.Players().empty());
}

TEST_F(Residents, AHitOfTheirsCostsNobodyAReward) {
  Open(
      R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1" PartyRewardMainPercent="100,50" PartyRewardSubPercent="0,0"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  auto earn = [&](bool helps) {
    const int64_t before = Count(ItemIDs::COIN);
    EdgeUnit& monster = Room().Add({.dataID = blot, .level = 1, .isCalled = true}, {});
    monster.record->set_hp(1'000'000);
    Strike(Room(), Player().Unit(), monster, 0);
    EdgeUnit& last = helps ? *Here()[0]->unit : Player().Unit();
    StrikeDown(Room(), last, monster);
    return Count(ItemIDs::COIN) > before;
  };
  EXPECT_TRUE(earn(false));
  EXPECT_TRUE(earn(true));
  EXPECT_EQ(CountOf(Here()[0]->Me(), ItemIDs::EXP), 0);
}

TEST_F(Residents, FillAPartysRaidMakeRoomAndGoWithoutAShare) {
  Open(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="3" BossID="9" Ticket="2" RequiredTicketCnt="1">
            <AddItemGroup ID="100"><AddItem ID="3" Count="1"/></AddItemGroup></Map>)");
  Give(Me(), ticket, 3);
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EXPECT_EQ(Here().size(), 0);
  Pass(14);
  ASSERT_EQ(Here().size(), 2);
  EdgeRoom& room = Room();
  auto second = Join("Noor", 20);
  EXPECT_EQ(std::pair(room.Players().size(), Here().size()), std::pair(size_t(3), size_t(1)));
  EXPECT_EQ(room.record->master_player_id(), Me().Player().id());

  room.run->Start();
  Pass(4);
  ASSERT_TRUE(room.run->IsPlaying());
  Account& mate = Here()[0]->Me();
  second->Send(LeaveRoom());
  edge.reset();
  const double stoodAt = (Pass(0.2), room.time);
  Pass(5);
  EXPECT_EQ(room.time, stoodAt) << "nobody plays it";
  edge = EnterTown();
  Pass(0.2);
  StrikeDown(room, Player().Unit(), *room.Find(room.run->bossID));
  Pass(8);
  EXPECT_EQ(std::pair(Count(3), CountOf(mate, 3)), std::pair(int64_t(1), int64_t(0)));
  EXPECT_FALSE(servers->rooms.FindPlayer(mate.Player().id())) << "they have gone after the result";
}

TEST_F(Residents, SentAwayGoHome) {
  Open(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="2" BossID="9"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  Pass(9);
  Account& mate = Here()[0]->Me();
  edge->Ask<KickRoomPlayer::Result>(Make<KickRoomPlayer>(fmt::format("player_id: {}", mate.Player().id())));
  EXPECT_FALSE(servers->rooms.FindPlayer(mate.Player().id()));
  Pass(20);
  EXPECT_EQ(Here().size(), 0) << "the master wants nobody";
  edge->Send(LeaveRoom());
  Pass(0.2);
  EXPECT_TRUE(servers->rooms.On(20).empty());
}

TEST_F(Residents, MakeRoomInTheAbyssAlsoWhenTheLastOneWasSentAway) {
  Open(R"(<Map ID="20" Type="CHAOS" MaxPlayers="3" BossID="9"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  const std::vector<Account*> home = WhoWouldCome(*servers, Room(), 1);
  for (int i : {0, 1}) Room().run->locals->Receive(*servers, *home[i], {});
  edge->Ask<KickRoomPlayer::Result>(Make<KickRoomPlayer>(fmt::format("player_id: {}", home[1]->Player().id())));
  auto noor = Join("Noor", 20), haru = Join("Haru", 20);
  EXPECT_EQ(Room().Players().size(), 3);
}

TEST_F(Residents, FightADuelToItsEndHoweverManyCome) {
  Open(R"(<Map ID="20" Mode="1001" MaxPlayers="2" Timer="60"/>)");
  Give(Me(), ItemIDs::TICKET_MAKGORA);
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  Pass(6);
  ASSERT_EQ(Here().size(), 1);
  const int64_t rivalID = Here()[0]->Me().Player().id();
  EXPECT_EQ(edge->Ask<InviteMakgora::Result>(Make<InviteMakgora>(fmt::format("player_id: {}", rivalID))).status(), 0);
  Pass(6);
  ASSERT_TRUE(Run().IsPlaying());
  auto second = Join("Noor", 20);
  EXPECT_EQ(Here().size(), 1);
  EXPECT_TRUE(Run().IsPlaying());
}

TEST_F(Residents, SayNothingTwiceInARow) {
  WriteTestFile(
      folder / "texts/Strings.xml",
      "<Strings><String Key='Resident_Hello_1'>1</String><String Key='Resident_Hello_2'>2</String></Strings>");
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  auto chat = [&] { return Ask<JoinChat>("room_id: {}", Room().record->id()); };
  chat();
  std::string before;
  for (int i = 0; i < 40; i++) {
    SayLine(*Here()[0], "Hello");
    const std::string line = chat().chat().last_message();
    EXPECT_NE(line, before) << i;
    before = line;
  }
}

TEST_F(Residents, GreetARaidOnce) {
  Teach({"RaidHello"});
  Open(R"(<Map ID="20" Type="RAID_GOD" MaxPlayers="4" BossID="9" MaxLevel="5"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  const auto chat = [&] { return Ask<JoinChat>("room_id: {}", Room().record->id()).chat().last_message_id(); };
  EXPECT_EQ(chat(), 0);
  for (int i = 0; i < 20; i++) edge->Send(Say()), Pass(1);
  EXPECT_EQ(Here().size(), 1) << "only one is of that level";
  EXPECT_EQ(chat(), 1);
}

TEST_F(Residents, FollowInARaidWhoKeepsOutOfTheWorstBlows) {
  StartWithTables({{"GameData", R"(<Float Key="RaidCompanyPercent">50</Float>)"}, {"Units", R"(<Unit ID="9"/>)"}});
  edge = EnterTown();
  RaidCompany company{Room()};
  const EdgeUnit& boss = Room().Add({.dataID = 9}, {});
  auto partFor = [&](int64_t damage) {
    const double before = company.Part();
    company.HandleHit(boss, &Player(), damage);
    return company.Part() - before;
  };
  const EdgeUnit& me = Player().Unit();
  EXPECT_EQ(partFor(100), 50);
  company.HandleHit(me, nullptr, 1);
  EXPECT_EQ(partFor(100), 50) << "after a scratch";
  company.HandleHit(me, nullptr, me.record->max_hp() / 2);
  EXPECT_EQ(partFor(100), 0);
  Room().Update(5);
  EXPECT_EQ(partFor(100), 50) << "when it is forgotten";
}

TEST_F(Residents, ComeToAFriendWhoAsksOrSayWhyNot) {
  Teach({"Comes", "Busy", "TooHard"});
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1"/> <Map ID="21" Type="RAID_GOD" MaxPlayers="3" BossID="9"/>
          <Map ID="22" Type="ONI_ROOM" MaxPlayers="1"/> <Map ID="23" Type="CHAOS" MaxPlayers="4" BossID="9"/>)");
  Me().Player().mutable_public_()->set_name("Wick");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  auto noor = Join("Noor", 21);
  servers->accounts.Create("Haru", 1);
  auto haru = EnterTown("Haru");
  for (int i = 0; i < 16; i++) edge->Send(Say()), Pass(1);
  EdgeRoom& raid = *servers->rooms.On(21)[0];
  ASSERT_EQ(raid.run->locals->all.size(), 2);
  Account &inRaid = raid.run->locals->all[0]->Me(), &inTown = servers->rooms.On(10000)[0]->run->locals->all[0]->Me();
  Account& atHome = *WhoWouldCome(*servers, Room(), 1)[0];
  atHome.Player().mutable_public_()->set_online(true);
  for (Account* one : {&inRaid, &inTown, &atHome}) {
    AskToBeFriends(*one, Me());
    AskToBeFriends(Me(), *one);
    EXPECT_EQ(Invite(*one), StatusCode::SUCCESS);
  }
  Pass(6);
  EXPECT_EQ(LastLetterOf(inRaid), "Busy, Wick!");
  EXPECT_EQ(LastLetterOf(inTown), "Comes, Wick!");
  EXPECT_EQ(Here().size(), 3) << "others have made room";
  for (Account* one : {&inTown, &atHome}) EXPECT_EQ(&servers->rooms.FindPlayer(one->Player().id())->Room(), &Room());
  EXPECT_EQ(WhyNotThere(inTown, servers->rooms.Open(22)), "TooHard");
  EXPECT_EQ(WhyNotThere(inTown, servers->rooms.Open(23)), "");
}

TEST_F(Residents, ThankOnceForAGiftOfManySteps) {
  Teach({"Thanks"});
  Open("", 0, R"(<Item ID="8" Sendable="true" SendUnitCount="1"/>)");
  Account& one = *servers->accounts.FindByName("Ada");
  one.Player().mutable_public_()->set_online(true);
  AskToBeFriends(one, Me());
  AskToBeFriends(Me(), one);
  Enrol(one, FoundClan(Me(), {}));
  Give(Me(), 8, 3);
  for (int i = 0; i < 3; i++)
    EXPECT_EQ(Ask<SendItem>("item_data_id: 8 target_player_id: {}", one.Player().id()).status(), StatusCode::SUCCESS);
  Pass(4);
  EXPECT_EQ(Ask<JoinChat>("target_id: {}", one.Player().id()).messages_size(), 1);
}

TEST_F(Residents, BecomeFriendsOfWhomTheyHaveMetOrAreLikeThem) {
  Teach({"Befriends", "StaysAStranger"});
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  std::vector<Account*> home = WhoWouldCome(*servers, Room(), 1);
  Account &equal = *home[0], &strong = *home[1], &met = Here()[0]->Me();
  for (Account* one : {&strong, &met}) one->Player().mutable_public_()->set_level(60);
  for (Account* one : {&equal, &strong, &met}) Ask<AddFriend>("player_id: {}", one->Player().id());
  EXPECT_FALSE(AreFriends(Me(), met)) << "they think about it";
  for (int i = 0; i < 61; i++) edge->Send(Say()), world->Send(GetFriends()), Pass(1);
  EXPECT_EQ(std::tuple(AreFriends(Me(), equal), AreFriends(Me(), strong), AreFriends(Me(), met)),
            std::tuple(true, false, true));
  EXPECT_EQ(Ask<GetFriends>("").followings_size(), 0) << "one may ask again";
}

TEST_F(Residents, BecomeNoMoreFriendsThanOneMayHave) {
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  for (const auto& one : Here()) Ask<AddFriend>("player_id: {}", one->Me().Player().id());
  for (int i = 0; i < 13; i++) edge->Send(Say()), world->Send(GetFriends()), Pass(1);
  const GetFriends::Result lists = Ask<GetFriends>("");
  EXPECT_EQ(std::pair(lists.friends_size(), lists.followings_size()), std::pair(2, 0));
}

TEST_F(Residents, HelpUpWhoFalls) {
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1" Tags="RESCUE_PLAYER"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EdgeUnit& me = Player().Unit();
  StrikeDown(Room(), Room().Add({.dataID = blot, .level = 1, .isCalled = true}, {5, 5}), me);
  ASSERT_TRUE(me.record->dead());
  Pass(15);
  EXPECT_FALSE(me.record->dead());
}

TEST_F(Residents, WriteInAChannelThatHasGoneQuiet) {
  Open(R"(<Map ID="20" Type="DUNGEON" Mode="1" MonsterID="1"/>)");
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  auto last = [&] {
    return world->Ask<JoinChat::Result>(Make<JoinChat>("custom_name: 'Square'")).chat().last_message_id();
  };
  const int64_t first = last();
  auto pass = [&](int seconds) {
    for (int i = 0; i < seconds; i += 9) edge->Send(Say()), last(), Pass(9);
  };
  pass(200);
  EXPECT_EQ(last(), first);
  pass(90);
  EXPECT_EQ(last(), first + 1);
}

TEST_F(Residents, CanGoAboutWhereverPlayersArrive) {
  StartWithContent();
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    const std::optional<Place> place = map->fileNames.empty() ? std::nullopt : FindPlace(map->id);
    if (!place || !EdgeRooms().Open(map->id).run->admitsResidents) continue;
    const Ways ways(*place);
    int reached = 0;
    for (float angle = 0; angle < 6; angle++) {
      const Vec2 spot = place->entrance + Vec2{std::cos(angle), std::sin(angle)} * 4;
      reached += !ways.Find(spot, place->entrance).empty();
    }
    EXPECT_GE(reached, 2) << map->name << " " << place->entrance.x << " " << place->entrance.y;
  }
}

// A player who strolls over each place for five minutes
TEST_F(Residents, AreSeenInEachTownAndOnEachField) {
  StartWithContent();
  servers->options.residentsOut = 5;
  const auto strolling = EnterTown();
  EdgePlayer& me = Player();
  for (const ResourceMap* map : ResourceManager::Get().Maps()) {
    if (map->fileNames.empty() || !(IsTown(*map) || (map->IsHuntable() && map->ContainsTag(Tag::RESCUE_PLAYER))))
      continue;
    me.room->Leave(me);
    EdgeRoom& room = servers->rooms.For(map->id);
    room.Enter(me, room.place.entrance);
    int seen = 0, fallen = 0;
    for (int second = 0; second < 300; second++) {
      strolling->Exchange(Say());
      world->Exchange(GetFriends());
      const Vec2 next = me.unit->position + Vec2{float(room.luck.Next(9) - 4), float(room.luck.Next(9) - 4)};
      const Ways& ways = room.run->locals->GetWays();
      if (second % 8 == 0 && !ways.Find(me.unit->position, next).empty()) me.unit->position = next;
      me.unit->Heal();
      Pass(1);
      auto isSeen = [&](auto& one) {
        const Vec2 way = one->unit->position - me.unit->position;
        return std::abs(way.x) < 7 && std::abs(way.y) < 9;
      };
      seen += std::ranges::any_of(room.run->locals->all, isSeen);
      fallen += int(std::ranges::count_if(room.run->locals->all, [](auto& one) { return one->unit->record->dead(); }));
    }
    EXPECT_GT(seen, 120) << map->name;
    EXPECT_LT(fallen, 50) << map->name;
  }
}

TEST_F(Residents, WalkAroundWhatStandsInTheWay) {
  Place place{.mapID = 1, .mode = 1, .maxPlayers = 1, .bounds = {-10, -10, 20, 20}};
  place.walls = {{{-6, -1}, {6, -1}, {6, 1}, {-6, 1}},
                 {{7, 7}, {10, 7}, {10, 7.5f}, {7, 7.5f}},
                 {{7, 7}, {7.5f, 7}, {7.5f, 10}, {7, 10}}};
  const Ways ways(place);
  std::vector<Vec2> way = ways.Find({0, -5}, {0, 5});
  ASSERT_GE(way.size(), 2);
  EXPECT_EQ(way.back(), Vec2(0, 5));
  way.insert(way.begin(), {0, -5});
  for (size_t i = 1; i < way.size(); i++) {
    for (float share = 0; share <= 1; share += 0.01f) EXPECT_TRUE(place.IsFree(Lerp(way[i - 1], way[i], share)));
  }
  EXPECT_TRUE(ways.Find({0, -5}, {9, 9}).empty()) << "behind a fence";
}

}  // namespace
