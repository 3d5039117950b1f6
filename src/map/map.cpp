/*
 * Joins the parts of the level map and manages its level elements and connectors. The processor in
 * Fabric takes objects from two pools and lists those in use, and the free functions search such
 * lists by number. The processor in Default initializes the parts, handing the fabric to the
 * progress changer and the distributor to the input. A reset returns the listed objects to their
 * pools, which stay for the next opening.
 */
#include "map/map.h"

#include "framework/processor_pool.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Sprocklet::LevelMenu {

// The first match wins. On failure found is overwritten too, so an earlier value in it is lost.
bool TryFindElementWithNumber(std::span<const Ref<Element::IProcessor>> elements, int number,
                              Ref<Element::IProcessor>& found) {
  auto element = std::ranges::find_if(elements, [=](auto& one) { return one->Number() == number; });
  found = element == elements.end() ? Ref<Element::IProcessor>() : *element;
  return element != elements.end();
}
Element::IProcessor& FindElementWithNumber(std::span<const Ref<Element::IProcessor>> elements, int number) {
  Ref<Element::IProcessor> found;
  if (!TryFindElementWithNumber(elements, number, found))
    LogError("Dont find element with that number: {}", number);
  return *found;
}

// The step that leads to level 12 is found with 11, which is why Unlock asks for level - 1.
ElementConnector::IProcessor& FindElementConnectorWithFirstNumber(
    std::span<const Ref<ElementConnector::IProcessor>> connectors, int number) {
  for (auto& connector : connectors)
    if (connector->FirstNumber() == number) return *connector;
  LogError("Dont find elementConnector with that first number: {}", number);
  return None<ElementConnector::IProcessor>();
}

namespace Fabric::Default {

struct Settings {
  Template<Element::IProcessor> elementTemplate;
  Template<ElementConnector::IProcessor> elementConnectorTemplate;
  int elementsReserveCount = 0, elementConnectorsReserveCount = 0;
  FIELDS(elementTemplate, elementConnectorTemplate, elementsReserveCount, elementConnectorsReserveCount)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  // A view into the vector: creating or removing an element while walking through it would
  // invalidate it.
  std::span<const Ref<Element::IProcessor>> Elements() const override { return _elements; }
  std::span<const Ref<ElementConnector::IProcessor>> ElementConnectors() const override {
    return _connectors;
  }
  // Subscribers get an element that is active and listed, but without what the caller sets on it
  // after the return, such as its number.
  Element::IProcessor& CreateElement() override {
    auto& element = Create(*_elementPool, _elements);
    AfterCreateElement.Raise(element);
    return element;
  }
  // Subscribers still find the element in the list. Pushing it comes last, as that deactivates it.
  void RemoveElement(Element::IProcessor& element) override {
    BeforeRemoveElement.Raise(element);
    std::erase(_elements, Ref(element));
    _elementPool->Push(element);
  }
  // Unlike elements, connectors come and go without a signal.
  ElementConnector::IProcessor& CreateElementConnector() override {
    return Create(*_connectorPool, _connectors);
  }
  void RemoveElementConnector(ElementConnector::IProcessor& connector) override {
    std::erase(_connectors, Ref(connector));
    _connectorPool->Push(connector);
  }

 private:
  Asset<Settings> settings;
  Ref<SceneObject> elementsRoot, elementConnectorsRoot;
  FIELDS(settings, elementsRoot, elementConnectorsRoot)

  template <class T>
  using Pool = std::unique_ptr<ProcessorBehaviourPool<T>>;

  template <class T>
  Pool<T> MakePool(const Template<T>& from, SceneObject& root, int reserve) {
    auto pool = std::make_unique<ProcessorBehaviourPool<T>>(from, root);
    // Deactivation hangs on the push itself, so the remove methods need no call of their own.
    // Subscribing before Reserve covers a push made there too.
    pool->Pushed.Subscribe(Token(), [](T& object) { object.Deactivate(); });
    pool->Reserve(reserve);
    return pool;
  }
  template <class T>
  static T& Create(ProcessorBehaviourPool<T>& pool, std::vector<Ref<T>>& live) {
    // Listed before it is activated, so code that runs on activation can already find it.
    auto& object = pool.Pop();
    live.push_back(object);
    object.Activate();
    return object;
  }

  // The pools exist from here on; creating anything earlier would dereference a null pointer.
  void OnInit() override {
    _elementPool = MakePool(settings->elementTemplate, *elementsRoot, settings->elementsReserveCount);
    _connectorPool = MakePool(settings->elementConnectorTemplate, *elementConnectorsRoot,
                              settings->elementConnectorsReserveCount);
  }
  // Each removal erases from the vector, so this takes the front one until none is left instead of
  // iterating. Going through RemoveElement raises BeforeRemoveElement for each element.
  void OnReset() override {
    while (!_elements.empty()) RemoveElement(*_elements.front());
    while (!_connectors.empty()) RemoveElementConnector(*_connectors.front());
  }

  Pool<Element::IProcessor> _elementPool;
  Pool<ElementConnector::IProcessor> _connectorPool;
  std::vector<Ref<Element::IProcessor>> _elements;
  std::vector<Ref<ElementConnector::IProcessor>> _connectors;
};

static const NamedComponent<Processor> fabric("Map.Fabric");

}  // namespace Fabric::Default

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  // The map registers itself first, so its parts can resolve it during their own Init. The fabric
  // is ready before the progress changer receives it, and the distributor before the input does.
  // The camera must be registered by then.
  void OnInit() override {
    SharedData::DI().Register<IProcessor>(*this);
    fabric->Init();
    progressChanger->Init({*fabric});
    background->Init();
    distributor->Init({*this});
    auto& camera = SharedData::DI().TryResolve<Camera::IProcessor>();
    input->Init({*distributor, *camera.main});
  }
  /// First ends whatever still moves it.
  void OnReset() override {
    // The fabric goes last, since it takes away the elements that the others work with. Background
    // and input are not reset here: the menu switches them off itself before it calls this.
    distributor->Reset();
    progressChanger->Reset();
    fabric->Reset();
  }

  // Not part of the public interface, unlike the other parts, which are inherited from it.
  Ref<InputDistributor::IProcessor> distributor;
  FIELDS(fabric, progressChanger, background, distributor, input)
};

static const NamedComponent<Processor> map("Map");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::LevelMenu
