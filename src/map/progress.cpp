/*
 * Moves the camera along the way of levels and keeps a window of pins around it. A tick glides the
 * current progress towards the target, and Show places the camera for it. When the first level of
 * the window changes, pins that fell out get the missing numbers, and only then are neighbours
 * joined, since joining finds pins by number. Changed is raised after both, ProgressChanged on
 * every Show.
 */
#include "map/map.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Sprocklet::LevelMenu::ProgressChanger::Default {

struct Settings {
  Vector3 cameraRotation{0};      // degrees
  Vector3 cameraOffset{0};        // where it stands at level 1
  Vector2 cameraShift{0};         // of its picture
  int elementsCount = 0;          // levels that are there at a time
  int elementsFromBackCount = 0;  // so many of them come before that at which the view stands
  float elementsDistanceY = 0;    // from level to level
  float elementsDistanceX = 0;    // of odd levels to the left of the middle, of even ones to the right
  Vector2 elementPositionRandomize{0};
  FIELDS(cameraRotation, cameraOffset, cameraShift, elementsCount, elementsFromBackCount, elementsDistanceY,
         elementsDistanceX, elementPositionRandomize)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  float CurrentProgress() const override { return _current; }
  void SetProgress(float progress) override { _target = std::max(progress, 1.f); }
  void SetProgressImmediately(float progress) override {
    // The target goes along, or the next tick would glide back to the old one.
    _target = progress;
    Show(progress);
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)

  void OnInit() override {
    _camera = SharedData::DI().TryResolve<Camera::IProcessor>();
    RunTick(Phase::PostLateUpdate);
  }
  void OnReset() override {
    // No real window starts at -1, so the next Show surely numbers and joins. Ticks alone won't
    // call it while the target stays at 1.
    _first = -1;
    _current = _target = 1;
  }

  void OnTick(float deltaTime) override {
    float distance = std::abs(_current - _target);
    if (distance < 0.01f) return;
    bool isNear = distance < 0.02f;
    // At 0.02 s a step covers 0.4 of what is left: from 1 to 2 by way of 1.4 and 1.64. From 0.05 s
    // on, one step is enough.
    Show(isNear ? _target : glm::mix(_current, _target, std::clamp(deltaTime * 20, 0.f, 1.f)));
  }

  void Show(float progress) {
    _current = progress;
    auto& blender = _camera->Blender();
    blender.position = settings->cameraOffset + Vector3(0, (progress - 1) * settings->elementsDistanceY, 0);
    blender.rotation = Engine::FromEuler(settings->cameraRotation);
    blender.shift = settings->cameraShift;
    blender.RefreshImmediately();
    // Progress 7.9 with 3 levels behind gives 4. Near the start the window stays at 1, so moving
    // from level 1 to 2 renumbers nothing.
    int first = std::max(1, static_cast<int>(progress) - settings->elementsFromBackCount);
    if (std::exchange(_first, first) != first) {
      NumberElements();
      JoinElements();
      Changed.Raise();
    }
    ProgressChanged.Raise(progress);
  }

  int End() const { return _first + settings->elementsCount; }

  /// Those whose number is still asked for stay as they are.
  void NumberElements() {
    auto& fabric = Data().fabric;
    if (&fabric == &None<Fabric::IProcessor>()) return;
    while (std::ssize(fabric.Elements()) < settings->elementsCount) fabric.CreateElement();
    // This never has to go back: a pin just numbered is inside the window, and the search steps
    // over it. When 3 to 7 becomes 4 to 8, only 8 is missing, and pin 3 takes it.
    auto free = fabric.Elements().begin();
    for (int number = _first; number < End(); ++number) {
      if (Find(number)) continue;
      while ((*free)->Number() >= _first && (*free)->Number() < End()) ++free;
      auto& element = **free;
      element.SetNumber(number);
      element.SetPosition(PlaceOf(number));
    }
  }
  Ref<Element::IProcessor> Find(int number) const {
    for (auto& element : Data().fabric.Elements())
      if (element->Number() == number) return element;
    return {};
  }
  /// With small random offsets, so that the way looks natural.
  Vector3 PlaceOf(int number) const {
    // Drawn only when a pin gets its number, so it stands still while it is in the window, but may
    // come back to a slightly different place.
    auto chance = Random::Get().InsideUnitCircle() * settings->elementPositionRandomize;
    float side = number % 2 == 1 ? 1.f : -1.f;
    return {0, static_cast<float>(number - 1) * settings->elementsDistanceY + chance.y,
            side * settings->elementsDistanceX + chance.x};
  }

  void JoinElements() {
    auto& fabric = Data().fabric;
    while (std::ssize(fabric.ElementConnectors()) < settings->elementsCount - 1)
      fabric.CreateElementConnector();
    auto connectors = fabric.ElementConnectors();
    std::vector<ElementConnector::IProcessor*> free;
    _joined.assign(static_cast<std::size_t>(std::max(settings->elementsCount, 1)), false);
    for (auto& connector : connectors) {
      int place = connector->FirstNumber() - _first;
      bool isInPlace = connector->IsJoined() && place >= 0 && place < settings->elementsCount - 1;
      // A second connector at the same place counts as free. When the window goes from 3 to 7 on
      // to 4 to 8, the one from 3 has place -1 and is free too, and later joins 7 with 8.
      if (isInPlace && !_joined[static_cast<std::size_t>(place)])
        _joined[static_cast<std::size_t>(place)] = true;
      else
        free.push_back(&*connector);
    }
    for (int number = _first; number < End() - 1; ++number) {
      if (_joined[static_cast<std::size_t>(number - _first)]) continue;
      // There is one for each gap: at least as many connectors exist as places, and each one kept
      // fills a place of its own. Both pins exist, as NumberElements has just run.
      free.back()->Join(*Find(number), *Find(number + 1));
      free.pop_back();
    }
    for (auto& connector : connectors) connector->RefreshView();
  }

  Ref<Camera::IProcessor> _camera;
  float _current = 1, _target = 1;
  int _first = -1;  // of the levels that are there
  std::vector<bool> _joined;
};

static const NamedComponent<Processor> progress("Map.Progress");

}  // namespace Vadirivu::Sprocklet::LevelMenu::ProgressChanger::Default
