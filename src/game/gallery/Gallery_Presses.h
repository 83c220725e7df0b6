#pragma once
#include "engine/controls/DragDrop.h"
#include "engine/elements/Label.h"
#include "game/gallery/GalleryPage.h"
#include "ui/controls/AnimatedButton.h"
#include "ui/lists/GameObjectGenerator.h"

// Buttons that are held, that wait for each other and that say why they are off; things to drag.
class Gallery_Presses : public GalleryPage {
  FIELDS(GalleryPage, btLess, btMore, btBuy, btLocked, txtCount, things, drop)
 public:
  Ref<AnimatedButton> btLess, btMore, btBuy, btLocked;
  Ref<Label> txtCount;
  Ref<GameObjectGenerator> things;
  Ref<DragDropObject> drop;

  void Created() override;

 private:
  void Count(int by);
  void ShowThings();

  int count = 3;
  std::vector<int> order{0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
};
