// Every screen that there is, opened as its SAMPLE says, in a grown game: 20,000 items, 3,000 units, 5,000 goals, and a
// veteran with 1,000 things in the bag. A figure is that of the slowest screen; the five slowest are named above it.
// It is the longest frame less what that frame costs without the screen, with the submission of its picture.
#include <fmt/format.h>
#include <unistd.h>

#include <filesystem>
#include <pugixml.hpp>

#include "Bench.h"
#include "EachScreen.h"
#include "core/ItemIDs.h"
#include "engine/stage/Stage.h"
#include "engine/template/Template.h"
#include "engine/window/Window.h"
#include "features/progression/collections/CollectionParts.h"
#include "game/autoplay/FrameWatch.h"
#include "game/autoplay/Samples.h"
#include "game/autoplay/Steps.h"
#include "lobby/display/MainBadges.h"
#include "server/Prepared.h"
#include "server/model/Items.h"
#include "shell/GameManager.h"
#include "shell/player/MyPlayer.h"

namespace {

namespace fs = std::filesystem;

constexpr int firstCopy = 90'000'000, stacks = 500, pieces = 500;

// Of screens whose first tab says little about the others
constexpr const char* furtherTabs[] = {"Popup_Stats:2", "Popup_Achievements:1", "Popup_Inventory:1",
                                       "Popup_Inventory:2"};

// --- The grown game

// Copies of the rows that fit, under new ids, until there are so many more.
void Multiply(pugi::xml_node table, const char* fits, int more, int& id) {
  pugi::xpath_node_set rows = table.select_nodes(fits);
  for (int i = 0; i < more && !rows.empty(); i++) {
    pugi::xml_node copy = table.append_copy(rows[size_t(i) % rows.size()].node());
    copy.attribute("ID") = id++;
    for (const char* joins : {"SpawnMapID", "ParentID"}) copy.remove_attribute(joins);
  }
}

void GrowTable(const fs::path& file, int count, const char* fits, void (*first)(pugi::xml_node, int&) = nullptr) {
  pugi::xml_document document;
  document.load_file(file.c_str());
  pugi::xml_node table = document.document_element();
  int id = firstCopy;
  if (first) first(table, id);
  Multiply(table, fits, count - int(table.select_nodes("*").size()), id);
  document.save_file(file.c_str());
}

void GrowItems(pugi::xml_node table, int& id) {
  Multiply(table, "*[@Type='MATERIAL' and @Tags='INVENTORY_ITEM']", stacks, id);
  Multiply(table, "*[@InventoryIndex='2' and contains(@Tags, 'UNSTACKABLE_ITEM')]", 2000, id);
  Multiply(table, "*[@Type='WEAPON']", 300, id);
  Multiply(table, "*[@Type='TITLE']", 600, id);
  Multiply(table, "*[@Type='RECIPE' and @Group]", 500, id);
  pugi::xml_node bag = table.find_child_by_attribute("ID", std::to_string(ItemIDs::INVENTORY).c_str());
  for (const char* page : {"Param1", "Param2"}) bag.attribute(page) = 1000;
}

// The sessions of this process find it in the place of the content.
struct GrownGame {
  const fs::path folder = fs::temp_directory_path() / fmt::format("bench_screens_{}", getpid());

