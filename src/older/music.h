#pragma once

#include "services/sound/sounds.h"

namespace Vadirivu::Older {

/// The music for each part of the game: versions of the background music.
enum class Music { Board = 1, Crowd = 2, Challenge = 3 };

/// Where a scene begins.
inline void StartMusic(Music piece) {
  Sound::Switch(SoundType::BackgroundMusic, static_cast<int>(piece));
  Sound::PlayMusic(SoundType::BackgroundMusic);
}
/// The one before fades.
inline void ChangeMusic(Music piece) {
  Sound::Switch(SoundType::BackgroundMusic, static_cast<int>(piece));
}

}  // namespace Vadirivu::Older
