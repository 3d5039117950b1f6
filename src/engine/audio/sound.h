#pragma once

#include <vector>

#include "engine/core/fields.h"

namespace Engine {

NAMED_ENUM(Wave, Sine, Triangle, Square, Saw, Noise)

/// Notes of a piece of music, in steps of `noteTime`:
///
///   "tune": ["| c5 . E . g - - . | f4+a . . . < g+b - . . | % |"]
///
/// A note keeps the octave that was named last; E is stressed, f+a sound together, - holds them on, . adds
/// nothing. From < on all is louder, from > on softer; % repeats the bar before.
struct Tune {
  struct Note {
    float step, held;         // it begins there, and is held on for so many more
    float semitones, volume;  // above a4
  };
  std::vector<Note> notes;
  int steps = 0;
};
void Visit(FieldVisitor& visitor, Tune& tune);

/// One layer of a sound. Times are seconds, pitches are Hertz.
struct Voice {
  Wave wave = Wave::Sine;
  float volume = 1;
  float start = 0;
  float attack = 0.004f, hold = 0, decay = 0.2f;  // loudness: up, level, then away; each note has its own

  float pitch = 440;
  float toPitch = 0;                    // slides there; 0 stays
  float slide = 0;                      // how long that takes; 0 takes the whole note
  float vibrato = 0, vibratoSpeed = 6;  // in semitones; per second
  /// Played one after the other, in semitones above the pitch. A pause is -100.
  std::vector<float> notes;
  float noteTime = 0.1f;
  Tune tune;        // instead of `notes`; needs the pitch 440
  float swing = 0;  // every second step comes later by this share of a step

  float overtones = 0;               // makes a sine bright: 1 is wood, 3 is a bell
  float overtonePitch = 2;           // as a multiple of its pitch; odd ones clang
  float lowPass = 0, toLowPass = 0;  // takes away what is higher; slides as the loudness fades
  float highPass = 0;                // takes away what is lower
  float drive = 0;                   // 1 is warm, 5 is rough
  FIELDS(wave, volume, start, attack, hold, decay, pitch, toPitch, slide, vibrato, vibratoSpeed, notes,
         noteTime, tune, swing, overtones, overtonePitch, lowPass, toLowPass, highPass, drive)

  float Length() const;
};

/// A sound as a recipe:
///
///   { "voices": [{ "pitch": 520, "toPitch": 780, "decay": 0.12 },
///                { "wave": "Noise", "lowPass": 900, "decay": 0.03, "volume": 0.3 }], "reverb": 0.15 }
struct Sound {
  std::vector<Voice> voices;
  float volume = 1;
  float reverb = 0, reverbTime = 0.5f;  // how much of a room is heard; how long it rings
  /// Of a sound that repeats: begins anew after so many seconds, while its end still rings.
  float loop = 0;
  float fade = 0.05f;  // how long it takes to go when it is stopped, and to come back after a pause
  float hush = 0;      // how much of the music it takes away while it plays
  FIELDS(voices, volume, reverb, reverbTime, loop, fade, hush)

  static constexpr int SamplesPerSecond = 44100;
  float Length() const;  // seconds
  /// Rendered while it plays: it would fill the memory.
  bool IsMusic() const { return loop > 10; }
  /// -1 to 1, one channel. The same each time.
  std::vector<float> Render() const;
  /// A part of it. One that repeats has no end.
  std::vector<float> Render(double from, float seconds) const;
};

}  // namespace Engine
