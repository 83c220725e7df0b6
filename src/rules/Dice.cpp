#include "rules/Dice.h"

#include "core/Random.h"

namespace {

SeededRandom numbers(1);

}  // namespace

void Dice::Seed(int seed) { numbers = SeededRandom(seed); }

double Dice::Share() { return numbers.NextDouble(); }
bool Dice::Chance(double percent) { return percent >= 100 || Share() * 100 < percent; }
int Dice::Between(int min, int max) { return max > min ? int(min + int64_t(Share() * (double(max) - min + 1))) : min; }
