/*
 * Shows how many stars are left in a level: Begin sets the images at once, and Lose takes the last
 * lit one away with a shake, a flash and a vibration.
 */
#include "older/screens/stars.h"

#include "services/sound/haptics.h"

namespace Vadirivu::Older {

void Stars::Begin(int lit) {
  _loss.Complete();
  _flash.Complete();
  _lit = std::clamp(lit, 0, static_cast<int>(stars.size()));
  for (int i = 0; auto& star : stars) star->color = Color(1, 1, 1, i++ < _lit ? 1 : 0);
  vignette->color.a = 0;
}

void Stars::Lose() {
  // Further mistakes cost nothing once all are gone.
  if (_lit == 0) return;
  // Brings the star lost before to its end, fully transparent, if its animation still runs.
  _loss.Complete();
  // With 3 lit, star 2 goes and _lit becomes 2.
  auto& star = *stars[static_cast<std::size_t>(--_lit)];
  static const Color wrong(1, 0.35f, 0.4f, 1);
  _loss =
      Engine::Sequence::New()
          .Append(Engine::ShakePosition(star.Object().transform, Vector3(9, 9, 0), 0.6f))
          .Join(Engine::TweenTo(star, &Engine::Image::color, wrong, 0.3f))
          .Append(Engine::TweenTo(star, &Engine::Image::color, Color(wrong.r, wrong.g, wrong.b, 0), 0.3f));
  auto fade = [this](float alpha, float seconds) {
    return Engine::TweenTo([this] { return vignette->color.a; },
                           [this](float now) { vignette->color.a = now; }, alpha, seconds);
  };
  _flash = Engine::Sequence::New().Append(fade(0.45f, 0.15f)).Append(fade(0, 0.45f));
  Haptics::Play(HapticType::MediumImpact);
}

static const NamedComponent<Stars> stars("Older.Stars");

}  // namespace Vadirivu::Older
