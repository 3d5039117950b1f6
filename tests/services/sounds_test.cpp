/*
 * Renders the recipes of the game's sounds and measures the samples, then checks the service that
 * plays sounds. The measuring half works on plain arrays: RenderAll makes them, Peak and Loudness
 * judge their level, and Draw and Likeness compare how their pitches move in time. The other half
 * clones small data into a scene, drives it through the static methods of Sound and reads from the
 * audio sources what plays. The mutes are static, so the fixture sets them before a test and puts
 * them back after it.
 */
#include "services/sound/sounds.h"

#include <numbers>

#include "services/sound/audio_switcher.h"

namespace Vadirivu::ToolKit::Runtime::Sounds {

namespace {

using Samples = std::vector<float>;
constexpr float rate = Engine::Sound::SamplesPerSecond;

struct Kind {
  std::string name;
  bool isLooping;
  Samples samples;
};

/// The sounds of the game, all versions of each.
std::vector<Kind> RenderAll() {
  std::vector<Kind> all;
  {
    Engine::Scene scene;
    for (auto& sound : Template<Sound>("services/sounds.json").Clone(scene.Root()).sounds) {
      auto name = Engine::NameOf(sound->Type);
      for (auto& version : sound->items)
        for (auto& recipe : version) {
          // Music is rendered with arguments of its own and counts as not looping here, whatever
          // its sound says, so the check of the loop's seam is not applied to it.
          bool isMusic = recipe->IsMusic();
          all.push_back(
              {name, sound->isLooping && !isMusic, isMusic ? recipe->Render(30, 6) : recipe->Render()});
        }
    }
  }
  Engine::FrameLoop::Get().RunFrame();
  return all;
}

float Peak(std::span<const float> samples) {
  float peak = 0;
  for (float sample : samples) peak = std::max(peak, std::abs(sample));
  return peak;
}

/// In dB, of the loudest tenth of a second, as ears weigh it: low tones count less, high ones more.
float Loudness(const Samples& samples) {
  Samples heard;
  float low = 0, middle = 0;
  // A one-pole low-pass: the value moves towards the sample by a share that grows with the pitch,
  // so it follows what is slower than that pitch and smooths out the rest.
  auto follow = [](float& value, float sample, float pitch) {
    value += (1 - std::exp(-2 * std::numbers::pi_v<float> * pitch / rate)) * (sample - value);
  };
  for (float sample : samples) {
    // The two filters split the sample in three: below about 120 Hz it is dropped, up to about
    // 1500 Hz it counts once, and what is left above counts 1.5 times.
    follow(low, sample, 120);
    follow(middle, sample - low, 1500);
    heard.push_back(middle + (sample - low - middle) * 1.5f);
  }
  constexpr std::size_t window = 4410;
  double energy = 0, most = 0;
  for (std::size_t i = 0; i < heard.size(); ++i) {
    // A running sum over the last 4410 squares: the newest comes in and the one that leaves the
    // window goes out, so the whole sound takes one pass. The sum is a double because rounding
    // errors would pile up in a float.
    energy += heard[i] * heard[i] - (i < window ? 0 : heard[i - window] * heard[i - window]);
    most = std::max(most, energy);
  }
  // The sum is divided by the whole window even when the sound is shorter, so a very short sound
  // measures quieter. The small addend gives silence -120 dB instead of minus infinity.
  return static_cast<float>(10 * std::log10(most / window + 1e-12));
}

/// How strong each of many pitches is in each moment of the first half second.
constexpr int pitches = 48, moments = 50, step = 441;
using Picture = std::array<std::array<float, pitches>, moments>;

Picture Draw(const Samples& samples) {
  Picture picture{};
  for (int pitch = 0; pitch < pitches; ++pitch) {
    // Six pitches to the octave from 55 Hz up: pitch 6 is 110 Hz, and the last, 47, is about 12.5
    // kHz. The turn is the angle that such a tone advances in one sample.
    float turn = 2 * std::numbers::pi_v<float> * 55 * std::exp2(pitch / 6.f) / rate;
    float cosine = 2 * std::cos(turn);
    for (std::size_t moment = 0; moment < moments && moment * step < samples.size(); ++moment) {
      // The Goertzel algorithm: a resonator tuned to one pitch runs over the 441 samples of the
      // moment, and its last two values give the strength of that pitch. It starts from zero each
      // time, so moments don't leak into each other. Moments after the end of a short sound stay
      // 0.
      float last = 0, before = 0;
      for (std::size_t i = moment * step; i < std::min((moment + 1) * step, samples.size()); ++i)
        before = std::exchange(last, samples[i] + cosine * last - before);
      picture[moment][static_cast<std::size_t>(pitch)] =
          std::sqrt(std::max(last * last + before * before - cosine * last * before, 0.f));
    }
  }
  return picture;
}

/// 1 when one is the other at another pitch.
float Likeness(const Picture& a, const Picture& b) {
  float most = 0;
  // Moving a picture by 6 rows is an octave, so this tries up to three octaves either way. At a
  // shift of 18 there are still 30 of the 48 pitches to compare.
  for (int shift = -18; shift <= 18; ++shift) {
    float both = 0, ofA = 0, ofB = 0;
    for (int moment = 0; moment < moments; ++moment)
      for (int pitch = std::max(0, -shift); pitch < std::min(pitches, pitches - shift); ++pitch) {
        float x = a[moment][pitch], y = b[moment][pitch + shift];
        both += x * y, ofA += x * x, ofB += y * y;
      }
    // The cosine of the angle between the two pictures, which doesn't depend on how loud either
    // sound is. The addend makes the likeness to silence 0 rather than a division by zero.
    most = std::max(most, both / std::sqrt(ofA * ofB + 1e-12f));
  }
  return most;
}

}  // namespace

TEST(Sounds, ArePleasantTogether) {
  auto all = RenderAll();
  float quietest = 0, loudest = -100;
  for (auto& [name, isLooping, samples] : all) {
    EXPECT_LT(Peak(samples), 0.708f) << name << " has peaks above -3 dB";
    if (name == "BackgroundMusic") continue;
    quietest = std::min(quietest, Loudness(samples));
    loudest = std::max(loudest, Loudness(samples));
    if (isLooping) {
      // The seam from the last sample back to the first may be no larger than the largest step
      // inside the sound, or it would stand out as a click.
      float jump = std::abs(samples.front() - samples.back()), steps = 0;
      for (std::size_t i = 1; i < samples.size(); ++i)
        steps = std::max(steps, std::abs(samples[i] - samples[i - 1]));
      EXPECT_LE(jump, steps) << name << " clicks where it begins anew";
    } else {
      // Taking the first 4 and the last 20 samples requires that a sound has at least that many.
      EXPECT_LT(Peak(std::span(samples).first(4)), 0.1f) << name << " begins with a click";
      EXPECT_LT(Peak(std::span(samples).last(20)), 0.01f) << name << " ends with a click";
    }
  }
  EXPECT_LT(loudest - quietest, 3);
}

TEST(Sounds, NoTwoKindsDifferOnlyInPitch) {
  auto all = RenderAll();
  std::vector<Picture> pictures;
  for (auto& sound : all) pictures.push_back(Draw(sound.samples));
  // Each pair is compared once. Versions of the same kind may be alike, so those pairs are left
  // out.
  for (std::size_t a = 0; a < all.size(); ++a)
    for (std::size_t b = 0; b < a; ++b)
      if (all[a].name != all[b].name)
        EXPECT_LT(Likeness(pictures[a], pictures[b]), 0.9f) << all[a].name << " sounds like " << all[b].name;
}

namespace {

struct SoundServiceTest : testing::Test {
  SoundServiceTest() { Sound::SystemMute = false; }
  ~SoundServiceTest() override {
    Sound::SystemMute = true;
    Sound::Mute = Sound::MusicMute = false;
    scene.reset();
    Engine::FrameLoop::Get().RunFrame();
  }
  SceneObject& Add(const char* components) {
    auto text = fmt::format(R"({{ "components": {{ {} }} }})", components);
    return Template<>(Engine::ParseData(text, "sounds")).Clone(scene->Root());
  }
  /// Names of the objects whose sources play, and the pitch.
  std::string Playing() const {
    // A source is written as its number of voices and then its pitch: "31 " is three voices at
    // pitch 1, "12 " is one voice at pitch 2. The voices tell which version plays.
    std::string playing;
    for (auto* source : scene->Root().All<Engine::AudioSource>())
      if (source->IsPlaying())
        playing += fmt::format("{}{:g} ", source->sound->voices.size(), source->Pitch());
    return playing;
  }

