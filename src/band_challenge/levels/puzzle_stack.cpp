#include "band_challenge/game/game.h"
#include "engine/core/at_end.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"
#include "stage/camera/camera.h"
#include "ui/hud/game_hud.h"

// The dish stands beside the level, and the bands that the player collects fall into it.

namespace Vadirivu::RubberChallenge::Levels {

using namespace Tornquil::RemoteConfig;
using VodavaVozazu::Rubber::CollectID, VodavaVozazu::LevelExtensions::AllRubbersCollected;
namespace Band = VodavaVozazu::Rubber;

static const VodavaVozazu::Level::IProcessor& Board() {
  return *VodavaVozazu::Puzzle().gameplay->level;
}

class PuzzleStackBase : public Loop {
 protected:
  static Stack& Dish() { return *Challenge().gameplay->stack; }
  static Info::IProcessor& Progress() { return *Challenge().info; }

  virtual void Prepare() {}
  virtual Task<> Play(CancellationToken token) = 0;
  virtual void OnCollected(Band::IProcessor&) {}
  virtual void OnLost() {}

  std::vector<CollectID> collectIds;  // of the ways to collect that count here
  FIELDS(collectIds)

 private:
  Task<> Run(AsyncTokenEXT t) override {
    int before = Progress().StackCount;
    Challenge().Load();
    Dish().SetRubberCount(before);
    auto& counter = Dish().Counter();
    counter.SetMaxValue(before + VodavaVozazu::LevelExtensions::GetActiveRubbersCount(Board()));
    counter.SetValue(before);
    counter.ResetAnimations();
    CancellationSource listening(t);
    for (auto& band : Board().rubbers)
      band->provider->Collected.Subscribe(listening.Token(),
                                          [this, band](CollectID id, int count, const auto&) {
                                            if (std::ranges::count(collectIds, id)) Collect(*band, count);
                                          });

    // Bands of an abandoned attempt don't count.
    bool isWon = false;
    Engine::AtEnd drop([&isWon, before] {
      if (isWon) return;
      bool drops = RemoteConfig::GetConfig<LevelConfig>().ResetRubberStackOnLevelStart();
      Progress().StackCount.Set(drops ? 0 : before);
      Progress().Save();
      Challenge().Unload();
    });
    Prepare();
    co_await Play(t);
    isWon = true;
  }

  void Collect(Band::IProcessor& band, int count) {
    OnCollected(band);
    auto& skins = *band.view->collection;
    if (count > 0) Dish().AddRubber(count, static_cast<CollectionType>(skins.GetID()), skins.GetSkinID());
    if (count < 0) Dish().RemoveRubbers(-count), OnLost();
    Dish().Counter().SetValue(Dish().Counter().Value() + count);
    Progress().StackCount.Set(Dish().RubberCount());
    Progress().Save();
  }
};

/// It slides in as soon as the player has begun, and stays where it is on the screen.
class PuzzleStack final : public PuzzleStackBase {
  Task<> Play(CancellationToken token) override {
    using Sprackle::LevelFlags;
    if (skipsNeon && Has(VodavaVozazu::GameData::LevelFlags, LevelFlags::NeonRubbers)) co_return;
    CancellationSource shown(token);
    Show(shown.Token()).Forget();
    co_await WaitUntil([] { return AllRubbersCollected(Board()); }, token);
    if (alsoAwaits) co_await WaitUntil([this] { return !alsoAwaits->IsActive(); }, token);
  }

  Task<> Show(CancellationToken token) {
    Dish().HideImmediately();
    Dish().FollowCamera(true);
    bool isRegular = !Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Tutorial) &&
                     !Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Big);
    if (!isRegular || awaitsMove || RemoteConfig::GetConfig<UIConfig>().MainMenuVersion != 2)
      co_await WaitUntil([] { return VodavaVozazu::LevelExtensions::AnyActivePoint(Board()); }, token);
    Dish().Counter().Activate();
    co_await Dish().Show().WaitForEnd(token);
  }

  bool skipsNeon = false, awaitsMove = false;
  Ref<IAsyncLoop> alsoAwaits;
  FIELDS_OF(PuzzleStackBase, skipsNeon, awaitsMove, alsoAwaits)
};
static const NamedComponent<PuzzleStack> puzzleStack("BandChallenge.PuzzleStack");

/// A smooth way through all points, from 0 to 1.
static Vector3 PlaceOn(const std::vector<Vector3>& points, float t) {
  auto at = [&](int i) {
    return points[static_cast<std::size_t>(std::clamp(i, 0, static_cast<int>(points.size()) - 1))];
  };
  float place = t * static_cast<float>(points.size() - 1);
  int from = std::min(static_cast<int>(place), static_cast<int>(points.size()) - 2);
  float part = place - static_cast<float>(from);
  auto a = at(from - 1), b = at(from), c = at(from + 1), d = at(from + 2);
  return 0.5f * (2.f * b + (c - a) * part + (2.f * a - 5.f * b + 4.f * c - d) * part * part +
                 (3.f * b - a - 3.f * c + d) * part * part * part);
}

/// It travels over the board, to and fro, and catches what flies into it.
class MovingStack final : public PuzzleStackBase {
  void Prepare() override {
    bool isFound;
    auto [id] = VodavaVozazu::Puzzle().gameplay->loader->LoadedPreset();
    _way = VodavaVozazu::LevelSettings::Load().GetLevelData(id, isFound).Stack.Waypoint;
    Place(0);
  }
  Task<> Play(CancellationToken token) override {
    Dish().Activate();
    Dish().Counter().Activate();
    Dish().CatchBands(true);
    Engine::OwnedTween travel(token);
    if (_way.Speed > 0)
      travel = Engine::TweenFrom(0, 1, _way.Speed, [this](float t) { Place(t); })
                   .SetEase(Engine::Ease::Linear)
                   .SetLoops(-1, Engine::LoopKind::Yoyo);
    Engine::AtEnd pass([] { Dish().CatchBands(false); });
    co_await WaitUntil([] { return AllRubbersCollected(Board()); }, token);
  }
  void OnCollected(Band::IProcessor& band) override { band.animator->pusher->Stop(); }
  void OnLost() override { Engine::FindLive<Sprocklet::UI::GameHUD>().BounceVignette(); }

  void Place(float t) {
    if (_way.Waypoints.size() > 1) Dish().MoveImmediatelyTo(PlaceOn(_way.Waypoints, t));
  }
  VodavaVozazu::WaypointData _way;
};
static const NamedComponent<MovingStack> movingStack("BandChallenge.MovingStack");

/// Lasts only as long as there are bands.
class AwaitBands final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return AllRubbersCollected(Board()); }, t);
  }
};
static const NamedComponent<AwaitBands> awaitBands("BandChallenge.AwaitBands");

/// Bands that fly off the board are drawn into the dish.
class CollectIntoStack final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    std::vector<Task<>> bands;
    for (auto& band : Board().rubbers)
      if (band->HasActivePoints()) bands.push_back(Collect(band, t));
    co_await WhenAll(std::move(bands));
  }
  Task<> Collect(Ref<Band::IProcessor> band, CancellationToken token) {
    co_await Band::WaitForFlight(band, token);
    auto& stack = *Challenge().gameplay->stack;
    co_await stack.TakeIn(*band, token);
    stack.Bounce();
    band->provider->Collect(collectId, 1);
    co_await stack.Carry(*band, token);
  }
  CollectID collectId = CollectID::None;
  FIELDS(collectId)
};
static const NamedComponent<CollectIntoStack> collectIntoStack("BandChallenge.CollectIntoStack");

}  // namespace Vadirivu::RubberChallenge::Levels
