// veraveda_server: the local servers as a program. See README.md.
#include <fmt/format.h>

#include <csignal>
#include <exception>
#include <map>
#include <string>
#include <string_view>

#include "core/Parse.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "server/LocalServers.h"
#include "server/Tables.h"

namespace {

constexpr const char* usage =
    "veraveda_server [--folder DIR] [--content DIR] [--packs DIR] [--min-version 1.2.3] [--refuse TEXT] [--level N]\n"
    "  --folder       where accounts are kept (.state/server)\n"
    "  --content      where the game tables are (build/content)\n"
    "  --packs        what is offered for download (build/packs/server)\n"
    "  --min-version  older clients are told to update\n"
    "  --refuse       nobody can sign in, and is told so\n"
    "  --level        who signs in is raised to this level\n";

volatile std::sig_atomic_t isStopped = 0;

}  // namespace

int main(int count, char** arguments) try {
  std::map<std::string_view, std::string> switches{{"--folder", ".state/server"},
                                                   {"--content", "build/content"},
                                                   {"--packs", "build/packs/server"},
                                                   {"--min-version", "0"},
                                                   {"--refuse", ""},
                                                   {"--level", "1"}};
  for (int i = 1; i < count; i += 2) {
    auto one = switches.find(arguments[i]);
    if (one == switches.end() || i + 1 == count) {
      fmt::print(stderr, "{}", usage);
      return 2;
    }
    one->second = arguments[i + 1];
  }
  SetContentFolder(switches["--content"]);  // the configuration is there too
  std::filesystem::create_directories(switches["--folder"]);
  ServerOptions options = ServerOptions::FromConfig();
  options.folder = switches["--folder"];
  options.packs = switches["--packs"];
  options.minClientVersion = Utility::GetVersionInt(switches["--min-version"]);
  options.refusal = switches["--refuse"];
  options.level = std::stoi(switches["--level"]);

  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isStopped = 1; });
  LoadTables();
  LocalServers servers(options);
  LogInfo("World server at {}, edge server at {}, packs at {}", servers.options.worldPort, servers.options.edgePort,
          servers.options.packsPort);
  while (!isStopped) servers.Turn(50);
  LogInfo("The servers stop");
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 1;
}
