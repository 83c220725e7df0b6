/*
 * Checks values that depend on level and grade, as XML records describe them, and the equations
 * and level curves built on them. Small records are written as text, parsed and read into a
 * ConditionValue, whose answers are compared with worked results. The tables also fix the odd
 * cases: levels out of range, overflow, rounding and text that must be refused.
 */
#include "core/SmartXmlNode.h"
#include "prefs/ConditionValue.h"

#include <gtest/gtest.h>

#include "prefs/LevelEquation.h"
#include "prefs/offered/LevelCurve.h"

namespace {

SmartXmlNode Record(const std::string& children) {
  pugi::xml_document document;
  EXPECT_TRUE(document.load_string(("<Item>" + children + "</Item>").c_str())) << children;
  return SmartXmlNode(document.document_element());
}

// The records write <Price>, yet "price" finds it, along with PriceList, PriceRepeat and
// PriceEquation. The ending decides how the entries are read.
template <class T = int>
ConditionValue<T> Price(const std::string& children, T otherwise = {}) {
  return ConditionValue<T>(Record(children), "price", otherwise);
}

}  // namespace

// A level takes the nearest entry at or below it: with entries at 1 and 5, level 3 gives 10 and
// level 99 gives 20. Levels under 1 count as 1. Before the first entry grade 0 takes that entry,
// as level 3 does with 20 at level 5, while grade 1 gets the fallback. Grades never borrow from
// each other.
TEST(ConditionValue, AnswersForEveryLevelAndGrade) {
  // An increment counts from the level of its entry, backwards too: 100 at level 10 gives 95 at
  // level 5. Fractions are cut off, so 100 + 3 * 2.5 is 107, and sums too large stop at
  // 2147483647. The last plain entry decides for grade 0 as well: with 50 and its own 2.5 in grade
  // 1, level 3 gives 55, and without an increment there the first one is void, leaving 100.
  struct Case {
    const char* children;
    std::vector<std::array<int, 3>> answers;  // level, grade, value
  } cases[] = {
      {"", {{1, 0, -9}, {0, 0, -9}}},
      {"<Price>10</Price> <Price Level='5'>20</Price>",
       {{1, 0, 10}, {3, 0, 10}, {5, 0, 20}, {99, 0, 20}, {0, 0, 10}, {-3, 0, 10}, {3, 1, -9}, {2147483647, 0, 20}}},
      {"<Price Level='5'>20</Price> <Price Level='5' Grade='1'>7</Price>", {{3, 0, 20}, {3, 1, -9}, {6, 1, 7}}},
      {"<Price Grade='1'>7</Price>", {{1, 0, -9}, {0, 0, -9}, {4, 1, 7}, {0, 1, 7}}},
      {"<Price Increment='2.5'>100</Price>", {{1, 0, 100}, {4, 0, 107}, {0, 0, 100}}},
      {"<Price Increment='2.5'>100</Price> <Price Grade='1' Increment='2.5'>50</Price>", {{3, 0, 55}}},
      {"<Price Increment='2.5'>100</Price> <Price Grade='1'>50</Price>", {{3, 0, 100}}},
      {"<Price Level='10' Increment='1'>100</Price>", {{5, 0, 95}}},
      {"<Price Increment='1000000'>2147483000</Price>", {{9, 0, 2147483647}}},
      {"<PriceList Level='3' Type='IN'>4,5,6</PriceList>", {{3, 1, 4}, {5, 1, 6}, {3, 0, -9}}},
      {"<PriceRepeat MaxGrade='2'/> <Price Grade='9'>10</Price>", {{1, 0, 10}, {1, 1, 10}, {1, 2, 10}, {1, 3, -9}}},
      {"<PriceEquation MaxLevel='30'>x*2</PriceEquation> <Price Level='2'>7</Price>",
       {{2, 0, 7}, {3, 0, 6}, {30, 0, 60}, {50, 0, 60}, {3, 1, -9}}},
      {"<Price>ten</Price>", {{1, 0, 0}}},
  };
  // Further rows: a list of type IN fills grade 1 from its level on, so 4,5,6 from level 3 puts 6
  // at level 5. A repeat copies the entry to grades 0 to 2. An entry of its own beats the
  // equation, and beyond MaxLevel the last level's result stays, 60 for level 50.
  for (auto& one : cases) {
    // No record contains -9, so it shows that nothing was found.
    ConditionValue<int> price = Price(one.children, -9);
    for (auto [level, grade, value] : one.answers) {
      EXPECT_EQ(price.Get(level, grade), value) << one.children << " at level " << level << ", grade " << grade;
    }
  }
}

