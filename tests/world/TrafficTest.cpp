// What goes out about units, and in which order what comes in counts.
#include "FieldTest.h"
#include "net/messages/field.pb.h"

namespace {

struct TrafficTest : FieldTest {
  TrafficTest() : FieldTest({{"Maps", R"(<Map ID="1" FileNames="ReedBank"/>)"}}) { Enter(1); }
  std::vector<network::PackedUnitPackets> Batches() { return Heard<network::PackedUnitPackets>(); }
};

}  // namespace

TEST_F(TrafficTest, ReportsGoOutTogether) {
  Pass(0.3);  // does not count: there is nothing to send
  field->packedUnitPackets->add_unit_shot_skills()->add_excluded_target_unit_ids(5);
  Pass(0.08);
  field->packedUnitPackets->add_unit_attacks()->set_target_id(5);
  EXPECT_EQ(Batches().size(), 0u);
  Pass(0.5);
  auto sent = Batches();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0].unit_attacks_size(), 1);
  EXPECT_EQ(sent[0].unit_shot_skills_size(), 1);
  EXPECT_EQ(field->packedUnitPackets->add_unit_shot_skills()->ByteSizeLong(), 0u)
      << "a record that is used again is as new";
}

TEST_F(TrafficTest, BatchesComeBeforeSingleMessagesAndHitsBeforeUpdates) {
  auto hit = [](int64_t targetID, int hp) {
    network::UnitAttacked attack;
    attack.set_target_id(targetID);
    attack.set_damage(1);
    attack.set_hp(hp);
    return attack;
  };
  network::PackedUnitPackets batch;
  for (int64_t id : {1, 5, 404}) {
    network::TUnit& whole = *batch.add_unit_updates()->mutable_unit() = Unit(id);
    whole.set_hp(20);
    *batch.add_unit_attacks() = hit(id, 10);
  }
  server.Send(hit(5, 30));
  server.Send(batch);
  network::UnitJoined last;
  *last.mutable_unit() = Unit(6);
  server.Send(last);
  ASSERT_TRUE(Eventually([&] { return EdgeClient::Get().LateUpdate(), field->GetUnitByID(6); }));
  Frame();
  EXPECT_EQ(field->GetUnitByID(1)->TUnit().hp(), 20);
  EXPECT_EQ(field->GetUnitByID(5)->TUnit().hp(), 30);
  EXPECT_EQ(field->GetUnitByID(404), nullptr);
}
