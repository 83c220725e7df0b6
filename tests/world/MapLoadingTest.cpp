// What the edge server says while a map loads.
#include "FieldTest.h"
#include "data/ResourceMap.h"
#include "engine/physics/Body.h"
#include "net/messages/field.pb.h"

using testing::ElementsAre;

namespace {

constexpr const char* maps = R"(<Map ID="1" FileNames="ReedBank"/><Map ID="2" FileNames="Nowhere"/>
    <Map ID="4" FileNames="ReedBank">
      <Scene State="2"><Restrict BlockPlayerSkill="true"/><MoveCamera X="3" Y="4" Duration="0.2"/><Time Wait="0.1"/><Restrict/></Scene>
    </Map>
    <Map ID="6" FileNames="ReedBank"><Scene State="0"><Time Wait="0.1"/></Scene></Map>)";

struct MapLoadingTest : FieldTest {
  MapLoadingTest() : FieldTest({{"Maps", maps}}) {}

  bool Passes(std::function<bool()> condition) {
    return FieldTest::Passes([&] {
      if (field->mapRoot && field->IsLoadingMap()) EXPECT_EQ(field->GetUnitByID(9), nullptr) << "too early";
      return condition();
    });
  }
  void Join(int64_t unitID) {
    network::UnitJoined joined;
    *joined.mutable_unit() = Unit(unitID);
    server.Send(joined);
  }
  std::vector<int64_t> UnitIDs() {
    std::vector<int64_t> ids;
    for (MovableUnit* unit : field->Units()) ids.push_back(unit->ID());
    return ids;
  }
};

}  // namespace

TEST_F(MapLoadingTest, NewsWaitForTheMap) {
  Welcome(1, 5);
  Join(9);
  network::UnitLeft left;
  left.set_unit_id(5);
  server.Send(left);
  network::UnitMove move;
  move.set_unit_id(9);
  move.set_pos_x(3);
  move.set_fix_position(true);
  move.set_timestamp(1);
  server.Send(move);
  ASSERT_TRUE(Passes([&] { return field->GetUnitByID(9) && field->GetUnitByID(9)->position.x == 3; }));
  EXPECT_THAT(UnitIDs(), ElementsAre(1, 9));
  EXPECT_EQ(Count(GameEventType::MAP_LOADED), 1u);
  EXPECT_EQ(playState.map, ResourceMap::Get(1));

  Welcome(1, 6);  // from one field to the next
  Welcome(1, 7);
  Join(9);
  ASSERT_TRUE(Passes([&] { return field->GetUnitByID(7) && field->GetUnitByID(9); }));
  EXPECT_THAT(UnitIDs(), ElementsAre(1, 7, 9));
  EXPECT_EQ(field->node->AllInChildren<MapRoot2>().size(), 1u);
}

TEST_F(MapLoadingTest, WhoHearsOfTheMapSeesWhatCameMeanwhile) {
  struct Watcher : EventListener {
    void HandleEvent(const GameEvent&) override {
      MovableUnit* late = GameContainer::Get()->GetUnitByID(5);
      hp = late ? late->TUnit().hp() : -1;
    }
    int64_t hp = 0;
  } watcher;
  gameEvents.AddGameEventListener(GameEventType::MAP_LOADED, &watcher);
  Welcome(1, 6);
  Join(5);
  network::UnitPartUpdated hurt;
  hurt.mutable_unit()->set_id(5);
  hurt.mutable_unit()->set_hp(77);
  server.Send(hurt);
  server.Send(network::Ping());
  server.Receive();  // all of it has arrived
  ASSERT_TRUE(Passes([&] { return watcher.hp != 0; }));
  EXPECT_EQ(watcher.hp, 77);
}

TEST_F(MapLoadingTest, AJoinThatBringsNoRoomHoldsNothingUp) {
  std::optional<bool> hasEntered;
  QuickMove::JoinTown({.done = {nullptr, [&](bool entered) { hasEntered = entered; }}});
  network::JoinRoom::Result empty;
  empty.set_status(0);
  server.Send(empty, server.Receive().id());
  ASSERT_TRUE(Passes([&] { return hasEntered.has_value(); }));
  EXPECT_TRUE(*hasEntered);
  EXPECT_FALSE(QuickMove::IsLoading());
}

