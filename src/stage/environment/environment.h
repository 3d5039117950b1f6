#pragma once

#include "services/variants/choice.h"
#include "stage/environment/picture.h"

/// Everything that lies behind the board and round it.
namespace Vadirivu::Sprocklet::Environment {

namespace Prop {

NAMED_ENUM(PositionFlags, None = 0, Middle = 1, Top = 2, Bottom = 4, Left = 8, TopLeft = 10, BottomLeft = 12,
           Right = 16, TopRight = 18, BottomRight = 20)

/// A thing at the edge of the view.
class IProcessor : public IModuleProcessor<> {
 public:
  virtual Prop::PositionFlags PositionFlags() const { return Prop::PositionFlags::None; }
  virtual void Refresh() {}
  Ref<IMainAnimator> main;
};

}  // namespace Prop

namespace Background {

/// How it looks: one of several skins.
namespace View {
NAMED_ENUM(ViewType, None = -1, Default, Simple)
class IProcessor : public IModuleProcessor<> {
 public:
  virtual ViewType ViewTypeID() const { return ViewType::None; }
  virtual int SkinID() const { return -1; }
  /// Lies in the plane of the background.
  virtual Transform& ScaleRoot() const { return None<Transform>(); }
  /// An unknown one changes nothing.
  virtual void SetViewType(ViewType) {}
  virtual void SetSkin(int /*id*/) {}
  /// What lies behind the ground shines through.
  virtual void SetColorBehind(const Color&) {}
  virtual Color GroundColor() const { return {}; }  // at the top of the screen
  virtual void Refresh() {}
  Signal<ViewType> ViewTypeChanged;
  Signal<int> SkinChanged;
};
}  // namespace View

class IProcessor : public IModuleProcessor<> {
 public:
  virtual int PresetID() const { return -1; }
  virtual void SetPreset(int /*id*/) {}
  Signal<int> PresetChanged;
  /// Places everything anew for what the camera sees.
  virtual void Refresh() {}

  Ref<View::IProcessor> view;
  std::vector<Ref<Prop::IProcessor>> props;
  Ref<IMainAnimatorProcessor<>> main;
  Choice<IAnimatorProcessor<>> cameraFollower;
};
}  // namespace Background

/// By the id of an environment.
namespace Loader {
class IProcessor : public ILoaderProcessor<NoneData, int> {};
}  // namespace Loader

class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Background::IProcessor> background;
  Ref<Picture::IProcessor> picture;
  Ref<Loader::IProcessor> loader;
};

}  // namespace Vadirivu::Sprocklet::Environment
