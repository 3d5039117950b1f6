#pragma once

#include "puzzle/band/path.h"
#include "puzzle/band/view/values.h"
#include "services/progress/shop_items.h"
#include "services/variants/choice.h"

namespace Engine {
class Material;
class Spline;
template <class T>
class Shared;
}  // namespace Engine

namespace Vadirivu::Tornquil::Shop {
struct VarnShopItem;
}  // namespace Vadirivu::Tornquil::Shop

// How a band looks.
namespace Vadirivu::VodavaVozazu::Rubber::View {

using Engine::Color, Engine::Vector4;
using Tornquil::Shop::CollectionType;

NAMED_ENUM(RubberViewType,  //
           Optimised,       // at rest round its pins
           Default,         // as it trembles
           Torus            // a ring, off its pins
)

class IProcessor;
struct InData {
  Ref<Path::IProcessor> path;  // a band in a shop window has none
};
struct PartInData {
  IProcessor& view;
};

/// The band's outline as it is drawn: arcs round its pins, straight stretches between them.
namespace Spline {

struct SplinePoint {
  Vector3 position{0}, normal{0};
};

/// A straight stretch, from where the band leaves one point to where it reaches the next.
struct SplineLine {
  SplinePoint left, right;
  int leftID = -1, rightID = -1;
};

class IProcessor : public IModuleProcessor<PartInData> {
 public:
  /// Of a band of two points about its long axis, in degrees.
  virtual float TiltAngle() const { return 0; }
  virtual void SetTiltAngle(float) {}
  virtual float Length() const { return 0; }
  /// As of the last refresh: line i leads from active point i of the path to the next one.
  virtual std::span<const SplineLine> Lines() const { return {}; }
  /// Which fraction of the length lies nearest to the position.
  virtual float Project(const Vector3& /*position*/) const { return 0; }
  virtual void Refresh() {}
};

}  // namespace Spline

/// The bodies of a band: a smooth tube or a chain of pieces on its pins, a ring off them.
namespace Mesh {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  /// Which the body follows: that of the current view type.
  virtual void SetSplineObject(Engine::Spline&) {}
  virtual void SetSkin(const Tornquil::Shop::VarnShopItem&) {}
  /// A smooth tube, or a chain of meshes.
  virtual Tornquil::Shop::RubberMeshType Type() const { return Tornquil::Shop::RubberMeshType::Tube; }
};
}  // namespace Mesh

namespace Material {

/// A value that replaces one property of the band's look for a while. The active one with the highest
/// priority is seen; without any, the band's own value is.
template <class T>
class IProperty {
 public:
  explicit IProperty(const T& value = {}) : _value(value) {}
  IProperty(const IProperty&) = delete;
  virtual ~IProperty() = default;

  const T& Value() const { return _value; }
  virtual void SetValue(const T& value) { _value = value; }
  virtual T RealValue() const { return {}; }     // that shows now
  virtual T InitialValue() const { return {}; }  // the band's own

  virtual bool IsActive() const { return false; }
  virtual void Activate() {}
  virtual void Deactivate() {}

 protected:
  T _value;
};

/// Properties have the names that the shaders know: "_Color".
class IProcessor : public IActivatableProcessor<> {
 public:
  /// The node that carries the visible band: move, turn or scale this one to affect the whole band.
  virtual Transform& Root() const { return None<Transform>(); }
  /// Which of its bodies is seen.
  virtual void SetKey(RubberViewType) {}
  /// The band's look without modifiers. Bands of one skin share it.
  virtual void SetSkin(const Engine::Shared<Engine::Material>&) {}
  /// Its main colour, which each skin sets anew. To shade all of them, add a modifier.
  virtual ColorValue& MainColor() const;

  // Each call adds a new, active one, which lasts as long as the look.
  virtual IProperty<Color>& GetColor(std::string_view name, int priority);
  virtual IProperty<float>& GetFloat(std::string_view name, int priority);
  virtual IProperty<Vector4>& GetVector(std::string_view name, int priority);
  virtual IProperty<std::vector<Vector4>>& GetVectorArray(std::string_view name, int priority);

  /// Call this after switching properties on or off.
  virtual void Refresh() {}
};

}  // namespace Material

/// The outline or glow round a band.
namespace Highlight {
class IProcessor : public IActivatableProcessor<PartInData> {
 public:
  virtual float Intensity() const { return 0; }
  virtual float Width() const { return 0; }
  virtual View::Color Color() const { return {}; }
  /// Always applies and tells.
  virtual void Set(float /*intensity*/, float /*width*/, const View::Color&) {}
  void SetIntensity(float intensity) { Set(intensity, Width(), Color()); }
  void SetWidth(float width) { Set(Intensity(), width, Color()); }
  void SetColor(const View::Color& color) { Set(Intensity(), Width(), color); }
  void CopyTo(IProcessor& other) const { other.Set(Intensity(), Width(), Color()); }
  virtual void Refresh() {}
  Signal<float, float, const View::Color&> Changed;
};
}  // namespace Highlight

/// The skins of one colour.
namespace Collection {
class IProcessor : public IActivatableProcessor<PartInData> {
 public:
  virtual int GetID() const { return -1; }  // a `CollectionType`
  virtual int GetSkinID() const { return -1; }
  /// Keeps its skin when there is no such one. Returns the skin that it wears afterwards.
  virtual void Set(int /*skinId*/) {}
  Signal<int> Changed;
};
}  // namespace Collection

namespace Shadow {
NAMED_ENUM(ShadowType, Off, Real, Fake)

class IProcessor : public IActivatableProcessor<PartInData> {
 public:
  virtual int GetID() const { return -1; }  // a `ShadowType`
  virtual void Refresh() {}
};
}  // namespace Shadow

class IProcessor : public IModuleProcessor<InData> {
 public:
  // Setting something that the band lacks, or has already, does nothing and raises no signal.
  virtual void SetCollection(CollectionType) {}
  virtual int SpecialSkinId() const { return -1; }  // a `SpecialCollectionType`
  virtual void SetSpecialSkin(int) {}
  virtual void SetShadow(Shadow::ShadowType) {}
  virtual RubberViewType ViewType() const { return static_cast<RubberViewType>(-1); }
  virtual void SetViewType(RubberViewType) {}
  bool IsViewType(RubberViewType type) const { return ViewType() == type; }
  void SetPosition(const Vector3& position) { material->Root().SetPosition(position); }
  /// Draws all parts anew. When its path changes, the band does so by itself.
  virtual void Refresh() {}

  Ref<Path::IProcessor> path;
  Ref<Mesh::IProcessor> meshGenerator;
  // The current ones: they change with the view type, the colour and the shadow.
  Ref<Spline::IProcessor> spline;
  Ref<Collection::IProcessor> collection;
  Ref<Shadow::IProcessor> shadow;
  Choice<Highlight::IProcessor> highlight;
  Ref<Material::IProcessor> material;  // the outline is drawn with it, too

  Signal<Collection::IProcessor&> CollectionChanged;
  Signal<Shadow::IProcessor&> ShadowChanged;
  Signal<RubberViewType> ViewTypeChanged;
};

}  // namespace Vadirivu::VodavaVozazu::Rubber::View
