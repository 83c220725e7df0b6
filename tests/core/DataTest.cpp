#include <gtest/gtest.h>

#include <fstream>

#include "core/Collections.h"
#include "core/Config.h"
#include "core/Encoding.h"
#include "core/LazyLoad.h"
#include "core/Parse.h"
#include "core/SmartXmlNode.h"
#include "core/offered/LegacyIDs.h"
#include "engine/files/Content.h"

using namespace Utility;

ENUM(Tone, None = -1, Low, High)

TEST(Parse, TakesNumbersOnly) {
  EXPECT_EQ(TryParse<int>(" +12\n"), 12);
  EXPECT_EQ(TryParse<int64_t>("-9223372036854775808"), INT64_MIN);
  EXPECT_EQ(TryParse<float>("-1.5e3"), -1500.0f);
  for (auto bad : {"", " ", "1.5", "1 2", "+-1", "++1", "0x1", "2147483648"}) {
    EXPECT_EQ(TryParse<int>(bad), std::nullopt) << bad;
    EXPECT_THROW(Parse<int>(bad), std::invalid_argument);
  }
}

TEST(Parse, LinksToOneScreenAreTheSame) {
  EXPECT_TRUE(ComparePopupName("Shop:1", "Shop:2"));
  EXPECT_FALSE(ComparePopupName("Shop", "Shops"));
  EXPECT_FALSE(ComparePopupName("", std::nullopt));
  EXPECT_TRUE(ComparePopupName(std::nullopt, std::nullopt));
}

TEST(Parse, NamesAreExact) {
  EXPECT_EQ(ParseEnum("High", Tone::None), Tone::High);
  EXPECT_EQ(ParseEnum("high", Tone::None), Tone::None);
  EXPECT_EQ(ParseEnum("1", Tone::None), Tone::High);
  EXPECT_EQ(ParseEnum("Low, High", Tone::None), Tone::High);
  EXPECT_EQ(ParseEnum("Low, Loud", Tone::None), Tone::None);
  EXPECT_EQ(ParseEnum("", Tone::None), Tone::None);
}

TEST(Parse, OrdersVersions) {
  EXPECT_EQ(GetVersionInt("1.2.3"), 1002003);
  EXPECT_EQ(GetVersionInt("2.10"), 2010);
  EXPECT_EQ(GetVersionInt("7"), 7);
  for (auto bad : {"", "1.", "1..2", "1.2b"}) EXPECT_THROW(GetVersionInt(bad), std::invalid_argument) << bad;
}

TEST(Encoding, TurnsBytesIntoBase64AndBack) {
  using namespace std::string_literals;
  for (auto [bytes, text] : {std::pair(""s, ""), {"f"s, "Zg=="}, {"fo"s, "Zm8="}, {"\0\xff\xfe"s, "AP/+"}}) {
    EXPECT_EQ(EncodeBase64(bytes), text);
    EXPECT_EQ(DecodeBase64(text), bytes);
  }
  for (auto bad : {"Zg", "Zg=", "Z===", "====", "Zg==Zg==", "Zm8 ", "Zm8*", "Zm\n="}) {
    EXPECT_THROW(DecodeBase64(bad), std::invalid_argument) << bad;
  }
}

