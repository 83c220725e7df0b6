// The content server: offers the packs that players download.
//   veraveda_content [FOLDER [PORT]]
#include <fmt/format.h>

#include <csignal>
#include <exception>

#include "server/Http.h"

int main(int count, char** arguments) try {
  std::filesystem::path folder = count > 1 ? arguments[1] : "build/packs/server";
  int port = count > 2 ? std::stoi(arguments[2]) : 24080;

  sigset_t ends;  // blocked before there are other threads, which inherit that
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  HttpServer server([&](const HttpRequest& request) { return FileReply(folder, request); }, port);
  fmt::print("{} is offered at http://127.0.0.1:{}/\n", folder.native(), server.Port());
  std::fflush(stdout);
  int signal;
  sigwait(&ends, &signal);
  return 0;
} catch (const std::exception& error) {
  fmt::print(stderr, "{}\n", error.what());
  return 1;
}
