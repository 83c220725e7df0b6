// Units that wander, shots that cross the field, and walls; one physics step a frame, with everything that nodes need.
#include <random>

#include "Bench.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/physics/Collider.h"

namespace {

enum { Units, Shots, Walls };
constexpr float fieldSize = 40;

// Each body gets one, so that telling a listener of its contacts is part of the cost.
class Counter : public Component, public ContactHooks {
 public:
  void ContactBegan(const Contact&) override { contacts++; }
  void ContactLasts(const Contact&) override { contacts++; }

 private:
  int contacts = 0;
};

class Field {
 public:
  Field(int unitCount, float crowdSize) {
    // Units pass through each other, and shots through each other and through walls. Other pairs
    // are left as they are, such as shots with units.
    for (auto [layer, other] : {std::pair(Units, Units), {Shots, Shots}, {Shots, Walls}}) {
      Physics().SetMeeting(layer, other, false);
    }
    for (int i = 0; i < 50; i++) {
      // Random(6) reaches 3 to each side, so walls are between 1 and about 5.2 wide.
      Add<BoxCollider>(BodyKind::Static, Walls, Random(fieldSize), {1 + Random(6).Length(), 2});
    }
    player = Add<CircleCollider>(BodyKind::Sliding, Units, {}, {0.6f, 0.6f});
    for (int i = 0; i < unitCount; i++) {
      units.push_back(Add<CircleCollider>(BodyKind::Placed, Units, Random(crowdSize), {0.6f, 0.6f}));
    }
    for (int i = 0; i < 300; i++) {
      shots.push_back(Add<CircleCollider>(BodyKind::Flying, Shots, Random(fieldSize), {0.4f, 0.4f}));
      shots.back()->velocity = Random(1).Normalized() * 10;
    }
  }
  ~Field() {
    ResetScene();
    RunFrame();
  }

  void Step() {
    player->velocity = Random(10);
    for (Body* unit : units) unit->MoveTo(unit->Position() + Random(0.1f));
    for (Body* shot : shots) {
      Vec2 place = shot->Position();
      // The field reaches 20 to each side of its middle. A shot at x = 20.2 is sent towards a
      // random place inside, so all 300 stay in play for the whole measurement.
      if (std::max(std::abs(place.x), std::abs(place.y)) > fieldSize / 2) {
        shot->velocity = (Random(fieldSize) - place).Normalized() * 10;
      }
    }
    // The clock moves by one step however long the frame has really taken, so a slow machine gets
    // the same work as a quick one.
    AdvanceClock(Time().step);
    RunFrame();
  }

 private:
  // A place in a square around the origin with sides of this size: for 40, each coordinate lies
  // between -20 and 20, and a draw of 5000 gives 0.
  Vec2 Random(float size) {
    auto number = [&] { return (float(random() % 10001) / 10000 - 0.5f) * size; };
    float x = number();
    return {x, number()};
  }
  template <class Form>
  Body* Add(BodyKind kind, int layer, Vec2 position, Vec2 size) {
    Node* node = Node::New("body");
    node->SetPosition(position);
    node->SetSize(size);
    Body* body = node->Add<Body>();
    body->kind = kind;
    Form* form = node->Add<Form>();
    form->physicsLayer.number = layer;
    form->solid = layer != Shots;
    node->Add<Counter>();
    node->SetParent(Scene());
    return body;
  }

  // The seed is fixed, so every run has the same places and the same paths.
  std::minstd_rand random{7};
  Body* player;
  // These only point at bodies whose nodes hang in the scene. They are of no use after ResetScene.
  std::vector<Body*> units, shots;
};

Measured Steps(int unitCount, float crowdSize) {
  StopClock(0);
  Field field(unitCount, crowdSize);
  return MeasureFrames(2000, [&] { field.Step(); });
}

}  // namespace

BENCH(Physics100Units300Shots, "ms", 0.3) { return Steps(100, fieldSize).milliseconds; }
// When more touch each other than ever before, their list grows.
BENCH(Physics100Units300ShotsAllocations, "allocations", 0.01) { return Steps(100, fieldSize).allocations; }
// 500 units on 5 by 5 are 20 to each unit of area, so they overlap heavily, though they do not
// meet one another.
BENCH(PhysicsCrowdOf500Units, "ms", 1) { return Steps(500, 5).milliseconds; }
