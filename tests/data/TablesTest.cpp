#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../engine/TestTools.h"
#include "core/Random.h"
#include "data/AddItems.h"
#include "data/AddStats.h"
#include "data/BadWordFilter.h"
#include "data/CheckData.h"
#include "data/Document.h"
#include "data/GameData.h"
#include "data/LoadData.h"
#include "data/Localizer.h"
#include "data/ResourceAchievement.h"
#include "data/ResourceAudio.h"
#include "data/ResourceBase.h"
#include "data/ResourceItem.h"
#include "data/ResourceManager.h"
#include "data/ResourceMap.h"
#include "data/ResourceSkill.h"
#include "data/ResourceTomo.h"
#include "data/ResourceUnit.h"
#include "data/UnitEffects.h"
#include "data/XmlReaders.h"
#include "data/XmlRecords.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/frame/Frame.h"
#include "engine/frame/Time.h"
#include "engine/object/Node.h"
#include "engine/storage/UserFolder.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

// --- Tools

std::vector<std::string> logged;

// Hears what is logged as wrong.
struct Listening {
  Listening() {
    logged.clear();
    before = SetLogListener([](LogLevel level, const std::string& line) {
      if (level != LogLevel::Info) logged.push_back(line);
    });
  }
  ~Listening() { SetLogListener(before); }
  LogListener before;
};

template <class Record>
std::unique_ptr<const Record> Make(const std::string& element) {
  pugi::xml_document document;
  EXPECT_TRUE(document.load_string(element.c_str())) << element;
  return ParseSmart<Record>(SmartXmlNode(document.document_element()));
}

// Runs one routine to its end; gives what it threw.
class Runner : public Component {
 public:
  static std::string Run(Routine routine) {
    auto* runner = Always()->Add<Runner>();
    runner->Component::Run(runner->Catch(std::move(routine)));
    EXPECT_TRUE(Eventually([&] { return RunPosted(), RunFrame(), runner->isOver; }));
    std::string failure = runner->failure;
    runner->Destroy();
    return failure;
  }

 private:
  Routine Catch(Routine routine) {
    try {
      co_await std::move(routine);
    } catch (const std::exception& error) {
      failure = error.what();
    }
    isOver = true;
  }

  bool isOver = false;
  std::string failure;
};

// A content folder in which every table is empty unless a test fills it.
struct Tables : testing::Test {
  Tables() {
    static TempFolder user;
    ChooseUserFolder("test", user.path);
    for (std::string name :
         {"Units", "Items", "Maps", "Buffs", "Skills", "Achievements", "Audios", "Dialogs", "Tomos", "GameData"})
      Write(name, "");
    SetContentFolder(folder.path);
    Utility::ResetMissingResources();
  }
  ~Tables() { SetContentFolder("content"); }
  void Write(const std::string& table, const std::string& records) {
    WriteTestFile(folder / ("tables/" + table + ".xml"), "<" + table + ">" + records + "</" + table + ">");
  }

  TempFolder folder;
  Listening listening;
};

// --- Texts

