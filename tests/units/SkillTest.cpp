// When the player may use a skill, what it costs, and how its shots spread.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "data/ResourceSkill.h"
#include "net/messages/rooms.pb.h"
#include "units/MyPlayerUnit.h"
#include "units/ShotFan.h"
#include "world/Room.h"

namespace {

class SkillTest : public UnitTest {
 protected:
  enum Skill : int { Throw = 1, Spell, Loud, Strong, Ultimate, InField, Instant, Dear, Endless, Fixed, Better };

  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot'/>"},
              {"Buffs", "<Buff ID='1' Tags='SILENCE'/>"},
              {"Maps", "<Map ID='1' Type='LOBBY' BlockSkillIDs='2'/>"},
              {"Items", "<Item ID='9' Tags='ELEMENT_FIRE'/>"},
              {"Skills", R"(
      <Skill ID='1' Tags='ATTACK,APPLY_MULTI_SHOT' MultiShotAngle='10' PosDelta='1,2,3' CoolTime='0.01'/>
      <Skill ID='2' MpCost='30' CoolTime='10'/>
      <Skill ID='3' Tags='IGNORE_SILENCE'/>
      <Skill ID='4' Tags='ALWAYS_ACTABLE'/>
      <Skill ID='5' DefaultItemID='9' RequiredClientElementPoint='0.5'/>
      <Skill ID='6' Tags='EXCEPT_LOBBY'/>
      <Skill ID='7'/>
      <Skill ID='8' MpCost='51'/>
      <Skill ID='9'><UseSkill>9</UseSkill></Skill>
      <Skill ID='10' CoolTime='20' FixedCoolTime='8'/>
      <Skill ID='11' OriginalSkillID='2' CoolTime='50'/>)"}});
    me = static_cast<MyPlayerUnit*>(&AddUnit(1, true));
    me->ClearAllSkills();
    MyPlayerUnit::ResetSkillMpCost();
    Change([](network::TUnit& record) {
      record.set_mp(50);
      record.set_attack_interval(0.5);
      record.set_cooltime_percent(0.5);
    });
    Room::Initialize({});
  }
  void TearDown() override {
    Room::Destroy();
    UnitTest::TearDown();
  }
  void Change(const std::function<void(network::TUnit&)>& change) {
    network::TUnit record = me->TUnit();
    change(record);
    me->HandleTUnit(record, false);
  }

  MyPlayerUnit* me;
};

TEST_F(SkillTest, TheGate) {
  struct Case {
    const char* what;
    std::function<void()> before;
    Skill skill;
    bool mayBeUsed;
  };
  auto stun = [this] { Change([](network::TUnit& record) { record.set_move_speed(0); }); };
  auto silence = [this] {
    Change([](network::TUnit& record) { record.mutable_buffs()->add_buffs()->set_data_id(1); });
  };
  auto use = [this](Skill skill) { return [this, skill] { EXPECT_TRUE(me->UseSkill({.dataID = skill})); }; };
  auto goToTown = [this] { field->resMap = ResourceMap::Get(1); };
  const Case cases[] = {
      {"nothing is against it", {}, Spell, true},
      {"it is too dear", {}, Dear, false},
      {"an unknown one", {}, Skill(77), false},
      {"stunned", stun, Instant, false},
      {"stunned, but that does not matter", stun, Strong, true},
      {"silenced", silence, Instant, false},
      {"silenced, but that does not matter", silence, Loud, true},
      {"silence is no matter for weapons", silence, Throw, true},
      {"it cools down", use(Spell), Spell, false},
      {"no time passes between two throws", use(Throw), Throw, false},
      {"other skills do not wait for that", use(Throw), Instant, true},
      {"the map forbids it", goToTown, Spell, false},
      {"not in town", goToTown, InField, false},
      {"it was never charged", {}, Ultimate, false},
      {"it is charged", [this] { me->AddClientElementPoints(0.5f, Tag::ELEMENT_FIRE); }, Ultimate, true},
      {"another element is", [this] { me->AddClientElementPoints(9, Tag::ELEMENT_WIND); }, Ultimate, false},
  };
  const network::TUnit record = me->TUnit();
  for (const Case& c : cases) {
    network::TUnit fresh = record;
    fresh.mutable_buffs();
    me->HandleTUnit(fresh, false);
    me->ClearAllSkills();
    me->ClearClientElementPoints();
    field->resMap = nullptr;
    Pass(1);
    if (c.before) c.before();
    EXPECT_EQ(me->CanUseSkill(c.skill), c.mayBeUsed) << c.what;
  }
}

