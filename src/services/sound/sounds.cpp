/*
 * Plays sounds by kind. The static functions of `Sound` check the mute switches, look up the
 * matching switchers in the shared list `all` and pass the call on to each of them. A switcher
 * keeps one audio source per recipe, grouped by version, and plays a random one of the current
 * version. `Sound::OnCreate` empties the list before it adds its own sounds, so other sounds must
 * be registered after it.
 */
#include "services/sound/sounds.h"

#include "engine/script/script.h"
#include "services/sound/audio_switcher.h"

namespace Vadirivu::ToolKit::Runtime::Sounds {

namespace {

/// What is played from, in the order in which it came.
struct Registered {
  Ref<AudioSwitcher> sound;
  CancellationToken until;
};
std::vector<Registered> all;

std::vector<AudioSwitcher*> Find(SoundType kind) {
  // Entries are only dropped here, at the next lookup. Code that walks `all` directly must
  // therefore check that the sound still exists.
  std::erase_if(all, [](auto& entry) { return entry.until.IsCancelled() || !entry.sound; });
  std::vector<AudioSwitcher*> found;
  for (auto& entry : all)
    if (entry.sound->Type == kind) found.push_back(&*entry.sound);
  return found;
}

static const NamedComponent<Sound> sounds("Sounds");
static const NamedComponent<AudioSwitcher> audioSwitcher("AudioSwitcher");

/// What never ends by itself, but for music.
const Engine::Script::Fact loops("loops", [] {
  std::string playing;
  for (auto& [sound, until] : all)
    if (sound && sound->isLooping && sound->Type != SoundType::BackgroundMusic && sound->IsPlaying())
      playing += (playing.empty() ? "" : ",") + NameOf(sound->Type);
  return playing.empty() ? "none" : playing;
});

}  // namespace

void AudioSwitcher::Prepare() {
  // `_sources` runs parallel to `items`, so a repeated call only adds the versions that still lack
  // sources.
  while (_sources.size() < items.size()) {
    auto& recipes = items[_sources.size()];
    auto& sources = _sources.emplace_back();
    for (auto& recipe : recipes) {
      auto& holder = Object().AddChild(NameOf(Type));
      // The holder stays inactive until its source has the recipe, loop flag and volume, so that
      // it doesn't become active half set up.
      holder.SetActive(false);
      auto& source = holder.Add<Engine::AudioSource>();
      source.sound = recipe;
      source.isLooping = isLooping;
      source.SetVolume(volume);
      sources.push_back(source);
      holder.SetActive(true);
    }
  }
}

void AudioSwitcher::Switch(int version) {
  auto wanted = static_cast<std::size_t>(version);
  // `at` throws for a version that doesn't exist, negative ones included. An empty version is
  // refused and the current one stays.
  if (items.at(wanted).empty() || wanted == _version) return;
  auto before = std::exchange(_version, wanted);
  // What isn't a loop plays on to its end; the new version is heard from the next `Play`.
  if (!isLooping || before >= _sources.size()) return;
  for (auto& source : _sources[before]) {
    if (!source->IsPlaying()) continue;
    source->Pause();
    // Pieces of one length have the same bars and chords: only the instruments change.
    for (auto& next : _sources[wanted])
      if (next->sound->Length() == source->sound->Length()) next->SetPosition(source->Position());
    // `Play` picks a recipe at random, which is why every one of matching length was moved to the
    // position beforehand.
    Play(1);
  }
}

void AudioSwitcher::Play(float pitch) {
  Prepare();
  if (_version >= _sources.size() || _sources[_version].empty()) return;
  if (!climb.empty()) {
    double now = Engine::FrameLoop::Get().UnscaledNow(), pause = now - _last;
    if (pause < 0.07) return;  // nobody could tell them apart, they would only be louder
    // With a climb of {0, 2, 4}, plays half a second apart take 0, 2, 4 and then 0 again; 2
    // semitones multiply the pitch by about 1.12. After 3 seconds of rest it starts at the first
    // step. Calls dropped above leave `_last` alone, so the pause counts from the last play that
    // got through.
    _step = pause < 3 ? (_step + 1) % climb.size() : 0;
    _last = now;
    pitch *= std::exp2(climb[_step] / 12);
  }
  auto& source = *Random::Get().Pick(_sources[_version]);
  source.SetPitch(pitch);
  source.Play();
}
void AudioSwitcher::Stop() {
  for (auto& sources : _sources)
    for (auto& source : sources) source->Stop();
}
void AudioSwitcher::Pause() {
  for (auto& sources : _sources)
    for (auto& source : sources) source->Pause(0.1f);  // whoever switches it off wants silence
}
void AudioSwitcher::SetVolume(float newVolume) {
  volume = newVolume;
  for (auto& sources : _sources)
    for (auto& source : sources) {
      source->SetVolume(volume);
      // Replaces the pitch given to `Play`. With a bend of 12, volume 0.5 gives a pitch of about
      // 1.41 and volume 1 gives 2.
      if (bend != 0) source->SetPitch(std::exp2(bend * volume / 12));
    }
}

bool AudioSwitcher::IsPlaying() const {
  for (auto& sources : _sources)
    if (std::ranges::any_of(sources, [](auto& source) { return source->IsPlaying(); })) return true;
  return false;
}

void Sound::VisitFields(Engine::FieldVisitor& visitor) {
  visitor.Fields("sounds", {sounds});
}

void Sound::OnCreate() {
  all.clear();
  RegisterSwitchers(sounds, Token());
  // Not waited for: a sound played before this is done prepares itself in `AudioSwitcher::Play`.
  Prepare().Forget();
}

Task<> Sound::Prepare() {
  co_await NextFrame(Token());  // the tree must be whole before it grows
  for (auto& sound : sounds) sound->Prepare();
}

void Sound::RegisterSwitchers(const std::vector<Ref<AudioSwitcher>>& sounds, const CancellationToken& until) {
  // Duplicates aren't filtered out: a sound registered twice is played twice per call.
  for (auto& sound : sounds) all.push_back({sound, until});
}

// Switching on only lifts the mute. Loops that were stopped stay silent until they are played
// again.
void Sound::SwitchOn(bool isOn) {
  Mute = !isOn;
  for (auto& entry : all)
    if (Mute && entry.sound && entry.sound->Type != SoundType::BackgroundMusic) entry.sound->Stop();
}

void Sound::PlaySound(SoundType kind, float pitch) {
  if (Mute || SystemMute) return;
  // What a button sets off at once takes the place of its click: both together would be too loud.
  static double clicked = 0;
  double now = Engine::FrameLoop::Get().UnscaledNow();
  if (kind == SoundType::SystemClickButton) {
    clicked = now;
  } else if (clicked == now) {
    // Works only in this order, the click first, and only if both calls read exactly the same
    // time.
    StopSound(SoundType::SystemClickButton);
  }
  for (auto* sound : Find(kind)) sound->Play(pitch);
}
void Sound::StopSound(SoundType kind) {
  for (auto* sound : Find(kind)) sound->Stop();
}
void Sound::SetSoundVolume(SoundType kind, float volume) {
  // A volume set while all is silent is dropped, not kept for later.
  if (Mute || SystemMute) return;
  for (auto* sound : Find(kind)) sound->SetVolume(volume);
}
float Sound::GetSoundVolume(SoundType kind) {
  if (Mute || SystemMute) return 0;
  auto found = Find(kind);
  // If several sounds share the kind, the one registered first answers.
  return found.empty() ? 0 : found[0]->volume;
}

// The volume goes first, so that not even the start is heard. It stays at 0 for later plays too,
// until `SetSoundVolume` raises it.
void Sound::PlaySoundAndTurnOffVolume(SoundType kind) {
  SetSoundVolume(kind, 0);
  PlaySound(kind);
}
void Sound::StopSoundAndTurnOffVolume(SoundType kind) {
  SetSoundVolume(kind, 0);
  StopSound(kind);
}

void Sound::PlayMusic(SoundType kind, float pitch) {
  // `MusicMute` only prevents a start; music that is already playing has to be paused with
  // `PauseMusic`.
  if (MusicMute) return;
  for (auto* sound : Find(kind)) sound->Play(pitch);
}
void Sound::PauseMusic(SoundType kind) {
  for (auto* sound : Find(kind)) sound->Pause();
}

void Sound::Switch(SoundType kind, int version) {
  for (auto* sound : Find(kind)) sound->Switch(version);
}
int Sound::GetVersion(SoundType kind) {
  auto found = Find(kind);
  return found.empty() ? 0 : found[0]->Version();
}

}  // namespace Vadirivu::ToolKit::Runtime::Sounds
