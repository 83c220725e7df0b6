#include "server/LocalServers.h"

#include <algorithm>

#include "core/Clock.h"
#include "core/Config.h"
#include "core/Random.h"
#include "engine/base/Guard.h"
#include "net/records/Servers.h"
#include "rules/Dice.h"
#include "server/Calendar.h"
#include "server/Http.h"
#include "server/Players.h"
#include "server/Subjects.h"
#include "server/edge/RoomRun.h"

constexpr double longestTurn = 0.5, tellSeconds = 0.1;

static int PortOf(std::string address, int otherwise) {
  if (size_t scheme = address.find("//"); scheme != address.npos) address.erase(0, scheme + 2);
  auto parsed = ParseAddress(address.substr(0, address.find('/')));
  return parsed ? parsed->port : otherwise;
}

ServerOptions ServerOptions::FromConfig() {
  const Config& config = Config::Get();
  ServerOptions options;
  options.syncs = true;
  options.isWithin = false;
  options.worldPort = PortOf(config.serverHost, 0);
  options.edgePort = PortOf(config.fixEdgeHost, options.worldPort + 1);
  options.packsPort = PortOf(config.updateUrlPrefix, 0);
  return options;
}

LocalServers::Claim::Claim(const std::filesystem::path& folder) : file(folder / "lock", 0) {
  if (!file.Lock()) throw std::runtime_error(folder.native() + " is in use by other servers");
}

LocalServers::LocalServers(ServerOptions given)
    : options(std::move(given)),
      claim(options.folder),
      accounts(options.folder, options.syncs),
      turnAt(Utility::GetSystemTime()) {
  CheckModes();
  if (!options.packs.empty()) {  // first, since who finds the world server asks this one for packs
    auto offer = [folder = options.packs](const HttpRequest& request) { return FileReply(folder, request); };
    packs = std::make_unique<HttpServer>(offer, options.packsPort);
    options.packsPort = packs->Port();
  }
  const bool isWithin = options.isWithin;
  options.worldPort = hub.Listen(options.worldPort, [this] { return std::make_unique<WorldPlayer>(*this); }, isWithin);
  options.edgePort = hub.Listen(options.edgePort, [this] { return std::make_unique<EdgePlayer>(*this); }, isWithin);
  Dice::Seed(options.seed ? options.seed : Utility::RandomRange(1, INT32_MAX));
  OnServersStart::Call(*this);
  BeginDay(*this);
}

LocalServers::~LocalServers() { rooms.HandleStop(); }

void LocalServers::Turn(int milliseconds) {
  hub.Receive(milliseconds);
  double now = Utility::GetSystemTime();
  double seconds = std::clamp(now - std::exchange(turnAt, now), 0.0, longestTurn);
  Guard("servers", "the rooms", [&] { rooms.Update(seconds); });
  Guard("servers", "the rooms' news", [&] { rooms.EndTurn(); });
  if ((untilSecond -= seconds) <= 0) {
    untilSecond = 1;
    Guard("servers", "a second", [&] { PassSecond(*this); });
  }
  if ((untilTell -= seconds) <= 0) {
    untilTell = tellSeconds;
    Guard("servers", "the accounts' news", [&] { accounts.Tell(); });
  }
  if ((untilPing -= seconds) <= 0) {
    untilPing = options.pingSeconds;
    hub.Ping();
    Guard("servers", "saving", [&] { accounts.Save(); });
  }
  hub.Write();
}
