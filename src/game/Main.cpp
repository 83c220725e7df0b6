#include <cstdlib>
#include <iostream>
#include <span>
#include <string_view>

#include "engine/program/Program.h"
#include "game/MapView.h"
#include "game/Servers.h"
#include "game/tour/Tour.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/scenes/SceneLoader.h"

namespace {

constexpr std::string_view usage = R"(veraveda [gallery | map NAME] [OPTION...]
  --size WIDTHxHEIGHT  of the window, in pixels
  --user FOLDER        keeps the player's files there, so that two games run side by side
  --content FOLDER     reads the packed content from there
  --servers COMMAND    starts the local servers, which end with the game
  --tour FOLDER        plays by itself and leaves a picture of each station there
  --station NAME,...   only these stations of the tour
With map NAME it shows that file of content/maps by itself; --tour leaves a picture of each of its places.
)";

struct Arguments {
  ProgramOptions program{.name = "veraveda", .title = "Veraveda", .content = "build/content"};
  std::string start = SceneLoader::login, map, servers, tour, station;
  bool areUnderstood = true;

  explicit Arguments(std::span<char*> words) {
    for (size_t i = 1; i < words.size(); i++) {
      std::string_view word = words[i];
      std::string value = i + 1 < words.size() ? words[i + 1] : "";
      if (word == "gallery") {
        start = "Gallery";
        continue;
      }
      i++;
      areUnderstood &= !value.empty() && Take(word, value);
    }
  }

 private:
  bool Take(std::string_view option, const std::string& value) {
    if (option == "map") return map = value, true;
    if (option == "--size") return std::sscanf(value.c_str(), "%dx%d", &program.width, &program.height) == 2;
    if (option == "--user") return program.userFolder = value, true;
    if (option == "--content") return program.content = value, true;
    if (option == "--servers") return servers = value, true;
    if (option == "--tour") {
      if (program.width == ProgramOptions().width) program.width = 1080, program.height = 1920;
      return tour = value, true;
    }
    if (option == "--station") return station = value, true;
    return false;
  }
};

}  // namespace

int main(int count, char** words) {
  Arguments arguments({words, size_t(count)});
  if (!arguments.areUnderstood) {
    std::cerr << usage;
    return 2;
  }
  if (!arguments.servers.empty()) StartServers(arguments.servers);
  Program program(arguments.program);
  PlatformManager::Init();
  GameManager::Get();
  if (!arguments.map.empty()) {
    MapView* view = MapView::Open(arguments.map);
    if (!arguments.tour.empty()) view->TakePictures(arguments.tour);
    return program.Run();
  }
  if (!arguments.servers.empty()) AwaitServers();
  SceneLoader::Get().GoScene(arguments.start);
  if (!arguments.tour.empty()) StartTour(arguments.tour, arguments.station);
  int code = program.Run();
  if (Ref<Scene_Base> scene = GameManager::Get().scene) scene->QuitJoinLobby();
  StopServers();
  return code;
}
