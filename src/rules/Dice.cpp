/*
 * Draws from one shared generator, seeded with 1 until Seed replaces it. An added or skipped draw
 * therefore shifts all outcomes after it.
 */
#include "rules/Dice.h"

#include <cmath>

#include "core/Random.h"

namespace {

SeededRandom numbers(1);

}  // namespace

void Dice::Seed(int seed) { numbers = SeededRandom(seed); }

double Dice::Share() { return numbers.NextDouble(); }
// From 100 percent on no number is drawn, while 0 percent still uses one up.
bool Dice::Chance(double percent) { return percent >= 100 || Share() * 100 < percent; }
int Dice::Between(int min, int max) { return max > min ? int(min + int64_t(Share() * (double(max) - min + 1))) : min; }

int64_t Dice::Whole(double amount) {
  constexpr double noise = 1e-6;  // of sums that come out even
  // 2.3 gives 2, and 3 in 30 percent of cases; 2.9999999 counts as 3 without a draw.
  const double whole = std::floor(amount + noise), left = amount - whole;
  return int64_t(whole) + (left > noise && Chance(left * 100));
}
