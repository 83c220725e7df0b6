#include "core/Random.h"

#include <gtest/gtest.h>

#include "core/Collections.h"

using namespace Utility;

TEST(SeededRandom, DrawsTheNumbersOfTheServers) {
  struct Case {
    int seed;
    std::vector<int> draws;
  } cases[] = {
      {0, {1559595546, 1755192844, 1649316166}},         {1, {534011718, 237820880, 1002897798}},
      {42, {1434747710, 302596119, 269548474}},          {12345, {143337951, 150666398, 1663795458}},
      {1000000000, {1965755388, 874852998, 527432995}},  {2000000000, {224431583, 2141996799, 1553033465}},
      {INT32_MAX, {1559595546, 1755192844, 1649316172}}, {INT32_MIN, {1559595546, 1755192844, 1649316172}},
      {-42, {1434747710, 302596119, 269548474}},
  };
  for (auto& [seed, draws] : cases) {
    SeededRandom random(seed);
    for (int draw : draws) EXPECT_EQ(random.Next(), draw) << seed;
  }
  SeededRandom random(0);
  for (int draw : {72, 81, 76, 55, 20}) EXPECT_EQ(random.Next(100), draw);
  EXPECT_FLOAT_EQ(SeededRandom(1).NextFloat(), 0.24866858f);
}

TEST(SeededRandom, PicksTheSameEverywhere) {
  // With seed 0 the places 3, 3, 2, 1 are drawn for five, four, three and two items.
  EXPECT_EQ(PickMultipleUsingSeed(std::vector{1, 2, 3, 4, 5}, 9, 0), (std::vector{1, 2, 3, 5, 4}));
  EXPECT_EQ(PickMultipleUsingSeed(std::vector{1, 2, 3, 4, 5}, 2, 0), (std::vector{1, 2}));
}

TEST(Picks, FollowTheWeights) {
  auto weight = [](int item) { return float(item); };
  auto half = [] { return 0.5f; };
  EXPECT_EQ(PickWeight(std::vector{1, 2, 3}, weight, 1, half), std::vector{2});
  EXPECT_EQ(PickWeight(std::vector{1, 2, 3}, weight, half), 2);
  EXPECT_EQ(PickWeight(std::vector{-1, 4}, weight, [] { return 0.5f; }), 4);
  EXPECT_EQ(PickWeight(std::vector{-1, 0}, weight, half), 0);
  EXPECT_EQ(PickWeight(std::vector{5}, weight, 3), (std::vector{5, 5, 5}));
  EXPECT_EQ(PickWeight(std::vector{-1, 0, 4}, weight, 2, [] { return 0.0f; }), (std::vector{4, 4}));
  EXPECT_EQ(PickWeight(std::vector{-1, 0}, weight, 3, half), std::vector<int>{});
  EXPECT_EQ(PickOne(std::vector<int>{}), 0);
}

TEST(Collections, AnswerWhateverTheIndex) {
  std::vector list{10, 20, 30};
  EXPECT_EQ(GetSafe(list, -1, 7), 7);
  EXPECT_EQ(GetSafe(list, 3), 0);
  EXPECT_EQ(GetSafe(list, 2), 30);
  EXPECT_EQ(GetClamped(list, -5), 10);
  EXPECT_EQ(GetClamped(list, 1000), 30);
  EXPECT_EQ(GetClamped(std::vector<int>{}, 0, 7), 7);
  EXPECT_EQ(GetValueOrDefault(std::map<int, int>{{1, 2}}, 1), 2);
  EXPECT_EQ(GetValueOrDefault(std::map<int, int>{{1, 2}}, 3, 7), 7);
}

TEST(Collections, ForgetWhatIsOld) {
  CyclicList<int> chat(3);
  for (int line : {1, 2, 3, 4}) chat.Add(line);
  chat.RemoveAt(0);
  chat.Add(5);
  EXPECT_EQ(std::vector(chat.begin(), chat.end()), (std::vector{3, 4, 5}));

  CircularDictionary<std::string, int> places(2);
  places.Add("a", 1);
  places.Add("b", 2);
  places.Add("a", 3);  // now newer than b
  places.Add("c", 4);
  EXPECT_FALSE(places.ContainsKey("b"));
  EXPECT_EQ(places["a"], 3);
  EXPECT_THROW(places["b"], std::out_of_range);
  EXPECT_TRUE(places.Remove("a"));
  EXPECT_FALSE(places.Remove("a"));
}
