/*
 * Works out the material of one band and sets it on the renderers of all its bodies. The getters
 * add a Property as a Layer to Look, where the highest one that is on wins for its id. Setting or
 * switching a layer writes straight into the band's own copy, seen or not; Refresh() builds that
 * copy afresh and decides whether it or the skin is shown. A skin has to be set before Refresh(),
 * which dereferences it.
 */
#include "engine/render/material.h"

#include "engine/render/renderer.h"
#include "puzzle/band/view/view.h"

// A band has one look, whichever of its bodies is seen. As long as nothing lies over it, that is the very
// material of its skin, which it shares with all bands of that skin. Otherwise it has a copy of its own, with
// the winners written into it.
namespace Vadirivu::VodavaVozazu::Rubber::View::Material::Default {

using Engine::Shared;

// The last argument is a null pointer that only picks the overload, as a return type alone can't.
static Color Read(const Engine::Material& material, int id, const Color*) {
  return material.GetColor(id);
}
static float Read(const Engine::Material& material, int id, const float*) {
  return material.GetFloat(id);
}
static Vector4 Read(const Engine::Material& material, int id, const Vector4*) {
  return material.GetVector(id);
}
static std::vector<Vector4> Read(const Engine::Material& material, int id, const std::vector<Vector4>*) {
  auto values = material.GetArray(id);
  return {values.begin(), values.end()};
}
static void Write(Engine::Material& material, int id, const Color& value) {
  material.SetColor(id, value);
}
static void Write(Engine::Material& material, int id, float value) {
  material.SetFloat(id, value);
}
static void Write(Engine::Material& material, int id, const Vector4& value) {
  material.SetVector(id, value);
}
static void Write(Engine::Material& material, int id, const std::vector<Vector4>& values) {
  material.SetArray(id, values);
}

/// What lies over one property.
class Layer {
 public:
  Layer(int id, int priority) : id(id), priority(priority) {}
  virtual ~Layer() = default;
  virtual void Apply(Engine::Material& material) const = 0;
  const int id, priority;
  bool isOn = true;
};

/// The skin and what lies over it.
struct Look {
  const int colorId = Engine::PropertyId("_Color");
  mutable ColorValue color;  // the skin's, with the shade that a level lays over the band
  Shared<Engine::Material> skin, own{Engine::Material()};
  std::vector<std::unique_ptr<Layer>> layers;  // those with the highest priority first

  // Relies on the sorting: the first hit is the highest. With priorities 5 (off), 3 and 1 on one
  // id, it finds 3.
  const Layer* FindTop(int id) const {
    auto top = std::ranges::find_if(layers, [=](auto& layer) { return layer->isOn && layer->id == id; });
    return top == layers.end() ? nullptr : top->get();
  }
  // With no layer on, nothing is written, and the copy keeps the last value until Refresh() fills
  // it from the skin.
  void ApplyTop(int id) const {
    if (auto* top = FindTop(id)) top->Apply(*own);
  }
};

template <class T>
class Property final : public IProperty<T>, public Layer {
 public:
  Property(int id, int priority, const Look& look) : Layer(id, priority), _look(look) {}

  /// Seen at once, if it is the highest: so it can be animated.
  void SetValue(const T& value) override {
    this->_value = value;
    if (isOn) _look.ApplyTop(id);
  }
  // The highest may hold another type under the same id. Then the cast gives null, as it does when
  // none is on, and the initial value is returned.
  T RealValue() const override {
    auto* top = dynamic_cast<const Property*>(_look.FindTop(id));
    return top ? top->Value() : InitialValue();
  }
  /// What the band goes back to.
  T InitialValue() const override {
    // The main colour is taken with the level's shade, which the skin's material doesn't have.
    if constexpr (std::is_same_v<T, Color>)
      if (id == _look.colorId) return _look.color.ModifiedValue();
    return Read(*_look.skin, id, static_cast<T*>(nullptr));
  }
  bool IsActive() const override { return isOn; }
  void Activate() override { Switch(true); }
  void Deactivate() override { Switch(false); }
  void Apply(Engine::Material& material) const override { Write(material, id, this->Value()); }

