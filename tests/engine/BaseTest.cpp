#include <gtest/gtest.h>

#include "engine/base/Color.h"
#include "engine/base/Enum.h"
#include "engine/base/Guard.h"

ENUM(Grade, None = -1, Common, Rare = 1 << 3, Epic)

TEST(Enum, ValuesHaveNames) {
  EXPECT_EQ(NameOf(Grade::Epic), "Epic");
  EXPECT_EQ(NameOf(Grade(5)), "");
  EXPECT_EQ(ParseEnum<Grade>("rare"), Grade::Rare);
  EXPECT_EQ(ParseEnum<Grade>("none"), Grade::None);
  EXPECT_EQ(ParseEnum<Grade>("no"), std::nullopt);
}

TEST(Color, ReadsEveryForm) {
  Color color;
  ASSERT_TRUE(Color::Parse("#f00", color));
  EXPECT_EQ(Color32(color), (Color32{255, 0, 0, 255}));
  ASSERT_TRUE(Color::Parse("#10203040", color));
  EXPECT_EQ(Color32(color), (Color32{16, 32, 48, 64}));
  ASSERT_TRUE(Color::Parse("vermilion", color));
  EXPECT_EQ(Color32(color), (Color32{0xD1, 0x38, 0x22, 255}));
  for (auto bad : {"", "#", "#12", "#12345g", "nothing"}) EXPECT_FALSE(Color::Parse(bad, color)) << bad;
}

TEST(Guard, EndsOnlyTheCallThatFailed) {
  std::vector<int> list{1, 2};
  EXPECT_FALSE(Guard("test", "a bad index", [&] { At(list, -1) = 3; }));
  EXPECT_FALSE(Guard("test", "a bad index", [&] { At(list, 2) = 3; }));
  EXPECT_TRUE(Guard("test", "a good index", [&] { At(list, 1) = 3; }));
  EXPECT_EQ(list, (std::vector{1, 3}));
  EXPECT_EQ(Ratio(3, 0), 0);
  EXPECT_EQ(Ratio(3.0f, 2), 1.5f);
}

TEST(Saturate, EndsAtTheEndsOfTheRange) {
  static_assert(Saturate<int>(-2.9) == -2 && Saturate<int>(3e38f) == INT32_MAX && Saturate<int>(-3e9) == INT32_MIN);
  static_assert(Saturate<int>(2147483648.0f) == INT32_MAX && Saturate<int64_t>(1e19f) == INT64_MAX);
  static_assert(Saturate<int>(UINT64_MAX) == INT32_MAX && Saturate<uint32_t>(-1) == 0);
  EXPECT_EQ(Saturate<int>(std::numeric_limits<float>::quiet_NaN()), 0);
}
