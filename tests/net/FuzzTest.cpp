#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size);

// One input for each path that the fuzzer found, and whatever it stumbles over later.
TEST(Messages, SurviveWhatTheFuzzerFound) {
  int count = 0;
  for (auto& file : std::filesystem::directory_iterator("tests/net/fuzz/inputs")) {
    SCOPED_TRACE(file.path());
    std::ifstream stream(file.path(), std::ios::binary);
    std::string bytes(std::istreambuf_iterator<char>(stream), {});
    LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    count++;
  }
  EXPECT_GT(count, 0);
}
