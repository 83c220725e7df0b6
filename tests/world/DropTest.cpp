// What players find flies to them.
#include <gmock/gmock.h>

#include "../units/UnitTools.h"
#include "net/Envelope.h"
#include "net/messages/field.pb.h"
#include "net/messages/packet.pb.h"
#include "net/messages/progress.pb.h"
#include "world/DropItem.h"

namespace {

// Unit 1 is the player's own at x = 3 and unit 2 stands at x = -3, so the sign of a drop's place
// tells whom it came from.
struct DropTest : UnitTest {
  void SetUp() override {
    UnitTest::SetUp();
    LoadRows({{"Units", "<Unit ID='1' Prefab='Blot'/>"}, {"Items", R"(
      <Item ID='1' DropItemPrefab='Drop'/><Item ID='2' DropItemPrefab='CoinDrop'/>
      <Item ID='3' DropItemPrefab='Drop'/><Item ID='4'/>)"}});
    AddUnit(1, true, {3, 0});
    AddUnit(2, false, {-3, 0});
  }
  static void Tell(const google::protobuf::Message& message) {
    edgeEvents.DispatchEvent(GameEventType::SOCKET_GOT_PACKET, Utility::MakePacket(message));
  }
  static void Reward(int64_t unitID, int kinds) {
    network::ShowGotItems push;
    push.set_show_log(true);
    push.set_unit_id(unitID);
    for (int i = 0; i < kinds; i++) {
      push.add_items()->set_data_id(1 + i);
      push.mutable_items(i)->set_count(1);
    }
    Tell(push);
  }
  std::vector<DropItem*> Drops() { return field->node->AllInChildren<DropItem>(); }
  // Looks after each step of 0.05 seconds and keeps the highest number seen at once, since drops
  // come one by one and vanish again.
  int MostOf(double seconds) {
    size_t most = 0;
    for (double t = 0; t < seconds; t += 0.05) Pass(0.05), most = std::max(most, Drops().size());
    return int(most);
  }
};

}  // namespace

TEST_F(DropTest, RewardsFlyOutOfWhoeverGaveThem) {
  network::UnitLeft left;
  left.set_unit_id(2);
  Tell(left);
  // Items 1 to 5 are given; without 4 and 5 three are left, the most that is seen below.
  Reward(2, 5);  // one has no template, and one is unknown
  ASSERT_EQ(Drops().size(), 1u);
  EXPECT_LT(Drops()[0]->node->Position().x, -2);
  EXPECT_EQ(MostOf(4), 3);
  EXPECT_EQ(Drops().size(), 0u);

  // The place of the unit that left served for one reward. This one starts from the player at x =
  // 3.
  Reward(2, 1);  // nobody remembers where that was
  EXPECT_GT(Drops()[0]->node->Position().x, 2);
  Reward(2, 1);
  // Adds no drop: the two counted below come from the calls before it.
  Reward(-1, 1);
  EXPECT_EQ(Drops().size(), 2u);
}

TEST_F(DropTest, TheServerPutsThemDownAndTakesThemAway) {
  network::DropItemAdded added;
  added.mutable_drop_item()->mutable_item()->set_data_id(1);
  for (int id : {7, 8}) added.mutable_drop_item()->set_id(id), Tell(added);
  network::DropItemRemoved removed;
  removed.set_drop_item_id(7);
  Tell(removed);
  EXPECT_EQ(field->GetDropItemByID(7), nullptr);
  EXPECT_EQ(Drops(), std::vector{field->GetDropItemByID(8)});
  MostOf(5);
  // The message still carries id 8, which is already there, so no second drop may appear.
  Tell(added);  // again
  ASSERT_EQ(Drops().size(), 1u);
  EXPECT_TRUE(Drops()[0]->IsActive()) << "it stays until the server takes it away";
  removed.set_drop_item_id(8);
  for (int i = 0; i < 2; i++) Tell(removed);
  EXPECT_EQ(Drops().size(), 0u);
}

// The routine is still waiting after 1.4 seconds. It must end whether the drop finishes its flight
// or its node is given back to the pool halfway, in which case 0.1 seconds have to be enough.
TEST_F(DropTest, WhoWaitsForRewardsGoesOnHoweverTheyEnd) {
  network::TItem item;
  item.set_data_id(1);
  item.set_count(1);
  for (bool isTakenAway : {false, true}) {
    RoutineHandle show = field->Run(field->SpawnDropItems(Vec2{-3, 0}, {item}, 0));
    MostOf(1.4);
    EXPECT_TRUE(show.IsRunning());
    if (isTakenAway) GiveBack(Drops().at(0)->node);
    MostOf(isTakenAway ? 0.1 : 1);
    EXPECT_FALSE(show.IsRunning());
  }
}
