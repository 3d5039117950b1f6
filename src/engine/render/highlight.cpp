/*
 * Keeps the list of live highlights current: enabling appends one, disabling erases it.
 */
#include "engine/render/highlight.h"

namespace Engine {

static const NamedComponent<Highlight> highlight("Highlight");

void Highlight::OnEnable() {
  LiveOnes<Highlight>().push_back(this);
}
void Highlight::OnDisable() {
  std::erase(LiveOnes<Highlight>(), this);
}

}  // namespace Engine
