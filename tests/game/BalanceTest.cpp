// Some rows of docs/balance.md: a field and bosses of several levels, fought anew.
#include "game/tour/Balance.h"

#include <fmt/format.h>

#include <fstream>

#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "tests/Playing.h"

class Balance : public testing::TestWithParam<int> {};

TEST_P(Balance, AFightAsksForThePlayer) {
  const Fought watching = FightOn(GetParam(), Fighter::Watches), playing = FightOn(GetParam(), Fighter::PlaysWell);
  EXPECT_EQ(Imbalance(GetParam(), watching, playing), "")
      << "watching " << watching.seconds << " s, playing " << playing.seconds << " s";
}

constexpr int keeperOfHours = 2001052, frostback = 2000123;
INSTANTIATE_TEST_SUITE_P(Some, Balance, testing::Values(reedBank, blossomPath, kilnLord, keeperOfHours, frostback));

TEST(BalanceTable, HasEveryFight) {
  Session game;
  std::ifstream file("docs/balance.md");
  const std::string table((std::istreambuf_iterator<char>(file)), {});
  for (int mapID : BalancedMaps()) {
    EXPECT_NE(table.find(fmt::format("\n| {} |", mapID)), table.npos) << mapID << ": ./play balance";
  }
}
