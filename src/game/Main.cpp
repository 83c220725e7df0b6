#include <SDL_messagebox.h>
#include <SDL_stdinc.h>
#include <SDL_video.h>
#include <fmt/format.h>
#include <unistd.h>

#include <CLI/CLI.hpp>
#include <optional>
#include <thread>

#include "data/LoadData.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/files/OutputFile.h"
#include "engine/frame/DeviceClock.h"
#include "engine/program/Program.h"
#include "engine/storage/UserFolder.h"
#include "game/MapView.h"
#include "game/Servers.h"
#include "game/autoplay/ChangesBehind.h"
#include "game/autoplay/CutLines.h"
#include "game/autoplay/Monkey.h"
#include "game/autoplay/OtherDevices.h"
#include "game/autoplay/Roads.h"
#include "game/autoplay/SignInAtOnce.h"
#include "game/autoplay/SpoiledTables.h"
#include "game/autoplay/TwoTaps.h"
#include "game/autoplay/UnseenTaps.h"
#include "game/tour/Balance.h"
#include "game/tour/Film.h"
#include "game/tour/Hours.h"
#include "platform/PlatformManager.h"
#include "shell/GameManager.h"
#include "shell/scenes/SceneLoader.h"
#include "shell/scenes/Scene_Base.h"
#include "ui/badges/NoticeSystem.h"

namespace {

template <Lines (*trial)(const std::string& screen)>
void Print(const std::string& screen) {
  for (const std::string& fault : trial(screen)) fmt::print("{}\n", fault);
}

// What can be tried on each screen, and the session that it needs
constexpr struct Trial {
  const char* flag;
  void (*play)(const std::string& screen);
  const char* help;
  void (*prepare)(Outset& outset) = [](Outset&) {};
} trials[] = {
    {"--twice", TapAllTwice, "a monkey that taps everything once and twice, and compares"},
    {"--unseen", FindUnseenTaps, "taps everything on a slow line, and names what shows nothing at once",
     [](Outset& outset) { outset.line.delay = 0.5; }},
    {"--behind", Print<TryChangesBehind>, "changes what is owned behind an open screen, and compares",
     [](Outset& outset) { outset.at = "2026-06-17 23:50"; }},  // a new day is near
    {"--devices", Print<TryOtherDevices>,
     "opens a screen also on a device that is turned, or has the wrong time, and compares",
     [](Outset& outset) { outset.width = outset.height = 1280; }},  // turned, it grows no more
    {"--spoiled", OpenOnSpoiledTables, "opens a screen beside tables that are wrong, and names what ends the game"},
    {"--cut", CutLines, "loses each line at each message of a sign-in, a change of map and a purchase",
     [](Outset& outset) { outset.line.isCut = true; }}};

struct Arguments {
  ProgramOptions program{.name = "veraveda", .title = "Veraveda", .content = "build/content"};
  std::optional<std::pair<int, int>> size;
  std::optional<std::string> as, at, language;
  std::string servers, map, pictures, keep;
  std::vector<std::string> names;  // of links or roads
  std::vector<std::pair<int, int64_t>> gifts;
  double monkeySeconds = 0;
  std::vector<int> fields, levels;
  const Trial* trial = nullptr;
  int mapID = 0, seed = 0, atOnce = int(std::thread::hardware_concurrency() + 1) / 2;
  LineOptions line;
  double framesASecond = Outset().framesASecond, clockAhead = 0;

