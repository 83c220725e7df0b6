/*
 * Feeds five blocks of 20,000 pseudo-random bytes to the fuzzer's entry point from an ordinary
 * test; a crash in there fails the run.
 */
#include <gtest/gtest.h>

#include <random>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

// The fuzzer's requests, always the same ones.
TEST(Requests, HarmNobodyWhateverTheyAsk) {
  std::minstd_rand dice(37);
  for (int attack = 0; attack < 5; attack++) {
    std::vector<uint8_t> bytes(20'000);
    for (uint8_t& one : bytes) one = uint8_t(dice() >> 8);
    LLVMFuzzerTestOneInput(bytes.data(), bytes.size());
  }
}
