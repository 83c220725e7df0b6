// Shots: where they begin, whom they hit and how often, and that a used one is as good as new.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "core/Random.h"
#include "data/ResourceSkill.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "prefs/GameSettings.h"
#include "units/effects/EffectParts.h"
#include "units/skills/ShotSkill.h"
#include "world/FieldLayers.h"
#include "world/Room.h"

namespace {

using testing::ElementsAre, testing::Pair;

// Hears of hits before the field sends them.
class Witness : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Scene;
  GameContainer* field = nullptr;
  // Keyed by seed and order, so that an attack still waiting to be sent, and therefore read again
  // in the next frame, overwrites its own entry instead of counting twice.
  std::map<std::pair<int, int>, int64_t> hits;  // who was hit, by seed and order

  void Update() override {
    for (auto& hit : field->packedUnitPackets->unit_attacks()) hits[{hit.seed(), hit.order()}] = hit.target_id();
  }
};

// Shots start at the place that Cast names, not at the caster, who stands at (9, 9), away from the
// units near the origin. The witness copies their hits out of the field's packed message, and the
// tests read them through Hits.
class ShotTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", R"(
      <Unit ID='1' Tags='FORCE_ATTACKED_LOCAL' Prefab='Blot' AttackOffset='0,0.7,0'/>
      <Unit ID='2' Tags='FORCE_ATTACKED_LOCAL,IMPENETRABLE' Prefab='Blot'/>)"},
              {"Skills", R"(
      <Skill ID='1' Prefab='Embers' Time='0.98' PenetrationCnt='99'/>
      <Skill ID='2' Prefab='Embers' Time='0.98' PenetrationCnt='99' Interval='0.5'/>
      <Skill ID='3' Prefab='Embers' Time='0.98' PenetrationCnt='99' PenetrationInterval='0.5'/>
      <Skill ID='4' Prefab='Embers' Time='0.98' PenetrationCnt='2'/>
      <Skill ID='5' Prefab='Embers' Time='0.98' PenetrationCnt='99' Tags='TEAM_SKILL'/>
      <Skill ID='6' Prefab='Embers' PenetrationCnt='99' PrefabSize='2' Time='0.5' Tags='DIR_SCALE'/>
      <Skill ID='7' Prefab='Pinwheel' Tags='SHOT,RANDOM_DIRECTION,RANDOM_POSITION' Velocity='3' MinRandomDistance='1'
          MaxRandomDistance='5'/>
      <Skill ID='8' Prefab='Pinwheel' Tags='SHOT' Velocity='400'/>
      <Skill ID='9' Prefab='Pinwheel' Tags='SHOT' Velocity='20' PenetrationCnt='9' HitVelocityPercent='50'
          MinVelocity='8'/>
      <Skill ID='10' Prefab='Rocket' Tags='SHOT,TARGET_SKILL' Velocity='8'>
        <ConsecutiveUseSkill>11</ConsecutiveUseSkill>
      </Skill>
      <Skill ID='11' Prefab='Fireworks' PenetrationCnt='9' Time='0.7'/>
      <Skill ID='12' Prefab='Spark' Tags='SHOT,TARGET_SKILL,TARGET_NEXT' Velocity='20' AwareDistance='4'>
        <ConsecutiveUseSkill Condition='HIT'>12</ConsecutiveUseSkill>
      </Skill>
      <Skill ID='13' Tags='SHOT,RANDOM_DIRECTION,PERIODIC_RANDOM_DIRECTION' RandomAngle='30' RandomShotOffset='1,2,0'
          Period='0.1'/>
      <Skill ID='14' Tags='SHOT,MAP_RANDOM_POSITION,RANDOM_POSITION,PERIODIC_RANDOM_DIRECTION' Period='0.1'/>
      <Skill ID='15' Prefab='Pinwheel' Tags='SHOT' TangentSpeed='5' MinShotDistance='2' MaxShotDistance='2'/>
      <Skill ID='16' Prefab='Pinwheel' Tags='SHOT,IGNORE_WALL' Velocity='20'/>
      <Skill ID='17' Prefab='Pinwheel' Tags='SHOT,FOLLOW_SENDER' TangentSpeed='5' ShotOffset='2,0.7,0'/>
      <Skill ID='18' Prefab='Spark' Time='0.01'>
        <ConsecutiveUseSkill>18</ConsecutiveUseSkill><ConsecutiveUseSkill>18</ConsecutiveUseSkill>
      </Skill>
      <Skill ID='19' Prefab='Embers' HitPrefab='Hit_Effect_1' HitPrefabFollows='true'/>)"}});
    sender = &AddUnit(1, false, {9, 9});
    witness = Scene()->Add<Witness>();
    witness->field = field;
  }
  // The seed is part of the key, so a second cast of one skill needs another seed while the first
  // still lives. If no shot came of the cast, at() throws and ends the test here.
  ShotSkill& Cast(int skill, int seed = 7, Vec2 dir = {1, 0}) {
    sender->UseSkill({.dataID = skill, .pos = Vec2{0, 0.5f}, .dir = dir, .forced = true, .seed = seed});
    return *sender->ShotSkills().at({skill, seed});
  }
  // Counts a frame as 0.02 seconds, so Wait(0.02) is one frame. The witness is asked once more at
  // the end, for attacks packed after its own turn in the last frame.
  void Wait(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.02) Pass();
    witness->Update();
  }
  // Sorted by seed, then by order: that is the course of events for a single shot, but not across
  // shots with different seeds. A unit hit twice is listed twice.
  std::vector<int64_t> Hits() const {
    std::vector<int64_t> units;
    for (auto [place, unit] : witness->hits) units.push_back(unit);
    return units;
  }

  MovableUnit* sender;
  Witness* witness;
};