TEST_F(MapLoadingTest, AMapThatCannotBeLoadedHoldsNothingUp) {
  for (int missing : {2, 3}) {
    Welcome(missing, 5);
    Join(9);
    EXPECT_TRUE(Passes([&] { return field->GetUnitByID(9); })) << missing;
    EXPECT_EQ(playState.map, nullptr);
    field->DestroyUnit(*field->GetUnitByID(9));

    auto alerts = GameManager::Get().GetPopups<Popup_Alert>();
    ASSERT_EQ(alerts.size(), 1u);
    alerts[0]->OnOK();
    auto joins = Heard<network::JoinRoom>();
    ASSERT_EQ(joins.size(), 1u);
    EXPECT_EQ(joins[0].map_id(), 10000);
  }
  Welcome(1, 5);
  EXPECT_TRUE(Passes([&] { return field->GetUnitByID(5); }));
}

TEST_F(MapLoadingTest, OnlyTheLastOfTwoWelcomesOpensItsScene) {
  SetRoom(RoomState::IDLE);
  Welcome(1, 5);
  ASSERT_TRUE(Passes([&] { return field->IsLoadingMap(); }));
  network::WelcomeField next;
  next.mutable_field()->set_data_id(6);
  server.Send(next);
  server.Send(network::Ping());
  server.Receive();  // it waits behind the first
  ASSERT_TRUE(Passes([&] { return Count(GameEventType::MAP_LOADED) > 0; }));
  EXPECT_EQ(playState.map, ResourceMap::Get(6));
  Pass(0.5);
  EXPECT_EQ(Heard<network::StartGame>().size(), 1u);
}

TEST_F(MapLoadingTest, TheCameraBeginsWithThePlayerThenGlidesAndRestsInTheDark) {
  Enter(1, {0, -12});
  EXPECT_EQ(field->camera->Position(), Vec2(0, -12));
  Enter(1, {0, 12});
  EXPECT_LT(field->camera->Position().y, 0);
  playState.powerSaving = true;
  Frame();
  const Vec2 resting = field->camera->Position();
  Pass(0.2);
  EXPECT_EQ(field->camera->Position(), resting);
  playState.powerSaving = false;
  Pass(3);
  EXPECT_NEAR(field->camera->Position().y, 12, 0.1);
}

TEST_F(MapLoadingTest, ASceneBelongsToAStateOfTheRoom) {
  Welcome(4, 5);
  ASSERT_TRUE(Passes([&] { return field->GetUnitByID(5); }));
  gameEvents.DispatchEvent(GameEventType::ROOM_STATE_UPDATED, 2001);
  EXPECT_FALSE(field->myPlayerSkillBlocked) << "it has no scene for that";
  gameEvents.DispatchEvent(GameEventType::ROOM_STATE_UPDATED, 2);
  EXPECT_TRUE(field->myPlayerSkillBlocked);
  EXPECT_TRUE(Passes([&] { return !field->myPlayerSkillBlocked; }));
  EXPECT_EQ(field->camera->Position(), Vec2(3, 4));
}

TEST_F(MapLoadingTest, ASceneEndsWithItsMap) {
  Enter(4);
  gameEvents.DispatchEvent(GameEventType::ROOM_STATE_UPDATED, 2);
  EXPECT_TRUE(field->myPlayerSkillBlocked);
  Enter(1, {0, -12});
  EXPECT_FALSE(field->myPlayerSkillBlocked);
  Pass(2);
  EXPECT_NEAR(field->camera->Position().y, -12, 0.5);
}

// Units stay inside of the field, and what they throw flies a little further.
TEST_F(MapLoadingTest, WallsStandAroundTheField) {
  Welcome(1, 5);
  ASSERT_TRUE(Passes([&] { return field->GetUnitByID(5); }));
  float edge = field->mapRoot->boundsMax.x;
  auto isSolid = [](float x, FieldLayer layer) {
    std::vector<FoundShape> found;
    Physics().Find(Hull::Circle(0.1f, {x, 0}), 1u << int(layer), found);
    return !found.empty();
  };
  struct {
    float x;
    bool stopsUnits, stopsSkills;
  } const places[] = {{edge - 1, false, false}, {edge + 1, true, false}, {edge + 3, true, true}};
  for (auto& place : places) {
    EXPECT_EQ(isSolid(place.x, FieldLayer::SkillThroughWall), place.stopsUnits) << place.x;
    EXPECT_EQ(isSolid(place.x, FieldLayer::Wall), place.stopsSkills) << place.x;
  }
  Node* thin = Node::New("thin");
  thin->Add<MapRoot2>()->innerBoundsSize = {5, 1};
  thin->SetParent(field->node);
  Frame();
  EXPECT_TRUE(isSolid(0, FieldLayer::Wall)) << "a long thin block stops skills";
  field->node->Destroy();
  EXPECT_FALSE(isSolid(edge + 3, FieldLayer::Wall));
}
