/*
 * Plays the server for a small world that has none. Fill builds the field, a room and the player,
 * and Inhabit adds the others, with a Wander routine for those that move, which sends them delayed
 * moves. Update takes the hits that the field has gathered and passes them to Judge, which decides
 * the damage, removes the dead and has Inhabit bring them back. While the page is there, its
 * siblings are hidden.
 */
#include "core/Clock.h"
#include "core/Random.h"
#include "data/ResourceManager.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "engine/frame/Routine.h"
#include "engine/template/Template.h"
#include "game/gallery/GalleryPage.h"
#include "net/messages/Names.h"
#include "net/messages/field.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/rooms.pb.h"
#include "net/messages/units.pb.h"
#include "net/records/Units.h"
#include "units/MyPlayerUnit.h"
#include "units/body/UnitSkin.h"
#include "units/controls/DpadController.h"
#include "world/GameContainer.h"
#include "world/Room.h"

class GameContainer;
class MovableUnit;

// The gallery's page with a world behind the controls. The player's figure can be tried out there, among others that
// move as if a distant server said so.
class GalleryYard : public GalleryPage {
  FIELDS(GalleryPage, dpadController)
  ACTIONS(Use, Stun)
 public:
  Ref<DpadController> dpadController;

  void Use(int skill);
  void Stun();

  void Created() override;
  void Started() override;
  void Update() override;
  void Destroyed() override;

 private:
  Routine Fill();
  void Inhabit(size_t place);
  Routine Wander(Ref<MovableUnit> unit);
  void Attack(MovableUnit& unit);
  void Judge(const network::UnitAttacked& hit);
  void ShowOthers(bool isShown);  // the pages below this one

  Ref<GameContainer> field;
  int judged = 0;  // of the hits that the field has reported and not sent
};
REGISTER(GalleryYard)

namespace {

struct Inhabitant {
  int dataID;
  Vec2 place;
  float speed;
};
// A unit's ID is its place here plus 2, as the player has 1; Judge counts back from it. Speed 0
// stands still.
constexpr Inhabitant inhabitants[] = {{1001, {3.6f, 4}, 0},     {1002, {-3.6f, 4}, 1.5f}, {2001, {-4, -2}, 2},
                                      {2001, {1.5f, -5.5f}, 2}, {2002, {4, -2.5f}, 3.5f}, {2003, {0.5f, 7}, 1}};

constexpr int myID = 1, health = 1500, mana = 500;

network::TUnit MakeRecord(int64_t id, const Inhabitant& one) {
  network::TUnit record;
  record.set_id(id);
  record.set_type(MovableUnit::Type::PET);
  record.set_data_id(one.dataID);
  record.set_pos_x(one.place.x);
  record.set_pos_y(one.place.y);
  // Faces the middle, where the player begins.
  record.set_dir_x(-one.place.x);
  // At least 1 even for those that stand; Inhabit goes by the speed in the table.
  record.set_move_speed(std::max(one.speed, 1.0f));
  record.set_hp(health);
  record.set_max_hp(health);
  bool isTownsman = one.dataID < 2000;
  record.set_team_tag(isTownsman ? Constants::TeamTag::NEUTRAL : Constants::TeamTag::ENEMY);
  return record;
}

// Skills need a room: one in which the player is alone.
void EnterRoom() {
  network::JoinRoom_Result joined;
  joined.mutable_me()->set_id(myID);
  joined.mutable_me()->mutable_public_()->set_level(48);
  *joined.mutable_room()->add_players() = joined.me();
  Room::Initialize(joined.room(), joined.me());
}

}  // namespace

void GalleryYard::Created() { ShowOthers(false); }
void GalleryYard::Started() { Run(Fill()); }

void GalleryYard::Destroyed() {
  // The field lies in the scene and not under this page, so it has to be removed here. It is unset
  // when the page closes before Fill has made it.
  if (field) field->node->Destroy();
  Room::Destroy();
  ShowOthers(true);
}

void GalleryYard::ShowOthers(bool isShown) {
  for (Ref<Node> other : node->Parent()->ChildrenNow()) {
    if (other && other.Get() != node) other->SetActive(isShown);
  }
}

Routine GalleryYard::Fill() {
  if (ResourceManager::Get().Units().empty()) co_await ResourceManager::Load();
  field = Scene()->Add("Field")->Add<GameContainer>();
  Instantiate("Yard", field->node);
  field->dpadController = dpadController;
  field->camera->limits = {-10, -17, 20, 34};
  EnterRoom();
  // MakeRecord makes a neutral pet of this ID; type and team are set over below.
  network::TUnit me = MakeRecord(myID, {101, {0, 0}, 5});
  me.set_player_id(myID);
  me.set_mp(mana);
  me.set_max_mp(mana);
  me.set_attack_interval(0.4f);
  me.set_type(MovableUnit::Type::PLAYER);
  me.set_team_tag(Constants::TeamTag::PLAYER);
  me.set_name("Wick");
  // The player comes before the others, which try to attack it from their first turn on.
  field->CreateUnit(me, true);
  field->ResetCameraTarget();
  for (size_t i = 0; i < std::size(inhabitants); i++) Inhabit(i);
}

