// Some rows of docs/balance.md: fields and bosses for each of the players who come there, fought anew.
#include "game/tour/Balance.h"

#include <fmt/format.h>

#include <fstream>

#include "game/autoplay/SocialSteps.h"
#include "game/tour/Hours.h"
#include "game/tour/Hunts.h"
#include "game/tour/Maps.h"
#include "game/tour/Raids.h"
#include "tests/Playing.h"

class Balance : public testing::TestWithParam<int> {};

class BalanceOfModes : public Balance {};  // a process of its own

void ExpectBalance(const Bout& bout) {
  const Fought watching = Watch(bout), playing = PlayWell(bout);
  EXPECT_EQ(Imbalance(bout, watching, playing), "")
      << "watching " << watching.seconds << " s, playing " << playing.seconds << " s";
}
TEST_P(Balance, AFightAsksForThePlayer) { ExpectBalance({GetParam()}); }
TEST_P(BalanceOfModes, AFightAsksForThePlayer) { ExpectBalance({GetParam()}); }
TEST(BalanceOfDuels, AResidentIsARival) {
  ExpectBalance({.mapID = duelYard, .hero = Hero::SETTLED, .level = 60});
  ExpectBalance({.mapID = duelYard, .hero = Hero::PLAIN, .level = 22});
}

constexpr int keeperOfHours = 2001052, frostback = 2000123, abyssOfInk = 2100101, whiteSaddle = 2000122,
              inkwellsWrath = 2001073, lastOfRealm = 2100513;
INSTANTIATE_TEST_SUITE_P(Some, Balance, testing::Values(reedBank, whiteSaddle, kilnLord, keeperOfHours));
INSTANTIATE_TEST_SUITE_P(Some, BalanceOfModes, testing::Values(frostback, abyssOfInk, inkwellsWrath, lastOfRealm));

TEST(BalanceInOneProgram, AFightIsTheSameAfterOthers) {
  auto fight = [](int mapID) {
    const Fought fought = PlayWell({mapID});
    return std::tuple(fought.hasWon, fought.seconds, fought.health);
  };
  const auto first = fight(kilnLord);
  fight(keeperOfHours);
  EXPECT_EQ(fight(kilnLord), first);
}

std::string BalanceTable() {
  std::ifstream file("docs/balance.md");
  return {std::istreambuf_iterator<char>(file), {}};
}

TEST(BalanceTable, LeadsOnFromFieldToField) {
  EXPECT_NE(BalanceTable().find(huntsHeading), std::string::npos);
  EXPECT_EQ(StepsBack(BalanceTable()), std::vector<std::string>());
}

TEST(BalanceTable, HasEveryFight) {
  Session game;
  const std::string table = BalanceTable();
  for (const Bout& bout : Bouts()) {
    EXPECT_NE(table.find(fmt::format("\n| {} |", KeyOf(bout))), table.npos) << KeyOf(bout) << ": ./play balance";
  }
}

// Two commands write it, each its own part.
TEST(BalanceTable, HasWhatAnHourBrings) {
  const std::string hours = HoursIn(BalanceTable());
  for (int level : {5, 15, 30, 45, 60})
    EXPECT_NE(hours.find(fmt::format("\n## At level {}\n", level)), hours.npos) << "./play hours";
  EXPECT_EQ(BalanceTable().find("\n>>>>>>>"), std::string::npos) << "left by a merge";
}
