#pragma once
#include "engine/frame/Routine.h"
#include "game/gallery/GalleryPage.h"

// The gallery's page with the display of the lobby, for a player who was made up.
class GalleryLobby : public GalleryPage {
  FIELDS(GalleryPage, display)
  ACTIONS(Fight, Hit, Earn)
 public:
  void Fight();  // a boss comes, or goes
  void Hit();
  void Earn();  // money, experience and a red dot

  void Started() override;
  void Destroyed() override;

 private:
  Routine Fill();
  void ShowPlayer();
  void ShowBoss();

  Ref<Node> display;
  int health = 820, earned = 0;
  bool isFighting = false;
};
