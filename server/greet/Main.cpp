// greet: what the servers tell a client, in words.
#include <fmt/format.h>
#include <unistd.h>

#include <CLI/CLI.hpp>
#include <csignal>
#include <exception>

#include "core/Config.h"
#include "engine/files/Content.h"
#include "engine/storage/UserFolder.h"
#include "server/greet/Greeter.h"

namespace {

// The signal handler may interrupt the loop anywhere, and this is a type that a handler may write.
volatile std::sig_atomic_t isStopped = 0;

void Print(const std::string& line) {
  fmt::print("{}\n", line);
  // Into a pipe or a file, lines would otherwise wait in a buffer.
  std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) try {
  // For usleep, in microseconds: 1000000 / 60 = 16666. The time that Frame() takes comes on top.
  constexpr int frame = 1000000 / 60;
  std::string host, name;
  CLI::App app("Prints what the servers tell a client");
  app.add_option("host", host, "HOST:PORT of the world server, if not the configured one");
  app.add_option("name", name, "walks to and fro under this name, as company for another player");
  CLI11_PARSE(app, count, arguments);

  ChooseUserFolder("veraveda-greet");
  SetContentFolder("build/content");  // for the configuration
  // The handler only raises the flag, so the running frame ends and the greeter is destroyed in
  // the usual way.
  for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isStopped = 1; });
  Greeter greeter(host.empty() ? Constants::SERVER_HOST() : host, Print);
  if (!name.empty()) greeter.Walk(name);
  while (!isStopped) {
    greeter.Frame();
    usleep(frame);
  }
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 1;
}
