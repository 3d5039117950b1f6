#pragma once

#include "engine/core/curve.h"
#include "engine/core/fields.h"

namespace Engine {

enum class Wave { Sine, Triangle, Square, Saw, Noise };
VALUES(Wave, Sine, Triangle, Square, Saw, Noise)

/// One layer of a sound. Times are seconds, pitches are Hertz.
struct Voice {
  Wave wave = Wave::Sine;
  float start = 0;
  float attack = 0.005f, hold = 0, decay = 0.2f;  // loudness: up evenly, level, then away
  float volume = 1;
  float pitch = 440;
  float toPitch = 0;         // slides there until its end; 0 stays
  float slideTime = 0;       // ... or within this time
  std::vector<float> notes;  // played one after the other as multiples of the pitch, `noteTime` apart, each
                             // with its own envelope
  float noteTime = 0.1f;
  float vibrato = 0, vibratoSpeed = 6;  // as a part of the pitch; per second
  float overtones = 0;                  // how strongly a sine bends itself: bells and wood
  float overtonePitch = 2;              // as a multiple of its pitch
  float lowPass = 0, toLowPass = 0;     // Hertz; 0 lets all through
  float highPass = 0;
  float drive = 0;  // 1 is warm, 5 is rough
  FIELDS(wave, start, attack, hold, decay, volume, pitch, toPitch, slideTime, notes, noteTime, vibrato,
         vibratoSpeed, overtones, overtonePitch, lowPass, toLowPass, highPass, drive)
};

/// A sound as a recipe, rendered when it is first played:
///
///   { "voices": [{ "pitch": 520, "toPitch": 780, "decay": 0.12 }, { "wave": "Noise", "lowPass": 900,
///   "decay": 0.03, "volume": 0.3 }],
///     "reverb": 0.15 }
struct Sound {
  std::vector<Voice> voices;
  float volume = 1;
  float reverb = 0;  // how much of a small room is mixed in
  float reverbTime = 0.5f;
  float length = 0;  // cuts it, for loops that must close; 0 lets it ring out
  FIELDS(voices, volume, reverb, reverbTime, length)

  static constexpr int SamplesPerSecond = 44100;
  /// -1 to 1, one channel.
  std::vector<float> Render() const;
};

}  // namespace Engine
