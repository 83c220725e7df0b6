// When the player may use a skill, what it costs, and how its shots spread.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "data/ResourceItem.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "ui/UIPopup.h"
#include "units/MyPlayerUnit.h"
#include "units/skills/ShotFan.h"
#include "world/Room.h"

namespace {

using testing::ElementsAre;

class SkillTest : public UnitTest {
 protected:
  // The values are the IDs of the rows below, counted on from 1 up to Charging, which is 19. A
  // name put in between would shift those after it away from their rows.
  enum Skill : int {
    Throw = 1,
    Spell,
    Loud,
    Strong,
    Ultimate,
    InField,
    Instant,
    Dear,
    Endless,
    Fixed,
    Better,
    Stacking,
    Awakening,
    Lucky,
    Borrowing,
    Spread,
    Conditions,
    Leading,
    Charging
  };

  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot'/>"},
              {"Buffs", "<Buff ID='1' Tags='SILENCE'/> <Buff ID='2'/>"},
              {"Maps", "<Map ID='1' Type='LOBBY' BlockSkillIDs='2'/> <Map ID='2' Tags='GYM'/>"},
              {"Items", R"(
      <Item ID='9' Tags='ELEMENT_FIRE' DefaultSkillID='7' ShurikenOptionMultiShotAngleDelta='5'/>
      <Item ID='10' DefaultSkillID='13'/>
      <Item ID='-7' Param2='10,20,30'/>)"},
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
      <Skill ID='11' OriginalSkillID='2' CoolTime='50'/>
      <Skill ID='12'><StackUseSkill>3</StackUseSkill><StackUseSkill>4</StackUseSkill><StackUseSkill>7</StackUseSkill></Skill>
      <Skill ID='13'><AwakenReplaceUseSkill>3</AwakenReplaceUseSkill><AwakenReplaceUseSkill>4</AwakenReplaceUseSkill></Skill>
      <Skill ID='14' FixedCoolTime='9'><UltimateReplaceUseSkill>3</UltimateReplaceUseSkill></Skill>
      <Skill ID='15' Tags='RANDOM_EQUIP_SKILL' DefaultItemID='8'/>
      <Skill ID='16' Tags='APPLY_MULTI_SHOT' DefaultItemID='9'/>
      <Skill ID='17'>
        <UseSkill Condition='KILL'>3</UseSkill> <UseSkill Condition='HIT'>3</UseSkill>
        <UseSkill Condition='LEVEL' MinLevel='2'>4</UseSkill> <UseSkill Condition='PROB' ProbPercent='0,101'>6</UseSkill>
        <UseSkill Backup='7'>8</UseSkill>
        <UseSkill ExclusiveBuffID='2'>3</UseSkill> <UseSkill ExclusiveBuffID='2' ExclusiveBuffBackup='4'>3</UseSkill>
      </Skill>
      <Skill ID='18' Prefab='Embers'><UseSkill Condition='KILL'>19</UseSkill><UseSkill>19</UseSkill></Skill>
      <Skill ID='19' Prefab='Embers' DefaultItemID='9' AddClientElementPoint='0.2'/>)"}});
    me = static_cast<MyPlayerUnit*>(&AddUnit(1, true));
    me->ClearAllSkills();
    Change([](network::TUnit& record) {
      // With 50 mana, Spell can be paid once at 30, and Dear at 51 is just out of reach. The
      // cooltime percent of 0.5 halves cooldowns, except fixed ones.
      record.set_mp(50);
      record.set_attack_interval(0.5);
      record.set_cooltime_percent(0.5);
    });
    Room::Initialize({}, {});
  }
  void TearDown() override {
    Room::Destroy();
    UnitTest::TearDown();
  }
  // Hides the base's function of the same name and applies to the player's own unit. The whole
  // record is copied, changed and handed back, as if the server had sent it.
  void Change(const std::function<void(network::TUnit&)>& change) {
    network::TUnit record = me->TUnit();
    change(record);
    me->HandleTUnit(record, false);
  }
  // The skills that the server hears of
  std::vector<int> Sent(const SkillCast& cast) {
    // The list is the live one and still holds earlier casts until the field sends them, so only
    // what is added from here on counts. A refused cast adds nothing and gives an empty result.
    auto& uses = field->packedUnitPackets->unit_shot_skills();
    int before = uses.size();
    me->UseSkill(cast);
    std::vector<int> ids;
    for (int i = before; i < uses.size(); i++) ids.push_back(uses[i].data_skill_id());
    return ids;
  }
  static WeaponOptions With(const std::function<void(network::TItemShurikenOption&)>& fill) {
    auto option = std::make_shared<network::TItemShurikenOption>();
    fill(*option);
    return {option};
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
  // A unit counts as stunned when its move speed is 0; there is no flag for it in the record.
  auto stun = [this] { Change([](network::TUnit& record) { record.set_move_speed(0); }); };
  auto silence = [this] {
    Change([](network::TUnit& record) { record.mutable_buffs()->add_buffs()->set_data_id(1); });
  };
  auto use = [this](Skill skill) { return [this, skill] { EXPECT_TRUE(me->UseSkill({.dataID = skill})); }; };
  auto goToTown = [this] { field->resMap = ResourceMap::Get(1); };
  // Ultimate needs 0.5 points of the element of its item 9, which is fire: exactly 0.5 is enough,
  // while 9 points of wind do not help. Throw is tagged ATTACK, which lets it pass silence but
  // makes it wait between uses.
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
    // Makes the list of buffs present though empty, so that the record says there are none, and
    // the silence of an earlier case is lifted.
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

// The notice comes back somewhere between 4 and 5.5 seconds after it was shown. Asking in vain at
// 4 seconds does not start the wait anew, or the last question, 1.5 seconds later, would fail too.
TEST_F(SkillTest, ThatManaIsMissingIsSaidNowAndThen) {
  auto isSaid = [this] {
    me->CanUseSkill(Dear);
    const Ref<UIPopup> notice = GameManager::Get().GetPopup("Popup_CenterLabel");
    if (!notice) return false;
    // Taken away at once, so that the next question can find only a notice shown anew.
    notice->Hide();
    return true;
  };
  EXPECT_TRUE(isSaid());
  Pass(4);
  EXPECT_FALSE(isSaid());
  Pass(1.5);
  EXPECT_TRUE(isSaid());
}

TEST_F(SkillTest, ManaIsSpentOnceUntilTheServerTells) {
  EXPECT_TRUE(me->UseSkill({.dataID = Spell}));
  // Removes the whole cooldown, so that the refusal on the next line can only be due to mana.
  me->ReduceSkillCooltime(Spell, 200);
  EXPECT_FALSE(me->UseSkill({.dataID = Spell})) << "20 are left of 50, it costs 30";
  network::UnitPartUpdated part;
  part.mutable_unit()->set_mp(40);
  me->HandleTUnitPart(part);
  EXPECT_TRUE(me->UseSkill({.dataID = Spell}));
}

TEST_F(SkillTest, CoolDowns) {
  EXPECT_FLOAT_EQ(me->GetSkillCoolTime(Spell), 5) << "half of it falls away";
  // CoolTime 20 would be halved to 10, but the FixedCoolTime of 8 takes its place and is not
  // halved. Throw would come to 0.005 and is raised to 0.1.
  EXPECT_FLOAT_EQ(me->GetSkillCoolTime(Fixed), 8) << "nothing does";
  EXPECT_FLOAT_EQ(me->GetSkillCoolTime(Throw), 0.1f) << "there is a shortest one";

  me->MarkSkillCooling(Spell);
  Pass(2);
  EXPECT_NEAR(me->GetSkillCoolingTime(Spell), 3, 0.01);
  EXPECT_NEAR(me->GetSkillCooling(Spell), 0.6, 0.01);
  me->ReduceAllSkillCooltimes(50);
  EXPECT_NEAR(me->GetSkillCoolingTime(Spell), 1.5, 0.01) << "half of what is left";
  // Unlike the call for all skills, this one takes its percentage from the full 5 seconds: 2.5 are
  // more than the 1.5 left, so nothing remains.
  me->ReduceSkillCooltime(Spell, 50);
  EXPECT_TRUE(me->CanUseSkill(Spell)) << "half of all";

  // Marked by a clock 300 seconds ahead, the cooldown would end 305 seconds from the time that
  // holds after the jump back. What is left is capped at 100, so the skill is not locked for
  // longer.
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
  // Asked about Spell, the unit answers for Better, which was cast in its place: 50 seconds,
  // halved. Once the equipment is gone the answer is Spell's own, and that was not marked as
  // cooling.
  EXPECT_NEAR(me->GetSkillCoolingTime(Spell), 25, 0.01);
  Change([](network::TUnit& record) { record.mutable_clothes()->clear_equipments(); });
  EXPECT_EQ(me->GetSkillCoolingTime(Spell), 0) << "it was not used itself";
}

TEST_F(SkillTest, AnAwakenedWeaponCastsThatOfItsStep) {
  auto awakened = [](int steps) {
    return SkillCast{.dataID = Awakening, .options = With([=](auto& option) {
                                            for (int i = 0; i < steps; i++) option.add_awaken_options();
                                          })};
  };
  EXPECT_THAT(Sent(awakened(0)), ElementsAre(Awakening));
  EXPECT_THAT(Sent(awakened(1)), ElementsAre(Loud));
  // The row of Awakening lists two skills, one for each step. Five steps go beyond that list and
  // take its last entry.
  EXPECT_THAT(Sent(awakened(5)), ElementsAre(Strong));
  // Map 2 is tagged GYM, where the switch on the next line decides. It is static and would carry
  // over to later tests, so it is turned on again at the end.
  field->resMap = ResourceMap::Get(2);
  *MyPlayerUnit::ApplySpecialOptionInGym = false;
  EXPECT_THAT(Sent(awakened(1)), ElementsAre(Awakening)) << "in the gym one may try it without";
  *MyPlayerUnit::ApplySpecialOptionInGym = true;
}

TEST_F(SkillTest, InTheGymAnAwakeningCanBeSwitchedOffAndOn) {
  network::JoinRoom::Result joined;
  joined.mutable_room()->set_map_id(2);
  network::TItem& weapon = *joined.mutable_me()->mutable_game()->add_equip_items();
  weapon.set_data_id(10);
  weapon.mutable_option()->mutable_shuriken_option()->add_awaken_options();
  Room::Initialize(joined.room(), joined.me());
  field->resMap = ResourceMap::Get(2);
  auto thrown = [this](bool applies) {
    *MyPlayerUnit::ApplySpecialOptionInGym = applies;
    // The replacements are worked out from the equipped items here and kept, so a change of the
    // switch shows once this has run.
    me->RefreshReplaceSkillIDsFromEquipItems();
    return me->GetNextEquipSkillIDAndIndex().skillID;
  };
  EXPECT_EQ(thrown(true), Loud);
  EXPECT_EQ(thrown(false), Awakening);
  EXPECT_EQ(thrown(true), Loud);
}

TEST_F(SkillTest, TheButtonOfAWeaponAwakenedInTheFieldShowsHowThatCools) {
  network::RoomPlayerUpdated update;
  network::TItem& weapon = *update.mutable_player()->mutable_game()->add_equip_items();
  weapon.set_data_id(10);
  // Two steps lead to the second skill in the row of Awakening, which is Strong. The weapon
  // reaches the room by a packet, not by Room::Initialize as in the test before.
  for (int i = 0; i < 2; i++) weapon.mutable_option()->mutable_shuriken_option()->add_awaken_options();
  edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(update));
  // The 5 seconds are taken as they are; the unit's cooltime percent would otherwise leave 2.5.
  me->MarkSkillCooling(Strong, 5, Cooling::Exactly);
  EXPECT_NEAR(me->GetSkillCoolingTime(Awakening), 5, 0.01);
}

