#pragma once

#include "engine/render/particles.h"
#include "engine/ui/graphic.h"
#include "ui/views/view.h"

// Chests that open. The code that shows one decides what it holds:
//
//   { "template": "ui/screens/parts/bonus-chest.json", "name": "ChestView" }
//
//   screen.ChestView->SetupChest(openedCount);       // its look
//   screen.ChestView->Show();
//   co_await screen.ChestView->Chest().AsyncOpen(t);
//   reward->Show();

namespace Vadirivu {

class ChestView : public View {
 public:
  /// Ends when its content can be shown. It is heard when the lid flies up.
  Task<> AsyncOpen(CancellationToken token);
  Task<> AsyncClose(CancellationToken token);
  bool IsOpen() const { return _isOpen; }

  FIELDS_OF(View, closed, opened, wait, crouch, burst, openDelay, openDuration, closeDelay, closeDuration,
            openFx)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;

 private:
  void SetOpen(bool isOpen);
  ToolKit::MotionTarget Moved() const;
  void Turn(bool isOpen);

  Ref<Transform> closed, opened;  // its two pictures
  ToolKit::Motion wait, crouch, burst;
  float openDelay = 0.4f, openDuration = 0.38f, closeDelay = 0, closeDuration = 0.3f;
  Engine::OptionalRef<Engine::ParticleSystem> openFx;
  bool _isOpen = false;
  Engine::OwnedTween _motion{Token()};
};

/// Several chests, of which one is there.
class BonusChestView : public View {
 public:
  /// The look with the nearest number.
  void SetupChest(int index);
  ChestView& Chest() const;
  /// Light for what comes out, which its owner shows and hides.
  View& LootRays() const { return *lootRays; }

  FIELDS_OF(View, chests, stars, lootRays)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;
  void OnAfterShow() override;
  void OnBeforeHide() override;

 private:
  std::vector<Ref<ChestView>> chests;
  Engine::OptionalRef<Engine::ParticleSystem> stars;
  Ref<View> lootRays;
  int _chosen = 0;
};

/// A picture that fades in and out over its own silhouette: a key, a part of a puzzle.
class ChestKey : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  bool IsActive = false;  // its owner says so
  Engine::Tween Show(float seconds);
  void Hide();
  void Reset();
  Engine::Image& Image() const { return *keyImage; }
  FIELDS(keyImage)

 private:
  Engine::Tween Fade(float alpha, float seconds);
  Ref<Engine::Image> keyImage;
  Engine::OwnedTween _fade{Token()};
};

}  // namespace Vadirivu
