// The game as ./play starts it: two programs, a window, a clock that nobody steps. All other tests and the tour have
// the servers inside, and a way in of their own.
#include <arpa/inet.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>

#include <fstream>
#include <regex>

#include "../engine/TestTools.h"

namespace {

using testing::HasSubstr;

bool IsFree(int port) {
  const int probe = socket(AF_INET, SOCK_STREAM, 0);
  const int yes = 1;
  setsockopt(probe, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  const sockaddr_in address{
      .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  const bool isFree = bind(probe, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
  close(probe);
  return isFree;
}

// The first of three in a row, below those that connections get.
int FreePorts() {
  int port = 10000 + getpid() * 3 % 20000;
  while (!IsFree(port) || !IsFree(port + 1) || !IsFree(port + 2)) port += 3;
  return port;
}

struct StartedGame {
  explicit StartedGame(std::vector<const char*> options, const StartedGame* first = nullptr)
      : port(first ? first->port : FreePorts()) {
    const std::filesystem::path config = (first ? first->folder : folder) / "Config.xml";
    WriteTestFile(config, fmt::format("<Config><ServerHost>127.0.0.1:{}</ServerHost>"
                                      "<UpdateUrlPrefix>http://127.0.0.1:{}/</UpdateUrlPrefix></Config>",
                                      port, port + 2));
    const std::filesystem::path build = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    const std::string kind = build.filename(), start = build / "../../tools/start";
    options.insert(options.begin(), {start.c_str(), kind.c_str()});
    options.push_back(nullptr);
    process = fork();
    if (process != 0) return;
    setenv("SPDLOG_LEVEL", "info", 1);
    setenv("CONFIG", config.c_str(), 1);
    setenv("SERVER_FOLDER", (folder / "server").c_str(), 1);
    setenv("USER_FOLDER", (folder / "player").c_str(), 1);
    freopen((folder / "log").c_str(), "w", stdout);
    dup2(STDOUT_FILENO, STDERR_FILENO);
    execv(start.c_str(), const_cast<char**>(options.data()));
    _exit(1);
  }
  ~StartedGame() {
    if (process != 0) End(SIGKILL);
  }

  std::string Log() const { return ReadTestFile(folder / "log"); }
  bool Says(const char* words) const {  // a busy machine may take a minute
    auto isThere = [&] { return Log().find(words) != std::string::npos; };
    for (int tries = 0; tries < 600 && !isThere(); tries++) usleep(100'000);
    return isThere();
  }
  int End(int signal) {
    int status = 0;
    kill(process, signal);
    waitpid(std::exchange(process, 0), &status, 0);
    return status;
  }

  TempFolder folder;
  const int port;
  pid_t process;
};

struct Way {
  std::vector<const char*> options;
  const char* arrival;
};

class Start : public testing::TestWithParam<Way> {};

TEST_P(Start, ArrivesDrawsAndEndsWithItsServers) {
  StartedGame game(GetParam().options);
  ASSERT_TRUE(game.Says(GetParam().arrival)) << game.Log();
  sleep(1);  // in which it is seen
  EXPECT_EQ(game.End(SIGTERM), 0);
  const std::string log = game.Log();
  std::smatch drawn;
  ASSERT_TRUE(std::regex_search(log, drawn, std::regex("(\\d+) pictures were shown, the last one of (\\d+) corners")))
      << log;
  EXPECT_GT(std::stoi(drawn[1]), 1);
  EXPECT_GT(std::stoi(drawn[2]), 500);
  EXPECT_THAT(log, HasSubstr("drawing with"));
  EXPECT_THAT(log, HasSubstr("The servers stop"));
  // No warning and no error, but that the servers may have stopped first
  EXPECT_FALSE(
      std::regex_search(log, std::regex(R"(:\d\d\.\d+ [WE] (?!Connection reset by peer|Socket not connected))")))
      << log;
  EXPECT_TRUE(IsFree(game.port));
}

INSTANTIATE_TEST_SUITE_P(, Start,
                         testing::Values(Way{{}, "WorldClient: Connection Succeeded"},
                                         Way{{"--as", "veteran"}, "is there, with"},
                                         Way{{"map", "LanternTown", "--to", "build/look"}, "North woods: "}));

// In the game, that is a lost line like any other.
TEST(StartedServers, TellOfTheirCrash) {
  StartedGame game({});
  ASSERT_TRUE(game.Says("WorldClient: Connection Succeeded")) << game.Log();
  std::ifstream children(fmt::format("/proc/{0}/task/{0}/children", game.process));
  pid_t servers = 0;
  ASSERT_TRUE(children >> servers);
  kill(servers, SIGKILL);
  EXPECT_TRUE(game.Says("The local servers have crashed: Killed")) << game.Log();
}

TEST(StartedServers, AreThoseOfTheGameThatIsLeft) {
  StartedGame first({});
  ASSERT_TRUE(first.Says("WorldClient: Connection Succeeded")) << first.Log();
  const StartedGame second({}, &first);
  ASSERT_TRUE(second.Says("WorldClient: Connection Succeeded")) << second.Log();
  first.End(SIGTERM);
  EXPECT_TRUE(second.Says("World server at")) << second.Log();
}

}  // namespace
