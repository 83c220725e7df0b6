#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <atomic>

#include "TestTools.h"
#include "engine/base/Log.h"
#include "engine/files/Content.h"
#include "engine/files/Threads.h"
#include "engine/sound/Sounds.h"

namespace {

// A sound that keeps the loudspeaker at one level: the levels of several add up.
std::string LevelWave(int16_t level, float seconds) {
  uint32_t size = uint32_t(44100 * seconds) * 4;
  auto number = [](auto value) { return std::string(reinterpret_cast<char*>(&value), sizeof value); };
  std::string wave = "RIFF" + number(size + 36) + "WAVEfmt " + number(16u) + number(uint16_t(1)) + number(uint16_t(2));
  wave += number(44100u) + number(44100u * 4) + number(uint16_t(4)) + number(uint16_t(16)) + "data" + number(size);
  std::vector<int16_t> samples(size / 2, level);
  return wave.append(reinterpret_cast<char*>(samples.data()), size);
}

std::atomic<int> heard;
int warnings;

struct SoundsTest : testing::Test {
  SoundsTest() {
    WriteTestFile(folder / "sounds/long.wav", LevelWave(100, 20));
    WriteTestFile(folder / "sounds/short.wav", LevelWave(100, 0.05f));
    WriteTestFile(folder / "sounds/town.wav", LevelWave(8000, 0.1f));
    WriteTestFile(folder / "sounds/units/fight.wav", LevelWave(4000, 0.1f));
    WriteTestFile(folder / "sounds/damaged.wav", "RIFF");
    SetContentFolder(folder.path);
    warnings = 0;
    SetLogListener([](LogLevel, const std::string&) { warnings++; });
    Mix_SetPostMix([](void*, Uint8* stream, int) { heard = *reinterpret_cast<int16_t*>(stream); }, nullptr);
  }
  ~SoundsTest() override {
    SetLogListener(nullptr);
    SetContentFolder("content");
  }

  void At(double now) {
    RunPosted();
    sounds.Update(now);
  }
  // Loudspeaker level at a time of the game's clock.
  void ExpectLevel(double now, int level) {
    EXPECT_TRUE(Eventually([&] { return At(now), heard == level; })) << heard << " at " << now << ", not " << level;
  }

  void WaitUntilPlaying(double now, int count) {
    EXPECT_TRUE(Eventually([&] { return At(now), Mix_Playing(-1) == count; }));
  }

  TempFolder folder;
  int device = setenv("SDL_AUDIODRIVER", "dummy", true);
  Sounds sounds;
};

}  // namespace

TEST_F(SoundsTest, AnEffectHasAShortestGapAndAHighestCount) {
  EXPECT_TRUE(sounds.Play("long"));
  EXPECT_FALSE(sounds.Play("long"));
  EXPECT_TRUE(sounds.Play("long", {.minTimeBetweenPlay = 0}));
  EXPECT_TRUE(sounds.Play("short"));
  At(0.05);
  EXPECT_FALSE(sounds.Play("long"));
  At(0.1);
  EXPECT_TRUE(sounds.Play("long"));
  At(0.2);
  EXPECT_TRUE(sounds.Play("long"));
  At(0.3);
  EXPECT_FALSE(sounds.Play("long")) << "a fifth one";
  ExpectLevel(0.3, 400);

  sounds.Stop("long");
  ExpectLevel(0.4, 200);
  ExpectLevel(0.5, 0);
  EXPECT_TRUE(sounds.Play("long"));
}

TEST_F(SoundsTest, EndsLoopsAndWaits) {
  sounds.Play("short", {.volume = 0.5f});
  ExpectLevel(0, 50);
  ExpectLevel(0, 0);
  bool isThere = true;
  sounds.Play("short", {.delay = 1, .minTimeBetweenPlay = 0, .loop = true, .goesOn = [&] { return isThere; }});
  At(0.9);
  std::this_thread::sleep_for(std::chrono::milliseconds(60));
  EXPECT_EQ(heard, 0);
  ExpectLevel(1, 100);
  std::this_thread::sleep_for(std::chrono::milliseconds(100));
  ExpectLevel(1, 100);
  sounds.SetVolume(SoundCategory::FX, 0.5f, 1);
  ExpectLevel(1.5, 75);
  ExpectLevel(2, 50);
  isThere = false;
  At(2);
  ExpectLevel(2.3, 0);
}

TEST_F(SoundsTest, MusicCrossFades) {
  sounds.PlayMusic("town");
  WaitUntilPlaying(0, 1);
  ExpectLevel(1, 8000);
  sounds.PlayMusic("units/fight.mp3");
  EXPECT_EQ(sounds.Music(), "units/fight.mp3");
  WaitUntilPlaying(1, 2);
  ExpectLevel(1.5, 6000);
  ExpectLevel(2, 4000);
  sounds.PlayMusic("town");
  WaitUntilPlaying(2, 2);
  ExpectLevel(3, 8000);
  sounds.PlayMusic("town");
  sounds.Play("long");  // which comes after a second copy of the music would
  ExpectLevel(3.5, 8100);
  EXPECT_EQ(Mix_Playing(-1), 2);
  sounds.Stop("long");
  sounds.UnloadAll();
  ExpectLevel(4, 8000);
  sounds.PlayMusic("");
  ExpectLevel(4.5, 4000);
  ExpectLevel(5, 0);
}

TEST_F(SoundsTest, MusicFindsRoomAmongAnyNumberOfEffects) {
  int effects = 0;
  while (effects < 100 && sounds.Play("long", {.minTimeBetweenPlay = 0, .maxInstantCount = 100})) effects++;
  sounds.PlayMusic("town");
  WaitUntilPlaying(0, effects + 1);
}

TEST_F(SoundsTest, AMissingSoundIsSilentAndLoggedOnce) {
  EXPECT_FALSE(sounds.Play("none"));
  EXPECT_FALSE(sounds.Play("none"));
  sounds.PlayMusic("none");
  EXPECT_FALSE(sounds.Play("../sounds/long"));
  EXPECT_FALSE(sounds.Play(""));
  EXPECT_EQ(warnings, 2);
  sounds.Play("damaged");
  EXPECT_TRUE(Eventually([&] { return At(1), warnings == 3; }));
  EXPECT_FALSE(sounds.Play("damaged"));

  WriteTestFile(folder / "sounds/none.wav", LevelWave(100, 1));
  sounds.UnloadAll();
  EXPECT_TRUE(sounds.Play("none"));
  WaitUntilPlaying(1, 1);
}

TEST(SoundsWithoutDevice, StaySilent) {
  setenv("SDL_AUDIODRIVER", "none such", true);
  Sounds sounds;
  EXPECT_FALSE(sounds.Play("click"));
  sounds.PlayMusic("town");
  sounds.Update(1);
  EXPECT_EQ(sounds.Music(), "town");
  unsetenv("SDL_AUDIODRIVER");
}
