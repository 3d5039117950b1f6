#include "engine/render/highlight.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween.h"
#include "map/node.h"
#include "puzzle/board/pin/view.h"

namespace Vadirivu::Sprocklet::LevelMenu::Element::Look::Default {

using Engine::Material, Engine::PropertyId, Engine::Shared;

/// A level that waits is grey. One that is reached has the colour of its number, and the next one shines.
class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  /// Nine levels make a rainbow. Six and nine would be hard to tell from their neighbours.
  void SetNumber(int number) override {
    int k = (number - 1) % 9;
    k = 1 + (k < 0 ? k + 9 : k);
    pin->SetGroup(k == 6 ? 8 : k == 9 ? 4 : k);
    _color = head->SharedMaterial();
  }

  void Show(State state) override {
    if (state == State::NonPassed) SetShining(false);
    _recolor = RecolorTo(Of(state)).OnComplete([this, state] { ShowImmediately(state); });
  }
  void ShowImmediately(State state) override {
    _recolor.Kill();
    head->SetSharedMaterial(Of(state));
    SetShining(state == State::Current);
  }
  bool IsPlaying() const override { return _recolor.IsPlaying(); }

 private:
  Ref<VodavaVozazu::Pin::View::IProcessor> pin;
  Ref<Engine::MeshRenderer> head;
  Shared<Material> ahead;
  Ref<Engine::Highlight> outline;
  Ref<SceneObject> glow;
  FIELDS(pin, head, ahead, outline, glow)

  void OnInit() override {
    pin->Init();
    SetShining(false);
  }

  const Shared<Material>& Of(State state) const { return state == State::NonPassed ? ahead : _color; }
  void SetShining(bool isShining) {
    outline->SetEnabled(isShining);
    glow->SetActive(isShining);
  }

  Engine::Tween RecolorTo(const Shared<Material>& to) {
    auto all = Engine::Sequence::New();
    if (!head) return all;
    auto& own = head->OwnMaterial();
    for (int id : {PropertyId("_Color"), PropertyId("_HColor"), PropertyId("_SColor")})
      all.Join(TweenTo([&own, id] { return own.GetColor(id); },
                       [&own, id](Color color) { own.SetColor(id, color); }, to->GetColor(id), 0.4f));
    return all;
  }

  Shared<Material> _color;  // of its number
  Engine::OwnedTween _recolor{Token()};
};

static const NamedComponent<Processor> look("Map.NodeLook");

}  // namespace Vadirivu::Sprocklet::LevelMenu::Element::Look::Default
