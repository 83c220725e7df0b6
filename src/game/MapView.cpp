#include "game/MapView.h"

#include "engine/base/Log.h"
#include "engine/draw/Shapes.h"
#include "engine/frame/Time.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "net/messages/account.pb.h"
#include "shell/player/MyPlayer.h"
#include "world/FieldLayers.h"

REGISTER(MapView)

MapView* MapView::Open(const std::string& map) {
  MyPlayer::Create({});  // without a player a map leads to the title
  auto* view = Scene()->Add("MapView")->Add<MapView>();
  view->map = Instantiate(map, Scene());
  Lift(view->node, Layer::UI_Top);
  return view;
}

void MapView::Update() {
  constexpr float speed = 14;  // world units a second
  fieldView.center += KeyDirection() * (speed * Time().delta);
  if (KeyWentDown(Key::C)) areSolidsShown = !areSolidsShown;
  for (const Touch& touch : Touches()) fieldView.center -= ToWorld(touch.moved) - ToWorld({0, 0});
}

void MapView::Draw(Painter& painter) {
  if (!areSolidsShown) return;
  constexpr float step = 0.25f;
  constexpr uint32_t walls = 1 << int(FieldLayer::Wall) | 1 << int(FieldLayer::SkillThroughWall);
  Vec2 corner = TheScreen().size / 2, from = ToWorld(corner * -1), to = ToWorld(corner);
  std::vector<FoundShape> found;
  for (float y = from.y; y < to.y; y += step) {
    for (float x = from.x; x < to.x; x += step) {
      found.clear();
      Physics().Find(Hull::Circle(0, {x, y}), walls, found);
      if (!found.empty()) DrawRectangle(painter, {x, y, step * 0.8f, step * 0.8f}, Color(1, 0, 0, 0.5f));
    }
  }
}

Routine MapView::VisitPlaces(std::filesystem::path folder) {
  std::filesystem::create_directories(folder);
  int number = 0;
  Node* places = map->Find("Places");
  for (Ref<Node> place : places ? places->ChildrenNow() : std::vector<Ref<Node>>()) {
    fieldView.center = place->GlobalPosition();
    co_await RealSeconds(0.5);
    co_await EndOfFrame();
    TheProgram().window.SavePicture((folder / fmt::format("{:02}-{}.png", ++number, place->name)).string());
    LogInfo("{}: {} corners drawn in {} calls", place->name, ActiveRenderer().LastFrame().vertices.size(),
            ActiveRenderer().LastFrame().calls.size());
  }
  TheProgram().Quit();
}
