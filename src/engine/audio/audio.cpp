#include "engine/audio/audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <fmt/format.h>

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "engine/audio/recording.h"
#include "engine/core/log.h"
#include "engine/platform/application.h"

// Sources only remember what they play. Once a frame the device brings what is heard in line with that.
// Sounds are rendered on a thread of their own; if one is played before it is ready, it starts late, at the
// place where it would be by then. Music is rendered while it plays, some seconds ahead.

namespace Engine {

static bool isSilent = false;
static std::optional<Recording> recording;

/// All kinds are mixed for 1: so they are as loud as other games, and what would be too much is held back.
static constexpr float loudness = 3.9f;

class AudioDevice {
 public:
  static AudioDevice& Get() {
    static AudioDevice device;
    return device;
  }

  void Prepare(const Sound& sound) {
    if (!_context || sound.IsMusic() || _buffers.contains(&sound)) return;
    _buffers[&sound] = 0;
    Order({&sound, sound});
  }

  void Play(AudioSource& source) {
    Prepare(*source.sound);
    if (_worker.joinable() && std::ranges::find(_playing, &source, &Playing::source) == _playing.end())
      _playing.push_back({&source});
  }

  void Forget(AudioSource& source, float fade) {
    // Also what still rings since it began anew.
    for (auto& playing : _leaving)
      if (playing.source == &source && playing.change == 0) FadeOut(playing, fade);
    auto playing = std::ranges::find(_playing, &source, &Playing::source);
    if (playing == _playing.end()) return;
    Leave(*playing, fade);
    _playing.erase(playing);
  }

  std::string FinishRecording(const std::string& file) {
    recording->Write(file);
    auto report = std::exchange(_begun, "");
    for (auto& playing : _playing)
      if (playing.source->IsPlaying()) report += fmt::format("still plays: {}\n", NameOf(*playing.source));
    return report + fmt::format("{:.2f} s, silent from {:.2f} s on, loudness {:.1f} LUFS, peak {:.1f} dB\n",
                                recording->Length(), recording->End(), recording->Loudness(),
                                recording->Peak());
  }

 private:
  struct Playing {
    AudioSource* source;
    ALuint voice = 0;
    float loudness = 1, change = 0;  // of its fade, per second
    // Of music: what is rendered belongs to the round that is heard now.
    int round = 0, ahead = 0;
    double next = 0;
  };
  struct Work {
    const Sound* key;
    Sound recipe;
    int round = 0;  // of music
    double from = 0;
    std::vector<std::int16_t> samples = {};
  };
  static constexpr float musicPiece = 4;  // seconds

  AudioDevice() {
    if (isSilent) return;
    if (!Open()) LogWarning("there is no sound device, so nothing is heard until one comes");
    _worker = std::thread([this] { Render(); });
    FrameLoop::Get().AddSystem(Phase::PostLateUpdate, [this] { Update(); });
  }