TEST(ConditionValue, HoldsOtherTypesToo) {
  auto share = Price<float>("<Price Increment='0.1'>1.5</Price> <PriceList Type='in'>2,3</PriceList>");
  // Takes a level for each grade, then a factor for each: 1.5 * 2 from grade 0 at level 1, and 3 *
  // 0.5 from grade 1 at level 2.
  EXPECT_FLOAT_EQ(share.Get({1, 2}, 2, 0.5f), 4.5f);
  EXPECT_FLOAT_EQ(Price<float>("<Price Increment='0.1'>1.5</Price>").Get(4), 1.8f);
  // A double cannot hold this number exactly, so 64-bit values must not pass through one.
  EXPECT_EQ(Price<int64_t>("<Price>9000000000000000001</Price>").Get(1), 9000000000000000001);
  EXPECT_EQ(Price<int64_t>("<Price Increment='123456789012345'>0</Price>").Get(8), 864197523086415);
  EXPECT_EQ(Price<std::string>("<PriceList>a,,b c</PriceList>").Get(3), "b c");
  EXPECT_EQ(Price<std::string>("", "none").Get(3), "none");
}

TEST(ConditionValue, CountsAndListsItsEntries) {
  EXPECT_TRUE(Price("").Empty());
  EXPECT_EQ(Price("<PriceList>4,5</PriceList>").Count(), 2);
  EXPECT_EQ(Price("<PriceEquation MaxLevel='30'>x</PriceEquation>").Count(), 30);
  auto endless = Price("<PriceEquation>x</PriceEquation>");
  // Without MaxLevel there is no number of entries to tell, so a count of 0 does not mean empty.
  EXPECT_TRUE(!endless.Empty() && endless.Count() == 0);

  SmartXmlNode record = Record("<Add Grade='2' Level='4'>8,9</Add>");
  const TXMLElement* lists[] = {record.GetChild("Add")};
  auto entries = ConditionValue<int>::FromLists(lists).Entries();
  // Grade and level share one key, grade * 1000000 + level. The list starts at level 4 of grade 2
  // and goes on with 5.
  EXPECT_EQ(entries, (std::vector<std::pair<int, int>>{{2000004, 8}, {2000005, 9}}));
  EXPECT_EQ(ConditionValue<int>::GetLevel(2000004), 4);
  EXPECT_EQ(ConditionValue<int>::GetGrade(2000004), 2);
}

TEST(ConditionValue, RefusesWhatCannotBeRead) {
  for (auto bad : {"<Price Level='one'>1</Price>", "<PriceList>1,2,</PriceList>", "<PriceRepeat MaxGrade=''/>",
                   "<Price>1</Price><PriceRepeat MaxGrade='2000000000'/>", "<Price Grade='2148'>1</Price>",
                   "<PriceList Level='2147483647'>1,2</PriceList>"}) {
    // Unreadable numbers and keys that do not fit an int are refused: grade 2148 would need
    // 2148000000, and the second value of the last list a level beyond the largest int.
    EXPECT_THROW(Price(bad), std::exception) << bad;
  }
  const auto price = Price("<Price Level='3'>7</Price><PriceEquation>2*y</PriceEquation>");
  EXPECT_EQ(price.Get(3), 7) << "the rest holds";
  // An equation with an unknown name gives what an empty ConditionValue gives, while the entry at
  // level 3 still counts.
  EXPECT_EQ(price.Get(4), ConditionValue<int>().Get(4));
  // A million openings must end in an exception and not use up the stack.
  for (char opening : {'(', '-'}) EXPECT_THROW(CalculateEquation(std::string(1 << 20, opening), 1), std::exception);
}

