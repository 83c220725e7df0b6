#include "pack/Pack.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "../data/Rows.h"
#include "checks/Checks.h"
#include "checks/Rows.h"
#include "checks/Texts.h"
#include "pack/Additions.h"
#include "pack/Joined.h"
#include "pack/Kinds.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Pack, MakesAgainOnlyWhatChangedOrIsDamaged) {
  std::string name = testing::TempDir() + "packXXXXXX";
  std::filesystem::path folder = mkdtemp(name.data());
  std::string made;
  auto pack = [&](std::map<std::string, std::string> files) {
    made.clear();
    Target target(folder / "content", folder / "notes");
    for (auto& [file, inputs] : files)
      target.Make(file, inputs, [&] {
        made += file;
        return inputs;
      });
    target.DeleteOthers();
    return made;
  };
  EXPECT_EQ(pack({{"a", "1"}, {"b", "1"}, {"c", "1"}}), "abc");
  EXPECT_EQ(pack({{"a", "1"}, {"b", "2"}, {"c", "1"}}), "b");
  EXPECT_EQ(ReadText(folder / "content/b"), "2");
  std::filesystem::remove(folder / "content/c");
  EXPECT_EQ(pack({{"b", "2"}, {"c", "1"}}), "c");
  EXPECT_FALSE(std::filesystem::exists(folder / "content/a"));
  std::filesystem::resize_file(folder / "content/b", 0);  // as after a power cut
  EXPECT_EQ(pack({{"b", "2"}, {"c", "1"}}), "b");
  std::filesystem::remove_all(folder);
}

TEST(Pack, MakesTheSameSoundOfTheSameRecipe) {
  TempFolder folder;
  WriteTestFile(folder / "content/sounds/ui.xml",
                "<Sounds><Sound name='one other'><Tone pitch='c5' time='0.1'/></Sound></Sounds>");
  for (const char* code : {"tools/pack/Sounds.cpp", "tools/sounds/Synth.cpp"}) WriteTestFile(folder / code, "");
  const std::filesystem::path before = std::filesystem::current_path();
  std::filesystem::current_path(folder.path);
  Target target("made", "notes");
  PackSounds(target);
  EXPECT_EQ(ReadText("made/sounds/one.ogg"), ReadText("made/sounds/other.ogg")) << "players would load it again";
  std::filesystem::current_path(before);
}

TEST(Pack, JoinsTheRowsOfFeatures) {
  TempFolder folder;
  WriteTestFile(folder / "common.xml",
                "<Items><Item ID='1' Tags='A' Price='5'><Group Key='G'><Old/></Group></Item></Items>");
  WriteTestFile(folder / "clan.xml", R"(<Items>
    <Item Extends='1' Tags='B' Grade='2' Price='6'> <Group Extends='G'><New/></Group> <Drop/> </Item>
    <Item Extends='3 2' Grade='4'/> <Item Extends='9'/> <Item ID='2'/> </Items>)");
  WriteTestFile(folder / "pets.xml", "<Items><Item ID='2' Grade='8'/><Item ID='3'/></Items>");
  Joined joined = Join(folder.path, "Items", "");
  std::erase(joined.text, '\n');
  EXPECT_EQ(joined.text, R"(<Items><Item ID="1" Tags="A,B" Price="5" Grade="2"><Group Key="G"><Old /><New /></Group>)"
                         R"(<Drop /></Item><Item ID="2" Grade="4" /><Item ID="3" Grade="4" /></Items>)");
  EXPECT_THAT(joined.faults, ElementsAre(testing::ContainsRegex("pets.xml:1: Item 2 is in .*clan.xml"),
                                         HasSubstr("Item 1 has its Price"), HasSubstr("no Item 9")));
}

TEST(Pack, AddsToTheLayoutsOfOthers) {
  TempFolder folder;
  WriteTestFile(folder / "clan.xml", R"(<Additions>
    <into layout='Hud' node='Row'><C/><D/></into> <into layout='Hud' before='B'><A/></into>
    <into layout='Menu' node='Gone'/> </Additions>)");
  Additions additions(folder.path);
  EXPECT_EQ(additions.AddTo("Hud", "<Hud><Row name='Row'><B name='B'/></Row></Hud>"),
            R"(<Hud><Row name="Row"><A/><B name="B"/><C/><D/></Row></Hud>)");
  EXPECT_THROW(additions.ExpectAllAdded(), std::runtime_error);
  EXPECT_THROW(additions.AddTo("Menu", "<Menu/>"), std::runtime_error);
}

