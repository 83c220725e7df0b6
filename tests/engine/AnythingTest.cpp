// Hooks, conditions and the ends of tweens that do anything to the tree, also to their own node, and fail at times.
// SEED=1000 SEEDS=5000 ./test Anything tries other ones.
#include <gtest/gtest.h>

#include <random>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/elements/Rows.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Routine.h"
#include "engine/frame/Time.h"
#include "engine/frame/Tween.h"
#include "engine/input/KeyboardHandler.h"
#include "engine/object/Census.h"
#include "engine/object/Node.h"

namespace {

constexpr int frames = 60, mostNodes = 40, mostDeeds = 60, deepest = 12;

std::mt19937 dice;
std::vector<Node*> nodes;  // of this frame, also those that it has destroyed
int deedsLeft = 0, depth = 0;
std::vector<std::string> unexpected;

int Roll(int sides) { return int(dice() % unsigned(sides)); }
Node* AnyNode() { return nodes[size_t(Roll(int(nodes.size())))]; }
void DoAnything();

class Actor : public Component, public KeyboardHandler {
 public:
  bool isAwake = false;

  void Created() override { DoAnything(); }
  void Activated() override {
    EXPECT_FALSE(std::exchange(isAwake, true));
    DoAnything();
  }
  void Started() override { DoAnything(); }
  void PhysicsStep() override { DoAnything(); }
  void Update() override { DoAnything(); }
  void LateUpdate() override { DoAnything(); }
  void Resized() override { DoAnything(); }
  void OnUnfocus() override { DoAnything(); }
  void Deactivated() override {
    EXPECT_TRUE(std::exchange(isAwake, false));
    DoAnything();
  }
  void Destroyed() override {
    EXPECT_FALSE(isAwake);
    DoAnything();
  }
};

Routine Work(int steps) {
  while (steps-- > 0) {
    DoAnything();
    switch (Roll(7)) {
      case 0:
        co_await Frames(Roll(3));
        break;
      case 1:
        co_await Seconds(0.02 * Roll(3));
        break;
      case 2:
        co_await Until{[] { return DoAnything(), Roll(3) == 0; }};
        break;
      case 3:
        co_await EndOfFrame();
        break;
      case 4:
        co_await NextPhysicsStep();
        break;
      case 5:
        co_await MoveTo(AnyNode(), {1, 2}, 0.05f);
        break;
      case 6:
        co_await Work(steps);
        break;
    }
  }
}

void Change(Node* node, Actor* actor) {
  switch (Roll(12)) {
    case 0:
      return node->SetActive(false);
    case 1:
      return node->SetActive(true);
    case 2:
      return node->SetParent(AnyNode(), Roll(2) ? Node::Keeping::LocalPlace : Node::Keeping::GlobalPlace);
    case 3:
      return node->Destroy();
    case 4:
      return node->SetSiblingIndex(Roll(4) - 1);
    case 5:
      return node->SetSize({float(Roll(3)), 2});
    case 6:
      return actor->SetEnabled(Roll(2));
    case 7:
      return actor->Destroy();
    case 8:
      return actor->StopRoutines();
    case 9:
      return void(actor->Run(Work(4)));
    case 10:
      return GiveKeyboard(actor->IsActive() ? actor : nullptr);
    case 11:
      throw std::runtime_error("on purpose");
  }
}

void Move(Node* node, Actor* actor) {
  switch (Roll(6)) {
    case 0:
      return void(ScaleTo(node, 2, 0.03f).SetLoops(Roll(3) - 1, Roll(2)).Then(DoAnything));
    case 1:
      return void(Shake(node, 0.03f, 3).Then(DoAnything));
    case 2:
      return void(
          Animate(actor, 0, 1, 0.03f, [actor](float) { EXPECT_TRUE(actor->Alive()), DoAnything(); }).Then(DoAnything));
    case 3:
      return Roll(2) ? FinishTweens(node) : StopTweens(node);
    case 4:
      return void(RestingScale(*node));
    case 5:
      return void(After(actor, 0.02, DoAnything));
  }
}

void Grow(Node* node) {
  if (nodes.size() >= mostNodes) return;
  Node* grown = Roll(3) ? node->Add("grown") : node->Clone(AnyNode(), Roll(2));
  nodes.push_back(grown);
  if (Roll(4) == 0) grown->Add<Column>();
  grown->Add<Actor>();
}

void DoAnything() {
  if (Roll(2) || deedsLeft <= 0 || depth >= deepest) return;
  deedsLeft--;
  struct Deeper {
    Deeper() { depth++; }
    ~Deeper() { depth--; }
  } deeper;
  Node* node = AnyNode();
  auto* actor = node->Get<Actor>();
  if (!actor || Roll(5) == 0) return Grow(node);
  Roll(3) ? Change(node, actor) : Move(node, actor);
}

// Everybody has heard what is true of him.
void Check(const Node& node, bool isAboveActive) {
  EXPECT_TRUE(node.Alive());
  EXPECT_EQ(node.IsActive(), node.IsActiveSelf() && isAboveActive);
  for (Component* component : node.Components()) {
    EXPECT_TRUE(component->Alive());
    EXPECT_EQ(component->IsActive(), node.IsActive() && component->IsEnabled());
    if (auto* actor = dynamic_cast<Actor*>(component)) EXPECT_EQ(actor->isAwake, actor->IsActive());
  }
  for (Node* child : node.Children()) {
    EXPECT_EQ(child->Parent(), &node);
    nodes.push_back(child);
    Check(*child, node.IsActive());
  }
}

void Play(unsigned seed) {
  dice.seed(seed);
  Ref<Node> root = Scene()->Add("root");
  for (int frame = 0; frame < frames; frame++) {
    nodes = {root.Get()};
    Check(*root, true);
    deedsLeft = mostDeeds;
    Guard("the test", "a deed", [&] { Grow(root.Get()), DoAnything(); });
    AdvanceClock(0.02);
    RunFrame();
    if (!root) root = Scene()->Add("root");
    root->SetActive(true);
  }
  deedsLeft = 0;
}

int FromOutside(const char* name, int otherwise) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : otherwise;
}

TEST(Anything, AHookMayDoAnythingToTheTree) {
  StopClock(1000);
  ResetScene();
  RunFrame();
  const size_t before = ObjectsInMemory();
  LogListener listener = SetLogListener([](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error && !line.ends_with("on purpose")) unexpected.push_back(line);
  });
  const int first = FromOutside("SEED", 1), count = FromOutside("SEEDS", 30);
  for (int seed = first; seed < first + count && !testing::Test::HasFailure(); seed++) {
    SCOPED_TRACE(seed);
    Play(unsigned(seed));
    ResetScene();
    RunFrame();
    RunFrame();
    EXPECT_EQ(ObjectsInMemory(), before);
    EXPECT_EQ(std::exchange(unexpected, {}), std::vector<std::string>{});
  }
  SetLogListener(listener);
}

}  // namespace