void GalleryYard::Inhabit(size_t place) {
  const Inhabitant& one = inhabitants[place];
  Ref<MovableUnit> unit = field->CreateUnit(MakeRecord(int64_t(place) + myID + 1, one), false);
  if (one.speed > 0) Run(Wander(unit));
}

// Tells its moves as a server does: four times a second, and a little late.
Routine GalleryYard::Wander(Ref<MovableUnit> unit) {
  constexpr float period = 0.25f;
  // Here place is where the made-up server has the unit, which may differ from unit->position.
  // With the goal at home, the first turn counts as an arrival.
  Vec2 home = unit->position, place = home, goal = home;
  float speed = unit->TUnit().move_speed(), rest = 0;
  while (unit) {
    Vec2 way = goal - place;
    // A goal within one step counts as reached, so none is overshot: at speed 2 a step is 0.5.
    bool walks = rest <= 0 && way.Length() > speed * period;
    // On arrival the unit gets a rest, tries one attack and picks its next goal, always around
    // home, so it does not stray.
    if (!walks && rest <= 0) {
      rest = Utility::RandomRange(0.5f, 3.0f);
      Attack(*unit);
      goal = home + Vec2{Utility::RandomRange(-2.5f, 2.5f), Utility::RandomRange(-2.0f, 2.0f)};
    }
    Vec2 velocity = walks ? way.Normalized() * speed : Vec2();
    network::UnitMove move;
    move.set_pos_x(place.x);
    move.set_pos_y(place.y);
    move.set_vel_x(velocity.x);
    move.set_vel_y(velocity.y);
    // Standing still gives no direction, so the old one is kept.
    move.set_dir_x(walks ? velocity.x : unit->Direction().x);
    move.set_state(walks ? UnitState::RUNNING : 0);
    move.set_timestamp(edgeClock.ServerTime());
    // The longest delay is shorter than the period, so moves arrive in the order they were made.
    // The unit may be gone by then.
    After(this, Utility::RandomRange(0.04f, 0.12f), [=] {
      if (unit) unit->HandleUnitMove(move);
    });
    // Comes after the message, which tells where the step begins.
    place += velocity * period;
    rest -= period;
    co_await Seconds(period);
  }
}

void GalleryYard::Attack(MovableUnit& unit) {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  auto& skills = unit.resUnit->equipSkills;
  const ResourceSkill* skill =
      skills.empty() ? nullptr : ResourceSkill::Get(skills[Utility::RandomRange(0, int(skills.size()))]);
  if (!me || !skill || Distance(me->position, unit.position) > skill->awareDistance) return;
  unit.LookAt(*me);
  unit.UseSkill({.dataID = skill->id, .forced = true, .targetUnitID = me->ID(), .send = false});
}

// --- what a server does with hits

void GalleryYard::Update() {
  if (!field) return;
  auto& hits = field->packedUnitPackets->unit_attacks();
  // A shorter list has been emptied since the last look, so counting starts again.
  if (hits.size() < judged) judged = 0;
  while (judged < hits.size()) Judge(hits[judged++]);
}

void GalleryYard::Judge(const network::UnitAttacked& hit) {
  constexpr float secondsUntilReturn = 3;
  MovableUnit* unit = field->GetUnitByID(hit.target_id());
  const ResourceSkill* skill = ResourceSkill::Get(hit.data_skill_id());
  if (!unit || !skill) return;
  network::UnitAttacked result = hit;
  result.set_critical(Utility::RandomRange(0, 5) == 0);
  // With 100 from param1 this gives 180 to 240, or 360 to 480 when critical; the player takes a
  // tenth of it.
  float strength = skill->param1.Get(1) * Utility::RandomRange(1.8f, 2.4f) * (result.critical() ? 2 : 1);
  result.set_damage(int64_t(unit->isLocalPlayer ? strength / 10 : strength));
  // The player keeps at least 1, so it never gets as far as DestroyUnit below.
  int64_t left = std::max(unit->TUnit().hp() - result.damage(), int64_t(unit->isLocalPlayer ? 1 : 0));
  result.set_hp(left);
  unit->HandleAttacked(result);
  if (left > 0) return;
  // Worked out while the unit is still there; the timer then needs just the number. ID 7 is place
  // 5.
  size_t place = size_t(unit->ID() - myID - 1);
  field->DestroyUnit(*unit);
  After(this, secondsUntilReturn, [this, place] { Inhabit(place); });
}

// --- what the player can try

void GalleryYard::Use(int skill) {
  if (MyPlayerUnit* me = MyPlayerUnit::Get()) me->UseSkill({.dataID = skill});
}

void GalleryYard::Stun() {
  MyPlayerUnit* me = MyPlayerUnit::Get();
  if (!me) return;
  me->unitSkin->HandleStun(true);
  // The stun lasts 2 seconds and is shown on the skin alone; no record of the unit is changed
  // here.
  After(me->unitSkin.Get(), 2, [skin = me->unitSkin] { skin->HandleStun(false); });
}
