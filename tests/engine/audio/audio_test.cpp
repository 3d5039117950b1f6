/*
 * Renders sounds from short recipes and measures the samples, as pitch, loudness and silence at
 * chosen moments. Recordings are checked with sine waves whose level is known beforehand, and
 * audio sources by running frames of a chosen length and asking whether they still play. Times
 * become sample positions at 44100 samples per second.
 */
#include "engine/audio/audio.h"

#include <gtest/gtest.h>

#include <numbers>
#include <numeric>

#include "engine/audio/recording.h"

namespace Engine::AudioTest {

// A recipe that can't be read throws DataError through here, which PlaysATune relies on.
static Sound Read(std::string text) {
  Sound sound;
  DataReader reader;
  reader.Read(ParseData(text, "sound"), sound);
  reader.Finish();
  return sound;
}

static float Loudest(std::span<const float> samples) {
  float most = 0;
  for (float sample : samples) most = std::max(most, std::abs(sample));
  return most;
}

/// How often the wave rises through 0 in a second.
static float PitchOf(std::span<const float> samples) {
  // One rise more or less changes the result by 44100 / size: 10 for 4410 samples, 2 for 22050.
  // The tolerances of the tests follow from this.
  int rises = 0;
  for (std::size_t i = 1; i < samples.size(); ++i) rises += samples[i - 1] < 0 && samples[i] >= 0;
  return static_cast<float>(rises) * Sound::SamplesPerSecond / static_cast<float>(samples.size());
}

TEST(Sound, IsRenderedAsItsRecipeSays) {
  for (auto wave : {"Sine", "Triangle", "Square", "Saw"}) {
    auto samples =
        Read(fmt::format(R"({{ "voices": [{{ "wave": "{}", "pitch": 500, "hold": 1, "decay": 0.1 }}] }})",
                         wave))
            .Render();
    // Leaves out the first tenth of a second and takes the next half, which holds 250 whole waves,
    // so their mean must be near 0.
    auto level = std::span(samples).subspan(4410, 22050);
    EXPECT_NEAR(PitchOf(level), 500, 3) << wave;
    EXPECT_GT(Loudest(level), 0.7f) << wave;
    EXPECT_LE(Loudest(level), 1) << wave;
    EXPECT_NEAR(std::accumulate(level.begin(), level.end(), 0.f) / 22050, 0, 0.01f) << wave;
    // A sound that ended away from 0 would click.
    EXPECT_LT(std::abs(samples.back()), 0.01f) << wave;
  }

  // The notes start at 0, 0.3 and 0.6 seconds. -100 is a pause, and 12 semitones are an octave, so
  // 400 becomes 800.
  auto notes =
      Read(
          R"({ "voices": [{ "pitch": 400, "notes": [0, -100, 12], "noteTime": 0.3, "hold": 0.1, "decay": 0.1 }] })")
          .Render();
  auto second = [&](float start) {
    return std::span(notes).subspan(static_cast<std::size_t>(start * 44100), 4410);
  };
  EXPECT_NEAR(PitchOf(second(0)), 400, 10);
  EXPECT_EQ(Loudest(second(0.35f)), 0);
  EXPECT_NEAR(PitchOf(second(0.6f)), 800, 10);

  // Unfiltered noise of independent samples rises through 0 at about every fourth one, some 11,000
  // times a second.
  auto dull = Read(R"({ "voices": [{ "wave": "Noise", "hold": 0.5, "lowPass": 300 }] })").Render();
  EXPECT_LT(PitchOf(dull), 1000);
}

TEST(Sound, ThatRepeatsRingsIntoItsBeginning) {
  // The voice lasts until 0.65 at least, but the loop ends at 0.5. What is left over must sound at
  // the beginning, which would be silent otherwise.
  auto sound = Read(R"({ "voices": [{ "start": 0.45, "hold": 0.2 }], "loop": 0.5, "reverb": 0.2 })");
  EXPECT_FLOAT_EQ(sound.Length(), 0.5f);
  auto samples = sound.Render();
  EXPECT_EQ(samples.size(), 22050u);
  EXPECT_GT(Loudest(std::span(samples).first(4410)), 0.5f);
}

TEST(Sound, PlaysATune) {
  auto sound = Read(R"({ "voices": [{ "decay": 0.05, "noteTime": 0.1, "swing": 0.2, "tune": [
      "| A4 - - . | < g3+b5 a#4 . . |", "| % | f4 . . . |"] }] })");
  std::string notes;
  // Steps count through bars of four, and semitones count from A4. "-" holds a note, so A4 is held
  // for 2, "+" starts its second note 0.04 steps later, and "%" plays the bar before again, from
  // step 8.
  for (auto& note : sound.voices[0].tune.notes)
    notes += fmt::format("{:.2f}+{:g}:{:g}*{:.2f} ", note.step, note.held, note.semitones, note.volume);
  EXPECT_EQ(notes,
            "0.00+2:0*1.00 4.00+0:-14*0.94 4.04+0:14*0.94 5.00+0:1*0.94 8.00+0:-14*0.94 8.04+0:14*0.94 "
            "9.00+0:1*0.94 12.00+0:-4*0.94 ");
  auto samples = sound.Render();
  auto second = [&](float start) {
    return std::span(samples).subspan(static_cast<std::size_t>(start * 44100), 882);
  };
  EXPECT_NEAR(PitchOf(std::span(samples).first(8820)), 440, 10);
  // Step 5 would start at 0.5, inside this window of 0.02 seconds, but a swing of 0.2 steps moves
  // it to 0.52.
  EXPECT_EQ(Loudest(second(0.49f)), 0);  // it swings
  EXPECT_GT(Loudest(second(0.52f)), 0.3f);
  EXPECT_THROW(Read(R"({ "voices": [{ "tune": ["| c5 h |"] }] })"), DataError);
}

