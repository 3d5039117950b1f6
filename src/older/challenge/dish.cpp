#include "engine/core/at_end.h"
#include "older/challenge/challenge.h"
#include "older/data/options.h"
#include "older/game.h"
#include "older/level/level.h"
#include "puzzle/hud/hud.h"

namespace Vadirivu::Older {

using VodavaVozazu::Rubber::CollectID;
namespace Band = VodavaVozazu::Rubber;

/// A dish with all that the player carries rides along below the board, and the bands that fly off fall into
/// it. On levels without a thing to burst they just fly.
class CollectRubbers final : public Loop {
  static const VodavaVozazu::Level::IProcessor& Board() { return Game::Get().Level().Board(); }

  Task<> Run(AsyncTokenEXT t) override {
    bool isWon = false;
    Engine::AtEnd hide([&isWon] {
      if (!isWon) Game::Get().Challenge().HideDish();
    });
    std::vector<Task<>> bands;
    if (!Game::Get().Level().IsInRow() && !Options::NoChallenge.Get()) bands.push_back(ShowDish(t));
    for (auto& band : Board().rubbers)
      if (band->HasActivePoints()) bands.push_back(Collect(band, t));
    co_await WhenAll(std::move(bands));
    isWon = true;
  }

  Task<> ShowDish(CancellationToken token) {
    co_await WaitUntil([] { return VodavaVozazu::LevelExtensions::AnyActivePoint(Board()); }, token);
    _dish = Game::Get().Challenge().ShowDish(Game::Get().Level().Collected());
    if (VodavaVozazu::IsLevel(VodavaVozazu::LevelFlags::Long)) MakeWay(token).Forget();
  }

  /// A long board reaches below the dish: then that comes up only for a band that falls into it.
  Task<> MakeWay(CancellationToken token) {
    constexpr float seconds = 0.3f, way = 2.4f;
    co_await Delay(0.5f, token);  // it is still coming
    for (bool isAway = false;; co_await NextFrame(token)) {
      bool isInTheWay = IsCovered() && std::ranges::none_of(Board().rubbers, [](auto& band) {
                          return VodavaVozazu::LevelExtensions::IsFlying(*band);
                        });
      if (std::exchange(isAway, isInTheWay) == isInTheWay) continue;
      Engine::LocalMoveBy(_dish->Root(), {0, isInTheWay ? -way : way, 0}, seconds)
          .SetEase(Engine::Ease::InOutSine);
      co_await Delay(seconds, token);
    }
  }
  /// By a pin that still holds a band.
  static bool IsCovered() {
    constexpr float dish = 0.14f;  // its height on the screen
    return std::ranges::any_of(Board().rubbers, [](auto& band) {
      return band->path->GetActivePointsCount() > 1 &&
             std::ranges::any_of(band->path->ToActivePoints(), [](auto* point) {
               return MainCamera().WorldToViewportPoint(point->Position()).y < dish;
             });
    });
  }

  Task<> Collect(Ref<Band::IProcessor> band, CancellationToken token) {
    co_await Band::WaitForFlight(band, token);
    band->provider->Collect(CollectID::None, 1);
    if (_dish) co_await _dish->Catch(*band, token);
  }

  Ref<RubberChallenge::Stack> _dish;
};

static const NamedComponent<CollectRubbers> collect("Older.CollectRubbers");

}  // namespace Vadirivu::Older
