#include <arpa/inet.h>
#include <gtest/gtest.h>

#include "TestTools.h"
#include "engine/files/Threads.h"
#include "engine/object/Node.h"
#include "engine/web/Web.h"
#include "server/Http.h"

namespace fs = std::filesystem;

namespace {

std::string Pattern(size_t size) {
  std::string bytes(size, 0);
  for (size_t i = 0; i < size; i++) bytes[i] = char(i * 7 + i / 251);
  return bytes;
}

struct Web : testing::Test {
  using Transfer = std::shared_ptr<WebTransfer>;

  std::string Url(const std::string& path) { return "http://127.0.0.1:" + std::to_string(server.Port()) + path; }

  static WebReply Wait(const Transfer& transfer) {
    EXPECT_TRUE(Eventually([&] { return RunPosted(), transfer->Done(); }));
    return transfer->Reply();
  }
  WebReply Get(const std::string& path) { return Wait(SendWebRequest(nullptr, {.url = Url(path)})); }

  // Every request is kept; `answer` decides what comes back.
  HttpReply Answer(const HttpRequest& request) {
    {
      std::lock_guard lock(mutex);
      requests.push_back(request);
    }
    return answer(request);
  }

  TempFolder folder;
  std::mutex mutex;
  std::vector<HttpRequest> requests;
  HttpServer::Handler answer = [](const HttpRequest&) { return HttpReply{.body = "hello"}; };
  HttpServer server{[this](const HttpRequest& request) { return Answer(request); }};
};

}  // namespace

TEST_F(Web, EveryOutcomeHasItsResult) {
  answer = [this](const HttpRequest& request) -> HttpReply {
    if (request.path == "/cut") return {.body = "hello", .cutAfter = 3};
    if (request.path == "/empty") return {};
    if (request.path == "/silent") std::this_thread::sleep_for(std::chrono::milliseconds(2200));
    if (request.path == "/missing") return {.status = 404, .body = "none"};
    if (request.path == "/large") return {.body = std::string(2000, 'x')};
    if (request.path == "/slow") return {.body = Pattern(200), .bytesPerSecond = 50};
    if (request.path == "/packed") return {.body = "no gzip", .headers = {{"Content-Encoding", "gzip"}}};
    if (request.path == "/moved") return {.status = 302, .headers = {{"Location", Url("/new")}}};
    if (request.path == "/loop") return {.status = 302, .headers = {{"Location", "/loop"}}};
    if (request.path == "/file") return {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}};
    return {.body = request.path};
  };
  struct Case {
    std::string url;
    WebResult result;
    int status;
    std::string body;
  };
  std::vector<Case> cases{
      {Url("/a%20b"), WebResult::Ok, 200, "/a b"},           {Url("/empty"), WebResult::Ok, 200, ""},
      {Url("/moved"), WebResult::Ok, 200, "/new"},           {Url("/missing"), WebResult::Protocol, 404, "none"},
      {Url("/cut"), WebResult::Connection, 200, ""},         {Url("/slow"), WebResult::Connection, 200, ""},
      {Url("/large"), WebResult::TooLarge, 200, ""},         {Url("/packed"), WebResult::Data, 200, ""},
      {Url("/loop"), WebResult::Protocol, 302, ""},          {Url("/file"), WebResult::Protocol, 302, ""},
      {"file:///etc/hostname", WebResult::Protocol, 0, ""},  {"images/a.png", WebResult::Connection, 0, ""},
      {"http://127.0.0.1:1/", WebResult::Connection, 0, ""},
  };
  auto silent = SendWebRequest(nullptr, {.url = Url("/silent"), .file = folder / "file", .seconds = 1});
  std::vector<Transfer> transfers;  // all at once
  for (auto& one : cases) transfers.push_back(SendWebRequest(nullptr, {.url = one.url, .limit = 1000, .seconds = 0.7}));
  for (size_t i = 0; i < cases.size(); i++) {
    WebReply reply = Wait(transfers[i]);
    EXPECT_EQ(NameOf(reply.result), NameOf(cases[i].result)) << cases[i].url << ": " << reply.error;
    EXPECT_EQ(reply.status, cases[i].status) << cases[i].url;
    EXPECT_EQ(reply.body, cases[i].body) << cases[i].url;
  }
  EXPECT_EQ(Wait(silent).result, WebResult::Connection);
}

TEST_F(Web, ACopyOfTheProcessIsAnsweredToo) {
  hasThreads = false;
  const Transfer transfer = SendWebRequest(nullptr, {.url = Url("/")});
  RunPosted();
  hasThreads = true;
  EXPECT_EQ(transfer->Reply().body, "hello");
}

