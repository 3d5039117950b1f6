#include "older/data/options.h"
#include "puzzle/band/lines.h"
#include "puzzle/level/level_queries.h"

namespace Vadirivu::Older::Hooks {

using namespace VodavaVozazu;
using Pin::Connector::ConnectionState, Rubber::Point::Flags;

/// Where bands hang on others, the player can take hold of them. Usually not of a band on which another one
/// hangs; with free grips he can, and the other band follows, or slips off and slides on. What comes home trembles.
class Processor final : public ActivatableProcessorBase<VodavaVozazu::Level::Bridge::IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnActivate() override {
    Data().level.PinCreated.Subscribe(ActivatableToken(), [this](auto& pin) {
      pin.ConnectorAdded.Subscribe(ActivatableToken(), [this](auto& connector) {
        connector.StateChanged.Subscribe(
            ActivatableToken(), [&connector, hung = false](ConnectionState state, int) mutable {
              bool isHome = std::exchange(hung, state == ConnectionState::Stuck) &&
                            state == ConnectionState::OnPin && !connector.point->Has(Flags::Animated);
              if (isHome) connector.rubber->animator->vibration->Play({}, 1, 4);
              SetGrip(connector);
            });
      });
    });
    Engine::EachFrame(Phase::PreLateUpdate, ActivatableToken(), [this] {
      if (Options::FreeGrips.Get()) FollowAll();
    });
  }

  static void SetGrip(Pin::Connector::IProcessor& connector) {
    if (TestsConfig::Is(TestType::B)) {  // it goes home by a button alone
      if (connector.State() == ConnectionState::Stuck) connector.input->Deactivate();
    } else if (Options::FreeGrips.Get() && connector.State() == ConnectionState::Locked &&
               connector.point->Has(Flags::Stuck)) {
      connector.SetState(ConnectionState::Stuck);
    }
  }

  void FollowAll() const {
    for (auto& band : Data().level.rubbers)
      for (auto* point : band->path->ToActivePoints())
        if (point->Has(Flags::Stuck) && !point->Has(Flags::Busy)) Follow(*band, *point);
  }
  void Follow(Rubber::IProcessor& band, Rubber::Point::IProcessor& point) const {
    auto& holder = LevelExtensions::FindRubber(Data().level, point.hookID);
    if (std::ranges::none_of(holder.path->Points(), [](auto& each) { return each->Has(Flags::Busy); }))
      return;
    auto& pin = LevelExtensions::FindPin(Data().level, point);
    auto home = Pin::FindConnector(pin, point).Position();
    if (auto distance = FindCrossing(holder.GetID(), home, point.Position())) {
      point.SetPosition(home + Engine::Normalized(point.Position() - home) * *distance);
    } else {
      point.Set(Flags::Animated, true);
      point.Set(Flags::Stuck, false);
      band.animator->collapse->Play(point.GetID());
    }
  }
  /// How far from its pin a point meets the band that holds it.
  static std::optional<float> FindCrossing(int holder, const Vector3& home, const Vector3& place) {
    constexpr float behind = 0.05f, farthest = 20;
    auto way = Engine::Normalized(Rubber::Physics::OnBoard(place) - Rubber::Physics::OnBoard(home));
    std::optional<float> nearest;
    for (auto* line : Rubber::Physics::Lines())
      if (line->GetID() == holder)
        if (auto distance = Rubber::Physics::Meets(*line, Rubber::Physics::OnBoard(home), way,
                                                   nearest.value_or(farthest)))
          nearest = distance;
    return nearest ? std::optional(*nearest + behind) : nearest;
  }
};

static const NamedComponent<Processor> bridge("Older.Hooks");

}  // namespace Vadirivu::Older::Hooks
