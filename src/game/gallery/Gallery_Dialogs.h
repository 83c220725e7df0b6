#pragma once
#include "engine/frame/Routine.h"
#include "game/gallery/GalleryPage.h"

// The page that opens every dialog with samples, each with the longest texts that it must bear.
class Gallery_Dialogs : public GalleryPage {
  FIELDS(GalleryPage)
  ACTIONS(Show)

  void Show(std::string_view sample);

  void Started() override;

 private:
  Routine Load();
};
