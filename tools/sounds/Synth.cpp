/*
 * Play chooses a generator by the voice's kind and mixes its samples into both channels of a
 * Sound, so many voices can pile up in one buffer. The generators hand Add a lambda that keeps
 * state between calls, which is why samples are made strictly in order. The other three functions
 * then rework the whole buffer. AddRoom changes the level, so it belongs before SetLoudness, and
 * CutSilence compares against a fixed threshold, so it belongs after. None of them lengthens the
 * sound: echoes need room left at the end.
 */
#include "sounds/Synth.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "engine/base/Math.h"

namespace {

constexpr float pi = std::numbers::pi_v<float>;

// Rises softly, stays, and falls by 60 dB to silence.
float Envelope(const Voice& voice, float t) {
  if (t < voice.attack) return 0.5f - 0.5f * std::cos(pi * t / voice.attack);
  // Negative while the voice is held, then 0 to 1. The factor 1 - faded brings the last thousandth
  // down to exactly zero.
  float faded = (t - voice.attack - voice.held) / voice.time;
  return faded <= 0 ? 1 : faded >= 1 ? 0 : std::exp(-6.9f * faded) * (1 - faded);
}

float PitchAt(const Voice& voice, float t) {
  // Equal times give equal intervals: from 440 to 880 Hz the middle is about 622, not 660. Both
  // pitches must be above zero.
  float pitch = voice.pitch * std::pow(voice.glide / voice.pitch, Clamp01(t / float(voice.Length())));
  float depth = voice.vibrato * Clamp01((t - 0.15f) * 3);  // a player finds the note first
  return depth == 0 ? pitch : pitch * std::exp2(depth / 12 * std::sin(2 * pi * 5.3f * t));
}

// Calls `next` with the time of each sample and adds what it returns.
template <class Next>
void Add(const Voice& voice, double at, Sound& sound, Next next) {
  size_t length = sound.left.size(), begin = size_t(at * sampleRate), count = size_t(voice.Length() * sampleRate);
  // The squares of both gains add up to 1, so power stays the same wherever the voice sits; the
  // centre gives 0.707 each.
  float right = std::sqrt((1 + voice.pan) / 2), left = std::sqrt((1 - voice.pan) / 2);
  for (size_t i = 0; i < count; i++) {
    size_t place = begin + i;
    if (place >= length && !sound.loop) return;
    float value = next(float(i) / sampleRate) * voice.gain;
    sound.left[place % length] += value * left;
    sound.right[place % length] += value * right;
  }
}

void PlayTone(const Voice& voice, double at, Sound& sound) {
  float turns = 0;
  Add(voice, at, sound, [&](float t) {
    // Summing up turns, rather than multiplying pitch by time, keeps the wave unbroken while the
    // pitch moves.
    turns += PitchAt(voice, t) / sampleRate;
    float sum = 0, fading = std::max(0.0f, t - voice.attack - voice.held) / voice.time;
    for (auto [ratio, gain] : voice.partials)
      sum += gain * std::exp(-3 * fading * (ratio - 1)) * std::sin(2 * pi * std::fmod(turns * ratio, 1.0f));
    // Keeps the float small enough to stay precise. Dropping 1000 turns goes unheard for ratios of
    // up to three decimals: 2.756 loses 2756 whole turns.
    turns = turns > 1000 ? turns - 1000 : turns;
    return sum * Envelope(voice, t);
  });
}

// A string is a delay as long as one swing, which grows duller and softer with every round.
void PlayPluck(const Voice& voice, double at, Sound& sound) {
  std::minstd_rand random(unsigned(voice.pitch * 100));
  std::uniform_real_distribution<float> noise(-1, 1);
  // Averaging neighbours in the loop delays by about `dull` samples, so the swing is shortened by
  // that much.
  float dull = 0.5f - 0.4f * voice.brightness, swing = sampleRate / voice.pitch - dull;
  size_t length = size_t(swing - 0.2f), plucked = length / 5;
  // The delay holds whole samples and `rest` the remainder, 0.2 to 1.2. At 440 Hz and brightness
  // 0.5, swing is 99.93, length 99 and rest 0.93. With a time of 0.3 s there are 132 rounds, so a
  // loss of 0.949 each makes 60 dB.
  float rest = swing - float(length), loss = std::pow(0.001f, 1 / (voice.pitch * voice.time));

  std::vector<float> finger(length), string(length);
  float soft = 0.15f + 0.6f * voice.brightness, value = 0, energy = 0;
  for (int round = 0; round < 2; round++)  // twice, so that the end fits the beginning
    for (float& f : finger) f = value += soft * (noise(random) - value);
  for (size_t i = 0; i < length; i++) {
    // Subtracting the noise from a fifth further on weakens each fifth partial, like a pluck at
    // that spot, and leaves no constant offset.
    string[i] = finger[i] - finger[(i + plucked) % length];
    energy += string[i] * string[i];
  }
  for (float& s : string) s *= 0.35f / std::sqrt(energy / float(length));

  size_t place = 0;
  float before = 0, tuned = 0, tunedFrom = 0, tuning = (1 - rest) / (1 + rest);
  Add(voice, at, sound, [&](float t) {
    float out = string[place], dulled = ((1 - dull) * out + dull * before) * loss;
    before = out;
    // An all-pass delays by the fraction `rest` without changing loudness. It needs the previous
    // input and output, so `tunedFrom` is updated afterwards.
    tuned = tuning * (dulled - tuned) + tunedFrom;
    tunedFrom = dulled;
    string[place] = tuned;
    place = (place + 1) % length;
    return out * Clamp01(t / voice.attack) * Clamp01((float(voice.Length()) - t) * 20);
  });
}

// White noise through a band whose middle glides.
void PlayNoise(const Voice& voice, double at, Sound& sound) {
  std::minstd_rand random(unsigned(voice.pitch + voice.time * 1000));
  std::uniform_real_distribution<float> noise(-1, 1);
  float damping = std::exp2(voice.width / 2) - std::exp2(-voice.width / 2), low = 0, band = 0;
  Add(voice, at, sound, [&](float t) {
    // The tangent shoots up near half the sample rate, hence the cap.
    float pitch = std::min(PitchAt(voice, t), sampleRate * 0.45f), g = std::tan(pi * pitch / sampleRate);
    // Solved from the old `low` and `band`, which are the filter's memory and may change only
    // after this.
    float high = (noise(random) - low - (damping + g) * band) / (1 + g * (g + damping));
    float middle = band + g * high;
    band = middle + g * high;
    low += 2 * g * middle;
    // A narrow or low band lets little noise through; dividing by the root of its share evens out
    // the loudness.
    float share = damping * pitch / sampleRate;  // of the noise that gets through
    return damping * middle / std::sqrt(share * pi) * 0.5f * Envelope(voice, t);
  });
}

float Decibels(float decibels) { return std::pow(10.0f, decibels / 20); }

class Echo {
 public:
  explicit Echo(float seconds) : ring(size_t(seconds * sampleRate)) {}
  // Comes back again and again, duller each time.
  float Repeat(float in) {
    float out = ring[place];
    dull += 0.6f * (out - dull);
    // The factor must stay below 1, or the echoes would never die away.
    Store(in + 0.8f * dull);
    return out;
  }
  // Blurs without colouring.
  float Scatter(float in) {
    float out = ring[place] - 0.5f * in;
    // Both halves must match in size, with opposite signs, for all frequencies to pass equally
    // loud.
    Store(in + 0.5f * out);
    return out;
  }

