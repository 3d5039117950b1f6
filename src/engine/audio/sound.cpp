#include "engine/audio/sound.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Engine {

namespace {

constexpr float Rate = Sound::SamplesPerSecond;
constexpr float Turn = 2 * std::numbers::pi_v<float>;
constexpr float Pause = -100;

using Samples = std::vector<float>;

float Semitones(float count) {
  return std::exp2(count / 12);
}

/// Rounds off the jumps of a wave, which would ring at pitches that are not in it.
float Smoothed(float phase, float step) {
  if (phase < step) {
    phase /= step;
    return phase + phase - phase * phase - 1;
  }
  if (phase > 1 - step) {
    phase = (phase - 1) / step;
    return phase * phase + phase + phase + 1;
  }
  return 0;
}

/// Takes away what lies above and below two pitches.
class Filter {
 public:
  float operator()(float sample, float lowPass, float highPass) {
    if (lowPass > 0) {
      float strength = 1 - std::exp(-Turn * std::min(lowPass, Rate / 4) / Rate);
      _low += strength * (sample - _low);
      _lower += strength * (_low - _lower);
      sample = _lower;
    }
    if (highPass > 0) {
      _high += (1 - std::exp(-Turn * highPass / Rate)) * (sample - _high);
      sample -= _high;
    }
    return sample;
  }

 private:
  float _low = 0, _lower = 0, _high = 0;
};

/// One note of a voice, mixed into what is there.
void Play(const Voice& voice, float pitch, float start, Samples& into) {
  float length = voice.attack + voice.hold + voice.decay;
  float slideTime = voice.slide > 0 ? voice.slide : length;
  float slide = voice.toPitch > 0 ? std::log2(voice.toPitch / std::max(voice.pitch, 1.f)) : 0;
  std::uint32_t noise = 0x9e3779b9;
  float phase = 0, overtonePhase = 0;
  Filter filter;
  auto first = static_cast<std::size_t>(start * Rate);
  auto count = std::min(static_cast<std::size_t>(length * Rate), into.size() - std::min(first, into.size()));
  for (std::size_t i = 0; i < count; ++i) {
    float time = static_cast<float>(i) / Rate;
    float fading = std::max(time - voice.attack - voice.hold, 0.f) / std::max(voice.decay, 1e-4f);
    // Away like a plucked string, and silent at the end.
    float loudness =
        std::min(time / std::max(voice.attack, 1e-4f), 1.f) * std::exp(-5 * fading) * (1 - fading * fading);

    float bend = slide * std::min(time / slideTime, 1.f);
    if (voice.vibrato > 0) bend += voice.vibrato / 12 * std::sin(Turn * voice.vibratoSpeed * time);
    float step = pitch * (bend == 0 ? 1 : std::exp2(bend)) / Rate;
    phase += step;
    phase -= std::floor(phase);

    float sample = 0;
    switch (voice.wave) {
      case Wave::Sine: {
        float overtone = 0;
        if (voice.overtones > 0) {
          overtonePhase += step * voice.overtonePitch;
          overtonePhase -= std::floor(overtonePhase);
          overtone = voice.overtones * loudness * std::sin(Turn * overtonePhase);
        }
        sample = std::sin(Turn * phase + overtone);
        break;
      }
      case Wave::Triangle:
        sample = 1 - 4 * std::abs(phase - 0.5f);
        break;
      case Wave::Square: {
        float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
        sample = (phase < 0.5f ? 1.f : -1.f) + Smoothed(phase, step) - Smoothed(half, step);
        break;
      }
      case Wave::Saw:
        sample = 2 * phase - 1 - Smoothed(phase, step);
        break;
      case Wave::Noise:
        noise ^= noise << 13, noise ^= noise >> 17, noise ^= noise << 5;
        sample = static_cast<float>(static_cast<std::int32_t>(noise)) / 2147483648.f;
        break;
    }
    if (voice.drive > 0) sample = std::tanh(sample * (1 + voice.drive)) / std::tanh(1 + voice.drive);
    float lowPass =
        voice.toLowPass > 0 && voice.lowPass > 0
            ? voice.lowPass * std::pow(voice.toLowPass / voice.lowPass, std::min(time / length, 1.f))
            : voice.lowPass;
    into[first + i] += filter(sample, lowPass, voice.highPass) * loudness * voice.volume;
  }
}

/// What the walls of a small room give back: echoes that are too dense to be heard one by one.
void AddRoom(Samples& samples, float amount, float seconds) {
  const Samples dry = samples;
  Samples room(samples.size());
  for (int delay : {1557, 1617, 1491, 1422, 1277, 1356}) {
    auto length = static_cast<std::size_t>(delay);
    float kept = std::pow(0.001f, static_cast<float>(delay) / Rate / std::max(seconds, 0.05f));
    float dull = 0;
    Samples echo(length);
    for (std::size_t i = 0; i < dry.size(); ++i) {
      float& sample = echo[i % length];
      room[i] += sample / 6;
      dull += 0.6f * (sample - dull);
      sample = dry[i] + dull * kept;
    }
  }
  for (std::size_t length : {225u, 556u, 441u}) {
    Samples echo(length);
    for (std::size_t i = 0; i < room.size(); ++i) {
      float& sample = echo[i % length];
      float out = sample - room[i] * 0.5f;
      sample = room[i] + out * 0.5f;
      room[i] = out;
    }
  }
  for (std::size_t i = 0; i < samples.size(); ++i) samples[i] += room[i] * amount * 2;
}

}  // namespace

float Voice::Length() const {
  float last = notes.empty() ? 0 : noteTime * static_cast<float>(notes.size() - 1);
  return start + last + attack + hold + decay;
}

float Sound::Length() const {
  if (loop > 0) return loop;
  float length = 0;
  for (auto& voice : voices) length = std::max(length, voice.Length());
  return length + (reverb > 0 ? reverbTime : 0);
}

std::vector<float> Sound::Render() const {
  Sound whole = *this;
  whole.loop = 0;
  // No recipe means more than some minutes; a slip of the pen must not fill the memory.
  Samples samples(static_cast<std::size_t>(std::clamp(whole.Length(), 0.01f, 600.f) * Rate));
  for (auto& voice : voices) {
    if (voice.notes.empty()) Play(voice, voice.pitch, voice.start, samples);
    for (std::size_t i = 0; i < voice.notes.size(); ++i)
      if (voice.notes[i] > Pause)
        Play(voice, voice.pitch * Semitones(voice.notes[i]),
             voice.start + voice.noteTime * static_cast<float>(i), samples);
  }
  if (reverb > 0) AddRoom(samples, reverb, reverbTime);

  auto length = static_cast<std::size_t>(loop * Rate);
  if (length > 0) {
    samples.resize(std::max(samples.size(), length));
    for (std::size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
  }
  for (auto& sample : samples) {
    sample *= volume;
    float loud = std::abs(sample);  // what is too loud is pressed together, not cut
    if (loud > 0.7f) sample = std::copysign(0.7f + 0.3f * std::tanh((loud - 0.7f) / 0.3f), sample);
  }
  return samples;
}

}  // namespace Engine
