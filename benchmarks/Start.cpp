// The program as players have it. On a road its clock is stepped, so fades take next to no time, and the servers are
// inside.
#include <fmt/format.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <thread>

#include "Bench.h"

namespace {

struct Cost {
  double seconds = NAN, megabytes = NAN;  // the latter: the most that was in memory, with libraries and graphics driver
};

std::string NewFolder() {
  std::string folder = std::filesystem::temp_directory_path() / "bench_XXXXXX";
  mkdtemp(folder.data());
  return folder;
}

pid_t Start(const std::string& command) {
  const char* words[] = {"sh", "-c", command.c_str(), nullptr};
  pid_t game;
  return posix_spawnp(&game, words[0], nullptr, nullptr, const_cast<char**>(words), environ) == 0 ? game : -1;
}

Cost Play(const std::string& folder, const char* road) {
  auto start = std::chrono::steady_clock::now();
  pid_t game = Start(fmt::format("exec build/fast/veraveda tour {1} --keep {0} --to {0} > {0}/log", folder, road));
  int status = 1;
  rusage usage{};
  if (game < 0 || wait4(game, &status, 0, &usage) < 0 || status != 0) return {};
  return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(),
          double(usage.ru_maxrss) * 1024 / 1e6};
}

// The last of them counts.
Cost PlayOnNewDevice(std::initializer_list<const char*> roads) {
  const std::string folder = NewFolder();
  Cost cost;
  for (const char* road : roads) cost = Play(folder, road);
  std::filesystem::remove_all(folder);
  return cost;
}

// The most that a process has had in memory so far.
double Megabytes(pid_t process) {
  std::ifstream status(fmt::format("/proc/{}/status", process));
  for (std::string word; status >> word;) {
    double kilobytes = 0;
    if (word == "VmHWM:" && status >> kilobytes) return kilobytes * 1024 / 1e6;
  }
  return NAN;
}

// Alone in its process, until it needs no more.
double MegabytesOfClient(const char* player) {
  const std::string folder = NewFolder();
  pid_t game =
      Start(fmt::format("USER_FOLDER={0} exec build/fast/veraveda --content build/content --as {1} "
                        "--servers 'exec build/fast/veraveda_server --folder {0}' 2> {0}/log",
                        folder, player));
  if (game < 0) return NAN;
  double most = 0;
  for (int quietSeconds = 0; quietSeconds < 8; quietSeconds++) {
    std::this_thread::sleep_for(std::chrono::seconds(1));
    const double now = Megabytes(game);
    if (now > most + 1) quietSeconds = 0;
    most = now;  // none once it has died
  }
  kill(game, SIGTERM);
  waitpid(game, nullptr, 0);
  std::filesystem::remove_all(folder);
  return most;
}

}  // namespace

// With a player and content from the start before
BENCH(StartToLobby, "s", 2) { return PlayOnNewDevice({"Arrive", "Arrive"}).seconds; }

BENCH(MemoryInTown, "MB", 250) { return MegabytesOfClient("veteran"); }
BENCH(MemoryInTheField, "MB", 250) { return MegabytesOfClient("veteran+hunter"); }
BENCH(MemoryInTheFieldWithServers, "MB", 300) { return PlayOnNewDevice({"Fight"}).megabytes; }
