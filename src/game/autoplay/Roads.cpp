#include "game/autoplay/Roads.h"

#include <fmt/ranges.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <fstream>
#include <map>
#include <set>
#include <sstream>

#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/stage/Stage.h"
#include "game/autoplay/ComingBack.h"
#include "game/autoplay/Elements.h"
#include "game/autoplay/LayoutFaults.h"
#include "game/autoplay/Monkey.h"
#include "game/autoplay/Samples.h"
#include "game/tour/Tour.h"
#include "shell/GameManager.h"

namespace fs = std::filesystem;
using std::chrono::steady_clock;

namespace {

struct Road {
  std::function<void()> play;
  Outset outset;
};

auto& Roads() {
  static std::map<std::string, Road> roads;
  return roads;
}

// --- One road, in a process of its own

void PrintWarning(LogLevel level, const std::string& line) {
  static std::set<std::string> printed;
  static std::mutex mutex;
  std::lock_guard lock(mutex);
  if (level == LogLevel::Warning && printed.insert(line).second) fmt::print("  warning: {}\n", line);
}

// What a picture shows that its viewer may miss.
void NoteStation(const fs::path& folder) {
  static std::set<std::string> printed;
  for (const std::string& fault : LayoutFaults()) {
    if (printed.insert(fault).second) fmt::print("  {}\n", fault);
  }
  std::ofstream shown(folder / "shown.txt", std::ios::app);
  for (const Ref<UIPopup>& screen : GameManager::Get().Popups()) shown << screen->node->name << '\n';
}

int Play(const Road& road) try {
  SetLogListener(PrintWarning);
  Session session(road.outset);
  session.pictureSaved = [&] { NoteStation(road.outset.pictures); };
  try {
    road.play();
    return 0;
  } catch (const std::exception& error) {
    fmt::print("{}\n", error.what());
    session.pictureSaved = {};
    AllowError("");
    session.SaveFrame("stuck");
    return 1;
  }
} catch (const std::exception& error) {
  fmt::print("{}\n", error.what());
  return 1;
}

pid_t Start(const Road& road) {
  constexpr int longestSeconds = 600;
  const fs::path& folder = road.outset.pictures;
  fs::create_directories(folder);
  std::fflush(stdout);
  pid_t child = fork();
  if (child < 0) throw std::system_error(errno, std::generic_category(), "a road cannot start");
  if (child > 0) return child;
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  alarm(longestSeconds);
  std::freopen((folder / "report.txt").c_str(), "w", stdout);
  std::freopen((folder / "log.txt").c_str(), "w", stderr);
  for (FILE* file : {stdout, stderr}) std::setvbuf(file, nullptr, _IONBF, 0);
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  setenv("LP_NUM_THREADS", "0", 0);  // the roads share the cores among themselves
  std::exit(Play(road));
}

// False when it has failed.
bool Report(const Road& road, int status, bool namesPictures) {
  std::ifstream report(road.outset.pictures / "report.txt");
  for (std::string line; std::getline(report, line);) {
    if (namesPictures || !line.ends_with(".png") || line.ends_with("stuck.png")) fmt::print("{}\n", line);
  }
  if (WIFSIGNALED(status)) fmt::print("{}\n", strsignal(WTERMSIG(status)));
  if (status != 0) fmt::print("see {}\n", (road.outset.pictures / "log.txt").string());
  return status == 0;
}

// --- All of them

void RemovePictures(const fs::path& folder) {
  std::error_code none;
  for (auto& file : fs::directory_iterator(folder, none)) {
    if (file.path().extension() == ".png" || file.path().filename() == "shown.txt") fs::remove(file);
  }
}

// False when one of them has failed.
bool PlaySideBySide(const std::vector<std::string>& roads, const fs::path& folder, int atOnce, ChangeOutset change,
                    bool namesPictures) {
  std::vector<std::string> failed;
  std::map<pid_t, std::pair<std::string, steady_clock::time_point>> running;
  for (auto next = roads.begin(); next != roads.end() || !running.empty();) {
    if (next != roads.end() && std::ssize(running) < atOnce) {
      Road& road = Roads()[*next];
      change(road.outset);
      road.outset.pictures = folder / *next;
      RemovePictures(road.outset.pictures);
      running[Start(road)] = {*next++, steady_clock::now()};
      continue;
    }
    int status = 0;
    auto ended = running.extract(wait(&status));
    if (!ended) continue;
    auto& [name, begun] = ended.mapped();
    std::chrono::duration<double> seconds = steady_clock::now() - begun;
    fmt::print("{} {} ({:.1f} s)\n", name, status == 0 ? "ok" : "FAILED", seconds.count());
    if (!Report(Roads()[name], status, namesPictures)) failed.push_back(name);
  }
  if (!failed.empty()) fmt::print("failed: {}\n", fmt::join(failed, " "));
  return failed.empty();
}

// By their names alone: without a Session no layout can be read.
std::vector<std::string> ScreensOfContent() {
  SetContentFolder("build/content");
  std::vector<std::string> screens;
  for (const std::string& file : ListContent("screens")) {
    std::string name = fs::path(file).stem();
    if (name.starts_with("Popup_")) screens.push_back(name);
  }
  return screens;
}

std::vector<std::string> NotShown(const std::vector<std::string>& roads) {
  std::vector<std::string> screens = ScreensOfContent();
  for (const std::string& name : roads) {
    std::ifstream shown(Roads()[name].outset.pictures / "shown.txt");
    for (std::string screen; shown >> screen;) std::erase(screens, screen);
  }
  return screens;
}

void LookAt(std::string link) {
  std::istringstream words(link);
  std::string screen;
  std::getline(words, screen, '@');
  if (screen != "lobby") OpenSample(screen);
  for (std::string element; std::getline(words, element, '@');) TapOn(element);
  Pass(1.5);
  std::ranges::replace_if(link, [](unsigned char letter) { return !std::isalnum(letter) && letter != '_'; }, '-');
  Session::Get().SaveFrame(link);
  CloseScreens();
}

struct Shape {
  const char* name;
  int width, height;
  Borders edge = {};  // under its camera and its rounded corners
};
constexpr Shape shapes[] = {{"upright", 720, 1280},
                            {"side", 1280, 720},
                            {"long", 1560, 720, {60, 0, 60, 16}},
                            {"tablet", 1024, 768},
                            {"unfolded", 880, 800}};

// Also what stands further down in its lists, and on the pages of its tabs.
void PrintFaults(const std::string& screen, const char* shape) {
  std::set<std::string> told;
  auto read = [&] {
    for (const std::string& fault : LayoutFaults()) {
      if (told.insert(fault).second) fmt::print("  {} {} {}\n", screen, shape, fault);
    }
  };
  auto readDown = [&] {
    Pass(0.8);  // a page comes in
    Session::Get().DrawFrame();
    for (read(); TurnLists(); read()) Pass(0.3);
  };
  OnEachPage(readDown);
}

void TurnAround(const std::string& screen) {
  Session& session = Session::Get();
  session.pictureSaved = {};
  Resize(shapes[0].width, shapes[0].height);
  if (screen != "lobby") OpenSample(screen);
  Pass(0.5);  // some buttons come later
  for (const Shape& shape : shapes) {
    Resize(shape.width, shape.height);
    SetScreen(TheScreen().pixels, shape.edge);
    Pass(1);
    session.SaveFrame(fmt::format("../{}/{}", shape.name, screen));
    PrintFaults(screen, shape.name);
  }
  CloseScreens();
}

// The others are still looked at when one does not open.
void TurnAroundAll(const std::vector<std::string>& screens) {
  std::string failed;
  for (const std::string& screen : screens) {
    try {
      TurnAround(screen);
    } catch (const std::exception& error) {
      failed += fmt::format("{}: {}\n", screen, error.what());
    }
  }
  if (!failed.empty()) throw std::runtime_error(failed);
}

}  // namespace

