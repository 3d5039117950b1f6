/*
 * Renders a sound from its recipe and reads tunes from text. Each voice is broken into notes, each
 * note is mixed into one shared buffer at its own offset, then the room is added over the whole
 * and peaks are pressed down. Rendering keeps nothing between calls. Tunes are parsed when data is
 * visited and give the steps that rendering turns into times.
 */
#include "engine/audio/sound.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "engine/assets/data.h"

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
  // `step` is how far the phase moves in one sample, so just the samples beside a jump are bent:
  // towards 1 before it and up from -1 after it. Subtracted from a saw, this makes both sides meet
  // at 0.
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

/// Takes away everything above one pitch and below another.
class Filter {
 public:
  void Set(float lowPass, float highPass) {
    // The share of the gap closed per sample: 900 Hertz gives 1 - exp(-0.128), about 0.12. A pitch
    // of 0 lets everything through.
    _lowStrength = lowPass > 0 ? 1 - std::exp(-Turn * std::min(lowPass, Rate / 4) / Rate) : 1;
    _highStrength = highPass > 0 ? 1 - std::exp(-Turn * highPass / Rate) : 0;
  }
  float operator()(float sample) {
    // Two low-passes in a row cut more steeply than one. `Set` leaves these values alone, so a
    // sliding pitch causes no jump.
    _low += _lowStrength * (sample - _low);
    _lower += _lowStrength * (_low - _lower);
    _high += _highStrength * (_lower - _high);
    return _lower - _high;
  }

 private:
  float _lowStrength = 1, _highStrength = 0;
  float _low = 0, _lower = 0, _high = 0;
};

struct Note {
  float start, hold, pitch, volume = 1;
};

std::vector<Note> NotesOf(const Voice& voice) {
  std::vector<Note> notes;
  for (auto& note : voice.tune.notes) {
    // The cast drops the small delay inside a chord: 3.04 is still step 3. With a `noteTime` of
    // 0.1 and a swing of 0.2 it begins 0.02 s later.
    bool isLate = static_cast<int>(note.step) % 2 != 0;
    notes.push_back({voice.start + voice.noteTime * (note.step + (isLate ? voice.swing : 0)),
                     voice.hold + voice.noteTime * note.held, voice.pitch * Semitones(note.semitones),
                     note.volume});
  }
  for (std::size_t i = 0; i < voice.notes.size(); ++i)
    if (voice.notes[i] > Pause)
      notes.push_back({voice.start + voice.noteTime * static_cast<float>(i), voice.hold,
                       voice.pitch * Semitones(voice.notes[i])});
  // Only a voice without any melody sounds once at its own pitch; a tune of mere pauses stays
  // silent.
  if (voice.tune.steps == 0 && voice.notes.empty()) notes.push_back({voice.start, voice.hold, voice.pitch});
  return notes;
}

/// Mixes into what is there. `first` is the sample at which the note begins, maybe long before the others.
void Play(const Voice& voice, const Note& note, std::int64_t first, Samples& into) {
  float length = voice.attack + note.hold + voice.decay, pitch = note.pitch;
  float slideTime = voice.slide > 0 ? voice.slide : length;
  // In octaves, and measured from the voice's pitch, so all its notes bend by the same interval:
  // 520 to 780 is 0.585.
  float slide = voice.toPitch > 0 ? std::log2(voice.toPitch / std::max(voice.pitch, 1.f)) : 0;
  std::uint32_t noise = 0x9e3779b9;
  float phase = 0, overtonePhase = 0;
  Filter filter;
  // Only the end is clipped. A note that began before the buffer is still computed from its first
  // sample, since phase, noise and filter depend on all that came before; the write below skips
  // those samples.
  auto count =
      std::min(static_cast<std::int64_t>(length * Rate), static_cast<std::int64_t>(into.size()) - first);
  for (std::int64_t i = 0; i < count; ++i) {
    float time = static_cast<float>(i) / Rate;
    // 0 through attack and hold, 1 at the end of the decay. Halfway the loudness is exp(-2.5) *
    // 0.75, about 0.06.
    float fading = std::max(time - voice.attack - note.hold, 0.f) / std::max(voice.decay, 1e-4f);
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
        // Can't become 0, as the seed isn't 0. Each note starts from the same seed, so renders are
        // repeatable.
        noise ^= noise << 13, noise ^= noise >> 17, noise ^= noise << 5;
        sample = static_cast<float>(static_cast<std::int32_t>(noise)) / 2147483648.f;
        break;
    }
    if (voice.drive > 0) sample = std::tanh(sample * (1 + voice.drive)) / std::tanh(1 + voice.drive);
    // Exponentials are slow, so the filter isn't set for each sample. A slide from 4000 to 1000
    // passes 2000 halfway.
    if (i % 16 == 0) {
      float way = voice.toLowPass > 0 && voice.lowPass > 0 ? std::min(time / length, 1.f) : 0;
      filter.Set(way > 0 ? voice.lowPass * std::pow(voice.toLowPass / voice.lowPass, way) : voice.lowPass,
                 voice.highPass);
    }
    sample = filter(sample) * loudness * note.volume * voice.volume;
    if (first + i >= 0) into[static_cast<std::size_t>(first + i)] += sample;
  }
}

