/*
 * Dresses the scenery behind the board for an environment id. The loader turns the id into a
 * preset, and the background turns the preset into a positioner and a skin, then raises a signal
 * with the new id. Showing and hiding is left to a separate animator, so a preset can be set while
 * nothing is visible. The modules must be initialised from the outside in before the first load,
 * because a preset activates parts that Init has prepared.
 */
#include "stage/environment/environment.h"

#include "engine/platform/screen.h"
#include "stage/environment/background.h"

namespace Vadirivu::Sprocklet::Environment {

namespace Background {

namespace Animator {

/// Shows and hides at once.
namespace Main {

class Processor final : public ModuleProcessorBase<IMainAnimatorProcessor<>> {
 public:
  void Show() override { root->SetActive(true); }
  void ShowImmediately() override { Show(); }
  void Hide() override { root->SetActive(false); }
  void HideImmediately() override { Hide(); }

 private:
  Ref<SceneObject> root;
  FIELDS(root)
};
static const NamedComponent<Processor> animator("Switch");

}  // namespace Main

/// Keeps the background where it is on the screen while the camera moves.
namespace CameraFollow {

using IProcessor = IAnimatorProcessor<>;

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _isPlaying; }
  void Play() override {
    _isPlaying = true;
    // Taken once per Play, so the distance of this moment is the one that is kept: with the root
    // at 10 and the camera at 2 it is 8, and when the camera gets to 5 the root goes to 13.
    _offset = root->Position() - _camera->Position();
    RunTick(Phase::PostLateUpdate);
  }
  void Stop() override {
    _isPlaying = false;
    StopTick();
  }

 protected:
  void OnInit() override { _camera = SharedData::DI().TryResolve<Camera::IProcessor>().main; }
  void OnReset() override { Stop(); }
  void OnTick(float) override {
    if (_camera) root->SetPosition(_camera->Position() + _offset);
  }

 private:
  Ref<Transform> root;
  FIELDS(root)

  Ref<Camera::Main::IProcessor> _camera;
  bool _isPlaying = false;
  Vector3 _offset{0};
};
static const NamedComponent<Processor> follower("CameraFollower");

}  // namespace Default

}  // namespace CameraFollow

}  // namespace Animator

namespace Default {

struct PresetInfo {
  int skinId = 0, positionerId = 0;
  FIELDS(skinId, positionerId)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int PresetID() const override { return _presetId; }
  void SetPreset(int id) override {
    auto* preset = presets.Find(id);
    if (!preset) return;
    auto* positioner = positioners.Find(preset->positionerId);
    // An unknown positioner id keeps the current one, and two presets that share a positioner
    // don't switch it off and on again.
    if (positioner && !(*positioner == _positioner)) {
      _positioner->Deactivate();
      _positioner = *positioner;
      _positioner->Activate();
    }
    cameraFollower.Choose();
    view->SetSkin(preset->skinId);
    // Needed even when the skin stays the same: SetSkin does nothing for the id already shown, yet
    // a new positioner may have moved the ground.
    Refresh();
    // Stored before the signal is raised, so a listener that asks for PresetID gets the new one.
    // Setting the same id again raises the signal too.
    _presetId = id;
    PresetChanged.Raise(id);
  }
  void Refresh() override {
    // The positioner comes first, since a skin may work out its tiling from the scale that the
    // ground has at that moment.
    _positioner->Refresh();
    view->Refresh();
    for (auto& prop : props) prop->Refresh();
  }

 protected:
  void OnInit() override {
    view->Init();
    cameraFollower.Init();
    main->Init();
    for (auto& [id, positioner] : positioners) positioner->Init();
    Engine::Screen::Get().Resized.Subscribe(Token(), [this] { Refresh(); });  // after the camera
    // Props are found in the tree, not listed in the fields. Each is initialised before it joins
    // the list that Refresh and OnReset go through.
    for (auto* prop : propsRoot->All<Prop::IProcessor>()) {
      prop->Init();
      props.push_back(*prop);
    }
  }
  void OnReset() override {
    for (auto& prop : props) prop->main->HideImmediately();
    cameraFollower.Reset();
  }

 private:
  ListedDictionary<int, PresetInfo> presets;
  ListedDictionary<int, Ref<Positioner::IProcessor>> positioners;
  Ref<SceneObject> propsRoot;
  FIELDS(presets, positioners, propsRoot, view, main, cameraFollower)

  int _presetId = -1;
  Ref<Positioner::IProcessor> _positioner;
};
static const NamedComponent<Processor> background("Background");

}  // namespace Default

}  // namespace Background

namespace Loader::Default {

class Processor final : public LoaderProcessorBase<IProcessor> {
 protected:
  void OnLoadImmediately(int environment) override {
    // The fallback below takes the first entry, so there must be one. With the entries 3 to 7 and
    // 5 to 9, environment 5 gets preset 9, and environment 4, which is not listed, gets preset 7.
    if (presets.empty()) return;
    auto* preset = presets.Find(environment);
    background->SetPreset(preset ? *preset : presets[0].second);
    background->main->Show();
  }
  // No step has to be waited for, so the token stays unused and a load can't be cancelled halfway.
  Task<> OnAsyncLoad(int environment, AsyncTokenEXT) override {
    OnLoadImmediately(environment);
    co_return;
  }
  void OnUnloadImmediately() override {
    background->main->Hide();
    background->Reset();
    picture->Reset();
  }
  Task<> OnAsyncUnload(AsyncTokenEXT) override {
    OnUnloadImmediately();
    co_return;
  }

 private:
  Ref<Background::IProcessor> background;
  Ref<Picture::IProcessor> picture;
  ListedDictionary<int, int> presets;  // the background of each environment; the first serves all others
  FIELDS(background, picture, presets)
};
static const NamedComponent<Processor> loader("EnvironmentLoader");

}  // namespace Loader::Default

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 protected:
  void OnInit() override {
    background->Init();
    picture->Init();
    loader->Init();
  }
  void OnReset() override { background->Reset(); }

 private:
  FIELDS(background, picture, loader)
};
static const NamedComponent<Processor> environment("Environment");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::Environment
