/*
 * Holds two kinds of generator. A SeededRandom fills a table of 55 numbers from its seed and draws
 * by subtracting one entry from another; RandomRange shares one generator, which starts from the
 * system's random device until SeedRandom seeds it.
 */
#include "core/Random.h"

#include <cstdlib>
#include <random>
#include <stdexcept>

#include "core/RandomSeed.h"

static std::minstd_rand& Unseeded() {
  static std::minstd_rand generator{std::random_device{}()};
  return generator;
}

// a - b, brought back into the range of the generator's numbers. Overflow wraps around, which half of all seeds need.
static uint32_t Difference(uint32_t a, uint32_t b) {
  uint32_t difference = a - b;
  return int32_t(difference) < 0 ? difference + INT32_MAX : difference;
}

SeededRandom::SeededRandom(int32_t seed) {
  // INT32_MIN has no positive counterpart in 32 bits, so it counts as INT32_MAX. A seed and its
  // negative give the same numbers.
  uint32_t next = 161803398u - uint32_t(seed == INT32_MIN ? INT32_MAX : std::abs(seed)), value = 1;
  table[55] = next;
  for (int i = 1; i < 55; i++) {
    // 21 and 55 have no common factor, so places 1 to 54 are each filled once.
    int place = 21 * i % 55;
    table[place] = value;
    value = Difference(next, value);
    next = table[place];
  }
  for (int round = 0; round < 4; round++) {
    for (int i = 1; i < 56; i++) table[i] = Difference(table[i], table[1 + (i + 30) % 55]);
  }
}

int32_t SeededRandom::Next() {
  first = first % 55 + 1;
  second = second % 55 + 1;
  uint32_t value = table[first] - table[second];
  // INT32_MAX itself would make NextDouble 1 and Next(bound) the bound.
  if (value == INT32_MAX) value--;
  if (int32_t(value) < 0) value += INT32_MAX;
  return int32_t(table[first] = value);
}

int32_t SeededRandom::Next(int32_t bound) {
  if (bound < 0) throw std::invalid_argument("a random number needs a bound of 0 or more");
  return int32_t(NextDouble() * bound);
}

void Utility::SeedRandom(int seed) { Unseeded().seed(uint32_t(SeededRandom(seed).Next())); }

int Utility::RandomRange(int min, int max) {
  return max <= min ? min : std::uniform_int_distribution(min, max - 1)(Unseeded());
}
float Utility::RandomRange(float min, float max) {
  return min + (max - min) * std::uniform_real_distribution<float>()(Unseeded());
}
