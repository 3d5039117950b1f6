#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {

/// What was heard, to be kept and measured.
struct Recording {
  static constexpr int SamplesPerSecond = 44100;
  int channels = 2;
  std::vector<std::int16_t> samples;  // of all channels in turn

  double Length() const;  // seconds
  /// As ears weigh it, in LUFS; pauses don't count. Usual for games are -20 to -16. Silence has -100.
  double Loudness() const;
  /// In dB; 0 is the most that a device can play.
  double Peak() const;
  /// When the last sound has died away.
  double End() const;

  /// As WAV.
  void Write(const std::string& file) const;
};

}  // namespace Engine
