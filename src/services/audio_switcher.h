#pragma once

#include "engine/audio/audio.h"
#include "services/sounds.h"

namespace Vadirivu::ToolKit::Runtime::Sounds {

/// One sound in its versions. Each version holds recipes of which one is drawn whenever it is played, so that
/// what comes often doesn't always sound the same.
///
///   { "AudioSwitcher": { "Type": "Pop", "items": [["pop-1.json", "pop-2.json"], ["bubble.json"]] } }
class AudioSwitcher final : public Engine::Component {
 public:
  SoundType Type{};
  std::vector<std::vector<Asset<Engine::Sound>>> items;
  bool isLooping = false;
  FIELDS(Type, items, isLooping)

  void Switch(int version);

  void Play(float pitch);
  // These reach all that the version may be playing.
  void Stop();
  void Pause();
  void SetVolume(float volume);
  float Volume() const { return _volume; }

 private:
  /// Of the version; made when they are first needed.
  std::vector<Ref<Engine::AudioSource>>& Sources();

  std::size_t _version = 0;
  float _volume = 1;
  std::vector<std::vector<Ref<Engine::AudioSource>>> _sources;
};

}  // namespace Vadirivu::ToolKit::Runtime::Sounds
