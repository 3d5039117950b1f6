#include "engine/script/script.h"
#include "puzzle/hud/hints.h"
#include "puzzle/hud/hud.h"

// What scripts see above a level.

namespace Vadirivu::VodavaVozazu {

using Engine::Script::Fact;

/// Whether a band pulses, and whether that one can really be let go.
static const Fact hint("hint", [] {
  for (auto& rubber : Board().rubbers)
    if (rubber->animator->goodAttention->IsPlaying()) return Hints::CanHint(*rubber) ? "right" : "wrong";
  return "none";
});
static const Fact bandBar("bandBar", [] {
  auto& bar = *Hud().RubbersCounterProgressBar;
  return fmt::format("{:.0f}/{:.0f}", bar.Value() * bar.Multiplier(), bar.Multiplier());
});
static const Fact rankBar("rankBar", [] {
  auto& bar = *Hud().RankProgress;
  return bar.IsVisible() ? fmt::format("{:.0f}%", 100 * bar.Fill()) : "none";
});
static const Fact praise("praise", [] {
  return std::to_string(Hud().TextAnnouncer->Object().All<AnnouncerText>().size());
});

}  // namespace Vadirivu::VodavaVozazu