TEST_F(Web, SendsFormsAndHeaders) {
  std::vector<std::pair<std::string, std::string>> headers{{"X-Language", "Korean\r\nX-Evil: 1"}};
  std::vector<WebField> form{{"name", "a&b=ü"}, {"picture", "\x01\x02", "p.png"}};
  Wait(SendWebRequest(nullptr, {.url = Url("/form"), .headers = headers, .form = form}));
  Wait(SendWebRequest(nullptr, {.url = Url("/upload"), .form = form, .multipart = true}));
  ASSERT_EQ(requests.size(), 2u);
  EXPECT_EQ(requests[0].method, "POST");
  EXPECT_EQ(requests[0].body, "name=a%26b%3D%C3%BC&picture=%01%02");
  EXPECT_EQ(requests[0].headers["x-language"], "Korean");
  EXPECT_FALSE(requests[0].headers.contains("x-evil"));
  EXPECT_EQ(requests[1].parts["picture"].fileName, "p.png");
  EXPECT_EQ(requests[1].parts["name"].content, "a&b=ü");
}

TEST_F(Web, AFileAppearsWhenItIsWhole) {
  const std::string pack = Pattern(300000);
  answer = [&](const HttpRequest&) { return HttpReply{.body = pack, .bytesPerSecond = 1000000}; };
  WriteTestFile(folder / "pack", "old");
  int answers = 0;
  auto transfer = SendWebRequest(nullptr, {.url = Url("/"), .file = folder / "pack"}, [&](auto&) { answers++; });
  EXPECT_TRUE(Eventually([&] { return transfer->Received() > 30000; }));
  EXPECT_LT(transfer->Received(), int64_t(pack.size()));
  EXPECT_EQ(ReadTestFile(folder / "pack"), "old");

  auto second = Wait(SendWebRequest(nullptr, {.url = Url("/"), .file = folder / "pack"}));
  EXPECT_EQ(second.result, WebResult::Data) << "two downloads into one file";

  EXPECT_EQ(Wait(transfer).result, WebResult::Ok);
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(transfer->Received(), int64_t(pack.size()));
  EXPECT_TRUE(ReadTestFile(folder / "pack") == pack);
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.path), {}), 1);
}

TEST_F(Web, AnInterruptedDownloadGoesOnWhileTheServerHasTheSameVersion) {
  std::string pack = Pattern(300000);
  int64_t cutAfter = 100000;
  answer = [&](const HttpRequest&) { return HttpReply{.body = pack, .cutAfter = cutAfter}; };
  WebRequest request{.url = Url("/"), .file = folder / "pack"};

  EXPECT_EQ(Wait(SendWebRequest(nullptr, request)).result, WebResult::Connection);
  EXPECT_FALSE(fs::exists(folder / "pack"));
  EXPECT_EQ(Wait(SendWebRequest(nullptr, request)).result, WebResult::Connection);
  cutAfter = -1;
  auto transfer = SendWebRequest(nullptr, request);
  EXPECT_EQ(Wait(transfer).status, 206);
  EXPECT_EQ(requests[2].headers["range"], "bytes=200000-");
  EXPECT_EQ(transfer->Received(), int64_t(pack.size()));
  EXPECT_TRUE(ReadTestFile(folder / "pack") == pack);

  cutAfter = 100000;
  Wait(SendWebRequest(nullptr, request));
  answer = [&](const HttpRequest&) {  // a server that goes on at another place than was asked for
    return HttpReply{
        .status = 206, .body = pack.substr(50000), .headers = {{"Content-Range", "bytes 50000-299999/300000"}}};
  };
  EXPECT_NE(Wait(SendWebRequest(nullptr, request)).result, WebResult::Ok);

  answer = [&](const HttpRequest&) { return HttpReply{.body = pack, .cutAfter = cutAfter}; };
  Wait(SendWebRequest(nullptr, request));
  cutAfter = -1;
  pack[5]++;  // a new version: nothing of the old one may stay
  EXPECT_EQ(Wait(SendWebRequest(nullptr, request)).status, 200);
  EXPECT_TRUE(ReadTestFile(folder / "pack") == pack);
}

TEST_F(Web, TheServerSendsFilesOfItsFolderOnly) {
  answer = [&](const HttpRequest& request) { return FileReply(folder / "www", request); };
  const std::string pack = Pattern(200000);
  WriteTestFile(folder / "www/packs/a b", pack);
  WriteTestFile(folder / "secret", "x");
  EXPECT_TRUE(Get("/packs/a%20b?t=1").body == pack);
  auto part = Wait(SendWebRequest(nullptr, {.url = Url("/packs/a%20b"), .headers = {{"Range", "bytes=-7"}}}));
  EXPECT_EQ(part.body, pack.substr(pack.size() - 7));
  auto beyond = SendWebRequest(nullptr, {.url = Url("/packs/a%20b"), .headers = {{"Range", "bytes=200000-"}}});
  EXPECT_EQ(Wait(beyond).status, 416);
  EXPECT_THROW(HttpServer(answer, server.Port()), std::runtime_error) << "the port is taken";
  for (auto path : {"/packs", "/none", "/%2e%2e/secret", "//etc/hostname"}) EXPECT_EQ(Get(path).status, 404) << path;
}

