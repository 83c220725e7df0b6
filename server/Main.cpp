// veraveda_server: the local servers as a program. See README.md.
#include <fmt/format.h>

#include <csignal>
#include <exception>
#include <string_view>

#include "core/Parse.h"
#include "engine/base/Log.h"
#include "server/LocalServers.h"
#include "server/Tables.h"

namespace {

constexpr const char* usage =
    "veraveda_server [--folder DIR] [--content DIR] [--packs DIR] [--min-version 1.2.3] [--refuse TEXT]\n"
    "  --folder       where accounts are kept (.state/server)\n"
    "  --content      where the game tables are (build/content)\n"
    "  --packs        what is offered for download (build/packs/server)\n"
    "  --min-version  older clients are told to update\n"
    "  --refuse       nobody can sign in, and is told so\n";

volatile std::sig_atomic_t isStopped = 0;

}  // namespace

int main(int count, char** arguments) try {
  ServerOptions options = ServerOptions::FromConfig();
  options.folder = ".state/server";
  options.packs = "build/packs/server";
  std::filesystem::path content = "build/content";
  for (int i = 1; i < count; i += 2) {
    std::string_view name = arguments[i];
    const char* value = i + 1 < count ? arguments[i + 1] : nullptr;
    if (value && name == "--folder")
      options.folder = value;
    else if (value && name == "--content")
      content = value;
    else if (value && name == "--packs")
      options.packs = value;
    else if (value && name == "--min-version")
      options.minClientVersion = Utility::GetVersionInt(value);
    else if (value && name == "--refuse")
      options.refusal = value;
    else {
      fmt::print(stderr, "{}", usage);
      return 2;
    }
  }
  std::filesystem::create_directories(options.folder);

  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isStopped = 1; });
  LoadTables(content);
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
