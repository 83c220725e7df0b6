// How units move: others as the server tells, the player's own against walls.
#include <gmock/gmock.h>

#include "UnitTools.h"
#include "core/Clock.h"
#include "engine/physics/Collider.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/records/Units.h"
#include "units/MyPlayerUnit.h"
#include "world/FieldLayers.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

// --- others

struct Replay {
  const char* what;
  double age;       // of the news when it is shown, seconds
  float at, speed;  // what it says
  float frame;      // seconds
  float expected;   // the unit began at 0
};

class ReplayTest : public UnitTest, public testing::WithParamInterface<Replay> {};

TEST_P(ReplayTest, IsATenthOfASecondLate) {
  const Replay& c = GetParam();
  MovableUnit& unit = AddUnit(1);
  network::UnitMove move;
  move.set_pos_x(c.at);
  move.set_vel_x(c.speed);
  move.set_state(UnitState::RUNNING);
  // Pass moves the server's time on by one frame, so the stamp is set ahead by that much. With a
  // frame of 0.05 and an age of 0.05 it is the present time, and the news is 0.05 s old when
  // looked at.
  move.set_timestamp(edgeClock.ServerTime() + c.frame - c.age);
  unit.HandleUnitMove(move);
  Pass(c.frame);
  EXPECT_NEAR(unit.position.x, c.expected, 1e-3f) << c.what;
}

// Units are shown 0.1 s behind the server. News 0.3 s old is therefore 0.2 s past its moment: 1 +
// 5 * 0.2 = 2. Going on is limited to 0.5 s, so at an age of 5 s it is 1 + 5 * 0.5 = 3.5. A stamp
// from the future is given no more than 0.1 s after this frame: 1.2 * 0.02 / 0.12 = 0.2, where 60
// s would leave the unit almost still.
INSTANTIATE_TEST_SUITE_P(, ReplayTest,
                         testing::Values(Replay{"half the time is left, half the way is gone", 0.05, 1, 5, 0.05f, 0.5f},
                                         Replay{"it has arrived", 0.1, 1, 5, 0.02f, 1},
                                         Replay{"it goes on as it went", 0.3, 1, 5, 0.02f, 2},
                                         Replay{"but not for long", 5, 1, 5, 0.02f, 3.5f},
                                         Replay{"far away it jumps", 0.05, 3, 5, 0.02f, 3},
                                         Replay{"a clock that is wrong", -60, 1.2f, 5, 0.02f, 0.2f}));

class NewsTest : public UnitTest {
 protected:
  // The age is that at the moment of telling; one more frame passes before the position can be
  // read.
  static void Tell(MovableUnit& unit, double age, float at, float speed) {
    network::UnitMove move;
    move.set_timestamp(edgeClock.ServerTime() - age);
    move.set_pos_x(at);
    move.set_vel_x(speed);
    unit.HandleUnitMove(move);
    Pass();
  }
};

TEST_F(NewsTest, OldNewsChangesNothing) {
  MovableUnit& unit = AddUnit(1);
  Tell(unit, 0.2, 1, 0);
  // This arrives later but is stamped 0.3 s earlier than the one before, and the stamp decides.
  Tell(unit, 0.5, -1, 0);
  EXPECT_FLOAT_EQ(unit.position.x, 1);
}

TEST_F(NewsTest, WhoIsPutSomewhereStaysThere) {
  MovableUnit& unit = AddUnit(1);
  network::UnitMove move;
  move.set_timestamp(edgeClock.ServerTime());
  move.set_pos_x(1);
  unit.HandleUnitMove(move);
  network::TUnit record = unit.TUnit();
  record.set_pos_x(8);
  unit.HandleTUnit(record, true);  // in the same frame
  // The move to 1 was due 0.1 s after its stamp. Waiting for 0.3 s shows that the record has
  // dropped it and not merely come first.
  Pass(0.3);
  EXPECT_EQ(unit.position, (Vec2{8, 0}));
}

TEST_F(NewsTest, WhoFallsDoesNotSlideOn) {
  MovableUnit& unit = AddUnit(1);
  Tell(unit, 0.1, 0, 5);
  Vec2 place = unit.position;
  Change(unit, [](auto& record) { record.set_dead(true); });
  // Still alive, it would go on for these 0.3 s at speed 5, a way of 1.5.
  Pass(0.3);
  EXPECT_EQ(unit.position, place);
}

// --- the player's own

class MyUnitTest : public UnitTest {
 protected:
  void SetUp() override {
    UnitTest::SetUp();
    Room::Initialize({}, {});
    AddUnit(1, true);
    field->dpadController = SceneCanvas()->Add("pad")->Add<DpadController>();
    Pass();
  }
  void TearDown() override {
    Room::Destroy();
    UnitTest::TearDown();
  }
  static MyPlayerUnit& Me() { return *MyPlayerUnit::Get(); }
  void AddWall(Vec2 place, Vec2 size) {
    Node* wall = field->node->Add("wall");
    wall->SetSize(size);
    wall->SetPosition(place);
    // The node is off while the box gets its layer and solidity, so the collider goes live with
    // both already set.
    wall->SetActive(false);
    auto* box = wall->Add<BoxCollider>();
    box->physicsLayer = {int(FieldLayer::Wall)};
    box->solid = true;
    wall->SetActive(true);
  }
  static void Hold(std::initializer_list<Key> keys, double seconds) {
    for (Key key : keys) PushKey(key, true);
    // Time passes in frames of 0.02 s, 2 s being 100 of them, so that walls are met step by step
    // and not in one leap. The frame after the release lets the unit take note of it.
    for (int frames = int(std::lround(seconds / 0.02)); frames > 0; frames--) Pass();
    for (Key key : keys) PushKey(key, false);
    Pass();
  }
};