  void Change(Outset& outset) const {
    outset.as = as.value_or(outset.as);
    outset.at = at.value_or(outset.at);
    outset.language = language.value_or(outset.language);
    if (size) std::tie(outset.width, outset.height) = *size;
    if (mapID != 0) outset.map = mapID;
    if (seed != 0) outset.seed = seed;
    outset.keptIn = keep;
    outset.line.isPlain = line.isPlain;
    if (line.IsSlow()) outset.line.delay = line.delay, outset.line.hole = line.hole;
    outset.framesASecond = framesASecond;
    outset.clockAhead = clockAhead;
  }
};

void Describe(CLI::App& app, Arguments& to) {
  app.fallthrough()->require_subcommand(0, 1);
  app.add_option("--size", to.size, "of the window or the pictures, in pixels")
      ->delimiter('x')
      ->type_name("WIDTHxHEIGHT");
  app.add_option("--as", to.as, "a prepared player: new, beginner, veteran")->type_name("PLAYER");
  app.add_option("--at", to.at, "the servers' date: 2026-12-24, 2026-12-24T18:30, now")->type_name("DATE");
  app.add_option("--language", to.language, "English, Korean: chosen as in the settings; else the system's")
      ->check([](const std::string& name) { return ParseEnum<SystemLanguage>(name) ? "" : "no language " + name; });
  app.add_option("--user", to.program.userFolder, "keeps the player's files there, so that two games run side by side");
  app.add_option("--content", to.program.content, "reads the packed content from there");
  app.add_option("--servers", to.servers, "a command that starts the local servers, which end with the game");
  CLI::Option* monkey = app.add_option("--monkey", to.monkeySeconds, "taps at random on a bad line, without a display")
                            ->type_name("SECONDS");
  for (const Trial& trial : trials)
    monkey->excludes(app.add_flag_callback(trial.flag, [&to, one = &trial] { to.trial = one; }, trial.help));
  app.add_option("--from", to.names, "screens that get a monkey each, or all; else the lobby");
  app.add_option("--seed", to.seed, "other luck for a monkey, a look or the tour");
  app.add_option("-j", to.atOnce, "how many roads, monkeys or fights at once")->check(CLI::PositiveNumber);
  app.add_option("--delay", to.line.delay, "a slow line: what is sent takes as long each way")
      ->type_name("SECONDS")
      ->check(CLI::Range(0.0, 2.0));
  app.add_option("--hole", to.line.hole, "a phone on a train: every 11 s as long without news")
      ->type_name("SECONDS")
      ->check(CLI::Range(0.0, 9.0));
  app.add_flag("--plain", to.line.isPlain, "servers that say no more than they have to");
  app.add_option("--frames", to.framesASecond, "an old phone: as many frames a second, one in forty of half a second")
      ->check(CLI::Range(2.0, 30.0));
  app.add_option("--clock", to.clockAhead, "a device whose own clock is wrong by as much")->type_name("SECONDS");

  app.add_subcommand("gallery", "shows every control, list, dialog and motion at work");

  CLI::App* map = app.add_subcommand("map", "shows a file of content/maps by itself");
  map->add_option("name", to.map)->required();
  map->add_option("--to", to.pictures, "leaves a picture of each of its places in this folder");

  CLI::App* look = app.add_subcommand("look", "saves pictures of screens, without a display");
  look->add_option("links", to.names,
                   "Popup_Shop, Popup_Shop:3, with taps Popup_Inventory@GearTab@Cell#2, lobby; all, or all and names: "
                   "in every shape")
      ->required();
  look->add_option("--give", to.gifts, "items for the player")
      ->delimiter(':')
      ->allow_extra_args(false)
      ->type_name("ID:N");
  look->add_option("--map", to.mapID, "where the player stands");

  CLI::App* tour = app.add_subcommand("tour", "plays by itself, without a display, with a picture of each station");
  tour->add_option("roads", to.names, "only these");
  tour->add_option("--keep", to.keep, "a folder in which device and servers keep their files from run to run");

  app.add_subcommand("balance", "fights every boss and field as a plain player and writes docs/balance.md")
      ->add_option("places", to.names, "only these, without the table: 2001011, 60000/5");

  app.add_subcommand("hours", "plays an hour of each place and game and writes what it brings into docs/balance.md")
      ->add_option("levels", to.levels, "only for these, without the table: 15 60");

  CLI::App* film = app.add_subcommand("film", "hunts for ninety seconds, and puts a frame of each into one picture");
  film->add_option("maps", to.fields, "10101, 2000121")->required();

  for (CLI::App* unseen : {look, tour, film}) {
    unseen->add_option("--to", to.pictures, "the folder for the pictures, else build/" + unseen->get_name());
    unseen->footer("Also --as, --at, --size, --language and more: ./play --help");
  }
}

Routine EnterAsPrepared() {
  co_await LoadData();
  SignInAtOnce();
}

// False when another game has the player's folder: they would write over each other's files, and a guest's account
// would be lost. There is no window yet that could tell.
bool ClaimFolder(const ProgramOptions& program) try {
  static OutputFile claim(UserFolder() / "game.lock", 0);  // servers may share the folder, and have a "lock"
  if (claim.Lock()) return true;
  const std::string why =
      fmt::format("It runs already. For another player, start it with --user FOLDER. ({})", UserFolder().native());
  LogError("{}", why);
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, program.title.c_str(), why.c_str(), nullptr);
  return false;
} catch (const std::system_error&) {
  return true;  // one can play with a full disk
}

