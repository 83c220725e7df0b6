// What goes to the loudspeaker: that needs a program, of which a process has one.
#include <SDL_mixer.h>

#include "ShellTest.h"
#include "engine/program/Program.h"
#include "prefs/GameSettings.h"
#include "shell/Sounds.h"

TEST(Music, IsAsLoudAsItWasSetAndGoesOnAfterThatOfAScreen) {
  LoadTables({{"Audios", R"(<Audio ID="1" Name="bgm"/> <Audio ID="2" Name="bgm_field"/>)"}});
  gameSettings.bgmVolume.Set(0.25f);  // in an earlier run
  Program& program =
      *new Program({.name = "test", .title = "test", .content = "build/content", .userFolder = UserFolder()});
  gameSettings.ApplySettings();
  PlayMusic("bgm");
  StopClock(1000);
  EXPECT_TRUE(Eventually([] { return RunFrame(), Mix_Playing(0); }));
  AdvanceClock(2);  // it fades in
  RunFrame();
  EXPECT_EQ(Mix_Volume(0, -1), MIX_MAX_VOLUME / 4);
  PlayPopupMusic("bgm_field");
  EXPECT_EQ(program.sounds.Music(), "bgm_field");
  PlayScreenMusic("in no table");
  EXPECT_EQ(program.sounds.Music(), "in no table");
  PlayBGMAuto();
  EXPECT_EQ(program.sounds.Music(), "bgm");
}
