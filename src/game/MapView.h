#pragma once
// Shows a map by itself, to those who build it. Arrows, W A S D or a drag move the camera; C shows what is solid.
#include <filesystem>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/stage/Drawable.h"

class MapView : public Drawable {
 public:
  static MapView* Open(const std::string& map);

  // Of each of the map's places, and then the program ends.
  void TakePictures(const std::filesystem::path& folder) { Run(VisitPlaces(folder)); }

  void Update() override;
  void Draw(Painter& painter) override;

 private:
  Routine VisitPlaces(std::filesystem::path folder);

  Ref<Node> map;
  bool areSolidsShown = false;
};