// Three units stand on one spot, so the 9 hits of skill 2 are three rounds of three, while a
// PenetrationCnt of 2 is spent on two of them.
TEST_F(ShotTest, HitsAsOftenAsItsIntervalsAllow) {
  for (int64_t id : {2, 3, 4}) AddUnit(id);
  struct Case {
    int skill;
    size_t hits;  // within a second
    const char* what;
  };
  for (const Case& c : {Case{1, 3, "each of three once"}, Case{2, 9, "each at once, and twice more"},
                        Case{3, 3, "one at a time"}, Case{4, 2, "two, then it is used up"}, Case{5, 0, "no allies"}}) {
    Cast(c.skill, c.skill);
    Wait(1);
    EXPECT_EQ(Hits().size(), c.hits) << c.what;
    Wait(0.2);  // now they are sent
    // Cleared only after the second wait: attacks still in the field's message would be read in
    // again by the next Update and counted for the next skill.
    witness->hits.clear();
  }
}

// The long step comes just before the cast. Three hits on one unit are the same three rounds that
// give 9 on three units in the test above.
TEST_F(ShotTest, ALongFrameCostsItNoHits) {
  AddUnit(2);
  Pass(0.6);
  Cast(2);
  Wait(1);
  EXPECT_EQ(Hits().size(), 3);
}

// The units stand at x = 2, 4, 6 and 8. The third one is made IMPENETRABLE, so the shot ends there
// and unit 5 stays unhurt, although a PenetrationCnt of 9 is far from used up.
TEST_F(ShotTest, PiercesAndSlowsDownUntilSomebodyStopsIt) {
  for (int64_t id : {2, 3, 4, 5}) AddUnit(id, false, {float(id - 1) * 2, 0});
  network::TUnit hard = field->GetUnitByID(4)->TUnit();
  hard.set_data_id(2);
  field->GetUnitByID(4)->HandleTUnit(hard, false);
  Body& body = *Cast(9).node->Get<Body>();
  Wait(0.1);
  EXPECT_EQ(body.velocity.x, 10);
  Wait(0.2);
  // Half of 20 was 10; half of that would be 5, which MinVelocity raises to 8.
  EXPECT_EQ(body.velocity.x, 8) << "no slower than that";
  Wait(1);
  EXPECT_THAT(Hits(), ElementsAre(2, 3, 4));
}

TEST_F(ShotTest, WallsEndWhatFliesIntoThem) {
  Node* wall = field->node->Add("wall");
  wall->SetActive(false);
  wall->SetSize({1, 9});
  wall->SetX(1.2f);
  wall->Add<BoxCollider>()->physicsLayer = {int(FieldLayer::Wall)};
  wall->SetActive(true);
  // At a speed of 20, skills 9 and 16 would cover 6 units in 0.3 seconds, well past the wall at
  // 1.2. Skill 1 has no SHOT tag and stays where it was cast.
  for (int skill : {1, 9, 16}) Cast(skill);
  Wait(0.3);
  EXPECT_THAT(sender->ShotSkills(), ElementsAre(testing::Key(Pair(1, 7)), testing::Key(Pair(16, 7))))
      << "one stands, one does not care";
}