  // Must stand before the game, whose initializer already clones into the scene.
  std::unique_ptr<Engine::Scene> scene = std::make_unique<Engine::Scene>();
  // Versions have one, two and three voices.
  SceneObject& game = Add(R"("Sounds": { "sounds": [
    { "AudioSwitcher": { "Type": "Pop", "items": [[{ "voices": [{}] }], [{ "voices": [{}, {}] }], []] } },
    { "AudioSwitcher": { "Type": "BackgroundMusic", "isLooping": true, "items": [[{ "voices": [{}, {}, {}] }]] } }] })");
};

}  // namespace

TEST_F(SoundServiceTest, SwitchesSilenceTheirOwnKinds) {
  Sound::SystemMute = true;
  Sound::PlaySound(SoundType::Pop);
  Sound::PlayMusic(SoundType::BackgroundMusic);
  // The system's mute holds back the Pop but not the music.
  EXPECT_EQ(Playing(), "31 ");
  EXPECT_EQ(Sound::GetSoundVolume(SoundType::Pop), 0);
  Sound::SystemMute = false;
  Sound::PauseMusic(SoundType::BackgroundMusic);
  Sound::MusicMute = true;
  Sound::PlayMusic(SoundType::BackgroundMusic);
  Sound::PlaySound(SoundType::Pop, 2);
  EXPECT_EQ(Playing(), "12 ");
  EXPECT_EQ(Sound::GetSoundVolume(SoundType::Pop), 1);
  Sound::Mute = true;
  // The Pop began before the mute, so stopping has to work on muted kinds too, or it would sound
  // on.
  Sound::StopSound(SoundType::Pop);
  EXPECT_EQ(Playing(), "") << "what was loud before must end";
}

