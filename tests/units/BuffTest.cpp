// Whatever comes and goes, in whatever order: a unit looks as the buffs say that it has.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "core/TimeTexts.h"
#include "engine/figures/Ghost.h"
#include "engine/figures/Sprite.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "shell/GameManager.h"
#include "shell/player/PlayState.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"
#include "units/buffs/BuffCells.h"
#include "units/skills/ShotSkill.h"
#include "world/Room.h"

namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;
using testing::Pointwise;

enum Kind : int {
  Red = 1,
  Blue,
  Large,
  Small,
  Hidden,
  ByWay,
  ByTime,
  WithoutEnd,
  Thrice,
  Once,
  Always,
  OnShots,
  Swallow,
  Stained,
  Unknown = 99
};

template <class Part>
std::vector<Part*> Shown(const Node& in) {
  std::vector<Part*> parts = in.AllInChildren<Part>();
  std::erase_if(parts, [](Part* part) { return !part->IsActive(); });
  return parts;
}

class BuffTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows(
        {{"Units",
          "<Unit ID='1' Prefab='Blot' TintColor='#00FF00'/><Unit ID='2' Prefab='Lost'/><Unit ID='3' Prefab='Blot'/>"},
         {"Skills", R"(
      <Skill ID='1' Prefab='Pinwheel' Tags='SHOT' Time='0.3' ShotOffset='3,0,0' FixedCoolTime='1'/>
      <Skill ID='2' Prefab='Pinwheel' Tags='SHOT' Time='0.3' ShotOffset='3,0,0'>
        <AddGhostTrail AttachTo='SKILL' Delay='1' TimeToDisappear='9'/></Skill>)"},
         {"Buffs", R"(
      <Buff ID='1' AddTintColor='#FF0000' Order='2' StatusKey='Popup_Clan'/><Buff ID='2' AddTintColor='#0000FF' Tags='INFINITE' ClientMaxStack='5'/>
      <Buff ID='3' UnitScale='2' Time='180' ClientMaxStack='5'/><Buff ID='4' UnitScale='0.5' Visible='false'/>
      <Buff ID='5' Tags='INVISIBLE'/>
      <Buff ID='6'><AddGhostTrail AttachTo='UNIT' DependsOnDistance='true' Delay='1' TimeToDisappear='0.1'/></Buff>
      <Buff ID='7'><AddGhostTrail AttachTo='UNIT' Delay='0.25' TimeToDisappear='9'/></Buff>
      <Buff ID='8'><AddGhostTrail AttachTo='UNIT' DependsOnDistance='true' TimeToDisappear='9'/></Buff>
      <Buff ID='9'><AddGlitter AttachTo='UNIT' TimeToDisappear='0.4' LoopDelay='0.1' Loop='2' TintColor='#FF0000' TintEndColor='#0000FF'/></Buff>
      <Buff ID='10'><AddGlitter AttachTo='UNIT' TimeToDisappear='0.4' Loop='5' Yoyo='false' TintColor='#FF0000' TintEndColor='#0000FF'/></Buff>
      <Buff ID='11'><AddGlitter AttachTo='UNIT' TimeToDisappear='0.4' TintColor='#FF0000' TintEndColor='#0000FF'/></Buff>
      <Buff ID='12'><AddGlitter AttachTo='SKILL' TimeToDisappear='1' TintColor='#FF0000' TintEndColor='#FF0000'/></Buff>
      <Buff ID='13' Prefab='buff_3008' Animation='attack1'><UseSkill>1</UseSkill></Buff>
      <Buff ID='14' Prefab='buff_3004' TargetPosition='CENTER'/>)"}});
  }
  // By their ids: the same one may be there twice.
  static void Give(MovableUnit& unit, const std::map<uint32_t, Kind>& buffs) {
    network::UnitPartUpdated part;
    part.mutable_unit()->mutable_buffs();
    for (auto [id, kind] : buffs) {
      network::TBuff& buff = *part.mutable_unit()->mutable_buffs()->add_buffs();
      buff.set_id(id);
      buff.set_data_id(kind);
    }
    unit.HandleTUnitPart(part);
  }
  static std::string Look(const MovableUnit& unit) {
    Color color = unit.unitSkin->spines[0]->color;
    std::string look = color.r > 0.5f ? "red" : color.b > 0.5f ? "blue" : "green";
    look += " " + std::to_string(int(unit.unitSkin->node->Scale().y * 10));
    bool isSeen = unit.unitSkin->node->IsActive(), hasName = unit.starter->canvasUI->IsActive();
    EXPECT_EQ(isSeen, hasName);
    return look + (isSeen ? "" : " hidden");
  }
  static void Wait(double seconds) {
    for (double passed = 0; passed < seconds; passed += 0.02) Pass();
  }
  // Where they stand, from left to right
  std::vector<float> Ghosts() const {
    std::vector<float> places;
    for (Ghost* ghost : field->node->AllInChildren<Ghost>()) places.push_back(ghost->node->GlobalPosition().x);
    std::ranges::sort(places);
    return places;
  }
};

