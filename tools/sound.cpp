// Renders a sound recipe to a file that any player plays: sound sounds/pop.json pop.wav

#include "engine/audio/sound.h"

#include <cstdio>
#include <string>

#include "engine/assets/data.h"
#include "engine/audio/recording.h"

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

  Engine::Recording recording{.channels = 1};
  for (float sample : sound.Render()) recording.samples.push_back(static_cast<std::int16_t>(sample * 32767));
  recording.Write(arguments[2]);
  std::printf("%.2f s, peak %.1f dB, loudness %.1f LUFS\n", sound.Length(), recording.Peak(),
              recording.Loudness());
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
