#include "data/ResourceSkill.h"
#include "engine/input/PushInput.h"
#include "game/tour/Maps.h"
#include "game/tour/Tour.h"
#include "net/messages/units.pb.h"
#include "prefs/GameSettings.h"
#include "units/MyPlayerUnit.h"
#include "units/controls/FieldButtons.h"
#include "world/GameContainer.h"

// Every weapon of a new player by hand: it is used in the frame of the tap, and is seen at work.

constexpr int fireworks = 1016;
constexpr size_t rocketSlot = 4;

constexpr struct {
  size_t slot;
  const char* picture;
  double seconds;  // until there is most to see
} weapons[] = {{0, "pinwheel", 0.2}, {1, "lightning", 0.05}, {3, "wave", 0.6}, {2, "whirlwind", 1.6}};

static int Uses(int skillID) { return MyPlayerUnit::Get()->GetSkillStack(skillID); }

static void Press(size_t slot) {
  Ref<ShotSkillButton> button = GameContainer::Get()->shotSkillButtons.at(slot);
  const ResourceSkill* skill = button->resSkill;
  WaitFor("an enemy and enough mana", [=] {
    MyPlayerUnit& me = *MyPlayerUnit::Get();
    bool seesEnemy = me.GetClosestEnemy(me.AwareDistance() * me.AwareDistance());
    return seesEnemy && me.TUnit().mp() >= skill->mpCost && me.CanUseSkill(skill->id);
  });
  const int uses = Uses(skill->id);
  Vec2 place = button->node->GlobalRect().Center();
  PushTouch(0, TouchPhase::Began, place);
  Session::Get().Frame();
  PushTouch(0, TouchPhase::Ended, place);
  Session::Get().Frame();
  Expect(Uses(skill->id) > uses, "that a tap is answered in its frame");
}

ROAD(Shots, .as = "beginner") {
  gameSettings.autoMode.Set(true);  // it finds the enemies
  GoTo(reedBank);
  MyPlayerUnit::Get()->equipSkillDisabled = true;
  Pass(1);  // the map fades in
  for (auto& weapon : weapons) {
    Press(weapon.slot);
    TakePicture(std::string("shot-") + weapon.picture, weapon.seconds);
  }
  const int bursts = Uses(fireworks);
  Press(rocketSlot);
  TakePicture("shot-rocket", 0.25);
  WaitFor("the fireworks", [=] { return Uses(fireworks) > bursts; });
  TakePicture("shot-fireworks", 0.22);
}
