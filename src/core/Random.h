#pragma once
// Random numbers and picks. What a SeededRandom draws comes out the same on every client and on the servers.
#include <algorithm>
#include <array>
#include <cstdint>
#include <utility>
#include <vector>

// Knuth's subtractive generator. Its numbers depend on every step being exactly as it is.
class SeededRandom {
 public:
  explicit SeededRandom(int32_t seed);

  int32_t Next();                                             // from 0 to 2^31 - 2
  int32_t Next(int32_t bound);                                // below the bound; throws for a negative one
  double NextDouble() { return Next() * (1.0 / INT32_MAX); }  // below 1
  float NextFloat() { return float(NextDouble()); }           // may be 1: limit an index made of it

 private:
  std::array<uint32_t, 56> table{};  // the first entry is not used
  int first = 0, second = 21;
};

namespace Utility {

// For what only this player sees.
int RandomRange(int min, int max);  // below `max`, or `min`
float RandomRange(float min, float max);

inline float GetRandomRange(SeededRandom& random, float min, float max) {
  return min + (max - min) * random.NextFloat();
}

// In place. `below(n)` draws a number from 0 to n - 1.
template <class List, class Below>
List& Shuffle(List& list, Below below) {
  for (int n = int(std::size(list)); n > 1; n--) {
    int drawn = below(n);
    std::swap(list[drawn], list[n - 1]);
  }
  return list;
}
template <class List>
List& Shuffle(List& list) {
  return Shuffle(list, [](int n) { return RandomRange(0, n); });
}

// An empty value when there is nothing to pick.
template <class T>
T PickOne(const std::vector<T>& items) {
  return items.empty() ? T() : items[RandomRange(0, int(items.size()))];
}

template <class T>
std::vector<T> PickMultiple(std::vector<T> items, size_t count) {
  Shuffle(items);
  items.erase(items.begin() + std::min(count, items.size()), items.end());
  return items;
}

template <class T>
std::vector<T> PickMultipleUsingSeed(std::vector<T> items, size_t count, int seed) {
  SeededRandom random(seed);
  Shuffle(items, [&](int n) { return random.Next(n); });
  items.erase(items.begin() + std::min(count, items.size()), items.end());
  return items;
}

// One, as probable as its weight; an empty value when the weights have no sum. `random()` draws a number from 0 to 1.
template <class T, class Weight, class Random>
T PickWeight(const std::vector<T>& items, Weight weight, Random random) {
  double sum = 0;
  for (const T& item : items) sum += weight(item);
  const float total = float(sum);
  if (total <= 0) return T();
  float left = total * float(random());
  for (const T& item : items) {
    const float one = weight(item);
    if (left <= one) return item;
    left -= one;
  }
  return T();
}

// `count` picks, each from all items and as probable as its weight.
template <class T, class Weight, class Random>
std::vector<T> PickWeight(const std::vector<T>& items, Weight weight, int count, Random random) {
  double total = 0;
  for (const T& item : items) total += std::max<float>(0, weight(item));
  std::vector<T> picked;
  for (int i = 0; i < count && total > 0; i++) {
    float left = float(random()) * float(total);
    for (const T& item : items) {
      float one = weight(item);
      if (one <= 0) continue;
      if (left <= one) {
        picked.push_back(item);
        break;
      }
      left -= one;
    }
  }
  return picked;
}
template <class T, class Weight>
std::vector<T> PickWeight(const std::vector<T>& items, Weight weight, int count) {
  return PickWeight(items, weight, count, [] { return RandomRange(0.0f, 1.0f); });
}

}  // namespace Utility
