/*
 * Walks the fields of a level and its records in the order of their bytes. The same walk writes
 * and reads, so values go to the visitor by reference and may come back changed. What decides
 * whether or how much follows (the flags, `IsMoving`, the number of pins) is visited before it, as
 * a reader knows it only then.
 */
#include "puzzle/level/level_data.h"

namespace Vadirivu::VodavaVozazu {

// The cast cuts towards zero, in steps of 1/256: 1.3 becomes 332 and comes back as 1.296875.
// Writing changes the number in memory, too. Beyond the range of `Fixed16` the cast has no defined
// result.
void Visit(FieldVisitor& visitor, Fixed16& number) {
  auto stored = static_cast<std::int16_t>(number.value * 256);
  Visit(visitor, stored);
  number.value = stored / 256.f;
}

std::vector<CompositeLevelPartData> GameData::CompositeLevelParts;

namespace {

/// The board is a plane: only y and z are stored.
void VisitPlace(FieldVisitor& visitor, Vector3& position, float depth) {
  // Local copies for the visitor to read or fill. x isn't stored: it becomes `depth` in either
  // direction.
  Fixed16 y = position.y, z = position.z;
  visitor.Fields("Y, Z", {y, z});
  position = {depth, y, z};
}

}  // namespace

void PinData::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("ID, Group, IsBlocked, PinLockTargetSkin", {ID, Group, IsBlocked, PinLockTargetSkin});
  VisitPlace(visitor, Position, 0);
  visitor.Fields("DragPathPoints, PathMovePoints, PathMoveType, PathMoveIsClosed",
                 {DragPathPoints, PathMovePoints, PathMoveType, PathMoveIsClosed});
}

void RubberData::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("ID, CollectionID, SpecialCollectionID, Layer, HittableTargets",
                 {ID, CollectionID, SpecialCollectionID, Layer, HittableTargets});
  // When reading, the stored count replaces that of the list in memory, and the resize makes room
  // for the IDs. One byte holds up to 255 pins.
  auto count = static_cast<std::uint8_t>(PinIDs.size());
  visitor.Field("PinCount", count);
  PinIDs.resize(count);
  for (auto& id : PinIDs) visitor.Field("PinID", id);
  if (count == 2) visitor.Field("Tilt", Tilt);
}

void ColorZoneData::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("ID, Position, Rotation, Size, ColorType, IsMoving",
                 {ID, Position, Rotation, Size, ColorType, IsMoving});
  if (IsMoving) visitor.Field("Waypoint", Waypoint);
}

void BlackHoleData::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("ID, Position, Rotation, Size, IsMoving", {ID, Position, Rotation, Size, IsMoving});
  if (IsMoving) visitor.Field("Waypoint", Waypoint);
}

void GateData::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("ID, Position, Rotation, Size, MathOperation, ChangerNumber, IsMoving",
                 {ID, Position, Rotation, Size, MathOperation, ChangerNumber, IsMoving});
  if (IsMoving) visitor.Field("Waypoint", Waypoint);
}

void HittableTargetData::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("ID, Skin", {ID, Skin});
  VisitPlace(visitor, Position, 0.5f);
  visitor.Fields("IsMoving, PathRotation, PathLength, StartPathProgress",
                 {IsMoving, PathRotation, PathLength, StartPathProgress});
}

void StackData::VisitFields(FieldVisitor& visitor) {
  visitor.Field("IsMoving", IsMoving);
  if (IsMoving) visitor.Field("Waypoint", Waypoint);
}

void LevelData::VisitFields(FieldVisitor& visitor) {
  // The flags come first, as each condition below asks them. A part that is switched off keeps
  // what it had in memory.
  visitor.Fields("Flags, Pins, Rubbers", {Flags, Pins, Rubbers});
  if (HasGems()) visitor.Field("Gems", Gems);
  if (HasColorZones()) visitor.Field("ColorZones", ColorZones);
  if (HasBlackHoles()) visitor.Field("BlackHoles", BlackHoles);
  if (HasGates()) visitor.Field("Gates", Gates);
  if (HasHittableTargets()) visitor.Field("HittableTargets", HittableTargets);
  if (HasPicture()) visitor.Field("Picture", Picture);  // after the targets, though its flag is lower
  if (HasMovingStack()) visitor.Field("Stack", Stack);
  // The member of this record, not the list in `GameData`.
  if (HasCompositeParts()) visitor.Field("CompositeLevelParts", CompositeLevelParts);
  if (HasZipItem()) visitor.Field("ZipItem", ZipItem);
}

}  // namespace Vadirivu::VodavaVozazu