TEST(Localizer, FindsTextsWithTheirFallbacks) {
  Listening listening;
  SetLanguage("Korean");
  Localizer::Get() = Localizer(R"(<Strings>
    <String Key="Title" Korean="제목">Title</String> <String Key="Title">later</String>
    <Group><String Key="Plain">  two\nlines \n</String></Group>
    <String Key="Own">own</String> <String Key="Own_Korean">고유</String> <String Key="Own_English">left as it is</String>
    <String Key="Bad_F" Korean="{0}{2}">{0} and {1}</String> <String Key="Worse_F" Korean="{2}">{3}</String>
    <String Key="ATTACK" Also="UnitStat_10" Korean="공격력">Attack</String>
    <String Key="Tip_1" Korean="하나">one</String> <String Key="Tip_2">two</String> <String Key="Tip_4">four</String>
    <String Key="Wait, please">One moment</String>
    <String Key="Paint_1">#FF0000</String> <String Key="Paint_2">00FF0080</String>
    <String Key="Broken">no end</Strin> </Strings>)",
                               "Korean");
  SetTexts([](std::string_view key, bool plain) {
    return plain ? Localizer::Get().TryGetPlain(key) : Localizer::Get().TryGetString(key);
  });
  EXPECT_EQ(L("Title"), "제목");
  EXPECT_EQ(L("Plain"), "two\nlines");
  EXPECT_EQ(L("Own"), "고유");
  EXPECT_EQ(L("Nothing"), "Nothing");
  EXPECT_EQ(L("Wait, please"), "One moment");
  EXPECT_EQ(L("Bad_F"), "{0}{2}");
  EXPECT_EQ(L("Bad_F", 1, 2), "1 and 2");
  EXPECT_EQ(L("Worse_F", 1), "");
  EXPECT_EQ(L(UnitStat::ATTACK), "공격력");
  EXPECT_EQ(L("UnitStat_10"), "공격력");
  EXPECT_EQ(LRaw("Nothing", "else"), "else");
  EXPECT_THAT(Localizer::Get().GetList("Tip"), ElementsAre("하나", "two"));
  EXPECT_THAT(Localizer::Get().GetColorList("Paint"), ElementsAre(Color{1, 0, 0}, Color{0, 1, 0, 128 / 255.0f}));
  EXPECT_THAT(logged, ElementsAre(HasSubstr("is left out")));

  Localizer::Get().AddString("Title_Korean", "");
  EXPECT_EQ(L("Title"), "Title");
  SetLanguage("English");
  Localizer::Get() = Localizer();
}

TEST(Localizer, WritesOrdinals) {
  std::string all;
  for (int n : {-3, 0, 1, 2, 3, 4, 11, 12, 13, 21, 22, 101, 111, 112}) all += LOrdinal(n) + " ";
  EXPECT_EQ(all, "-3 0 1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 101st 111th 112th ");
}

TEST(BadWordFilter, MasksWordsOfAllScripts) {
  BadWordFilter::SetWords("bad, Worse\n,,***,바보,ÉTÉ,x*");
  EXPECT_EQ(BadWordFilter::FilterString("BAD baaad badword, 너 바보야 été!"), "*** baaad ***word, 너 **야 ***!");
  EXPECT_EQ(BadWordFilter::FilterString("x**x"), "***x");
  EXPECT_EQ(BadWordFilter::FilterString("Bäume"), "Bäume");
  EXPECT_TRUE(BadWordFilter::ContainsBadWord("aWORSEb"));
  EXPECT_FALSE(BadWordFilter::ContainsBadWord("*** good"));
  BadWordFilter::SetWords("");
}

// --- Tunables

