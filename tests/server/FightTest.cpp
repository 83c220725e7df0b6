// What a hit takes, and what a defeat gives.
#include "RunFixture.h"
#include "data/GameData.h"
#include "data/ResourceSkill.h"
#include "data/ResourceUnit.h"
#include "net/messages/field.pb.h"
#include "net/messages/items.pb.h"
#include "net/messages/items/growth.pb.h"
#include "net/messages/items/using.pb.h"
#include "net/messages/progress.pb.h"
#include "net/messages/units.pb.h"
#include "server/edge/Buffs.h"
#include "server/edge/Respawn.h"
#include "server/edge/Weapons.h"
#include "server/model/model.pb.h"

using namespace network;

namespace {

using Fights = RunFixture;

TEST_F(Fights, AHitGoesByCriticalsDefenceAndAdaptiveForce) {
  StartWithMaps(R"(<Map ID="20" Type="MISSION" FieldAdaptiveForce="100" MonsterID="1"/>)",
                {{"Items", R"(<Item ID="-29" Param1="100,1,3" Param2="100,1,0.5" Param3="1"/>)"}});
  Play(20);
  constexpr float attack = 1000;
  const struct {
    float criticalPercent, criticalDamage, defense, adaptiveForce, share;
  } cases[] = {{0, 200, 0, 100, 1}, {100, 200, 0, 100, 3}, {0, 0, 300, 100, 0.25f}, {0, 0, 0, 0, 0.5f}};
  for (auto [criticalPercent, criticalDamage, defense, adaptiveForce, share] : cases) {
    EdgeUnit &me = Player().Unit(), &monster = *Room().Monsters()[0];
    me.stats[size_t(UnitStat::ATTACK)] = attack;
    me.stats[size_t(UnitStat::CRITICAL_PERCENT)] = criticalPercent;
    me.stats[size_t(UnitStat::CRITICAL_DAMAGE_PERCENT)] = criticalDamage;
    me.stats[size_t(UnitStat::ADAPTIVE_FORCE)] = adaptiveForce;
    monster.stats[size_t(UnitStat::DEFENSE)] = defense;
    monster.record->set_hp(10'000);
    Strike(Room(), me, monster, 0, nullptr);
    EXPECT_NEAR(10'000 - monster.record->hp(), attack * share, 0.11f * attack * share) << share;
  }
}

TEST_F(Fights, AnElementMakesItsOwnSkillsStrongerAndSlayersHitBossesHarder) {
  StartWithMaps(R"(<Map ID="20" Type="MISSION" MonsterID="7"/>)",
                {{"Skills", R"(<Skill ID="5" Tags="ELEMENT_FIRE" Param1="100"/>
          <Skill ID="6" Tags="ELEMENT_WATER" Param1="100"/>)"},
                 {"Units", R"(<Unit ID="7" Tags="BOSS"/>)"}});
  Play(20);
  EdgeUnit &me = Player().Unit(), &boss = *Room().Monsters()[0];
  me.stats[size_t(UnitStat::ATTACK)] = me.stats[size_t(UnitStat::ELEMENT_FIRE)] = 1000;
  me.stats[size_t(UnitStat::CRITICAL_PERCENT)] = boss.stats[size_t(UnitStat::DEFENSE)] = 0;
  const struct {
    int skill;
    float bossPercent, damage;
  } cases[] = {{6, 0, 1000}, {5, 0, 2000}, {6, 50, 1500}};
  for (auto [skill, bossPercent, damage] : cases) {
    me.stats[size_t(UnitStat::ADDITIONAL_BOSS_DAMAGE_PERCENT)] = bossPercent;
    boss.record->set_hp(10'000);
    Strike(Room(), me, boss, skill, nullptr);
    EXPECT_NEAR(10'000 - boss.record->hp(), damage, 0.11f * damage) << skill;
  }
}

TEST_F(Fights, BuffsPileUpAndWeaponsCountWithTheirLevel) {
  constexpr int song = 3, sling = 4;
  StartWithMaps("",
                {{"Buffs", R"(<Buff ID="3" Time="9" ClientMaxStack="2"/>)"},
                 {"GameData", R"(<Dict Key="BuffStats_3"> <Item Key="ATTACK">100</Item> </Dict>)"},
                 {"Items", R"(<Item ID="4" Type="WEAPON"> <EquipAddStat Key="ATTACK">10,50</EquipAddStat> </Item>)"}});
  EdgeUnit& me = Player().Unit();
  const float before = me.Stat(UnitStat::ATTACK);
  TItem weapon = GiftOf(sling);
  for (auto [level, more] : {std::pair(1, 10), {2, 50}}) {
    weapon.set_level(level);
    EXPECT_EQ(me.Stat(UnitStat::ATTACK, &weapon), before + float(more));
  }
  for (int more : {100, 200, 200}) {
    AddBuff(Room(), me, song);
    EXPECT_EQ(me.Stat(UnitStat::ATTACK), before + float(more));
  }
}

TEST_F(Fights, ARenewedBuffLastsAnew) {
  StartWithMaps("", {{"Buffs", R"(<Buff ID="3" Time="9"/>)"}});
  EdgeUnit& me = Player().Unit();
  auto pass = [&](int seconds) {
    StopClock(DeviceTime() + seconds);
    Room().Update(float(seconds));
    return me.record->buffs().buffs_size();
  };
  AddBuff(Room(), me, 3);
  EXPECT_EQ(pass(5), 1);
  AddBuff(Room(), me, 3);
  EXPECT_EQ(pass(5), 1);
  EXPECT_EQ(pass(5), 0);
}

TEST_F(Fights, BuffsGoAlongToTheNextPlaceButNotIntoAGameAndEndWithAFall) {
  StartWithMaps(R"(<Map ID="20" Mode="1" Type="DUNGEON"/> <Map ID="21" Type="MISSION" MonsterID="1"/>)",
                {{"Buffs", R"(<Buff ID="3" Time="9"/>)"},
                 {"GameData", R"(<Dict Key="BuffStats_3"> <Item Key="MOVE_SPEED_PERCENT">-100</Item> </Dict>)"}});
  auto count = [this] { return Player().Unit().record->buffs().buffs_size(); };
  AddBuff(Room(), Player().Unit(), 3);
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EXPECT_EQ(count(), 1);
  EXPECT_EQ(Player().Unit().record->move_speed(), 0);
  StrikeDown(Room(), Player().Unit(), Player().Unit());
  ReviveAtEntrance(Player());
  EXPECT_EQ(count(), 0);
  EXPECT_GT(Player().Unit().record->move_speed(), 0);
  AddBuff(Room(), Player().Unit(), 3);
  Play(21);
  EXPECT_EQ(count(), 0);
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  EXPECT_EQ(count(), 1) << "the game was left at once";
  edge = EnterTown();
  EXPECT_EQ(count(), 1) << "the line was lost";
}

TEST_F(Fights, ASkillCostsItsManaWithoutWhatItsWeaponSaves) {
  constexpr int sling = 4;
  StartWithMaps("", {{"Skills", R"(<Skill ID="5" MPCost="50" DefaultItemID="4"/>)"},
                     {"Items", R"(<Item ID="4" Type="WEAPON" ShurikenOptionMPCostDelta="-10,-20"/>)"}});
  Give(Me(), sling);
  for (auto [level, cost] : {std::pair(0, 50), {2, 30}}) {
    RecordOf(Me(), sling).mutable_option()->mutable_shuriken_option()->set_mp_cost(level);
    const int64_t before = Player().Unit().record->mp();
    edge->Send(Make<PackedUnitPackets>("unit_shot_skills { data_skill_id: 5 }"));
    edge->Next([](auto&) { return false; }, 0.1);
    EXPECT_NEAR(Player().Unit().record->mp(), before - cost, 8) << "some of it comes back each second";
  }
}

TEST_F(Fights, FractionsOfManaComeBackToo) {
  StartWithMaps("");
  EdgeUnit& unit = Player().Unit();
  unit.stats[size_t(UnitStat::MP_REGEN)] = 1.2f;
  unit.record->set_mp(0);
  for (int second = 0; second < 50; second++) Room().Update(1);
  EXPECT_NEAR(unit.record->mp(), 60, 1);
}

TEST_F(Fights, OnlyWhatABagLacksRoomForIsSaidToFillIt) {
  constexpr int tama = 4, sword = 5;
  StartWithMaps(R"(<Map ID="20" Type="MISSION" MonsterID="7"/>)",
                {{"Units", R"(<Unit ID="7"> <DropAddItem ID="4"/> <DropAddItem ID="5"/> </Unit>)"},
                 {"Items", R"(<Item ID="4" Tags="UNSTACKABLE_ITEM" MaxCount="2"/>
                              <Item ID="5" Tags="UNSTACKABLE_ITEM,INVENTORY_ITEM"/>)"}});
  Play(20);
  Give(Me(), tama, 2);
  for (bool isBagFull : {false, true}) {
    if (isBagFull) Give(Me(), sword, 200);
    Defeat(1);
    EXPECT_EQ(edge->Await<ShowGotItems>().inventory_full(), isBagFull);
    EXPECT_EQ(Count(tama), 2);
  }
}

TEST_F(Fights, ADefeatPaysMoreWithEachBonus) {
  constexpr int drop = 4, ofFocus = 5;
  StartWithMaps(R"(<Map ID="20" Type="MISSION" MonsterID="7"/>)",
                {{"Units", R"(<Unit ID="7" Bounty="1000" RewardEXP="10"> <DropAddItem ID="4" ProbPercent="25"/>
          <DropAddItem ID="5" Focus="true"/> </Unit>)"},
                 {"Items", R"(<Item ID="4"/> <Item ID="5"/>)"}});
  const struct {
    UnitStat bonus;
    int64_t leastCoins, mostCoins, exp;
  } cases[] = {{UnitStat::HP, 800, 1200, 10},
               {UnitStat::GOLD_PERCENT, 3200, 4800, 10},
               {UnitStat::EXP_PERCENT, 800, 1200, 40},
               {UnitStat::ITEM_DROP_PERCENT, 800, 1200, 10}};
  for (auto [bonus, leastCoins, mostCoins, exp] : cases) {
    SCOPED_TRACE(int(bonus));
    Play(20);
    const int64_t coins = Count(ItemIDs::COIN), experience = Me().Player().private_().exp(), drops = Count(drop);
    for (int i = 0; i < 6; i++) {
      Player().Unit().stats[size_t(bonus)] += 300;
      Defeat(1);
    }
    const int64_t earned = (Count(ItemIDs::COIN) - coins) / 6;
    EXPECT_TRUE(earned >= leastCoins && earned <= mostCoins) << earned;
    EXPECT_EQ(Me().Player().private_().exp() - experience, 6 * exp);
    EXPECT_EQ(Count(drop) - drops == 6, bonus == UnitStat::ITEM_DROP_PERCENT);
  }
  EXPECT_EQ(Count(ofFocus), 0);
  Play(20);
  Me().Player().mutable_game()->set_focus_hunt_timer_started_at(uint32_t(wednesday));
  Defeat(1);
  EXPECT_EQ(Count(ofFocus), 1);
}

TEST_F(Fights, ADefeatIsSharedByAllWhoHaveHit) {
  StartWithMaps(
      R"(<Map ID="20" Mode="1" Type="DUNGEON" MonsterID="7" PartyRewardMainPercent="100,60" PartyRewardSubPercent="0,30"/>)",
      {{"Units", R"(<Unit ID="7" RewardEXP="100"/>)"}});
  Account& other = servers->accounts.Create("other", 1);
  auto othersEdge = EnterTown("other");
  for (Visitor* one : {edge.get(), othersEdge.get()}) one->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  Strike(Room(), servers->rooms.FindPlayer(other.Player().id())->Unit(), *Room().Monsters()[0], 0, nullptr);
  Defeat(1);
  EXPECT_EQ(std::pair(Me().Player().private_().exp(), other.Player().private_().exp()), std::pair(60L, 30L));
}

TEST_F(Fights, WhoeverHuntsHasMonstersAroundAndEarnsAtThePaceOfTheFieldAloneOrWithOthers) {
  constexpr int reedBank = 10101;
  constexpr float sight = 10;
  StartWithContent();
  edge = EnterTown();
  const auto join = Make<JoinRoom>(fmt::format("map_id: {}", reedBank));
  const int64_t friendID = servers->accounts.Create("friend", 1).Player().id();
  auto friendsEdge = EnterTown("friend");
  for (Visitor* one : {edge.get(), friendsEdge.get()}) one->Ask<JoinRoom::Result>(join);
  Player().Unit().position = {0, -10};
  Room().Update(5);
  const double pace = GameData::Get().GetFloatArray("Hunting_10101")[0];
  double earned[2];
  for (bool friendHitsAll : {false, true}) {
    const int64_t before = Count(ItemIDs::COIN);
    int64_t carried = 0;
    for (int second = 0; second < 120; second++) {
      if (second % 2 == 0) {  // coming anew brings nothing
        edge->Ask<JoinRoom::Result>(join);
        Player().Unit().position = {0, -10};
      }
      std::vector<EdgeUnit*> around = Room().Monsters();
      std::erase_if(around, [&](auto* one) { return Distance(one->position, Player().Unit().position) > sight; });
      ASSERT_GE(around.size(), 3) << second;
      carried += ResourceUnit::Get(around[0]->record->data_id())->bounty;
      if (friendHitsAll) around[0]->hitBy.insert(friendID);
      StrikeDown(Room(), Player().Unit(), *around[0]);
      Room().Update(1);
      AdvanceClock(1);
    }
    earned[friendHitsAll] = double(Count(ItemIDs::COIN) - before) / double(carried);
  }
  EXPECT_NEAR(earned[0], pace / 60, 0.2) << "with one defeat a second";
  EXPECT_NEAR(earned[1], earned[0], 0.05);
}

TEST_F(Fights, AMonsterThatFindsNoWayHomeCanStillBeDefeated) {
  constexpr int reedBank = 10101;
  StartWithContent();
  edge = EnterTown();
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>(fmt::format("map_id: {}", reedBank)));
  EdgeUnit& monster = *Room().Monsters()[0];
  monster.nature.home = monster.position + Vec2{0, 30};
  monster.record->set_move_speed(0);
  monster.velocity = {};
  Room().Update(3);
  Player().Unit().position = monster.position + Vec2{3, 0};
  Strike(Room(), Player().Unit(), monster, 0, nullptr);
  Room().Update(1);
  EXPECT_LT(monster.record->hp(), monster.record->max_hp());
}

TEST_F(Fights, AWeaponIsAsSharpAndStrongAsItIsOwned) {
  constexpr int sling = 4, blow = 5;
  StartWithMaps("", {{"Skills", R"(<Skill ID="5"/>)"},
                     {"Items", R"(<Item ID="4" Type="WEAPON" ShurikenOptionPenetrationIgnoreDefenseDelta="20,50">
                         <EquipAddStat Key="ATTACK">10,50</EquipAddStat> </Item>)"}});
  Give(Me(), sling);
  TItem sharp = RecordOf(Me(), sling);
  sharp.mutable_option()->mutable_shuriken_option()->set_penetration_cnt(2);
  EXPECT_FLOAT_EQ(ForceOf(&sharp, ResourceSkill::Get(blow)).defense, 0.5f);
  const auto power = edge->Ask<GetWeaponPower::Result>(
      Make<GetWeaponPower>("old_weapons { data_id: 4 level: 1 } new_weapons { data_id: 4 level: 2 }"));
  EXPECT_EQ(power.old_power(), power.new_power()) << "whatever a client says of it";
}

TEST_F(Fights, SomeMonstersHaveAnotherLife) {
  StartWithMaps(R"(<Map ID="20" Type="RAID_GOD" BossID="7"/>)", {{"Units", R"(<Unit ID="7" ExtraHP="1"/>)"}});
  Play(20);
  Defeat(1);
  EXPECT_TRUE(Run().IsPlaying());
  Defeat(1);
  EXPECT_TRUE(Run().HasWon());
}

TEST_F(Fights, APotionHealsByItsRowOnceItWasPaidFor) {
  constexpr int tonic = 4;
  StartWithMaps("", {{"Items", R"(<Item ID="4" Type="POTION" AddHP="10" MaxHPPercentAddHP="50"/>)"}});
  Give(Me(), tonic, 2);
  TUnit& unit = *Player().Unit().record;
  for (bool isForged : {true, false}) {
    const std::string proof = Ask<UseCashItem>("item_data_id: 4 cnt: 1 request_hash: true").hash();
    unit.set_hp(1);
    edge->Send(Make<UseEdgeCashItem>(fmt::format("data_id: 4 hash: '{}'", isForged ? "forged" : proof)));
    edge->Next([](auto&) { return false; }, 0.1);
    EXPECT_NEAR(unit.hp(), isForged ? 1 : 11 + unit.max_hp() / 2, 4) << "a little comes back by itself";
  }
  Restart();
  edge = EnterTown();
  EXPECT_EQ(Count(tonic), 1) << "what had no effect comes back with the line, also to new servers";
}

TEST_F(Fights, APotionHealsOnceAndWhoFallsMeanwhileKeepsIt) {
  constexpr int tonic = 4;
  StartWithMaps("", {{"Items", R"(<Item ID="4" Type="POTION" AddHP="40"/>)"}});
  Give(Me(), tonic, 2);
  TUnit& unit = *Player().Unit().record;
  auto pay = [&] { return Ask<UseCashItem>("item_data_id: 4 cnt: 1 request_hash: true").hash(); };
  auto drink = [&](const std::string& proof) {
    edge->Send(Make<UseEdgeCashItem>(fmt::format("data_id: 4 hash: '{}'", proof)));
    edge->Next([](auto&) { return false; }, 0.1);
  };
  const std::string proof = pay();
  for (int healed : {40, 0}) {
    unit.set_hp(1);
    drink(proof);
    EXPECT_NEAR(unit.hp(), 1 + healed, 4);
  }
  const std::string tooLate = pay();
  EXPECT_EQ(Count(tonic), 0);
  unit.set_dead(true);
  for (int time = 0; time < 2; time++) drink(tooLate);
  EXPECT_EQ(Count(tonic), 1);
}

TEST_F(Fights, FocusLastsSoManyMinutesADayOnMostFields) {
  constexpr int pass = 4, focus = ItemIDs::FOCUS_HUNT_TIME_HISTORY;
  StartWithMaps(
      R"(<Map ID="20" Type="DUNGEON"/> <Map ID="21" Type="DUNGEON" Tags="NO_FOCUS_HUNT"/>)",
      {{"Items", R"(<Item ID="-35" Minutes="10"/> <Item ID="4" Tags="BONUS_FOCUS_HUNT_MINUTES" Minutes="5"/>)"}});
  auto toggle = [&](double time) {
    StopClock(time);
    edge->Send(Make<UseEdgeCashItem>(fmt::format("data_id: {}", focus)));
    edge->Next([](auto&) { return false; }, 0.1);
    return Me().Player().game().focus_hunt_timer_started_at() != 0;
  };
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 21"));
  EXPECT_FALSE(toggle(wednesday));
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  const struct {
    double time;
    int secondsLeft;
  } hunts[] = {{wednesday, 500}, {wednesday + 200, 400 + 300}, {wednesday + day, 800}};
  for (auto [time, secondsLeft] : hunts) {
    EXPECT_TRUE(toggle(time));
    EXPECT_FALSE(toggle(time + 100));
    EXPECT_NEAR(RecordOf(Me(), focus).param1(), secondsLeft, 1);
    if (time != wednesday) continue;
    Give(Me(), pass);
    StopClock(time + 101);
    servers->Turn();
    EXPECT_NEAR(RecordOf(Me(), focus).param1(), secondsLeft + 300, 1) << "at once";
  }
}

TEST_F(Fights, SomeMapsTakeNoTicketToGetUpAgain) {
  StartWithMaps(R"(<Map ID="20" Type="DUNGEON"/> <Map ID="21" Type="DUNGEON" Tags="NO_RESPAWN_TICKET"/>)",
                {{"Items", R"(<Item ID="160002"/>)"}});  // of which everybody begins with three
  for (auto [mapID, tickets] : {std::pair(21, 3), {20, 2}}) {
    edge->Ask<JoinRoom::Result>(Make<JoinRoom>(fmt::format("map_id: {}", mapID)));
    Player().Unit().record->set_dead(true);
    edge->Ask<RespawnNow::Result>(Make<RespawnNow>("use_ticket: true"));
    EXPECT_EQ(Count(ItemIDs::TICKET_REVIVE), tickets);
  }
}

TEST_F(Fights, TicketsThatCostAnAdvertWaitUntilTheBagHasRoom) {
  StartWithMaps(R"(<Map ID="20" Type="DUNGEON"/>)", {{"Items", R"(
      <Item ID="-6" Param1="0"/> <Item ID="160002" Type="TICKET" Tags="INVENTORY_ITEM" Param1="1"/>)"}});
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  const int mails = Me().Kept<TMailbox>().mails_size();
  Player().Unit().record->set_dead(true);
  edge->Ask<RespawnNow::Result>(Make<RespawnNow>(""));
  EXPECT_FALSE(Player().Unit().record->dead());
  EXPECT_EQ(Me().Kept<TMailbox>().mails_size(), mails);
}

TEST_F(Fights, WhoFallsAgainWaitsTheWholeTimeAgain) {
  StartWithMaps(R"(<Map ID="20" Type="DUNGEON"/>)", {{"Items", R"(<Item ID="160002"/>)"}});
  edge->Ask<JoinRoom::Result>(Make<JoinRoom>("map_id: 20"));
  auto pass = [this](double seconds) {
    AdvanceClock(seconds);
    Room().Update(seconds);
  };
  auto fall = [this] {
    Player().Unit().record->set_dead(true);
    AwaitRespawn(Player());
  };
  fall();
  pass(20);
  edge->Ask<RespawnNow::Result>(Make<RespawnNow>("use_ticket: true"));
  fall();
  pass(20);
  EXPECT_TRUE(Player().Unit().record->dead());
  pass(11);
  EXPECT_FALSE(Player().Unit().record->dead());
}

}  // namespace
