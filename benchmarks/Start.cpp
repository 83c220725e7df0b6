// From the start of the program and of its servers to the lobby, with a player and content from the start before.
#include <fmt/format.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Bench.h"

namespace {

double Play(const std::string& folder, const char* stations) {
  auto start = std::chrono::steady_clock::now();
  int result = std::system(fmt::format("CONFIG={0}/Config.xml SDL_AUDIODRIVER=dummy build/fast/veraveda "
                                       "--content build/packs/start --user {0}/player --tour {0}/pictures "
                                       "--servers 'exec build/fast/veraveda_server --folder {0}/server' "
                                       "--station {1} > {0}/log 2>&1",
                                       folder, stations)
                               .c_str());
  std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
  return result == 0 ? seconds.count() : NAN;
}

}  // namespace

BENCH(StartToLobby, "s", 2) {
  constexpr double fade = 0.5;
  std::string folder = std::filesystem::temp_directory_path() / "bench_XXXXXX";
  mkdtemp(folder.data());
  int port = 20000 + getpid() % 10000;
  std::ofstream(folder + "/Config.xml") << fmt::format(
      "<Config><ServerHost>127.0.0.1:{0}</ServerHost><UpdateUrlPrefix>http://127.0.0.1:{1}/</UpdateUrlPrefix>"
      "<UpdateOriginUrlPrefix>http://127.0.0.1:{1}/</UpdateOriginUrlPrefix></Config>",
      port, port + 2);
  Play(folder, "Download,SignIn,Character");
  double seconds = Play(folder, "Return") - fade;
  std::filesystem::remove_all(folder);
  return seconds;
}
