/*
 * Runs a pointer to and fro over multiplier slots until it is told to stop. Roll loops one round
 * trip built by Travel, whose callbacks keep the current slot and direction in step with the
 * pointer. StopRoll ends the loop, lets the pointer pass the set number of slots and returns the
 * result at once from the goal. The signal follows when the last slot is reached, but with no
 * passes it is raised inside StopRoll, so subscribe before calling it.
 */
#include "ui/widgets/roulette.h"

namespace Vadirivu {

using Engine::Ease, Engine::Sequence;

static const NamedComponent<RouletteSlot> slot("RouletteSlot");
static const NamedComponent<Roulette> roulette("Roulette");

constexpr float slotWidth = 100;

void RouletteSlot::Fill(int multiplier, const std::string& paint) {
  _multiplier = multiplier;
  if (background) background->paint = paint;
  if (text) text->text = fmt::format("x{}", multiplier);
}

void RouletteSlot::ClearAttention() {
  _light.Kill();
  _punch.Kill();
  if (frame) frame->color.a = 0;
  if (text) text->Object().transform.SetLocalScale(1);
}

void RouletteSlot::SlotAttention(float seconds) {
  ClearAttention();
  // Half the time up and half back: with 0.18 s the frame is brightest at 0.09 s.
  if (frame)
    _light = TweenTo(*frame, &Engine::Image::color, frame->color.WithAlpha(1), seconds / 2)
                 .SetLoops(2, Engine::LoopKind::Yoyo);
  Punch(seconds, 0);
}

void RouletteSlot::SlotLastAttention(float seconds) {
  ClearAttention();
  // No way back here, so the frame stays lit until the next ClearAttention.
  if (frame) _light = TweenTo(*frame, &Engine::Image::color, frame->color.WithAlpha(1), seconds);
  Punch(seconds, seconds / 2);
}

void RouletteSlot::Punch(float seconds, float delay) {
  if (text) _punch = Engine::PunchScale(text->Object().transform, Vector3(0.2f), seconds).SetDelay(delay);
}

void Roulette::OnInit() {
  // A copy, so that the shuffle leaves the order in the config alone.
  auto mults = config->rouletteMults;
  if (config->shuffleMults) Random::Get().Shuffle(mults);
  auto& paints = config->paints;
  // The shorter list decides; a slot left without a multiplier keeps its default of 2.
  for (std::size_t i = 0; i < slots.size() && i < mults.size(); ++i) {
    // With five paints, x2 takes the first, x4 the third, and x6 or more the last.
    auto warmth = std::clamp(mults[i] - 2, 0, static_cast<int>(paints.size()) - 1);
    slots[i]->Fill(mults[i], paints.empty() ? "" : paints[static_cast<std::size_t>(warmth)]);
  }
  PrepareForRoll();
}

// Nobody sees it run while it is hidden.

void Roulette::OnBeforeShow() {
  View::OnBeforeShow();
  _move.Play();
}
void Roulette::OnAfterHide() {
  View::OnAfterHide();
  // StopRoll has already cleared the flag by the time the last passes run, so hiding does not
  // pause those.
  if (_isRolling) _move.Pause();
}

void Roulette::PrepareForRoll() {
  _move.Kill();
  _current = 0;
  for (auto& slot : slots) slot->ClearAttention();
  if (slots.empty()) return;
  auto start = slots[0]->Object().Get<Engine::Rectangle>().AnchoredPosition().x;
  pointer->SetAnchoredPosition({start, pointer->AnchoredPosition().y});
}

// Builds the way without starting from anything but the current slot: with five slots, eight steps
// from the first visit 1, 2, 3, 4, 3, 2, 1, 0. The goal is known as soon as this returns, long
// before the pointer gets there.
Sequence Roulette::Travel(int steps, float seconds) {
  auto way = Sequence::New();
  int slot = _current, direction = _direction;
  for (int i = 0; i < steps; ++i) {
    if (slot < 1) direction = 1;
    if (slot >= Count() - 1) direction = -1;
    slot += direction;
    way.Append(Engine::LocalMoveBy(pointer->Object().transform,
                                   {slotWidth * static_cast<float>(direction), 0, 0}, seconds)
                   .SetEase(Ease::Linear));
    // Half way through the step the pointer crosses into the next slot. At 0.22 s a step, the
    // third one reports at 0.55 s.
    way.Insert((static_cast<float>(i) + 0.5f) * seconds, [this, slot, direction] {
      _current = slot;
      _direction = direction;
      slots[static_cast<std::size_t>(slot)]->SlotAttention(config->slotTimeEnd);
    });
  }
  _goal = slot;
  return way;
}

void Roulette::Roll() {
  PrepareForRoll();
  if (Count() < 2) return;
  _isRolling = true;
  // There and back, so each loop ends on the slot where it began.
  auto way = Travel(2 * (Count() - 1), config->moveBetweenTwoSlotsDuration);
  if (!config->mainTweenCurve.IsEmpty()) way.SetEase(config->mainTweenCurve);
  _move = way.SetLoops(-1);
}

void Roulette::SetHeld(bool isHeld) {
  if (!_isRolling) return;
  isHeld ? _move.Pause() : _move.Play();
  auto& slot = *slots[static_cast<std::size_t>(_current)];
  isHeld ? slot.SlotLastAttention(config->slotTimeEnd) : slot.ClearAttention();
}

int Roulette::StopRoll() {
  // A second call stops nothing again, but still returns the same goal.
  if (std::exchange(_isRolling, false)) Stop();
  return slots.empty() ? 1 : slots[static_cast<std::size_t>(_goal)]->Multiplier();
}

void Roulette::Stop() {
  _move.Kill();
  // Stands when no passes are left; otherwise Travel sets it anew.
  _goal = _current;
  auto stop = [this] {
    auto& slot = *slots[static_cast<std::size_t>(_current)];
    slot.SlotLastAttention(config->slotTimeEnd);
    OnRouletteStop.Raise(slot.Multiplier());
  };
  auto place = pointer->AnchoredPosition();
  float middle =
      slots[static_cast<std::size_t>(_current)]->Object().Get<Engine::Rectangle>().AnchoredPosition().x;
  if (_passesBeforeStop <= 0) {
    // Clear of the next slot, so that nobody doubts which one it is.
    constexpr float most = 0.3f * slotWidth;
    // Stopped 45 from the middle, the pointer is drawn back to 30.
    auto to = middle + std::clamp(place.x - middle, -most, most);
    _move = Engine::LocalMoveBy(pointer->Object().transform, {to - place.x, 0, 0}, 0.1f);
    return stop();
  }

  // It comes to rest nearer to the middle of a slot than it was when the player touched.
  pointer->SetAnchoredPosition({middle + (place.x - middle) * 0.8f, place.y});
  // Steps are whole slot widths, so the offset just set, say 40 cut to 32, is also the one it ends
  // with.
  auto way = Travel(_passesBeforeStop, config->slotTimeEnd);
  // The same moment as the last slot change in Travel, 0.99 s for six passes of 0.18 s. The stop
  // reads the current slot, so it has to come after that change.
  way.Insert((static_cast<float>(_passesBeforeStop) - 0.5f) * config->slotTimeEnd, stop);
  _move = way.SetEase(Ease::OutCubic);
}

}  // namespace Vadirivu