TEST_F(MyUnitTest, AnswersInTheSameFrame) {
  PushKey(Key::D, true);
  Pass(0.02);
  EXPECT_TRUE(Me().HasState(UnitState::RUNNING));
  EXPECT_GT(Me().position.x, 0);
  PushKey(Key::D, false);
  Pass();
  EXPECT_EQ(Me().Velocity(), Vec2());
}

TEST_F(MyUnitTest, WallsStopItAndItSlidesAlongThem) {
  AddWall({3, 0}, {1, 20});  // its face is at 2.5; the feet are 0.8 wide
  Hold({Key::D}, 2);
  // The face at 2.5 less half the feet, 0.4, is 2.1. Without the wall 2 s at speed 5 would lead to
  // 10.
  EXPECT_NEAR(Me().position.x, 2.1f, 0.02f);
  EXPECT_NEAR(Me().position.y, 0, 1e-3f) << "straight into the wall";
  Hold({Key::D, Key::W}, 1);
  EXPECT_NEAR(Me().position.x, 2.1f, 0.02f);
  // A diagonal has speed 5 in all, so its upward share is 5 * 0.707, about 3.5 in this second. The
  // share that goes into the wall is lost and does not speed up the slide. The wall reaches up to
  // 10, so its end is not met.
  EXPECT_NEAR(Me().position.y, 5 * std::sqrt(0.5f), 0.2f) << "only the way along the wall is left";
}

TEST_F(MyUnitTest, AFingerBesideTheStickSteersToo) {
  DpadController& stick = *Instantiate<DpadController>("Dpad", SceneCanvas());
  Node* area = SceneCanvas()->Add("area");
  area->SetSize({1080, 960});
  area->SetPosition({0, -480});
  stick.touchAreaTransform = area;
  stick.node->SetPosition({-300, -700});
  field->dpadController = &stick;
  Pass();

  MoveFinger(TouchPhase::Began, {100, -300});
  EXPECT_EQ(Me().Velocity(), Vec2());
  // The direction is taken from where the finger came down, here straight up by 100. Taken from
  // the stick at (-300, -700) it would be a slant.
  MoveFinger(TouchPhase::Held, {100, -200});
  EXPECT_EQ(Me().Velocity(), Vec2(0, 5)) << "at once, and at full speed";
  // From the first touch this is 2 to the right and 600 down; so small a slant is dropped.
  MoveFinger(TouchPhase::Held, {102, -900});
  EXPECT_EQ(Me().Velocity(), Vec2(0, -5)) << "wherever the finger goes; almost straight is straight";
  // A single blocked frame is enough to let go of the finger. It stays on the screen, yet does not
  // steer again when the block ends.
  field->myPlayerMovementBlocked = true;
  Pass();
  EXPECT_EQ(Me().Velocity(), Vec2());
  field->myPlayerMovementBlocked = false;
  Pass();
  EXPECT_EQ(Me().Velocity(), Vec2()) << "it has lost the finger";
  // The touch is ended so that it is not left held when the test is over.
  MoveFinger(TouchPhase::Ended, {102, -900});
}

TEST_F(MyUnitTest, WalksSidewaysToItsMoveTarget) {
  Me().moveTarget = field->node->Add("goal");
  Me().moveTarget->SetPosition({4, 9});
  // The push downwards is overruled by the target, and of the way to the target just the sideways
  // part is used, although it lies 9 higher.
  Me().Move({0, -1});
  Me().UpdateMove();
  EXPECT_EQ(Me().Velocity(), Vec2(5, 0));
  EXPECT_FALSE(Me().IsLeft());
}

struct Push {
  float first, second;  // distances, one after the other
  float expected;       // how far it gets
};

TEST_F(MyUnitTest, OnlyALongerPushTakesTheLastOnesPlace) {
  // The second push comes after 0.2 s of the first one's 0.5 s. For 1 then 3 the unit has gone 1 *
  // 0.2 / 0.5 = 0.4 by then, and the longer push adds its full 3. For 3 then 1 the shorter push
  // changes nothing. A distance of 0 stands for no second push.
  for (auto [first, second, expected] : {Push{3, 1, 3}, Push{1, 3, 3.4f}, Push{2, 0, 2}}) {
    // The rounds share one unit, so its state is cleared and its way is measured from where it
    // stands now.
    Me().ClearState({}, {1, 0});
    Pass(1);
    float start = Me().position.x;
    for (float distance : {first, second}) {
      network::UnitKnockbacked push;
      push.set_dir_x(1);
      push.set_distance(distance);
      push.set_duration(0.5f);
      if (distance > 0) Me().HandleKnockbacked(push);
      for (int i = 0; i < 10; i++) Pass();
    }
    for (int i = 0; i < 50; i++) Pass();
    // The margin covers a frame more or less: a push of 3 in 0.5 s moves 0.12 in a frame.
    EXPECT_NEAR(Me().position.x - start, expected, 0.15f) << first << " then " << second;
  }
}

}  // namespace