TEST(GameData, ReadsEveryKindOfEntry) {
  Listening listening;
  GameData data(R"(<?xml version="1.0"?><!-- tunables --><GameData>
    <Int Key="Limit"> 7 </Int> <Int Key="">1</Int> <Int Key="Odd">many</Int> <Bool Key="On">TRUE</Bool>
    <Common><Int Key="Inner">5</Int><AimDelayTime>0.5</AimDelayTime></Common>
    <IntArray Key="ClanEXPs"><Int>5</Int><Int>7</Int><Int>9</Int></IntArray> <IntArray Key="MissionEXPs">5,7,9</IntArray>
    <LongArray Key="EXPs">9000000000,1</LongArray> <BoolArray Key="Chains">true,False</BoolArray>
    <DisplayGoodsByUIName><UI Name="Popup_Shop">5</UI><UI Name="Popup_Shop">-1,-2</UI></DisplayGoodsByUIName>
    <StringArray Key="Words"><String>a, b</String><String>c</String></StringArray>
    <FloatArray Key="Rates"><Float>1,000.5</Float><Float>2</Float></FloatArray>
    <Set Key="Ores"><Item>Iron</Item><Item>IRON</Item></Set>
  </GameData>)");
  EXPECT_EQ(data.GetInt("Limit", 1), 7);
  EXPECT_EQ(data.GetInt("Odd", 1), 1);
  EXPECT_EQ(data.GetInt("Inner", 1), 1);
  EXPECT_TRUE(data.GetBool("On", false));
  EXPECT_EQ(data.GetString("Hex_WorldLevel", "#ffa913"), "#ffa913");
  EXPECT_FLOAT_EQ(data.GetAimDelayTime(), 0.5f);
  EXPECT_THAT(data.GetBoolArray("Chains"), ElementsAre(true, false));
  EXPECT_THAT(data.GetStringArray("Words"), ElementsAre("a, b", "c"));
  EXPECT_THAT(data.GetFloatArray("Rates"), ElementsAre(1000.5f, 2));
  EXPECT_EQ(data.GetHashSet("ores").size(), 1u);
  EXPECT_TRUE(data.GetHashSet("ORES").contains("iron"));
  EXPECT_THAT(data.displayGoodsByUIName, ElementsAre(Pair("Popup_Shop", ElementsAre(-1, -2))));

  std::vector<int> clan, mission;
  for (int level : {0, 1, 2, 3, 4, 5}) {
    clan.push_back(data.GetClanBaseEXP(level));
    mission.push_back(data.GetBaseMissionEXP(level));
  }
  EXPECT_THAT(clan, ElementsAre(0, 0, 5, 12, 21, 0));
  EXPECT_THAT(mission, ElementsAre(0, 5, 12, 21, 0, 0));
  EXPECT_EQ(data.GetEXP(1), 9000000000);
  EXPECT_EQ(data.GetEXP(3), 0);
  EXPECT_EQ(data.MaxLevel(), 2);
  EXPECT_EQ(data.MaxRealmLevel(), 1);
  EXPECT_THAT(logged, ElementsAre(HasSubstr("Odd")));
  EXPECT_THROW(GameData("<GameData>"), std::runtime_error);
}

// --- Records

TEST(XmlReaders, ReadFourNumbersAtOnce) {
  const TXMLElement row = [] {
    pugi::xml_document document;
    document.load_string(
        R"(<Row Space="1,2,3,4"><Space> 5,6,7,8 </Space><Tint>255,0,256,255</Tint><Odd>1,2</Odd></Row>)");
    return TXMLElement(document.document_element());
  }();
  EXPECT_EQ(GetAttributePadding(row, "Space"), (Borders{.left = 1, .top = 3, .right = 2, .bottom = 4}));
  EXPECT_EQ(GetChildPadding(row, "space").top, 7);
  EXPECT_EQ(GetChildVector4(row, "Space")[3], 8);
  EXPECT_EQ(GetChildColor(row, "Tint"), (Color{1, 0, 0, 1}));
  EXPECT_THROW(GetChildVector4(row, "Odd"), std::invalid_argument);
}

