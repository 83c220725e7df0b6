/*
 * Checks what PlatformManager and its neighbours learn from the device and pass on to it:
 * language, fonts, web addresses, system events, reviews and analytics. The device is played by
 * environment variables, stored preferences, pushed SDL events and fake services. Handlers and
 * fakes note their calls in the fixture's list, which Told() empties at each check.
 */
#include <SDL.h>

#include "PlatformTest.h"
#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/files/Threads.h"
#include "engine/frame/Time.h"
#include "platform/InAppReviewManager.h"

namespace {

struct DeviceTest : PlatformTest {};

}  // namespace

TEST(Language, IsFoundByCode) {
  using enum SystemLanguage;
  // The numbers matter because a choice is stored as one: 41 is read back as traditional Chinese
  // further down.
  EXPECT_EQ(int(Korean), 23);
  EXPECT_EQ(int(Unknown), 43);
  struct Case {
    const char *code, *country;
    SystemLanguage expected;
  };
  // For Chinese the country decides: TW or a script such as Hant means traditional, and no country
  // at all means simplified.
  const Case cases[] = {{"ko", "KR", Korean},
                        {"en", "", English},
                        {"zh", "CN", ChineseSimplified},
                        {"zh", "", ChineseSimplified},
                        {"zh", "TW", ChineseTraditional},
                        {"zh", "Hant_HK", ChineseTraditional},
                        {"nb", "NO", Norwegian},
                        {"tlh", "", Unknown}};
  for (auto& [code, country, expected] : cases) EXPECT_EQ(FindLanguage(code, country), expected) << code << country;
}

TEST_F(DeviceTest, PlayersChoiceComesBeforeTheDevicesLanguage) {
  setenv("LANG", "ko_KR.UTF-8", 1);
  // The machine that runs the test may list other languages here, and only LANG is meant to count.
  unsetenv("LANGUAGE");
  PlatformManager::ClearLanguage();
  EXPECT_TRUE(IsKorean());
  EXPECT_EQ(PlatformManager::GetCountry(), "KR");

  Preferences().SetInt("Popup_Language_Selected", 41);
  // Makes the next question look at the preferences again instead of keeping the earlier answer.
  PlatformManager::ClearLanguage();
  EXPECT_EQ(GetLanguage(), "ChineseTraditional");
  EXPECT_TRUE(PlatformManager::IsChinese());

  // Numbers outside the enumeration are passed over, and the device's Korean from LANG counts
  // again.
  for (int damaged : {-1, 44}) {
    Preferences().SetInt("Popup_Language_Selected", damaged);
    PlatformManager::ClearLanguage();
    EXPECT_EQ(PlatformManager::GetSystemLanguage(), SystemLanguage::Korean);
  }
}

TEST(Fonts, FallbacksAreRegularOnesInOrderOfTheirFamilies) {
  const Lines installed = {"/f/Nanum.ttf",  "/f/NotoSans-Bold.ttf", "/f/NotoSans.ttf", "/f/Comic.ttf",
                           "/f/Roboto.ttf", "/f/NotoSerif.ttf",     "/f/NotoSans.ttf"};
  // The order of the installed files does not matter. The bold file and Comic are left out, and
  // NotoSans, which is listed twice, comes once.
  EXPECT_EQ(FallbackFonts(installed), Lines({"/f/Roboto.ttf", "/f/NotoSans.ttf", "/f/NotoSerif.ttf", "/f/Nanum.ttf"}));
}

TEST_F(DeviceTest, OpensNothingButPagesAndMails) {
  // Static, so that the listener can reach it without a capture. It is cleared because it would
  // outlive a repeated run.
  static Lines log;
  log.clear();
  LogListener before = SetLogListener([](LogLevel, const std::string& line) { log.push_back(line); });
  // Other schemes, something that looks like a command line option, nothing at all, and web
  // addresses with a space or a line break in them.
  const Lines refused = {"file:///etc/passwd", "javascript:alert(1)", "ethereum:0x1@56/transfer", "--help", "",
                         "http://a b",         "https://a\n"};
  for (const std::string& url : refused) PlatformManager::OpenURL(url);
  SetLogListener(before);
  // One line for each address: none was passed over in silence.
  EXPECT_EQ(log.size(), refused.size());
  for (const std::string& line : log) EXPECT_NE(line.find("is no address to open"), line.npos) << line;
}

