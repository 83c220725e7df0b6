// The player's unit by itself: where it goes, and which weapon it throws.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "data/ResourceMap.h"
#include "engine/physics/Collider.h"
#include "engine/storage/PreferenceStore.h"
#include "net/messages/account.pb.h"
#include "net/messages/rooms.pb.h"
#include "prefs/GameSettings.h"
#include "shell/player/MyPlayer.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "world/MapRoot2.h"
#include "world/Room.h"

namespace {

constexpr float stands = 5.45f;  // so far away: 0.8 of what it notices, and up to an eighth of a second further

class AutoModeTest : public UnitTest {
 protected:
  enum Map : int { Town = 1, Field, Event };

  void SetUp() override {
    UnitTest::SetUp();
    MyPlayer::Create({});
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot' AwareDistance='6' AttackRange='1'/>"},
              {"Maps", R"(<Map ID='1' Type='LOBBY'/><Map ID='2' Type='DUNGEON' AutoMoveRandomTarget='false'/>
                          <Map ID='3' Type='DUNGEON' EventWeaponIDs='3,2'/>)"},
              {"Items",
               "<Item ID='1' DefaultSkillID='1'/><Item ID='2' DefaultSkillID='2'/><Item ID='3' DefaultSkillID='3'/>"},
              {"Skills", "<Skill ID='1' CoolTime='9'/><Skill ID='2'/><Skill ID='3' CoolTime='9'/>"}});
    Room::Initialize({}, {});
    me = static_cast<MyPlayerUnit*>(&AddUnit(1, true));
    me->ClearAllSkills();
  }
  void TearDown() override {
    gameSettings.advancedAuto.Set(false);
    Preferences().WriteNow();
    Room::Destroy();
    UnitTest::TearDown();
    MyPlayer::Destroy();
  }
  // Where the unit stands after so many seconds.
  Vec2 PlayOn(Map map, double seconds, double frame = 0.02) {
    field->resMap = ResourceMap::Get(map);
    for (int frames = int(seconds / frame); frames > 0; frames--) Pass(frame);
    return me->position;
  }
  // The map is 40 by 60.
  void AddMapWithWall(Vec2 place, Vec2 size) {
    field->mapRoot = field->node->Add("map")->Add<MapRoot2>();
    Node* wall = Node::New("wall");
    wall->SetSize(size);
    wall->SetPosition(place);
    auto* box = wall->Add<BoxCollider>();
    box->physicsLayer = {int(FieldLayer::Wall)};
    box->solid = true;
    wall->SetParent(field->mapRoot->node);
  }

  MyPlayerUnit* me;
};

TEST_F(AutoModeTest, ItGoesWhereItCanFight) {
  AddUnit(2, false, {10, 0});
  AddUnit(3, false, {-14, 0});
  EXPECT_EQ(PlayOn(Town, 1).x, 0);
  EXPECT_NEAR(PlayOn(Field, 3).x, 10 - stands, 0.4f);
}

TEST_F(AutoModeTest, ItDoesNotFollowEveryStep) {
  MovableUnit& enemy = AddUnit(2, false, {6.6f, 0});
  EXPECT_EQ(PlayOn(Field, 1).x, 0);
  enemy.ClearState({6.8f, 0}, {});
  EXPECT_NEAR(PlayOn(Field, 1).x, 6.8f - stands, 0.4f);
}

TEST_F(AutoModeTest, OneIsMarkedUntilAnotherIs) {
  MovableUnit &near = AddUnit(2, false, {3, 0}), &far = AddUnit(3, false, {-4, 0});
  auto areMarked = [&](double after) {
    PlayOn(Field, after);
    return std::pair(near.unitSkin->targetCircle->IsActiveSelf(), far.unitSkin->targetCircle->IsActiveSelf());
  };
  EXPECT_EQ(areMarked(0.5), std::pair(true, false));
  for (MovableUnit* unit : {&near, &far}) {
    Change(*unit, [](network::TUnit& record) { record.set_dead(true); });
    EXPECT_EQ(areMarked(1), std::pair(false, true));
  }
}

TEST_F(AutoModeTest, ItFindsTheBridge) {
  field->mapRoot = Instantiate<MapRoot2>("ReedBank", field->node);
  for (auto [start, enemy] : {std::pair<Vec2, Vec2>{{15, 1}, {14, 14}}, {{-16, 11}, {-12, -9}}, {{9.6f, 6}, {9, -8}}}) {
    me->ClearState(start, {});
    AddUnit(2, false, enemy);
    EXPECT_LT(Distance(PlayOn(Field, 10), enemy), 6.7f) << start.x;
  }
}

TEST_F(AutoModeTest, OnASlowPhoneItTurnsCornersToo) {
  field->mapRoot = Instantiate<MapRoot2>("ReedBank", field->node);
  me->ClearState({1.5f, 27.2f}, {});  // beside a pillar
  AddUnit(2, false, {-9.5f, -8});
  EXPECT_LT(PlayOn(Field, 4, 0.1).y, 20);
}

TEST_F(AutoModeTest, ItDoesNotThrowAtAWall) {
  AddMapWithWall({2, 0}, {1, 8});
  AddUnit(2, false, {5, 0});
  EXPECT_GT(std::abs(PlayOn(Field, 3).y), 4);
  EXPECT_EQ(me->Velocity(), Vec2());
}

TEST_F(AutoModeTest, WhereNoWayLeadsItTakesSomebodyElse) {
  AddMapWithWall({2, 0}, {1, 70});
  AddUnit(2, false, {12, 0});
  AddUnit(3, false, {-14, 0});
  EXPECT_NEAR(PlayOn(Field, 10).x, -14 + stands, 0.4f);
}

TEST_F(AutoModeTest, ItKeepsItsDistanceButNotIntoTheEdge) {
  gameSettings.advancedAuto.Set(true);
  AddMapWithWall({-15, 25}, {1, 1});
  AddUnit(2, false, {3, 0});
  EXPECT_LT(PlayOn(Field, 0.5).x, -2);
  me->ClearState({-19, 0}, {});
  AddUnit(2, false, {-16, 0});
  EXPECT_GT(PlayOn(Field, 0.6).y, 1.5f);
}

TEST_F(AutoModeTest, WeaponsTakeTurns) {
  network::JoinRoom::Result joined;
  for (int dataID : {0, 2, 1, 0, 3}) joined.mutable_me()->mutable_game()->add_equip_items()->set_data_id(dataID);
  Room::Initialize(joined.room(), joined.me());
  AddUnit(2, false, {3, 0});
  auto thrown = [&](int times) {
    std::vector<int> skills;
    for (int i = 0; i < times; i++) {
      skills.push_back(me->GetNextEquipSkillIDAndIndex().skillID);
      me->UseEquipSkill();
    }
    return skills;
  };
  EXPECT_THAT(thrown(5), testing::ElementsAre(2, 1, 3, 2, 2));
  me->ClearAllSkills();
  field->resMap = ResourceMap::Get(Event);
  EXPECT_THAT(thrown(3), testing::ElementsAre(3, 2, 2)) << "only those of the map, always from the first";
}

}  // namespace
