#pragma once

#include <list>

#include "engine/render/renderer.h"

namespace Vadirivu::RubberChallenge {

/// Several effects change the same property of one thing's material, and the one with the highest priority is
/// seen. While none is active, the thing shows the material that it shares with others.
///
///   PropertyLayers layers(renderer);
///   auto& glow = layers.Add<float>("_Glow", 5);
///   glow.Set(0.8f);
///   glow.SetActive(false);
class PropertyLayers {
 public:
  class LayerBase {
   public:
    virtual ~LayerBase() = default;
    int GetID() const { return _property; }
    /// Whether the thing's material has this property at all.
    bool IsValid() const { return _layers._renderer->ShownMaterial().Has(_property); }
    bool IsActive() const { return _isActive; }
    void SetActive(bool isActive);
    /// Takes it away for good: nobody may use it any more.
    void Dispose();
    Signal<> Changed;  // while it is active

   protected:
    friend class PropertyLayers;
    LayerBase(PropertyLayers& layers, int property, int priority)
        : _layers(layers), _property(property), _priority(priority) {}
    virtual void Write(Engine::Material& material) const = 0;
    /// Its value is another one.
    void Change();

    PropertyLayers& _layers;
    int _property, _priority;
    bool _isActive = true;
  };

  template <class T>
  class Layer final : public LayerBase {
   public:
    /// Of a texture.
    Vector2 Tiling{1}, Offset{0};

    const T& Value() const { return _value; }
    /// Seen as soon as it's active.
    void Set(const T& value) {
      _value = value;
      if (_isActive) Change();
    }
    /// What is seen now, and what the shared material has.
    T RealValue() const { return Read(_layers._renderer->ShownMaterial()); }
    T InitialValue() const { return Read(*_layers._renderer->SharedMaterial()); }
    /// Of the highest layer of this kind, active or not.
    T NextValue() const {
      for (auto& layer : _layers._layers)
        if (auto* other = dynamic_cast<Layer*>(&*layer); other && other->_property == _property)
          return other->_value;
      return InitialValue();
    }

   private:
    friend class PropertyLayers;
    using LayerBase::LayerBase;
    static constexpr bool isTexture = std::same_as<T, Engine::Shared<Engine::Texture>>;

    void Write(Engine::Material& material) const override {
      if constexpr (std::same_as<T, float>) material.SetFloat(_property, _value);
      if constexpr (std::same_as<T, Engine::Color>) material.SetColor(_property, _value);
      if constexpr (std::same_as<T, Engine::Vector4>) material.SetVector(_property, _value);
      if constexpr (isTexture) {
        material.SetTexture(_property, _value);
        material.SetTextureScale(_property, Tiling);
        material.SetTextureOffset(_property, Offset);
      }
    }
    T Read(const Engine::Material& material) const {
      if constexpr (std::same_as<T, float>) return material.GetFloat(_property);
      if constexpr (std::same_as<T, Engine::Color>) return material.GetColor(_property);
      if constexpr (std::same_as<T, Engine::Vector4>) return material.GetVector(_property);
      if constexpr (isTexture) return material.GetTexture(_property);
    }
    T _value{};
  };

  /// Whoever owns the `Ref`, owns these layers. It may be tied later.
  explicit PropertyLayers(const Ref<Engine::MeshRenderer>& renderer) : _renderer(renderer) {}

  /// It is active, and seen from its first change on. It lies there as long as these layers.
  template <class T>
  Layer<T>& Add(const char* property, int priority) {
    auto next = std::ranges::find_if(_layers, [=](auto& other) { return other->_priority < priority; });
    auto* layer = new Layer<T>(*this, Engine::PropertyId(property), priority);
    _layers.emplace(next, layer);
    return *layer;
  }
  bool AnyActiveProperty() const;

  /// Call it after the thing has got another material.
  void Refresh();

  Signal<int> PropertyChanged;  // another value of it is seen
  Signal<int> PropertyCleared;  // no layer changes it any more

 private:
  const LayerBase* Top(int property) const;
  void Apply();
  void Leave(int property);

  const Ref<Engine::MeshRenderer>& _renderer;
  std::list<std::unique_ptr<LayerBase>> _layers;  // the highest priority first
};

}  // namespace Vadirivu::RubberChallenge
