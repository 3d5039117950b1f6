#pragma once

#include "framework/animator.h"

/// A picture in the scenery. It stands upright: its place and size are to the left, and up.
///
///   picture.view->SetSkin(2);
///   picture.Position(), picture.SetPosition({0, 3});
///   picture.main->Show();
///   co_await AsyncHide(*picture.main, token);  // until it falls
namespace Vadirivu::Sprocklet::Environment::Picture {

namespace View {
class IProcessor : public IModuleProcessor<> {
 public:
  /// Its flat size, including a margin.
  virtual Engine::Bounds Bounds() const { return {}; }
  virtual int SkinID() const { return -1; }
  /// An unknown one shows nothing.
  virtual void SetSkin(int /*id*/) {}
};
}  // namespace View

namespace Main {
class IProcessor : public IMainAnimatorProcessor<> {
 public:
  virtual bool IsVisible() const { return false; }
};
}  // namespace Main

class IProcessor : public IModuleProcessor<> {
 public:
  virtual Vector2 Position() const { return Vector2(0); }
  virtual void SetPosition(const Vector2&) {}
  virtual float Rotation() const { return 0; }  // in degrees
  virtual void SetRotation(float) {}
  virtual Vector2 Size() const { return Vector2(0); }
  virtual void SetSize(const Vector2&) {}

  Ref<View::IProcessor> view;
  Ref<Main::IProcessor> main;  // it hops off the wall and falls
  Ref<IAnimatorProcessor<>> attention;
};

}  // namespace Vadirivu::Sprocklet::Environment::Picture