TEST(Encoding, KnowsFilesByTheirMD5) {
  auto path = std::filesystem::temp_directory_path() / ("md5_" + std::to_string(getpid()));
  std::ofstream(path) << "";
  EXPECT_EQ(MD5FromFile(path), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(MD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  std::ofstream(path) << std::string(200000, 'a');
  EXPECT_EQ(MD5FromFile(path), "561b1994f6baacd6e5eaf4baaa12849f");
  std::filesystem::remove(path);
  EXPECT_THROW(MD5FromFile(path), std::runtime_error);
}

TEST(SmartXmlNode, FindsWhatARecordHolds) {
  pugi::xml_document document;
  ASSERT_TRUE(document.load_string(R"(
    <Item ID="7" id2="x" NAME="a\nb">
      first <Desc>one<Br/>two\nlines</Desc>
      <desc>again</desc><Empty/> <Html><![CDATA[<b>&]]></Html>
      last
    </Item>)"));
  SmartXmlNode item(document.document_element());
  EXPECT_EQ(item.GetAttributeText("id"), "7");
  EXPECT_EQ(item.GetAttributeText("Name"), "a\nb");
  EXPECT_EQ(item.GetAttributeText("Other", "none"), "none");
  EXPECT_EQ(item.GetChildText("DESC"), "two\nlines");
  EXPECT_EQ(item.GetChildText("Html"), "<b>&");
  EXPECT_EQ(item.GetChildText("Empty", "none"), "");
  EXPECT_EQ(item.GetChildText("Other", "none"), "none");
  EXPECT_TRUE(item.GetChild("Desc")->GetChild("Br"));
  EXPECT_EQ(std::ranges::distance(item.GetChildren("Desc")), 2);
  EXPECT_EQ(item.GetChildren().size(), 4u);
}

TEST(StringKey, IgnoresTheCaseOfLatinLettersOnly) {
  static_assert(StringKey("BonusProb") == StringKey("bonusPROB"));
  EXPECT_NE(StringKey("Bonus_Prob"), StringKey("BonusProb"));
  EXPECT_NE(StringKey("Ä"), StringKey("ä"));
  EXPECT_EQ(StringKey::GetStringKey("Add") + "List", StringKey("AddList"));
  EXPECT_EQ(StringKey("Name").GetLocalizedStringKey(), StringKey("Name_English"));
}

TEST(LazyLoad, FallsBackWhenSomethingIsMissing) {
  auto folder = std::filesystem::temp_directory_path() / ("lazy_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder / "units");
  std::ofstream(folder / "units/Drop.xml") << "<Node/>";
  SetContentFolder(folder);
  EXPECT_EQ(LazyLoad<Node>("units/Missing", "units/Drop").Get(), FindTemplate("units/Drop"));
  EXPECT_TRUE(LazyLoad<Node>("units/Drop"));
  EXPECT_FALSE(LazyLoad<Node>("units/Missing"));
  EXPECT_FALSE(LazyLoad<Node>());
  ForgetTemplates();
  SetContentFolder("content");
  std::filesystem::remove_all(folder);
}

TEST(Config, TakesWhatItsDocumentSets) {
  Config config;
  std::string server = config.serverHost;
  config.Read("<Config><FixHost>10.0.0.5:24001</FixHost><ChainID>3</ChainID></Config>");
  EXPECT_EQ(config.fixHost, "10.0.0.5:24001");
  EXPECT_EQ(config.chainID, 3);
  EXPECT_EQ(config.serverHost, server);
  config.Read("<Config><ChainID>three</ChainID></Config>");
  config.Read("<Config><FixHost>10.0.0.6:24001</FixHost>");  // damaged: the end is missing
  EXPECT_EQ(config.chainID, 3);
  EXPECT_EQ(config.fixHost, "10.0.0.5:24001");
}

TEST(CyclicList, StaysAsItIsForABadIndex) {
  CyclicList<int> list(3);
  for (int number : {1, 2, 3, 4}) list.Add(number);
  EXPECT_THROW(list.RemoveAt(3), std::exception);
  EXPECT_THROW(list[-1], std::exception);
  EXPECT_FALSE(list.Remove(1));
  EXPECT_TRUE(list.Remove(3));
  EXPECT_EQ(std::vector(list.begin(), list.end()), (std::vector{2, 4}));
}

TEST(LegacyStat, HasExactNames) {
  for (auto [name, stat] :
       {std::pair{"magicDefense", 3}, {"custom32", 132}, {"custom0", -1}, {"Attack", -1}, {"", -1}}) {
    EXPECT_EQ(LegacyStat::FromString(name), stat) << name;
  }
}
