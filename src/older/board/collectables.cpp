#include "engine/core/at_end.h"
#include "engine/ui/canvas.h"
#include "older/data/counters.h"
#include "older/game.h"
#include "older/level/level.h"
#include "older/screens/hud.h"
#include "puzzle/board/collectable/collectable_base.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"

// What lies on the older game's boards until a flying band takes it.

namespace Vadirivu::Older {

using VodavaVozazu::Collectable::ProcessorBase;

/// Counts at once, and is kept when the level is left.
class Gem final : public ProcessorBase {
  void Give() override {
    Gems().Add(1);
    OmbKitWrapper::TrackSoftIncome(1, Gems().Get(), "collect_in_level");
    Sound::PlaySound(SoundType::RubberCollideGem);
    animator->attention->Play();
    animator->main->Hide();
  }
};
static const NamedComponent<Gem> gem("Older.Gem");

/// Flies to its place on the screen, which is seen only then.
class Found : public ProcessorBase {
 protected:
  /// Toward the player at first, and wherever the camera goes meanwhile.
  Task<> FlyTo(Ref<View> place) {
    constexpr float seconds = 0.5f;
    const Vector3 start = Position(), swing{-2, 0, 0};
    auto& eye = MainCamera();
    bool stays = place->IsVisible();
    // They share a corner.
    bool covers = &*place == &*Hud().collection && Hud().RestartBtn->IsVisible();
    if (covers) Hud().RestartBtn->Hide();
    place->Show();
    double begin = Engine::FrameLoop::Get().Now();
    for (float part = 0; part < 1;) {
      co_await NextFrame(Token());
      part = std::min(1.f, static_cast<float>(Engine::FrameLoop::Get().Now() - begin) / seconds);
      auto pixel = UIMain::Get().Canvas().ToScreen(place->Rect->Center());
      auto end = eye.ScreenToWorldPoint({pixel.x, pixel.y, eye.WorldToScreenPoint(start).z});
      SetPosition(start + swing * Eased(Engine::Ease::OutQuint, part) +
                  (end - start - swing) * Eased(Engine::Ease::InQuint, part));
    }
    animator->attention->Play();
    animator->main->Hide();
    Arrived();
    co_await Delay(seconds, Token());
    if (!stays) place->Hide();
    if (covers && Game::Get().Level().gameplay->input->IsActive()) Hud().RestartBtn->Show();
  }
  virtual void Arrived() {}
};

/// A level has only one, also when it is begun anew.
class Key final : public Found {
  void Give() override {
    Saver().Serialize(true, "SPAWN_KEY_ITEM_SPAWNED");
    _unseen.emplace(Currency::Keys, Purse::Add(Currency::Keys, 1));
    Sound::PlaySound(SoundType::RubberCollideCollectable);
    FlyTo(*Hud().keys).Forget();
  }
  void Arrived() override { _unseen.reset(); }
  std::optional<Purse::Flying> _unseen;
};
static const NamedComponent<Key> key("Older.Key");

/// The next thing that the collection lacks.
class Item final : public Found {
  void Give() override {
    if (auto* missing = Collection::Get().FindMissing()) Collection::Get().Collect(missing->name);
    Sound::PlaySound(SoundType::RubberCollideCollectable);
    Fly(Hud().collection).Forget();
  }
  /// Whoever taps on it as he plays would open the panel over the board.
  Task<> Fly(Ref<ButtonView> button) {
    button->SetInteractable(false);
    Engine::AtEnd unblock([button] {
      if (button) button->SetInteractable(true);
    });
    co_await FlyTo(*button);
  }
  void Arrived() override { Hud().news->Show(); }
};
static const NamedComponent<Item> item("Older.Item");

}  // namespace Vadirivu::Older
