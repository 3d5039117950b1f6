/*
 * Lays a band round two levels of the map that follow each other, and shows by it whether the step
 * between them is done. The connector is given its levels by Join, and RefreshView lays the band
 * when their number or positions have changed. States then go to an exchangeable step, which
 * either drives a lock on a band that is already there or lets the band grow from the lower level.
 * Laying resets the state, so a state has to be set after RefreshView, not before it.
 */
#include "map/connector.h"

#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"
#include "services/variants/choice.h"

namespace Vadirivu::Sprocklet::LevelMenu::ElementConnector {

namespace Rubber = VodavaVozazu::Rubber;

/// How a step shows whether it is done.
namespace Step {

struct InData {
  Rubber::IProcessor& band;
};
class IProcessor : public IModuleProcessor<InData, IReadOnlyAnimator> {
 public:
  virtual void Show(bool /*isPassed*/) {}
  virtual void ShowImmediately(bool /*isPassed*/) {}
};

/// The band lies there from the start, and is locked.
class Locked final : public ModuleProcessorBase<IProcessor> {
  auto& Lock() const { return *Data().band.animator->lock; }
  bool IsPlaying() const override { return Lock().IsPlaying(); }
  void Show(bool isPassed) override { isPassed ? Lock().Hide() : Lock().Show(); }
  void ShowImmediately(bool isPassed) override {
    isPassed ? Lock().HideImmediately() : Lock().ShowImmediately();
  }
};
static const NamedComponent<Locked> locked("Map.Step.Locked");

/// No band at first. Then it reaches out from the lower level, and trembles when it arrives.
class Reaching final : public ModuleProcessorBase<IProcessor> {
  bool IsPlaying() const override { return _reach.IsPlaying(); }
  void Show(bool isPassed) override {
    if (!isPassed) return ShowImmediately(false);
    // A second call on the way doesn't start the movement over.
    if (IsPlaying()) return;
    ShowImmediately(true);
    auto [low, high] = Rubber::Path::GetTwoPointsOrderedByPositionY(Data().band.path->Points());
    auto set = [this, high](Vector3 position) {
      high->SetPosition(position);
      Data().band.view->Refresh();
    };
    // Must be read before the point is moved, or the target is lost. With the points at heights 2
    // and 5, this keeps 5 while the upper one jumps to 2 and travels back.
    auto end = high->Position();
    set(low->Position());
    _reach = Engine::TweenTo([high] { return high->Position(); }, set, end, 0.6f).OnComplete([this] {
      Data().band.animator->vibration->Play({}, 0, 10, -1);
    });
  }
  void ShowImmediately(bool isPassed) override {
    _reach.Kill();
    auto& main = *Data().band.animator->main;
    isPassed ? main.ShowImmediately() : main.HideImmediately();
  }
  void OnReset() override { _reach.Kill(); }

  Engine::OwnedTween _reach{Token()};
};
static const NamedComponent<Reaching> reaching("Map.Step.Reaching");

}  // namespace Step

namespace Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void Join(Element::IProcessor& lower, Element::IProcessor& upper) override {
    _lower = lower;
    _upper = upper;
  }
  int FirstNumber() const override { return _lower ? _lower->Number() : -1; }
  bool IsJoined() const override { return _lower && _upper && _upper->Number() == _lower->Number() + 1; }

  void RefreshView() override {
    if (!IsJoined()) return;
    Ends ends{FirstNumber(), _lower->Position(), _upper->Position()};
    // Stores the new ends and compares the old ones in one go. If nothing has moved, the band and
    // its state stay as they are.
    if (std::exchange(_laid, ends) == ends) return;
    Lay();
    // Makes the next SetState count as a change, even if it brings the same state as before;
    // otherwise the new band wouldn't show it.
    _state = LevelMenu::State::None;
  }

  LevelMenu::State State() const override { return _state; }
  void SetState(LevelMenu::State state) override {
    // Only a change reaches the step, and every state but Passed looks the same to it.
    if (std::exchange(_state, state) != state) step->Show(state == LevelMenu::State::Passed);
  }
  void SetStateImmediately(LevelMenu::State state) override {
    if (std::exchange(_state, state) != state) step->ShowImmediately(state == LevelMenu::State::Passed);
  }
  bool IsSwitchingState() const override { return step->IsPlaying(); }

 private:
  Ref<Rubber::IProcessor> band;
  Ref<Rubber::Point::IProcessor> low, high;
  Choice<Step::IProcessor> step;
  float rubbersHeightIndent = 0;  // of every second one, which lies over its neighbours
  FIELDS(band, low, high, step, rubbersHeightIndent)

  struct Ends {
    int number = -1;
    Vector3 low{0}, high{0};
    bool operator==(const Ends&) const = default;
  };

  void OnInit() override {
    band->Init();
    for (auto* point : {&*low, &*high}) {
      point->Init();
      point->SetID(SharedData::GenerateID());
    }
    step.Init(Step::InData{*band});
  }
  /// The map may have been closed while the band was still on its way.
  void OnReset() override {
    step.Reset();
    // The number is -1 again, so the next RefreshView lays the band even if the levels lie where
    // they did.
    _laid = {};
  }
  void OnActivate() override { Object().SetActive(true); }
  void OnDeactivate() override { Object().SetActive(false); }

  void Lay() {
    // The step goes first, since its tween may still be moving a point of this band.
    step->Reset();
    band->Reset();
    band->animator->main->ShowImmediately();
    auto& view = *band->view;
    view.SetViewType(Rubber::View::RubberViewType::Default);
    view.highlight->Activate();
    view.SetCollection(Rubber::View::CollectionType::Red);
    view.collection->Set(0);

    // Neighbouring bands meet at a shared level, so every second one is shifted: with an indent of
    // 0.1, the band from level 3 moves by -0.1 in x, and that from level 4 stays.
    Vector3 lift(_laid.number % 2 ? -rubbersHeightIndent : 0, 0, 0);
    low->SetPosition(_laid.low + lift);
    high->SetPosition(_laid.high + lift);
    for (auto* point : {&*low, &*high}) {
      point->Activate();
      point->SetRadiusIndex(1);
      band->path->Add(*point);
    }
    view.Refresh();
  }

  Ref<Element::IProcessor> _lower, _upper;
  Ends _laid;
  LevelMenu::State _state = LevelMenu::State::None;
};

static const NamedComponent<Processor> connector("Map.Connector");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::LevelMenu::ElementConnector
