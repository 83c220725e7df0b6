// veraveda_server: the local servers as a program. See README.md.
#include <fmt/format.h>

#include <CLI/CLI.hpp>
#include <csignal>
#include <exception>
#include <string>

#include "core/Config.h"
#include "core/Parse.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/frame/DeviceClock.h"
#include "server/LocalServers.h"
#include "server/Prepared.h"
#include "server/StartDate.h"
#include "server/Tables.h"

namespace {

volatile std::sig_atomic_t isStopped = 0;

}  // namespace

int main(int count, char** arguments) try {
  std::string folder = ".state/server", content = "build/content", packs = "build/packs/server";
  std::string minVersion, refusal, as, at;
  int level = 1, port = -1, company = usualCompany;
  CLI::App app("The local world, edge and content servers");
  app.option_defaults()->always_capture_default();
  app.add_option("--folder", folder, "where accounts are kept");
  app.add_option("--content", content, "where the game tables are");
  app.add_option("--packs", packs, "what is offered for download");
  app.add_option("--min-version", minVersion,
                 "clients older than this (1.2.3) are told to update; else those that don't fit");
  app.add_option("--refuse", refusal, "nobody can sign in, and is told this");
  app.add_option("--level", level, "who signs in is raised to this level");
  app.add_option("--as", as, "who signs in for the first time is this prepared player: beginner, veteran");
  app.add_option("--at", at, "the date at the start: 2026-12-24, 2026-12-24T18:30");
  app.add_option("--company", company, "so many residents come out to where a player is alone");
  app.add_option("--port", port, "the world server's in place of the usual one; the others take any free ones");
  CLI11_PARSE(app, count, arguments);

  SetContentFolder(content);  // the configuration is there too
  std::filesystem::create_directories(folder);
  ServerOptions options = ServerOptions::FromConfig();
  options.folder = folder;
  if (port >= 0) options.worldPort = port, options.edgePort = options.packsPort = 0;
  options.packs = packs;
  options.minClientVersion = minVersion.empty() ? CurrentBundleVersion::Fitting() : Utility::GetVersionInt(minVersion);
  options.refusal = refusal;
  options.level = level;
  options.residentsOut = company;
  options.newPlayersAs = as;
  CheckPrepared(as);
  HoldDeviceTime();
  if (!at.empty()) SetDeviceTime(ReadStartDate(at));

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
