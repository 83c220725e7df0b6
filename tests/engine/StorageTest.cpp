#include <gtest/gtest.h>

#include "TestTools.h"
#include "engine/base/Log.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/ProtectedStore.h"
#include "engine/storage/UserFolder.h"

namespace fs = std::filesystem;
using namespace std::string_literals;

namespace {

std::string logged;

struct Storage : testing::Test {
  Storage() {
    logged.clear();
    before = SetLogListener([](LogLevel, const std::string& line) { logged += line + "\n"; });
  }
  ~Storage() override { SetLogListener(before); }

  TempFolder folder;
  LogListener before;
};

}  // namespace

TEST_F(Storage, KeepsThreeKindsOfEntriesAcrossRuns) {
  {
    PreferenceStore store(folder / "a"), other(folder / "b");
    store.SetInt("id", INT64_MIN);
    store.SetFloat("whole", 2);
    store.SetFloat("fine", 0.1f);
    store.SetText("words", "7 \"\n구름\0"s + '\x01');
    store.SetText("number", "7");
    other.SetInt("id", 5);
  }
  PreferenceStore store(folder / "a"), other(folder / "b");
  EXPECT_EQ(store.GetInt("id"), INT64_MIN);
  EXPECT_EQ(store.GetFloat("whole"), 2);
  EXPECT_EQ(float(store.GetFloat("fine")), 0.1f);
  EXPECT_EQ(store.GetText("words"), "7 \"\n구름\0"s + '\x01');
  EXPECT_EQ(other.GetInt("id"), 5);
  EXPECT_FALSE(other.Has("words"));

  // Another kind reads as the default.
  EXPECT_EQ(store.GetInt("whole", -1), -1);
  EXPECT_EQ(store.GetInt("number", -1), -1);
  EXPECT_EQ(store.GetFloat("id", -1), -1);
  EXPECT_EQ(store.GetText("id", "none"), "none");
}

TEST_F(Storage, FlushWritesOnceAFrameWhatTheFrameChanged) {
  PreferenceStore store(folder / "a");
  store.SetInt("n", 1);
  store.Update();
  EXPECT_FALSE(fs::exists(folder / "a"));
  store.Flush();
  EXPECT_FALSE(fs::exists(folder / "a"));
  store.SetInt("n", 2);
  store.Update();
  EXPECT_TRUE(Eventually([&] { return fs::exists(folder / "a"); }));
  EXPECT_EQ(PreferenceStore(folder / "a").GetInt("n"), 2);

  store.DeleteAll();
  store.WriteNow();
  EXPECT_FALSE(PreferenceStore(folder / "a").Has("n"));
}

TEST_F(Storage, WhereNoThreadIsLeftItIsWrittenAtOnce) {
  pthread_attr_t usual, tooLarge;
  pthread_getattr_default_np(&usual);
  pthread_getattr_default_np(&tooLarge);
  pthread_attr_setstacksize(&tooLarge, size_t(1) << 47);  // more than there are addresses
  pthread_setattr_default_np(&tooLarge);
  PreferenceStore store(folder / "a");
  store.SetInt("n", 1);
  store.Flush();
  store.Update();
  pthread_setattr_default_np(&usual);
  EXPECT_EQ(PreferenceStore(folder / "a").GetInt("n"), 1);
}

TEST_F(Storage, ADamagedFileGivesTheVersionBefore) {
  for (std::string damaged : {"", "{\"n\": 1", "[1]", "\xff\xff"}) {
    for (int n : {1, 2}) {
      PreferenceStore store(folder / "a");
      store.SetInt("n", n);
    }
    WriteTestFile(folder / "a", damaged);
    logged.clear();
    {
      PreferenceStore store(folder / "a");
      EXPECT_EQ(store.GetInt("n"), 1) << damaged;
      EXPECT_NE(logged.find("damaged"), std::string::npos);
      EXPECT_EQ(ReadTestFile(folder / "a.damaged"), damaged);
      store.SetInt("n", 3);
    }
    EXPECT_EQ(PreferenceStore(folder / "a").GetInt("n"), 3);
  }
}

