#include "engine/physics/Body.h"

#include <gtest/gtest.h>

#include "TestTools.h"
#include "engine/files/Content.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/physics/Collider.h"
#include "engine/template/Template.h"

namespace {

ENUM(TestLayer, Units, Walls, Shots = 7)

class Listener : public Component, public ContactHooks {
 public:
  std::string heard;
  Listener* last = nullptr;

  void ContactBegan(const Contact& contact) override {
    heard += "(";
    last = Other<Listener>(contact);
    if (heard == "((") throw std::runtime_error("one listener fails");
  }
  void ContactLasts(const Contact&) override { heard += "."; }
  void ContactEnded(const Contact&) override { heard += ")"; }
};

class BodyTest : public testing::Test {
 protected:
  void SetUp() override {
    StopClock(1000);
    RunFrame();
    Pass(Time().step - PhysicsShare() * Time().step);  // the next step is a whole one away
  }
  void TearDown() override {
    ResetScene();
    RunFrame();
  }
  static void Pass(double seconds) {
    AdvanceClock(seconds);
    RunFrame();
  }
  template <class Form>
  static Body* Add(BodyKind kind, Vec2 position, Vec2 size, bool solid = false) {
    Node* node = Node::New("body");
    node->SetPosition(position);
    Body* body = node->Add<Body>();
    body->kind = kind;
    node->Add<Listener>();
    Node* part = node->Add("part");
    part->SetSize(size);
    part->Add<Form>()->solid = solid;
    node->SetParent(Scene());
    return body;
  }
  static std::string& HeardBy(Body* body) { return body->node->Get<Listener>()->heard; }
};

}  // namespace

TEST_F(BodyTest, IsShownBetweenItsLastTwoSteps) {
  Body* shot = Add<CircleCollider>(BodyKind::Flying, {1, 0}, {0.2f, 0.2f});
  shot->velocity = {10, 0};
  Pass(0.02);
  EXPECT_NEAR(shot->Position().x, 1.2f, 1e-5);
  EXPECT_NEAR(shot->node->GlobalPosition().x, 1, 1e-3);
  Pass(0.01);
  EXPECT_NEAR(shot->Position().x, 1.2f, 1e-5);
  EXPECT_NEAR(shot->node->GlobalPosition().x, 1.1f, 1e-3);
  Pass(0.04);
  EXPECT_NEAR(shot->Position().x, 1.6f, 1e-5);
  EXPECT_NEAR(shot->node->GlobalPosition().x, 1.5f, 1e-3);

  shot->node->SetPosition({-5, 3});
  EXPECT_EQ(shot->Position(), (Vec2{-5, 3})) << "code may put it elsewhere at any time";
  Pass(0.02);
  EXPECT_NEAR(shot->Position().x, -4.8f, 1e-5);
  shot->velocity = {};
  shot->MoveTo({0, 0});
  Pass(0.02);
  EXPECT_EQ(shot->Position(), Vec2{});
  EXPECT_NEAR(shot->node->GlobalPosition().x, -2.4f, 1e-3);
}

TEST_F(BodyTest, ComponentsOnItsNodeHearOfContacts) {
  Body* area = Add<BoxCollider>(BodyKind::Static, {0, 0}, {4, 4});
  Body* unit = Add<CapsuleCollider>(BodyKind::Placed, {9, 0}, {1, 2});
  Body* other = Add<CircleCollider>(BodyKind::Placed, {9, 9}, {1, 1});
  Pass(0.02);
  EXPECT_EQ(HeardBy(area), "");
  unit->MoveTo({1, 0});
  Pass(0.04);
  EXPECT_EQ(HeardBy(area) + HeardBy(unit), "(.(.");
  EXPECT_EQ(unit->node->Get<Listener>()->last, area->node->Get<Listener>());

  unit->node->SetActive(false);
  Pass(0.02);
  EXPECT_EQ(HeardBy(area) + HeardBy(unit), "(.)(.)");
  unit->node->SetActive(true);
  Pass(0.02);
  unit->node->Destroy();
  Pass(0.04);
  EXPECT_EQ(HeardBy(area), "(.)()");

  HeardBy(area) = "(";  // now it throws
  other->node->SetPosition({});
  Pass(0.02);
  EXPECT_EQ(HeardBy(other), "(") << "the error of one is not that of another";
}

TEST_F(BodyTest, CollidersFollowTheirNodes) {
  auto stops = [](Vec2 from, Vec2 direction) {
    auto hit = Physics().Cast(from, direction, 100);
    return hit ? hit->distance : -1;
  };
  Node* wall = Scene()->Add("wall");  // without a Body of its own
  wall->SetPosition({5, 0});
  wall->Add<BoxCollider>()->solid = true;
  EXPECT_EQ(stops({}, {1, 0}), -1) << "it was made before it was solid";
  wall->SetActive(false);
  wall->SetActive(true);
  EXPECT_NEAR(stops({}, {1, 0}), 4.5f, 1e-4);
  wall->SetScale({2, 10});
  Pass(0.02);
  EXPECT_NEAR(stops({0, 4.9f}, {1, 0}), 4, 1e-4);
  wall->SetRotation(90);
  wall->SetPosition({20, 0});
  Pass(0.02);
  EXPECT_NEAR(stops({}, {1, 0}), 15, 1e-4);
  wall->SetActive(false);

  Node* flag = Node::New("flag");
  flag->SetPosition({10, 0});
  flag->Add<Body>()->kind = BodyKind::Placed;
  auto* cloth = flag->Add("cloth")->Add<PolygonCollider>();
  cloth->solid = true;
  cloth->points = {{0, -1}, {3, -1}, {3, 1}, {0, 1}};
  flag->SetParent(Scene());
  EXPECT_NEAR(stops({}, {1, 0}), 10, 1e-4);
  flag->SetScale({-1, 1});  // mirrored
  Pass(0.02);
  EXPECT_NEAR(stops({}, {1, 0}), 7, 1e-4);
  cloth->node->SetParent(Scene()->Add("elsewhere"));
  cloth->node->Parent()->SetPosition({50, 0});
  Pass(0.02);
  EXPECT_NEAR(stops({}, {1, 0}), 50, 1e-4) << "another parent, another body";
}

TEST_F(BodyTest, FilesDescribeBodies) {
  NamePhysicsLayers(TableOf(TestLayer{}));
  TempFolder folder;
  SetContentFolder(folder.path);
  WriteTestFile(folder / "units/Gate.xml", R"(
    <Node Body.kind="Placed">
      <BoxCollider size="2 4" x="6" physicsLayer="Shots" solid="true"/>
      <PolygonCollider points="0,0 3,0 0,3" x="-10" physicsLayer="Walls" solid="true"/>
    </Node>)");
  EXPECT_EQ(TemplateProblems("Gate"), std::vector<std::string>{});
  Node* gate = Instantiate("Gate", Scene());
  EXPECT_EQ(gate->Get<Body>()->kind, BodyKind::Placed);
  PhysicsLayers layers;
  ASSERT_TRUE(ReadText("Walls Shots", layers));
  for (auto [from, distance] : {std::pair(20, 13), std::pair(0, 8)}) {
    const auto hit = Physics().Cast({float(from), 1}, {-1, 0}, 100, layers.bits);
    ASSERT_TRUE(hit);
    EXPECT_NEAR(hit->distance, distance, 1e-4);
  }
  EXPECT_FALSE(ReadText("Nothing", layers));
  ForgetTemplates();
  SetContentFolder("content");
}
