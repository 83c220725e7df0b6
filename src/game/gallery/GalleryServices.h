#pragma once
#include "engine/elements/Label.h"
#include "game/gallery/GalleryPage.h"

// Tries out what the phone and its services do for the game.
class GalleryServices : public GalleryPage {
  FIELDS(GalleryPage, device)
  ACTIONS(SignIn, SignOut, Buy, Review, ShowAdvert, Vibrate, Turn)
 public:
  Ref<Label> device;

  void Started() override;
  void SignIn();
  void SignOut();
  void Buy();
  void Review();
  void ShowAdvert();
  void Vibrate();
  void Turn();
};