TEST(Records, TakeTheirFieldsFromAttributesAndElements) {
  SetLanguage("Korean");
  auto item = Make<ResourceItem>(R"(
    <Item ID="123" Grade="3" maxCount="" price="x5" Tags="BOSS,NO_SUCH_TAG" DependentItemIDs="4,5" LevelUpPrice="10,20">
      <Name>Fan</Name> <Name_Korean>부채</Name_Korean> <Desc>A fan.\nWide.</Desc> <Desc_Korean/> <InventoryIndex>7</InventoryIndex>
      <Tag>boss</Tag> <DependentItemID>6</DependentItemID> <Code>abc1</Code>
      <MaterialItem ID="1" Primary="true"/> <MaterialItem ID="2" Primary="TRUE"/> <MaterialItem ID="3"/>
      <PopupName>Popup_Fan:3</PopupName> <PopupName Type="SHOP">Popup_Shop</PopupName>
      <StartAt>2026-02-01</StartAt> <UntilAt>2026-03-01 09:30</UntilAt> <GearSpineOffset>0.1, 0.2</GearSpineOffset>
      <DescGroup Key="Main" Param1="10,12.56"><Desc>{0}: {1}, then {10}: {11}</Desc></DescGroup>
    </Item>)");
  EXPECT_EQ(item->name + "/" + item->shortName, "부채/부채");
  EXPECT_EQ(item->shortDesc, "A fan.\nWide.");
  EXPECT_EQ(item->grade, 3);
  EXPECT_EQ(item->maxCount, -1);
  EXPECT_EQ(item->price, -1);
  EXPECT_EQ(item->inventoryIndex, 4);
  EXPECT_EQ(item->unitID, 123);
  EXPECT_EQ(item->unitIDDefault, 0);
  EXPECT_EQ(item->code, "ABC1");
  EXPECT_THAT(item->tags, ElementsAre(Tag::BOSS, Tag::UNKNOWN));
  EXPECT_THAT(item->dependentItemIDs, ElementsAre(4, 5, 6));
  EXPECT_EQ(item->levelUpPrice.Get(2), 20);
  EXPECT_EQ(item->rerollUtilityID.Get(9), 51003);
  EXPECT_EQ(item->MainMaterialItem()->id, 2);
  EXPECT_EQ(item->PopupName(), "Popup_Fan:3");
  EXPECT_EQ(item->untilAt, Utility::FromSeconds(1772357400));
  EXPECT_EQ(item->gearSpineOffset, (Vec2{0.1f, 0.2f}));
  EXPECT_EQ(std::string_view(item->sprite.name), "item_123");
  EXPECT_TRUE(item->spriteThumb.name.empty());
  EXPECT_EQ(item->DescGroupByKey("MAIN")->GetDesc(1), "1: 10, then 2: 12.6");
  SetLanguage("English");
}

TEST(Records, KeepTheirDefaultsForWhatCannotBeRead) {
  Listening listening;
  auto item = Make<ResourceItem>(R"(<Item ShowGotItems="1" GearSpineOffset="5" SpriteScale="nan"
      UntilAt="2027-02-29"><Visible/></Item>)");
  EXPECT_TRUE(item->visible && item->showGotItems);
  EXPECT_EQ(item->gearSpineOffset, ResourceItem().gearSpineOffset);
  EXPECT_EQ(item->spriteScale, 1);
  EXPECT_FALSE(item->untilAt);
  EXPECT_EQ(logged.size(), 4u) << "an empty one is no fault";
}

TEST(Records, ReadOneMomentHoweverItIsWritten) {
  for (const char* text : {"2026-03-01 09:30:15", "3/1/26 09:30:15", "3/1/2026 9:30:15 AM", "1 Mar 2026 09:30:15",
                           "2026-03-01T09:30:15.250Z", "2026-03-01T18:30:15+09:00", "03/01/2026 04:30:15 -05:00",
                           "Sun, 01 Mar 2026 09:30:15 GMT"}) {
    DateTime read;
    EXPECT_TRUE(ReadTableText(text, read)) << text;
    EXPECT_EQ(read, Utility::FromSeconds(1772357415)) << text;
  }
}

TEST(Records, DropNoAttributeInSilence) {
  Listening listening;
  auto item = Make<ResourceItem>(R"(<Item PopupName="Popup_Fan" ChildItemID="4" Tag="BOSS" LevelUpPriceEquation="5*x"
      LevelUpCountList="1,3"><ChildItemID>5</ChildItemID><Rank Name="Old Hand"/>
      <LayoutGroup Key="a" Constraint="FixedColumnCount" ConstraintCount="4"/></Item>)");
  EXPECT_EQ(item->PopupName(), "Popup_Fan");
  EXPECT_THAT(item->childItemIDs, ElementsAre(4, 5));
  EXPECT_TRUE(item->ContainsTag(Tag::BOSS));
  EXPECT_EQ(item->levelUpPrice.Get(3), 15);
  EXPECT_EQ(item->levelUpCount.Get(2), 3);
  EXPECT_EQ(item->ranks[0].skinName, "Old_Hand");
  EXPECT_EQ(item->layoutGroupByKey[0].constraintCount, 4);
  EXPECT_THAT(logged, IsEmpty());

  for (std::string name : {"AddItem", "MaterialItem", "AddStat", "UltimateShurikenOption", "LevelUpPriceRepeat"}) {
    logged.clear();
    EXPECT_TRUE(Make<ResourceItem>("<Item " + name + "='77'/>")->materialItems.empty());
    EXPECT_THAT(logged, ElementsAre(HasSubstr("77"))) << name;
  }
}

