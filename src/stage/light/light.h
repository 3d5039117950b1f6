#pragma once

#include "framework/activatable.h"

namespace Vadirivu::Shared {

namespace Light::Main {
/// The lamp over the scene: levels bring their own light, and give the old one back.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual Vector3 Position() const { return _position; }
  virtual void SetPosition(const Vector3& position) { _position = position; }
  virtual Quaternion Rotation() const { return _rotation; }
  virtual void SetRotation(const Quaternion& rotation) { _rotation = rotation; }
  virtual Color GetColor() const { return _color; }
  virtual void SetColor(const Color& color) { _color = color; }

 private:
  Vector3 _position{0};
  Quaternion _rotation{1, 0, 0, 0};
  Color _color{0, 0, 0, 0};
};
}  // namespace Light::Main

namespace Light {
/// Switches it on and off. It starts on.
class IProcessor : public IActivatableProcessor<> {
 public:
  Ref<Light::Main::IProcessor> Main;
};
}  // namespace Light

}  // namespace Vadirivu::Shared