TEST_F(SkillTest, ACriticalUltimateCoolsLikeThePlainOne) {
  const SkillCast cast{.dataID = Lucky,
                       .options = {.ultimate = std::make_shared<network::TItemUltimateShurikenOption>()}};
  EXPECT_THAT(Sent(cast), ElementsAre(Lucky));
  Pass(9.1);
  // At 101 percent no draw can fail. The skill cast is then Loud, which has no cooldown of its
  // own, so the refusal that follows comes from the 9 seconds of Lucky.
  Change([](network::TUnit& record) { record.set_ultimate_critical_skill_prob_percent(101); });
  EXPECT_THAT(Sent(cast), ElementsAre(Loud));
  EXPECT_THAT(Sent(cast), ElementsAre());
}

TEST_F(SkillTest, AnUltimateSpendsWhatOthersHaveCharged) {
  // Each charge of 0.2 becomes 0.3. One is too little for the 0.5 that Ultimate needs, two make
  // 0.6; without the bonus two would give 0.4. The surplus of 0.1 is spent as well.
  Change([](network::TUnit& record) { record.set_ultimate_skill_element_point_percent(50); });
  me->UseSkill({.dataID = Charging});
  EXPECT_FALSE(me->UseSkill({.dataID = Ultimate}));
  me->UseSkill({.dataID = Charging});
  EXPECT_TRUE(me->UseSkill({.dataID = Ultimate}));
  EXPECT_EQ(me->GetClientElementPoint(Tag::ELEMENT_FIRE), 0);
}

