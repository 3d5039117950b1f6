#include "engine/input/input.h"
#include "engine/render/particles.h"
#include "services/progress/game_data.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "shell/played_level.h"
#include "stage/camera/camera.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/tutorial_hands.h"
#include "zip/game.h"

// Messages over the zips.

namespace Vadirivu::ZipPuzzle::Game {

using Sprocklet::PlayedLevel;

class ZipScreen final : public ScreenView {
 public:
  Ref<TextAnnouncer> textAnnouncer, WrongZipAnnouncer, completeAnnouncer;
  std::vector<Ref<Engine::ParticleSystem>> confetti;
  FIELDS_OF(ScreenView, textAnnouncer, WrongZipAnnouncer, completeAnnouncer, confetti)
};
static const NamedComponent<ZipScreen> screen("Zip.Screen");

namespace AsyncLoop {

static ZipScreen& Screen() {
  return UIMain::Get().GetWindow<ZipScreen>();
}

/// Praises each zip that opens, and says why another one doesn't. The last zip has a word of its own.
class ZipAnnounce final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    Screen().ShowImmediately();
    Screen().textAnnouncer->ShowImmediately();
    Screen().WrongZipAnnouncer->ShowImmediately();
    for (auto& zip : ZipGame().container->Zips()) {
      zip->Unlocked.Subscribe(t, [] {
        if (!PlayedLevel::Current().IsSolved()) Screen().textAnnouncer->ShowInSpawnPoint();
      });
      zip->LockPointReached.Subscribe(t, [] { Screen().WrongZipAnnouncer->ShowInSpawnPoint(); });
    }
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
  }
  /// At once: "Perfect!" comes to the same place.
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    Screen().textAnnouncer->HideImmediatelySafe();
    Screen().WrongZipAnnouncer->HideImmediatelySafe();
    co_return;
  }
};
static const NamedComponent<ZipAnnounce> announce("Zip.Announce");

class PuzzleComplete final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    Screen().ShowImmediatelySafe();
    Sound::PlaySound(SoundType::Congrats);
    Haptics::Play(HapticType::Success);
    for (auto& paper : Screen().confetti) paper->Play();
    Screen().completeAnnouncer->ShowImmediately();
    Screen().completeAnnouncer->ShowInSpawnPoint();
    // Long enough to see what has come out of the thing. Who has seen it, touches the screen.
    double now = Engine::FrameLoop::Get().Now(), soonest = now + leastDuration, latest = now + duration;
    co_await WaitUntil(
        [=] {
          double now = Engine::FrameLoop::Get().Now();
          return now > latest || (now > soonest && Engine::Input::Get().IsAnyBusy());
        },
        t);
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    for (auto& paper : Screen().confetti) paper->Stop();
    Screen().Hide();
    co_return;
  }
  float duration = 1.8f, leastDuration = 1;
  FIELDS(duration, leastDuration)
};
static const NamedComponent<PuzzleComplete> complete("Zip.Complete");

/// A hand shows how to open the topmost zip, whenever the player hesitates.
class Tutorial final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto zip = FindLockedZip();
    if (!Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Tutorial) || !zip) co_return;
    auto& camera = CameraRig();
    co_await Delay(delay, t);
    co_await WaitUntil([&] { return !camera.Blender().IsBlending(); }, t);
    for (float patience = startTimer; !zip->IsUnlocked(); patience = timer) {
      double deadline = Now() + patience;
      co_await WaitUntil([&] { return zip->IsUnlocked() || IsTouched() || Now() >= deadline; }, t);
      if (IsTouched())
        co_await WaitUntil([&] { return zip->IsUnlocked() || !IsTouched(); }, t);
      else if (!zip->IsUnlocked())
        co_await ShowHint(*zip, *camera.main, t);
    }
  }
  /// Until the player touches the screen.
  Task<> ShowHint(Zip::ZipLock& zip, Sprocklet::Camera::Main::IProcessor& camera, CancellationToken token) {
    auto place = [&camera](const Vector3& point) { return Vector2(camera.WorldToViewportPoint(point)); };
    auto from = [place, &zip] { return place(glm::mix(zip.StartPoint(), zip.EndPoint(), zip.Progress())); };
    auto to = [place, &zip] { return place(zip.EndPoint()); };
    CancellationSource shown(token);
    UIMain::Get().GetWindow<TutorialHands>().Swipe(from, to, shown.Token(), true);
    co_await WaitUntil(IsTouched, token);
  }

  static double Now() { return Engine::FrameLoop::Get().UnscaledNow(); }
  /// Taps open nothing: whoever only taps still has to be shown.
  static bool IsTouched() {
    return std::ranges::any_of(Engine::Input::Get().Touches(), [](auto& touch) {
      return touch.IsDown() && touch.hasMoved && !touch.IsResting();
    });
  }
  static Ref<Zip::ZipLock> FindLockedZip() {
    const PlacedZip* highest = nullptr;
    for (auto& placed : ZipGame().container->Placed())
      if (!placed.zip->IsUnlocked() && (!highest || placed.layer > highest->layer)) highest = &placed;
    return highest ? highest->zip : Ref<Zip::ZipLock>();
  }

  float delay = 1.1f;               // seconds from the start of the level
  float startTimer = 1, timer = 3;  // without a touch, before the first hint and before each other one
  FIELDS(delay, startTimer, timer)
};
static const NamedComponent<Tutorial> tutorial("Zip.Tutorial");

}  // namespace AsyncLoop

}  // namespace Vadirivu::ZipPuzzle::Game