TEST_F(BuffTest, TheLookFollowsFromWhatIsThere) {
  struct Step {
    std::map<uint32_t, Kind> buffs;
    const char* look;
  };
  const std::vector<Step> steps{
      {{{7, Red}, {9, Blue}}, "blue 10"},
      {{{7, Red}}, "red 10"},
      {{{7, Red}, {8, Large}, {10, Small}, {11, Hidden}, {12, Hidden}}, "red 10 hidden"},
      {{{8, Large}, {12, Hidden}}, "green 20 hidden"},
      {{{8, Large}, {13, Large}}, "green 40"},
      {{{14, Unknown}}, "green 10"},
      {{}, "green 10"},
  };
  // There and back again, so that each state is reached from both sides.
  MovableUnit& unit = AddUnit(1);
  for (int i = 0; i < 2 * int(steps.size()) - 1; i++) {
    const Step& step = steps[size_t(std::min(i, 2 * int(steps.size()) - 2 - i))];
    Give(unit, step.buffs);
    EXPECT_EQ(Look(unit), step.look) << "step " << i;
  }
}

TEST_F(BuffTest, TheNewestTintShowsUntilOneGoes) {
  MovableUnit& unit = AddUnit(1);
  Give(unit, {{9, Blue}, {10, Blue}});
  Give(unit, {{7, Red}, {9, Blue}, {10, Blue}});
  EXPECT_EQ(Look(unit), "red 10");
  Give(unit, {{7, Red}, {9, Blue}});
  EXPECT_EQ(Look(unit), "blue 10");
}

TEST_F(BuffTest, AnotherBodyIsNoNewsOfABuff) {
  auto isTold = [] {
    const Ref<UIPopup> notice = GameManager::Get().GetPopup("Popup_CenterLabel");
    if (!notice) return false;
    notice->Hide();
    return true;
  };
  for (bool isMine : {false, true}) {
    MovableUnit& unit = AddUnit(1 + isMine, isMine);
    Give(unit, {{1, Red}});
    EXPECT_TRUE(isTold());
    Change(unit, [](network::TUnit& record) { record.set_data_id(3); });
    EXPECT_EQ(Look(unit), "red 10");
    EXPECT_EQ(isTold(), isMine);
  }
}

TEST_F(BuffTest, UnitsWithoutABodyShareNothing) {
  MovableUnit &one = AddUnit(1), &other = AddUnit(2);
  for (MovableUnit* unit : {&one, &other}) Change(*unit, [](network::TUnit& record) { record.set_data_id(2); });
  Give(one, {{1, Always}});
  Give(other, {{2, ByTime}});
  field->DestroyUnit(other);
  Pass();
  EXPECT_NO_THROW(Give(one, {}));
}

