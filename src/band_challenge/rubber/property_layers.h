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
    bool IsActive() const { return _isActive; }
    void SetActive(bool isActive) {
      if (std::exchange(_isActive, isActive) != isActive) _layers.Refresh();
    }

   protected:
    friend class PropertyLayers;
    LayerBase(PropertyLayers& layers, int property, int priority)
        : _layers(layers), _property(property), _priority(priority) {}
    virtual void Write(Engine::Material& material) const = 0;

    PropertyLayers& _layers;
    int _property, _priority;
    bool _isActive = false;
  };

  template <class T>
  class Layer final : public LayerBase {
   public:
    const T& Value() const { return _value; }
    /// Switches it on, too.
    void Set(const T& value) {
      _value = value, _isActive = true;
      _layers.Apply();
    }

   private:
    friend class PropertyLayers;
    using LayerBase::LayerBase;
    void Write(Engine::Material& material) const override {
      if constexpr (std::same_as<T, float>) material.SetFloat(_property, _value);
      if constexpr (std::same_as<T, Engine::Color>) material.SetColor(_property, _value);
      if constexpr (std::same_as<T, Engine::Vector4>) material.SetVector(_property, _value);
      if constexpr (std::same_as<T, Engine::Shared<Engine::Texture>>) material.SetTexture(_property, _value);
    }
    T _value{};
  };

  /// Whoever owns the `Ref`, owns these layers. It may be tied later.
  explicit PropertyLayers(const Ref<Engine::MeshRenderer>& renderer) : _renderer(renderer) {}

  /// It lies there, switched off, as long as these layers.
  template <class T>
  Layer<T>& Add(const char* property, int priority) {
    auto next = std::ranges::find_if(_layers, [=](auto& other) { return other->_priority < priority; });
    auto* layer = new Layer<T>(*this, Engine::PropertyId(property), priority);
    _layers.emplace(next, layer);
    return *layer;
  }

  /// Call it after the thing has got another material.
  void Refresh();

 private:
  void Apply();

  const Ref<Engine::MeshRenderer>& _renderer;
  std::list<std::unique_ptr<LayerBase>> _layers;  // the highest priority first
};

}  // namespace Vadirivu::RubberChallenge