TEST(Check, NamesTheTextsThatPlayersWouldMiss) {
  const Source glossary("glossary", R"(<Glossary><Word English="tea" Korean="차"/></Glossary>)");
  TextFaults texts(glossary);
  texts.ReadTexts({"texts", R"(<Strings><String Key="OK" Also="Fine" Korean="확인">OK</String>
    <String Key="Half">Half</String> <String Key="Of_F">{0:N0}/{1}</String>
    <String Key="By_F" Korean="&lt;color=glod&gt;{0}">{0} by {1}</String></Strings>)"});
  const Source rows("rows", R"(<Items><Item ID="1" Name="Tea" Name_Korean="차" Desc="Hot"/>
    <Item ID="2" Desc="Cold" Desc_Korean="차갑다"/></Items>)");
  texts.ReadRows(rows);
  texts.CheckRows(rows);
  texts.CheckCode("code", R"code( L("OK", "argument"); URL("x"); L("Grade_" + n); L(n + "_F");  // L("comment")
    L(Is(a, "b") && c == "d" ? "Fine" : "Lost", L("Inner"));)code");
  texts.CheckLayout({"layout", R"(<W title="Popup_X" name="Y"><L text="x3"/><L text="OK"/><T T.empty="None"/></W>)"});
  texts.CheckButtons({"hud", R"(<Hud><RoundButton text="OK" ScreenButton.opens="Popup_A:1"/>
    <RoundButton text="OK" ScreenButton.opens="Popup_B"/></Hud>)"},
                     {{"Popup_A", "Fine"}, {"Popup_B", "Half"}});
  EXPECT_THAT(texts.faults, ElementsAre("texts:2: Half has no Korean", "texts:3: By_F has other placeholders in Korean",
                                        "texts:3: By_F: there is no colour glod", "rows:1: Item 1 has no Desc_Korean",
                                        "code:2: there is no text Lost", "code:2: there is no text Inner",
                                        "layout:1: there is no text Popup_X", "layout:1: there is no text None",
                                        "hud:2: OK opens a window with another name, Half"));
}

TEST(Check, NamesToastsThatNobodyCanRead) {
  const Source glossary("glossary", "<Glossary/>");
  TextFaults texts(glossary);
  const std::string key = R"(<String Key=")",
                    words = R"(" Korean="예">So many words need more than a second.</String>)";
  std::string strings;
  for (const char* name : {"A", "B", "C_D", "E", "F", "-5"}) strings += key + name + words;
  texts.ReadTexts({"texts", "<Strings>" + strings + key +
                                R"(G" Korean="아무도 일 초 안에 읽을 수 없는 아주 긴 말">G</String></Strings>)"});
  texts.CheckToasts("code", R"code( ShowToast(L("A", name), 2); ShowToast(L("B", Name(x, y))); ToToast("C_" + name);
    Update(may, "E"); return {StatusCode::NOT_FOUND, "G"}; ShowAlert(L("F"));)code");
  std::vector<std::string> named;
  for (const std::string& fault : texts.faults) named.push_back(fault.substr(0, fault.find(" takes")));
  EXPECT_THAT(named, ElementsAre("texts:1: -5", "texts:1: E", "texts:1: G", "texts:1: B", "texts:1: C_D"));
}

