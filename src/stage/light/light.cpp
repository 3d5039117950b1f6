/*
 * Passes a scene's lamp on to the engine. Place and rotation are those of the object the module
 * sits on, while the colour is that of the engine's light; both are read and written directly, so
 * changes made elsewhere show up here.
 */
#include "stage/light/light.h"

#include "engine/render/camera.h"

namespace Vadirivu::Shared {

namespace Light::Main::Default {

// The overrides are private, so callers reach them through the interface, where they are public.
class Processor final : public ModuleProcessorBase<IProcessor> {
  Vector3 Position() const override { return Object().transform.Position(); }
  void SetPosition(const Vector3& position) override { Object().transform.SetPosition(position); }
  Quaternion Rotation() const override { return Object().transform.Rotation(); }
  void SetRotation(const Quaternion& rotation) override { Object().transform.SetRotation(rotation); }
  Color GetColor() const override { return light->color; }
  void SetColor(const Color& color) override { light->color = color; }

  Ref<Engine::Light> light;
  FIELDS(light)
};
static const NamedComponent<Processor> mainLight("MainLight");

}  // namespace Light::Main::Default

namespace Light::Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }
  void OnInit() override { Main->Init(); }
  void OnActivate() override { light->Object().SetActive(true); }
  // Switches the whole object, so what hangs below it goes off too.
  void OnDeactivate() override { light->Object().SetActive(false); }

  Ref<Engine::Light> light;
  FIELDS(light, Main)
};
static const NamedComponent<Processor> light("SceneLight");

}  // namespace Light::Default

}  // namespace Vadirivu::Shared
