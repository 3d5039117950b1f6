/*
 * Joins the parts of a target and shows its skin. The target sets up its parts, hands itself to
 * the input and turns parts off on reset; its bounds take in the rail while that is active. The
 * view keeps one skin object at a time and shows it only while the view itself is active.
 */
#include "puzzle/board/target/target.h"

#include "services/progress/game_data.h"

namespace Vadirivu::VodavaVozazu::HittableTarget {

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int GetID() const override { return _id; }
  void SetID(int id) override { _id = id; }
  Vector3 Position() const override { return root->Position(); }
  void SetPosition(const Vector3& position) override { root->SetPosition(position); }

  /// Includes all of its track.
  Engine::Bounds Bounds() const override {
    constexpr Vector3 half{0, 0.6f, 0.6f};
    Engine::Bounds bounds{Position(), half};
    if (!path->IsActive()) return bounds;
    auto road = path->Bounds();
    // The rail's bounds cover only its axis, so the target's half size is added: a rail reaching 2
    // from its middle grows to 2.6.
    road.extents += half;
    bounds.Encapsulate(view->Position());
    bounds.Encapsulate(road);
    return bounds;
  }

 private:
  FIELDS(root, input, path, view, animator, collider)

  void OnInit() override {
    view->Init();
    path->Init();
    collider->Init();
    animator->Init();
    // The input holds a reference to this target, and a generated id that is separate from _id.
    input->Init({*this, GameData::GenerateID()});
  }
  void OnReset() override {
    path->Deactivate();
    view->Deactivate();
    input->Deactivate();
    view->Reset();
    animator->Reset();
    collider->Reset();
  }

  int _id = -1;
};

static const NamedComponent<Processor> target("HittableTarget");

}  // namespace Default

namespace View::Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int SkinID() const override { return _skinId; }
  void SetSkin(int skinId) override {
    // Stores the new id and compares the old one, so setting the same skin twice does nothing.
    if (std::exchange(_skinId, skinId) == skinId) return;
    _current->SetActive(false);
    auto* found = skins.Find(static_cast<SkinType>(skinId));
    // An id without a skin leaves none current, yet SkinID still returns that id.
    _current = found ? *found : Ref<SceneObject>();
    _current->SetActive(IsActive());
  }
  Vector3 Position() const override { return viewRoot->Position(); }
  void SetPosition(const Vector3& position) override { viewRoot->SetPosition(position); }

 private:
  ListedDictionary<SkinType, Ref<SceneObject>> skins;
  Ref<Transform> viewRoot;
  FIELDS(skins, viewRoot)

  void OnActivate() override { _current->SetActive(true); }
  void OnDeactivate() override { _current->SetActive(false); }
  void OnReset() override { SetSkin(-1); }

  Ref<SceneObject> _current;
  int _skinId = -1;
};

static const NamedComponent<Processor> view("HittableTarget.View");

}  // namespace View::Default
}  // namespace Vadirivu::VodavaVozazu::HittableTarget
