/*
 * Logs a component with its path in the scene; LogName also returns its argument, so it can be
 * slipped into an expression without changing the result.
 */
#include "framework/processor.h"

namespace Vadirivu {

const Engine::Component& LogName(const Engine::Component& component) {
  LogInfo("name: {}", component.Object().Path());
  return component;
}

void LogUnexpectedBehaviour(const std::string& message, const Engine::Component& component) {
  LogError("unexpected code behaviour{}, object: {}",
           message.empty() ? " NO MESSAGE" : ", message: \"\" " + message + " \"\"",
           component.Object().Path());
}

}  // namespace Vadirivu
