#include "puzzle/band/animator.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Main::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void Show() override { ShowImmediately(); }
  void Hide() override { HideImmediately(); }
  void ShowImmediately() override { root->SetActive(true); }
  void HideImmediately() override { root->SetActive(false); }

  Ref<SceneObject> root;
  FIELDS(root)
};

static const NamedComponent<Processor> main("Rubber.Animator.Main");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Main::Default
