#include "engine/audio/audio.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/core/log.h"

// Sources only remember what they play. Once a frame the device brings what is heard in line with that.
// Sounds are rendered on a thread of their own; who plays one before it is ready, joins in where it then
// would be.

namespace Engine {

static bool isSilent = false;

class AudioDevice {
 public:
  static AudioDevice& Get() {
    static AudioDevice device;
    return device;
  }

  void Prepare(const Sound& sound) {
    if (!_context || _buffers.contains(&sound)) return;
    _buffers[&sound] = 0;
    std::lock_guard lock(_mutex);
    _ordered.push_back({&sound, sound});
    _hasWork.notify_one();
  }

  void Play(AudioSource& source) {
    Prepare(*source.sound);
    if (_context && std::ranges::find(_playing, &source, &Playing::source) == _playing.end())
      _playing.push_back({&source, 0});
  }

  void Forget(AudioSource& source) {
    auto playing = std::ranges::find(_playing, &source, &Playing::source);
    if (playing == _playing.end()) return;
    Release(*playing);
    _playing.erase(playing);
  }

  float volume = 1;

 private:
  struct Playing {
    AudioSource* source;
    ALuint voice;
  };
  struct Order {
    const Sound* key;
    Sound recipe;
    std::vector<std::int16_t> samples = {};
  };

  AudioDevice() {
    if (isSilent) return;
    _device = alcOpenDevice(nullptr);
    _context = _device ? alcCreateContext(_device, nullptr) : nullptr;
    if (!_context || !alcMakeContextCurrent(_context)) {
      LogWarning("there is no sound device, so nothing is heard");
      _context = nullptr;
      return;
    }
    _worker = std::thread([this] { Render(); });
    FrameLoop::Get().AddSystem(Phase::PostLateUpdate, [this] { Update(); });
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
    alcMakeContextCurrent(nullptr);
    if (_context) alcDestroyContext(_context);
    if (_device) alcCloseDevice(_device);
  }

  void Render() {
    std::unique_lock lock(_mutex);
    while (true) {
      _hasWork.wait(lock, [this] { return _isOver || !_ordered.empty(); });
      if (_isOver) return;
      auto order = std::move(_ordered.front());
      _ordered.pop_front();
      lock.unlock();
      for (float sample : order.recipe.Render())
        order.samples.push_back(static_cast<std::int16_t>(sample * 32767));
      lock.lock();
      _rendered.push_back(std::move(order));
    }
  }

  void Update() {
    {
      std::lock_guard lock(_mutex);
      for (auto& order : _rendered) {
        ALuint buffer = 0;
        alGenBuffers(1, &buffer);
        alBufferData(buffer, AL_FORMAT_MONO16, order.samples.data(),
                     static_cast<ALsizei>(order.samples.size() * sizeof(std::int16_t)),
                     Sound::SamplesPerSecond);
        _buffers[order.key] = buffer;
      }
      _rendered.clear();
    }
    std::erase_if(_playing, [this](auto& playing) {
      if (playing.source->IsPlaying()) return Follow(playing), false;
      return Release(playing), true;
    });
  }

  void Follow(Playing& playing) {
    auto& source = *playing.source;
    ALuint buffer = _buffers[&*source.sound];
    if (!buffer) return;
    bool isNew = std::exchange(source._isNew, false) || !playing.voice;
    if (!playing.voice && !(playing.voice = NewVoice())) return;
    alSourcef(playing.voice, AL_GAIN, std::clamp(source._volume * volume, 0.f, 1.f));
    alSourcef(playing.voice, AL_PITCH, std::clamp(source._pitch, 0.01f, 10.f));
    if (!isNew) return;
    alSourceStop(playing.voice);
    alSourcei(playing.voice, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcei(playing.voice, AL_LOOPING, source.isLooping);
    // What has begun in this frame must not lose its first sound.
    double position = source.Position();
    if (position > 0.05) alSourcef(playing.voice, AL_SEC_OFFSET, static_cast<float>(position));
    alSourcePlay(playing.voice);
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

  void Release(Playing& playing) {
    if (!playing.voice) return;
    alSourceStop(playing.voice);
    alSourcei(playing.voice, AL_BUFFER, 0);
    _free.push_back(std::exchange(playing.voice, 0));
  }

  ALCdevice* _device = nullptr;
  ALCcontext* _context = nullptr;
  std::unordered_map<const Sound*, ALuint> _buffers;  // 0 while it is rendered
  std::vector<Playing> _playing;
  std::vector<ALuint> _free;

  std::thread _worker;
  std::mutex _mutex;
  std::condition_variable _hasWork;
  std::deque<Order> _ordered;
  std::vector<Order> _rendered;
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
  if (_isPlaying) AudioDevice::Get().Forget(*this);
  _isPlaying = _isPaused = false;
}
void AudioSource::Pause() {
  if (!IsPlaying()) return;
  double position = Position(), length = std::max(sound->Length(), 1e-3f);
  Stop();
  _position = std::fmod(position, length);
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

void SetMasterVolume(float volume) {
  AudioDevice::Get().volume = volume;
}
void DoWithoutAudioDevice() {
  isSilent = true;
}

static const NamedComponent<AudioSource> audioSource("AudioSource");

}  // namespace Engine
