#pragma once

#include "engine/assets/data.h"
#include "engine/audio/sound.h"
#include "engine/scene/scene.h"

namespace Engine {

/// Plays one sound at a time. Without a sound device all behaves the same, silently.
class AudioSource final : public Component {
 public:
  Asset<Sound> sound;
  bool isLooping = false, playsWhenEnabled = false;
  ~AudioSource() override;

  /// From the start, also when it is playing; after a pause it goes on.
  void Play();
  void Stop();
  void Pause();
  bool IsPlaying() const;

  /// 2 is an octave up, and twice as fast.
  float Pitch() const { return _pitch; }
  void SetPitch(float pitch);
  float Volume() const { return _volume; }
  void SetVolume(float volume);

  void VisitFields(FieldVisitor& visitor) {
    visitor.Fields("sound, isLooping, playsWhenEnabled, pitch, volume",
                   {sound, isLooping, playsWhenEnabled, _pitch, _volume});
  }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float _pitch = 1, _volume = 1;
  double _end = 0;  // in real time, when it is over
  double _pausedAt = -1;
  unsigned _voice = 0;  // of the device, while it needs one
};

/// All sounds together, 0 to 1.
void SetMasterVolume(float volume);

}  // namespace Engine