TEST(Records, RefuseListsWithABrokenEntry) {
  for (auto bad :
       {R"(<Item><AddItem ID="1" Weight="5"/></Item>)", R"(<Item><AddItem ID="1" ProbPercent="-1"/></Item>)",
        R"(<Item><AddItem ID="1" Group="2"/></Item>)", R"(<Item><AchievementID>1 and 2</AchievementID></Item>)"}) {
    EXPECT_THROW(Make<ResourceItem>(bad), std::exception) << bad;
  }
  EXPECT_EQ(Make<ResourceItem>(R"(<Item><DescGroup Level="two" Key="a"/></Item>)")->descGroups[0].level, -1);
  EXPECT_THROW(Make<ResourceAchievement>(R"(<Achievement><AddItem Weight="5"/></Achievement>)"), std::exception);
  EXPECT_THROW(Make<ResourceUnit>(R"(<Unit><DropAddItem ProbPercent="-1"/></Unit>)"), std::exception);
}

TEST(Records, KnowTheirSpecialDefaults) {
  auto map = Make<ResourceMap>(
      R"(<Map ID="5" Name="Bank"><FileName>ReedBank</FileName><Wave Cost="3"/><ClientClanvar>12,3</ClientClanvar>
    <Scene State="2"><Time Wait="1"/><Other/><MoveCamera X="4"/><Result State="1"><Join MapID="7"/></Result></Scene></Map>)");
  EXPECT_EQ(map->worldName, "Bank");
  EXPECT_EQ(std::string_view(map->minimapTexture.name), "ReedBank_Minimap");
  EXPECT_EQ(map->waves[0].boxCost, 3);
  EXPECT_EQ(map->clientClanvar[0].value, 3);
  EXPECT_FLOAT_EQ(map->partyRewardMainPercent.Get(2), 100);
  auto& actions = map->scenes.Find(2)->actions;
  ASSERT_EQ(actions.size(), 3u);
  EXPECT_EQ(actions[1].camera->position.x, 4);
  EXPECT_EQ(actions[2].result->actions[0].join->mapID, 7);

  auto skill =
      Make<ResourceSkill>(R"(<Skill ShotDir="3,4,0" HitRange="3"><UseSkill ProbPercent="50,75">9</UseSkill></Skill>)");
  EXPECT_EQ(skill->shotDir, (Vec3{0.6f, 0.8f, 0}));
  EXPECT_FLOAT_EQ(skill->squaredHitRange, 9);
  auto newer = Make<ResourceSkill>(R"(<Skill Type="NEWER"><UseSkill Condition="FULL_MOON">9</UseSkill></Skill>)");
  EXPECT_EQ(newer->useSkills[0].condition, UseSkill::Condition::UNKNOWN);
  EXPECT_EQ(skill->useSkills[0].condition, UseSkill::Condition::NONE);
  std::vector<float> chances;
  for (int level : {0, 1, 2, 9}) chances.push_back(skill->useSkills[0].GetProbPercent(level));
  EXPECT_THAT(chances, ElementsAre(0.5f, 0.5f, 0.75f, 0.75f));

  EXPECT_EQ(Make<ResourceAudio>(R"(<Audio Name="hit"><Path/></Audio>)")->path, "hit");
  auto option =
      Make<ResourceItem>(R"(<Item><UltimateShurikenOption><Damage Value="5,6"/></UltimateShurikenOption></Item>)");
  EXPECT_FLOAT_EQ(option->ultimateShurikenOption->damage.displayValue.Get(2), 6);
  EXPECT_TRUE(option->ultimateShurikenOption->mpCost.value.Empty());
}

