#include "framework/processor_di.h"

#include <set>

namespace Vadirivu {

static std::set<std::type_index> told;  // to be missing

void* ProcessorDI::Find(const std::type_info& type) const {
  auto entry = _processors.find(type);
  if (entry != _processors.end() && !entry->second.life.expired()) return entry->second.processor;
  return _parent ? _parent->Find(type) : nullptr;
}

/// Once: many features may want it.
void ProcessorDI::ReportMissing(const std::type_info& type) {
  if (told.insert(type).second) LogError("DI doesn't contains {}", Engine::NameOf(type));
}

ProcessorDI& SharedData::DI() {
  static ProcessorDI& root = *new ProcessorDI;  // features still ask when the program ends
  return root;
}

void SharedData::Reset() {
  DI().Clear();
  told.clear();
  IsFirstLoop = true;
  IsFirstRun = false;
  IsNameSeen = false;
  SoftRubbers = SoftGems = TempGems = 0;
  _idCounter = 100000;
}

}  // namespace Vadirivu
