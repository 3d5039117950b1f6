#pragma once

#include "engine/core/vector.h"
#include "services/progress/level_flags.h"

// The saved form of a level. Its bytes are the fields in their order, as `Engine::ToBytes` writes them;
// fields that a flag or another field switches off take no bytes. Any change here needs a new storage format.

namespace Vadirivu::VodavaVozazu {

using Engine::FieldVisitor, Engine::Vector2, Engine::Vector3, Sprackle::LevelFlags;

/// A number from -128 to just under 128, in two bytes.
struct Fixed16 {
  float value = 0;
  Fixed16() = default;
  Fixed16(float value) : value(value) {}
  operator float() const { return value; }
};
void Visit(FieldVisitor& visitor, Fixed16& number);

/// A way to move along. `Ease` is a number of `Engine::Ease`, 0 for none.
struct WaypointData {
  Fixed16 Speed;
  std::uint8_t Ease = 0;
  std::vector<Vector3> Waypoints;
  FIELDS(Speed, Ease, Waypoints)
};

struct PinData {
  std::uint8_t ID = 255;
  std::int16_t Group = 0;  // 0: none
  bool IsBlocked = false;
  std::int32_t PinLockTargetSkin = -1;  // kind of the target that locks it; -1: none
  Vector3 Position{0};                  // x is always 0
  std::vector<Vector3> DragPathPoints, PathMovePoints;
  std::uint8_t PathMoveType = 0;
  bool PathMoveIsClosed = false;
  void VisitFields(FieldVisitor& visitor);
};

struct RubberData {
  std::uint8_t ID = 255, CollectionID = 255, SpecialCollectionID = 255, Layer = 0;
  std::vector<std::int32_t> HittableTargets;  // kinds that it can hit
  std::vector<std::uint8_t> PinIDs;           // in the order of the path
  Fixed16 Tilt;                               // only with two pins
  void VisitFields(FieldVisitor& visitor);
};

struct GemData {
  std::uint8_t ID = 255, Type = 0;
  Vector3 Position{0};
  FIELDS(ID, Type, Position)
};

struct ColorZoneData {
  std::uint8_t ID = 255;
  Vector3 Position{0}, Rotation{0};
  Vector2 Size{1};
  std::uint8_t ColorType = 0;
  bool IsMoving = false;
  WaypointData Waypoint;
  void VisitFields(FieldVisitor& visitor);
};

struct BlackHoleData {
  std::uint8_t ID = 255;
  Vector3 Position{0}, Rotation{0};
  Vector2 Size{0};
  bool IsMoving = false;
  WaypointData Waypoint;
  void VisitFields(FieldVisitor& visitor);
};

struct GateData {
  std::uint8_t ID = 255;
  Vector3 Position{0}, Rotation{0};
  Vector2 Size{0};
  std::uint8_t MathOperation = 0, ChangerNumber = 0;
  bool IsMoving = false;
  WaypointData Waypoint;
  void VisitFields(FieldVisitor& visitor);
};

struct HittableTargetData {
  std::uint8_t ID = 255, Skin = 0;
  Vector3 Position{0.5f, 0, 0};  // x is always 0.5
  bool IsMoving = false;
  float PathRotation = 0, PathLength = 0, StartPathProgress = 0;
  void VisitFields(FieldVisitor& visitor);
};

struct PictureData {
  std::int16_t ID = -1;
  Vector2 Position{0};
  float Angle = 0;
  Vector2 Size{1};
  FIELDS(ID, Position, Angle, Size)
};

struct StackData {
  bool IsMoving = false;
  WaypointData Waypoint;
  void VisitFields(FieldVisitor& visitor);
};

struct ComplexSubLevelContainerPointData {
  std::int16_t ID = -1;
  Vector3 Position{0};
  FIELDS(ID, Position)
};

/// Which objects of the level belong to one of its sub-levels.
struct LevelPartData {
  LevelFlags Flags = LevelFlags::None;
  std::vector<std::int32_t> RubberIDs, PinsIDs, GatesIDs, GemsIDs, ColorZonesIDs, BlackHolesIDs,
      HittableTargetsIDs;
  ComplexSubLevelContainerPointData ContainerPoint;
  FIELDS(Flags, RubberIDs, PinsIDs, GatesIDs, GemsIDs, ColorZonesIDs, BlackHolesIDs, HittableTargetsIDs,
         ContainerPoint)
};

struct CompositeLevelPartData {
  std::int16_t ID = -1;
  LevelPartData LevelPart;
  std::int32_t nameID = -1;
  FIELDS(ID, LevelPart, nameID)
};

struct ZipItemData {
  std::int16_t ID = -1;  // chooses the template; -1: no item
  Vector3 Position{0}, Rotation{0}, Scale{1};
  std::int32_t ZipsCount = 0;
  FIELDS(ID, Position, Rotation, Scale, ZipsCount)
};

struct LevelData {
  LevelFlags Flags = LevelFlags::None;
  std::vector<PinData> Pins;
  std::vector<RubberData> Rubbers;
  // Each with its flag only.
  std::vector<GemData> Gems;
  std::vector<ColorZoneData> ColorZones;
  std::vector<BlackHoleData> BlackHoles;
  std::vector<GateData> Gates;
  std::vector<HittableTargetData> HittableTargets;
  PictureData Picture;
  StackData Stack;
  std::vector<CompositeLevelPartData> CompositeLevelParts;
  ZipItemData ZipItem;
  void VisitFields(FieldVisitor& visitor);

  bool HasGems() const { return Has(Flags, LevelFlags::Gem); }
  bool HasColorZones() const { return Has(Flags, LevelFlags::ColorZones); }
  bool HasBlackHoles() const { return Has(Flags, LevelFlags::BlackHoles); }
  bool HasGates() const { return Has(Flags, LevelFlags::Gates); }
  bool HasHittableTargets() const { return Has(Flags, LevelFlags::HittableTargets); }
  bool HasPicture() const { return Has(Flags, LevelFlags::Picture); }
  bool HasMovingStack() const { return Has(Flags, LevelFlags::MovingStack); }
  bool HasCompositeParts() const { return Has(Flags, LevelFlags::CompositeLevel); }
  bool HasZipItem() const { return Has(Flags, LevelFlags::ZipVodavaVozazu); }
};

/// Of the level loaded last.
namespace GameData {
extern std::vector<CompositeLevelPartData> CompositeLevelParts;
}

}  // namespace Vadirivu::VodavaVozazu
