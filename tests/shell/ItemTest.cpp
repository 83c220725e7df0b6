/*
 * Checks the texts and numbers that the shell derives from items: option lines, level limits,
 * merging, time left and explained stats. One small set of tables is loaded for the whole suite,
 * and the expected values follow from its numbers, so changing a table entry can break several
 * tests. The tests build network items that refer to those tables by ID and pass them to the
 * functions. Some results also depend on the global world clock and the current map, which a test
 * sets first.
 */
#include "ShellTest.h"
#include "core/ItemIDs.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "shell/items/ItemOptions.h"
#include "shell/items/ItemTexts.h"

namespace {

// Item 1 is the gear with main options, and its ParentOption names item 2, which holds the prefix,
// sub and element groups. Item 5 is an orb, and item 1000 holds the stat explanations.
struct ItemTest : ShellTest {
  static void SetUpTestSuite() {
    LoadTables({{"Items", R"(
        <Item ID="1"><Name>Windmill</Name><Type>GEAR</Type><MaxLevel>5</MaxLevel><ExtendedMaxLevel>8</ExtendedMaxLevel>
          <ParentOption>2</ParentOption><AddStat Key="ATTACK" Increment="3">12.34</AddStat>
          <AddStat Key="ATTACK_INTERVAL">0.15</AddStat><AddStat Key="HP" Group="2">5</AddStat>
          <RequiredEXPList>100,0</RequiredEXPList><LevelUpPrice>50</LevelUpPrice>
          <LevelUpItemID>3</LevelUpItemID><LevelUpCount>2</LevelUpCount></Item>
        <Item ID="2">
          <WeaponPrefixOptionGroup ID="1"><Prefix>Swift</Prefix><AddStat Key="HP">7</AddStat></WeaponPrefixOptionGroup>
          <WeaponOptionGroup ID="1" MaxLevel="9"><AddStat Key="CRITICAL_PERCENT" Increment="1">2</AddStat></WeaponOptionGroup>
          <WeaponOptionGroup ID="2"><Deprecated>true</Deprecated><AddStat Key="MP">1</AddStat></WeaponOptionGroup>
          <WeaponElementOptionGroup ID="1"><AddStat Key="ELEMENT_FIRE">4</AddStat></WeaponElementOptionGroup></Item>
        <Item ID="3"><Type>MATERIAL</Type></Item>
        <Item ID="4"><Type>PET</Type><MainOptionLevelUpProbPercentList>50,30,0,10</MainOptionLevelUpProbPercentList></Item>
        <Item ID="5"><Tag>ORB</Tag><MinOrbLevel>1</MinOrbLevel><MaxOrbLevel>3</MaxOrbLevel>
          <AddStat Key="HP" Increment="10">10</AddStat></Item>
        <Item ID="6"><Type>TICKET</Type></Item>
        <Item ID="7"><RealPrice>50</RealPrice></Item>
        <Item ID="-46" Param1="0,0,1,0.25"/>
        <Item ID="8" Tags="MERGE_LOW_LEVEL"/><Item ID="9" Tags="AVATAR_CARD"/>
        <Item ID="1000">
          <StatGroup MainStat="ATTACK"><Name>Attack</Name><SubStat>SUB_ATTACK_1_PERCENT</SubStat>
            <Desc>{0} of {1}, {2} and {3}; {-2}</Desc><DescEquation>{1}*2</DescEquation></StatGroup>
          <StatGroup MainStat="REALM_ATTACK"><Name>Realm attack</Name><Desc>{1}</Desc></StatGroup>
          <StatGroup MainStat="DEFENSE"><MaxDisPlayValue>100</MaxDisPlayValue><Desc>{-1}%</Desc></StatGroup>
          <StatGroup MainStat="REALM_DEFENSE"><Desc>{0} counts as {1}: {-1}%</Desc></StatGroup>
          <StatGroup MainStat="ELEMENT_FIRE" IsPercent="true"/><StatGroup MainStat="OF_TOMORROW"/>
        </Item>)"},
                {"Maps", R"(<Map ID="1"/><Map ID="2"><Tag>REALM</Tag></Map>)"},
                {"Strings", R"(
        <String Key="UnitStat_10">Attack</String><String Key="UnitStat_14">Pace</String>
        <String Key="UnitStat_0">Health</String><String Key="UnitStat_20">Critical</String>
        <String Key="UnitStat_37">Fire</String><String Key="EmptyOrbOption">Empty</String>
        <String Key="DayLeft_F">{0} day</String><String Key="DaysLeft_F">{0} days</String>
        <String Key="HourLeft_F">{0} hour</String><String Key="HoursLeft_F">{0} hours</String>)"},
                {"GameData", R"(<String Key="VariadicOptionFormat">{0}..{1}</String>)"}});
  }
};

// Item 1 with something in each option slot. Of the three sub options, 1 is usable, 2 is
// deprecated and 99 is in no table. The second orb has no data ID and stands for an empty socket.
network::TItem Gear(int level) {
  network::TItem gear = Item(1, 1);
  gear.set_level(level);
  auto& option = *gear.mutable_option();
  option.set_main_option_level(2);
  option.set_weapon_prefix_option_id(1);
  for (int id : {1, 2, 99}) {
    auto* rolled = option.add_weapon_options();
    rolled->set_id(id);
    rolled->set_level(3);
  }
  option.mutable_weapon_element_option()->set_id(1);
  option.add_orbs()->set_data_id(5);
  option.mutable_orbs(0)->set_level(2);
  option.add_orbs();
  return gear;
}

}  // namespace

