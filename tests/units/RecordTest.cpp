// What a unit takes from the server's records.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "units/UnitSkin.h"

namespace {

TEST_F(UnitTest, KeepsWhatANewRecordDoesNotTell) {
  MovableUnit& unit = AddUnit(1);
  network::TUnit full = unit.TUnit(), next = full;
  full.mutable_buffs()->add_buffs()->set_data_id(7);
  full.mutable_clothes()->add_equipments()->set_data_id(8);
  full.set_hp(50);
  unit.HandleTUnit(full, false);
  unit.HandleTUnit(next, false);
  EXPECT_TRUE(unit.HasBuffByDataID(7));
  EXPECT_EQ(unit.TUnit().clothes().equipments_size(), 1);
  EXPECT_EQ(unit.TUnit().hp(), 0) << "all else is as the last record says";
  next.mutable_buffs();
  unit.HandleTUnit(next, false);
  EXPECT_FALSE(unit.HasBuffByDataID(7)) << "an empty list is news";
}

TEST_F(UnitTest, BodiesAreUsedAgainAsNew) {
  MovableUnit& first = AddUnit(1, false, {3, 0});
  UnitSkin* body = first.unitSkin.Get();
  Ref<MovableUnit> gone = &first;
  body->SetTintColor(Color{0, 1, 0}, {});
  body->HandleStun(true);
  body->HandleFadeOut(0.1f, 0);
  Pass(0.5);
  body->SetDirection({-1, 0});
  Pass();
  field->DestroyUnit(first);
  EXPECT_FALSE(gone);
  Pass();

  MovableUnit& second = AddUnit(2);
  ASSERT_EQ(second.unitSkin.Get(), body);
  Pass(0.5);
  EXPECT_EQ(body->spines[0]->color, Color());
  EXPECT_EQ(body->spines[0]->Playing(), "idle");
  EXPECT_EQ(body->spines[0]->node->Scale(), Vec2(1, 1)) << "it has not stopped within a turn";
}

}  // namespace
