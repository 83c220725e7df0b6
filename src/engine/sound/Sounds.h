#pragma once
// Sound effects and music by name: "click" is sounds/click.ogg, .wav, .mp3 or .flac in the content folder.
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/files/Content.h"

ENUM(SoundCategory, FX, BGM)

struct SoundOptions {
  float volume = 1;
  float delay = 0;                  // seconds until it starts
  float minTimeBetweenPlay = 0.1f;  // seconds between two starts of the same effect
  int maxInstantCount = 4;          // how often it may sound at the same time
  bool loop = false;                // music always does
  std::function<bool()> goesOn;     // a loop fades out once this says no
};

class Sounds {
 public:
  Sounds();  // without an audio device it says so and stays silent
  ~Sounds();

  // False when it does not play: no such sound, too soon, too many of it.
  bool Play(const std::string& name, const SoundOptions& options = {});
  void Stop(const std::string& name, float fade = 0.2f);

  // There is one music; another one fades in while it fades out, "" ends it, and what plays already goes on.
  void PlayMusic(const std::string& name, SoundOptions options = {});
  const std::string& Music() const { return music; }

  void SetVolume(SoundCategory category, float volume, float fade = 0);

  void Update(double now);  // once a frame, with the time in seconds that all the above is measured in
  void UnloadAll();         // frees what is not playing, and looks again for sounds that were missing

 private:
  struct Clip;
  struct Fade {
    float from = 1, to = 1;
    double start = 0;
    float seconds = 0;

    float At(double now) const;
    bool IsOver(double now) const { return float(now - start) >= seconds; }
  };
  struct Voice {  // its place in the list is its channel of the mixer
    std::string name;
    std::shared_ptr<Clip> clip;  // none while the voice is free
    SoundCategory category = SoundCategory::FX;
    SoundOptions options;
    double startAt = 0;
    bool started = false, ending = false;
    Fade fade;
  };

  std::shared_ptr<Clip> Load(const std::string& name);
  bool AddVoice(const std::string& name, SoundCategory category, const SoundOptions& options);
  void End(Voice& voice, float seconds);
  void Start(Voice& voice);
  bool HasEnded(const Voice& voice) const;
  void Free(Voice& voice);
  void ApplyVolume(const Voice& voice) const;
  int Channel(const Voice& voice) const { return int(&voice - voices.data()); }

  const OnOtherPacks forget{[this] { UnloadAll(); }};
  bool isOpen = false;
  double time = 0;
  std::map<std::string, std::shared_ptr<Clip>> clips;
  std::vector<Voice> voices;
  std::string music;
  Fade volumes[2];  // by category
};