// Where there is no display, SDL draws all the same.
bool IsSeen() {
  const char* driver = SDL_GetCurrentVideoDriver();
  return SDL_getenv("SDL_VIDEODRIVER") || !driver || driver != std::string_view("offscreen");
}

int Play(Arguments arguments, bool showsGallery) {
  HoldDeviceTime();
  if (arguments.size) std::tie(arguments.program.width, arguments.program.height) = *arguments.size;
  if (!Guard("the game", "choosing its folder", [&] { ChooseFolders(arguments.program); })) return 1;
  const bool isOnlyLook = showsGallery || !arguments.map.empty();
  if (!isOnlyLook && !ClaimFolder(arguments.program)) return 1;
  if (!arguments.servers.empty()) {
    std::vector<std::string> options;
    if (arguments.as) options.insert(options.end(), {"--as", *arguments.as});
    if (arguments.at) options.insert(options.end(), {"--at", *arguments.at});
    if (!StartServers(arguments.servers, options)) return 1;
  }
  Program program(arguments.program);
  if (!IsSeen() && arguments.pictures.empty()) {
    StopServers();  // so that this is the last word
    LogError("There is no display. `./play look lobby` saves a picture without one");
    return 1;
  }
  ActiveRenderer().waitsForTextures = !arguments.pictures.empty();
  PlatformManager::Init();
  if (arguments.language) ChooseLanguage(*arguments.language);
  GameManager::Get();
  NoticeSystem::Initialize();
  if (!arguments.map.empty()) {
    MapView* view = MapView::Open(arguments.map);
    if (!arguments.pictures.empty()) view->TakePictures(arguments.pictures);
    return program.Run();
  }
  if (!arguments.servers.empty() && !AwaitServers()) return 1;
  if (arguments.as)
    SceneLoader::Get().Run(EnterAsPrepared());
  else
    SceneLoader::Get().GoScene(showsGallery ? "Gallery" : SceneLoader::login);
  int code = program.Run();
  if (Ref<Scene_Base> scene = GameManager::Get().scene) scene->QuitJoinLobby();
  NoticeSystem::Inst().Release();  // what ends with the program needs no dots
  StopServers();
  return code;
}

}  // namespace

int main(int count, char** words) {
  CLI::App app("Veraveda");
  Arguments arguments;
  Describe(app, arguments);
  CLI11_PARSE(app, count, words);

  auto change = [&](Outset& outset) { arguments.Change(outset); };
  auto folder = [&](const char* usual) { return arguments.pictures.empty() ? usual : arguments.pictures; };
  if (app.got_subcommand("look") && arguments.names[0] == "all") {
    arguments.names.erase(arguments.names.begin());
    return LookInAllShapes(arguments.names, folder("build/look"), arguments.atOnce, change);
  }
  if (app.got_subcommand("look")) return Look(arguments.names, arguments.gifts, folder("build/look"), change);
  if (app.got_subcommand("tour")) return PlayTour(arguments.names, folder("build/tour"), arguments.atOnce, change);
  if (app.got_subcommand("film")) return FilmHunts(arguments.fields, folder("build/film"));
  if (app.got_subcommand("balance")) return WriteBalance(arguments.names, arguments.atOnce);
  if (app.got_subcommand("hours")) return WriteHours(arguments.levels, arguments.atOnce);
  if (const Trial* trial = arguments.trial; trial || arguments.monkeySeconds > 0) {
    if (trial) setenv("SDL_AUDIODRIVER", "none", 1);  // they copy the program, but not its thread that plays
    const bool goesWays = trial && trial->play == CutLines;
    if (arguments.names.empty()) arguments.names = goesWays ? AllWays() : std::vector<std::string>{"lobby"};
    auto play = [&](const std::string& screen) {
      if (!trial) return MonkeyAround(arguments.monkeySeconds, Session::Get().outset.seed, screen);
      alarm(0);  // however long it takes
      trial->play(screen);
    };
    auto prepare = [&](Outset& outset) {
      if (trial) trial->prepare(outset);
      change(outset);
    };
    return PlayMonkeys(arguments.names, play, "build/monkey", arguments.atOnce, prepare);
  }
  return Play(arguments, app.got_subcommand("gallery"));
}