TEST_F(Storage, WhatTheDiskRefusesIsWrittenLater) {
  fs::create_directories(folder / "a.next");  // in the way of the file to write
  PreferenceStore store(folder / "a");
  store.SetInt("n", 1);
  store.Flush();
  store.Update();
  store.WriteNow();
  EXPECT_NE(logged.find("cannot be written"), std::string::npos);
  fs::remove(folder / "a.next");
  store.WriteNow();
  EXPECT_EQ(PreferenceStore(folder / "a").GetInt("n"), 1);
}

TEST_F(Storage, SecretsAreEncryptedForTheirOwnerAndNeverLogged) {
  const std::string secret = "guest-4711-secret";
  OpenProtectedFiles(folder.path)->Set("GUEST_SNS_ID", secret);
  EXPECT_EQ(OpenProtectedFiles(folder.path)->Get("GUEST_SNS_ID"), secret);
  for (auto& file : fs::directory_iterator(folder.path)) {
    EXPECT_EQ(ReadTestFile(file).find("4711"), std::string::npos) << file;
    EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file;
  }

  // One changed bit: the version before counts.
  OpenProtectedFiles(folder.path)->Set("LOGIN_TOKEN", "second");
  std::string bytes = ReadTestFile(folder / "secrets");
  bytes[20] ^= 1;
  WriteTestFile(folder / "secrets", bytes);
  auto store = OpenProtectedFiles(folder.path);
  EXPECT_EQ(store->Get("GUEST_SNS_ID"), secret);
  EXPECT_EQ(store->Get("LOGIN_TOKEN"), "");

  // A deleted secret does not come back with the version before.
  store->Delete("GUEST_SNS_ID");
  WriteTestFile(folder / "secrets", "damaged");
  EXPECT_EQ(OpenProtectedFiles(folder.path)->Get("GUEST_SNS_ID"), "");
  EXPECT_NE(logged.find("damaged"), std::string::npos);
  EXPECT_EQ(logged.find("4711"), std::string::npos);
}

TEST_F(Storage, ASecretThatTheDiskRefusesIsWrittenLater) {
  for (const char* file : {"secrets", "secrets.key"}) {
    fs::path home = folder / file, obstacle = home / (std::string(file) + ".next");  // in the way of the file to write
    fs::create_directories(obstacle);
    auto store = OpenProtectedFiles(home);
    store->Set("GUEST_SNS_ID", "guest");
    EXPECT_FALSE(store->Save());
    fs::remove(obstacle);
    EXPECT_TRUE(store->Save());
    EXPECT_EQ(OpenProtectedFiles(home)->Get("GUEST_SNS_ID"), "guest") << file;
  }
}

TEST_F(Storage, ADamagedKeyCostsNoSecret) {
  OpenProtectedFiles(folder.path)->Set("GUEST_SNS_ID", "guest");
  const std::string whole = ReadTestFile(folder / "secrets.key");
  std::string flipped = whole;
  flipped[3] ^= 1;
  for (const char* copy : {"secrets.key", "secrets.key.previous", "secrets.key"}) {  // each is mended in time
    for (const std::string& bytes : {flipped, whole.substr(0, 9), whole.substr(0, 32)}) {
      WriteTestFile(folder / copy, bytes);
      EXPECT_EQ(OpenProtectedFiles(folder.path)->Get("GUEST_SNS_ID"), "guest") << copy;
    }
  }

  // Without any key the newest secrets are put aside, for a key that turns up again.
  OpenProtectedFiles(folder.path)->Set("LOGIN_TOKEN", "newer");
  const std::string newest = ReadTestFile(folder / "secrets");
  for (const char* copy : {"secrets.key", "secrets.key.previous"}) fs::remove(folder / copy);
  OpenProtectedFiles(folder.path);
  EXPECT_EQ(ReadTestFile(folder / "secrets.damaged"), newest);
}

TEST_F(Storage, TheUserFolderIsChosenAtStart) {
  setenv("XDG_DATA_HOME", folder.path.c_str(), true);
  setenv("USER_FOLDER", "", true);
  ChooseUserFolder("game");
  EXPECT_TRUE(fs::equivalent(UserFolder(), folder / "game"));
  setenv("USER_FOLDER", (folder / "second").c_str(), true);
  ChooseUserFolder("game");
  EXPECT_EQ(UserFolder(), folder / "second");
  EXPECT_EQ(fs::status(UserFolder()).permissions(), fs::perms::owner_all);
  ChooseUserFolder("game", folder / "third/deep");
  EXPECT_EQ(UserFolder(), folder / "third/deep");
}
