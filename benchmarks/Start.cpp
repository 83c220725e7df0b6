// The program as players have it, with its servers.
#include <fmt/format.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Bench.h"

namespace {

struct Cost {
  double seconds = NAN, megabytes = NAN;  // the latter: the most that was in memory, with libraries and graphics driver
};

double PeakOf(pid_t program) {
  std::ifstream status(fmt::format("/proc/{}/status", program));
  double kilobytes = 0;
  for (std::string word; status >> word;) {
    if (word == "VmHWM:") status >> kilobytes;
  }
  return kilobytes * 1024 / 1e6;
}

Cost Play(const std::string& folder, const char* stations) {
  const std::string command = fmt::format(
      "CONFIG={0}/Config.xml SDL_AUDIODRIVER=dummy exec build/fast/veraveda --content build/packs/start "
      "--user {0}/player --tour {0}/pictures --servers 'exec build/fast/veraveda_server --folder {0}/server' "
      "--station {1} > {0}/log 2>&1",
      folder, stations);
  auto start = std::chrono::steady_clock::now();
  const char* words[] = {"sh", "-c", command.c_str(), nullptr};
  pid_t game;
  if (posix_spawnp(&game, words[0], nullptr, nullptr, const_cast<char**>(words), environ) != 0) return {};
  int status = 1;
  double megabytes = 0;
  for (; waitpid(game, &status, WNOHANG) == 0; usleep(5000)) megabytes = std::max(megabytes, PeakOf(game));
  if (status != 0) return {};
  return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(), megabytes};
}

// The last of them counts.
Cost PlayOnNewDevice(std::initializer_list<const char*> tours) {
  std::string folder = std::filesystem::temp_directory_path() / "bench_XXXXXX";
  mkdtemp(folder.data());
  int port = 20000 + getpid() % 10000;
  std::ofstream(folder + "/Config.xml") << fmt::format(
      "<Config><ServerHost>127.0.0.1:{0}</ServerHost><UpdateUrlPrefix>http://127.0.0.1:{1}/</UpdateUrlPrefix>"
      "<UpdateOriginUrlPrefix>http://127.0.0.1:{1}/</UpdateOriginUrlPrefix></Config>",
      port, port + 2);
  Cost cost;
  for (const char* stations : tours) cost = Play(folder, stations);
  std::filesystem::remove_all(folder);
  return cost;
}

}  // namespace

// With a player and content from the start before
BENCH(StartToLobby, "s", 2) {
  constexpr double fade = 0.5;
  return PlayOnNewDevice({"Download,SignIn,Character", "Return"}).seconds - fade;
}

BENCH(MemoryInTheField, "MB", 250) { return PlayOnNewDevice({"Download,SignIn,Character", "Return,Hunt"}).megabytes; }