TEST_F(SoundServiceTest, SwitchedOffAllButMusicEndsAtOnce) {
  Sound::PlayMusic(SoundType::BackgroundMusic);
  Sound::PlaySound(SoundType::Pop);
  Sound::SwitchOn(false);
  EXPECT_EQ(Playing(), "31 ");
  Sound::SwitchOn(true);
  Sound::PlaySound(SoundType::Pop);
  // The music went on all the while. The Pop that was cut off doesn't come back by itself; this
  // one is the new call.
  EXPECT_EQ(Playing(), "31 11 ");
}

TEST_F(SoundServiceTest, HasVersionsAndSoundsThatComeAndGo) {
  Sound::Switch(SoundType::Pop, 1);
  // The items at index 2 are empty, so version 1 with its two voices stays chosen.
  Sound::Switch(SoundType::Pop, 2);  // there is none
  Sound::PlaySound(SoundType::Pop);
  EXPECT_EQ(Playing(), "21 ");
  Sound::StopSound(SoundType::Pop);

  auto& mode = Add(R"("AudioSwitcher": { "Type": "Pop", "items": [[{ "voices": [{}, {}, {}, {}] }]] })");
  CancellationSource loaded;
  Sound::RegisterSwitchers({mode.Get<AudioSwitcher>()}, loaded.Token());
  Sound::PlaySound(SoundType::Pop);
  // The registered switcher plays beside the one that was there, until its token is cancelled.
  EXPECT_EQ(Playing(), "21 41 ");
  Sound::StopSound(SoundType::Pop);
  loaded.Cancel();
  Sound::PlaySoundAndTurnOffVolume(SoundType::Pop);
  // A sound with its volume off still runs, so its source counts as playing though the volume is
  // 0.
  EXPECT_EQ(Playing(), "21 ");
  EXPECT_EQ(Sound::GetSoundVolume(SoundType::Pop), 0);
}

TEST_F(SoundServiceTest, RowsClimbZipsRiseAndMusicChanges) {
  Add(R"("Sounds": { "sounds": [
    { "AudioSwitcher": { "Type": "UiGemCollect", "climb": [0, 12, 24], "items": [[{ "voices": [{}] }]] } },
    { "AudioSwitcher": { "Type": "ZipOpen", "isLooping": true, "bend": 24, "items": [[{ "voices": [{}, {}] }]] } },
    { "AudioSwitcher": { "Type": "BackgroundMusic", "isLooping": true, "items": [
        [{ "voices": [{}, {}, {}] }], [{ "voices": [{}, {}, {}, {}] }]] } }] })");
  std::string gems;
  // The climb is in semitones: 0, 12 and 24 give the pitches 1, 2 and 4. Calls a tenth of a second
  // apart climb on, and after four seconds the row begins again at 1.
  for (float pause : {0.f, 0.1f, 0.1f, 4.f}) {
    Engine::FrameLoop::Get().RunFrame(pause);
    Sound::PlaySound(SoundType::UiGemCollect);
    gems += Playing();
  }
  EXPECT_EQ(gems, "11 12 14 11 ");
  Sound::StopSound(SoundType::UiGemCollect);

  Sound::PlaySoundAndTurnOffVolume(SoundType::ZipOpen);
  // Half the volume bends by half of 24 semitones, which is an octave: pitch 2.
  Sound::SetSoundVolume(SoundType::ZipOpen, 0.5f);
  EXPECT_EQ(Playing(), "22 ");
  Sound::StopSound(SoundType::ZipOpen);

  Sound::Switch(SoundType::BackgroundMusic, 1);
  EXPECT_EQ(Playing(), "") << "it only begins when somebody wants it";
  Sound::PlayMusic(SoundType::BackgroundMusic);
  EXPECT_EQ(Playing(), "41 ");
  // While the music plays, a switch changes it at once, with no new call to play.
  Sound::Switch(SoundType::BackgroundMusic, 0);
  EXPECT_EQ(Playing(), "31 ");
}

}  // namespace Vadirivu::ToolKit::Runtime::Sounds
