/*
 * Runs the game's HTTP functions against small servers in the same process and checks what the
 * callback and the player get to see. A global environment writes the host's address into a
 * configuration file before the first test begins. A test sets that host's answer, sends a
 * request, and then pumps posted work and frames until the callback has noted something.
 */
#include <mutex>
#include <nlohmann/json.hpp>

#include "ShellTest.h"
#include "engine/storage/ProtectedStore.h"
#include "server/Http.h"
#include "shell/offered/HttpRequests.h"
#include "ui/popups/Popup_Alert.h"

namespace {

// The game's own web host, which must be known before anything reads the configuration.
class WebHost final : public testing::Environment {
 public:
  HttpServer::Handler answer;
  // The handler looks up answer anew for each request, so a test can replace it while the server
  // and its port stay the same. It must be set before a request is sent, as calling an empty
  // std::function throws.
  HttpServer server{[this](const HttpRequest& request) { return answer(request); }};
  TempFolder folder;

  std::string Address() const { return "http://127.0.0.1:" + std::to_string(server.Port()); }

 private:
  void SetUp() override {
    std::string path = folder / "Config.xml";
    WriteTestFile(path, "<Config><FixWebHost>" + Address() + "</FixWebHost></Config>");
    setenv("CONFIG", path.c_str(), 1);
  }
};
// Registered during static initialisation, so that SetUp runs before the first test. The framework
// owns and deletes the object; this pointer only borrows it.
auto* const host = static_cast<WebHost*>(testing::AddGlobalTestEnvironment(new WebHost));

struct HttpTest : testing::Test {
  HttpTest() { Secrets().Set("LOGIN_TOKEN", "secret"); }
  ~HttpTest() override {
    Secrets().Delete("LOGIN_TOKEN");
    ResetScene();
    RunFrame();
  }

  // The comma operators run the posted work and a frame before each look at the condition, and
  // only the condition's value counts.
  bool Until(const std::function<bool()>& condition) {
    return Eventually([&] { return RunPosted(), RunFrame(), condition(); });
  }

  GameManager& game = GameManager::Get();
  std::vector<std::string> heard;
  HttpCallback note = [this](const nlohmann::json* reply, int status, const std::string& message) {
    heard.push_back((reply ? "reply " : "") + std::to_string(status) + " " + message);
  };
};

}  // namespace

TEST_F(HttpTest, EveryRequestIsAnsweredOnce) {
  struct Case {
    std::string body, heard;
    bool alerts;
  };
  for (auto& [body, expected, alerts] : {
           Case{R"({"status": 3, "message": "fine"})", "reply 3 ", false},
           {R"({"status": -5, "message": "No"})", "-5 No", true},
           {R"({"status": -5, "message": "No", "ignoreErrorAlert": true})", "-5 No", false},
           {R"({"status": -5})", "-5 Failed to fetch request.", true},
           {"[]", "-1 The reply cannot be read", false},
       }) {
    host->answer = [&](const HttpRequest&) { return HttpReply{.body = body}; };
    HttpGet(nullptr, "/news", note);
    EXPECT_TRUE(Until([&] { return !heard.empty(); })) << body;
    EXPECT_EQ(heard, std::vector{expected}) << body;
    EXPECT_EQ(bool(game.GetPopup<Popup_Alert>()), alerts) << body;
    game.HideAllPopups();
    heard.clear();
  }
}

TEST_F(HttpTest, RepeatsTheSameRequest) {
  std::mutex mutex;
  std::vector<HttpRequest> requests;
  host->answer = [&](const HttpRequest& request) {
    std::lock_guard lock(mutex);
    requests.push_back(request);
    // The request is stored before the count is taken, so the first one sees a size of 1 and fails
    // with 500, and the repeat succeeds.
    return requests.size() == 1 ? HttpReply{.status = 500} : HttpReply{.body = R"({"status": 0})"};
  };
  HttpPostUpload(nullptr, "/picture", {{"name", "lamp"}}, note, {.retry = true});
  ASSERT_TRUE(Until([&] { return bool(game.GetPopup<Popup_Alert>()); }));
  EXPECT_TRUE(heard.empty());
  game.GetPopup<Popup_Alert>()->OnOK();
  EXPECT_TRUE(Until([&] { return !heard.empty(); }));
  for (const HttpRequest& request : requests) {
    EXPECT_TRUE(request.headers.at("content-type").starts_with("multipart/"));
    EXPECT_EQ(request.headers.at("authorization"), "Token secret");
  }
}

TEST_F(HttpTest, OnlyItsOwnHostLearnsWhoThePlayerIs) {
  // Starts as true, so that the test also fails if the stranger is never asked.
  bool isTold = true;
  HttpServer stranger([&](const HttpRequest& request) {
    isTold = request.headers.contains("authorization");
    return HttpReply{.body = R"({"status": 0})"};
  });
  HttpGet(nullptr, "http://127.0.0.1:" + std::to_string(stranger.Port()) + "/", note);
  EXPECT_TRUE(Until([&] { return !heard.empty(); }));
  EXPECT_FALSE(isTold);
}
