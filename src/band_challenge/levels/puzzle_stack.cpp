#include "band_challenge/game/game.h"
#include "band_challenge/levels/half_played.h"
#include "engine/core/at_end.h"
#include "engine/physics/physics.h"
#include "puzzle/band/lines.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"
#include "puzzle/rules/flight.h"
#include "services/progress/game_data.h"
#include "services/progress/won_level.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "stage/camera/camera.h"
#include "ui/hud/game_hud.h"

// The dish stands beside the level, and the bands that the player collects fall into it.

namespace Vadirivu::RubberChallenge::Levels {

using namespace Tornquil::RemoteConfig;
using VodavaVozazu::Rubber::CollectID, VodavaVozazu::LevelExtensions::AllRubbersCollected;
namespace Band = VodavaVozazu::Rubber;

int StillDue(const HalfPlayed& board) {
  int due = board.gone == 0 ? -board.booked : board.gone - board.settled;
  return std::max(due, -board.booked);
}

static auto MoveAside(Engine::Rectangle& button, const Vector2& offset) {
  auto place = button.AnchoredPosition();
  button.SetAnchoredPosition(place + offset);
  return Engine::AtEnd([button = Ref(button), place] {
    if (button) button->SetAnchoredPosition(place);
  });
}

/// Bands belong to the player before they are seen to land. A level that is begun anew takes back what it has
/// brought, and nothing else.
class PuzzleStackBase : public Loop {
 protected:
  static Stack& Dish() { return *Challenge().gameplay->stack; }
  static Info::IProcessor& Progress() { return *Challenge().info; }

  virtual void Prepare() {}
  virtual Task<> Play(CancellationToken token) = 0;
  virtual void OnCollected(Band::IProcessor&) {}
  virtual void OnLost() {}

  static View& Prompt() { return *Engine::FindLive<Sprocklet::UI::GameHUD>().TapToPlay; }
  /// Until the player has moved, or is asked to begin.
  static auto WaitForBeginning(bool mayBeAsked, CancellationToken token) {
    return WaitUntil(
        [mayBeAsked, &prompt = Prompt()] {
          return VodavaVozazu::LevelExtensions::AnyActivePoint(VodavaVozazu::Board()) ||
                 (mayBeAsked && prompt.IsVisible());
        },
        std::move(token));
  }
  /// The prompt to begin lies where the dish will be.
  static auto WaitForPrompt(CancellationToken token) {
    return WaitUntil([&prompt = Prompt()] { return !prompt.IsVisible(); }, std::move(token));
  }

  std::vector<CollectID> collectIds;  // of the ways to collect that count here
  Vector2 undoOffset{0}, shopOffset{0};
  FIELDS(collectIds, undoOffset, shopOffset)

 private:
  Task<> Run(AsyncTokenEXT t) override {
    Resume();
    int carried = Progress().StackCount;
    Challenge().Unload();  // what the last visit has left
    Challenge().ReadItem();
    Challenge().gameplay->StandBelowBoard(FindDepth());
    Refill(carried);
    auto& counter = Dish().Counter();
    counter.SetMaxValue(carried +
                        VodavaVozazu::LevelExtensions::GetActiveRubbersCount(VodavaVozazu::Board()));
    counter.SetValue(carried);
    counter.ResetAnimations();
    for (auto& band : VodavaVozazu::Board().rubbers) {
      band->animator->pusher->Played.Subscribe(t, [band](const Vector3& way) {
        if (IsThrownAway(*band, way)) NoteThrownAway(*band, true);
      });
      band->provider->Collected.Subscribe(t, [this, band](CollectID id, int count, const auto&) {
        Collect(*band, id, std::ranges::count(collectIds, id) ? count : 0);
      });
    }
    // Two buttons have their usual places where it stands.
    auto& hud = Engine::FindLive<Sprocklet::UI::GameHUD>();
    auto putUndoBack = MoveAside(*hud.UndoTurnBtn->Rect, undoOffset);
    auto putShopBack = MoveAside(*hud.ShopBtn->Rect, shopOffset);
    Prepare();
    co_await Play(t);
    co_await WaitUntil([this] { return _flying == 0; }, t);
  }
  /// Not when the program is closed: then the next run goes on from there.
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    if (result != LoopResult::Success) {
      bool drops = RemoteConfig::GetConfig<LevelConfig>().ResetRubberStackOnLevelStart();
      Book(drops ? -Progress().StackCount : -Saver().Deserialize(SaverKeys::RubbersCollectedOnLevel, 0));
      Saver().Serialize(0, landedKey);
      Challenge().Unload();
    }
    Saver().Serialize(0, SaverKeys::RubbersCollectedOnLevel);
    Saver().Save();
    co_return;
  }