TEST_F(ShotTest, FollowsItsTargetAndBurstsThere) {
  MovableUnit& target = AddUnit(2, false, {4, 0});
  AddUnit(3, false, {1, 5});
  sender->UseSkill({.dataID = 10, .pos = Vec2(), .targetUnitID = 99});
  EXPECT_TRUE(sender->ShotSkills().empty()) << "not without a target";
  sender->UseSkill({.dataID = 10, .pos = Vec2(), .targetUnitID = 2});
  Wait(0.1);
  target.ClearState({0, 4}, {1, 0});
  Wait(1);
  // One hit on unit 2 is the rocket's, the others belong to skill 11, which it sets off. No seed
  // is given here, so the order of the list is left open.
  EXPECT_THAT(Hits(), testing::UnorderedElementsAre(2, 2, 3)) << "the blast reaches who stands beside it";
}

TEST_F(ShotTest, WhatShowsAHitDoesNotFollowTheNextUnit) {
  MovableUnit& hit = AddUnit(2);
  Cast(19);
  Wait(0.1);
  auto* effect = field->node->GetInChildren<TargetFollower>();
  ASSERT_TRUE(effect);
  hit.ClearState({1, 0}, {1, 0});
  Wait(0.1);
  EXPECT_NEAR(effect->node->GlobalPosition().x, 1, 0.1f);
  // From here on the effect has nobody to follow and must stay at x = 1. Were it still tied to the
  // old unit's node, and unit 3 given that node, it would jump to 6.
  field->DestroyUnit(hit);
  AddUnit(3, false, {6, 0});
  Wait(0.1);
  EXPECT_NEAR(effect->node->GlobalPosition().x, 1, 0.1f);
}

TEST_F(ShotTest, LeapsOnToThoseWhomItHasNotHit) {
  Room::Initialize({}, {});
  field->DestroyUnit(*sender);
  sender = &AddUnit(1, true, {-6, 0});
  // They stand at x = 0, 3 and 6: with an AwareDistance of 4 the next one is within reach of each
  // leap, but the one after it is not.
  for (int64_t id : {2, 3, 4}) AddUnit(id, false, {float(id - 2) * 3, 0});
  sender->UseSkill({.dataID = 12, .pos = Vec2{-3, 0.7f}, .targetUnitID = 2});
  std::vector<int64_t> order;
  for (int frames = 0; frames < 30 && order.size() < 3; frames++) {
    Wait(0.02);
    // Every leap is a cast of its own, and Hits sorts by seed, so the order in time has to be
    // gathered frame by frame, from whoever is new in the list.
    for (int64_t id : Hits()) {
      if (std::ranges::count(order, id) == 0) order.push_back(id);
    }
  }
  EXPECT_THAT(order, ElementsAre(2, 3, 4));
  Room::Destroy();
}

// Each shot ends within a frame and sets off two more. Doubling freely, 12 frames would make 4096
// of them; the bounds show that it grows past 100 and is then held at 256 or fewer.
TEST_F(ShotTest, FollowUpsDoNotMultiplyWithoutEnd) {
  Cast(18);
  for (int frame = 0; frame < 12; frame++) Pass();
  EXPECT_GT(sender->ShotSkills().size(), 100u);
  EXPECT_LE(sender->ShotSkills().size(), 256u);
}

// A speed of 5 at a distance of 2 is 2.5 radians a second, so about one radian, clockwise and thus
// negative, in 24 frames of 1/60. The walker moves 0.08 a frame, or 4.8 a second, nearly as fast
// as the shot itself.
TEST_F(ShotTest, CirclesAsFastAroundACasterWhoWalks) {
  auto angleAfter = [&](int seed, Vec2 step) {
    Node* shot = Cast(17, seed).node;
    for (int frame = 0; frame < 24; frame++) {
      sender->ClearState(sender->position + step, {1, 0});
      Pass(1 / 60.0);
    }
    Vec2 way = shot->GlobalPosition() - sender->Center();
    return std::atan2(way.y, way.x);
  };
  float standing = angleAfter(1, {});
  EXPECT_LT(standing, -0.5f);
  EXPECT_NEAR(angleAfter(2, {0.08f, 0}), standing, 0.15f);
}

// In 0.6 seconds the shot covers 3 units of arc, and a quarter of a circle with radius 2 is 3.14,
// so it ends almost straight below the caster's centre.
TEST_F(ShotTest, CirclesItsCasterClockwise) {
  sender->ClearState({-2, -0.2f}, {1, 0});
  Node* shot = Cast(15).node;
  Wait(0.6);
  Vec2 way = shot->GlobalPosition() - sender->Center();
  EXPECT_NEAR(way.Length(), 2, 0.05f);
  EXPECT_NEAR(way.y, -2, 0.1f) << "a quarter of the way round";
}

