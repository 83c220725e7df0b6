/*
 * Puts questions to a local server over a real connection and checks who hears of the outcome,
 * when and how often. Ask belongs to a component and calls back on success or failure; Load looks
 * something up without a callback. Calling an answer tells whether it has ended, and as a bool it
 * tells whether it succeeded. The server replies when a test says so, and time passes with the
 * frames that a test runs.
 */
#include "../net/TestServer.h"
#include "ShellTest.h"
#include "engine/stage/Stage.h"
#include "net/StatusCode.h"
#include "net/messages/clans.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/social.pb.h"
#include "shell/Ask.h"

namespace {

// Kept outside the screen, so that it can still be read when the screen has been deleted.
bool isScreenInMemory = false;

class Screen : public UIPopup {
  FIELDS(UIPopup)
  int drawn = 0;
  void Refresh() override { drawn++; }
  Screen() { isScreenInMemory = true; }
  ~Screen() override { isScreenInMemory = false; }
};

struct AskTest : ShellTest {
  AskTest() {
    Login();
    WorldClient::Get().Connect("127.0.0.1", server.port);
    server.Accept();
    Until([] { return WorldClient::Get().IsConnected(); });
    clientHooks.showFailure = [this](int) { told++; };
    RunFrame();
    // The first frame draws the screen anyway; from here on, the redraws that a question causes
    // are counted.
    screen->drawn = 0;
  }
  ~AskTest() override {
    WorldClient::Get().CloseSilently();
    // Some tests destroy the screen themselves, and the Ref is then empty.
    if (screen) screen->node->Destroy();
    RunFrame();
  }

  static bool Until(const std::function<bool()>& condition) {
    return Eventually([&] {
      // No frames run while a test waits, so the client has to be driven from here or no reply
      // would ever be read.
      WorldClient::Get().LateUpdate();
      return condition();
    });
  }
  auto AskForClan() {
    return Ask(screen.Get(), network::GetClan(), [this](auto&) { heard++; }, {.failed = [this] { failed++; }});
  }
  // The reply has come, and nothing else.
  Answer<network::LevelUpItem> Raise(Component* asker, AskOptions options = {}) {
    options.failed = [this] { failed++; };
    // Counts the success only if the screen is still in memory at that moment.
    auto raised = Ask(asker, network::LevelUpItem(), [this](auto&) { heard += isScreenInMemory; }, std::move(options));
    server.Send(network::LevelUpItem::Result(), server.Receive().id());
    // Replies come in order on one connection, so once this second one is here, the first has been
    // read as well. It is asked for nobody, so that it doesn't touch the state of the asker.
    auto later = Load(nullptr, network::GetClan());
    server.Send(network::GetClan::Result(), server.Receive().id());
    EXPECT_TRUE(Until(later));
    return raised;
  }
  // Whatever the server says to the question that is out.
  void Reply(int status, const Answer<network::GetClan>& answer) {
    network::GetClan::Result result;
    result.set_status(status);
    server.Send(result, server.Receive().id());
    EXPECT_TRUE(Until(answer));
  }

  TestServer server;
  Ref<Screen> screen = SceneCanvas()->Add("screen")->Add<Screen>();
  Node* part = screen->node->Add("part");
  int heard = 0, failed = 0, told = 0;
};

}  // namespace

TEST_F(AskTest, AScreenAsksOneThingAtATime) {
  auto first = AskForClan();
  // A part of the screen counts as asking while the screen does.
  EXPECT_TRUE(IsAsking(part->Add<Component>()));
  // The server gets no second question: heard is still 1 after the reply.
  EXPECT_TRUE(AskForClan()());  // ended at once
  RunFrame();
  EXPECT_EQ(std::exchange(screen->drawn, 0), 1);
  auto loaded = Load(screen.Get(), network::GetMailbox());  // waits for nothing
  EXPECT_FALSE(loaded());

  Reply(StatusCode::SUCCESS, first);
  EXPECT_TRUE(first);
  EXPECT_EQ(heard, 1);
  EXPECT_FALSE(IsAsking(screen.Get()));
  RunFrame();
  EXPECT_EQ(screen->drawn, 1);
}

TEST_F(AskTest, WhoeverFailsHearsOfItOnce) {
  auto refused = AskForClan();
  Reply(StatusCode::BAD_REQUEST, refused);
  EXPECT_FALSE(refused);
  EXPECT_EQ(failed, 1);

  auto lost = AskForClan();
  // Neither lookup adds to failed, which ends at 2 for the two questions asked with a callback.
  Load(nullptr, network::GetMailbox());
  Load(screen.Get(), network::ReadMail());
  WorldClient::Get().CloseSilently();
  EXPECT_TRUE(Until(lost));
  EXPECT_EQ(failed, 2);
  EXPECT_EQ(told, 2) << "of all but what a screen has only looked up";
  EXPECT_EQ(heard, 0);
}

// Else a quick second tap pays another price than the one that is read.
TEST_F(AskTest, WaitsForWhatIsToldAfterTheReplyAndNotLongForNothing) {
  for (bool isTold : {true, false}) {
    auto raised = Raise(screen.Get());
    RunFrame();
    EXPECT_FALSE(raised());
    EXPECT_TRUE(IsAsking(screen.Get()));
    if (isTold) Push(network::CashItemUpdated());
    // News ends the wait within two frames of 0.1 s; without any, it is given up within 0.6 s.
    for (int i = 0; i < (isTold ? 2 : 6); i++) AdvanceClock(0.1), RunFrame();
    EXPECT_TRUE(raised) << isTold;
  }
  EXPECT_EQ(heard, 2);
}

TEST_F(AskTest, NobodyHearsOfASuccessOnceSignedOut) {
  Raise(nullptr);
  // Comes between the reply and the end of the wait, which turns the success into a failure.
  MyPlayer::Destroy();
  for (int i = 0; i < 6; i++) AdvanceClock(0.1), RunFrame();
  EXPECT_EQ(std::pair(heard, failed), std::pair(0, 1));
}

TEST_F(AskTest, WhoHearsOfItAfterTheEndIsStillInMemory) {
  // With outlives the callback is still called after the node is destroyed, so the screen's memory
  // has to last until then.
  auto raised = Raise(screen.Get(), {.outlives = true});
  screen->node->Destroy();
  for (int i = 0; i < 6; i++) AdvanceClock(0.1), RunFrame();  // no news comes
  EXPECT_TRUE(raised);
  EXPECT_EQ(heard, 1);
}

TEST_F(AskTest, NothingIsCalledOnceTheScreenHasGone) {
  auto answer = AskForClan();
  screen->node->Destroy();
  // The question succeeds, but without outlives neither callback may run for a destroyed screen.
  Reply(StatusCode::SUCCESS, answer);
  EXPECT_EQ(heard + failed, 0);
}
