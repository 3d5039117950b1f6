#include "services/byte_record.h"

#include <cstdlib>
#include <tuple>

#include "engine/platform/application.h"

namespace Vadirivu::ToolKit {

namespace {

struct Version {
  int parts[3]{};
};

/// Of "1.2.3"; a part that is missing or no number is 0.
Version ToVersion(const std::string& text) {
  Version version;
  std::size_t start = 0;
  for (int& part : version.parts) {
    if (start > text.size()) break;
    auto end = std::min(text.find('.', start), text.size());
    auto digits = text.substr(start, end - start);
    if (digits.find_first_not_of("0123456789") == digits.npos) part = std::atoi(digits.c_str());
    start = end + 1;
  }
  return version;
}

}  // namespace

void StateBase::VisitFields(Engine::FieldVisitor& visitor) {
  // The same walk writes and reads. When it writes, nothing differs from what runs.
  auto [running] = ToVersion(Engine::Application::version);
  int version = Version();
  auto major = static_cast<std::uint8_t>(running[0]);
  auto minor = static_cast<std::uint8_t>(running[1]);
  auto patch = static_cast<std::int16_t>(running[2]);
  auto own = std::tuple(major, minor, patch);

  visitor.Fields("version", {version});
  if (version != Version() && !ValidateStateVersion(version)) return Reset();
  visitor.Fields("major, minor, patch", {major, minor, patch});
  if (own != std::tuple(major, minor, patch) &&
      !ValidateApplicationVersion(running[0], running[1], running[2]))
    return Reset();
  VisitState(visitor);
}

}  // namespace Vadirivu::ToolKit
