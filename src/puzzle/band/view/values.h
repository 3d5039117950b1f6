#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/signal.h"
#include "engine/core/vector.h"

// A value that several modifiers change at once, without knowing of each other:
//
//   ColorValue color;
//   color.SetValue(skin);
//   AddColorModifier glow{{0.2f, 0.2f, 0.2f, 0}};
//   color.AddModifier(glow, 5);      // lower priorities come first
//   glow.Add.r = 0.4f;
//   color.Refresh();                 // what a modifier does has changed
//   color.RemoveModifier(glow);      // before it goes

namespace Engine {
class Texture;
}

namespace Vadirivu {

template <class T>
class IValueModifier {
 public:
  virtual ~IValueModifier() = default;
  virtual T Modify(const T& modifiedValue, const T& initialValue) const = 0;
};

template <class T>
class ValueBase {
 public:
  virtual ~ValueBase() = default;
  /// With the value and the modified one.
  Engine::Signal<const T&, const T&> Changed;

  const T& Value() const { return _value; }
  const T& ModifiedValue() const { return _modifiedValue; }
  void SetValue(const T& value) {
    _value = value;
    RefreshInternal();
  }
  /// Tells nobody.
  void Refresh() {
    _modifiedValue = GetModified(_value);
    OnRefresh();
  }

  bool HasAnyModifier() const { return !_modifiers.empty(); }
  /// Equal priorities keep the order in which they were added. Adding one again changes nothing.
  void AddModifier(const IValueModifier<T>& modifier, int priority) {
    if (std::ranges::count(_modifiers, &modifier, &Entry::modifier)) return;
    auto next = std::ranges::upper_bound(_modifiers, priority, {}, &Entry::priority);
    _modifiers.insert(next, {priority, &modifier});
    OnAddModifier(modifier, priority);
    RefreshInternal();
  }
  void RemoveModifier(const IValueModifier<T>& modifier) {
    std::erase_if(_modifiers, [&](auto& entry) { return entry.modifier == &modifier; });
    OnRemoveModifier(modifier);
    RefreshInternal();
  }

  T GetModified(T value) const {
    const T initial = value;
    for (auto& entry : _modifiers) value = entry.modifier->Modify(value, initial);
    return value;
  }
  /// The copy has the same modifiers. It tells nobody.
  void CopyTo(ValueBase& to) const {
    to._value = _value;
    to._modifiers = _modifiers;
    to.Refresh();
  }
  /// Changes nothing of its own.
  void Reset() { OnReset(); }

 protected:
  virtual void OnReset() {}
  virtual void OnRefresh() {}
  virtual void OnAddModifier(const IValueModifier<T>&, int /*priority*/) {}
  virtual void OnRemoveModifier(const IValueModifier<T>&) {}
  void RefreshInternal() {
    Refresh();
    Changed.Raise(_value, _modifiedValue);
  }

  T _value{};

 private:
  struct Entry {
    int priority;
    const IValueModifier<T>* modifier;
  };
  T _modifiedValue{};
  std::vector<Entry> _modifiers;
};

struct TextureData {
  const Engine::Texture* Texture = nullptr;
  Engine::Vector2 Tiling{0}, Offset{0};
};

using ColorValue = ValueBase<Engine::Color>;
using FloatValue = ValueBase<float>;
using Vector3Value = ValueBase<Engine::Vector3>;

class TextureValue : public ValueBase<TextureData> {
 public:
  void SetTexture(const Engine::Texture* texture) { _value.Texture = texture, RefreshInternal(); }
  void SetTiling(const Engine::Vector2& tiling) { _value.Tiling = tiling, RefreshInternal(); }
  void SetOffset(const Engine::Vector2& offset) { _value.Offset = offset, RefreshInternal(); }
};

// None of them clamps anything, and those of colours act on alpha too.

struct AddColorModifier final : IValueModifier<Engine::Color> {
  explicit AddColorModifier(Engine::Color add = {0, 0, 0, 0}) : Add(add) {}
  Engine::Color Modify(const Engine::Color& m, const Engine::Color&) const override {
    return {m.r + Add.r, m.g + Add.g, m.b + Add.b, m.a + Add.a};
  }
  Engine::Color Add;
};
struct SubColorModifier final : IValueModifier<Engine::Color> {
  explicit SubColorModifier(Engine::Color sub = {0, 0, 0, 0}) : Sub(sub) {}
  Engine::Color Modify(const Engine::Color& m, const Engine::Color&) const override {
    return {m.r - Sub.r, m.g - Sub.g, m.b - Sub.b, m.a - Sub.a};
  }
  Engine::Color Sub;
};
struct MulColorModifier final : IValueModifier<Engine::Color> {
  explicit MulColorModifier(float mul) : Mul(mul) {}
  Engine::Color Modify(const Engine::Color& m, const Engine::Color&) const override {
    return {m.r * Mul, m.g * Mul, m.b * Mul, m.a * Mul};
  }
  float Mul;
};

NAMED_ENUM(FloatOperation, Addition, Subtraction, Multiply, Division, Reminder, Negate)

struct UniversalFloatData {
  float Value = 0;
  FloatOperation Operation = FloatOperation::Addition;
  FIELDS(Value, Operation)
};
/// What can't be divided stays as it is.
struct UniversalFloatModifier final : IValueModifier<float> {
  explicit UniversalFloatModifier(UniversalFloatData data = {}) : Data(data) {}
  float Modify(const float& m, const float&) const override;
  UniversalFloatData Data;
};

struct TilingSetTextureModifier final : IValueModifier<TextureData> {
  explicit TilingSetTextureModifier(Engine::Vector2 tiling = Engine::Vector2(1)) : Tiling(tiling) {}
  TextureData Modify(const TextureData& m, const TextureData&) const override {
    return {m.Texture, Tiling, m.Offset};
  }
  Engine::Vector2 Tiling;
};
struct OffsetSetTextureModifier final : IValueModifier<TextureData> {
  explicit OffsetSetTextureModifier(Engine::Vector2 offset = Engine::Vector2(0)) : Offset(offset) {}
  TextureData Modify(const TextureData& m, const TextureData&) const override {
    return {m.Texture, m.Tiling, Offset};
  }
  Engine::Vector2 Offset;
};

}  // namespace Vadirivu
