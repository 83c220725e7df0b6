/*
 * Checks reading content by name from packs and a folder, the pack format against damage, and the
 * passing of work between threads. Packs are asked first, in their order, and the folder last.
 * Both settings are shared by the whole program, so the content tests put them back at their end.
 * Posted work runs when RunPosted is called, so the thread tests decide themselves when a frame's
 * work is done.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "TestTools.h"
#include "engine/files/Content.h"
#include "engine/files/ContentPack.h"
#include "engine/files/Threads.h"

TEST(Content, IsReadBelowItsFolderOnly) {
  TempFolder folder;
  WriteTestFile(folder / "content/screens/a.xml", "<a/>");
  WriteTestFile(folder / "content/empty", "");
  WriteTestFile(folder / "secret", "x");
  SetContentFolder(folder / "content");
  EXPECT_EQ(ReadContent("screens/a.xml"), "<a/>");
  EXPECT_EQ(ReadContent("empty"), "");
  // The secret file does exist beside the folder, so these paths fail because they lead outside
  // and not because nothing is there.
  std::vector<std::string> none{"", "screens", "none", "../secret", "screens/../../secret", folder / "secret"};
  for (auto& name : none) EXPECT_EQ(ReadContent(name), std::nullopt) << name;
  SetContentFolder("content");
}

TEST(Content, PacksComeBeforeTheFolder) {
  TempFolder folder;
  WriteTestFile(folder / "first", BuildContentPack({{"a", "first"}, {"art/1", ""}, {"art/deep/2", ""}}));
  WriteTestFile(folder / "second", BuildContentPack({{"a", "second"}, {"b", "second"}}));
  for (auto name : {"a", "b", "c", "art/1", "art/3", "art/deep/4"}) WriteTestFile(folder / "content" / name, "folder");
  SetContentFolder(folder / "content");
  SetContentPacks({std::make_shared<ContentPack>(folder / "first"), std::make_shared<ContentPack>(folder / "second")});
  EXPECT_EQ(ReadContent("a"), "first");
  EXPECT_EQ(ReadContent("b"), "second");
  EXPECT_EQ(ReadContent("c"), "folder");
  // Names from pack and folder are merged, and art/1, which both have, appears once. Files in
  // deeper folders are not listed.
  EXPECT_EQ(ListContent("art"), (std::set<std::string>{"art/1", "art/3"}));
  EXPECT_TRUE(ListContent("../content").empty());
  ContentReader read = FindContent("a");
  SetContentPacks({});
  EXPECT_EQ(ReadContent("a"), "folder");
  EXPECT_EQ(read(), "first") << "a reader keeps its pack";
  SetContentFolder("content");
}

TEST(ContentPack, SurvivesAnyDamage) {
  TempFolder folder;
  const std::map<std::string, std::string> files{{"empty", ""}, {"packed", std::string(5000, 'x')}, {"short", "\x01"}};
  const std::string pack = BuildContentPack(files);
  EXPECT_LT(pack.size(), 200u);
  // The files that can be read; none when the pack is refused.
  auto open = [&](const std::string& bytes) {
    WriteTestFile(folder / "pack", bytes);
    std::map<std::string, std::string> read;
    // Guard catches what a refused pack throws, so the map then simply stays empty.
    Guard("test", "a damaged pack", [&] {
      ContentPack opened(folder / "pack");
      for (auto& [name, file] : opened.Files()) {
        if (auto content = opened.Read(name)) read[name] = *content;
      }
    });
    return read;
  };
  EXPECT_EQ(open(pack), files);
  EXPECT_TRUE(open(pack + "x").empty());
  for (size_t length = 0; length < pack.size(); length++) EXPECT_TRUE(open(pack.substr(0, length)).empty()) << length;
  for (size_t i = 0; i < pack.size(); i++) {
    for (int change : {0x01, 0x80, 0xFF}) {
      std::string damaged = pack;
      damaged[i] = char(damaged[i] ^ change);
      auto read = open(damaged);
      // Both maps are sorted, so includes compares names together with contents: a file may be
      // missing, but one that is read must be right.
      EXPECT_TRUE(std::ranges::includes(files, read)) << "nothing wrong is read: " << i;
      EXPECT_NE(read, files) << "and all damage is noticed: " << i;
    }
  }
}

TEST(Threads, PostedWorkRunsInOrderAndSurvivesFailures) {
  std::vector<int> ran;
  PostToMain([&] { ran.push_back(1), PostToMain([&] { ran.push_back(3); }); });
  // Thrown between two other pieces of work to show that the one after it still runs.
  PostToMain([] { throw std::runtime_error("meant to fail"); });
  PostToMain([&] { ran.push_back(2); });
  RunPosted();
  EXPECT_EQ(ran, (std::vector{1, 2}));  // what was posted meanwhile belongs to the next frame
  RunPosted();
  EXPECT_EQ(ran, (std::vector{1, 2, 3}));
}

TEST(Threads, BackgroundWorkAlwaysAnswersAndIsReleasedOnTheMainThread) {
  int answers = 0, released = 0;
  // The deleter counts a release if it runs on the thread that made the token. Held by the
  // callback, the token shows where the callback is destroyed.
  auto token = [&, main = std::this_thread::get_id()] {
    return std::shared_ptr<int>(new int,
                                [&, main](int* p) { delete p, released += std::this_thread::get_id() == main; });
  };
  for (int i = 0; i < 100; i++) {
    auto work = [i] { return i % 2 ? i : throw std::runtime_error("meant to fail"); };
    // Work with an even number fails, and its callback still comes, with 0 as the result.
    RunInBackground(nullptr, work, [&, i, held = token()](int result) { answers += result == (i % 2 ? i : 0); });
  }
  // Callbacks run inside RunPosted on this thread, so the plain counters need no lock.
  EXPECT_TRUE(Eventually([&] { return RunPosted(), answers == 100; }));
  EXPECT_EQ(released, 100);
}
