#pragma once

#include "engine/audio/audio.h"
#include "services/sound/sounds.h"

namespace Vadirivu::ToolKit::Runtime::Sounds {

/// One sound in its versions. Each version holds some recipes, of which a random one is played, so that
/// frequent sounds don't always sound the same.
///
///   { "AudioSwitcher": { "Type": "Pop", "items": [["pop-1.json", "pop-2.json"], ["bubble.json"]] } }
class AudioSwitcher final : public Engine::Component {
 public:
  SoundType Type{};
  std::vector<std::vector<Asset<Engine::Sound>>> items;
  bool isLooping = false;
  float volume = 1;
  /// In semitones. If the sound soon comes again, it takes the next step, so that a row of gems climbs a
  /// scale.
  std::vector<float> climb;
  float bend = 0;  // how many semitones higher it is at full volume: a zip that is pulled faster
  FIELDS(Type, items, isLooping, volume, climb, bend)

  /// A loop that is heard makes room for the other version, and later goes on where it was; one of the same length takes
  /// over at the same place.
  void Switch(int version);
  int Version() const { return static_cast<int>(_version); }

  void Play(float pitch);
  // These apply to all recipes that the version may be playing.
  void Stop();
  void Pause();
  void SetVolume(float newVolume);
  bool IsPlaying() const;

  /// Renders all versions ahead, so that the first play is heard in time.
  void Prepare();

 private:
  std::size_t _version = 0, _step = 0;
  double _last = -100;
  std::vector<std::vector<Ref<Engine::AudioSource>>> _sources;  // of each version, its recipes
};

}  // namespace Vadirivu::ToolKit::Runtime::Sounds
