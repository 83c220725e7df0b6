// The player's unit by itself: to the nearest enemy, and somewhere else when no way leads there.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "engine/physics/Collider.h"
#include "engine/storage/UserFolder.h"
#include "units/MyPlayerUnit.h"
#include "world/FieldLayers.h"

namespace {

constexpr float stands = 5.45f;  // so far away: 0.8 of what it notices, and up to an eighth of a second further

class AutoModeTest : public UnitTest {
 protected:
  void SetUp() override {
    ChooseUserFolder("test", folder.path);
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot' AwareDistance='6' AttackRange='1'/>"},
              {"Maps", "<Map ID='1' Type='LOBBY'/><Map ID='2' Type='DUNGEON' AutoMoveRandomTarget='false'/>"}});
    AddUnit(1, true);
  }
  // Where the unit stands after so many seconds.
  float PlayOn(int mapID, double seconds) {
    field->resMap = ResourceMap::Get(mapID);
    for (int frames = int(seconds / 0.02); frames > 0; frames--) Pass(0.02);
    return MyPlayerUnit::Get()->position.x;
  }

  TempFolder folder;
};

TEST_F(AutoModeTest, ItGoesWhereItCanFight) {
  AddUnit(2, false, {10, 0});
  AddUnit(3, false, {-14, 0});
  EXPECT_EQ(PlayOn(1, 1), 0) << "not in town";
  EXPECT_NEAR(PlayOn(2, 3), 10 - stands, 0.4f);
}

TEST_F(AutoModeTest, AWallIsNotTheEnd) {
  Node* wall = field->node->Add("wall");
  wall->SetActive(false);
  wall->SetSize({1, 60});
  wall->SetPosition({2, 0});
  auto* box = wall->Add<BoxCollider>();
  box->physicsLayer = {int(FieldLayer::Wall)};
  box->solid = true;
  wall->SetActive(true);
  AddUnit(2, false, {12, 0});
  AddUnit(3, false, {-14, 0});
  EXPECT_NEAR(PlayOn(2, 20), -14 + stands, 0.4f);
}

}  // namespace
