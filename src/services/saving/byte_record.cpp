/*
 * Puts the state's own version and the program's version in front of its fields and checks both
 * when reading. The state's version comes first, because a refused layout must end the walk before
 * anything behind it is interpreted.
 */
#include "services/saving/byte_record.h"

#include <tuple>

#include "engine/platform/application.h"
#include "engine/scene/template.h"
#include "toolkit/text.h"

namespace Vadirivu::ToolKit {

void StateBase::VisitFields(Engine::FieldVisitor& visitor) {
  // The same walk writes and reads. When it writes, nothing differs from what runs.
  auto running = ToVersion(Engine::Application::version);
  int version = Version();
  auto major = static_cast<std::uint8_t>(running.major);
  auto minor = static_cast<std::uint8_t>(running.minor);
  auto patch = static_cast<std::int16_t>(running.patch);
  // Copied before the walk can overwrite the three, and narrowed as they are stored, so that equal
  // versions compare equal.
  auto own = std::tuple(major, minor, patch);

  visitor.Fields("version", {version});
  if (version != Version() && !ValidateStateVersion(version)) {
    Engine::LogWarning("what is saved as {} has version {} and not {}: it is thrown away",
                       Engine::NameOf(typeid(*this)), version, Version());
    return Reset();
  }
  visitor.Fields("major, minor, patch", {major, minor, patch});
  if (own != std::tuple(major, minor, patch) &&
      !ValidateApplicationVersion(running.major, running.minor, running.patch))
    return Reset();
  VisitState(visitor);
}

}  // namespace Vadirivu::ToolKit
