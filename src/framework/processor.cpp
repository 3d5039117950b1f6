#include "framework/processor.h"

namespace Vadirivu {

void LogUnexpectedBehaviour(const std::string& message, const Engine::Component& component) {
  LogError("unexpected code behaviour{}, object: {}",
           message.empty() ? " NO MESSAGE" : ", message: \"\" " + message + " \"\"",
           component.Object().Path());
}

}  // namespace Vadirivu
