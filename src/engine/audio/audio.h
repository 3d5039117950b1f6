#pragma once

#include "engine/assets/data.h"
#include "engine/audio/sound.h"
#include "engine/scene/template.h"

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
  /// Its sound says how long it takes to fade, but for who can't wait.
  void Pause(float longestFade = 100);
  bool IsPlaying() const;
  double Position() const;  // in the sound, in its own seconds
  /// The next `Play` goes on from there.
  void SetPosition(double seconds);

  /// 2 is an octave up, and twice as fast.
  float Pitch() const { return _pitch; }
  void SetPitch(float pitch);
  /// 0 to 1.
  float Volume() const { return _volume; }
  void SetVolume(float volume) { _volume = volume; }

  void VisitFields(FieldVisitor& visitor) {
    visitor.Fields("sound, isLooping, playsWhenEnabled, pitch, volume",
                   {sound, isLooping, playsWhenEnabled, _pitch, _volume});
  }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  friend class AudioDevice;

  float _pitch = 1, _volume = 1;
  bool _isPlaying = false, _isPaused = false, _isNew = false;
  double _position = 0, _since = 0;  // where it was, and when
};

/// The whole program: what plays goes on unheard.
void Mute(bool isMuted);
/// Before the first sound: never opens a device.
void DoWithoutAudioDevice();
/// Instead of a device: keeps what one would play, frame by frame, however fast they come.
void RecordSound();
/// Writes that to a file, and returns what there is to say about it: what began when, what still plays, how
/// loud all was.
std::string FinishRecording(const std::string& file);

}  // namespace Engine
