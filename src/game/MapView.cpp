#include "game/MapView.h"

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"

REGISTER(MapView)

MapView* MapView::Open(const std::string& map) {
  auto* view = Scene()->Add("MapView")->Add<MapView>();
  view->map = Instantiate(map, view->node);
  return view;
}

void MapView::Update() {
  constexpr float speed = 14;  // world units a second
  fieldView.center += KeyDirection() * (speed * Time().delta);
  for (const Touch& touch : Touches()) fieldView.center -= ToWorld(touch.moved) - ToWorld({0, 0});
}

Routine MapView::VisitPlaces(std::filesystem::path folder) {
  std::filesystem::create_directories(folder);
  Node* places = map->Find("Places");
  for (Ref<Node> place : places ? places->ChildrenNow() : std::vector<Ref<Node>>()) {
    fieldView.center = place->GlobalPosition();
    co_await RealSeconds(0.5);
    co_await EndOfFrame();
    TheProgram().window.SavePicture((folder / (place->name + ".png")).string());
    LogInfo("{}: {} corners drawn in {} calls", place->name, ActiveRenderer().LastFrame().vertices.size(),
            ActiveRenderer().LastFrame().calls.size());
  }
  TheProgram().Quit();
}
