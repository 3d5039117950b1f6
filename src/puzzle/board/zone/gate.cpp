/*
 * Turns a band that hits a gate into several, or takes bands away. On a hit the gate works out a
 * value from its operation and number, throws out that many rings for show if it is above 0, and
 * then collects the band with the value. The view keeps its skins by operation. A reset clears the
 * view's skin but not the gate's operation and number, so the operation has to be set again after
 * it.
 */
#include "puzzle/board/zone/gate.h"

#include "puzzle/band/rubber.h"
#include "puzzle/board/zone/zone_base.h"
#include "services/sound/sounds.h"
#include "ui/views/text_component.h"

namespace Vadirivu::VodavaVozazu::Gate {

int GetRubbersTranslateValue(const IProcessor& gate, int count) {
  // With number 2, one band gives 1 + 2 = 3 for Plus and 1 - 2 - 1 = -2 for Minus. The extra 1 is
  // the band that flew in, so for one band Minus gives exactly the negative number.
  return gate.MathOperation() == MathOperation::Plus ? count + gate.ChangerNumber()
                                                     : count - gate.ChangerNumber() - 1;
}

namespace Default {

struct Settings {
  float DroppedRubberScale = 0.7f;
  Vector2 RubberDropForceRange{30, 45};
  Template<Rubber::IProcessor> rubberTemplate;
  FIELDS(DroppedRubberScale, RubberDropForceRange, rubberTemplate)
};

class Processor final : public Zone::ZoneBase<IProcessor> {
 public:
  Quaternion Rotation() const override { return root->Rotation(); }
  void SetRotation(const Quaternion& rotation) override { root->SetRotation(rotation); }
  Vector2 Size() const override { return _size; }
  void SetSize(const Vector2& size) override { _size = size; }
  Engine::Bounds Bounds() const override {
    return mover->GetWaypointsBounds({{0, Position().y, Position().z}});
  }

  ::MathOperation MathOperation() const override { return _operation; }
  void SetMathOperation(::MathOperation operation) override {
    _operation = operation;
    // The view starts without a skin, so even Plus, the default, has to be set once to be seen.
    view->SetSkin(static_cast<int>(operation));
  }
  int ChangerNumber() const override { return _number; }
  void SetChangerNumber(int number) override {
    _number = number;
    view->SetNumber(number);
  }

 private:
  Asset<Settings> settings;
  Ref<Transform> SpawnPoint;
  std::vector<Ref<Transform>> RubberDropPoints;  // below it
  FIELDS_OF(ZoneBase, settings, SpawnPoint, RubberDropPoints)

  void OnRubberCollectableCollided(Rubber::ICollectable& rubber, Engine::Body& body) override {
    animator->attention->Play(Vector3(0));
    int value = GetRubbersTranslateValue(*this, 1);
    Sound::PlaySound(value > 0 ? SoundType::RubberCollideGatePositive : SoundType::RubberCollideGateNegative);
    // The thrown rings copy the band's look, so they are made while it is still as it came, before
    // Collect.
    if (value > 0) ThrowOut(value, rubber, body.Object().transform.Position());
    rubber.Collect(value > 0 ? Rubber::CollectID::GatePlus : Rubber::CollectID::GateMinus, value);
  }

  /// From where the ring came in to the other side.
  void ThrowOut(int count, const Rubber::ICollectable& like, const Vector3& from) {
    if (RubberDropPoints.empty()) return;
    SpawnPoint->SetPosition({SpawnPoint->Position().x, from.y, from.z});
    // Above is measured along the gate's own up, and a ring exactly level counts as from below.
    // The half turn of SpawnPoint sends the rings out on the other side.
    bool isFromAbove = glm::dot(from - root->Position(), root->Up()) > 0;
    SpawnPoint->SetLocalEuler({0, 0, isFromAbove ? 0.f : 180.f});
    auto start = SpawnPoint->Position();
    for (int i = 0; i < count; ++i) {
      // The drop points are read after SpawnPoint was moved and turned. Five rings on three points
      // take points 0, 1, 2, 0, 1, each with its own random force.
      auto way = RubberDropPoints[static_cast<std::size_t>(i) % RubberDropPoints.size()]->Position() - start;
      auto& range = settings->RubberDropForceRange;
      Drop(like, start, Engine::Normalized(way) * Random::Get().Float(range.x, range.y));
    }
  }

  /// Only for show. It is a sibling of the gate, which may travel, and ends with it at the latest.
  void Drop(const Rubber::ICollectable& like, const Vector3& from, const Vector3& force) {
    auto& rubber = settings->rubberTemplate.Clone(*Object().Parent());
    rubber.Init();
    auto& view = *rubber.view;
    view.material->Root().SetLocalScale(settings->DroppedRubberScale);
    view.SetPosition(from);
    view.SetCollection(static_cast<Tornquil::Shop::CollectionType>(like.CollectionID()));
    view.collection->Set(like.SkinID());
    view.highlight->Activate();
    view.material->Activate();
    view.material->Refresh();
    // Both the end of the push and a reset call this, so it checks whether the ring is still
    // there.
    auto end = [dropped = Ref(rubber)] {
      if (dropped) dropped->Object().Destroy();
    };
    rubber.animator->pusher->OnComplete.Subscribe(TokenUntilReset(), end);
    TokenUntilReset().OnCancel(end);
    rubber.animator->pusher->Play(force);
  }

  ::MathOperation _operation = ::MathOperation::Plus;
  int _number = 0;
  Vector2 _size{1};
};

static const NamedComponent<Processor> gate("Gate");

}  // namespace Default

namespace View {

/// The look of one operation, with its number.
namespace Skin {

class IProcessor : public IActivatableProcessor<> {
 public:
  virtual void SetNumber(int) {}
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
  void SetNumber(int number) override {
    text->SetNumber(number);
    // The world angle is set only along with a number, so turn the gate before setting its number.
    text->Object().transform.SetEuler({0, 90, 0});  // upright, however the gate is turned
  }
  void OnActivate() override { root->SetActive(true); }
  void OnDeactivate() override { root->SetActive(false); }

  Ref<SceneObject> root;
  Ref<UITextComponent> text;
  FIELDS(root, text)
};

static const NamedComponent<Processor> skin("Gate.Skin");

}  // namespace Skin

class Processor final : public Zone::SkinsView<IProcessor, MathOperation, Skin::IProcessor> {
  void SetNumber(int number) override {
    // Every skin gets the number, so operation and number may be set in either order.
    for (auto& [operation, skin] : skins) skin->SetNumber(number);
  }
};

static const NamedComponent<Processor> view("Gate.View");

}  // namespace View
}  // namespace Vadirivu::VodavaVozazu::Gate
