// What a unit takes from the server's records.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "net/records/Units.h"
#include "units/body/UnitSkin.h"
#include "units/body/UnitStarter.h"

namespace {

// Gives units new records and checks what they keep, what they replace and what they leave to the
// next unit. A test alters a record, lets frames pass and then reads the unit, its body or the
// animation being played. Nodes and bodies are used again after a unit is destroyed, so some tests
// look at the unit made next. Tests that depend on certain unit rows load them before they add
// units.
TEST_F(UnitTest, KeepsWhatANewRecordDoesNotTell) {
  MovableUnit& unit = AddUnit(1);
  // Copied before the lists are filled, so next has neither buffs nor clothes, and its health is
  // 0.
  network::TUnit full = unit.TUnit(), next = full;
  full.mutable_buffs()->add_buffs()->set_data_id(7);
  full.mutable_clothes()->add_equipments()->set_data_id(8);
  full.set_hp(50);
  unit.HandleTUnit(full, false);
  unit.HandleTUnit(next, false);
  EXPECT_TRUE(unit.HasBuffByDataID(7));
  EXPECT_EQ(unit.TUnit().clothes().equipments_size(), 1);
  EXPECT_EQ(unit.TUnit().hp(), 0) << "all else is as the last record says";
  // Calling mutable_buffs makes the field present though empty. That is how a record says "no
  // buffs" and not "nothing about buffs".
  next.mutable_buffs();
  unit.HandleTUnit(next, false);
  EXPECT_FALSE(unit.HasBuffByDataID(7)) << "an empty list is news";
}

TEST_F(UnitTest, NobodyFollowsTheNextUnitOnTheSameNode) {
  MovableUnit& me = AddUnit(1, true);
  field->ResetCameraTarget();
  field->DestroyUnit(me);
  Pass(0.6);
  // This unit gets the node that the camera followed, so a target remembered by its node would now
  // follow a stranger.
  AddUnit(2);
  EXPECT_FALSE(field->camera->target);
}

TEST_F(UnitTest, WhoHasNoFallStopsRunningWhenDead) {
  MovableUnit& unit = AddUnit(2);
  unit.AddState(UnitState::RUNNING);
  // Were the run not playing, finding "idle" afterwards would prove nothing.
  ASSERT_EQ(unit.unitSkin->spines[0]->Playing(0), "run");
  Change(unit, [](network::TUnit& record) { record.set_dead(true); });
  EXPECT_EQ(unit.unitSkin->spines[0]->Playing(0), "idle");
}

TEST_F(UnitTest, BodiesAreUsedAgainAsNew) {
  MovableUnit& first = AddUnit(1, false, {3, 0});
  UnitSkin* body = first.unitSkin.Get();
  Ref<MovableUnit> gone = &first;
  body->SetTintColor(Color{0, 1, 0}, {});
  body->HandleStun(true);
  body->HandleFadeOut(0.1f, 0);
  // The fade of 0.1 s is over by now, while the run and the hit that follow are still under way
  // when the unit goes. The body is thus given back with both finished and unfinished changes.
  Pass(0.5);
  body->SetDirection({1, 0});
  body->SetUnitStateAnimation(UnitState::RUNNING);
  body->HandleAttacked(*first.resUnit);
  Pass();
  field->DestroyUnit(first);
  EXPECT_FALSE(gone);
  Pass();

  MovableUnit& second = AddUnit(2);
  // With another body the checks below would pass without testing anything.
  ASSERT_EQ(second.unitSkin.Get(), body);
  // Time for a tween left over from the first unit to show itself.
  Pass(0.5);
  EXPECT_EQ(body->spines[0]->color, Color());
  EXPECT_EQ(body->spines[0]->Playing(), "idle");
  EXPECT_EQ(body->spines[0]->node->Scale(), Vec2(1, 1));
  EXPECT_EQ(body->node->Scale().x < 0, second.IsLeft());
  EXPECT_EQ(body->shadow->opacity, 1);
  EXPECT_FALSE(body->dust->IsEmitting());
}

TEST_F(UnitTest, AnotherBodyGoesOnWhereTheLastOneWas) {
  LoadRows({{"Units", "<Unit ID='1' Prefab='Blot'/><Unit ID='2' Prefab='Player' Tags='AVATAR'/>"}});
  MovableUnit& unit = AddUnit(1);
  Change(unit, [](auto& record) { record.set_state(UnitState::RUNNING); });
  // The ID 99 has no row, yet the player's body has to stay and keep running.
  for (int dataID : {2, 99}) {  // the tables do not know the second
    Change(unit, [=](auto& record) { record.set_data_id(dataID); });
    EXPECT_EQ(unit.unitSkin->spines[0]->body, "player");
    EXPECT_EQ(unit.unitSkin->spines[0]->Playing(), "run");
  }
  // The death happens in the first body. The change to the avatar comes afterwards and still has
  // to bring up the stone.
  Change(unit, [](auto& record) { record.set_data_id(1), record.set_dead(true); });
  Change(unit, [](auto& record) { record.set_data_id(2); });
  EXPECT_TRUE(unit.node->Find("Stone"));
}

TEST_F(UnitTest, AHitFlashesAndADeathFadesWhateverTheTintDoes) {
  MovableUnit& unit = AddUnit(1);
  UnitSkin& body = *unit.unitSkin;
  // Waits, strikes and looks at once, in the same frame: a flash takes most of the green away.
  auto hit = [&](double after) {
    for (int i = 0; i < std::lround(after / 0.02); i++) Pass();
    body.HandleAttacked(*unit.resUnit);
    return body.spines[0]->color.g < 0.4f;  // red
  };
  EXPECT_TRUE(hit(0));
  EXPECT_FALSE(hit(0.2)) << "too soon";
  // This is 0.3 s after the first flash but 0.1 s after the refused hit, so a refused hit must not
  // start the wait anew.
  EXPECT_TRUE(hit(0.1));

  body.HandleFadeOut(0.1f, 0);
  for (int i = 0; i < 20; i++) Pass();
  body.SetTintColor(Color{0, 1, 0}, {});
  // Neither opacity is below 0, so a sum of 0 means that both are. The new tint must not bring its
  // own alpha with it.
  EXPECT_EQ(body.spines[0]->color.a + body.shadow->opacity, 0);
  body.HandleRevive();
  for (int i = 0; i < 30; i++) Pass();
  // The tint given while the body was invisible is remembered and appears with the revival.
  EXPECT_EQ(body.spines[0]->color, (Color{0, 1, 0}));
  EXPECT_EQ(body.Visibility(), 1);
}

TEST_F(UnitTest, TheNearestEnemyIsMeasuredToItsReach) {
  LoadRows(
      {{"Units", "<Unit ID='1' Prefab='Blot' AttackRange='2'/><Unit ID='2' Prefab='Blot' Tags='IGNORE_TARGET'/>"}});
  MovableUnit &me = AddUnit(1), &first = AddUnit(2, false, {5, 0});
  AddUnit(3, false, {-5, 0});
  for (MovableUnit* ally : {&me, &AddUnit(4, false, {1, 0})})
    Change(*ally, [](auto& record) { record.set_team_tag(3); });
  // The ally, the dead and the one with IGNORE_TARGET all stand at 1, nearer than the two true
  // enemies, and must be passed over.
  Change(AddUnit(5, false, {1, 0}), [](auto& record) { record.set_dead(true); });
  Change(AddUnit(6, false, {1, 0}), [](auto& record) { record.set_data_id(2); });
  // The limit is a squared distance: 5 less the AttackRange of 2 is 3, and 3 * 3 = 9. So 9.1 lets
  // the enemies in, and 9 itself does not.
  EXPECT_EQ(me.GetClosestEnemy(9.1f), &first) << "of equals the one that came first";
  EXPECT_EQ(me.GetClosestEnemy(9), nullptr) << "it must be nearer than that";
}

}  // namespace
