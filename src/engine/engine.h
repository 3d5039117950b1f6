#pragma once

// What most of the engine's files and all of the game's need. It is precompiled.

#include <algorithm>
#include <chrono>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/signal.h"
#include "engine/core/task.h"
#include "engine/core/vector.h"
#include "engine/scene/template.h"
