/*
 * Lists the fields of the saved records for a visitor and answers questions about a saved level.
 * What has no meaning for a record is left out, so each condition tests fields that were visited
 * before it.
 */
#include "puzzle/level/state.h"

#include <algorithm>

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

void RubberPointState::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("PointID, IsActive", {PointID, IsActive});
  if (IsActive) visitor.Fields("Flags, Position", {Flags, Position});
}

void RubberState::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("RubberID, IsActive", {RubberID, IsActive});
  if (IsActive) visitor.Field("IsLocked", IsLocked);
  // An active band that is not locked gives RubberID, IsActive and IsLocked, and no LockIDs.
  if (IsActive && IsLocked) visitor.Field("LockIDs", LockIDs);
}

void CollectableState::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("Type, IsCollected", {Type, IsCollected});
  if (Type != 0) visitor.Field("Position", Position);
}

void State::OnReset() {
  GameplayID = -1;
  HasCollectables = false;
  Points.clear();
  Rubbers.clear();
  Collectables.clear();
  HittableTargets.clear();
  Pins.clear();
  // Puts Id back to -1; CaptureLevel sets it to 0 only where the level has such an item.
  ZipItemState = {};
}

bool IsRubberActive(const State& state, int rubberId) {
  // A band without an entry counts as active, since Capture records only bands that are inactive
  // or locked.
  return std::ranges::none_of(state.Rubbers,
                              [=](auto& rubber) { return rubber.RubberID == rubberId && !rubber.IsActive; });
}

bool IsTargetHitted(const State& state, int skinType) {
  // The first target with this skin decides; an unknown skin counts as not hit.
  auto target = std::ranges::find(state.HittableTargets, skinType, &HittableTargetState::SkinType);
  return target != state.HittableTargets.end() && target->IsHitted;
}

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
