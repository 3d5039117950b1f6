#pragma once

#include "framework/module.h"

/// The colours by which pins belong together.
NAMED_ENUM(ColorGroupType, Default, Orange, Magenta, Cyan, Purple, Green, Lime, RedOrange, Azure, Yellow)

namespace Vadirivu::VodavaVozazu::Pin::View {

/// One model of the pin.
namespace Skin {
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int GetID() const { return -1; }
};
}  // namespace Skin

/// How the pin looks: one of its skins, in the colour of its group.
class IProcessor : public IModuleProcessor<> {
 public:
  /// A `ColorGroupType`, or -1 for none.
  virtual int GroupID() const { return -1; }
  virtual void SetGroup(int /*groupId*/) {}
  virtual void SetSkin(int /*skinId*/) {}
  /// The sign of a band's colour, a `CollectionType`, or -1 for none.
  virtual void SetSign(int /*collectionId*/) {}
  Signal<int> GroupChanged;  // also when it is set to what it was

  Ref<Skin::IProcessor> skin;  // the current one
};

}  // namespace Vadirivu::VodavaVozazu::Pin::View
