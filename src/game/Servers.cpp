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
#include "engine/frame/Time.h"
#include "net/Client.h"
#include "net/records/Servers.h"

namespace {

pid_t child = 0;
std::vector<std::string> words;  // that start it
bool areOthers = false;          // those of another game, which was there first

bool IsListening(int port) {
  int probe = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  bool isListening = connect(probe, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
  close(probe);
  return isListening;
}

bool Launch() {
  std::vector<const char*> arguments;
  for (const std::string& word : words) arguments.push_back(word.c_str());
  arguments.push_back(nullptr);
  pid_t game = getpid();
  child = fork();
  if (child < 0) LogError("The servers cannot start");
  if (child != 0) return child > 0;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  if (getppid() == game) execv("/bin/sh", const_cast<char**>(arguments.data()));
  _exit(1);
}

// Tells of a crash: for the game it is a lost line like any other.
bool HaveEnded() {
  int status = 0;
  if (child <= 0 || waitpid(child, &status, WNOHANG) != child) return false;
  child = 0;
  areOthers = !WIFSIGNALED(status);
  if (!areOthers) LogError("The local servers have crashed: {}", strsignal(WTERMSIG(status)));
  return true;
}

// Of two games side by side the first has brought the servers. When it ends, the other one brings them.
void KeepServers() {
  constexpr double apart = 1;  // seconds
  static double nextAt = 0;
  HaveEnded();
  if (!areOthers || WorldClient::Get().IsConnected() || Time().real < nextAt) return;
  nextAt = Time().real + apart;
  const auto address = ParseAddress(Constants::SERVER_HOST());
  if (address && !IsListening(address->port)) areOthers = !Launch();
}

}  // namespace

bool StartServers(const std::string& command, const std::vector<std::string>& options) {
  const auto address = ParseAddress(Constants::SERVER_HOST());
  if (!options.empty() && address && IsListening(address->port)) {
    LogError("Another game's servers are running, which know nothing of {}: close it first", options[0]);
    return false;
  }
  words = {"sh", "-c", command + " \"$@\"", "sh"};
  words.insert(words.end(), options.begin(), options.end());
  return Launch();
}

bool AwaitServers() {
  using namespace std::chrono;
  auto address = ParseAddress(Constants::SERVER_HOST());
  auto patience = steady_clock::now() + 30s;
  while (address && !IsListening(address->port) && steady_clock::now() < patience) {
    if (HaveEnded()) return false;
    std::this_thread::sleep_for(5ms);
  }
  Every(Moment::Clocks, KeepServers);
  return true;
}

void StopServers() {
  if (child <= 0) return;
  kill(child, SIGTERM);
  waitpid(child, nullptr, 0);
  child = 0;
}
