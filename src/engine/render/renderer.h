#pragma once

#include "engine/core/curve.h"
#include "engine/render/gradient.h"
#include "engine/render/live.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/template.h"

namespace Engine {

class Camera;

NAMED_ENUM(ShadowMode, Off, On, TwoSided, Only)

/// The box around a box that stands askew.
Bounds WorldBoundsOf(const Bounds& local, const Matrix& toWorld);

/// Something that is seen. Each material slot shows a shared material, or a copy of it that only this
/// renderer has.
class Renderer : public Component {
 public:
  /// A slot that nobody filled shows the last one before it.
  const Shared<Material>& SharedMaterial(int slot = 0) const;
  const std::vector<Shared<Material>>& SharedMaterials() const { return _materials; }
  /// Both drop the copies.
  void SetSharedMaterial(const Shared<Material>& material, int slot = 0);
  void SetSharedMaterials(std::vector<Shared<Material>> materials);
  /// A copy of its own, made on the first call: to change one band and not all.
  Material& OwnMaterial(int slot = 0);
  /// What is drawn: its own copy, the shared one, or a plain one when it has none.
  const Material& ShownMaterial(int slot = 0) const;

  ShadowMode shadows = ShadowMode::On;
  bool receivesShadows = true;
  float patternRepeats = 1;  // of all textures along u: a long band has more stripes than a short one
  int order = 0;  // of see-through things: higher ones are drawn later, equal ones from the back to the front

  /// In the world, as it was drawn last or would be now.
  virtual Bounds WorldBounds() const;

  void VisitFields(FieldVisitor& visitor);

 protected:
  friend class RenderWorld;
  /// Brings its mesh up to date. Only called when a picture is made, so invisible things cost nothing.
  virtual void Prepare(const Camera& /*camera*/) {}
  virtual const Mesh* DrawnMesh() const { return nullptr; }
  virtual Matrix DrawnMatrix() const;
  virtual const Texture* DrawnTexture() const { return nullptr; }  // in place of the material's `_MainTex`
  virtual const char* PlainShader() const { return "sprite"; }
  virtual std::span<const float> DrawnWeights() const { return {}; }  // of the mesh's forms, from 0 to 1

  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<Shared<Material>> _materials, _copies;
};

/// Shows a mesh where its object stands.
class MeshRenderer : public Renderer {
 public:
  MeshRenderer();
  ~MeshRenderer() override;

  const Shared<Mesh>& GetMesh() const { return _mesh; }
  void SetMesh(const Shared<Mesh>& mesh) { _mesh = mesh; }
  /// How much of each other form of the mesh is mixed in, from 0 to 1.
  std::vector<float> weights;
  Bounds WorldBounds() const override;

  void VisitFields(FieldVisitor& visitor);

 protected:
  const Mesh* DrawnMesh() const override { return _mesh ? &*_mesh : nullptr; }
  const char* PlainShader() const override { return "toon"; }
  std::span<const float> DrawnWeights() const override { return weights; }

 private:
  Shared<Mesh> _mesh;
};

/// A flat picture in the world. It lies in the plane of its object's right and up axes.
class SpriteRenderer : public Renderer {
 public:
  const Shared<Texture>& GetSprite() const { return _sprite; }
  void SetSprite(const Shared<Texture>& sprite);
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color);
  /// The size at which it is drawn. By default that of the picture.
  Vector2 GetSize() const;
  void SetSize(const Vector2& size);
  Bounds WorldBounds() const override;

  void VisitFields(FieldVisitor& visitor);

 protected:
  void Prepare(const Camera& camera) override;
  const Mesh* DrawnMesh() const override { return _sprite ? &_quad : nullptr; }
  const Texture* DrawnTexture() const override { return &*_sprite; }

 private:
  Shared<Texture> _sprite;
  Color _color;
  Vector2 _size{0};  // 0: that of the picture
  float _pixelsPerUnit = 100;
  Vector4 _border{0};  // left, bottom, right, top, in pixels of the picture: these parts don't stretch
  Vector2 _pivot{0.5f, 0.5f};
  Mesh _quad;
  bool _isStale = true;
};

/// A ribbon behind a moving object, which fades after `time` seconds.
class TrailRenderer : public Renderer {
 public:
  float time = 0.5f;
  float width = 0.2f;
  Curve widthAlong;  // from the object back to the end
  Gradient colors;
  float minStep = 0.05f;  // shorter moves add no point
  bool isEmitting = true;

  void Clear();

  void VisitFields(FieldVisitor& visitor);

 protected:
  friend void AdvanceEffects();
  void Record(double now);
  void Prepare(const Camera& camera) override;
  const Mesh* DrawnMesh() const override { return &_ribbon; }
  Matrix DrawnMatrix() const override { return Matrix(1); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Step {
    Vector3 position;
    double time;
  };
  std::vector<Step> _steps;
  Mesh _ribbon;
};

}  // namespace Engine