TEST_F(SkillTest, OneBorrowsTheSkillOfAnotherWeapon) {
  EXPECT_THAT(Sent({.dataID = Borrowing}), ElementsAre()) << "there is none";
  network::JoinRoom_Result joined;
  // Item 8 is the borrower's own and 0 is an empty place, which leaves item 9 with its skill
  // Instant. The choice is random, hence the nine tries below.
  for (int dataID : {8, 0, 9, 0, 0}) joined.mutable_me()->mutable_game()->add_equip_items()->set_data_id(dataID);
  Room::Initialize(joined.room(), joined.me());
  for (int i = 0; i < 9; i++) EXPECT_THAT(Sent({.dataID = Borrowing}), ElementsAre(Instant));
}

TEST_F(SkillTest, UsesInARowSetOffOneSkillAfterTheOther) {
  const SkillCast cast{.dataID = Stacking, .options = With([](auto& option) { option.set_stack(1); })};
  // The row lists Loud, Strong and Instant. With a stack of 1 the round goes from Strong to
  // Instant and back to Strong, leaving out Loud.
  for (Skill next : {Strong, Instant, Strong}) EXPECT_THAT(Sent(cast), ElementsAre(Stacking, next));
  MyPlayerUnit::MarkSkillStackCooling(Stacking, 1, Cooling::Exactly);
  EXPECT_THAT(Sent(cast), ElementsAre(Stacking));
  // Once the stack has cooled down the round starts over: after the last Strong, Instant would
  // have been next.
  Pass(1.1);
  EXPECT_THAT(Sent(cast), ElementsAre(Stacking, Strong)) << "from the beginning";
}

