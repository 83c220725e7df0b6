#include "game/Servers.h"

#include <arpa/inet.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <thread>

#include "core/Config.h"
#include "engine/base/Log.h"
#include "engine/frame/Frame.h"
#include "net/records/Servers.h"

namespace {

pid_t child = 0;

bool IsListening(int port) {
  int probe = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  bool isListening = connect(probe, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
  close(probe);
  return isListening;
}

// Tells of a crash: for the game it is a lost line like any other.
bool HaveEnded() {
  int status = 0;
  if (child <= 0 || waitpid(child, &status, WNOHANG) != child) return false;
  child = 0;
  if (WIFSIGNALED(status)) LogError("The local servers have crashed: {}", strsignal(WTERMSIG(status)));
  return true;
}

}  // namespace

bool StartServers(const std::string& command, const std::vector<std::string>& options) {
  const auto address = ParseAddress(Constants::SERVER_HOST());
  if (!options.empty() && address && IsListening(address->port)) {
    LogError("Another game's servers are running, which know nothing of {}: close it first", options[0]);
    return false;
  }
  const std::string line = command + " \"$@\"";
  std::vector<const char*> words{"sh", "-c", line.c_str(), "sh"};
  for (const std::string& option : options) words.push_back(option.c_str());
  words.push_back(nullptr);
  pid_t game = getpid();
  child = fork();
  if (child < 0) LogError("The servers cannot start");
  if (child != 0) return child > 0;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  if (getppid() == game) execv("/bin/sh", const_cast<char**>(words.data()));
  _exit(1);
}

bool AwaitServers() {
  using namespace std::chrono;
  auto address = ParseAddress(Constants::SERVER_HOST());
  auto patience = steady_clock::now() + 30s;
  while (address && !IsListening(address->port) && steady_clock::now() < patience) {
    if (HaveEnded()) return false;
    std::this_thread::sleep_for(5ms);
  }
  Every(Moment::Clocks, HaveEnded);
  return true;
}

void StopServers() {
  if (child <= 0) return;
  kill(child, SIGTERM);
  waitpid(child, nullptr, 0);
  child = 0;
}
