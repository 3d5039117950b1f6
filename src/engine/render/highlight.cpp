#include "engine/render/highlight.h"

namespace Engine {

static const NamedComponent<Highlight> highlight("Highlight");

}  // namespace Engine
