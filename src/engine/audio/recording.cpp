/*
 * Measures recorded sound and saves it as a WAV file. The samples are 16-bit with interleaved
 * channels, so counts are divided by the channels before they become seconds. Loudness filters
 * each channel and averages power over overlapping parts, while peak and end look at the
 * unfiltered samples. The methods only read the samples, so they can be called in any order.
 */
#include "engine/audio/recording.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <stdexcept>

namespace Engine {

namespace {

/// A filter with two poles; b and a are its coefficients.
struct Filter {
  double b0, b1, b2, a1, a2;
  // Carried from call to call, so each channel needs its own filter, fed in order.
  double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
  double operator()(double x) {
    double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = x1, x1 = x, y2 = y1, y1 = y;
    return y;
  }
};

double Turn(double pitch) {
  // The tangent makes up for the bilinear transform, which squeezes high frequencies.
  return std::tan(std::numbers::pi * pitch / Recording::SamplesPerSecond);
}

/// The head makes high tones louder ...
Filter Head() {
  constexpr double q = 0.7071752369554196;
  double k = Turn(1681.974450955533), high = std::pow(10, 3.999843853973347 / 20),
         middle = std::pow(high, 0.4996667741545416), a0 = 1 + k / q + k * k;
  return {(high + middle * k / q + k * k) / a0, 2 * (k * k - high) / a0, (high - middle * k / q + k * k) / a0,
          2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}
/// ... and the lowest are hardly heard.
Filter Ear() {
  constexpr double q = 0.5003270373238773;
  double k = Turn(38.13547087602444), a0 = 1 + k / q + k * k;
  // 1, -2 and 1 add up to 0, so a constant offset dies away.
  return {1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
}

double InLufs(double power) {
  // Silence has no logarithm and ends at -100.
  return power > 1e-10 ? 10 * std::log10(power) - 0.691 : -100;
}

// Averages powers, not decibels. With none above the limit it gives 0, which `InLufs` turns into
// -100.
double MeanAbove(const std::vector<double>& powers, double least) {
  double sum = 0;
  int count = 0;
  for (double power : powers)
    if (InLufs(power) > least) sum += power, ++count;
  return count ? sum / count : 0;
}

}  // namespace

double Recording::Length() const {
  return static_cast<double>(samples.size()) / channels / SamplesPerSecond;
}

/// By ITU-R BS.1770: parts of 0.4 s, one each 0.1 s; what is far below the mean is a pause.
double Recording::Loudness() const {
  constexpr std::size_t step = SamplesPerSecond / 10;
  std::vector<double> steps(samples.size() / static_cast<std::size_t>(channels) / step), parts;
  for (int channel = 0; channel < channels; ++channel) {
    auto head = Head(), ear = Ear();
    for (std::size_t i = 0; i < steps.size() * step; ++i) {
      auto place = i * static_cast<std::size_t>(channels) + static_cast<std::size_t>(channel);
      double heard = ear(head(samples[place] / 32768.0));
      // Channels add up: the same tone on both sides counts 3 dB more than on one.
      steps[i / step] += heard * heard / step;
    }
  }
  // One second has 10 steps and gives 7 parts; less than 0.4 s gives none.
  for (std::size_t i = 3; i < steps.size(); ++i)
    parts.push_back((steps[i - 3] + steps[i - 2] + steps[i - 1] + steps[i]) / 4);
  // If the parts above -70 average -20, the second pass counts those above -30.
  return InLufs(MeanAbove(parts, InLufs(MeanAbove(parts, -70)) - 10));
}

double Recording::Peak() const {
  int peak = 0;
  // As an int, -32768 has an absolute value too.
  for (int sample : samples) peak = std::max(peak, std::abs(sample));
  return peak ? 20 * std::log10(peak / 32768.0) : -100;
}

double Recording::End() const {
  constexpr int unheard = 10;  // -70 dB
  auto last = std::find_if(samples.rbegin(), samples.rend(), [](int s) { return std::abs(s) > unheard; });
  // A last loud sample at index 5 gives 6, or 3 stereo frames; without one it is 0.
  return static_cast<double>(samples.rend() - last) / channels / SamplesPerSecond;
}

void Recording::Write(const std::string& file) const {
  auto bytes = static_cast<std::uint32_t>(samples.size() * 2);
  auto frame = static_cast<std::uint16_t>(channels * 2);
  // Written as it lies in memory: 44 bytes without gaps, and `size` leaves out the first 8.
  struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t size;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatSize = 16;
    std::uint16_t format = 1, channels;
    std::uint32_t samplesPerSecond = SamplesPerSecond, bytesPerSecond;
    std::uint16_t bytesPerFrame, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t dataSize;
  } header{.size = bytes + 36,
           .channels = static_cast<std::uint16_t>(channels),
           .bytesPerSecond = SamplesPerSecond * std::uint32_t{frame},
           .bytesPerFrame = frame,
           .dataSize = bytes};
  // A bare file name has no parent path until it is made absolute.
  std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(&header), sizeof header);
  stream.write(reinterpret_cast<const char*>(samples.data()), bytes);
  // Flushing here reveals a failed write, which the destructor would swallow.
  if (!stream.flush()) throw std::runtime_error(file + " can't be written");
}

}  // namespace Engine
