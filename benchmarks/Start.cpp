// The program as players have it, with its servers inside. Its clock is stepped, so fades take next to no time.
#include <fmt/format.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>

#include "Bench.h"

namespace {

struct Cost {
  double seconds = NAN, megabytes = NAN;  // the latter: the most that was in memory, with libraries and graphics driver
};

Cost Play(const std::string& folder, const char* road) {
  const std::string command =
      fmt::format("exec build/fast/veraveda tour {1} --keep {0} --to {0} > {0}/log", folder, road);
  auto start = std::chrono::steady_clock::now();
  const char* words[] = {"sh", "-c", command.c_str(), nullptr};
  pid_t game;
  if (posix_spawnp(&game, words[0], nullptr, nullptr, const_cast<char**>(words), environ) != 0) return {};
  int status = 1;
  rusage usage{};
  if (wait4(game, &status, 0, &usage) < 0 || status != 0) return {};
  return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(),
          double(usage.ru_maxrss) * 1024 / 1e6};
}

// The last of them counts.
Cost PlayOnNewDevice(std::initializer_list<const char*> roads) {
  std::string folder = std::filesystem::temp_directory_path() / "bench_XXXXXX";
  mkdtemp(folder.data());
  Cost cost;
  for (const char* road : roads) cost = Play(folder, road);
  std::filesystem::remove_all(folder);
  return cost;
}

}  // namespace

// With a player and content from the start before
BENCH(StartToLobby, "s", 2) { return PlayOnNewDevice({"Arrive", "Arrive"}).seconds; }

BENCH(MemoryInTheField, "MB", 250) { return PlayOnNewDevice({"Fight"}).megabytes; }
