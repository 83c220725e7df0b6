// Servants at fishing events
#include "../units/UnitTools.h"

#include "core/Constants.h"
#include "net/Envelope.h"
#include "net/PushHandlers.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/packet.pb.h"

namespace {

struct FishingTest : UnitTest {
  static constexpr int64_t angler = 5, servant = 2'147'483'650;

  void SetUp() override {
    SetContentPacks({});  // those that other tests have downloaded
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot'/> <Unit ID='9' Prefab='Blot' Offset='2,0,0' SkillIDs='1,2'/>"},
              {"Items", "<Item ID='3' UnitID='9'/> <Item ID='4'/>"},
              {"Skills", "<Skill ID='1' RemoveDelay='1'/> <Skill ID='2' CurrentItemID='4' RemoveDelay='3'/>"}});
    AddUnit(angler, false, {1, 1});
  }
  static void Tell(int type, int caught = 0) {
    network::GameEventTriggered event;
    event.set_type(type);
    event.set_unit_id(angler);
    event.set_item_data_id(3);
    if (caught != 0) event.add_items()->set_id(caught);
    PushHandlers::Handle(Utility::MakePacket(event));
  }
  bool IsThere() { return field->GetUnitByID(servant) != nullptr; }
};

TEST_F(FishingTest, AServantStaysUntilTheCatch) {
  using namespace GameEventTypes;
  struct Case {
    int end, caught;
    double stays;
  };
  for (auto [end, caught, stays] : {Case{EVENT_FISH_ACTION_FAILED, 0, 1}, {EVENT_FISH_ACTION_SUCCESS, 4, 3}}) {
    Tell(end, caught);  // nobody is there
    EXPECT_FALSE(IsThere());
    Tell(EVENT_FISH_ACTION_START);
    Tell(EVENT_FISH_ACTION_START);
    ASSERT_TRUE(IsThere());
    EXPECT_EQ(field->GetUnitByID(servant)->position, Vec2(3, 1));
    Tell(end, caught);
    Pass(stays - 0.3);
    EXPECT_TRUE(IsThere());
    Pass(0.6);
    EXPECT_FALSE(IsThere());
  }
}

TEST_F(FishingTest, AServantLeavesWithWhoFishes) {
  Tell(GameEventTypes::EVENT_FISH_ACTION_START);
  ASSERT_TRUE(IsThere());
  field->DestroyUnit(*field->GetUnitByID(angler));
  Pass(0.1);
  EXPECT_FALSE(IsThere());
}

}  // namespace
