#include "shell/Sounds.h"

#include "data/ResourceAudio.h"
#include "engine/base/Log.h"
#include "engine/program/Program.h"

namespace {

std::string musicName, prevMusicName;  // that plays, and of the scene

struct Sound {
  std::string name;
  SoundOptions options;
};

Sound FindSound(std::string_view name) {
  const ResourceAudio* audio = ResourceAudio::Get(name);
  if (!audio) return {std::string(name), {}};
  return {audio->path,
          {.volume = audio->volume,
           .delay = audio->delay,
           .minTimeBetweenPlay = audio->minTimeBetweenPlay,
           .maxInstantCount = audio->maxInstantCount,
           .loop = audio->ContainsTag(Tag::LOOP)}};
}

}  // namespace

void PlayFX(std::string_view name) {
  if (name.empty() || !HasProgram()) return;
  Sound sound = FindSound(name);
  TheProgram().sounds.Play(sound.name, sound.options);
}

void StopFX(std::string_view name, float fade) {
  if (HasProgram()) TheProgram().sounds.Stop(FindSound(name).name, fade);
}

void PlayMusic(std::string_view name, bool stopMusicIfNameEmpty) {
  if (name.empty() && !stopMusicIfNameEmpty) return;
  musicName = name;
  if (!name.empty()) prevMusicName = name;
  if (!HasProgram()) return;
  Sound sound = name.empty() ? Sound() : FindSound(name);
  TheProgram().sounds.PlayMusic(sound.name, sound.options);
}

void PlayPopupMusic(std::string_view name) {
  if (name.empty()) return;
  if (!ResourceAudio::Get(name)) return LogWarning("The music {} of a screen has no row in Audios", name);
  std::string before = prevMusicName;
  PlayMusic(name);
  prevMusicName = before;
}

void PlayBGMAuto() { PlayMusic(std::string(prevMusicName)); }
bool IsSceneMusicOn() { return musicName.empty() || musicName == prevMusicName; }
