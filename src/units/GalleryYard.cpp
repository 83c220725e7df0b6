/*
 * Builds a small field behind the gallery page and plays the server for it. Created() hides the
 * neighbouring pages, and Started() runs Fill(), which creates the player and the inhabitants from
 * records made up here. Wander() then sends moves to those with a speed, while Throw(), Act() and
 * Stun() work on the player's unit and do nothing without one. Destroyed() takes the field away
 * and shows the pages again.
 */
#include "units/GalleryYard.h"

#include "core/Clock.h"
#include "core/Random.h"
#include "data/ResourceManager.h"
#include "engine/figures/Pool.h"
#include "net/messages/units.pb.h"
#include "net/rules/Units.h"
#include "units/FieldEffects.h"
#include "units/MyPlayerUnit.h"
#include "units/UnitSkin.h"
#include "world/GameContainer.h"

REGISTER(GalleryYard)

namespace {

struct Inhabitant {
  int dataID;
  Vec2 place;
  float speed;
};
constexpr Inhabitant inhabitants[] = {{1001, {3.6f, 4}, 0},     {1002, {-3.6f, 4}, 1.5f}, {2001, {-4, -2}, 2},
                                      {2001, {1.5f, -5.5f}, 2}, {2002, {4, -2.5f}, 3.5f}, {2003, {0.5f, 7}, 1}};

network::TUnit MakeRecord(int64_t id, const Inhabitant& one) {
  network::TUnit record;
  record.set_id(id);
  record.set_type(MovableUnit::Type::PET);
  record.set_data_id(one.dataID);
  record.set_pos_x(one.place.x);
  record.set_pos_y(one.place.y);
  // Looks towards the middle: one at x = 3.6 looks to the left.
  record.set_dir_x(-one.place.x);
  // MovableUnit::ShowStun() takes a move speed of 0 for a stun, so those who stand still are given
  // 1.
  record.set_move_speed(std::max(one.speed, 1.0f));
  record.set_hp(100);
  record.set_max_hp(100);
  bool isTownsman = one.dataID < 2000;
  record.set_team_tag(isTownsman ? Constants::TeamTag::NEUTRAL : Constants::TeamTag::ENEMY);
  return record;
}

}  // namespace

void GalleryYard::Created() { ShowOthers(false); }
void GalleryYard::Started() { Run(Fill()); }

void GalleryYard::Destroyed() {
  // The field hangs on the scene, not below this page, so it has to be removed by hand. It is null
  // when Fill() has not got that far.
  if (field) field->node->Destroy();
  ShowOthers(true);
}

void GalleryYard::ShowOthers(bool isShown) {
  for (Ref<Node> other : node->Parent()->ChildrenNow()) {
    // Its own node is left out, or the page would hide itself as well.
    if (other && other.Get() != node) other->SetActive(isShown);
  }
}

Routine GalleryYard::Fill() {
  if (ResourceManager::Get().GetUnits().empty()) co_await ResourceManager::Load();
  field = Scene()->Add("Field")->Add<GameContainer>();
  Instantiate("Yard", field->node);
  field->dpadController = dpadController;
  field->camera->limits = {-10, -17, 20, 34};
  // MakeRecord() makes a neutral PET of this one, so type and team are set anew below.
  network::TUnit me = MakeRecord(1, {101, {0, 0}, 5});
  me.set_type(MovableUnit::Type::PLAYER);
  me.set_team_tag(Constants::TeamTag::PLAYER);
  me.set_name("Wick");
  field->CreateUnit(me, true);
  field->ResetCameraTarget();
  for (int64_t id = 2; const Inhabitant& one : inhabitants) {
    Ref<MovableUnit> unit = field->CreateUnit(MakeRecord(id++, one), false);
    // Asks the table, not the record, where a speed of 0 has become 1.
    if (one.speed > 0) Run(Wander(unit));
  }
}

// Tells its moves as a server does: four times a second, and a little late.
Routine GalleryYard::Wander(Ref<MovableUnit> unit) {
  constexpr float period = 0.25f;
  Vec2 home = unit->position, place = home, goal = home;
  float speed = unit->TUnit().move_speed(), rest = 0;
  while (unit) {
    Vec2 way = goal - place;
    // One report covers speed * period, which is 0.5 at speed 2. Nearer than that it stops, so it
    // never runs past its goal.
    bool walks = rest <= 0 && way.Length() > speed * period;
    // The first round ends up here too, as the goal is still home: each begins with a rest of up
    // to 3 seconds and then sets out.
    if (!walks && rest <= 0) {
      rest = Utility::RandomRange(0.5f, 3.0f);
      goal = home + Vec2{Utility::RandomRange(-2.5f, 2.5f), Utility::RandomRange(-2.0f, 2.0f)};
    }
    Vec2 velocity = walks ? way.Normalized() * speed : Vec2();
    network::UnitMove move;
    move.set_pos_x(place.x);
    move.set_pos_y(place.y);
    move.set_vel_x(velocity.x);
    move.set_vel_y(velocity.y);
    move.set_dir_x(walks ? velocity.x : unit->Direction().x);
    move.set_state(walks ? UnitState::RUNNING : 0);
    move.set_timestamp(edgeClock.Time());
    // The longest delay, 0.12, is well below the period of 0.25, so moves are due in the order
    // they were made. The unit may have gone by then.
    After(this, Utility::RandomRange(0.04f, 0.12f), [=] {
      if (unit) unit->HandleUnitMove(move);
    });
    place += velocity * period;
    rest -= period;
    co_await Seconds(period);
  }
}

// --- what the player can try

void GalleryYard::Throw() {
  constexpr float speed = 14, range = 7;
  constexpr Vec2 hand{0, 1};
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!me) return;
  // GetClosestEnemy() wants the distance squared: 49 for a range of 7.
  Ref<MovableUnit> enemy = me->GetClosestEnemy(range * range);
  if (enemy) me->LookAt(*enemy);
  Act("attack1");
  Vec2 from = me->position + hand, way = enemy ? enemy->position + hand - from : me->Direction() * range;
  Node* wheel = TakePooled("Pinwheel", field->node, from, ToDegrees(std::atan2(way.y, way.x)));
  // At an even speed 7 units take 7 / 14 = half a second. The wheel goes to where the enemy stood
  // at the throw, and the hit counts even if that one has walked on.
  MoveBy(wheel, way, way.Length() / speed).SetEase(Ease::Linear).Then([this, wheel = Ref(wheel), enemy] {
    if (!wheel || !field) return;
    ShowEffect({"Hit"}, wheel->Position(), 1);
    GiveBack(wheel.Get());
    if (enemy) Hit(*enemy);
  });
}

void GalleryYard::Hit(MovableUnit& enemy) {
  enemy.unitSkin->HandleAttacked(*enemy.resUnit);
  // Changes a copy, because HandleTUnitPart() finds out what is new by comparing with the unit's
  // own record. From 100, hits leave 70, 40, 10 and 0, so the fourth one kills.
  network::TUnit record = enemy.TUnit();
  record.set_hp(std::max(record.hp() - 30, int64_t(0)));
  record.set_dead(record.hp() == 0);
  network::UnitPartUpdated part;
  *part.mutable_unit() = record;
  enemy.HandleTUnitPart(part);
  if (record.dead()) field->DestroyUnit(enemy);
}

void GalleryYard::Act(std::string_view motion) {
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) me->unitSkin->SetAnimation(1, motion, false, true);
}

void GalleryYard::Stun() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!me) return;
  me->unitSkin->HandleStun(true);
  After(me->unitSkin.Get(), 2, [skin = me->unitSkin] { skin->HandleStun(false); });
}