// Values grow by their increment for each level above the first. The main attack at level 2 is
// 12.34 + 3 = 15.34, the sub option at level 3 is 2 + 2 * 1 = 4, and the orb at level 2 is 10 + 10
// = 20 within a range of 10 to 30. The HP stat of group 2 is not among the main lines.
TEST_F(ItemTest, ShowsItsOptionsInLines) {
  network::TItem gear = Gear(1), plain = Item(2, 3);
  OptionLines orbs;
  for (auto& [orb, line] : ToOrbOptionStats(gear)) orbs.push_back(line);
  struct Case {
    const char* what;
    OptionLines lines;
    const char* text;
  };
  Case cases[] = {
      {"main, 15.34 at level 2", ToMainOptionStats(gear), "Attack +15.3\nPace -0.2"},
      {"main at a given level", ToMainOptionStats(gear, 1, 1), "Attack +12.3\nPace -0.2"},
      {"prefix", ToPrefixOptionStats(gear), "Health +7"},
      {"sub, without deprecated and unknown ones", ToSubOptionStats(gear), "Critical +4%"},
      {"sub, one level on", ToSubOptionStats(gear, 1), "Critical +5%"},
      {"element", ToElementOptionStats(gear), "Fire +4%"},
      {"orbs, with their range", orbs, "Health +20+10..+30\nEmpty "},
      {"nothing", ToMainOptionStats(plain), ""},
      {"nothing to choose from", ToSubOptionStats(plain), ""},
  };
  // The third placeholder takes the range, which is empty for lines that have none.
  for (auto& [what, lines, text] : cases) EXPECT_EQ(ToOptionString(lines, "{0} {1}{2}"), text) << what;

  EXPECT_EQ(GetGearName(gear), "Swift Windmill");
  EXPECT_EQ(ToOptionString(*ResourceItem::Get(5), 1), "* Health <color=#FFCD45>+10</color>");
}

TEST_F(ItemTest, ComparesOptions) {
  network::TItem gear = Gear(1), next = gear;
  // Level 8 makes the first sub option 2 + 7 * 1 = 9. The third slot changes from the unknown ID
  // 99 to 1, so it has a line only on the next side, and its first half must equal an empty
  // OptionData. The deprecated option in between yields no pair, which leaves two.
  next.mutable_option()->mutable_weapon_options(0)->set_level(8);
  next.mutable_option()->mutable_weapon_options(2)->set_id(1);
  auto pairs = ToSubOptionStatsWithNextOption(gear, &next);
  ASSERT_EQ(pairs.size(), 2u);
  EXPECT_EQ(ToStringWithNextOption(pairs[0], "{0} {1} > {11}, {3}/{4}"), "Critical +4% > +9%, 3/9");
  EXPECT_EQ(pairs[1].first, OptionData());
  // Without a second item the comparison is with the same gear one main level higher: 12.34 + 2 *
  // 3 = 18.34.
  EXPECT_EQ(ToStringWithNextOption(ToMainOptionStatsWithNextOption(gear)[0], "{1} > {11}"), "+15.3 > +18.3");

  // The same lines twice must merge into one per stat. 15.34 twice is 30.68 and shows as +30.6, so
  // the tenths are not rounded to the nearest. The pace of -0.15 shows as -0.2 alone but as -0.3
  // when doubled, so the sum is made from the exact values and not from the shown ones.
  OptionLines lines = ToMainOptionStats(gear);
  std::ranges::copy(ToMainOptionStats(gear), std::back_inserter(lines));
  EXPECT_EQ(ToOptionString(ToCombine(lines), "{0} {1}", OptionSeparator::COMMA), "Attack +30.6, Pace -0.3");
}

TEST_F(ItemTest, HasLevels) {
  network::TItem gear = Gear(1), pet = Item(2, 4);
  pet.mutable_option()->set_max_level(30);
  gear.set_exp(25);
  // Level 1 needs 100 experience by the first entry of RequiredEXPList, so 25 is a quarter. The
  // second entry is 0 and must give a full bar instead of a division by zero.
  EXPECT_EQ(GetExpRatio(gear), 0.25f);
  gear.set_level(2);  // which needs no experience
  EXPECT_EQ(GetExpRatio(gear), 1);
  gear.set_level(5);
  EXPECT_TRUE(IsDefaultMaxLevel(gear));
  EXPECT_TRUE(CanExtendLevel(gear));
  EXPECT_EQ(GetMaxLevelWithExtend(gear), 8);
  // A pet's own max level counts when it is set; a pet without one, and without any in the table,
  // stops at 1.
  EXPECT_EQ(GetMaxLevel(pet), 30);
  EXPECT_EQ(GetMaxLevel(Item(3, 4)), 1);
  // The table lists the chances 50, 30, 0 and 10, yet the maximum is 3.
  EXPECT_EQ(GetMainOptionMaxLevel(Item(1, 4)), 3);
}