bool AddRoad(const char* name, void (*play)(), Outset outset) {
  auto playAndComeBack = [play] {
    play();
    if (Session::Get().outset.keptIn.empty()) ExpectSameAfterComingBack();  // else the next run comes back to it
  };
  if (!Roads().emplace(name, Road{playAndComeBack, outset}).second)
    throw std::logic_error(std::string("two roads ") + name);
  return true;
}

void PlayRoad(const std::string& name) {
  const Road& road = Roads().at(name);
  Session session(road.outset);
  road.play();
}

int PlayTour(std::vector<std::string> roads, const fs::path& folder, int atOnce, ChangeOutset change) {
  std::vector<std::string> all;
  for (auto& [name, road] : Roads()) all.push_back(name);
  const bool isWhole = roads.empty();
  if (isWhole) roads = all;
  for (const std::string& name : roads) {
    if (Roads().contains(name)) continue;
    fmt::print(stderr, "There is no road {}, only {}\n", name, fmt::join(all, " "));
    return 2;
  }

  const bool allWent = PlaySideBySide(roads, folder, atOnce, change, !isWhole);
  if (isWhole) fmt::print("not shown: {}\n", fmt::join(NotShown(roads), " "));
  return !allWent;
}

int PlayMonkeys(std::vector<std::string> screens, std::function<void(const std::string& screen)> play,
                const fs::path& folder, int atOnce, ChangeOutset change) {
  if (screens == std::vector<std::string>{"all"}) {
    screens = ScreensOfContent();
    std::erase_if(screens, std::not_fn(HasWayOut));
    screens.push_back("lobby");
  }
  std::vector<std::string> names;
  auto add = [&](const std::string& screen, const std::string& player) {
    Roads()[names.emplace_back(screen + "-" + player)] = {[=] { play(screen); }, {.as = player}};
  };
  for (const std::string& screen : screens) {
    add(screen, "veteran");
    if (screen == "lobby") add(screen, "beginner");
  }
  return !PlaySideBySide(names, folder, atOnce, change, false);
}

int LookInAllShapes(std::vector<std::string> screens, const fs::path& folder, int atOnce, ChangeOutset change) {
  constexpr int widest = 1560, highest = 1280;  // a window that nobody sees becomes smaller, but never larger
  constexpr size_t atATime = 12;                // a session takes longer to begin than a screen to be looked at
  if (screens.empty()) {
    screens = ScreensOfContent();
    screens.push_back("lobby");
  }
  for (const Shape& shape : shapes) fs::create_directories(folder / shape.name);
  std::vector<std::string> roads;
  for (size_t first = 0; first < screens.size(); first += atATime) {
    const std::vector some(screens.begin() + first, screens.begin() + std::min(first + atATime, screens.size()));
    Roads()[roads.emplace_back("from " + some[0])] = {[=] { TurnAroundAll(some); },
                                                      {.width = widest, .height = highest}};
  }
  return !PlaySideBySide(roads, folder, atOnce, change, false);
}

int Look(const std::vector<std::string>& links, const std::vector<std::pair<int, int64_t>>& gifts,
         const fs::path& folder, ChangeOutset change) {
  auto look = [&] {
    for (auto [dataID, count] : gifts) Give(dataID, count);
    for (const std::string& link : links) LookAt(link);
  };
  Road road{look, {.pictures = folder}};
  change(road.outset);
  int status = 0;
  waitpid(Start(road), &status, 0);
  return !Report(road, status, true);
}