TEST_F(DeviceTest, HearsWhatTheSystemSays) {
  SDL_InitSubSystem(SDL_INIT_EVENTS);
  StopClock(1000);
  PlatformManager::Init();
  platformHooks.handlePause = [](bool paused) { told.push_back(paused ? "paused" : "resumed"); };
  platformHooks.releaseMemory = [] { told.push_back("released"); };
  // Nothing here polls SDL's queue, so an event has to be heard while it is pushed. RunPosted then
  // does what was left for the main thread.
  auto hear = [](uint32_t type, double secondsLater = 0) {
    AdvanceClock(secondsLater);
    SampleClock();
    SDL_Event event{.type = type};
    SDL_PushEvent(&event);
    RunPosted();
  };

  hear(SDL_APP_WILLENTERBACKGROUND);
  EXPECT_TRUE(PlatformManager::Paused);
  // Already paused, so the game is not told a second time.
  hear(SDL_APP_WILLENTERBACKGROUND);
  hear(SDL_APP_DIDENTERFOREGROUND);
  EXPECT_FALSE(PlatformManager::Paused);
  EXPECT_EQ(Told(), Lines({"paused", "resumed"}));

  hear(SDL_APP_LOWMEMORY);
  // 10 seconds after the first release a warning is ignored. The next comes 21 seconds later, 31
  // after that release, and frees memory again.
  hear(SDL_APP_LOWMEMORY, 10);
  EXPECT_EQ(Told(), Lines({"released"}));
  hear(SDL_APP_LOWMEMORY, 21);
  EXPECT_EQ(Told(), Lines({"released"}));
}

TEST_F(DeviceTest, ReviewIsAskedForOnceUnlessForced) {
  struct FakeReview : Review {
    void Ask(std::function<void(ReviewError)> done) override { told.push_back("ask"), done(ReviewError::None); }
  };
  Platform().review = std::make_unique<FakeReview>();
  InAppReviewManager::Request(false);
  // The first request is remembered, so this one asks nobody. Only the forced one below gets past
  // that.
  InAppReviewManager::Request(false);
  EXPECT_EQ(Told(), Lines({"ask"}));
  InAppReviewManager::Request(true);
  EXPECT_EQ(Told(), Lines({"ask"}));
}

TEST_F(DeviceTest, EventsCountNumbersAsNumbers) {
  struct FakeAnalytics : Analytics {
    Values values;
    void Log(const std::string&, const Values& logged) override { values = logged; }
    void SetUser(const std::string&) override {}
  };
  struct FakeAttribution : Attribution {
    // Notes the event together with its first value, which arrives as text.
    void Log(const std::string& event, const Values& values) override { told.push_back(event + values[0].second); }
    void LogOrder(const Order&) override {}
    void SetUser(const std::string&, const std::string&) override {}
  };
  auto* analytics = new FakeAnalytics;
  Platform().analytics.reset(analytics);
  Platform().attribution = std::make_unique<FakeAttribution>();

  PlatformManager::LogEvent("Revive");
  EXPECT_EQ(Told(), Lines());  // attribution wants details
  PlatformManager::LogEvent("Level_Up", {{"level", 12}, {"text", "-3"}, {"real", "1,234.5"}, {"name", "12 a"}});
  EXPECT_EQ(Told(), Lines({"Level_Up12"}));
  // Text that reads as a number from end to end is counted as one, with commas between thousands
  // allowed: "1,234.5" becomes 1234.5. "12 a" stays text.
  EXPECT_EQ(analytics->values,
            (Analytics::Values{{"level", int64_t(12)}, {"text", int64_t(-3)}, {"real", 1234.5}, {"name", "12 a"}}));
}
