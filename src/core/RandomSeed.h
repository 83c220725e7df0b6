#pragma once

namespace Utility {
// From now on RandomRange draws the same numbers in every run: for tests, and for the game that plays by itself.
void SeedRandom(int seed);
}  // namespace Utility