TEST_F(Web, NobodyWaitsForThoseThatSayNothing) {
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(server.Port()))};
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  std::vector<int> silent;
  for (int i = 0; i < 200; i++) {
    silent.push_back(socket(AF_INET, SOCK_STREAM, 0));
    ASSERT_EQ(connect(silent.back(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  EXPECT_EQ(Wait(SendWebRequest(nullptr, {.url = Url("/"), .seconds = 5})).body, "hello");  // 64 threads: 6 s
  std::ranges::for_each(silent, close);
}

TEST_F(Web, TheServerEndsAlsoWhileSomebodyReadsSlowly) {
  auto large = [](const HttpRequest&) { return HttpReply{.body = std::string(50 << 20, 'x')}; };
  auto ending = std::make_optional<HttpServer>(large);
  const int reader = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(ending->Port()))};
  ASSERT_EQ(connect(reader, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  ASSERT_EQ(send(reader, "GET / HTTP/1.1\r\n\r\n", 18, 0), 18);
  std::atomic<int64_t> count = 0;
  std::jthread reading([&] {
    char bytes[64 << 10];
    for (ssize_t some; (some = recv(reader, bytes, sizeof bytes, 0)) > 0; count += some) usleep(10'000);
  });
  EXPECT_TRUE(Eventually([&] { return count > 0; }));
  ending.reset();
  EXPECT_LT(count, 25 << 20);
  shutdown(reader, SHUT_RDWR);
  reading.join();
  close(reader);
}

TEST_F(Web, AMissingFileLeavesTheOldOne) {
  answer = [](const HttpRequest&) { return HttpReply{.status = 404, .body = "no such file"}; };
  WriteTestFile(folder / "pack", "old");
  EXPECT_EQ(Wait(SendWebRequest(nullptr, {.url = Url("/"), .file = folder / "pack"})).result, WebResult::Protocol);
  EXPECT_EQ(ReadTestFile(folder / "pack"), "old");
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.path), {}), 1);
}

TEST_F(Web, AbortRemovesThePartAndSilencesTheHandler) {
  answer = [](const HttpRequest&) { return HttpReply{.body = Pattern(100000), .bytesPerSecond = 20000}; };
  auto never = [](auto&) { FAIL() << "called after an abort"; };
  auto transfer = SendWebRequest(nullptr, {.url = Url("/"), .file = folder / "pack"}, never);
  EXPECT_TRUE(Eventually([&] { return transfer->Received() > 0; }));
  EXPECT_FALSE(fs::is_empty(folder.path));
  transfer->Abort();
  EXPECT_EQ(transfer->Reply().result, WebResult::Aborted);
  EXPECT_TRUE(Eventually([&] { return fs::is_empty(folder.path); }));

  answer = [](const HttpRequest&) { return HttpReply{}; };
  auto late = SendWebRequest(nullptr, {.url = Url("/")}, never);
  EXPECT_TRUE(Eventually([&] { return std::lock_guard(mutex), requests.size() == 2; }));
  std::this_thread::sleep_for(std::chrono::milliseconds(20));  // the reply waits for the main thread by now
  late->Abort();
  RunPosted();
}

TEST_F(Web, WhatWasAbortedCanBeginAgainAtOnce) {
  const WebRequest request{.url = Url("/"), .file = folder / "pack"};
  for (int i = 0; i < 20; i++) {
    SendWebRequest(nullptr, request)->Abort();
    EXPECT_EQ(Wait(SendWebRequest(nullptr, request)).result, WebResult::Ok);
  }
}

TEST_F(Web, TheReplyComesAfterTheScreenIsGone) {
  Node* screen = Node::NewRoot("screen");
  bool wasAlive = true;
  auto transfer = SendWebRequest(screen, {.url = Url("/")}, [&, screen](auto&) { wasAlive = screen->Alive(); });
  screen->Destroy();
  FreeDestroyed();
  Wait(transfer);
  EXPECT_FALSE(wasAlive);
}

TEST(WebDeathTest, QuittingDoesNotWaitForAnswers) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  auto quit = [] {
    int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET};
    socklen_t size = sizeof address;
    listen(silent, 1);
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    SendWebRequest(nullptr, {.url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port))});
    SendWebRequest(nullptr, {.url = "http://no-such-host.invalid"});
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    std::exit(0);
  };
  auto start = std::chrono::steady_clock::now();
  EXPECT_EXIT(quit(), testing::ExitedWithCode(0), "");
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
}
