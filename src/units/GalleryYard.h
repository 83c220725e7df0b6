#pragma once
#include "engine/frame/Routine.h"
#include "ui/gallery/GalleryPage.h"
#include "units/DpadController.h"

class GameContainer;
class MovableUnit;

// The gallery's page with a world behind the controls. The player's figure can be tried out there, among others that
// move as if a distant server said so.
class GalleryYard : public GalleryPage {
  FIELDS(GalleryPage, dpadController)
  ACTIONS(Throw, Act, Stun)
 public:
  Ref<DpadController> dpadController;

  void Throw();
  void Act(std::string_view motion);
  void Stun();

  void Created() override;
  void Started() override;
  void Destroyed() override;

 private:
  Routine Fill();
  Routine Wander(Ref<MovableUnit> unit);
  void Hit(MovableUnit& enemy);
  void ShowOthers(bool isShown);  // the pages below this one

  Ref<GameContainer> field;
};
