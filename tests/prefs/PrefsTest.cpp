#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/Log.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "prefs/GamePrefs.h"

namespace {

// The program's own store in a folder that is gone after the tests. A new object for a key reads what another has
// stored, as it would after a restart.
struct Prefs : testing::Test {
  static void SetUpTestSuite() {
    ChooseUserFolder("test", std::filesystem::temp_directory_path() / ("prefs_" + std::to_string(getpid())));
  }
  static void TearDownTestSuite() {
    Preferences().DeleteAll();
    Preferences().WriteNow();
    std::filesystem::remove_all(UserFolder());
  }
  Prefs() {
    Preferences().DeleteAll();
    GamePrefs<>::ClearAll();
    errors = 0;
    SetLogListener([](LogLevel level, const std::string&) { errors += level == LogLevel::Error; });
  }
  ~Prefs() override { SetLogListener(nullptr); }

  static inline int errors;
};

template <class T>
T AfterRestart(const char* key) {
  return GamePrefs<T>(key, T()).Get();
}

}  // namespace

TEST_F(Prefs, KeepEveryType) {
  GamePrefs<int>("int", 0, {.autoSave = true}).Set(-7);
  GamePrefs<bool>("bool", false, {.autoSave = true}).Set(true);
  GamePrefs<float>("float", 0, {.autoSave = true}).Set(0.1f);
  GamePrefs<int64_t>("long", 0, {.autoSave = true}).Set(INT64_MIN);
  GamePrefs<double>("double", 0, {.autoSave = true}).Set(1736726399.125);
  EXPECT_EQ(AfterRestart<int>("int"), -7);
  EXPECT_EQ(AfterRestart<bool>("bool"), true);
  EXPECT_EQ(AfterRestart<float>("float"), 0.1f);
  EXPECT_EQ(AfterRestart<int64_t>("long"), INT64_MIN);
  EXPECT_EQ(AfterRestart<double>("double"), 1736726399.125);

  // As earlier versions have stored them
  EXPECT_EQ(Preferences().GetInt("bool"), 1);
  EXPECT_EQ(Preferences().GetText("long"), "-9223372036854775808");
  EXPECT_EQ(Preferences().GetText("double"), "1736726399.125");
}

TEST_F(Prefs, WriteOnlyWhenTheyShould) {
  GamePrefs<int> manual("manual", 5);
  manual.Set(6);
  EXPECT_FALSE(Preferences().Has("manual"));
  manual.Save();
  EXPECT_EQ(AfterRestart<int>("manual"), 6);

  Preferences().SetInt("flag", 2);
  GamePrefs<bool>("flag", false, {.autoSave = true}).Get();
  EXPECT_EQ(Preferences().GetInt("flag"), 1);

  // The default too replaces what is stored.
  GamePrefs<int>("manual", 5, {.autoSave = true}).Set(5);
  EXPECT_EQ(AfterRestart<int>("manual"), 5);
  GamePrefs<int>("untouched", 5, {.autoSave = true}).Get();
  EXPECT_FALSE(Preferences().Has("untouched"));
}

TEST_F(Prefs, TellTheirValue) {
  std::vector<std::string> told;
  auto tell = [&](const char* what) {
    return [&told, what](int value) { told.push_back(what + std::to_string(value)); };
  };
  auto take = [&] { return std::exchange(told, {}); };
  using Told = std::vector<std::string>;

  GamePrefs<int> fresh("volume", 5, {.autoSave = true}, tell("changed "), tell("first "));
  fresh.InvokeOnValueChanged();
  EXPECT_EQ(take(), Told{"first 5"});
  fresh.InvokeOnValueChanged();
  EXPECT_EQ(take(), Told{"changed 5"});
  fresh.Set(5);
  EXPECT_EQ(take(), Told{});
  fresh.Set(7);
  EXPECT_EQ(take(), Told{"changed 7"});

  GamePrefs<int> restarted("volume", 5, {.autoSave = true}, tell("changed "), tell("first "));
  restarted.InvokeOnValueChanged();
  EXPECT_EQ(take(), (Told{"changed 7", "first 7"}));
}

TEST_F(Prefs, BelongToTheChosenChain) {
  GamePrefs<int> goods("GOODS", -1, {.autoSave = true, .eachChain = true});
  goods.Set(3);
  EXPECT_EQ(Preferences().GetInt("CHAIN_-1_GOODS"), 3);
  selectedChainID.Set(2);
  GamePrefs<>::ClearAll();
  EXPECT_EQ(goods.Get(), -1);
  goods.Set(4);
  EXPECT_EQ(Preferences().GetInt("CHAIN_2_GOODS"), 4);
  selectedChainID.Set(-1);
  GamePrefs<>::ClearAll();
  EXPECT_EQ(goods.Get(), 3);
}

TEST_F(Prefs, ReadDamagedEntriesAsTheirDefault) {
  Preferences().SetText("long", "12x");
  Preferences().SetText("double", "");
  Preferences().SetText("int", "5");
  EXPECT_EQ(GamePrefs<int64_t>("long", 3).Get(), 3);
  EXPECT_EQ(GamePrefs<double>("double", 3).Get(), 3);
  EXPECT_EQ(errors, 2);
  EXPECT_EQ(GamePrefs<int>("int", 3).Get(), 3);

  Preferences().SetText("list", "3,,x,5,3");
  GameListPrefs<int> list("list");
  EXPECT_EQ(list.Get(), (std::vector{3, 5, 3}));
  list.Remove(3);
  EXPECT_EQ(list.Get(), (std::vector{5, 3}));
  EXPECT_EQ(GameHashSetPrefs<int>("list").Get(), (std::vector{3, 5}));
  EXPECT_GE(errors, 4);
}

TEST_F(Prefs, ListsKeepTheirOrder) {
  int saves = 0;
  GameListPrefs<int> list("list", {.autoSave = true}, [&] { saves++; });
  for (int member : {3, 5, 4, 3}) list.Add(member);
  list.Remove(9);
  EXPECT_EQ(Preferences().GetText("list"), "3,5,4");
  EXPECT_EQ(saves, 3);
  EXPECT_EQ(GameListPrefs<int>("list").Get(), (std::vector{3, 5, 4}));
  EXPECT_TRUE(GameListPrefs<std::string>("list").Contains("5"));

  list.Clear();
  EXPECT_EQ(list.Get(), (std::vector{3, 5, 4})) << "the stored entry stays";
}

TEST_F(Prefs, ALinkWithACommaIsStillOneAfterARestart) {
  Preferences().SetText("links", "1|100|Popup_Stats:2,2|100|Popup_Pet");  // of an earlier run
  GameListPrefs<std::string>("links", {.autoSave = true}).Add("3|100|Popup_Dialog:a,b");
  EXPECT_EQ(GameListPrefs<std::string>("links").Get(),
            (std::vector<std::string>{"1|100|Popup_Stats:2", "2|100|Popup_Pet", "3|100|Popup_Dialog:a,b"}));
}
