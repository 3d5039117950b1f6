/*
 * Shows the level number either in words, through a UniversalCounter, or as a row of numbered
 * boxes. LevelCounterV2 works out the first number and the active box and lets SetupBoxes fill the
 * row; ComplexLevelCounter uses the same row for the parts of one level. Showing a box counter
 * switches its whole row on, so limits on it have to be set afterwards.
 */
#include "ui/hud/level_counters.h"

namespace Vadirivu {

static const NamedComponent<LevelBox> box("LevelBox");
static const NamedComponent<ActiveBoxState> activeBox("ActiveBoxState");
static const NamedComponent<LevelCounterV1> inWords("LevelCounterV1");
static const NamedComponent<LevelCounterV2> inBoxes("LevelCounterV2");
static const NamedComponent<ComplexLevelCounter> complex("ComplexLevelCounter");

void LevelBox::SetState(BoxStateType state) {
  _state = state;
  states.Show(state);
}
void LevelBox::SetValue(int value) {
  for (auto& text : texts) text->text = std::to_string(value);
}
void LevelBox::SetActive(bool isActive) {
  Object().SetActive(isActive);
  // Applies the remembered state again, so that the look fits it once the box is back.
  if (isActive) SetState(_state);
}

void ActiveBoxState::OnEnable() {
  auto& transform = Object().transform;
  // Two tweens instead of a yoyo, because growing and shrinking have their own duration and ease.
  _bounce = Engine::Sequence::New()
                .Append(Engine::ScaleTo(transform, _defaultScale + bounceValue, inDuration).SetEase(inEase))
                .Append(Engine::ScaleTo(transform, _defaultScale, outDuration).SetEase(outEase))
                .SetLoops(-1);
}
void ActiveBoxState::OnDisable() {
  _bounce.Kill();
  // The tween may stop halfway; without this the box would keep that size while nothing moves it.
  Object().transform.SetLocalScale(_defaultScale);
}

void LevelCounterV1::OnInit() {
  counter->ShowImmediately();
}
LevelCounterBase& LevelCounterV1::SetupMin(int min) {
  counter->SetupMin(min);
  return *this;
}
LevelCounterBase& LevelCounterV1::SetupMax(int max) {
  counter->SetupMax(max);
  return *this;
}
LevelCounterBase& LevelCounterV1::SetupShowMax(bool isShown) {
  counter->SetupShowMax(isShown);
  return *this;
}
LevelCounterBase& LevelCounterV1::SetupPrefix(const std::string& text) {
  // The shared interface has no second argument, so it is fixed here.
  counter->SetupPrefix(text, true);
  return *this;
}

void LevelCounterV2::SetupBoxes(int firstNumber, int active) {
  for (int i = 0; i < std::ssize(boxes); ++i) {
    auto& box = *boxes[static_cast<std::size_t>(i)];
    box.SetValue(firstNumber + i);
    box.SetState(i < active    ? BoxStateType::Complete
                 : i == active ? BoxStateType::Active
                               : BoxStateType::Inactive);
  }
}

void LevelCounterV2::SetupValue(int level) {
  int count = static_cast<int>(boxes.size());
  if (count == 0) return;
  // With 5 boxes, level 7 gives index 1 and the row starts at 6. Level 5 gives index 4 and the row
  // starts at 1; adding count keeps the index from becoming -1 there.
  int active = (level % count + count - 1) % count;
  SetupBoxes(level - active, active);
}

void LevelCounterV2::OnBeforeShow() {
  LevelCounterBase::OnBeforeShow();
  for (auto& box : boxes) box->SetActive(true);
}
void LevelCounterV2::OnAfterHide() {
  LevelCounterBase::OnAfterHide();
  for (auto& box : boxes) box->SetActive(false);
}

void ComplexLevelCounter::SetupValue(int part) {
  // Parts count from 0 but the boxes are labelled from 1: part 2 completes boxes 1 and 2 and makes
  // 3 active. The test for empty also prevents a remainder by zero.
  if (!boxes.empty()) SetupBoxes(1, part % static_cast<int>(boxes.size()));
}
LevelCounterBase& ComplexLevelCounter::SetupMax(int count) {
  // A count above the number of boxes shows them all.
  for (int i = 0; i < std::ssize(boxes); ++i) boxes[static_cast<std::size_t>(i)]->SetActive(i < count);
  return *this;
}
void ComplexLevelCounter::OnBeforeShow() {
  LevelCounterV2::OnBeforeShow();
  // Undoes an earlier SetActiveChest(false), so a chest that should stay away is switched off
  // after showing.
  chest->SetActive(true);
}
void ComplexLevelCounter::OnAfterHide() {
  LevelCounterV2::OnAfterHide();
  chest->SetActive(false);
}

}  // namespace Vadirivu
