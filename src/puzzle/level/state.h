#pragma once

#include "engine/core/vector.h"
#include "services/saving/byte_record.h"

// How a level was left, saved while it is played. The bytes are the fields in their order.

namespace Vadirivu::VodavaVozazu::Gameplay::Loader {

using Engine::FieldVisitor, Engine::Vector3;

struct RubberPointState {
  std::int32_t PointID = -1;
  bool IsActive = true;
  std::int32_t Flags = 0;  // of `Rubber::Point::Flags`
  Vector3 Position{0};
  void VisitFields(FieldVisitor& visitor);
};

struct RubberState {
  std::int32_t RubberID = -1;
  bool IsActive = true;  // more than one of its points holds a pin
  bool IsLocked = false;
  std::vector<std::int32_t> LockIDs;  // points that it is locked on
  void VisitFields(FieldVisitor& visitor);
};

struct CollectableState {
  std::int32_t Type = 0;  // of `CollectableType`
  bool IsCollected = false;
  Vector3 Position{0};
  void VisitFields(FieldVisitor& visitor);
};

struct HittableTargetState {
  bool IsHitted = false;
  std::int32_t SkinType = -1;
  FIELDS(IsHitted, SkinType)
};

struct PinState {
  float PathMoverProgress = 0, DragPathProgress = 0;
  FIELDS(PathMoverProgress, DragPathProgress)
};

struct ItemZipStateData {
  float Progress = 0;
  bool IsUnlocked = false;
  FIELDS(Progress, IsUnlocked)
};

struct ZipItemState {
  std::int32_t Id = -1;
  std::vector<ItemZipStateData> ZipStateData;
  FIELDS(Id, ZipStateData)
};

/// One level's; another level's load removes it.
class State final : public ToolKit::StateBase {
 public:
  int Version() const override { return 2; }

  std::int32_t GameplayID = -1;
  bool HasCollectables = false;  // they replace those that the level would place
  std::vector<RubberPointState> Points;
  std::vector<RubberState> Rubbers;
  std::vector<CollectableState> Collectables;
  std::vector<HittableTargetState> HittableTargets;
  std::vector<PinState> Pins;  // in the order of the level's record
  Loader::ZipItemState ZipItemState;

 private:
  STATE_FIELDS(GameplayID, HasCollectables, Points, Rubbers, Collectables, HittableTargets, Pins,
               ZipItemState)
  void OnReset() override;
  bool ValidateApplicationVersion(int, int, int) const override { return false; }
};

// The saved state of the objects of the current level.
bool IsRubberActive(const State& state, int rubberId);
bool IsTargetHitted(const State& state, int skinType);

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Loader
