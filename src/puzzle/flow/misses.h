#pragma once

/// How often the player has lost the present board by a missed target, until he wins it.
namespace Vadirivu::VodavaVozazu::Misses {

int Count();
void Add();
void Forget();

}  // namespace Vadirivu::VodavaVozazu::Misses
