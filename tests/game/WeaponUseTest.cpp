// What the game calls the better weapon is the better one in its fights.
#include "rules/WeaponUse.h"

#include "data/ResourceAchievement.h"
#include "engine/frame/DeviceClock.h"
#include "game/autoplay/Fighter.h"
#include "game/tour/Balance.h"
#include "game/tour/Raids.h"
#include "net/messages/items.pb.h"
#include "net/messages/players.pb.h"
#include "net/messages/units.pb.h"
#include "rules/WeaponGrowth.h"
#include "server/LocalServers.h"
#include "server/Players.h"
#include "server/Prepared.h"
#include "server/edge/RoomRun.h"
#include "server/edge/Stats.h"
#include "server/model/Items.h"
#include "tests/Playing.h"
#include "units/MyPlayerUnit.h"
#include "world/Room.h"

namespace {

constexpr int pinwheel = 10201, sling = 1700011, stormStar = 10202, bambooShoot = 1700032, inkBrush = 1700031;
constexpr int drumFestival = 2700041;

void TakeInHand(size_t slot, int dataID) {
  Give(MyAccount(), dataID);
  MyAccount().Player().mutable_game()->mutable_equip_items()->at(int(slot)) = *MyAccount().FindItemByDataID(dataID);
  MyAccount().Tell();
}

constexpr int64_t endless = 1'000'000'000;

class WeaponInUse : public testing::TestWithParam<int> {};

void MakeEndless(EdgeUnit& unit) {
  unit.record->set_max_hp(endless);
  unit.record->set_hp(endless);
}

TEST_P(WeaponInUse, DealsWhatItsPowerSays) {
  constexpr double seconds = 30;
  Session game({.as = "beginner"});
  for (network::TItem& slot : *MyAccount().Player().mutable_game()->mutable_equip_items()) slot.Clear();
  TakeInHand(0, GetParam());
  Arrive({drumFestival});
  EdgeRoom& room = MyServerRoom();
  room.run->Start();
  WaitFor("the boss", [&] { return room.run->bossID != 0; }, 60);
  EdgeUnit& boss = *room.Find(room.run->bossID);
  MakeEndless(boss);
  const double defence = GlobalConstants::GetDefensePercent(boss.Stat(UnitStat::DEFENSE)) / 100,
               end = DeviceTime() + seconds;
  int64_t left = endless;
  auto isOver = [&] {
    if (const EdgeUnit* one = room.Find(room.run->bossID)) left = one->record->hp();
    MakeEndless(*room.Players()[0]->unit);  // whose stats are worked out anew now and then
    return DeviceTime() >= end;
  };
  Fight("its end", isOver, 2 * seconds, Fighter::Watches);
  const network::TItem& weapon = MyAccount().Player().game().equip_items(0);
  constexpr double powerOfDamage = 0.06;  // that is dealt in a minute
  std::vector<float> stats = StatsOf(MyAccount());
  for (UnitStat ofDefence : {UnitStat::HP, UnitStat::DEFENSE}) stats[size_t(ofDefence)] = 0;
  const double foretold = PowerOf(stats, {&weapon}) / powerOfDamage / 60 * seconds * (1 - defence);
  EXPECT_NEAR(double(endless - left) / foretold, 1, 0.35);
}
INSTANTIATE_TEST_SUITE_P(Some, WeaponInUse, testing::Values(pinwheel, sling, stormStar, bambooShoot, inkBrush));

struct Raid {
  float power;
  double bossLeft;  // its share of health at the end
};

Raid FightWith(int firstWeapon) {
  Session game({.as = "beginner"});
  TakeInHand(0, firstWeapon);
  Arrive({drumFestival});
  EdgeRoom& room = MyServerRoom();
  room.run->Start();
  WaitFor("the boss", [&] { return room.run->bossID != 0; }, 60);
  Raid raid{PowerOf(MyAccount()), 1};
  auto isOver = [&] {
    const EdgeUnit* boss = room.Find(room.run->bossID);
    if (boss) raid.bossLeft = Ratio(double(boss->record->hp()), boss->record->max_hp());
    return Room::Get()->State() > RoomState::PLAYING || MyPlayerUnit::Get()->IsDead();
  };
  Fight("the end", isOver, 200);
  if (room.run->HasWon()) raid.bossLeft = 0;
  return raid;
}

TEST(Power, ForetellsWithWhichWeaponARaidGoesBetter) {
  const Raid pinwheels = FightWith(pinwheel), shoots = FightWith(bambooShoot);
  EXPECT_GT(pinwheels.power, shoots.power);
  EXPECT_LT(pinwheels.bossLeft, shoots.bossLeft);
}

TEST(Power, RisesWithThePrizeOfTheFirstChapterInThePlaceOfWhatEverybodyBeginsWith) {
  constexpr int lightsForTheBridge = 1000;
  Session game({.as = "beginner"});
  const float before = PowerOf(MyAccount());
  ASSERT_EQ(MyAccount().Player().game().equip_items(0).data_id(), pinwheel);
  TakeInHand(0, ResourceAchievement::Get(lightsForTheBridge)->addItems[0].id);
  EXPECT_GT(PowerOf(MyAccount()), before * 1.1f);
}

}  // namespace
