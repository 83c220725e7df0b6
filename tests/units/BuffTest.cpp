// Whatever comes and goes, in whatever order: a unit looks as the buffs say that it has.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "units/UnitSkin.h"
#include "units/UnitStarter.h"

namespace {

enum Kind : int { Red = 1, Blue, Large, Small, Hidden, Unknown = 99 };

class BuffTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot' TintColor='#00FF00'/>"},
              {"Buffs",
               "<Buff ID='1' AddTintColor='#FF0000'/><Buff ID='2' AddTintColor='#0000FF'/>"
               "<Buff ID='3' UnitScale='2'/><Buff ID='4' UnitScale='0.5'/><Buff ID='5' Tags='INVISIBLE'/>"}});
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

TEST_F(BuffTest, AMonsterFromThePoolIsAsNew) {
  MovableUnit& first = AddUnit(1);
  Node* body = first.unitSkin->node;
  Give(first, {{1, Red}, {2, Large}, {3, Hidden}});
  field->DestroyUnit(first);
  Pass();
  MovableUnit& second = AddUnit(2);
  ASSERT_EQ(second.unitSkin->node, body);
  EXPECT_EQ(Look(second), "green 10");
}

}  // namespace
