// Renders a sound recipe to a file that any player plays: sound sounds/pop.json pop.wav

#include "engine/audio/sound.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/assets/data.h"

/// Data names its files from the assets folder on, people from the project's.
static std::string FromAssets(std::string file) {
  return file.starts_with("assets/") ? file.substr(7) : file;
}

int main(int count, char** arguments) try {
  if (count != 3) {
    std::fprintf(stderr, "sound RECIPE.json SOUND.wav\n");
    return 2;
  }
  Engine::Sound sound;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData(FromAssets(arguments[1])), sound);
  reader.Finish();

  float peak = 0, power = 0;
  std::vector<std::int16_t> samples;
  for (float sample : sound.Render()) {
    samples.push_back(static_cast<std::int16_t>(sample * 32767));
    peak = std::max(peak, std::abs(sample));
    power += sample * sample;
  }
  auto bytes = static_cast<std::uint32_t>(samples.size() * 2);
  constexpr std::uint32_t rate = Engine::Sound::SamplesPerSecond;
  struct {
    char riff[4] = {'R', 'I', 'F', 'F'};
    std::uint32_t size;
    char wave[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    std::uint32_t formatSize = 16;
    std::uint16_t format = 1, channels = 1;
    std::uint32_t samplesPerSecond = rate, bytesPerSecond = rate * 2;
    std::uint16_t bytesPerSample = 2, bits = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    std::uint32_t dataSize;
  } header{.size = bytes + 36, .dataSize = bytes};
  std::filesystem::create_directories(std::filesystem::absolute(arguments[2]).parent_path());
  std::ofstream file(arguments[2], std::ios::binary);
  file.write(reinterpret_cast<const char*>(&header), sizeof header);
  file.write(reinterpret_cast<const char*>(samples.data()), bytes);
  if (!file.flush()) throw std::runtime_error(std::string(arguments[2]) + " can't be written");
  std::printf("%.2f s, peak %.2f, loudness %.3f\n", sound.Length(), peak,
              std::sqrt(power / static_cast<float>(samples.size())));
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
