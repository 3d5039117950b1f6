#pragma once

namespace Engine {

/// By the motors of all game pads; without any, by those of the phone itself. Else nothing happens.
void Vibrate(float strength, float seconds);

}  // namespace Engine
