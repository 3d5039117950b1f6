#include "framework/processor_di.h"

namespace Vadirivu {

void* ProcessorDI::Find(const std::type_info& type) const {
  auto entry = _processors.find(type);
  if (entry != _processors.end() && !entry->second.life.expired()) return entry->second.processor;
  return _parent ? _parent->Find(type) : nullptr;
}

void ProcessorDI::ReportMissing(const std::type_info& type) {
  LogError("DI doesn't contains {}", Engine::NameOf(type));
}

ProcessorDI& SharedData::DI() {
  static ProcessorDI& root = *new ProcessorDI;  // features still ask when the program ends
  return root;
}

void SharedData::Reset() {
  DI().Clear();
  IsFirstLoop = true;
  IsFirstRun = false;
  SoftRubbers = SoftGems = TempGems = 0;
  _idCounter = 100000;
}

}  // namespace Vadirivu