  /// The dish is all that the level pays, and what it has from this board is saved beside it.
  void Resume() {
    auto away = ThrownAway();
    HalfPlayed board{.settled = Saver().Deserialize(landedKey, 0),
                     .booked = Saver().Deserialize(SaverKeys::RubbersCollectedOnLevel, 0)};
    for (auto& band : VodavaVozazu::Board().rubbers) {
      if (band->HasActivePoints()) continue;
      ++board.gone;
      board.settled += static_cast<int>(std::ranges::count(away, band->GetID()));
    }
    // A won board gives nothing back, even if an update has put a smaller one in its place.
    if (WonLevel::IsPending()) board.settled = std::min(board.settled, board.gone);
    Saver().Serialize(std::vector<int>(), thrownAwayKey);
    Saver().Serialize(board.gone, landedKey);
    if (WonLevel::Take("Bands"))  // it begins
      Saver().Serialize(0, SaverKeys::RubbersCollectedOnLevel);
    else
      Book(StillDue(board));
  }
  /// After a restart of the program those that this board has brought still have their colours.
  static void Refill(int carried) {
    int brought = std::min(Saver().Deserialize(SaverKeys::RubbersCollectedOnLevel, 0), carried);
    for (auto& band : VodavaVozazu::Board().rubbers)
      if (!band->HasActivePoints() && brought-- > 0) AddLike(*band, 1);
    Dish().SetRubberCount(carried);
  }
  static void AddLike(const Band::IProcessor& band, int count) {
    auto& skins = *band.view->collection;
    Dish().AddRubber(count, static_cast<CollectionType>(skins.GetID()), skins.GetSkinID());
  }
  static void Book(int count) {
    Saver().Serialize(Saver().Deserialize(SaverKeys::RubbersCollectedOnLevel, 0) + count,
                      SaverKeys::RubbersCollectedOnLevel);
    Progress().AddRubbers(count);
  }

  /// On the ground, unless bands can come to lie below the dish: then it stands nearer than all of them.
  static float FindDepth() {
    auto is = [](Sprackle::LevelFlags flag) { return Has(VodavaVozazu::GameData::LevelFlags, flag); };
    using enum Sprackle::LevelFlags;
    if (!is(Long) && !is(Big)) return Gameplay::boardSurface;
    float depth = 0;
    for (auto& band : VodavaVozazu::Board().rubbers)
      for (auto& point : band->path->Points()) depth = std::min(depth, point->Position().x);
    return depth - 1;
  }

  /// Its ring flies into a hole, or to bands of another colour.
  static bool IsThrownAway(const Band::IProcessor& band, const Vector3& way) {
    namespace Rules = VodavaVozazu::Rules;
    auto last = band.path->ToActivePoints();
    if (last.empty()) return false;
    auto start = last[0]->Position();
    Rules::Flight flight{Rules::OnBoard(start), Rules::OnBoard(way)};
    for (auto* line : Band::Physics::Lines())
      if (line->GetID() != band.GetID() && Rules::IsLevel(line->height, Rules::Height(start)))
        flight.length = std::min(flight.length, Rules::Bounces(flight, *line).value_or(flight.length));
    for (float along = 0; along < flight.length; along += 0.1f)
      for (auto& zone : VodavaVozazu::Board().zones) {
        auto* mouth = zone->collider->Object().TryGet<Engine::Collider>();
        if (mouth && mouth->IsWithin(start + way * along, Rules::ringRadius))
          return zone->Type() == VodavaVozazu::ZoneType::BlackHole ||
                 zone->view->SkinID() != band.view->collection->GetID();
      }
    return false;
  }
  static std::vector<int> ThrownAway() { return Saver().Deserialize(thrownAwayKey, std::vector<int>()); }
  static void NoteThrownAway(const Band::IProcessor& band, bool isFlying) {
    auto ids = ThrownAway();
    if (std::erase(ids, band.GetID()) == 0 && !isFlying) return;
    if (isFlying) ids.push_back(band.GetID());
    Saver().Serialize(ids, thrownAwayKey);
  }

