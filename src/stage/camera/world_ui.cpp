#include "engine/platform/screen.h"
#include "stage/camera/camera.h"

// Flat pictures that fill the view in place of the environment. Each hangs before the camera under a root
// that is as large as the view, so its own size is 1.

namespace Vadirivu::Sprocklet::Camera::WorldUI {

namespace LevelBG::Default {

struct Skin {
  int id = 0;
  Ref<SceneObject> root;
  FIELDS(id, root)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool HasSkinVariant(int id) const override { return std::ranges::count(skins, id, &Skin::id) > 0; }
  void Show(int id) override {
    for (auto& skin : skins) skin.root->SetActive(false);
    auto found = std::ranges::find(skins, id, &Skin::id);
    if (found != skins.end()) found->root->SetActive(true);
    root->SetActive(true);
  }
  void Hide() override { root->SetActive(false); }

 private:
  Ref<SceneObject> root;
  std::vector<Skin> skins;
  FIELDS(root, skins)
};

static const NamedComponent<Processor> background("LevelBackground");

}  // namespace LevelBG::Default

namespace UiBG::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  void Show(UiBackgroundType type) override {
    staticRoot->SetActive(type == UiBackgroundType::Static);
    dynamicRoot->SetActive(type == UiBackgroundType::Dynamic);
    root->SetActive(true);
  }
  void Hide() override { root->SetActive(false); }

 private:
  Ref<SceneObject> root, staticRoot, dynamicRoot;
  FIELDS(root, staticRoot, dynamicRoot)
};

static const NamedComponent<Processor> background("UiBackground");

}  // namespace UiBG::Default

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  void AdjustWorldCanvasToCamera(float distance) override {
    _distance = distance;
    Adjust();
    RunTick(Phase::PostLateUpdate);
  }

 protected:
  void OnInit() override {
    levelBG->Init();
    uiBG->Init();
  }
  void OnTick(float) override { Adjust(); }

 private:
  /// What the camera sees there changes with the window and on the way to another picture.
  void Adjust() {
    float height = 2 * _distance * std::tan(glm::radians(camera->fieldOfView) / 2);
    Vector2 size(height * Engine::Screen::Get().Aspect(), height);
    for (auto& root : roots) {
      root->SetLocalScale({size, 1});
      root->SetLocalPosition({camera->shift * size, _distance});
      root->SetLocalRotation({1, 0, 0, 0});
    }
  }

  Ref<Engine::Camera> camera;
  std::vector<Ref<Transform>> roots;
  FIELDS(camera, roots, levelBG, uiBG)

  float _distance = 0;
};

static const NamedComponent<Processor> worldUI("WorldUI");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::Camera::WorldUI
