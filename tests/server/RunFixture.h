#pragma once
// For tests of what is played on the edge server. Monsters fall at a word, so that a whole run takes no time.
//
//   StartWithMaps(R"(<Map ID="20" Type="RAID_GOD" BossID="9"/>)");
//   Play(20);
//   Defeat(1);
//   EXPECT_TRUE(Run().HasWon());
#include "WorldFixture.h"
#include "core/ItemIDs.h"
#include "net/messages/rooms.pb.h"
#include "server/Players.h"
#include "server/edge/EdgeRoom.h"
#include "server/edge/Fight.h"
#include "server/edge/RoomRun.h"

struct RunFixture : WorldFixture {
  void StartWithMaps(const std::string& maps, std::map<std::string, std::string> tables = {}) {
    edge.reset();
    tables["Maps"] = R"(<Map ID="10000" Mode="1" Type="LOBBY"/>)" + maps;
    tables["Units"] += R"(<Unit ID="1"/> <Unit ID="9"/>)";
    tables["Items"] += R"(<Item ID="2" Type="TICKET"/> <Item ID="3"/>)";
    StartWithTables(tables);
    edge = EnterTown();
  }

  // Opens a room there, and plays when it may.
  int Play(int mapID, const std::string& wishes = "") {
    const auto request = Make<network::CreateRoom>(fmt::format("map_id: {} {}", mapID, wishes));
    const auto entered = edge->Ask<network::JoinRoom::Result>(request);
    if (entered.status() != StatusCode::SUCCESS) return entered.status();
    Run().Start();
    Room().Update(4);  // seconds
    EXPECT_TRUE(Run().IsPlaying());
    return StatusCode::SUCCESS;
  }
  EdgePlayer& Player() { return *servers->rooms.FindPlayer(Me().Player().id()); }
  EdgeRoom& Room() { return Player().Room(); }
  RoomRun& Run() { return *Room().run; }

  // The levels of those that fall
  std::vector<int> Defeat(int most) {
    std::vector<int> levels;
    for (; most > 0 && !Room().Monsters().empty(); most--) {
      EdgeUnit& next = *Room().Monsters()[0];
      levels.push_back(next.record->level());
      StrikeDown(Room(), Player().Unit(), next);
    }
    return levels;
  }

  void Pass(double seconds) {
    for (double end = DeviceTime() + seconds; DeviceTime() < end;) {
      AdvanceClock(0.05);
      servers->Turn();
    }
  }

  std::unique_ptr<Visitor> edge;
};