/// What the walls of a small room give back: echoes that are too dense to be heard one by one.
void AddRoom(Samples& samples, float amount, float seconds) {
  const Samples dry = samples;
  Samples room(samples.size());
  for (int delay : {1557, 1617, 1491, 1422, 1277, 1356}) {
    auto length = static_cast<std::size_t>(delay);
    // Chosen so that a low echo falls to a thousandth after `seconds`: 1557 samples are 0.035 s,
    // so for 0.5 s each round keeps 0.61.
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
  // These pass all pitches equally strong but smear each echo into a train of them, which makes
  // the room denser.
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
  float steps = notes.empty() ? static_cast<float>(tune.steps) : static_cast<float>(notes.size() - 1);
  return start + noteTime * steps + attack + hold + decay;
}

float Sound::Length() const {
  if (loop > 0) return loop;
  float length = 0;
  for (auto& voice : voices) length = std::max(length, voice.Length());
  return length + (reverb > 0 ? reverbTime : 0);
}

std::vector<float> Sound::Render() const {
  if (loop <= 0) return Render(0, Length());
  float length = reverbTime;
  for (auto& voice : voices) length = std::max(length, voice.Length() + reverbTime);
  // Starts at a whole round so that the result begins where the loop does: if the longest voice
  // rings for 3.1 s and the loop is 2, at 4 s.
  return Render(std::ceil(length / loop) * loop, loop);  // by then its end rings into its beginning
}

std::vector<float> Sound::Render(double from, float seconds) const {
  // No recipe means more than some minutes; a slip of the pen must not fill the memory.
  auto count = static_cast<std::size_t>(std::clamp(seconds, 0.01f, 600.f) * Rate);
  // The room still rings of what was before.
  auto before = static_cast<std::size_t>(reverb > 0 ? std::min<double>(from, reverbTime) * Rate : 0);
  auto first = std::llround(from * Rate) - static_cast<std::int64_t>(before);
  auto round = std::llround(loop * Rate);
  Samples samples(before + count);
  for (auto& voice : voices)
    for (auto& note : NotesOf(voice)) {
      auto start = std::llround(note.start * Rate) - first;
      auto length = static_cast<std::int64_t>((voice.attack + note.hold + voice.decay) * Rate);
      // Leaps over rounds that ended long ago: with a round of 1000, a length of 300 and a start
      // of -5000 it moves to -1000. Division rounds toward zero, so it can't leap too far.
      if (round > 0 && start + length < 0) start -= (start + length) / round * round;
      for (; start < static_cast<std::int64_t>(samples.size()); start += round) {
        if (start + length > 0) Play(voice, note, start, samples);
        if (round <= 0) break;
      }
    }
  // Must come before the lead-in is cut off, or the first samples would lack their echoes.
  if (reverb > 0) AddRoom(samples, reverb, reverbTime);
  samples.erase(samples.begin(), samples.begin() + static_cast<std::ptrdiff_t>(before));

  for (auto& sample : samples) {
    sample *= volume;
    float loud = std::abs(sample);  // what is too loud is pressed together, not cut
    // Meets the straight part with the same slope, so there is no kink; 1 becomes 0.93 and nothing
    // gets past 1.
    if (loud > 0.7f) sample = std::copysign(0.7f + 0.3f * std::tanh((loud - 0.7f) / 0.3f), sample);
  }
  return samples;
}

namespace {

/// One line after the other.
class TuneReader {
 public:
  // Octave, loudness and bars carry over between lines, so one reader has to take a tune's lines
  // in order.
  explicit TuneReader(Tune& tune) : _tune(tune) {}

  /// False when it can't be read.
  bool Read(const std::string& line) {
    std::istringstream words(line);
    for (std::string word; words >> word;) {
      if (word == "|") {
        // Counts only if steps came since the last one, so a bar line at the end of a line and
        // another at the start of the next make no empty bar.
        if (_tune.steps > _bar.step) _last = std::exchange(_bar, {_tune.steps, _tune.notes.size()});
      } else if (word == "%") {
        // Copies the notes between the last two bar lines, moved by that bar's length: with bars
        // at 8 and 16, a note at 10 comes again at 18.
        for (auto i = _last.note; i < _bar.note; ++i) {
          auto note = _tune.notes[i];
          note.step += static_cast<float>(_bar.step - _last.step);
          _tune.notes.push_back(note);
        }
        _tune.steps += _bar.step - _last.step;
      } else if (word == "<" || word == ">") {
        _volume *= word == "<" ? 1.25f : 0.8f;
      } else if (word == "-") {
        for (auto i = _tune.notes.size() - _chord; i < _tune.notes.size(); ++i) ++_tune.notes[i].held;
        ++_tune.steps;
      } else if (word == "." || ReadChord(word)) {
        ++_tune.steps;
      } else {
        return false;
      }
    }
    return true;
  }

 private:
  struct Place {
    int step = 0;
    std::size_t note = 0;
  };

  bool ReadChord(std::string_view word) {
    _chord = 0;
    for (std::size_t i = 0; i < word.size(); ++i) {
      // The place in this text is the semitone above c, 12 more for a stressed note; blanks are
      // the black keys.
      auto name = std::string_view("c d ef g a bC D EF G A B").find(word[i]);
      if (name == std::string_view::npos || word[i] == ' ') return false;
      auto semitones = static_cast<int>(name % 12);
      if (i + 1 < word.size() && word[i + 1] == '#') ++semitones, ++i;
      if (i + 1 < word.size() && word[i + 1] >= '0' && word[i + 1] <= '9') _octave = word[++i] - '0';
      // Counted from a4: a4 is 9 + 0 - 9 = 0, c5 is 0 + 12 - 9 = 3.
      semitones += 12 * (_octave - 4) - 9;
      // No hand strikes all strings at once.
      float step = static_cast<float>(_tune.steps) + 0.04f * static_cast<float>(_chord);
      _tune.notes.push_back({step, 0, static_cast<float>(semitones), _volume * (name < 12 ? 0.75f : 1)});
      ++_chord;
      // Only a + with something behind it may follow, so "f4a" and "f4+" are refused.
      if (i + 1 < word.size() && (word[++i] != '+' || i + 1 == word.size())) return false;
    }
    return true;
  }

  Tune& _tune;
  Place _bar, _last;
  std::size_t _chord = 0;  // notes that began together
  int _octave = 4;
  float _volume = 1;
};

}  // namespace

void Visit(FieldVisitor& visitor, Tune& tune) {
  // An unreadable line is reported, and the next ones are still read by the same reader.
  visitor.Link(&tune, [](DataReader& reader, void* link) {
    auto* lines = reader.Given(Data::Kind::List, "a list of lines with notes");
    if (!lines) return;
    TuneReader notes(*static_cast<Tune*>(link));
    for (auto& line : lines->items)
      if (!notes.Read(line.text)) reader.Complain(line, "notes are written like \"| c5 . E+g - |\"");
  });
}

}  // namespace Engine