TEST(Check, NamesRowsThatMakeNoSense) {
  const std::vector<Source> tables = [] {
    std::vector<Source> read;
    read.emplace_back("content/tables/Items/pets.xml", R"(<Items>
      <Item ID="2200001" MinLevel="9" MaxLevel="5" Tags="A"/>
      <Item ID="2300001" StartAt="2027-03-01" UntilAt="2027-02-01"/></Items>)");
    read.emplace_back("content/tables/Items/clan.xml", R"(<Items>
      <Item Extends="2200001">
        <AddItem ID="7" ProbPercent="2000"/> <AddItem ID="8" Count="1,-2"/> </Item></Items>)");
    return read;
  }();
  Faults faults;
  for (const Source& table : tables) CheckElements(table, faults);
  CheckRanges(tables, "| 2,200,000 | `pets` | 2,300,000 | `closet` |", faults);
  faults.push_back(Rows(tables).Locate("Item 2200001/AddItem 7: there is no item 7"));
  EXPECT_THAT(faults, ElementsAre("content/tables/Items/pets.xml:2: Item 2200001 has a least value above its most",
                                  "content/tables/Items/pets.xml:3: Item 2300001 ends before it begins",
                                  "content/tables/Items/clan.xml:3: AddItem 7 has a chance outside 0% to 100%",
                                  "content/tables/Items/clan.xml:3: AddItem 8 gives or takes less than nothing",
                                  "content/tables/Items/pets.xml:3: Item 2300001 is of another feature's range",
                                  "content/tables/Items/clan.xml:3: Item 2200001/AddItem 7: there is no item 7"));
}

TEST(Check, NamesWhatPaysForItself) {
  const std::pair<const char*, std::vector<std::string>> cases[] = {
      // Coins buy a box, which holds more of them, also when something else has to be added.
      {R"(<Item ID="1" Type="SET" Buyable="true" Price="100"> <AddItem ID="2" Count="2"/> </Item>
          <Item ID="3" Type="SET" Buyable="true" Price="20"> <AddItem ID="4"/> </Item>
          <Item ID="5" Type="RECIPE" Price="10"> <MaterialItem ID="2"/> <MaterialItem ID="4"/> <AddItem ID="6"/> </Item>
          <Item ID="6" Type="GACHA"> <AddItem ID="-1" Count="300" Group="1" Weight="1"/>
                                     <AddItem ID="7" Group="1" Weight="2"/> </Item>)",
       {"Item 1 pays for itself: 100 bring back 140 or more of item -1",
        "Item 3 pays for itself: 20 bring back 40 or more of item -1",
        "Item 5 pays for itself: 80 bring back 100 or more of item -1",
        "Item 6 pays for itself: 1 bring back 3 or more of item 6"}},
      // So much comes back, and rubies on top
      {R"(<Item ID="1" Type="RECIPE"> <MaterialItem ID="7" Count="3"/> <AddItem ID="7" Count="3"/>
                                      <AddItem ID="-2"/> </Item>)",
       {"Item 1 pays for itself: 3 bring back 3 or more of item 7"}},
      // Once a day it may, and there and back again is no gain.
      {R"(<Item ID="1" Type="RECIPE" DailyLimit="1"> <MaterialItem ID="7"/> <AddItem ID="7" Count="3"/> </Item>
          <Item ID="2" Type="RECIPE"> <MaterialItem ID="7"/> <AddItem ID="8" Count="3"/> </Item>
          <Item ID="3" Type="RECIPE"> <MaterialItem ID="8" Count="3"/> <AddItem ID="7"/> </Item>)",
       {}},
      // Each roll goes round the board and pays two dice. Those are rolled too, ten for each that there was.
      {R"(<Item ID="1" Type="GAME_BOARD"> <AddItemGroup ID="0"> <AddItem ID="9" Count="2"/> </AddItemGroup>
            <AddItemGroup ID="1"/> <AddItemGroup ID="2"/> <AddItemGroup ID="3"/> </Item>
          <Item ID="9" ParentID="1" Param2="4" Param3="4"/>)",
       {"Item 9 pays for itself: 1 bring back 11 or more of item 9"}},
  };
  for (auto& [rows, gains] : cases) {
    LoadTables({{"Items", rows}});
    Faults faults;
    CheckGains(faults);
    EXPECT_EQ(faults, gains) << rows;
  }
}

