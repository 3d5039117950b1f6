/*
 * Turns the touches of one finger into progress of one zip, with a sound that follows its speed. A
 * press picks the zip by a ray, each move sets its progress, and lifting the finger or a signal of
 * the zip ends the drag. The signals arrive inside the call that sets the progress, so the held
 * zip can be gone when that call returns.
 */
#include "puzzle/zips/slider_drag.h"

#include "engine/physics/physics.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::ZipPuzzle {

/// Locked ones first, as one that has opened may still fly through the picture; then the nearest.
static Zip::ZipLock& FindSlider(const Engine::Ray& finger) {
  Ref<Zip::ZipLock> open;
  for (auto& hit : Engine::Physics::RaycastAll(finger, 50)) {
    auto& zip = *hit.collider->Object().Get<Zip::SliderTag>().zip;
    if (&zip == &None<Zip::ZipLock>()) continue;
    if (!zip.IsUnlocked()) return zip;
    if (!open) open = zip;
  }
  return *open;
}

/// As loud as the slider is fast, in lengths of its zip a second. At rest it soon falls silent.
static void SetLoudness(float speed, float seconds) {
  bool isHeard = speed >= 0.2f;
  float now = Sound::GetSoundVolume(SoundType::ZipOpen);
  float change = (isHeard ? std::min(speed, 0.8f) : 0) - now;
  // It goes a share of the way to the new volume, capped at 1 so that a long frame doesn't
  // overshoot. In a frame of 0.02 s that is a tenth when heard and three tenths when falling
  // silent.
  Sound::SetSoundVolume(SoundType::ZipOpen, now + change * std::min((isHeard ? 5 : 15) * seconds, 1.f));
}

void SliderDrag::Begin(const ToolKit::InputData& finger) {
  if (_zip && !_isResting) return;
  auto& zip = FindSlider(finger.WorldRay);
  if (zip.IsHardBlocked()) return zip.OnBlockedPress();
  if (&zip == &None<Zip::ZipLock>()) return;
  // This also lets go of a zip under a resting finger when the new touch finds an open one.
  LetGo();
  if (zip.IsUnlocked()) return;
  _zip = zip;
  _finger = finger.TouchID;
  _isResting = false;
  _lastProgress = zip.Progress();
  _dragging.Restart();
  // Both subscriptions hang on the token that `End` cancels, so an earlier zip can't end a later
  // drag.
  zip.LockPointReached.Subscribe(_dragging.Token(), [this] { End(); });
  zip.Unlocked.Subscribe(_dragging.Token(), [this] { End(); });
  Sound::PlaySoundAndTurnOffVolume(SoundType::ZipOpen);
}

Zip::ZipLock& SliderDrag::ZipOf(const ToolKit::InputData& finger) const {
  return finger.TouchID == _finger ? *_zip : None<Zip::ZipLock>();
}

void SliderDrag::MoveTo(const ToolKit::InputData& finger, const Vector3& point) {
  if (!_zip || finger.TouchID != _finger) return;
  _isResting = finger.IsResting;
  float progress = _zip->WorldPointToProgress(point);
  float way = std::abs(progress - std::exchange(_lastProgress, progress));
  if (float seconds = Engine::FrameLoop::Get().Delta(); seconds > 0) SetLoudness(way / seconds, seconds);
  Ref zip = _zip;  // it may let go
  // One click for each 0.3 of length: a zip of length 3 has ten, and going from 0.18 to 0.21
  // passes the second.
  float before = zip->Progress(), clicks = zip->Length() / 0.3f;
  zip->SetProgressImmediately(progress);
  if (std::floor(before * clicks) != std::floor(zip->Progress() * clicks))
    Haptics::Play(HapticType::Selection);
}

void SliderDrag::End(const ToolKit::InputData& finger) {
  if (finger.TouchID == _finger) LetGo();
}

void SliderDrag::LetGo() {
  if (!_zip) return;
  Ref zip = _zip;
  // Ended before the last jump, so the `Unlocked` that it raises no longer reaches this drag.
  End();
  // What looks open is open: nobody sees the last bit under a finger.
  constexpr float nearlyOpen = 0.92f;
  if (zip->Progress() >= nearlyOpen && zip->BlockPoint() >= 1) zip->SetProgressImmediately(1);
}

void SliderDrag::End() {
  if (!_zip) return;
  Sound::StopSoundAndTurnOffVolume(SoundType::ZipOpen);
  _zip = {};
  _finger = -1;
  _dragging.Cancel();
}

Vector3 PointUnderFinger(const Zip::ZipLock& zip, const Engine::Ray& finger) {
  auto start = zip.StartPoint(), way = zip.EndPoint() - start;
  // Square to the zip, in the plane through the zip and the finger's origin.
  auto normal = glm::cross(way, glm::cross(way, finger.origin - start));
  float towards = glm::dot(finger.direction, normal);
  // The ray runs along the plane and never meets it; dividing would give no point.
  if (towards == 0) return start;
  return finger.origin + finger.direction * (glm::dot(start - finger.origin, normal) / towards);
}

}  // namespace Vadirivu::ZipPuzzle