/// Music is rendered piece by piece.
TEST(Sound, HasNoSeams) {
  auto sound = Read(R"({ "voices": [{ "wave": "Saw", "decay": 0.7, "lowPass": 900, "noteTime": 0.25,
      "tune": ["| a3 . e4 c4 . g3 |"] }], "volume": 0.5, "loop": 1.5, "reverb": 0.2 })");
  auto whole = sound.Render(0, 4);
  // Each piece runs over an end of the 1.5 second loop, at 1.5 or at 3. The filter and the reverb
  // depend on what came earlier, so a piece that started them afresh would differ from the whole.
  for (double from : {0.6, 1.4, 2.9}) {
    auto piece = sound.Render(from, 1);
    // Rounded, as a product just below a whole number would otherwise be cut to the sample before.
    auto first = static_cast<std::size_t>(std::llround(from * 44100));
    for (std::size_t i = 0; i < piece.size(); i += 100)
      ASSERT_NEAR(piece[i], whole[first + i], 0.002f) << from;
  }
}

TEST(Recording, IsAsLoudAsTheStandardSays) {
  Recording recording;
  auto add = [&](double volume, int seconds) {
    for (int i = 0; i < seconds * Recording::SamplesPerSecond; ++i) {
      double wave = std::sin(2 * std::numbers::pi * 997 * i / Recording::SamplesPerSecond);
      // The same value goes to the left and the right channel.
      recording.samples.insert(recording.samples.end(), 2, static_cast<std::int16_t>(wave * volume * 32767));
    }
  };
  EXPECT_EQ(recording.Loudness(), -100);
  add(0.1, 4);
  // A tenth of full volume is 20 * log10(0.1) = -20 decibels.
  EXPECT_NEAR(recording.Loudness(), -20, 0.1);
  EXPECT_NEAR(recording.Peak(), -20, 0.1);
  add(0, 10);
  // A plain mean over all 14 seconds would fall by 10 * log10(14 / 4), about 5.4 decibels. Silence
  // must be left out of it.
  EXPECT_NEAR(recording.Loudness(), -20, 0.3) << "a pause isn't quiet";
  EXPECT_NEAR(recording.End(), 4, 0.01);
}

class Sources : public testing::Test {
 protected:
  // The whole time passes in a single frame.
  static void Run(float seconds) { FrameLoop::Get().RunFrame(seconds); }

  Scene scene;
  // Built from the scene, which therefore has to be declared before it.
  AudioSource& source =
      *Template<AudioSource>(ParseData(R"({ "name": "Source", "components": { "AudioSource": {
      "sound": { "voices": [{ "attack": 0, "decay": 1 }] } } } })",
                                       "source"))
           .Clone(scene.Root())
           .Object()
           .TryGet<AudioSource>();
};

TEST_F(Sources, PlayForAsLongAsTheirSoundIs) {
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  Run(0.6f);
  EXPECT_TRUE(source.IsPlaying());
  // Starts from the beginning again. Without that, 1.2 seconds would be past the end of the sound.
  source.Play();
  Run(0.6f);
  EXPECT_TRUE(source.IsPlaying());
  // At double pitch 0.25 seconds use up 0.5 of the sound. With the 0.6 before, that is 1.1 and
  // past its end.
  source.SetPitch(2);
  Run(0.25f);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(Sources, GoOnAfterAPauseAndEndWithTheirObject) {
  source.Play();
  Run(0.6f);
  source.Pause();
  // Paused time doesn't count: 0.6 + 0.3 is still within the sound, and another 0.2 ends it.
  Run(5);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  Run(0.3f);
  EXPECT_TRUE(source.IsPlaying());
  Run(0.2f);
  EXPECT_FALSE(source.IsPlaying());

  source.isLooping = true;
  source.Play();
  Run(7);
  EXPECT_TRUE(source.IsPlaying());
  // Even a looping source falls silent once its object is inactive.
  source.Object().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

}  // namespace Engine::AudioTest
