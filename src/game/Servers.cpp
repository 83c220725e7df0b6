#include "game/Servers.h"

#include <arpa/inet.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "core/Config.h"
#include "engine/base/Log.h"
#include "net/rules/Servers.h"

namespace {

std::string command;
pid_t child = 0;

bool IsListening(int port) {
  int probe = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  bool isListening = connect(probe, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
  close(probe);
  return isListening;
}

}  // namespace

void StartServers(const std::string& withCommand) {
  command = withCommand;
  RestartServers();
}

void RestartServers(const std::string& options) {
  StopServers();
  const std::string line = command + " " + options;
  pid_t game = getpid();
  child = fork();
  if (child < 0) LogError("The servers cannot start");
  if (child != 0) return;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  if (getppid() == game) execl("/bin/sh", "sh", "-c", line.c_str(), nullptr);
  _exit(1);
}

void AwaitServers() {
  using namespace std::chrono;
  auto address = ParseAddress(Config::Get().ServerHost());
  auto patience = steady_clock::now() + 5s;
  while (address && !IsListening(address->port) && steady_clock::now() < patience) std::this_thread::sleep_for(5ms);
}

void StopServers() {
  if (child <= 0) return;
  kill(child, SIGTERM);
  waitpid(child, nullptr, 0);
  child = 0;
}