// Equal items merge at equal levels. With MERGE_LOW_LEVEL the target may be one level higher but
// not two. A target tagged AVATAR_CARD takes a different item even five levels apart, but not
// another of its own ID.
TEST_F(ItemTest, MergesByTagsAndLevels) {
  struct Case {
    int from, to, levelsApart;
    bool merges;
  };
  for (auto [from, to, levelsApart, merges] : {Case{3, 3, 0, true},
                                               {3, 3, 1, false},
                                               {3, 4, 0, false},
                                               {8, 8, 1, true},
                                               {8, 8, 2, false},
                                               {3, 9, 5, true},
                                               {9, 9, 0, false}}) {
    network::TItem source = Item(1, from), target = Item(2, to);
    target.set_level(source.level() + levelsApart);
    EXPECT_EQ(CanMergeCard(source, target), merges) << from << " " << to << " " << levelsApart;
  }
}

TEST_F(ItemTest, HasWords) {
  // Shifts the world clock far from the phone's, so that a text made from the phone's time would
  // come out wrong.
  worldClock.ahead = 1e6;  // the phone's own is wrong
  network::TItem item = Item(1, 1, 1);
  auto timeLeft = [&](double hours) {
    item.set_until_at(uint32_t(worldClock.ServerTime() + hours * 3600));
    return GetTimeLeftText(item);
  };
  EXPECT_EQ(timeLeft(48), "2 days");
  // Part units are dropped: 36 hours are one whole day, and the singular string is used. Time that
  // has run out counts as 0, which takes the plural.
  EXPECT_EQ(timeLeft(36), "1 day");
  EXPECT_EQ(timeLeft(20), "20 hours");
  EXPECT_EQ(timeLeft(1.5), "1 hour");
  EXPECT_EQ(timeLeft(-5), "0 hours");
  worldClock = {};
  EXPECT_EQ(GetItemCountText(item, true), "");
  // Only the two largest units are written, so the last 567 are dropped.
  EXPECT_EQ(GetItemCountText(1, 1234567, true), "1M 234K");
  EXPECT_EQ(PriceText(*ResourceItem::Get(7)), "$4.99");
  EXPECT_EQ(GetName(Gear(7)), "Windmill Lv.7");
}

TEST_F(ItemTest, ExplainsStats) {
  Stats stats;
  auto set = [&](UnitStat stat, float value) { stats.data[size_t(stat)] = value; };
  set(UnitStat::ATTACK, 200);
  set(UnitStat::ATTACK_PERCENT, 50);
  set(UnitStat::SUB_ATTACK_1_PERCENT, 10);
  set(UnitStat::REALM_ATTACK, 0);
  set(UnitStat::DEFENSE, 300);
  auto& lines = ResourceItem::Get(ItemIDs::STAT_INFO)->statGroup;
  // The order in the table gives the indices: attack 0, defense 2, fire 4. The entry named
  // OF_TOMORROW is left out.
  EXPECT_EQ(lines.size(), 5u);  // without that of a stat that this program does not know
  playState.map = ResourceMap::Get(1);
  // 200 raised by 50% is 300, and 10% on top of that makes 330. In the description {-2} is the
  // result of DescEquation, 200 * 2 = 400.
  EXPECT_EQ(GetTotalValue(lines[0], stats), 330);
  EXPECT_EQ(GetDescription(lines[0], stats), "330 of 200, 50 and 10; 400");
  // The 300 is capped by MaxDisPlayValue before the percentage is worked out, so {-1} describes
  // 100 and not 300.
  EXPECT_EQ(GetTotalValue(lines[2], stats), 100);
  EXPECT_EQ(GetDescription(lines[2], stats), "50%");

  set(UnitStat::ELEMENT_FIRE, 10);
  set(UnitStat::ELEMENT_FIRE_PERCENT, 100);
  // The group is marked IsPercent, so the 100 of ELEMENT_FIRE_PERCENT does not double the value.
  EXPECT_EQ(GetTotalValue(lines[4], stats), 10);

  playState.map = ResourceMap::Get(2);  // a realm, which counts in other units
  set(UnitStat::REALM_ATTACK, 7);
  // In a realm the attack line takes its name, value and text from the REALM_ATTACK group, and the
  // 50% and 10% no longer apply.
  EXPECT_EQ(GetTotalValue(lines[0], stats), 7);
  EXPECT_EQ(GetName(lines[0]), "Realm attack");
  EXPECT_EQ(GetDescription(lines[0], stats), "7");
  // The capped 100 counts as 25 here. The percentages fit value / (value + 100): 100 gives 50% on
  // the ordinary map and 25 gives 20% in the realm.
  EXPECT_EQ(GetDescription(lines[2], stats), "100 counts as 25: 20%");
}
