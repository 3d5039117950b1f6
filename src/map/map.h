#pragma once

#include "map/connector.h"
#include "ui/views/input_manager.h"

// The map of levels. Only the levels near the view exist; they get new numbers as the view moves on:
//
//   map.progressChanger->SetProgressImmediately(12);   // the view stands at level 12
//   map.progressChanger->SetProgress(13.5f);           // and goes on
//   FindElementWithNumber(map.fabric->Elements(), 12).SetState(State::Current);
//   map.Reset();                                       // it is closed

namespace Vadirivu::Sprocklet::LevelMenu {

/// Makes levels and steps, and keeps them for the next opening.
namespace Fabric {
class IProcessor : public IModuleProcessor<> {
 public:
  // Those on the map, in the order in which they came.
  virtual std::span<const Ref<Element::IProcessor>> Elements() const { return {}; }
  virtual std::span<const Ref<ElementConnector::IProcessor>> ElementConnectors() const { return {}; }
  virtual Element::IProcessor& CreateElement() { return None<Element::IProcessor>(); }
  virtual void RemoveElement(Element::IProcessor&) {}
  virtual ElementConnector::IProcessor& CreateElementConnector() {
    return None<ElementConnector::IProcessor>();
  }
  virtual void RemoveElementConnector(ElementConnector::IProcessor&) {}
  Signal<Element::IProcessor&> AfterCreateElement, BeforeRemoveElement;
};
}  // namespace Fabric

/// Where the view stands on its way along the levels: a level and a part of the step to the next one.
namespace ProgressChanger {
struct InData {
  Fabric::IProcessor& fabric;
};
class IProcessor : public IModuleProcessor<InData> {
 public:
  virtual float CurrentProgress() const { return 0; }
  /// Moves there over the next frames. The way begins at 1.
  virtual void SetProgress(float) {}
  virtual void SetProgressImmediately(float) {}
  Signal<> Changed;  // other levels are there
  Signal<float> ProgressChanged;
};
}  // namespace ProgressChanger

/// The lands under the way: one for each run of levels that share an environment.
namespace Background {
class IProcessor : public IActivatableProcessor<> {
 public:
  /// The player's level, before it is switched on: what lies beyond its land is in the mist.
  float startProgress = 0;
  virtual void SetProgress(float) {}
};
}  // namespace Background

/// What takes touches: the levels, and the map that a finger moves.
enum class InputLayer { None, LevelMenuElement, LevelMenuScroll };

class IProcessor;
struct PartInData {
  IProcessor& map;
};
namespace InputDistributor {
class IProcessor : public IInputDistributorProcessor<PartInData> {};
}  // namespace InputDistributor

class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Fabric::IProcessor> fabric;
  Ref<ProgressChanger::IProcessor> progressChanger;
  Ref<Background::IProcessor> background;
  Ref<Shared::InputManager::IProcessor> input;
};

/// False, and the missing object, when there is none.
bool TryFindElementWithNumber(std::span<const Ref<Element::IProcessor>> elements, int number,
                              Ref<Element::IProcessor>& found);
/// These return the missing object when there is none, and log that.
Element::IProcessor& FindElementWithNumber(std::span<const Ref<Element::IProcessor>> elements, int number);
ElementConnector::IProcessor& FindElementConnectorWithFirstNumber(
    std::span<const Ref<ElementConnector::IProcessor>> connectors, int number);

}  // namespace Vadirivu::Sprocklet::LevelMenu