TEST_F(BuffTest, AMonsterFromThePoolIsAsNew) {
  MovableUnit& first = AddUnit(1);
  Node* body = first.unitSkin->node;
  Give(first, {{1, Red}, {2, Large}, {3, Hidden}, {4, ByTime}, {5, Always}});
  field->DestroyUnit(first);
  Pass();
  MovableUnit& second = AddUnit(2);
  ASSERT_EQ(second.unitSkin->node, body);
  Wait(0.1);
  EXPECT_EQ(Look(second), "green 10");
  EXPECT_THAT(Ghosts(), IsEmpty());
}

TEST_F(BuffTest, WhoComesInvisibleShowsNoName) {
  MovableUnit& first = AddUnit(1);
  Give(first, {{1, Hidden}});
  network::TUnit record = first.TUnit();
  record.set_id(2);
  EXPECT_EQ(Look(*field->CreateUnit(record, false)), "green 10 hidden");
}

TEST_F(BuffTest, WhoIsSeenAgainWhileItRunsRaisesDust) {
  MovableUnit& unit = AddUnit(1);
  unit.AddState(UnitState::RUNNING);
  Give(unit, {{1, Hidden}});
  EXPECT_FALSE(unit.unitSkin->dust->IsEmitting());
  Give(unit, {});
  EXPECT_TRUE(unit.unitSkin->dust->IsEmitting());
}

TEST_F(BuffTest, GhostsFillTheWay) {
  MovableUnit& unit = AddUnit(1);
  Give(unit, {{1, ByWay}, {2, WithoutEnd}});
  auto jump = [&](float x) {
    Wait(0.2);
    unit.ClearState({x, 0}, {1, 0});
    Pass();
    return Ghosts();
  };
  EXPECT_THAT(jump(2.5f), Pointwise(FloatNear(0.01f), {0, 1, 2}));
  EXPECT_THAT(jump(2.5f), IsEmpty());
  EXPECT_THAT(jump(500), IsEmpty()) << "out of sight";
  EXPECT_THAT(jump(4), Pointwise(FloatNear(0.01f), {2.5f, 3.5f}));
  Give(unit, {});
  jump(500);
  Give(unit, {{1, ByWay}});
  EXPECT_EQ(jump(0).size(), 16u) << "the end of a long way";
}

TEST_F(BuffTest, GhostsComeWhileTheirOwnBuffLasts) {
  MovableUnit &one = AddUnit(1), &other = AddUnit(2, false, {3, 0});
  for (MovableUnit* unit : {&one, &other}) Give(*unit, {{1, ByTime}});
  Pass();
  Give(one, {});
  Wait(0.6);
  EXPECT_THAT(Ghosts(), ElementsAre(0, 3, 3, 3));
  playState.powerSaving = true;
  Wait(0.6);
  playState.powerSaving = false;
  EXPECT_EQ(Ghosts().size(), 4u);
}

TEST_F(BuffTest, GlitterPulsesAndGivesTheTintBack) {
  struct Case {
    std::map<uint32_t, Kind> buffs;
    int pulses;  // in two seconds
    bool isOver;
  };
  MovableUnit& unit = AddUnit(1);
  for (auto& [buffs, pulses, isOver] : {Case{{{1, Thrice}}, 3, true}, Case{{{1, Once}}, 1, true},
                                        Case{{{1, Always}}, 5, false}, Case{{{1, Always}, {2, Once}}, 1, true}}) {
    Give(unit, buffs);
    int counted = 0;
    bool wasRed = false;
    for (int frame = 0; frame < 100; frame++) {
      Pass();
      bool isRed = Look(unit) == "red 10";
      counted += isRed && !wasRed;
      wasRed = isRed;
    }
    EXPECT_EQ(counted, pulses);
    EXPECT_EQ(Look(unit) == "green 10", isOver);
    Give(unit, {});
    EXPECT_EQ(Look(unit), "green 10");
  }
}