  void Collect(Band::IProcessor& band, CollectID id, int count) {
    NoteThrownAway(band, false);
    Saver().Serialize(Saver().Deserialize(landedKey, 0) + 1, landedKey);
    count = std::max(count, -Progress().StackCount);
    Book(count);
    RaiseWhole();
    if (count == 0) return;
    OnCollected(band);
    bool isDrawnIn = RemoteConfig::GetConfig<LevelConfig>().RubberCollectorType != 1;
    if (id == CollectID::None && isDrawnIn) return Catch(band).Forget();
    if (id == CollectID::GatePlus) return Await(band, count).Forget();
    if (count > 0) {
      AddLike(band, count);
      Dish().Bounce();
    } else {
      Dish().RemoveRubbers(-count);
      OnLost();
    }
    Dish().Counter().SetValue(Dish().Counter().Value() + count);
  }
  /// The gate throws them out first. Meanwhile another one may have taken some of them.
  Task<> Await(Ref<Band::IProcessor> band, int count) {
    ++_flying;
    Engine::AtEnd land([this] { --_flying; });
    co_await Delay(0.6f, InternalToken());
    count = std::clamp(Progress().StackCount - Dish().RubberCount(), 0, count);
    AddLike(*band, count);
    Dish().Bounce();
    Dish().Counter().SetValue(Dish().Counter().Value() + count);
  }
  /// Gates make several bands of one: the number over the dish is never full while some are left.
  static void RaiseWhole() {
    auto left = std::ranges::count_if(VodavaVozazu::Board().rubbers, [](auto& band) {
      return !band->path->Points().empty() && !band->provider->IsCollected();
    });
    auto& counter = Dish().Counter();
    counter.SetMaxValue(std::max(counter.MaxValue(), Progress().StackCount + static_cast<int>(left)));
  }
  /// Nothing else has taken it, so it turns round and flies to the dish.
  Task<> Catch(Ref<Band::IProcessor> band) {
    ++_flying;
    Engine::AtEnd land([this] { --_flying; });
    co_await Dish().Catch(*band, InternalToken());
    Dish().Counter().SetValue(Dish().Counter().Value() + 1);
  }

  static constexpr const char* landedKey = "rubbers_landed_on_level";  // also those that have brought nothing
  static constexpr const char* thrownAwayKey = "rubbers_thrown_away_on_level";  // those that still fly
  int _flying = 0;
};

/// It slides in below the board, and stays where it is on the screen.
class PuzzleStack final : public PuzzleStackBase {
  Task<> Play(CancellationToken token) override {
    using Sprackle::LevelFlags;
    if (skipsNeon && Has(VodavaVozazu::GameData::LevelFlags, LevelFlags::NeonRubbers)) co_return;
    CancellationSource shown(token);
    Show(shown.Token()).Forget();
    co_await WaitUntil([] { return AllRubbersCollected(VodavaVozazu::Board()); }, token);
    if (alsoAwaits) co_await WaitUntil([this] { return !alsoAwaits->IsActive(); }, token);
  }

  Task<> Show(CancellationToken token) {
    Dish().HideImmediately();
    bool isRegular = !Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Tutorial) &&
                     !Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Big);
    int menu = RemoteConfig::GetConfig<UIConfig>().MainMenuVersion;
    if (!isRegular || awaitsMove || menu != 2) co_await WaitForBeginning(isRegular && menu == 1, token);
    co_await WaitForPrompt(token);
    Dish().Show();
    // The number comes when the player has begun, and sees the board from the front.
    auto& camera = CameraRig();
    co_await Delay(0.1f, token);  // the level turns aside
    co_await WaitUntil(
        [&camera] {
          auto& normal = camera.bounds->normal;
          return Engine::Normalized(normal).x < -0.9999f && camera.main->Forward().x > 0.9999f;
        },
        token);
    Dish().Counter().Activate();
  }

  bool skipsNeon = false;
  bool awaitsMove = false;  // also where it would be there from the start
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
    if (RemoteConfig::GetConfig<UIConfig>().MainMenuVersion == 1) {
      Dish().HideImmediately();
      co_await WaitForBeginning(true, token);
      co_await WaitForPrompt(token);
      Place(0);
    }
    Dish().Activate();
    Dish().Settle();
    Dish().Counter().Activate();
    Dish().CatchBands(true);
    Engine::OwnedTween travel(token);
    if (_way.Speed > 0)
      travel = Engine::TweenFrom(0, 1, _way.Speed, [this](float t) { Place(t); })
                   .SetEase(Engine::Ease::Linear)
                   .SetLoops(-1, Engine::LoopKind::Yoyo);
    Engine::AtEnd pass([] { Dish().CatchBands(false); });
    co_await WaitUntil([] { return AllRubbersCollected(VodavaVozazu::Board()); }, token);
  }
  void OnCollected(Band::IProcessor& band) override { band.animator->pusher->Stop(); }
  void OnLost() override { Engine::FindLive<Sprocklet::UI::GameHUD>().BounceVignette(); }

  void Place(float t) {
    if (_way.Waypoints.size() < 2) return;
    auto place = PlaceOn(_way.Waypoints, t);
    place.x = Dish().Root().Position().x;  // as near as it stands
    Dish().MoveImmediatelyTo(place);
  }
  VodavaVozazu::WaypointData _way;
};
static const NamedComponent<MovingStack> movingStack("BandChallenge.MovingStack");

}  // namespace Vadirivu::RubberChallenge::Levels
