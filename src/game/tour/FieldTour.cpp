#include <fmt/format.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "core/Config.h"
#include "engine/input/PushInput.h"
#include "engine/storage/UserFolder.h"
#include "game/tour/Tour.h"
#include "units/MyPlayerUnit.h"
#include "world/GameContainer.h"

// From the town on foot to a hunting field, and back.

namespace {

Routine Walk(Key key, double seconds) {
  PushKey(key, true);
  co_await Seconds(seconds);
  PushKey(key, false);
}

// Until the sign of a way shows, and then on that way. Who lets go of the key hunts by itself and walks off.
Routine Travel(Key key, std::string picture) {
  PushKey(key, true);
  co_await Sees("Sign");
  co_await TakePicture(picture, 0.1);
  co_await TapOn("Sign");
  PushKey(key, false);
  co_await SeesNoMore("Sign");
  co_await Sees("Map/MapName");
}

// Another player, who walks to and fro.
class Company {
 public:
  explicit Company(const std::string& name) {
    std::filesystem::path greet = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "greet";
    std::string command = fmt::format("USER_FOLDER='{}' exec '{}' {} {} > /dev/null", (UserFolder() / name).string(),
                                      greet.string(), Config::Get().ServerHost(), name);
    pid_t game = getpid();
    child = fork();
    if (child != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    if (getppid() == game) execl("/bin/sh", "sh", "-c", command.c_str(), nullptr);
    _exit(1);
  }
  ~Company() {
    if (child <= 0) return;
    kill(child, SIGTERM);
    waitpid(child, nullptr, 0);
  }
  Company(const Company&) = delete;

 private:
  pid_t child;
};

MovableUnit* FindOtherPlayer() {
  for (MovableUnit* unit : GameContainer::Get()->Units()) {
    if (unit->UnitType() == MovableUnit::Type::PLAYER && !unit->isLocalPlayer) return unit;
  }
  return nullptr;
}

}  // namespace

// Whoever else is there moves as smoothly as the player's own unit.
STATION(40, Company) {
  co_await Sees("Map/MapName");
  constexpr float jump = 0.4f;  // units in a frame; it walks 0.05
  Company mina("Mina");
  co_await Until{[] { return FindOtherPlayer() != nullptr; }};
  co_await TakePicture("company");
  co_await Frames(2);  // the picture took long
  Ref<MovableUnit> other = FindOtherPlayer();
  Vec2 before = other->node->GlobalPosition();
  for (int i = 0; i < 180 && other; i++) {
    co_await Frames(1);
    Vec2 now = other->node->GlobalPosition();
    if (Distance(now, before) > jump) throw std::runtime_error("the other player jumps");
    before = now;
  }
}

STATION(41, Field) {
  co_await Travel(Key::S, "town-gate");
  co_await Walk(Key::W, 2);
  co_await TakePicture("field");
}

STATION(42, TownAgain) {
  co_await Travel(Key::S, "field-gate");
  co_await TakePicture("town-again");
}