  bool Open() {
    std::vector<ALCint> wanted{ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE};
    if (recording) {
      _device = Function<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr);
      wanted.insert(wanted.end(), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                                   ALC_SHORT_SOFT, ALC_FREQUENCY, Recording::SamplesPerSecond});
    } else {
      // What volume controls call it.
      setenv("PULSE_PROP_OVERRIDE", fmt::format("application.name='{}'", Application::name).c_str(), 0);
      _device = alcOpenDevice(nullptr);
    }
    wanted.push_back(0);
    _context = _device ? alcCreateContext(_device, wanted.data()) : nullptr;
    if (!_context || !alcMakeContextCurrent(_context)) return Close(), false;
    alListenerf(AL_GAIN, loudness);
    return true;
  }

  void Close() {
    alcMakeContextCurrent(nullptr);
    if (_context) alcDestroyContext(_context);
    if (_device) alcCloseDevice(_device);
    _context = nullptr;
    _device = nullptr;
  }

  /// A sound server may end and come back. All that belonged to the lost device is made anew. False as long as there is none.
  bool Reconnect() {
    ALCint isConnected = ALC_TRUE;
    if (_device && !recording) alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
    if (_device && isConnected) return true;
    double now = FrameLoop::Get().UnscaledNow();
    if (_device) _silentSince = now;
    if (now < _nextTry) return false;
    _nextTry = now + std::clamp(now - _silentSince, 2., 30.);  // each try may complain on the terminal
    Close();
    LookForServer();
    _buffers.clear();
    _leaving.clear();
    _free.clear();
    for (auto& playing : _playing) playing = {playing.source};
    if (!Open()) return false;
    for (auto& playing : _playing) Prepare(*playing.source->sound);
    return true;
  }

  /// ALSA decides once whether it leads to a sound server: it must forget that there was none.
  static void LookForServer() {
    auto* alsa = dlopen("libasound.so.2", RTLD_NOW | RTLD_NOLOAD);
    if (!alsa) return;
    if (auto* forget = reinterpret_cast<int (*)()>(dlsym(alsa, "snd_config_update_free_global"))) forget();
    dlclose(alsa);
  }

  ~AudioDevice() {
    if (_worker.joinable()) {
      {
        std::lock_guard lock(_mutex);
        _isOver = true;
        _hasWork.notify_one();
      }
      _worker.join();
    }
    Close();
  }

  template <class F>
  static F Function(const char* name) {
    return reinterpret_cast<F>(alcGetProcAddress(nullptr, name));
  }

  /// The object that holds it is named after what is heard.
  static std::string NameOf(const AudioSource& source) { return source.Object().Name(); }

  /// What a device would play until the next frame.
  void Record() {
    static auto render = Function<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT");
    auto& samples = recording->samples;
    auto before = samples.size();
    auto now = static_cast<std::size_t>(FrameLoop::Get().UnscaledNow() * Recording::SamplesPerSecond) * 2;
    if (now <= before) return;
    samples.resize(now);
    render(_device, &samples[before], static_cast<ALCsizei>((now - before) / 2));
  }

  void Order(Work work) {
    std::lock_guard lock(_mutex);
    ++_open;
    // Music comes first: it must not run dry.
    auto place = work.round ? std::ranges::find(_ordered, 0, &Work::round) : _ordered.end();
    _ordered.insert(place, std::move(work));
    _hasWork.notify_one();
  }

  void Render() {
    std::unique_lock lock(_mutex);
    while (true) {
      _hasWork.wait(lock, [this] { return _isOver || !_ordered.empty(); });
      if (_isOver) return;
      auto order = std::move(_ordered.front());
      _ordered.pop_front();
      lock.unlock();
      for (float sample : order.round ? order.recipe.Render(order.from, musicPiece) : order.recipe.Render())
        order.samples.push_back(static_cast<std::int16_t>(sample * 32767));
      lock.lock();
      _rendered.push_back(std::move(order));
      if (--_open == 0) _isDone.notify_one();
    }
  }

  void Update() {
    if (!Reconnect()) return;
    {
      std::unique_lock lock(_mutex);
      if (recording) _isDone.wait(lock, [this] { return _open == 0; });  // frames may come faster than sounds
      for (auto& work : _rendered) {
        auto playing = std::ranges::find(_playing, work.round, &Playing::round);
        if (work.round && playing == _playing.end()) continue;
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, AL_FORMAT_MONO16, work.samples.data(),
                     static_cast<ALsizei>(work.samples.size() * sizeof(std::int16_t)),
                     Sound::SamplesPerSecond);
        if (work.round) {
          Continue(*playing, buffer);
        } else {
          _buffers[work.key] = buffer;
        }
      }
      _rendered.clear();
    }
    float seconds = FrameLoop::Get().UnscaledDelta(), hush = 0;
    for (auto& playing : _playing) hush = std::max(hush, playing.source->sound->hush);
    // Quickly away, slowly back.
    _hush += (hush - _hush) * std::min(seconds * (hush > _hush ? 12.f : 1.5f), 1.f);
    std::erase_if(_playing, [&](auto& playing) {
      if (playing.source->IsPlaying()) return Follow(playing, seconds), false;
      return Leave(playing, 0), true;
    });
    std::erase_if(_leaving, [&](auto& playing) {
      playing.loudness += playing.change * seconds;
      if (playing.loudness > 0 && StateOf(playing.voice) == AL_PLAYING)
        return alSourcef(playing.voice, AL_GAIN, playing.loudness), false;
      return Release(playing), true;
    });
    if (recording) Record();
  }

  void Follow(Playing& playing, float seconds) {
    auto& source = *playing.source;
    auto& sound = *source.sound;
    ALuint buffer = sound.IsMusic() ? 0 : _buffers[&sound];
    if (!buffer && !sound.IsMusic()) return;
    bool isNew = std::exchange(source._isNew, false) || !playing.voice;
    // Lets the sound fade out: cut off, it would click.
    if (isNew && playing.voice) Leave(playing, source.isLooping ? sound.fade : 0);
    if (!playing.voice && !(playing.voice = NewVoice())) return;
    double position = source.Position();
    if (isNew) {
      // What has begun in this frame must not lose its first sound.
      if (position < 0.05) position = 0;
      playing = {&source, playing.voice, position > 0 ? 0.f : 1.f, 1 / std::max(sound.fade, 0.01f)};
      playing.next = position;
      if (sound.IsMusic()) playing.round = ++_lastRound;
      if (recording) _begun += fmt::format("{:.2f} s {}\n", FrameLoop::Get().UnscaledNow(), NameOf(source));
    }
    playing.loudness = std::min(playing.loudness + playing.change * seconds, 1.f);
    float gain = source._volume * playing.loudness * (sound.IsMusic() ? 1 - _hush : 1);
    alSourcef(playing.voice, AL_GAIN, std::clamp(gain, 0.f, 1.f));
    alSourcef(playing.voice, AL_PITCH, std::clamp(source._pitch, 0.01f, 10.f));
    if (sound.IsMusic()) return Feed(playing);
    if (!isNew) return;
    alSourcei(playing.voice, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcei(playing.voice, AL_LOOPING, source.isLooping);
    if (position > 0) alSourcef(playing.voice, AL_SEC_OFFSET, static_cast<float>(position));
    alSourcePlay(playing.voice);
  }

  void Feed(Playing& playing) {
    playing.ahead -= DropPlayed(playing.voice);
    for (; playing.ahead < 3; ++playing.ahead, playing.next += musicPiece)
      Order({nullptr, *playing.source->sound, playing.round, playing.next});
  }

  void Continue(Playing& playing, ALuint buffer) {
    playing.ahead -= DropPlayed(playing.voice);
    alSourceQueueBuffers(playing.voice, 1, &buffer);
    if (StateOf(playing.voice) != AL_PLAYING) alSourcePlay(playing.voice);
  }

  /// Pieces of music that are over.
  static int DropPlayed(ALuint voice) {
    ALint count = 0;
    alGetSourcei(voice, AL_BUFFERS_PROCESSED, &count);
    for (int i = 0; i < count; ++i) {
      ALuint buffer = 0;
      alSourceUnqueueBuffers(voice, 1, &buffer);
      alDeleteBuffers(1, &buffer);
    }
    return count;
  }

  static ALint StateOf(ALuint voice) {
    ALint state = 0;
    alGetSourcei(voice, AL_SOURCE_STATE, &state);
    return state;
  }

  /// None when the device plays as much as it can: then the newest sound is not heard.
  ALuint NewVoice() {
    if (_free.empty()) {
      ALuint voice = 0;
      alGetError();
      alGenSources(1, &voice);
      return alGetError() == AL_NO_ERROR ? voice : 0;
    }
    auto voice = _free.back();
    _free.pop_back();
    return voice;
  }

  /// Fades out within the time, or ends by itself when there is none.
  void Leave(Playing& playing, float seconds) {
    if (!playing.voice) return;
    FadeOut(playing, seconds);
    _leaving.push_back(playing);
    playing.voice = 0;
  }
  static void FadeOut(Playing& playing, float seconds) {
    alGetSourcef(playing.voice, AL_GAIN, &playing.loudness);
    playing.change = seconds > 0 ? -playing.loudness / seconds : 0;
  }

  void Release(Playing& playing) {
    alSourceStop(playing.voice);
    if (playing.round) DropPlayed(playing.voice);
    alSourcei(playing.voice, AL_BUFFER, 0);
    alSourceRewind(playing.voice);  // else the next music counts as over before it begins
    _free.push_back(playing.voice);
  }

  ALCdevice* _device = nullptr;
  ALCcontext* _context = nullptr;
  std::unordered_map<const Sound*, ALuint> _buffers;  // 0 while it is rendered
  std::vector<Playing> _playing, _leaving;            // what leaves has no source any more
  std::vector<ALuint> _free;
  float _hush = 0;
  double _nextTry = 2, _silentSince = 0;  // to find a device again
  int _lastRound = 0;
  std::string _begun;  // of the recording: a line for each

  std::thread _worker;
  std::mutex _mutex;
  std::condition_variable _hasWork, _isDone;
  int _open = 0;  // ordered, and not rendered yet
  std::deque<Work> _ordered;
  std::vector<Work> _rendered;
  bool _isOver = false;
};

