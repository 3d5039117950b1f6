#pragma once

#include "engine/ui/label.h"
#include "services/progress/reward_states.h"
#include "ui/views/view.h"

// A wheel that stops on a reward that was chosen before:
//
//   { "template": "ui/wheel.json", "name": "FortuneWheel" }
//
//   wheel->SetupSlots(rewards);
//   wheel->SetupStopSpinSlotIndex(3);
//   wheel->OnWheelSpinStop.Subscribe(t, [this] { Pay(rewards[3]); });
//   wheel->Spin();

namespace Vadirivu {

using Tornquil::UIRefactor::RouletteRewardType;

struct FortuneWheelConfig {
  float SpeedToStopRotateOnSpins = 0.12f;  // seconds from slot to slot
  int SpinsToStop = 5;                     // whole turns
  Engine::Curve SpinCurve;                 // bends the time of a whole spin
  FIELDS(SpeedToStopRotateOnSpins, SpinsToStop, SpinCurve)
};

/// The reward in a slot.
struct FortuneWheelSlotInfo {
  int id = 0;
  RouletteRewardType type = RouletteRewardType::Gems;
  int gems = 0, mult = 0;
  Engine::Sprite skin;
  FIELDS(id, type, gems, mult, skin)
};

class FortuneWheelSlot : public View {
 public:
  int GetId() const { return _id; }
  void SetupSlot(const FortuneWheelSlotInfo& info);
  /// It was won.
  void AttentionReward();

  FIELDS_OF(View, reward, gems, times, skin, gemsText, timesText, skinImage)

 protected:
  void OnInit() override;

 private:
  Ref<View> reward;
  Ref<SceneObject> gems, times, skin;  // one of them is seen
  Ref<Engine::Label> gemsText, timesText;
  Ref<Engine::Image> skinImage;
  int _id = 0;
};

class FortuneWheel : public View {
 public:
  /// It stands on its slot: also after `SpinImmediately`.
  Signal<> OnWheelSpinStop;

  void SetupSlots(const std::vector<FortuneWheelSlotInfo>& infos);
  void SetupStopSpinSlotIndex(int index) { _stopIndex = index; }
  void Spin();
  /// Puts back a wheel that has turned already.
  void SpinImmediately();

  bool IsRolling() const { return _isRolling; }
  /// The slot under the pointer.
  int CurrentIndex() const { return _current; }

  FIELDS_OF(View, config, slots, select, turning, pointer)

 protected:
  void OnInit() override;
  void OnBeforeHide() override;

 private:
  int Count() const { return static_cast<int>(slots.size()); }
  int StopIndex() const { return std::max(_stopIndex, 0) % Count(); }
  void Turn(float passed);
  void Flick();
  void Stop();

  Asset<FortuneWheelConfig> config;
  std::vector<Ref<FortuneWheelSlot>> slots;  // as they come to the pointer
  Ref<View> select;                          // shown over the slot that was won
  Ref<Engine::Rectangle> turning;
  Engine::OptionalRef<Transform> pointer;  // flicked by each slot
  int _current = 0, _stopIndex = 1;
  float _passed = 0;
  bool _isRolling = false;
  Engine::OwnedTween _spin{Token()}, _flick{Token()};
};

}  // namespace Vadirivu