  GrownGame() {
    fs::create_directories(folder / "build");
    fs::copy("build/content", folder / "build/content", fs::copy_options::recursive);
    fs::create_directory_symlink(fs::absolute("build/packs"), folder / "build/packs");
    fs::current_path(folder);
    GrowTable("build/content/tables/Items.xml", 20'000, "*[@Type='MATERIAL' and @Tags='INVENTORY_ITEM']", GrowItems);
    GrowTable("build/content/tables/Units.xml", 3'000, "*[@Tags='ENEMY']");
    GrowTable("build/content/tables/Achievements.xml", 5'000, "*[@Type='NORMAL']");
  }
  ~GrownGame() { fs::remove_all(folder); }
};

const Prepared hoarder("hoarder", [](Account& account) {
  for (int i = 0; i < stacks + pieces; i++) Give(account, firstCopy + i, i < stacks ? 30 : 1);
});
const Outset asHoarder{.as = "veteran+hoarder"};

// --- Measuring

// The longest frame while `play` runs, of those that `counts`.
double LongestFrame(const std::function<void()>& play, const std::function<bool()>& counts = {}) {
  double longest = 0, last = ThreadMilliseconds();
  struct Watching {
    Watching() { drawsFrames = true; }
    ~Watching() { frameEnded = nullptr, drawsFrames = false; }
  } watching;
  frameEnded = [&](double ofServers) {
    double spent = ThreadMilliseconds() - last - ofServers;
    if (!counts || counts()) longest = std::max(longest, spent);
    last = ThreadMilliseconds();
  };
  play();
  return longest;
}

double Least(int times, const std::function<double()>& measure) {
  double least = INFINITY;
  for (int i = 0; i < times; i++) least = std::min(least, measure());
  return least;
}

double QuietFrame() {
  return Least(5, [] { return LongestFrame([] { Pass(0.1); }); });
}

// Money and an item change, as after a purchase.
double FrameWithPush() {
  return Least(3, [] {
    Give(MyAccount(), ItemIDs::COIN);
    Give(MyAccount(), firstCopy);
    return LongestFrame([] { Pass(0.3); });
  });
}

// For the first time, so with the reading of its file, unless the lobby has done that; until what it asks for has come.
double Opening(const std::string& screen) {
  constexpr int framesToFill = 8;
  ForgetTemplates();
  GoTo(MapIDs::LOBBY);  // no screen is kept from before
  Pass(3);
  CloseScreens();
  double quiet = QuietFrame();
  int frames = 0;
  auto isOpening = [&] {
    auto isIt = [&](auto& popup) { return popup->node->name == screen.substr(0, screen.find(':')); };
    return std::ranges::any_of(GameManager::Get().Popups(), isIt) && frames++ < framesToFill;
  };
  return LongestFrame([&] { OpenSample(screen), Pass(0.3); }, isOpening) - quiet;
}

double Redrawing(const std::string& screen) {
  CloseScreens();
  double without = FrameWithPush();
  OpenSample(screen);
  Pass(0.5);
  return FrameWithPush() - without;
}

double OfSlowestScreen(double (*measure)(const std::string&)) {
  GrownGame grown;
  Window window("bench", 1080, 1920);
  ActiveRenderer().waitsForTextures = false;                     // as in the game
  std::vector<std::string> screens = (Session(), AllScreens());  // which reads all their files
  screens.insert(screens.end(), std::begin(furtherTabs), std::end(furtherTabs));

  // Who seems slower than all before is measured again: that leaves out the machine's noise, and at most 0.7 ms in
  // which letters are drawn for the first time.
  double slowest = 0;
  return HighestOf(screens, asHoarder, [&](const std::string& screen) {
    double figure = measure(screen);
    for (int i = 0; i < 2 && figure > slowest; i++) figure = std::min(figure, measure(screen));
    slowest = std::max(slowest, figure);
    return figure;
  });
}

}  // namespace

BENCH(OpenSlowestScreen, "ms", 8) { return OfSlowestScreen(Opening); }

BENCH(OpenGearOf500Pieces, "ms", 4) {
  GrownGame grown;
  Window window("bench", 1080, 1920);
  ActiveRenderer().waitsForTextures = false;
  Session game(asHoarder);
  return Least(5, [] { return Opening("Popup_Inventory:1"); });
}

// Books and the wiki make the cells below a heading when that is tapped.
BENCH(OpenLargestFold, "ms", 8) {
  GrownGame grown;
  Window window("bench", 1080, 1920);
  ActiveRenderer().waitsForTextures = false;
  Session game(asHoarder);
  std::pair<double, std::string> slowest;
  for (const char* screen : {"Popup_Wiki", "Popup_Collection", "Popup_Collection:EQUIPMENT"}) {
    OpenLink(screen);
    Pass(0.5);
    const double quiet = QuietFrame();
    for (Fold* fold : SceneCanvas()->AllInChildren<Fold>()) {
      auto tap = [fold] { fold->btHeader->onClick(), Pass(0.3); };
      if (fold->IsActive()) slowest = std::max(slowest, {LongestFrame(tap) - quiet, screen});
    }
    CloseScreens();
  }
  fmt::print(stderr, "  in {}\n", slowest.second);
  return slowest.first;
}

BENCH(RedrawSlowestScreen, "ms", 2) { return OfSlowestScreen(Redrawing); }

// What the lobby itself makes of many changes, such as a whole bag that is used up.
BENCH(LobbyPushOf330Items, "ms", 2) {
  GrownGame grown;
  Window window("bench", 1080, 1920);
  Session game(asHoarder);
  Pass(3);
  auto push = [] {
    for (int i = 0; i < 330; i++) Give(MyAccount(), firstCopy + i);
    return LongestFrame([] { Pass(0.3); });
  };
  return Least(40, push) - QuietFrame();
}

// The lobby asks one source a frame, and the notices of the menu in another.
BENCH(SlowestBadge, "ms", 4) {
  GrownGame grown;
  Session game(asHoarder);
  MainBadges badges;
  badges.InitBadgeFlags();
  badges.HandleEvent(GameEventType::MAP_LOADED);
  double slowest = 0;
  for (int frame = 0; frame < 300; frame++) {
    double before = ThreadMilliseconds();
    badges.AskNext();
    slowest = std::max(slowest, ThreadMilliseconds() - before);
    game.Frame();
  }
  return slowest;
}