TEST(AddStats, ChangesStatsByLevel) {
  auto unit = Make<ResourceUnit>(R"(<Unit>
    <AddStat Key="HP">100</AddStat> <AddStat Key="HP">5</AddStat> <AddStat Key="COUNT">9</AddStat>
    <AddStatList Key="ATTACK">1,2</AddStatList> <AddStatList Key="ATTACK" Level="3">7</AddStatList> <AddStatList Key="HP">1</AddStatList>
    <AddStatEquation Key="CRITICAL_PERCENT">x*2.5</AddStatEquation>
    <AddStat Source="ATTACK" Target="MAGIC_ATTACK">0.5</AddStat></Unit>)");
  const AddStats& added = unit->addStats;
  std::vector<float> stats(size_t(UnitStat::COUNT), 0), tooShort(3);
  auto at = [&](UnitStat stat) { return stats[int(stat)]; };

  added.Apply(stats, 3, 1);
  EXPECT_FLOAT_EQ(at(UnitStat::HP), 100);
  EXPECT_FLOAT_EQ(at(UnitStat::ATTACK), 7);
  EXPECT_FLOAT_EQ(at(UnitStat::CRITICAL_PERCENT), 7.5f);
  added.ApplyRatio(stats, std::vector<float>(stats), 1, 1);
  EXPECT_FLOAT_EQ(at(UnitStat::ATTACK), 14);
  added.ResetApply(stats, 1, 1);
  EXPECT_FLOAT_EQ(at(UnitStat::HP), 100);
  added.InverseApply(stats, 1, 1);
  EXPECT_FLOAT_EQ(at(UnitStat::HP), 0);

  stats[int(UnitStat::ATTACK)] = -3;
  added.ApplySourceToTarget(stats, stats, 1, 1);
  EXPECT_FLOAT_EQ(at(UnitStat::MAGIC_ATTACK), 0);
  added.ApplySourceToTargetMultiply(stats, stats, 1, 1, 2);
  EXPECT_FLOAT_EQ(at(UnitStat::MAGIC_ATTACK), -3);

  added.Apply(tooShort, 1, 1);
  EXPECT_THAT(tooShort, ElementsAre(100, 0, 0));
  EXPECT_EQ(added.GetStatText(2, 1, false, false), "+100, +2, +5%");
}

TEST(AddItems, DrawsTheSameForTheSameSeed) {
  SampleClock();
  auto box = Make<ResourceItem>(R"(<Item>
    <AddItem ID="1" Count="5"/> <AddItem ID="2" ProbPercent="50" MaxCount="2"/> <AddItem ID="3" UntilAt="2020-01-01"/>
    <AddItem ID="4" Group="1" Weight="3"/> <AddItem ID="5" Group="1" Weight="1"/> <AddItem ID="6" Group="1"/>
    <AddItem ID="7" Group="2" Weight="1" ProbPercent="50"/></Item>)");
  auto draw = [&](int seed) {
    std::map<int, int> counts;
    for (auto& drawn : box->addItems.Sample(1000, seed)) counts[drawn.line->id] = drawn.count;
    return counts;
  };
  auto counts = draw(7);
  EXPECT_EQ(counts, draw(7));
  EXPECT_NE(counts, draw(8));
  EXPECT_EQ(counts[1], 1000);
  EXPECT_NEAR(counts[2], 500, 60);
  EXPECT_FALSE(counts.contains(3) || counts.contains(6));
  EXPECT_EQ(counts[4] + counts[5], 1000);
  EXPECT_NEAR(counts[5], 250, 60);
  EXPECT_NEAR(counts[7], 500, 60);

  // Draws come in this order: each chance of a line for itself, then each pick and its chance.
  SeededRandom random(7);
  int second = 0;
  for (int i = 0; i < 3; i++) second += random.NextFloat() < 0.5f;
  EXPECT_EQ(box->addItems.Sample(3, 7)[1].count, second);
}

