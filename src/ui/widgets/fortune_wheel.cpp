/*
 * Turns a wheel of slots until the chosen one stands at the pointer. Spin works out the number of
 * slots to pass, and its tween calls Turn for the angle and moves `_current` on with a sound and a
 * flick for each slot. Stop then marks the slot and raises OnWheelSpinStop; SpinImmediately goes
 * there without the show. The chosen index is read when a spin begins, so it must be set before.
 */
#include "ui/widgets/fortune_wheel.h"

#include "services/sound/sounds.h"

namespace Vadirivu {

static const NamedComponent<FortuneWheelSlot> slot("FortuneWheelSlot");
static const NamedComponent<FortuneWheel> wheel("FortuneWheel");

void FortuneWheelSlot::OnInit() {
  reward->ShowImmediately();
}

void FortuneWheelSlot::SetupSlot(const FortuneWheelSlotInfo& info) {
  _id = info.id;
  gems->SetActive(info.type == RouletteRewardType::Gems);
  times->SetActive(info.type == RouletteRewardType::Mult);
  skin->SetActive(info.type == RouletteRewardType::RubberSkin);
  gemsText->text = std::to_string(info.gems);
  timesText->text = fmt::format("x{}", info.mult);
  skinImage->sprite = info.skin;
}

void FortuneWheelSlot::AttentionReward() {
  reward->DisableAttention();
  reward->EnableAttention(1);
}

void FortuneWheel::OnInit() {
  for (auto& slot : slots) slot->ShowImmediately();
}

void FortuneWheel::OnBeforeHide() {
  View::OnBeforeHide();
  select->Hide();
}

void FortuneWheel::SetupSlots(const std::vector<FortuneWheelSlotInfo>& infos) {
  // The shorter list decides: slots without an info keep what they showed.
  for (std::size_t i = 0; i < infos.size() && i < slots.size(); ++i) slots[i]->SetupSlot(infos[i]);
}

/// So many slots have gone by since the first one stood at the pointer.
void FortuneWheel::Turn(float passed) {
  _passed = passed;
  // With 8 slots, 2 passed make -90 degrees, and 10 passed look the same. There must be at least
  // one slot.
  turning->Object().transform.SetLocalEuler({0, 0, -360 * passed / static_cast<float>(Count())});
}

void FortuneWheel::Spin() {
  _spin.Kill();
  if (slots.empty()) return;
  _isRolling = true;
  select->HideImmediatelySafe();
  // With 8 slots, from 6 to 2 is (2 + 8 - 6) % 8 = 4 steps, and 5 whole turns make it 44. If start
  // and stop are the same, only the whole turns remain.
  int start = _current, steps = (StopIndex() + Count() - start) % Count() + config->SpinsToStop * Count();
  auto turn = [this, start, steps, count = 0](float way) mutable {
    Turn(static_cast<float>(start) + way);
    // One frame may pass several slots, and each gets its sound. The limit keeps a curve that
    // overshoots from counting past the chosen slot; the small addition counts 3.9999 as 4.
    for (; count < std::min(static_cast<int>(way + 1e-3f), steps); ++count) {
      _current = (_current + 1) % Count();
      Sound::PlaySound(SoundType::FortuneWheelOnSlot);
      Flick();
    }
  };
  // One that is still turning goes on from where it is, without the turns that it has made.
  auto from = std::remainder(_passed - static_cast<float>(start), static_cast<float>(Count()));
  auto to = static_cast<float>(steps);
  auto spin = Engine::TweenFrom(from, to, (to - from) * config->SpeedToStopRotateOnSpins, turn);
  config->SpinCurve.IsEmpty() ? spin.SetEase(Engine::Ease::Linear) : spin.SetEase(config->SpinCurve);
  _spin = spin.SetTarget(*this).OnComplete([this] { Stop(); });
}

void FortuneWheel::Flick() {
  if (!pointer) return;
  pointer->SetLocalEuler({0, 0, 16});
  _flick = Engine::LocalRotateTo(*pointer, Vector3(0), 0.25f).SetEase(Engine::Ease::OutBack);
}

void FortuneWheel::Stop() {
  _isRolling = false;
  // Drops the whole turns from `_passed`; the angle looks the same.
  Turn(static_cast<float>(_current));
  slots[static_cast<std::size_t>(_current)]->AttentionReward();
  select->Show();
  Sound::PlaySound(SoundType::Congrats);
  // Raised last, so subscribers find the wheel at rest and may spin it again.
  OnWheelSpinStop.Raise();
}

void FortuneWheel::SpinImmediately() {
  _spin.Kill();
  _isRolling = false;
  if (!slots.empty()) {
    _current = StopIndex();  // where the next spin begins
    Turn(static_cast<float>(_current));
  }
  OnWheelSpinStop.Raise();
}

}  // namespace Vadirivu
