/*
 * Reads server addresses and sorts edge servers by how full they are.
 */
#include "net/records/Servers.h"

#include "core/Config.h"
#include "core/Parse.h"

std::optional<ServerAddress> ParseAddress(std::string_view text) {
  size_t colon = text.find(':');
  if (colon == text.npos) return std::nullopt;
  auto port = Utility::TryParse<uint16_t>(text.substr(colon + 1));
  if (!port) return std::nullopt;
  std::string host(text.substr(0, colon));
  // For ":7000" the host comes from `fixHost`, up to its colon or whole if it has none; if that is
  // empty too, it is this machine.
  if (host.empty()) host = Config::Get().fixHost.substr(0, Config::Get().fixHost.find(':'));
  return ServerAddress{host.empty() ? "127.0.0.1" : host, *port};
}

ServerState StateOfServer(float popularity) {
  // Each bound belongs to the upper state: 0.4 is already Normal.
  return popularity < 0.4f   ? ServerState::Low
         : popularity < 0.7f ? ServerState::Normal
         : popularity < 0.9f ? ServerState::Crowded
                             : ServerState::Max;
}