// A speed of 400 makes 8 units in a frame of 0.02 seconds, so both units lie within a single step,
// and the nearer one has to be found first.
TEST_F(ShotTest, FastOnesMissNobodyOnTheirWay) {
  AddUnit(2, false, {5, 0});
  AddUnit(3, false, {7, 0});
  Cast(8);
  Wait(0.1);
  EXPECT_THAT(Hits(), ElementsAre(2)) << "the first one stops it";
}

TEST_F(ShotTest, IsAsGoodAsNewTheNextTime) {
  AddUnit(2);
  ShotSkill& first = Cast(6, 7, {-1, 0});
  EXPECT_EQ(first.node->Scale(), Vec2(-2, 2));
  Wait(1);
  EXPECT_TRUE(sender->ShotSkills().empty());
  ShotSkill& second = Cast(1, 8);
  // Both skills share the prefab Embers, so the finished shot is taken again. Without this the
  // checks below would say nothing about what is left over from its first use, such as size,
  // mirroring or the units already hit.
  ASSERT_EQ(&second, &first);
  EXPECT_EQ(second.node->Scale(), Vec2(1, 1));
  Wait(0.1);
  EXPECT_THAT(Hits(), ElementsAre(2, 2)) << "once by each";
}

TEST_F(ShotTest, IsAsPaleAsOneLikes) {
  gameSettings.skillTransparency.Set(0.25f);
  EXPECT_EQ(Cast(1).node->Parent()->opacity, 0.25f);
  // The setting outlives the test, so it is put back for those that follow.
  gameSettings.skillTransparency.Set(1);
}

// The draws that decide where it is must come in this order on every client.
TEST_F(ShotTest, BeginsWhereTheSeedSays) {
  constexpr int seed = 1234;
  ShotSkill& shot = Cast(7, seed);
  SeededRandom random(seed);
  // Declarators are evaluated from left to right, so these are the first, second and third draw.
  // The distance runs from 1 to 5, the two limits in the row of skill 7.
  float heading = random.NextFloat() * 360, angle = ToRadians(random.NextFloat() * 360),
        distance = 1 + 4 * random.NextFloat();
  Vec2 velocity = shot.node->Get<Body>()->velocity, place = shot.node->Position();
  EXPECT_NEAR(velocity.x, 3 * std::cos(ToRadians(heading)), 1e-3f);
  EXPECT_NEAR(velocity.y, 3 * std::sin(ToRadians(heading)), 1e-3f);
  EXPECT_NEAR(place.x, distance * std::cos(angle), 1e-3f);
  EXPECT_NEAR(place.y, 0.5f + distance * std::sin(angle), 1e-3f);
}

// A draw too many or too few would shift all that follow: its look, then each of its turns.
TEST_F(ShotTest, LaterDrawsFollowThoseOfItsStart) {
  // With 1000 looks, a draw from the wrong place in the sequence will hardly give the right number
  // by chance.
  constexpr int seed = 2000000000, looks = 1000;
  Node* node = field->node->Add("shot");
  Body* body = node->Add<Body>();
  body->kind = BodyKind::Flying;
  node->Add<Clips>();
  auto* animator = node->Add<StateMachine>();
  auto* shot = node->Add<ShotSkill>();
  shot->animatorRandomKey = "Look";
  shot->animatorRandomValue = looks;
  auto heading = [&] { return std::atan2(body->velocity.y, body->velocity.x); };
  for (int skill : {13, 14}) {
    shot->Initialize({.sender = *sender,
                      .resSkill = *ResourceSkill::Get(skill),
                      .dir = {0, 1},
                      .excludedTargets = {},
                      .seed = seed});
    SeededRandom random(seed);
    if (skill == 13) {  // the other one has no map to be anywhere on
      // Straight up is 90 degrees, and a RandomAngle of 30 to either side gives 60 to 120. The
      // offsets of 1 and 2 likewise become -1 to 1 and -2 to 2, drawn x first.
      EXPECT_NEAR(ToDegrees(heading()), 60 + 60 * random.NextFloat(), 1e-3f);
      EXPECT_NEAR(node->Position().x, 2 * random.NextFloat() - 1, 1e-5f);
      EXPECT_NEAR(node->Position().y, 4 * random.NextFloat() - 2, 1e-5f);
    }
    EXPECT_EQ(animator->Get("Look"), int(random.NextFloat() * looks) + 1) << skill;
    // With a Period of 0.1 this leaves time for one turn and not for a second, so exactly one more
    // draw is due.
    Wait(0.15);
    // The cosine of the difference is 1 for equal directions even if the angles are whole turns
    // apart, such as -10 and 350 degrees.
    EXPECT_NEAR(std::cos(heading() - ToRadians(360 * random.NextFloat())), 1, 1e-5f) << skill;
  }
}

}  // namespace