 private:
  // Writes on a real change only. With priorities 2 and 1 both on, switching off 2 puts the value
  // of 1 into the copy.
  void Switch(bool isNowOn) {
    if (std::exchange(isOn, isNowOn) != isNowOn) _look.ApplyTop(id);
  }
  const Look& _look;
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  Transform& Root() const override { return *root; }
  ColorValue& MainColor() const override { return _look.color; }

  void SetKey(RubberViewType type) override {
    _type = type;
    ShowBody();
  }
  // The skin goes in first, as SkinColor() reads it. When the colour reports a change, the
  // subscription made in OnInit() calls Refresh().
  void SetSkin(const Shared<Engine::Material>& skin) override {
    _look.skin = skin;
    _look.color.SetValue(SkinColor());
  }

  IProperty<Color>& GetColor(std::string_view name, int priority) override {
    return Add<Color>(name, priority);
  }
  IProperty<float>& GetFloat(std::string_view name, int priority) override {
    return Add<float>(name, priority);
  }
  IProperty<Vector4>& GetVector(std::string_view name, int priority) override {
    return Add<Vector4>(name, priority);
  }
  IProperty<std::vector<Vector4>>& GetVectorArray(std::string_view name, int priority) override {
    return Add<std::vector<Vector4>>(name, priority);
  }

  void Refresh() override {
    auto shown = _look.skin;
    auto& color = _look.color.ModifiedValue();
    if (color != SkinColor() || std::ranges::any_of(_look.layers, &Layer::isOn)) {
      // The copy first takes all values of the skin, so nothing stays of layers that have gone
      // off. The colour comes before the layers, so that a layer on `_Color` can win over it.
      shown = _look.own;
      *shown = *_look.skin;
      shown->SetColor(_look.colorId, color);
      for (auto& layer : _look.layers)
        if (_look.FindTop(layer->id) == layer.get()) layer->Apply(*shown);
    }
    for (auto* renderer : _renderers)
      if (!(renderer->SharedMaterial() == shown)) renderer->SetSharedMaterial(shown);
  }

 private:
  Ref<Transform> root;
  ListedDictionary<RubberViewType, Ref<SceneObject>> bodies;  // two may be the same
  FIELDS(root, bodies)

  bool GetBaseActiveState() const override { return true; }
  void OnInit() override {
    for (auto& [type, body] : bodies)
      std::ranges::copy(body->All<Engine::Renderer>(), std::back_inserter(_renderers));
    _look.color.Changed.Subscribe(Token(), [this](auto&...) { Refresh(); });
  }
  void OnActivate() override { ShowBody(); }
  void OnDeactivate() override { ShowBody(); }
  void OnReset() override { ResetActiveState(); }

  Color SkinColor() const { return _look.skin->GetColor(_look.colorId); }
  // Bodies are compared, not types: one that stands under two types would otherwise be switched
  // off and on again. A type that isn't listed leaves all bodies off.
  void ShowBody() {
    auto* shown = bodies.Find(_type);
    for (auto& [type, body] : bodies)
      if (!shown || !(*shown == body)) body->SetActive(false);
    if (shown) (*shown)->SetActive(IsActive());
  }

  // Goes in before the first layer of lower priority: 4 into 5, 3, 3 gives 5, 4, 3, 3. Among
  // equals the older one stays on top. The list moves only pointers, so references handed out
  // earlier stay valid.
  template <class T>
  IProperty<T>& Add(std::string_view name, int priority) {
    auto property = std::make_unique<Property<T>>(Engine::PropertyId(name), priority, _look);
    auto& added = *property;
    auto below = std::ranges::find_if(_look.layers, [=](auto& layer) { return layer->priority < priority; });
    _look.layers.insert(below, std::move(property));
    return added;
  }

  RubberViewType _type = RubberViewType::Optimised;
  Look _look;
  std::vector<Engine::Renderer*> _renderers;
};

static const NamedComponent<Processor> material("Rubber.View.Material");

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Material::Default