TEST(AddItems, WritesAmounts) {
  auto box = Make<ResourceItem>(R"(<Item> <AddItem ID="5" Count="5"/> <AddItem ID="5"/> <AddItem ID="-1" Count="1500"/>
    <AddItem ID="5" MinCount="1" MaxCount="3" BonusPercent="10"/> <AddItem ID="5" ProbPercent="50" MaxCount="2"/>
    <AddItem ID="5" ProbPercent="12.5"/></Item>)");
  std::vector<std::string> texts;
  for (const AddItem& line : box->addItems.Values()) texts.push_back(line.GetCountText());
  EXPECT_THAT(texts, ElementsAre("5", "", "1K", "1 ~ 4", "0 ~ 2", "0 ~ 1"));

  ClientAddItemTemplate sum{.id = 5, .chainID = 0};
  auto& lines = box->addItems.Values();
  EXPECT_EQ(sum.Combine(lines[0]).Combine(lines[3]).GetCountText(), "6 ~ 9");
  EXPECT_THROW(sum.Combine(lines[2]), std::invalid_argument);
}

// --- Documents

TEST(XmlRecords, GivesOneElementAfterAnother) {
  Listening listening;
  XmlRecords records(R"(<?xml version="1.0"?><!-- <Items> --><Items>
    <A x="a>b"><A/></A> <!-- <B> --> <C t='/>'><![CDATA[</C>]]></C> <Bad><Name>x</Nam></Bad> <D/></Items>)",
                     "Items");
  std::string names;
  while (auto element = records.Next()) names += std::string(element.name()) + element.child_value() + " ";
  EXPECT_EQ(names, "A C</C> D ");
  EXPECT_FALSE(records.Next());
  EXPECT_THAT(logged, ElementsAre(HasSubstr("is left out")));
  EXPECT_FALSE(XmlRecords("<Items/>", "Items").Next());
  for (auto bad : {"", "<!-- -->", "<Items", "<Items a='>"})
    EXPECT_THROW(XmlRecords(bad, "Items"), std::runtime_error) << bad;
  for (auto bad : {"<Items>", "<Items><A></Items>", "<Items><A b='></A></Items>", "<Items><!-- </Items>"})
    EXPECT_THROW(XmlRecords(bad, "Items").Next(), std::runtime_error) << bad;
}

