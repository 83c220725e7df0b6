// A crowd on the field: 100 units that walk, each with its name or its bar, as the server moves them; and that fight.
#include <malloc.h>

#include <cmath>

#include "Bench.h"
#include "Rooms.h"
#include "core/Clock.h"
#include "engine/draw/NullRenderer.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "net/messages/field.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "world/GameContainer.h"
#include "world/Room.h"

namespace {

constexpr int unitCount = 100, pinwheel = 1001, thrower = 1;
constexpr float frameSeconds = 1 / 60.f;

class Crowd {
 public:
  explicit Crowd(GameContainer* field) : field(field) {
    for (int i = 0; i < unitCount; i++) field->CreateUnit(Record(i), false);
  }

  // All throw pinwheels, so that so many fly at once.
  void Fight(size_t shots) {
    size_t flying = 0;
    for (MovableUnit* unit : field->Units()) flying += unit->ShotSkills().size();
    for (; flying < shots; flying++) {
      float angle = float(++thrown);
      field->GetUnitByID(thrown % unitCount + 1)
          ->UseSkill(
              {.dataID = pinwheel, .dir = Vec2{std::cos(angle), std::sin(angle)}, .forced = true, .seed = thrown});
    }
  }

  // Each unit is told of `newsPerFrame` times; below 1 only some of them are.
  void Frame(float newsPerFrame) {
    AdvanceClock(frameSeconds);
    for (due += newsPerFrame * unitCount; due >= 1; due--) Tell(next++ % unitCount);
    RunFrame();
    DrawStage(ActiveRenderer());
  }

 private:
  static Vec2 Home(int id) { return {float(id % 10) * 1.2f - 6, float(id / 10) * 2.2f - 11}; }
  static network::TUnit Record(int id) {
    network::TUnit record;
    record.set_id(id + 1);
    record.set_type(id % 2 ? MovableUnit::Type::PLAYER : MovableUnit::Type::PET);
    record.set_data_id(id % 2 ? 101 : id % 4 ? 2001 : 2002);
    record.set_team_tag(id % 2 ? Constants::TeamTag::PLAYER : Constants::TeamTag::ENEMY);
    record.set_player_id(thrower);
    record.set_name("Walker " + std::to_string(id));
    record.set_move_speed(5);
    record.set_hp(70);
    record.set_max_hp(100);
    record.set_pos_x(Home(id).x);
    record.set_pos_y(Home(id).y);
    return record;
  }
  void Tell(int id) {
    float angle = float(Time().utc - 1e9) + float(id);
    network::UnitMove move;
    move.set_pos_x(Home(id).x + std::cos(angle));
    move.set_pos_y(Home(id).y + std::sin(angle));
    move.set_vel_x(-std::sin(angle));
    move.set_vel_y(std::cos(angle));
    move.set_dir_x(-std::sin(angle));
    move.set_state(UnitState::RUNNING);
    move.set_timestamp(edgeClock.ServerTime());
    field->GetUnitByID(id + 1)->HandleUnitMove(move);
  }

  GameContainer* field;
  float due = 0;
  int next = 0, thrown = 0;
};

// Every stretch of frames has the same work, so the quickest is the one that the machine has disturbed least.
Measured MeasureCrowd(int stretches, int frames, const std::function<void()>& frame) {
  MeasureFrames(frames, frame);  // until shots end and hit as often as ever
  Measured all{HUGE_VAL, 0};
  for (int i = 0; i < stretches; i++) {
    const Measured one = MeasureFrames(frames, frame);
    all = {std::min(all.milliseconds, one.milliseconds), all.allocations + one.allocations / stretches};
  }
  return all;
}

Measured Walk(float newsPerSecond) {
  Rooms rooms(true);
  Crowd crowd(Scene()->Add("field")->Add<GameContainer>());
  return MeasureCrowd(20, 100, [&] { crowd.Frame(newsPerSecond * frameSeconds); });
}

struct FightCost {
  double milliseconds;
  double kilobytes;  // by which the memory in use has grown after 600 more frames
};

// With trails, hits and their light, on a map and under the whole display.
FightCost Fight() {
  Rooms rooms(true);
  network::JoinRoom_Result joined;
  joined.mutable_room()->add_players()->set_id(thrower);
  Room::Initialize(joined.room(), joined.me());
  rooms.Enter(reedBank, 0);
  Crowd crowd(GameContainer::Get());
  auto frame = [&] {
    crowd.Fight(300);
    crowd.Frame(4 * frameSeconds);
  };
  const double milliseconds = MeasureCrowd(10, 100, frame).milliseconds;
  NullRenderer blind;  // a graphics driver keeps the frames that no window shows
  MeasureFrames(600, frame);
  const size_t before = mallinfo2().uordblks;
  MeasureFrames(600, frame);
  return {milliseconds, (double(mallinfo2().uordblks) - double(before)) / 1000};
}

BENCH(Units100Walking, "ms", 0.5) { return Walk(4).milliseconds; }
BENCH(Units100WalkingAllocations, "allocations", 1) { return Walk(4).allocations; }  // who turns starts a tween
BENCH(Units100AndShots300, "ms", 4) { return Fight().milliseconds; }
BENCH(Units100AndShots300Growth, "kB", 10) { return Fight().kilobytes; }
BENCH(Units100With5000UpdatesASecond, "ms", 0.6) { return Walk(50).milliseconds; }

}  // namespace
