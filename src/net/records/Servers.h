#pragma once
#include <optional>
#include <string>
#include <string_view>

struct ServerAddress {
  std::string host;
  int port;
};
// Of "host:port"; nothing when that has no port. Without a host it is the one of the world server in the configuration.
std::optional<ServerAddress> ParseAddress(std::string_view text);

// How full an edge server is, by its `popularity`.
enum class ServerState { Low, Normal, Crowded, Max };
ServerState StateOfServer(float popularity);