TEST_F(SkillTest, WhatItSetsOffHasConditions) {
  // KILL and HIT have not happened, level 2 is not reached and the chance is 0 here. Dear cannot
  // be paid, so its backup Instant steps in, and without buff 2 both exclusive entries cast Loud.
  EXPECT_THAT(Sent({.dataID = Conditions}), ElementsAre(Conditions, Instant, Loud, Loud));
  Change([](network::TUnit& record) { record.mutable_buffs()->add_buffs()->set_data_id(2); });
  // At level 3 the chance is the last in its list, 101 percent. Buff 2 silences the first
  // exclusive entry and turns the second to its backup, Strong.
  EXPECT_THAT(Sent({.dataID = Conditions, .level = 3}), ElementsAre(Conditions, Strong, InField, Instant, Strong));
}

// Each entry of the row draws a seed from the caster's, even if its condition fails, so the
// follow-up gets the second draw. Skipping draws for failed entries would shift the seeds after
// them.
TEST_F(SkillTest, WhatAMonsterSetsOffHasTheSameSeedEverywhere) {
  constexpr int seed = 77;
  SeededRandom random(seed);
  random.Next();  // of the one that is not cast
  MovableUnit& unit = AddUnit(2);
  unit.UseSkill({.dataID = Leading, .seed = seed});
  EXPECT_TRUE(unit.ShotSkills().contains({Charging, random.Next()}));

  network::TUnit record = unit.TUnit();
  record.set_id(3);
  record.set_type(MovableUnit::Type::PLAYER);
  MovableUnit& player = *field->CreateUnit(record, false);
  player.UseSkill({.dataID = Leading, .seed = seed});
  EXPECT_EQ(player.ShotSkills().size(), 1) << "the server tells what another player's skill sets off";
}

// Endless lists itself as its follow-up. That the calls return at all is the point, for the
// player's own unit as well as for another one.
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
  // Odd seeds turn the second shot upwards, even ones downwards, and -1 counts as odd. The side
  // follows another rule: 4 and 5 share one, 6 and -1 the other. An even number of shots sends two
  // straight on, and a negative count adds none.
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
      // PosDelta lists 1, 2 and 3 for the first three shots; later ones keep the last value.
      EXPECT_FLOAT_EQ(shots[i].offset.y, c.side * float(std::min<size_t>(i + 1, 3)));
      // Even the first shot gets a drawn seed, not that of the cast itself.
      EXPECT_EQ(shots[i].seed, random.Next());
    }
  }
}

TEST_F(SkillTest, AWeaponAddsShotsToTheFanOfItsSkill) {
  // Spread has no angle in its row and no shots come from the unit, so both extra shots are the
  // weapon's. Its angle of 1 adds the 5 degrees given in the row of item 9.
  WeaponOptions options = With([](auto& option) {
    option.set_multi_shot_cnt(2);
    option.set_multi_shot_angle(1);
  });
  auto shots =
      FanOut({.resSkill = *ResourceSkill::Get(Spread), .resItem = ResourceItem::Get(9), .seed = 5, .options = options});
  ASSERT_EQ(shots.size(), 3);
  EXPECT_NEAR(ToDegrees(shots[1].angle), 10 + 5, 1e-4f) << "the angle of a single shot, and the weapon's";
}

}  // namespace
