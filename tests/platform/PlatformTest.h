/*
 * Gives tests of the platform a fresh device: a user folder of their own, empty preferences,
 * British English and hooks that only take notes. The constructor resets this before each test.
 * The destructor takes down services, canvas and templates again, so that nothing reaches the next
 * one.
 */
#pragma once
#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/files/Content.h"
#include "engine/stage/Stage.h"
#include "engine/storage/PreferenceStore.h"
#include "engine/storage/UserFolder.h"
#include "engine/template/Template.h"
#include "platform/PlatformManager.h"
#include "platform/Services.h"

using Lines = std::vector<std::string>;

// A new player's device, whose services are replaced where a test says so. What they and the game are asked for is
// written down.
class PlatformTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    // Runs once for the whole program, though each suite calls this function. The process number
    // in the name keeps programs that run side by side out of each other's folder.
    static const bool isChosen = [] {
      auto folder = std::filesystem::temp_directory_path() / ("platform_" + std::to_string(getpid()));
      ChooseUserFolder("test", folder);
      SetContentFolder("build/content");
      std::atexit([] { std::filesystem::remove_all(UserFolder()); });
      return true;
    }();
    (void)isChosen;
  }
  PlatformTest() {
    Preferences().DeleteAll();
    setenv("LANG", "en_GB.UTF-8", 1);
    PlatformManager::ClearLanguage();
    told.clear();
    platformHooks = {};
    platformHooks.showToast = [](const std::string& text) { told.push_back("toast " + text); };
    platformHooks.showAlert = [](const std::string& text, auto closed) {
      told.push_back("alert " + text);
      // Closes the alert at once, so that code waiting for the player's answer goes on.
      closed();
    };
  }
  ~PlatformTest() override {
    platformHooks = {};
    // Deletes the fakes. A derived fixture is destroyed before this point, so its pointers to them
    // are out of use.
    Platform() = Services();
    AlwaysCanvas()->DestroyChildren();
    ForgetTemplates();
    FreeDestroyed();
  }

  // Hands over the notes and starts anew, so each check sees only what came since the last.
  static Lines Told() { return std::exchange(told, {}); }

  static inline Lines told;
};
