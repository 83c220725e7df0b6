#include "prefs/GameSettings.h"

#include "engine/program/Program.h"
#include "engine/stage/Stage.h"
#include "platform/PlatformManager.h"

static void SetVolume(SoundCategory category, float volume) {
  if (HasProgram()) TheProgram().sounds.SetVolume(category, volume);
}

void GameSettings::ApplySettings() {
  FOV.InvokeOnValueChanged();
  bgmVolume.InvokeOnValueChanged();
  fxVolume.InvokeOnValueChanged();
  landscapeOrientation.InvokeOnValueChanged();
}

void GameSettings::ApplyMusicVolume(float volume) { SetVolume(SoundCategory::BGM, volume); }
void GameSettings::ApplyEffectVolume(float volume) { SetVolume(SoundCategory::FX, volume); }
void GameSettings::ApplyFOV(float value) { fieldView.halfHeight = value * 5 + 10; }

// Nobody turns a window that was opened on its side before the player says how it is to be held.
void GameSettings::ApplyOrientation(bool isLandscape) {
  static bool wasLandscape = false;
  if (std::exchange(wasLandscape, isLandscape) != isLandscape && HasProgram())
    PlatformManager::SetLandscape(isLandscape);
}
