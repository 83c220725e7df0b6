#include "pack/Pack.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

TEST(Pack, MakesAgainOnlyWhatChanged) {
  std::string name = testing::TempDir() + "packXXXXXX";
  std::filesystem::path folder = mkdtemp(name.data());
  std::string made;
  auto pack = [&](std::map<std::string, std::string> files) {
    made.clear();
    Target target(folder / "content", folder / "notes");
    for (auto& [file, inputs] : files)
      target.Make(file, inputs, [&] {
        made += file;
        return inputs;
      });
    target.DeleteOthers();
    return made;
  };
  EXPECT_EQ(pack({{"a", "1"}, {"b", "1"}, {"c", "1"}}), "abc");
  EXPECT_EQ(pack({{"a", "1"}, {"b", "2"}, {"c", "1"}}), "b");
  EXPECT_EQ(ReadText(folder / "content/b"), "2");
  std::filesystem::remove(folder / "content/c");
  EXPECT_EQ(pack({{"b", "2"}, {"c", "1"}}), "c");
  EXPECT_FALSE(std::filesystem::exists(folder / "content/a"));
  std::filesystem::remove_all(folder);
}

}  // namespace
