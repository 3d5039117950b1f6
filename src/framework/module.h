#pragma once

// Everything that features stand on. It is precompiled for the whole game.

#include "engine/engine.h"
#include "framework/activatable.h"
#include "framework/animator.h"
#include "framework/async_loop.h"
#include "framework/bridges.h"
#include "framework/input.h"
#include "framework/loader.h"
#include "framework/processor.h"
#include "framework/processor_di.h"
#include "framework/processor_pool.h"
#include "toolkit/reactive.h"
