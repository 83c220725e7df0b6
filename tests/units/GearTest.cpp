// What units wear and carry.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "engine/draw/Pixels.h"
#include "engine/stage/Stage.h"
#include "units/body/GearAttachment.h"
#include "units/body/UnitSkin.h"

namespace {

// Dresses units through their records and reads back from the node tree what they carry and wear.
// SetUp loads item rows whose IDs are the values of Thing. Dress writes a choice of them into the
// slots and lets a frame pass; the result is then turned into a string and compared. The steps of
// a test share one unit, so a step also shows that the things of the step before are gone.
enum Thing : int { Pole = 1, Wing, Skin, Cape, CapeSkin, Unknown = 99 };

class GearTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    for (const char* name : {"test-pole", "test-wing", "test-lantern"}) AddPicture(name, Pixels(256, 256));
    LoadRows({{"Units", "<Unit ID='1' Prefab='Player' Tags='AVATAR'/>"},
              {"Items",
               "<Item ID='1' Sprite='test-pole' GearType='SPEAR' GearEffectLevel='5'/>"
               "<Item ID='2' Sprite='test-wing' GearType='BOW' GearEffectLevel='1' EffectPrefab='Spark'/>"
               "<Item ID='3' Sprite='test-lantern'/>"
               "<Item ID='4' Prefab='Breeze' TargetPosition='CENTER'/><Item ID='5' Prefab='Embers' "
               "TargetPosition='HEAD'/>"}});
  }
  static void Dress(MovableUnit& unit, const std::map<int, Thing>& things, int level = 1) {
    Change(unit, [&](network::TUnit& record) {
      record.clear_clothes();
      // The whole list is written, with ID 0 in the empty slots, so an entry's index is its slot,
      // and a thing left out of the map is taken off.
      for (int slot = 0; slot < EquipSlot::COUNT; slot++) {
        network::TItem& item = *record.mutable_clothes()->add_equipments();
        item.set_id(things.contains(slot));
        item.set_data_id(things.contains(slot) ? things.at(slot) : 0);
        item.set_level(level);
      }
    });
    Pass();
  }
  // The picture, and the effects on it
  static std::string Carried(const MovableUnit& unit) {
    auto* gear = unit.node->GetInChildren<GearAttachment>();
    // Gear that was never made and gear that is switched off read the same.
    if (!gear || !gear->IsActive()) return "";
    std::string seen = gear->gearRenderer->picture->name;
    for (Node* effect : gear->gearRenderer->node->Children()) seen += " " + effect->name;
    return seen;
  }
};

TEST_F(GearTest, IsCarriedAndGlowsByItsLevel) {
  using EquipSlot::GEAR, EquipSlot::GEAR_SKIN;
  // The Pole's GearEffectLevel is 5, so 4 is the last level without a glow. The Wing's own
  // EffectPrefab takes the place of the blaze at the same level 30, and the Skin's row names no
  // effect level, so the Pole's blaze must go with its picture.
  const struct {
    std::map<int, Thing> things;
    int level;
    const char* seen;
  } steps[] = {
      {{{GEAR, Pole}}, 4, "test-pole"},
      {{{GEAR, Pole}}, 5, "test-pole GearGlow"},
      {{{GEAR, Pole}}, 30, "test-pole GearBlaze"},
      {{{GEAR, Wing}}, 30, "test-wing Spark"},
      {{{GEAR, Pole}, {GEAR_SKIN, Skin}}, 30, "test-lantern"},
      {{{GEAR_SKIN, Skin}}, 1, ""},
      {{{GEAR, Unknown}}, 1, ""},
      {{{GEAR, Pole}}, 1, "test-pole"},
  };
  MovableUnit& unit = AddUnit(1);
  for (auto& step : steps) {
    Dress(unit, step.things, step.level);
    EXPECT_EQ(Carried(unit), step.seen);
  }
  Change(unit, [](auto& record) { record.set_dead(true); });
  Pass();
  // Carried would not tell this: it looks at whether the gear is active, not at its opacity.
  EXPECT_EQ(unit.node->GetInChildren<GearAttachment>()->node->opacity, 0) << "it does not hang over the stone";
  field->DestroyUnit(unit);
  EXPECT_EQ(Carried(AddUnit(2)), "") << "the next one with this body";
}

TEST_F(GearTest, FitsAFigureOnAScreen) {
  network::TItem pole;
  pole.set_data_id(Pole);
  auto* gear = Instantiate<GearAttachment>("Gear", SceneCanvas());
  Node* room = SceneCanvas()->Add("room");
  auto* figure = room->Add("figure")->Add<SkeletonPlayer>();
  figure->SetBody("player");
  figure->speed = 0;
  auto heightAt = [&](float size) {
    figure->node->SetSize({size, size});
    gear->Initialize(&pole, figure);
    Pass();
    // ElementsAre also checks the order. Initialize has to move the gear from the canvas into the
    // figure's parent, before the figure, and a second call must not add or reorder anything.
    EXPECT_THAT(room->Children(), testing::ElementsAre(gear->node, figure->node)) << "behind it";
    EXPECT_TRUE(figure->node->GlobalRect().Contains(gear->node->GlobalPosition()));
    return gear->gearRenderer->node->GlobalRect().height;
  };
  float small = heightAt(300);
  // Without this, two heights of 0 would pass as doubled below.
  EXPECT_GT(small, 50);
  EXPECT_NEAR(heightAt(600), 2 * small, 0.1f);
}

TEST_F(GearTest, ASkinTakesTheCapesPlace) {
  using EquipSlot::CAPE, EquipSlot::CAPE_SKIN;
  MovableUnit& unit = AddUnit(1);
  auto worn = [&](const std::map<int, Thing>& things) {
    Dress(unit, things);
    std::string seen;
    // A bar closes each place, so "Breeze||" is a Breeze at the centre and nothing at the head.
    for (UnitSkinPosition place : {UnitSkinPosition::CENTER, UnitSkinPosition::HEAD}) {
      for (Node* thing : unit.unitSkin->Target(place)->Children()) seen += thing->name;
      seen += "|";
    }
    return seen;
  };
  EXPECT_EQ(worn({{CAPE, Cape}}), "Breeze||");
  // The two items sit at different places, so the cape's effect has to be removed, not just
  // covered.
  EXPECT_EQ(worn({{CAPE, Cape}, {CAPE_SKIN, CapeSkin}}), "|Embers|");
  EXPECT_EQ(worn({{CAPE_SKIN, CapeSkin}}), "||");
}

}  // namespace
