#include "engine/sound/Sounds.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <mutex>

#include "engine/base/Log.h"
#include "engine/base/Math.h"
#include "engine/files/Threads.h"

namespace {

constexpr int voiceCount = 48;
constexpr int musicVoices = 2;  // of these, which effects leave free: one music goes while another comes
constexpr float musicFade = 1;
constexpr const char* endings[] = {".ogg", ".wav", ".mp3", ".flac"};

struct FreeChunk {
  void operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
};
using Chunk = std::unique_ptr<Mix_Chunk, FreeChunk>;

std::mutex decoding;  // the mixer is not closed meanwhile

// Game data names some sounds with an ending, which need not be that of the file.
ContentReader FindSound(std::string name) {
  for (std::string ending : endings) {
    if (name.ends_with(ending)) name.resize(name.size() - ending.size());
  }
  for (std::string ending : endings) {
    if (ContentReader read = FindContent("sounds/" + name + ending)) return read;
  }
  return nullptr;
}

Chunk Decode(const std::optional<std::string>& file) {
  if (!file) return nullptr;
  std::lock_guard lock(decoding);
  return Chunk(Mix_LoadWAV_RW(SDL_RWFromConstMem(file->data(), int(file->size())), true));
}

}  // namespace

struct Sounds::Clip {
  Chunk chunk;  // none while it loads, and when the sound is missing or damaged
  bool isLoaded = false;
  double lastPlay = -std::numeric_limits<double>::infinity();

  bool IsSilent() const { return isLoaded && !chunk; }
};

Sounds::Sounds() {
  isOpen = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0;
  if (!isOpen) LogWarning("There is no sound: {}", SDL_GetError());
  voices.resize(isOpen ? size_t(Mix_AllocateChannels(voiceCount)) : 0);
}

Sounds::~Sounds() {
  std::lock_guard lock(decoding);
  if (isOpen) Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool Sounds::Play(const std::string& name, const SoundOptions& options) {
  if (!isOpen || name.empty()) return false;
  auto clip = Load(name);
  auto playing = std::ranges::count_if(voices, [&](const Voice& voice) { return voice.clip == clip && !voice.ending; });
  if (playing >= options.maxInstantCount || float(time - clip->lastPlay) < options.minTimeBetweenPlay) return false;
  if (!AddVoice(name, SoundCategory::FX, options)) return false;
  clip->lastPlay = time;
  return true;
}

std::shared_ptr<Sounds::Clip> Sounds::Load(const std::string& name) {
  auto& clip = clips[name];
  if (clip) return clip;
  clip = std::make_shared<Clip>();
  ContentReader read = FindSound(name);
  if (!read) {
    LogWarning("There is no sound named {}", name);
    clip->isLoaded = true;
    return clip;
  }
  RunInBackground(
      nullptr, [read] { return Decode(read()); },
      [name, clip = clip](Chunk chunk) {
        if (!chunk) LogWarning("The sound {} is damaged", name);
        clip->chunk = std::move(chunk);
        clip->isLoaded = true;
      });
  return clip;
}

bool Sounds::AddVoice(const std::string& name, SoundCategory category, const SoundOptions& options) {
  auto clip = Load(name);
  const auto end = voices.end() - (category == SoundCategory::FX ? musicVoices : 0);
  const auto free = std::ranges::find(voices.begin(), end, nullptr, &Voice::clip);
  if (clip->IsSilent() || free == end) return false;
  *free = {.name = name, .clip = clip, .category = category, .options = options, .startAt = time + options.delay};
  return true;
}

void Sounds::Stop(const std::string& name, float fade) {
  for (Voice& voice : voices) {
    if (voice.clip && voice.category == SoundCategory::FX && voice.name == name) End(voice, fade);
  }
}

void Sounds::End(Voice& voice, float seconds) {
  if (voice.ending) return;
  voice.ending = true;
  voice.fade = {voice.fade.At(time), 0, time, voice.started ? seconds : 0};
}

void Sounds::PlayMusic(const std::string& name, SoundOptions options) {
  music = name;
  bool isPlaying = false;
  for (Voice& voice : voices) {
    if (!voice.clip || voice.ending || voice.category != SoundCategory::BGM) continue;
    if (voice.name == name) {
      isPlaying = true;
    } else {
      End(voice, musicFade);
    }
  }
  options.loop = true;
  if (!isPlaying && !name.empty() && isOpen) AddVoice(name, SoundCategory::BGM, options);
}

void Sounds::SetVolume(SoundCategory category, float volume, float fade) {
  Fade& current = volumes[int(category)];
  current = {current.At(time), volume, time, fade};
}

void Sounds::Update(double now) {
  time = now;
  for (Voice& voice : voices) {
    if (!voice.clip) continue;
    if (voice.options.goesOn && !voice.options.goesOn()) End(voice, 0.2f);
    if (HasEnded(voice)) {
      Free(voice);
    } else if (voice.started) {
      ApplyVolume(voice);
    } else if (voice.clip->isLoaded && now >= voice.startAt) {
      Start(voice);
    }
  }
}

bool Sounds::HasEnded(const Voice& voice) const {
  if (voice.ending && voice.fade.IsOver(time)) return true;
  return voice.clip->IsSilent() || (voice.started && !Mix_Playing(Channel(voice)));
}

void Sounds::Free(Voice& voice) {
  Mix_HaltChannel(Channel(voice));
  // Decoded music is large, and seldom heard again soon.
  if (voice.category == SoundCategory::BGM && !voice.clip->IsSilent()) clips.erase(voice.name);
  voice = {};
}

void Sounds::Start(Voice& voice) {
  voice.started = true;
  if (voice.category == SoundCategory::BGM) voice.fade = {0, 1, time, musicFade};
  ApplyVolume(voice);
  Mix_PlayChannel(Channel(voice), voice.clip->chunk.get(), voice.options.loop ? -1 : 0);
}

void Sounds::ApplyVolume(const Voice& voice) const {
  float volume = voice.options.volume * voice.fade.At(time) * volumes[int(voice.category)].At(time);
  Mix_Volume(Channel(voice), int(std::lround(Clamp01(volume) * MIX_MAX_VOLUME)));
}

float Sounds::Fade::At(double now) const {
  return IsOver(now) ? to : Lerp(from, to, Clamp01(float(now - start) / seconds));
}

void Sounds::UnloadAll() { clips.clear(); }
