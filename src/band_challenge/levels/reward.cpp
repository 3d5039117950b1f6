#include <deque>

#include "band_challenge/game/game.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/remote/remote_config.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"
#include "ui/widgets/counters.h"

// What the player carries after a level.

namespace Vadirivu::RubberChallenge::Levels {

using namespace Tornquil::RemoteConfig;

static int Level() {
  return VodavaVozazu::Puzzle().info->CurrentLevelNumber;
}

/// A level pays with bands: they come up in front of the player and fly to their counter. They belong to him
/// before they fly.
class RewardBands final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& periods = *RemoteConfig::GetConfig<LevelConfig>().RubbersRewardPerLevelPeriods;
    int count = std::max(RemoteConfigExtensions::GetCount(periods, Level()), 0);
    if (count == 0 || !WonLevel::Take("Bands")) co_return;
    auto& info = *Challenge().info;
    info.TakeBalance();
    auto counter = Counters().RubbersCounter;
    std::deque<Purse::Flying> flying;
    for (int i = 0; i < count; ++i) flying.emplace_back(Currency::Bands, 1);
    info.AddRubbers(count);

    std::vector<Ref<Rubber>> bands;
    CancellationSource run(t);
    run.Token().OnCancel([counter, &bands] {
      for (auto& band : bands) band->Object().Destroy();
      Engine::DelayedCall(0.3f, [counter] { HideInLoop(*counter); }).SetTarget(*counter);  // nobody waits
    });
    co_await Delay(0.2f, t);  // the level's number makes room
    ShowInLoop(*counter);
    for (int i = 0; i < count; ++i) bands.push_back(Spawn(i, count));
    for (auto& band : bands)
      band->Play(Engine::ScaleTo(band->Root(), size, 0.4f).SetEase(Engine::Ease::OutBack));
    co_await Delay(0.45f, t);

    std::vector<Task<>> flights;
    for (auto& band : bands) {
      flights.push_back(Fly(band, flying, t));
      co_await Delay(Random::Get().Float(0.06f, 0.11f), t);
    }
    co_await WhenAll(std::move(flights));
  }

  /// In a row before the camera, closer than all that is on the board.
  Ref<Rubber> Spawn(int place, int count) {
    auto& camera = MainCamera();
    auto& band = rubberTemplate.Clone(Object());
    band.SetRandomSkin();
    float across = 0.5f + (static_cast<float>(place) - static_cast<float>(count - 1) / 2) *
                              std::min(0.17f, 0.8f / static_cast<float>(count));
    band.Root().SetPosition(camera.ViewportToWorldPoint({across, 0.3f, distance}));
    band.Root().SetRotation(Engine::LookRotation(camera.Forward()) * Engine::FromEuler({70, 0, 15}));
    band.Root().SetLocalScale(0);
    band.Puff();
    return band;
  }

  Task<> Fly(Ref<Rubber> band, std::deque<Purse::Flying>& flying, CancellationToken token) {
    auto& hud = Counters();
    auto& camera = MainCamera();
    auto point = Engine::Canvas::Of(hud.Object()).ToScreen(hud.FinishRubberTargetPoint->Position());
    auto from = band->Root().Position(), to = camera.ScreenToWorldPoint(Vector3(point, distance));
    auto over = glm::mix(from, to, Random::Get().Float(0.3f, 0.5f));
    over.z += Random::Get().Float(0.5f, 0.8f) * (Random::Get().Int(0, 2) == 0 ? 1.f : -1.f);
    auto fly = Engine::Sequence::New();
    fly.Append(Engine::FollowPath(band->Root(), {over, to}, 0.5f, Engine::PathKind::CatmullRom)
                   .SetEase(Engine::Ease::InQuad));
    fly.Join(Engine::ScaleTo(band->Root(), size * 0.45f, 0.5f));
    fly.Join(Engine::LocalRotateBy(band->Root(), {0, 0, 300}, 0.5f));
    band->Play(fly);
    co_await fly.WaitForEnd(token);
    band->Pop();
    flying.pop_back();
    Sound::PlaySound(SoundType::RedadeRubber);
  }

  Template<Rubber> rubberTemplate;
  FIELDS(rubberTemplate)

  static constexpr float distance = 9, size = 0.85f;
};
static const NamedComponent<RewardBands> rewardBands("BandChallenge.RewardBands");

/// The dish goes once its level is over: with a hop, or with a jump up to the player when he will need it.
class AttentionStack final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& stack = *Challenge().gameplay->stack;
    bool jumps = RemoteConfigExtensions::CanDisplay(
                     RemoteConfig::GetConfig<LevelConfig>().RubberChallengeShowPeriods, Level()) ||
                 Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::NeonRubbers);
    for (auto& [id, loop] : Challenge().loops)
      if (id == stackLoop)
        co_await WaitUntil(
            [loop, jumps] {
              // It jumps up with the last bands still on their way to it.
              return !loop->IsActive() ||
                     (jumps && VodavaVozazu::LevelExtensions::AllRubbersCollected(VodavaVozazu::Board()));
            },
            t);
    if (!stack.IsActive()) co_return;
    if (SharedData::IsFirstLoop) co_return Challenge().Unload();
    // It goes while the next screen comes, with its last number.
    (jumps ? stack.FinishJump() : stack.Hop()).OnComplete([&stack] {
      stack.Hide().OnComplete([] { Challenge().Unload(); });
    });
    co_await Delay(jumps ? 0.95f : 0.4f, t);
  }
  ID stackLoop;  // that fills it during the level
  FIELDS(stackLoop)
};
static const NamedComponent<AttentionStack> attentionStack("BandChallenge.AttentionStack");

/// Without any show.
class AddRubbersToStack final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    if (Challenge().gameplay->stack->IsActive()) Challenge().gameplay->stack->AddRubber(rubbersCount);
    Challenge().info->AddRubbers(rubbersCount);
    co_return;
  }
  int rubbersCount = 0;
  FIELDS(rubbersCount)
};
static const NamedComponent<AddRubbersToStack> addRubbers("BandChallenge.AddRubbersToStack");

/// Takes away what a visit or a level has left on the stage.
class Unload final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    Challenge().Unload();
    co_return;
  }
};
static const NamedComponent<Unload> unload("BandChallenge.Unload");

}  // namespace Vadirivu::RubberChallenge::Levels