TEST(Check, NamesWhatNobodyFindsAtHisLevel) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="DUNGEON" Group="1" FieldLevel="5" MonsterID="1"/>
                          <Map ID="2" Type="DUNGEON" Group="1" FieldLevel="10" MonsterID="2"/>
                          <Map ID="3" Type="DUNGEON" Group="3" FieldLevel="20" MonsterID="2"/>
                          <Map ID="4" Type="RAID_GOD" FieldLevel="6">
                            <AddItemGroup ID="1"> <AddItem ID="9"/> </AddItemGroup> </Map>)"},
              {"Units", R"(<Unit ID="1"> <DropAddItem ID="7"/> <DropAddItem ID="8"/> <DropAddItem ID="6"/> </Unit>
                           <Unit ID="2"> <DropAddItem ID="5"/> </Unit>)"},
              // Of all that the first monsters have, 7 is made of what the next ones have, and nobody wants 6.
              {"Items", R"(<Item ID="5"/> <Item ID="6"/> <Item ID="7"/> <Item ID="8"/> <Item ID="9"/>
                           <Item ID="11" Type="RECIPE"> <MaterialItem ID="5"/> <AddItem ID="7"/> </Item>
                           <Item ID="12" LevelUpItemID="7,8,9"/>)"}});
  Faults faults;
  CheckPlaces(faults);
  EXPECT_THAT(faults, ElementsAre("Item 8 is asked for, and nothing gives it around level 20"));
}

TEST(Check, NamesFieldsThatAreOneStepOfTheRoad) {
  LoadTables({{"Maps", R"(<Map ID="1" Type="DUNGEON" ConquerOrder="3" NextMapID="2"/>
                          <Map ID="2" Type="DUNGEON" ConquerOrder="3"/>)"}});
  Faults faults;
  CheckFields(faults);
  EXPECT_THAT(faults, testing::Contains("Map 2 has the ConquerOrder of 1"));
}

std::vector<Source> SourcesOf(const std::string& path, const std::string& text) {
  std::vector<Source> sources;
  sources.emplace_back(path, text);
  return sources;
}

TEST(Check, NamesSoundsThatNobodyHears) {
  const std::vector<Source> recipes = SourcesOf("sounds", R"(<Sounds><Sound name="hit tap"/>
    <Sound name="spare"/> <Music name="tree cast"/></Sounds>)");
  const std::vector<Source> tables = SourcesOf("tables", R"(<T><Skill HitSound="hit"/> <Audio ID="4" Name="cast"/>
    <Audio ID="5" Name="gone"/></T>)");
  const std::vector<Source> layouts = SourcesOf("layout", R"(<W><B Button.clickSound="tap,tip"/></W>)");
  Faults faults;
  CheckSounds(recipes, tables, layouts,
              {{"Tree.cpp", "PlayMusic(\"tree\"); REGISTER(Popup_Tree)\n PlayFX(isOn ? \"tap\" : \"top\");"},
               {"Scene.cpp", "PlayMusic(\"tree\");"},
               {"Pond.cpp", "PlaySound(GetAudioByID(4));"}},
              faults);
  EXPECT_THAT(faults, ElementsAre("tables:2: nobody plays gone", "sounds:2: nobody plays spare",
                                  "a layout plays tip, which is no sound",
                                  "Tree.cpp:1: tree has no row in Audios, so a screen does not play it",
                                  "Tree.cpp:2: there is no sound top"));
}

TEST(Check, HoldsTunablesAgainstTheCodeThatAsksForThem) {
  std::vector<Source> tables;
  tables.emplace_back("rows", R"(<GameData><Int Key="Speed">5</Int> <Itn Key="Height">5</Itn>
    <Float Key="Depth">5</Float> <IntArray Key="ChainState">1,1</IntArray>
    <BoolArray Key="FishingAvailable">true</BoolArray></GameData>)");
  Faults faults;
  CheckTunables(tables, {{"code", R"(GetInt("Height", 1) GetInt("Depth", 1) GetInt("Width", 1) GetIntArray("ChainState")
    GetBoolArray("FishingAvailable"))"}},
                {}, faults);
  EXPECT_THAT(faults,
              ElementsAre("rows:1: there is no kind of tunable called Itn", "rows:1: nobody reads Speed",
                          "rows:1: Height is read as Int in code:1", "rows:2: Depth is read as Int in code:1",
                          "code:1: there is no Width", "rows:3: FishingAvailable has not one answer for each server"));
}

}  // namespace
