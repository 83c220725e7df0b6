#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>

#include "TestTools.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"

TEST(Content, IsReadBelowItsFolderOnly) {
  TempFolder folder;
  WriteTestFile(folder / "content/screens/a.xml", "<a/>");
  WriteTestFile(folder / "content/empty", "");
  WriteTestFile(folder / "secret", "x");
  SetContentFolder(folder / "content");
  EXPECT_EQ(ReadContent("screens/a.xml"), "<a/>");
  EXPECT_EQ(ReadContent("empty"), "");
  std::vector<std::string> none{"", "screens", "none", "../secret", "screens/../../secret", folder / "secret"};
  for (auto& name : none) EXPECT_EQ(ReadContent(name), std::nullopt) << name;

  std::optional<std::string> read;
  std::thread::id thread;
  ReadContentInBackground(nullptr, "screens/a.xml",
                          [&](auto bytes) { read = bytes, thread = std::this_thread::get_id(); });
  EXPECT_TRUE(Eventually([&] { return RunPosted(), read.has_value(); }));
  EXPECT_EQ(read, "<a/>");
  EXPECT_EQ(thread, std::this_thread::get_id());
  SetContentFolder("content");
}

TEST(Threads, PostedWorkRunsInOrderAndSurvivesFailures) {
  std::vector<int> ran;
  PostToMain([&] { ran.push_back(1), PostToMain([&] { ran.push_back(3); }); });
  PostToMain([] { throw std::runtime_error("meant to fail"); });
  PostToMain([&] { ran.push_back(2); });
  RunPosted();
  EXPECT_EQ(ran, (std::vector{1, 2}));  // what was posted meanwhile belongs to the next frame
  RunPosted();
  EXPECT_EQ(ran, (std::vector{1, 2, 3}));
}

TEST(Threads, BackgroundWorkAlwaysAnswersAndIsReleasedOnTheMainThread) {
  int answers = 0, released = 0;
  auto token = [&, main = std::this_thread::get_id()] {
    return std::shared_ptr<int>(new int,
                                [&, main](int* p) { delete p, released += std::this_thread::get_id() == main; });
  };
  for (int i = 0; i < 100; i++) {
    auto work = [i] { return i % 2 ? i : throw std::runtime_error("meant to fail"); };
    RunInBackground(nullptr, work, [&, i, held = token()](int result) { answers += result == (i % 2 ? i : 0); });
  }
  EXPECT_TRUE(Eventually([&] { return RunPosted(), answers == 100; }));
  EXPECT_EQ(released, 100);
}