AudioSource::~AudioSource() {
  Stop();
}

void AudioSource::OnCreate() {
  AudioDevice::Get().Prepare(*sound);
}
void AudioSource::OnEnable() {
  if (playsWhenEnabled) Play();
}

/// In real time, as a sound goes on while the game stands still.
double AudioSource::Position() const {
  return _position + (_isPlaying ? (FrameLoop::Get().UnscaledNow() - _since) * _pitch : 0);
}

void AudioSource::Play() {
  if (!std::exchange(_isPaused, false)) _position = 0;
  _since = FrameLoop::Get().UnscaledNow();
  _isPlaying = _isNew = true;
  AudioDevice::Get().Play(*this);
}
void AudioSource::Stop() {
  if (_isPlaying) AudioDevice::Get().Forget(*this, sound->fade);
  _isPlaying = _isPaused = false;
}
void AudioSource::Pause(float longestFade) {
  if (!IsPlaying()) return;
  double position = Position(), length = std::max(sound->Length(), 1e-3f);
  AudioDevice::Get().Forget(*this, std::min(sound->fade, longestFade));
  _isPlaying = false;
  _position = std::fmod(position, length);
  _isPaused = true;
}
void AudioSource::SetPosition(double seconds) {
  Stop();
  _position = std::fmod(seconds, std::max(sound->Length(), 1e-3f));
  _isPaused = true;
}
bool AudioSource::IsPlaying() const {
  return _isPlaying && (isLooping || Position() < sound->Length());
}

void AudioSource::SetPitch(float pitch) {
  _position = Position();
  _since = FrameLoop::Get().UnscaledNow();
  _pitch = pitch;
}

void Mute(bool isMuted) {
  if (alcGetCurrentContext()) alListenerf(AL_GAIN, isMuted ? 0 : loudness);
}
void DoWithoutAudioDevice() {
  isSilent = true;
}
void RecordSound() {
  recording.emplace();
}
std::string FinishRecording(const std::string& file) {
  return AudioDevice::Get().FinishRecording(file);
}

static const NamedComponent<AudioSource> audioSource("AudioSource");

}  // namespace Engine
