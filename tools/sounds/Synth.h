#pragma once
// Makes sound from a few numbers: tones, plucked strings and coloured noise, and a room for them to ring in.
#include <cstddef>
#include <vector>

constexpr int sampleRate = 44100;

struct Sound {
  std::vector<float> left, right;
  bool loop;  // what rings on beyond the end goes on at the beginning

  Sound(double seconds, bool loop) : left(size_t(seconds * sampleRate)), right(left), loop(loop) {}
};

// One voice of an instrument.
struct Voice {
  enum Kind { Tone, Pluck, Noise } kind = Tone;
  float pitch = 440, glide = 440;  // Hz at the beginning and at the end
  float attack = 0.004f;           // seconds until it is at its loudest,
  float held = 0;                  // that it stays so,
  float time = 0.3f;               // and until it has faded away
  float gain = 1;
  float pan = 0;            // -1 = left, 1 = right
  float vibrato = 0;        // semitones
  float width = 1;          // of noise, in octaves
  float brightness = 0.5f;  // of a string, 0 to 1
  struct Partial {
    float ratio, gain;
  };
  std::vector<Partial> partials{{1, 1}};  // of a tone; the higher ones fade sooner

  double Length() const { return attack + held + time; }
};

void Play(const Voice& voice, double at, Sound& sound);
// Adds the echoes of a room; `share` says how loud they are.
void AddRoom(Sound& sound, float share);
// Brings the loudest moment (over 0.1 s) to this level, 0 being full scale, and rounds off what is still too high.
void SetLoudness(Sound& sound, float decibels);
// Ends the sound where nothing more can be heard.
void CutSilence(Sound& sound);
