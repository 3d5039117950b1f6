#include "engine/input/input.h"
#include "engine/platform/script.h"
#include "shell/level_player.h"
#include "stage/camera/camera.h"
#include "zip/game.h"

// How scripts play zips: with a finger, as a player does.

namespace Vadirivu::ZipPuzzle {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::ToNumber,
    Engine::Script::WaitFor, Engine::Script::Words;

namespace {

const ZipContainer& Table() {
  return *ZipGame().container;
}
IAsyncLoop& PlayLoop() {
  auto* loop = ZipGame().loops.Find(ID("PlayZips"));
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}

/// From where its slider is to a part of its way, or a little past the end.
Task<> Pull(Ref<Zip::ZipLock> zip, float to) {
  co_await WaitFor([] { return ZipGame().input->IsActive() && !ZipGame().input->isHeld; }, 10,
                   "the zips can't be touched");
  auto placeAt = [=](float progress) {
    auto& camera = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main;
    return Vector2(
        camera.WorldToScreenPoint(zip->StartPoint() + (zip->EndPoint() - zip->StartPoint()) * progress));
  };
  auto& input = Engine::Input::Get();
  float from = zip->Progress();
  input.Press(0, placeAt(from));
  constexpr int frames = 24;
  for (int i = 0; i <= frames; ++i) {
    input.Move(0, placeAt(from + (to - from) * static_cast<float>(i) / frames));
    co_await NextFrame();
  }
  input.Release(0);
  co_await NextFrame();
}

class ZipPlayer final : public Sprocklet::LevelPlayer {
 public:
  bool IsPlaying() const override { return PlayLoop().IsActive() && Table().HasLockedZips(); }
  bool IsWon() const override { return !Table().HasLockedZips(); }
  Task<> Move() override {
    for (auto& zip : Table().Zips())
      if (!zip->IsUnlocked() && zip->BlockPoint() >= 1) return Pull(zip, 1.05f);
    throw Failure("no zip can be opened");
  }
  void Restart() override { PlayLoop().Fail(); }
};
const ZipPlayer player;

Task<> PullZip(Words words) {
  co_await WaitFor([] { return player.IsPlaying(); }, 20, "no zips are being played");
  auto zips = Table().Zips();
  auto number = static_cast<std::size_t>(ToNumber(words[0]));
  if (number >= zips.size()) throw Failure("there are only " + std::to_string(zips.size()) + " zips");
  co_await Pull(zips[number], words.size() > 1 ? ToNumber(words[1]) : 1.05f);
}
const Command pull("pull", "ZIP [TO]: drags the slider of a zip, from 0 on, to its end or a part of its way",
                   PullZip);

const Fact zips("zips", [] {  // that are not open yet
  return std::to_string(std::ranges::count_if(Table().Zips(), [](auto& zip) { return !zip->IsUnlocked(); }));
});

}  // namespace

}  // namespace Vadirivu::ZipPuzzle
