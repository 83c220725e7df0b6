// The servers as ./play starts them: in a program of their own, where no frame runs and no test sets the clock.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>

#include <filesystem>
#include <regex>

#include "../engine/TestTools.h"
#include "Visitor.h"
#include "core/Config.h"
#include "core/ItemIDs.h"
#include "net/messages/account.pb.h"
#include "net/messages/items/making.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"

namespace {

// Runs the real server program as a child process and plays against it over TCP, as a client
// would. The constructor sends the child's output to a log in the folder, and WorldPort waits
// there for the line that names the port. The tests then connect, sign in and judge only by the
// answers. The folder outlives the program, so a second one can start from what the first left.
struct ServerProgram {
  ServerProgram(const TempFolder& folder, const std::string& date) : folder(folder) {
    // The server is expected beside the test's own executable, to which /proc/self/exe points.
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("veraveda_server");
    // WorldPort may look before the child has opened its log, and would then read a port that no
    // longer exists.
    std::filesystem::remove(folder / "log");  // of the one before
    process = fork();
    if (process == 0) {
      freopen((folder / "log").c_str(), "w", stdout);
      dup2(STDOUT_FILENO, STDERR_FILENO);
      // Port 0 lets the system choose a free one, which is why the port must be read from the log.
      execl(program.c_str(), program.c_str(), "--folder", folder.path.c_str(), "--port", "0", "--as", "veteran", "--at",
            date.c_str(), nullptr);
      // Reached only if execl fails. _exit ends the child without the clean-up that belongs to the
      // test process it was copied from.
      _exit(1);
    }
  }
  ~ServerProgram() { End(SIGTERM); }
  void End(int signal) {
    // Makes a second call harmless, as when the destructor follows a test's own End. kill with 0
    // would signal the whole process group, the test included.
    if (process == 0) return;
    kill(process, signal);
    // Waits until the child is gone, so that the next program does not share the folder with it.
    waitpid(std::exchange(process, 0), nullptr, 0);
  }

  int WorldPort() const {
    // The match points into the log's text, so both live outside the lambda.
    std::smatch port;
    std::string log;
    EXPECT_TRUE(Eventually([&] {
      log = ReadTestFile(folder / "log");
      return std::regex_search(log, port, std::regex("World server at (\\d+)"));
    })) << log;
    return port.empty() ? 0 : std::stoi(port[1]);
  }

  const TempFolder& folder;
  pid_t process;
};

int ConnectTo(int port) {
  const int connection = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  return connection;
}

// On Tuesdays the Storm Drummer gives everything twice, and a won fight can be skipped for its ticket.
TEST(Program, PaysByTheNewDayAfterMidnight) {
  constexpr int stormDrummer = 2001041, ticket = 2000002, coins = 2700;
  TempFolder folder;
  ServerProgram servers(folder, "2026-06-15 23:59:58");
  Visitor player(ConnectTo(servers.WorldPort()), [] { usleep(5000); });
  // Half a second more than the two that were left before midnight.
  usleep(2'500'000);  // until it is Tuesday
  network::Login login;
  login.set_sns_id("somebody");
  login.set_client_version(CurrentBundleVersion::Fitting());
  ASSERT_GT(player.Ask<network::LoginResult>(login).player().id(), 0);
  network::UseCashItem skip;
  skip.set_item_data_id(ticket);
  skip.set_param1(stormDrummer);
  player.Send(skip);
  const auto got = player.Await<network::ShowGotItems>();
  int64_t given = 0;
  for (auto& item : got.items()) {
    if (item.data_id() == ItemIDs::COIN) given += item.count();
  }
  // The program was started on a Monday, so double pay shows that it goes by the present day and
  // not by that of its start.
  EXPECT_EQ(given, 2 * coins);
}

TEST(Program, LosesNothingThatWasConfirmedWhenItIsKilled) {
  constexpr int potion = 50608;
  TempFolder folder;
  int64_t confirmed = 0;
  for (int microseconds : {0, 500, 2000, 8000}) {  // after the request that nobody will answer any more
    ServerProgram servers(folder, "2026-06-15");
    Visitor player(ConnectTo(servers.WorldPort()), [] { usleep(2000); });
    network::Login login;
    login.set_sns_id("somebody");
    login.set_client_version(CurrentBundleVersion::Fitting());
    const auto signedIn = player.Ask<network::LoginResult>(login);
    int64_t owned = 0;
    for (auto& item : signedIn.player().private_bag().items()) owned += item.data_id() == potion ? item.count() : 0;
    // Whatever was confirmed in the last round must be there. The one request without an answer
    // may have been carried out or not, which allows one more: after 20 confirmed, 20 or 21.
    EXPECT_GE(owned, confirmed);
    if (confirmed > 0) EXPECT_LE(owned, confirmed + 1);

    network::BuyCashItem buy;
    buy.set_item_id(potion);
    for (confirmed = owned; confirmed < owned + 20; confirmed++)
      ASSERT_EQ(player.Ask<network::BuyCashItem::Result>(buy).status(), StatusCode::SUCCESS);
    player.Send(buy);
    usleep(useconds_t(microseconds));
    // SIGKILL cannot be caught, so the program has no chance to save anything on its way out.
    servers.End(SIGKILL);
  }
}

}  // namespace
