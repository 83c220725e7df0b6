#pragma once
#include <cstdint>
#include <vector>

#include "core/Clock.h"
#include "net/messages/Names.h"

// The place of each row, the best first: equals share one, and the next is counted on: 1, 2, 2, 4.
template <class Rows, class AreEqual>
std::vector<int> PlacesOf(const Rows& rows, AreEqual areEqual) {
  std::vector<int> places;
  for (int i = 0; i < int(rows.size()); i++)
    places.push_back(i > 0 && areEqual(rows[i - 1], rows[i]) ? places.back() : i + 1);
  return places;
}
std::vector<int> PlacesOf(const network::GetRankings_Result& result, bool byScoreFloat);

// Some boards rank who was first among equals: the value stands above the time in one number.
constexpr int64_t scoreUnit = INT32_MAX;
constexpr int64_t FloorOfScore(int64_t score) { return score / scoreUnit; }  // of the moonlight tower
inline int64_t RankPointOfScore(int64_t score, int now) {
  return int64_t(uint64_t(score) + uint64_t(now)) / scoreUnit - 1;
}

// Of a ranked duel; whoever attacked is the away side.
bool HasWon(const network::TMatch& match, int64_t playerID);
