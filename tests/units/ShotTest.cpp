// Shots: where they begin, whom they hit and how often, and that a used one is as good as new.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "core/Random.h"
#include "engine/physics/Body.h"
#include "engine/storage/UserFolder.h"
#include "shell/GameManager.h"
#include "units/ShotSkill.h"

namespace {

using testing::ElementsAre;

// Hears of hits before the field sends them.
class Witness : public Component {
 public:
  static constexpr UpdateOrder updateOrder = UpdateOrder::Scene;
  GameContainer* field = nullptr;
  std::map<std::pair<int, int>, int64_t> hits;  // who was hit, by seed and order

  void Update() override {
    for (auto& hit : field->Unsent().unit_attacks()) hits[{hit.seed(), hit.order()}] = hit.target_id();
  }
};

class ShotTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Tags='FORCE_ATTACKED_LOCAL' Prefab='Blot'/>"}, {"Skills", R"(
      <Skill ID='1' Prefab='Embers' Time='0.98' PenetrationCnt='99'/>
      <Skill ID='2' Prefab='Embers' Time='0.98' PenetrationCnt='99' Interval='0.5'/>
      <Skill ID='3' Prefab='Embers' Time='0.98' PenetrationCnt='99' PenetrationInterval='0.5'/>
      <Skill ID='4' Prefab='Embers' Time='0.98' PenetrationCnt='2'/>
      <Skill ID='5' Prefab='Embers' Time='0.98' PenetrationCnt='99' Tags='TEAM_SKILL'/>
      <Skill ID='6' Prefab='Embers' PenetrationCnt='99' PrefabSize='2' Time='0.5' Tags='DIR_SCALE'/>
      <Skill ID='7' Prefab='Pinwheel' Tags='SHOT,RANDOM_DIRECTION,RANDOM_POSITION' Velocity='3' MinRandomDistance='1'
          MaxRandomDistance='5'/>
      <Skill ID='8' Prefab='Pinwheel' Tags='SHOT' Velocity='400'/>)"}});
    sender = &AddUnit(1, false, {9, 9});
    witness = Scene()->Add<Witness>();
    witness->field = field;
  }
  ShotSkill& Cast(int skill, int seed = 7, Vec2 dir = {1, 0}) {
    sender->UseSkill({.dataID = skill, .pos = Vec2{0, 0.5f}, .dir = dir, .forced = true, .seed = seed});
    return *sender->ShotSkills().at({skill, seed});
  }
  void Wait(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.02) Pass();
    witness->Update();
  }
  std::vector<int64_t> Hits() const {
    std::vector<int64_t> units;
    for (auto [place, unit] : witness->hits) units.push_back(unit);
    return units;
  }

  MovableUnit* sender;
  Witness* witness;
};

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
    witness->hits.clear();
  }
}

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
  ASSERT_EQ(&second, &first);
  EXPECT_EQ(second.node->Scale(), Vec2(1, 1));
  Wait(0.1);
  EXPECT_THAT(Hits(), ElementsAre(2, 2)) << "once by each";
}

TEST_F(ShotTest, ThoseOfOtherPlayersAreAsPaleAsOneLikes) {
  TempFolder folder;
  ChooseUserFolder("test", folder.path);
  AddUnit(5, true);
  network::TUnit other = sender->TUnit();
  other.set_id(6);
  other.set_type(MovableUnit::Type::PLAYER);
  GameManager::Get().skillTransparency.Set(0.25f);
  EXPECT_EQ(Cast(1).node->Parent()->opacity, 1) << "a monster's: one has to see it coming";
  sender = field->CreateUnit(other, false);
  EXPECT_EQ(Cast(1).node->Parent()->opacity, 0.25f);
  GameManager::Get().skillTransparency.Set(1);
}

// The draws that decide where it is must come in this order on every client.
TEST_F(ShotTest, BeginsWhereTheSeedSays) {
  constexpr int seed = 1234;
  ShotSkill& shot = Cast(7, seed);
  SeededRandom random(seed);
  float heading = random.NextFloat() * 360, angle = ToRadians(random.NextFloat() * 360),
        distance = 1 + 4 * random.NextFloat();
  Vec2 velocity = shot.node->Get<Body>()->velocity, place = shot.node->Position();
  EXPECT_NEAR(velocity.x, 3 * std::cos(ToRadians(heading)), 1e-3f);
  EXPECT_NEAR(velocity.y, 3 * std::sin(ToRadians(heading)), 1e-3f);
  EXPECT_NEAR(place.x, distance * std::cos(angle), 1e-3f);
  EXPECT_NEAR(place.y, 0.5f + distance * std::sin(angle), 1e-3f);
}

}  // namespace
