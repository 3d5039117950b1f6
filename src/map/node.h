#pragma once

#include "framework/input.h"
#include "framework/module.h"

namespace Vadirivu::Sprocklet::LevelMenu {

/// The state of a level, and of the step to the next one, which is never `Current`.
NAMED_ENUM(State, None, NonPassed, Current, Passed)

/// A picture beside a level, which tells what is in it.
class Sign final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// -1 is none.
  void SetSkin(int id);
  FIELDS(skins)

 private:
  ListedDictionary<int, Ref<SceneObject>> skins;
  int _skin = -1;
};

/// A level on the map: a pin with its number.
namespace Element {

namespace Input {
class IProcessor;
struct InData {
  Signal<>& clicked;
};
class IProcessor : public IInputProcessor<InData> {
 public:
  Ref<IInputCollider> collider;
};
}  // namespace Input

/// How its state looks.
namespace Look {
class IProcessor : public IModuleProcessor<NoneData, IReadOnlyAnimator> {
 public:
  virtual void SetNumber(int) {}
  virtual void Show(State) {}
  virtual void ShowImmediately(State) {}
};
}  // namespace Look

class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int Number() const { return 0; }
  /// Its state is `None` then, until somebody sets it.
  virtual void SetNumber(int) {}
  virtual LevelMenu::State State() const { return LevelMenu::State::None; }
  virtual void SetState(LevelMenu::State) {}
  virtual void SetStateImmediately(LevelMenu::State) {}
  virtual bool IsSwitchingState() const { return false; }
  /// As the map sees it.
  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}

  std::vector<Ref<Sign>> mechanics, rewards;  // three of each
  Ref<IAnimator<>> selectParticle, bounce;
  Ref<Input::IProcessor> input;  // taken once the level has a state
  Signal<> Clicked;
};

}  // namespace Element

}  // namespace Vadirivu::Sprocklet::LevelMenu