TEST(ConditionValue, ChangesOnlyItsOwnEntries) {
  auto value = Price("<Price>1</Price><PriceList Type='in'>10</PriceList>"), copy = value;
  value.Set(100, 3, 2);
  EXPECT_TRUE(value.ContainsKey(3, 2));
  EXPECT_FALSE(copy.ContainsKey(3, 2));
  // 1 * 1 from grade 0, 10 * 2 from grade 1 and the new 100 * 3 from grade 2.
  EXPECT_EQ(value.Get({1, 1, 3}, 1, 2, 3), 321);
}

TEST(LevelCurve, FindsTheLevelOfATotal) {
  // Level 1 takes 100 to complete and level 2 takes 200; the 0 marks the last level. A total of
  // 250 is thus level 2 with 150, and 1000 stays at level 3 with 700 left over.
  auto curve = Price("<PriceList>100,200,0</PriceList>");
  for (auto [total, level, exp] : {std::array{250, 2, 150}, {300, 3, 0}, {1000, 3, 700}}) {
    EXPECT_EQ(Utility::GetLevelEXP(total, curve).level, level);
    EXPECT_EQ(Utility::GetLevelEXP(total, curve).exp, exp);
    EXPECT_EQ(Utility::GetBaseEXP(level, curve) + exp, total);
  }
}

// Equations round halves to the even neighbour, 2.5 to 2 and 3.5 to 4, unlike increments, which
// cut them off. The power binds before the sign, so -x^2 is -9 for -3. Dividing by zero gives 0,
// and results too large for an int stop at its limit.
TEST(LevelEquation, CalculatesAsTheServersDo) {
  struct Case {
    const char* equation;
    int level;
    double value;
    int rounded;
  } cases[] = {
      {"2*x^2+10", 3, 28, 28},
      {"2*x^2+10", 0, 10, 10},
      {"x^0.5*4", 2, 5.65685424949238, 6},
      {"x*0.5", 5, 2.5, 2},
      {"x*0.5", 7, 3.5, 4},
      {"1.005*x", 100, 100.5, 100},  // a half in decimal arithmetic, slightly less in binary
      {"x*2", -3, -6, -6},
      {"-x^2", -3, -9, -9},
      {" ( x - 1 ) * -( 4 - 2 ) / 8 ", 3, -0.5, 0},
      {"10-4-3", 1, 3, 3},
      {"5/x", 0, 0, 0},
      {"x*1000000000", 100, 1e11, INT32_MAX},
  };
  for (auto& one : cases) {
    EXPECT_DOUBLE_EQ(CalculateEquation(one.equation, one.level), one.value) << one.equation;
    auto node = Record("<E>" + std::string(one.equation) + "</E>");
    EXPECT_EQ(ConditionValue<int>::FromEquation(*node.GetChild("E")).Get(one.level), one.rounded) << one.equation;
  }
  // There are no implied products, functions or negative exponents, and a bracket cannot be raised
  // to a power.
  for (auto bad : {"", "x^-1", "2x", "(x", "x)", "(x+1)^2", "x**2", "sin(x)", "1,5", "."}) {
    EXPECT_THROW(CalculateEquation(bad, 1), std::invalid_argument) << bad;
  }
  // The equation itself is fine, but a negative number has no real root, so it depends on the
  // level whether this throws.
  EXPECT_THROW(CalculateEquation("x^0.5", -1), std::invalid_argument);
}