 private:
  void Store(float value) {
    // Overwrites the oldest value, so callers read `ring[place]` first and store once per sample.
    // The ring needs at least one element.
    ring[place] = value;
    place = (place + 1) % ring.size();
  }
  std::vector<float> ring;
  size_t place = 0;
  float dull = 0;
};

void AddEchoes(std::vector<float>& channel, float share, bool loop, float wider) {
  std::vector<Echo> walls, corners;
  // Unequal lengths, 1309 to 1927 samples when `wider` is 1, keep the echoes from falling
  // together.
  for (float seconds : {0.0297f, 0.0371f, 0.0411f, 0.0437f}) walls.emplace_back(seconds * wider);
  for (float seconds : {0.0051f, 0.0017f}) corners.emplace_back(seconds * wider);
  auto next = [&](float in) {
    float out = 0;
    for (Echo& wall : walls) out += wall.Repeat(in) / 4;
    for (Echo& corner : corners) out = corner.Scatter(out);
    return out * share;
  };
  // The result of this pass is dropped; it only fills the rings with the loop's tail.
  if (loop)  // the room already rings when it begins
    for (float value : channel) next(value);
  for (float& value : channel) value += next(value);
}

}  // namespace

void Play(const Voice& voice, double at, Sound& sound) {
  // Indexed by Voice::Kind, so the order must match that enum.
  constexpr void (*players[])(const Voice&, double, Sound&) = {PlayTone, PlayPluck, PlayNoise};
  players[voice.kind](voice, at, sound);
}

void AddRoom(Sound& sound, float share) {
  AddEchoes(sound.left, share, sound.loop, 1);
  // Slightly longer delays make the right side differ from the left, which gives width.
  AddEchoes(sound.right, share, sound.loop, 1.07f);
}

void SetLoudness(Sound& sound, float decibels) {
  constexpr size_t moment = sampleRate / 10;
  // Not zero, so that a silent sound doesn't divide by zero.
  float loudest = 1e-9f;
  // Windows overlap by half, so a loud moment isn't split between two.
  for (size_t begin = 0; begin < sound.left.size(); begin += moment / 2) {
    float energy = 0;
    for (size_t i = begin; i < std::min(begin + moment, sound.left.size()); i++)
      energy += sound.left[i] * sound.left[i] + sound.right[i] * sound.right[i];
    loudest = std::max(loudest, std::sqrt(energy / (2 * moment)));
  }
  float gain = Decibels(decibels) / loudest;
  // Up to 0.6 nothing changes; above, values bend smoothly towards 0.95. 1.0 becomes about 0.885.
  constexpr float straight = 0.6f, rest = 0.95f - straight;
  for (auto* channel : {&sound.left, &sound.right})
    for (float& value : *channel) {
      value *= gain;
      if (float over = std::abs(value) - straight; over > 0)
        value = std::copysign(straight + rest * std::tanh(over / rest), value);
    }
}

void CutSilence(Sound& sound) {
  constexpr size_t fading = sampleRate / 50;
  size_t end = sound.left.size();
  while (end > fading && std::abs(sound.left[end - 1]) + std::abs(sound.right[end - 1]) < 0.002f) end--;
  for (auto* channel : {&sound.left, &sound.right}) {
    channel->resize(end);
    // Runs backwards from the last sample, which becomes zero, so the cut makes no click.
    for (size_t i = 0; i < std::min(fading, end); i++) (*channel)[end - 1 - i] *= float(i) / fading;
  }
}
