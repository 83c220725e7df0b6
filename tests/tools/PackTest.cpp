#include "pack/Pack.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "../engine/TestTools.h"
#include "TextFaults.h"
#include "pack/Additions.h"
#include "pack/Joined.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Pack, MakesAgainOnlyWhatChanged) {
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
  std::filesystem::remove_all(folder);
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
  EXPECT_THAT(joined.faults, ElementsAre(testing::ContainsRegex("pets.xml: Item 2 is in .*clan.xml"),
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
  pugi::xml_document xml;
  auto parsed = [&](const char* text) { return xml.load_string(text), xml.document_element(); };
  TextFaults texts;
  texts.ReadTexts("texts", parsed(R"(<Strings><String Key="OK" Also="Fine" Korean="확인">OK</String>
    <String Key="Half">Half</String> <String Key="Of_F">{0:N0}/{1}</String></Strings>)"));
  texts.CheckRows("rows", parsed(R"(<Items><Item ID="1" Name="Tea" Name_Korean="차" Desc="Hot"/></Items>)"));
  texts.CheckCode("code", R"code( L("OK", "argument"); URL("x"); L("Grade_" + n); L(n + "_F");  // L("comment")
    L(Is(a, "b") && c == "d" ? "Fine" : "Lost", L("Inner"));)code");
  texts.CheckLayout("layout",
                    parsed(R"(<W title="Popup_X" name="Y"><L text="x3"/><L text="OK"/><T T.empty="None"/></W>)"));
  texts.CheckButtons("hud", parsed(R"(<Hud><RoundButton text="OK" ScreenButton.opens="Popup_A:1"/>
    <RoundButton text="OK" ScreenButton.opens="Popup_B"/></Hud>)"),
                     {{"Popup_A", "Fine"}, {"Popup_B", "Half"}});
  EXPECT_THAT(texts.faults, ElementsAre("texts: Half has no Korean", "rows: Item 1 has no Desc_Korean",
                                        "code:2: there is no text Lost", "code:2: there is no text Inner",
                                        "layout: there is no text Popup_X", "layout: there is no text None",
                                        "hud: OK opens a window with another name, Half"));
}

}  // namespace
