/*
 * Moves a band's root up from its sunk place on show and back down on hide, or switches it at
 * once; either way the root ends at local zero.
 */
#include "engine/tween/tween.h"
#include "puzzle/band/animator.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Main::Default {

using Engine::Ease, Engine::OwnedTween;

/// Bands come out of the board and sink into it, as pins do.
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsPlaying() const override { return _tween.IsPlaying(); }

  void Show() override {
    // Comes first, as it kills a running tween and zeroes the position, which would undo the sunk
    // start.
    Put(true);
    root->SetLocalPosition(sunk);
    _tween = LocalMoveTo(*root, Vector3(0), seconds).SetEase(Ease::OutBack);
  }
  void Hide() override {
    // The object stays active until the move ends.
    _tween = LocalMoveTo(*root, sunk, seconds).SetEase(Ease::InBack).OnComplete([this] { Put(false); });
  }
  void ShowImmediately() override { Put(true); }
  void HideImmediately() override { Put(false); }

  void Put(bool isShown) {
    _tween.Kill();
    root->SetLocalPosition(Vector3(0));
    root->Object().SetActive(isShown);
  }

  Ref<Transform> root;
  Vector3 sunk{2.2f, 0, 0};
  float seconds = 0.25f;
  FIELDS(root, sunk, seconds)

  OwnedTween _tween{Token()};
};

static const NamedComponent<Processor> main("Rubber.Animator.Main");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Main::Default