TEST_F(Tables, LoadWithoutBrokenRecords) {
  Write("Items",
        R"(<Item ID="1" Type="WEAPON" Grade="4" ParentID="9" PopupName="x"><PopupName>Popup_Fan:3</PopupName></Item>
    <Item ID="2"><AddItem ID="1" Weight="-1"/></Item> <Item ID="3" Price="dear" Type="WEAPON" Grade="6" Upgradable="false"/>
    <Item ID="4" Tags="DEV"/> <Item ID="1" Name="newer" EventID="5"/>)");
  Write(
      "Maps",
      R"(<Map ID="10" World="3"/> <Map ID="11" Tags="REALM" Group="2"/> <Map ID="12" Tags="REALM,MAIN" Group="2" Name="Sea"/>)");
  Write("Achievements", R"(<Achievement ID="7" EventPopup="Popup_Event:1"/>)");
  std::vector<float> progress;
  ASSERT_EQ(Runner::Run(ResourceManager::Load([&](float share) { progress.push_back(share); })), "");

  auto& tables = ResourceManager::Get();
  EXPECT_THAT(logged, UnorderedElementsAre(HasSubstr("Items 2 is left out"),
                                           HasSubstr("Item ID: 3 / Failed to parse value price = dear")));
  EXPECT_EQ(progress.size(), 10u);
  EXPECT_FLOAT_EQ(progress[1], 1 / 9.0f);
  EXPECT_EQ(tables.Items().size(), 2u);
  EXPECT_EQ(ResourceItem::Get(1)->name, "newer");
  EXPECT_EQ(tables.GetItemsByParent(9).size(), 1u);
  EXPECT_EQ(tables.GetItemsByPopupName("Popup_Fan").size(), 1u);
  EXPECT_THAT(tables.GetItemsByEventID(0), IsEmpty());
  EXPECT_EQ(tables.WeaponLastUpgradeableGrade(), 4);
  EXPECT_EQ(tables.GetAchievementsByEventPopupWithoutToken("popup_EVENT").size(), 1u);
  EXPECT_EQ(tables.GetMapsByWorld(3), tables.GetMapsByWorld(ResourceManager::worldMapsIndex));
  EXPECT_THAT(tables.MapWorldIndexSet(), ElementsAre(3));
  EXPECT_EQ(ResourceMap::Get(11)->GetName(), "Sea ");
  EXPECT_EQ(ResourceExtensions::Get(ResourceType::MAP, 10), ResourceMap::Get(10));
  EXPECT_EQ(ResourceExtensions::Get<ResourceMap>(10), ResourceMap::Get(10));
  EXPECT_EQ(ResourceExtensions::Get<ResourceTomo>(1), nullptr);

  // A broken document leaves everything as it was.
  const ResourceItem* kept = ResourceItem::Get(3);
  WriteTestFile(folder / "tables/Tomos.xml", "<Tomos><Tomo>");
  EXPECT_THAT(Runner::Run(ResourceManager::Load()), HasSubstr("Tomos ends too early"));
  std::filesystem::remove(folder / "tables/Maps.xml");
  EXPECT_THAT(Runner::Run(ResourceManager::Load()), HasSubstr("Maps.xml is missing"));
  EXPECT_EQ(ResourceItem::Get(3), kept);
}

TEST_F(Tables, LeaveRecordsToWhoeverHoldsThem) {
  Write("Items", R"(<Item ID="1" Name="old"/>)");
  ASSERT_EQ(Runner::Run(ResourceManager::Load()), "");
  const ResourceItem* held = ResourceItem::Get(1);
  for (std::string name : {"new", "newer", "newest"}) {
    Write("Items", "<Item ID='1' Name='" + name + "'/>");
    ASSERT_EQ(Runner::Run(ResourceManager::Load()), "");
    EXPECT_EQ(ResourceItem::Get(1)->name, name);
  }
  EXPECT_EQ(held->name, "old");
}

TEST_F(Tables, AreCheckedForWhatIsMissing) {
  Write("Items",
        R"(<Item ID="1" Type="WEAPON" Sprite="no-such-picture" DefaultSkillID="8" LevelUpItemID="1,2" Prcie="5">
    <AddItem ID="77"/><Fan_Korean/></Item> <Item ID="1" Type="WEAPON" Tags="WEPON"/>)");
  Write("Buffs", R"(<Buff ID="3" Sound="no-such-sound" StatusKey="NoText" Time="5" Increment="1" Time_Korean="6"/>)");
  WriteTestFile(folder / "texts/Strings.xml",
                R"(<Strings><String Key="ResourceItem_Type_WEAPON">Weapon</String></Strings>)");
  WriteTestFile(folder / "texts/BannedKeywords.txt", "x");
  std::vector<std::string> faults;
  ASSERT_EQ(Runner::Run(CheckData(&faults)), "");
  EXPECT_THAT(faults,
              UnorderedElementsAre(
                  "Item 1: sprite: there is no picture no-such-picture", "Item 1: defaultSkillID: there is no skill 8",
                  "Item 1: levelUpItemID: there is no item 2", "Item 1/AddItem 77: id: there is no item 77",
                  "Buff 3: sound: there is no sound no-such-sound", "Buff 3: statusKey: there is no text NoText",
                  "Item 1: no field is called Prcie", "Item 1: no field is called Fan_Korean",
                  "Buff 3: no field is called Increment", "Buff 3: no field is called Time_Korean",
                  "Items: 1 is there twice", "ITEM 1 has an unknown tag"));
}

}  // namespace
