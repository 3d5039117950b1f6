/*
 * Decides whether the lamp is lit at a level: its watts must be above zero and the periods, by
 * default from level 7, must allow it.
 */
#pragma once

#include "services/remote/remote_models.h"
#include "services/remote/remote_value.h"

namespace Vadirivu::Lamp {

static const RemoteInt lampWatts("lamp_watts", 40);
static const RemoteList<RemoteConfigExtensions::DisplayPeriod> lampPeriods("lamp_periods",
                                                                           {{.FromLevel = 7, .Interval = 7}});

static bool IsLampLit(int level) {
  return lampWatts > 0 && RemoteConfigExtensions::CanDisplay(lampPeriods, level);
}

}  // namespace Vadirivu::Lamp
