#pragma once
#include "engine/frame/Routine.h"
#include "game/gallery/GalleryPage.h"
#include "units/controls/DpadController.h"

class GameContainer;
class MovableUnit;
namespace network {
class UnitAttacked;
}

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
