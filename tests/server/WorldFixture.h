#pragma once
// For tests of the servers: TablesFixture has the rows that a test needs, or the game's own tables; WorldFixture has a
// player who is signed in, too.
#include <fmt/format.h>
#include <google/protobuf/text_format.h>

#include <optional>

#include "../engine/TestTools.h"
#include "Visitor.h"
#include "engine/files/Content.h"
#include "net/messages/account.pb.h"
#include "server/Tables.h"
#include "server/model/Items.h"

struct TablesFixture : testing::Test {
  ~TablesFixture() override { LoadRows({}); }

  // By the tables' names; the others are empty.
  void LoadRows(std::map<std::string, std::string> tables) {
    for (std::string name :
         {"GameData", "Maps", "Units", "Items", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos"}) {
      WriteTestFile(folder / "tables" / (name + ".xml"), "<All>" + tables[name] + "</All>");
    }
    SetContentFolder(folder.path);
    LoadTables();
  }
  void LoadContent() {
    SetContentFolder("build/content");
    LoadTables();
  }

  TempFolder folder;
};

struct WorldFixture : TablesFixture {
  static constexpr double day = 86'400, wednesday = 1'750'248'000;  // noon of 18 June 2025

  WorldFixture() { StopClock(wednesday); }
  ~WorldFixture() override { Stop(); }

  void StartWith(const std::string& items, const std::string& achievements = "") {
    StartWithTables({{"Items", items}, {"Achievements", achievements}});
  }
  void StartWithTables(const std::map<std::string, std::string>& rows) {
    LoadRows(rows);
    Restart();
  }
  void StartWithContent() {
    LoadContent();
    Restart();
  }
  void Restart(const std::string& language = "English") {
    Stop();
    servers.emplace(ServerOptions{.folder = folder.path, .seed = 7});
    world.emplace(*servers, servers->options.worldPort);
    network::Login request;
    request.set_sns_id("somebody");
    request.set_language(language);
    login = world->Ask<network::LoginResult>(request);
    account = servers->accounts.Find(login.player().id());
  }

  // Into town, as the one who is signed in or somebody else
  std::unique_ptr<Visitor> EnterTown(const std::string& secret = "") {
    auto edge = std::make_unique<Visitor>(*servers, servers->options.edgePort);
    const std::string& own = secret.empty() ? login.sns_id() : secret;
    edge->Ask<network::LoginEdge::Result>(Make<network::LoginEdge>(fmt::format("sns_id: '{}' chain_id: 1", own)));
    return edge;
  }

  // A request in the text form of its message: Ask<network::BuyCashItem>("item_id: {} cnt: 3", id)
  template <class Request, class... Arguments>
  typename Request::Result Ask(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
    return world->Ask<typename Request::Result>(
        Make<Request>(fmt::format(format, std::forward<Arguments>(arguments)...)));
  }
  template <class Message>
  static Message Make(const std::string& text) {
    Message message;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
    return message;
  }

  Account& Me() { return *account; }
  int64_t Count(int dataID) { return CountOf(Me(), dataID); }
  int64_t GivePiece(int dataID) { return Give(Me(), dataID)[0].id(); }

  std::optional<LocalServers> servers;
  std::optional<Visitor> world;
  network::LoginResult login;

 private:
  void Stop() {
    world.reset();
    servers.reset();
  }

  Account* account = nullptr;
};