TEST_F(SkillTest, ManaIsSpentOnceUntilTheServerTells) {
  EXPECT_TRUE(me->UseSkill({.dataID = Spell}));
  me->ReduceSkillCooltime(Spell, 200);
  EXPECT_FALSE(me->UseSkill({.dataID = Spell})) << "20 are left of 50, it costs 30";
  network::UnitPartUpdated part;
  part.mutable_unit()->set_mp(40);
  me->HandleTUnitPart(part);
  EXPECT_TRUE(me->UseSkill({.dataID = Spell}));
}

TEST_F(SkillTest, CoolDowns) {
  EXPECT_FLOAT_EQ(me->GetSkillCoolTime(Spell), 5) << "half of it falls away";
  EXPECT_FLOAT_EQ(me->GetSkillCoolTime(Fixed), 8) << "nothing does";
  EXPECT_FLOAT_EQ(me->GetSkillCoolTime(Throw), 0.1f) << "there is a shortest one";

  me->MarkSkillCooling(Spell);
  Pass(2);
  EXPECT_NEAR(me->GetSkillCoolingTime(Spell), 3, 0.01);
  EXPECT_NEAR(me->GetSkillCooling(Spell), 0.6, 0.01);
  me->ReduceAllSkillCooltimes(50);
  EXPECT_NEAR(me->GetSkillCoolingTime(Spell), 1.5, 0.01) << "half of what is left";
  me->ReduceSkillCooltime(Spell, 50);
  EXPECT_TRUE(me->CanUseSkill(Spell)) << "half of all";

  edgeClock.ahead += 300;
  me->MarkSkillCooling(Spell);
  edgeClock.ahead -= 300;
  EXPECT_FLOAT_EQ(me->GetSkillCoolingTime(Spell), 100) << "the clock has jumped back";
  Pass(100);
  EXPECT_TRUE(me->CanUseSkill(Spell));
}

TEST_F(SkillTest, AWeaponPutsASkillInThePlaceOfAnother) {
  Change([](network::TUnit& record) {
    record.mutable_clothes()->add_equipments()->mutable_option()->set_weapon_replace_skill_data_id(Better);
  });
  EXPECT_TRUE(me->UseSkill({.dataID = Spell}));
  EXPECT_NEAR(me->GetSkillCoolingTime(Spell), 25, 0.01);
  Change([](network::TUnit& record) { record.mutable_clothes()->clear_equipments(); });
  EXPECT_EQ(me->GetSkillCoolingTime(Spell), 0) << "it was not used itself";
}

TEST_F(SkillTest, WhatSetsItselfOffEnds) {
  EXPECT_TRUE(me->UseSkill({.dataID = Endless}));
  EXPECT_TRUE(AddUnit(2).UseSkill({.dataID = Endless, .forced = true, .seed = 1}));
}

// Everybody sees the same shots, so these come from the numbers alone.
TEST_F(SkillTest, ShotsSpreadByTheSeed) {
  struct Case {
    int seed, more;              // shots beside the first
    float side;                  // where they begin: above or below who throws to the right
    std::vector<float> degrees;  // off the way
  };
  const Case cases[] = {
      {4, 2, -1, {0, -10, 10}},
      {5, 2, -1, {0, 10, -10}},
      {6, 2, 1, {0, -10, 10}},
      {-1, 2, 1, {0, 10, -10}},
      {5, 0, -1, {0}},
      {5, 1, -1, {0, 0}},
      {5, 3, -1, {0, 0, 10, -10}},
      {5, 4, -1, {0, 10, -10, 20, -20}},
      {5, -7, -1, {0}},
  };
  for (const Case& c : cases) {
    auto shots = FanOut(
        {.resSkill = *ResourceSkill::Get(Throw), .dir = {1, 0}, .seed = c.seed, .options = {}, .unitShotCnt = c.more});
    ASSERT_EQ(shots.size(), c.degrees.size());
    SeededRandom random(c.seed);
    for (size_t i = 0; i < shots.size(); i++) {
      EXPECT_NEAR(ToDegrees(shots[i].angle), c.degrees[i], 1e-4f) << "seed " << c.seed << ", shot " << i;
      EXPECT_FLOAT_EQ(shots[i].offset.y, c.side * float(std::min<size_t>(i + 1, 3)));
      EXPECT_EQ(shots[i].seed, random.Next());
    }
  }
}

}  // namespace
