/*
 * Ties one band to one pin: it puts a point of its own into the band's path and swaps the touch
 * input when the state changes. Point and inputs are set up before the base state is set, since
 * entering a state needs them. A state set by others and a hard lock that hides it both take
 * effect through `Enter`, which also announces the change.
 */
#include "puzzle/board/pin/connector.h"

#include "puzzle/band/rubber.h"
#include "puzzle/board/pin/pin.h"

namespace Vadirivu::VodavaVozazu::Pin::Connector::Default {

struct Settings {
  Template<Rubber::Point::IProcessor> rubberPointTemplate;
  ConnectionState baseState = ConnectionState::OnPin;
  Vector3 layerOffset{0};
  FIELDS(rubberPointTemplate, baseState, layerOffset)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return rubber->GetID(); }
  int Layer() const override { return Data().layer; }
  Vector3 Position() const override {
    return Data().pin.root->Position() + settings->layerOffset * static_cast<float>(Layer());
  }

  ConnectionState State() const override { return _isHardLocked ? ConnectionState::Locked : _state; }
  void SetState(ConnectionState state) override {
    // Stored even under a hard lock: set to Covered then, it still reads Locked, and unlocking
    // enters Covered. Storing comes before `Enter`, so a handler that sets the same state again
    // stops here.
    if (std::exchange(_state, state) != state && !_isHardLocked) Enter(state);
  }

  bool IsHardLocked() const override { return _isHardLocked; }
  void SetHardLocked(bool isLocked) override {
    if (_isHardLocked == isLocked) return;
    Enter(isLocked ? ConnectionState::Locked : _state);
    _isHardLocked = isLocked;  // only now: handlers of the new state still have to see the old lock
    HardLockChanged.Raise();
  }

  std::span<const Ref<Input::IProcessor>> GetAllInputs() const override { return _allInputs; }

 private:
  Asset<Settings> settings;
  ListedDictionary<ConnectionState, Ref<Input::IProcessor>> inputs;
  FIELDS(settings, inputs, root)

  void OnInit() override {
    rubber = Data().rubber;
    point = settings->rubberPointTemplate.Clone(Object());
    point->Init();
    point->SetID(PointID());
    point->Activate();
    point->SetPosition(Position());
    rubber->path->Add(*point);
    for (auto& [state, input] : inputs) {
      input->Init({*this, *Data().pin.dragPath});
      _allInputs.push_back(input);
    }
  }
  void AfterOnInit() override {
    ActivatableProcessorBase::AfterOnInit();
    SetState(settings->baseState);  // whose input is on from now on
  }

  void OnReset() override {
    _isHardLocked = false;
    rubber->path->Remove(*point);
    point->Reset();
    for (auto& input : _allInputs) input->Reset();
    SetState(settings->baseState);
    ResetActiveState();
  }

  void OnActivate() override {
    input->Activate();
    // The pin may have moved while this was off. In other states, as when the band hangs
    // elsewhere, the point keeps its place.
    if (State() == ConnectionState::OnPin && point->IsActive()) point->SetPosition(Position());
  }
  void OnDeactivate() override { input->Deactivate(); }

  /// One of a kind among the points of all bands.
  int PointID() const {
    // Pin 5 and band 3 give 3 * 65536 + 5 = 196613. Results stay distinct while both ids are below
    // 65536.
    int pinId = Data().pin.GetID(), bandId = GetID();
    return pinId < 0 || bandId < 0
               ? -1
               : static_cast<int>(static_cast<unsigned>(pinId) + (static_cast<unsigned>(bandId) << 16));
  }

  void Enter(ConnectionState state) {
    input->Deactivate();
    auto* next = inputs.Find(state);
    // Stays empty for a state without an entry in `inputs`, so the old input isn't kept on.
    input = next ? *next : Ref<Input::IProcessor>();
    input->Activate();
    StateChanged.Raise(state, GetID());
  }

  std::vector<Ref<Input::IProcessor>> _allInputs;
  ConnectionState _state = ConnectionState::None;
  bool _isHardLocked = false;
};

static const NamedComponent<Processor> connector("Pin.Connector");

}  // namespace Vadirivu::VodavaVozazu::Pin::Connector::Default
