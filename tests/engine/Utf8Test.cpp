#include "engine/text/Utf8.h"

#include <gtest/gtest.h>

TEST(Utf8, ReadsAnyBytes) {
  struct Case {
    std::string text;
    std::u32string codes;
  };
  const Case cases[] = {
      {"", U""},
      {"a한漢😀", U"a한漢😀"},
      {"\xFF\x80z", U"\uFFFD\uFFFDz"},
      {"\xED\x95", U"\uFFFD\uFFFD"},            // ends inside a character
      {"\xC0\xAF", U"\uFFFD\uFFFD"},            // a slash in two bytes
      {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},  // half of a pair
      {"\xF4\x90\x80\x80z", U"\uFFFD\uFFFD\uFFFD\uFFFDz"},
      {"\xE6\xBC<b>", U"\uFFFD\uFFFD<b>"},  // what follows is not swallowed
      {std::string("a\0b", 3), std::u32string(U"a\0b", 3)},
  };
  for (auto& [text, codes] : cases) {
    EXPECT_TRUE(ToCodePoints(text) == codes) << text;
    EXPECT_EQ(CountCodePoints(text), codes.size()) << text;
  }
}

TEST(Utf8, WritesAndCutsWholeCharacters) {
  EXPECT_EQ(ToUtf8(U"aé한😀"), "aé한😀");
  EXPECT_EQ(ToUtf8(std::u32string{0xD800, 0x110000}), "\uFFFD\uFFFD");
  EXPECT_EQ(CutCodePoints("가나다라", 1, 2), "나다");
  EXPECT_EQ(CutCodePoints("가나", 1), "나");
  EXPECT_EQ(CutCodePoints("가나", 5, 2), "");
}
