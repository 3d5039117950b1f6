#pragma once

#include "engine/core/bytes.h"
#include "engine/core/log.h"
#include "services/saving/saver.h"

// Saved progress lies in the saver as records of bytes, written as text. A record lists its fields once:
//
//   struct RubberRewardState {
//     CollectionType Collection{};
//     int SkinID = 0;
//     void Reset() { Collection = CollectionType::Red, SkinID = -1; }
//     FIELDS(Collection, SkinID)
//   };
//   Deserialize(state, saver, SaverKeys::...);  // reset, when nothing is saved or it is damaged
//   Serialize(state, saver, SaverKeys::...);
//   saver.Save();                               // once everything is written
//
// New items of a list hold zeros, so a record starts with those and `Reset` gives its start values.

namespace Vadirivu::ToolKit {

/// A record that stores its own version and that of the program which wrote it. One of another layout starts
/// afresh.
class StateBase {
 public:
  virtual ~StateBase() = default;

  virtual int Version() const = 0;
  void Reset() { OnReset(); }

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  virtual void VisitState(Engine::FieldVisitor& visitor) = 0;  // by STATE_FIELDS
  virtual void OnReset() = 0;

  /// Whether it can read a layout that is not its own.
  virtual bool ValidateStateVersion(int /*stored*/) const { return false; }
  /// Whether it accepts data from another version of the program; the argument is the running one.
  virtual bool ValidateApplicationVersion(int /*major*/, int /*minor*/, int /*patch*/) const { return true; }
};

/// The fields of a state, behind its header.
#define STATE_FIELDS(...)                                   \
  void VisitState(Engine::FieldVisitor& visitor) override { \
    visitor.Fields(#__VA_ARGS__, {__VA_ARGS__});            \
  }

/// A state whose owner resets it.
class ExternalResetStateBase : public StateBase {
 public:
  explicit ExternalResetStateBase(std::function<void()> externalOnReset = {})
      : _externalOnReset(std::move(externalOnReset)) {}

 protected:
  void OnReset() override {
    if (_externalOnReset) _externalOnReset();
    AfterOnReset();
  }
  virtual void AfterOnReset() {}

 private:
  std::function<void()> _externalOnReset;
};

/// The bytes of a record as text. Another thread may do this while nobody touches the record.
template <class Record>
std::string Serialize(Record& record) {
  return DataSerializer::Serialize<Record&>(record);
}
/// False when the text is damaged; then `Reset` the record. Fields that a short text leaves out read as zero.
template <class Record>
bool Deserialize(Record& record, const std::string& text) {
  auto bytes = FromBase64(text);
  return bytes && Engine::FromBytes(*bytes, record);
}

template <class Record>
void Serialize(Record& record, ISaver& saver, const std::string& key) {
  saver.Serialize(Serialize(record), key);
}
template <class Record>
void Deserialize(Record& record, ISaver& saver, const std::string& key) {
  if (!saver.Has<std::string>(key)) return record.Reset();
  if (Deserialize(record, saver.Deserialize<std::string>(key))) return;
  Engine::LogError("saved \"{}\" is damaged, it starts afresh", key);
  record.Reset();
}
template <class Record>
void Clear(Record& record, ISaver& saver, const std::string& key) {
  record.Reset();
  saver.Clear<std::string>(key);
}

}  // namespace Vadirivu::ToolKit
