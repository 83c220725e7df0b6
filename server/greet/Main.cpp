// greet: what the servers tell a client, in words. greet [HOST:PORT [NAME]]
// With a name it walks to and fro, as company for another player.
#include <fmt/format.h>
#include <unistd.h>

#include <csignal>
#include <exception>

#include "core/Config.h"
#include "engine/files/Content.h"
#include "engine/storage/UserFolder.h"
#include "server/greet/Greeter.h"

namespace {

volatile std::sig_atomic_t isStopped = 0;

void Print(const std::string& line) {
  fmt::print("{}\n", line);
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) try {
  constexpr int frame = 1000000 / 60;
  ChooseUserFolder("veraveda-greet");
  SetContentFolder("build/content");  // for the configuration
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isStopped = 1; });
  Greeter greeter(count > 1 ? arguments[1] : Config::Get().ServerHost(), Print);
  if (count > 2) greeter.Walk(arguments[2]);
  while (!isStopped) {
    greeter.Frame();
    usleep(frame);
  }
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 1;
}
