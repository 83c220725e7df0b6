#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/frame/Frame.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/object/Event.h"
#include "engine/object/Layout.h"
#include "engine/object/Node.h"

namespace {

std::vector<std::string> heard;

struct Reward {
  int amount = 0;
  RECORD(amount)
};

class Bell : public Component {
 public:
  FIELDS(Component, tone, rung, partner, rewards)
  ACTIONS(OnRing, OnCount)

  std::string tone;
  Event<int> rung;
  Ref<Bell> partner;
  std::vector<Reward> rewards;
  int count = 0;

  void OnRing() { heard.push_back(tone + " rings"); }
  void OnCount(int by) { count += by; }

  void Created() override { heard.push_back(tone + " created"); }
  void Activated() override { heard.push_back(tone + " activated"); }
  void Started() override { heard.push_back(tone + " started"); }
  void Deactivated() override { heard.push_back(tone + " deactivated"); }
  void Destroyed() override { heard.push_back(tone + " destroyed"); }
};

class ObjectTest : public testing::Test {
 protected:
  void SetUp() override {
    StopClock(1000);
    ResetScene();
    RunFrame();
    heard.clear();
  }
  void TearDown() override {
    ResetScene();
    RunFrame();
  }

  static Bell* AddBell(Node* parent, const std::string& tone) {
    Node* node = Node::New(tone);
    Bell* bell = node->Add<Bell>();
    bell->tone = tone;
    node->SetParent(parent);
    return bell;
  }
  static void Pass(double seconds) {
    AdvanceClock(seconds);
    RunFrame();
  }
  static std::vector<std::string> Heard() { return std::exchange(heard, {}); }
};

using Lines = std::vector<std::string>;

TEST_F(ObjectTest, ALifeHasItsStepsInOrder) {
  Node* box = Scene()->Add("box");
  box->SetActive(false);
  Ref<Bell> bell = AddBell(box, "low");
  bell->node->SetActive(true);
  EXPECT_EQ(Heard(), Lines{});
  box->SetActive(true);
  EXPECT_EQ(Heard(), (Lines{"low created", "low activated"}));
  RunFrame();
  EXPECT_EQ(Heard(), Lines{"low started"});
  box->SetActive(false);
  box->SetActive(true);
  RunFrame();
  EXPECT_EQ(Heard(), (Lines{"low deactivated", "low activated"}));
  box->Destroy();
  EXPECT_EQ(Heard(), (Lines{"low deactivated", "low destroyed"}));
}

TEST_F(ObjectTest, ARefSeesTheEndAtOnceAndReachesTheObjectUntilTheFrameEnds) {
  Ref<Bell> bell = AddBell(Scene(), "low");
  Keep keep(bell.Get());
  Node* parent = bell->node->Parent();
  bell->node->Destroy();
  EXPECT_FALSE(bell);
  EXPECT_TRUE(parent->Children().empty());
  EXPECT_EQ(bell->tone, "low");
  Bell* memory = &*bell;
  RunFrame();
  EXPECT_THROW(bell->tone.clear(), std::logic_error);
  EXPECT_EQ(memory->tone, "low") << "who keeps an object may still use its memory";
  EXPECT_FALSE(memory->Alive());
  EXPECT_FALSE(Ref(memory)) << "nor does a new one find it alive";
}

TEST_F(ObjectTest, ARowThatClosesItsListWhileThatIsFilledEndsWithIt) {
  Node* list = Scene()->Add("list");
  list->Destroy();
  Ref<Node> row = list->Add("row");
  Bell* bell = row->Add<Bell>();
  MoveTo(row->Add("icon"), {1, 1}, 1);
  EXPECT_FALSE(row || bell->Alive());
  for (int i = 0; i < 3; i++) Pass(0.1);
  EXPECT_EQ(Heard(), Lines{});
}

TEST_F(ObjectTest, ACloneOfALiveSubtreePointsIntoItself) {
  Node* box = Scene()->Add("box");
  Bell* outside = AddBell(Scene(), "outside");
  Bell* low = AddBell(box, "low");
  Bell* high = AddBell(box, "high");
  low->partner = high;
  high->partner = outside;
  low->rewards = {{3}, {4}};
  low->rung.Add(low, [](int) { heard.push_back("code"); });
  auto& event = FieldTypeOf<Event<int>>();
  ASSERT_TRUE(event.Read(&low->rung, "OnCount(-2)") && event.Bind(&low->rung, *low->node));
  MoveTo(low->node, {7, 8}, 1);
  low->node->SetScale(2);

  Node* copy = box->Clone(nullptr, true);
  Bell* lowCopy = copy->Find<Bell>("low");
  EXPECT_EQ(copy->SiblingIndex(), 2);
  EXPECT_EQ(lowCopy->partner.Get(), copy->Find<Bell>("high"));
  EXPECT_FALSE(copy->Find<Bell>("hihg"));
  EXPECT_THAT([&] { copy->Find<Bell>("hihg")->partner = nullptr; },
              testing::ThrowsMessage<std::logic_error>(testing::HasSubstr("hihg")));
  EXPECT_EQ(copy->Find<Bell>("high")->partner.Get(), outside);
  EXPECT_EQ(lowCopy->rewards.at(1).amount, 4);
  EXPECT_EQ(lowCopy->node->Position(), (Vec2{7, 8})) << "a running tween gives its end value";
  EXPECT_EQ(lowCopy->node->Scale(), (Vec2{2, 2}));
  heard.clear();
  lowCopy->rung(5);
  EXPECT_EQ(lowCopy->count, -2);
  EXPECT_EQ(low->count, 0);
  EXPECT_EQ(Heard(), Lines{}) << "listeners that code added stay with the original";
}

TEST_F(ObjectTest, ListenersMayChangeWhileTheyAreCalled) {
  Bell* bell = AddBell(Scene(), "low");
  Ref<Bell> other = AddBell(Scene(), "other");
  int calls = 0;
  bell->rung.Add(bell, [&](int) {
    other->node->Destroy();
    bell->rung.Set(bell, [&](int) { calls += 10; });
  });
  bell->rung.Add(other.Get(), [&](int) { calls += 100; });
  bell->rung.Add(bell, [&](int) { throw std::runtime_error("this ends one call only"); });
  bell->rung(1);
  EXPECT_EQ(calls, 0);
  bell->rung(1);
  EXPECT_EQ(calls, 10);
}

// --- routines

Routine Tick(int* ticks, double seconds) {
  while (true) {
    co_await Seconds(seconds);
    ++*ticks;
  }
}

TEST_F(ObjectTest, RepeatedWaitsDoNotDrift) {
  Bell* bell = AddBell(Scene(), "low");
  int ticks = 0;
  RoutineHandle handle = bell->Run(Tick(&ticks, 0.1));
  for (int i = 0; i < 7; i++) Pass(0.15);
  EXPECT_EQ(ticks, 10);
  handle.Stop();
  Pass(1);
  EXPECT_EQ(ticks, 10);
}

Routine Fail() {
  co_await Frames(1);
  throw std::runtime_error("lost");
}

Routine Outer(Lines* lines, RoutineHandle* self) {
  lines->push_back("begun");
  co_await Frames(1);
  lines->push_back("a frame later");
  try {
    co_await Fail();
  } catch (const std::runtime_error& error) {
    lines->push_back(error.what());
  }
  self->Stop();
  lines->push_back("up to the next wait");
  co_await Frames(1);
  lines->push_back("never");
}

TEST_F(ObjectTest, ARoutineRunsToItsWaitsAndHearsOfAFailedChild) {
  Bell* bell = AddBell(Scene(), "low");
  Lines lines;
  RoutineHandle handle;
  handle = bell->Run(Outer(&lines, &handle));
  EXPECT_EQ(lines, Lines{"begun"});
  for (int i = 0; i < 5; i++) RunFrame();
  EXPECT_EQ(lines, (Lines{"begun", "a frame later", "lost", "up to the next wait"}));
  EXPECT_FALSE(handle.IsRunning());
}

Routine HoldAndWaitForChild(std::shared_ptr<int> held, bool* wentOn) {
  co_await [](std::shared_ptr<int> inner) -> Routine { co_await Seconds(10); }(held);
  *wentOn = true;
}

TEST_F(ObjectTest, ADeactivatedOwnerEndsItsRoutinesAndWhatTheyHold) {
  Bell* bell = AddBell(Scene(), "low");
  auto held = std::make_shared<int>();
  bool wentOn = false;
  bell->Run(HoldAndWaitForChild(held, &wentOn));
  After(bell, 0.5, [&] { wentOn = true; });
  EXPECT_EQ(held.use_count(), 3);
  bell->node->SetActive(false);
  EXPECT_EQ(held.use_count(), 1);
  Pass(20);
  EXPECT_FALSE(wentOn);
}

// --- tweens

TEST_F(ObjectTest, TweensEndWithTheirTargetAndSayHow) {
  Node* moved = Scene()->Add("moved");
  Lines lines;
  auto tween = [&](float to) { return MoveXTo(moved, to, 1).Then([&] { lines.push_back("then"); }); };
  tween(10).SetEase(Ease::Linear).SetDelay(1);
  Pass(1.25);
  EXPECT_FLOAT_EQ(moved->Position().x, 2.5f);
  moved->SetActive(false);
  Pass(1);
  EXPECT_FLOAT_EQ(moved->Position().x, 10);
  EXPECT_EQ(std::exchange(lines, {}), Lines{"then"});
  tween(20);
  FinishTweens(moved);
  EXPECT_FLOAT_EQ(moved->Position().x, 20);
  EXPECT_EQ(std::exchange(lines, {}), Lines{"then"});
  tween(30);
  moved->Destroy();
  EXPECT_EQ(lines, Lines());
}

TEST_F(ObjectTest, ShakenAgainAndAgainItKeepsItsPlace) {
  Node* shaken = Scene()->Add("shaken");
  shaken->SetPosition({3, 4});
  for (int i = 0; i < 5; i++) {
    Shake(shaken, 0.2f, 12);
    Pass(0.07);
  }
  EXPECT_NE(shaken->Position(), (Vec2{3, 4}));
  Pass(1);
  EXPECT_EQ(shaken->Position(), (Vec2{3, 4}));
  // A button is let go while it swings.
  ScaleTo(shaken, 0.5f, 0.1f);
  Pass(0.05);
  StopTweens(shaken);
  ScaleTo(shaken, 1, 0.1f);
  Punch(shaken, {0.2f, 0.2f}, 0.3f);
  Pass(1);
  EXPECT_EQ(shaken->Scale(), (Vec2{1, 1}));
}

// --- layout

// Puts its children below each other, each as high as it wishes.
class Stack : public LayoutPart {
 public:
  Node::Wish WishHeight(float width) override {
    Node::Wish wish;
    std::vector<Node*> children;
    Layout::Arranged(*node, children);
    for (Node* child : children) wish.preferred += child->WishedHeight(width).preferred;
    return wish;
  }
  bool Arranges() const override { return true; }
  void Arrange() override {
    std::vector<Node*> children;
    Layout::Arranged(*node, children);
    Rect room = node->LocalRect();
    float top = room.Max().y;
    for (Node* child : children) {
      float height = child->WishedHeight(room.width).preferred;
      child->PlaceIn({room.x, top - height, room.width, height});
      top -= height;
    }
  }
};

TEST_F(ObjectTest, MeasuresAreTrueInTheSameCall) {
  Node* screen = Scene()->Add("screen");
  screen->SetSize({1000, 500});
  Node* list = screen->Add("list");
  list->SetAnchors({0, 1}, {1, 1});
  list->SetPivot({0.5f, 1});
  list->SetPosition({0, -20});
  list->Add<Stack>();
  Node* row = list->Add("row");
  row->SetHeight(100);
  Node* inner = row->Add("inner");
  inner->Stretch(10, 20, 30, 40);
  Node* last = list->Add("last");
  last->SetHeight(50);

  EXPECT_EQ(list->Size(), (Vec2{1000, 150}));
  EXPECT_EQ(inner->Size(), (Vec2{960, 40}));
  EXPECT_EQ(inner->GlobalRect(), (Rect{-490, 170, 960, 40}));
  EXPECT_EQ(last->GlobalPosition(), (Vec2{0, 105}));
  row->SetHeight(200);
  EXPECT_EQ(list->Size().y, 250);
  EXPECT_EQ(last->GlobalPosition(), (Vec2{0, 5}));
  row->SetActive(false);
  EXPECT_EQ(last->GlobalPosition(), (Vec2{0, 205}));
  row->SetActive(true);
  row->Destroy();
  EXPECT_EQ(list->Size().y, 50);
  RunFrame();
  screen->SetWidth(500);
  RunFrame();
  EXPECT_EQ(last->Size().x, 500);
}

TEST_F(ObjectTest, ANewParentMayKeepThePlaceInTheWorld) {
  Node* turned = Scene()->Add("turned");
  turned->SetPosition({3, 4});
  turned->SetRotation(90);
  turned->SetScale({-2, 2});
  Node* moved = Scene()->Add("moved");
  moved->SetPosition({1, 1});
  moved->SetRotation(30);
  Matrix before = moved->GlobalMatrix();
  moved->SetParent(turned, Node::Keeping::GlobalPlace);
  Matrix after = moved->GlobalMatrix();
  EXPECT_NEAR(Distance(before.origin, after.origin), 0, 1e-5);
  EXPECT_NEAR(Distance(before.right, after.right), 0, 1e-5);
  EXPECT_NEAR(Distance(before.up, after.up), 0, 1e-5);
}

}  // namespace