TEST_F(BuffTest, ShotsTakeTheEffectsOfSkillAndBuffOnlyForOneFlight) {
  MovableUnit& unit = AddUnit(1);
  Ref<Sprite> sprite;
  auto isRed = [&](int skill) {
    unit.UseSkill({.dataID = skill, .forced = true, .seed = 1});
    Sprite* thrown = unit.ShotSkills().at({skill, 1})->node->GetInChildren<Sprite>();
    EXPECT_TRUE(!sprite || sprite.Get() == thrown) << "from the pool";
    sprite = thrown;
    Wait(0.1);
    Color color = sprite->color;
    Wait(0.4);
    return color.g == 0;
  };
  Give(unit, {{1, OnShots}});
  EXPECT_TRUE(isRed(2));
  EXPECT_EQ(Ghosts().size(), 1u);
  Give(unit, {});
  EXPECT_FALSE(isRed(1));
  EXPECT_EQ(Ghosts().size(), 1u);
}

TEST_F(BuffTest, ABuffCastsItsSkillAndMoves) {
  MovableUnit& me = AddUnit(1, true);
  Room::Initialize({}, {});
  Give(me, {{1, Swallow}});
  Wait(0.1);
  EXPECT_EQ(me.ShotSkills().size(), 1u);
  EXPECT_EQ(me.node->Find<SkeletonPlayer>("Swallow")->Playing(1), "attack1");
  Give(me, {});
  Wait(1.1);
  EXPECT_THAT(me.ShotSkills(), IsEmpty());
  EXPECT_EQ(me.node->Find("Swallow"), nullptr);
  Room::Destroy();
}

TEST_F(BuffTest, AGaugeKeepsItsPlaceWhenTheUnitIsSeenAgain) {
  MovableUnit& unit = AddUnit(1);
  Give(unit, {{1, Stained}, {2, Hidden}});
  Give(unit, {{1, Stained}});
  Wait(0.5);
  EXPECT_EQ(unit.node->Find("Fifth")->Scale().x, 0) << "there is no stain yet";
}

TEST_F(BuffTest, CellsShowThemInOrder) {
  MovableUnit& me = AddUnit(1, true);
  network::TUnit record = me.TUnit();
  for (auto [kind, seconds] :
       {std::pair{Blue, 1}, {Small, 1}, {Unknown, 1}, {Large, 90}, {Red, 999}, {Once, 500}, {ByWay, 600}}) {
    network::TBuff& buff = *record.mutable_buffs()->add_buffs();
    buff.set_id(kind);
    buff.set_data_id(kind);
    buff.set_stack(3);
    buff.set_until_at(uint32_t(worldClock.ServerTime()) + seconds + 1);
  }
  me.HandleTUnit(record, false);
  Node* panel = Instantiate("BuffPanel", SceneCanvas());
  Node* icons = panel->Get<Panel_Buffs>()->cellBuff->node->Parent();
  Pass();
  panel->Get<Panel_Buffs>()->OnList();
  Node* list = GameManager::Get().GetPopup<Popup_Buffs>()->node;
  EXPECT_EQ(Shown<Cell_Buff>(*panel).size(), 3u);
  EXPECT_EQ(Shown<Image>(*icons).size(), 2u);
  std::vector<std::string> times;
  const auto rows = Shown<Cell_Buff>(*list);
  for (Cell_Buff* row : rows) times.push_back(row->txtTimeLeft->Text());
  auto text = [](int seconds) { return Utility::BeautyTimeHHMMSS(seconds, 2); };
  ASSERT_THAT(times, ElementsAre(text(999), text(90), text(500), text(600), "-"));
  EXPECT_FLOAT_EQ(rows[1]->imgIcon->share, 0.6f);
  EXPECT_EQ(rows[4]->imgIcon->share, 1);

  Give(me, {{1, Red}});
  EXPECT_EQ(Shown<Cell_Buff>(*panel).size(), 1u);
  EXPECT_THAT(Shown<Image>(*icons), IsEmpty());
  EXPECT_EQ(Shown<Cell_Buff>(*list).size(), 1u);
}

}  // namespace
