#pragma once

#include "engine/render/render_world.h"
#include "engine/ui/rectangle.h"

namespace Engine {

NAMED_ENUM(CanvasPlace,   //
           OverAll,       // drawn last; in its world, one unit is one pixel of the screen
           BeforeCamera,  // fills the view of its camera at `distance`: nearer things cover it
           World          // stands where its object stands, as large as its rectangle
)

/// The root of a tree of UI elements. They lie in its x-y plane and are drawn in the order of the tree, so
/// the last is on top. `reference` always fits on the screen: on a longer screen the canvas is higher, on a
/// wider one wider.
///
/// A text that stands in the world is a small canvas of its own, on the same object as the `Label`.
class Canvas final : public Component, public Overlay {
 public:
  CanvasPlace place = CanvasPlace::OverAll;
  Vector2 reference{1080, 1920};
  OptionalRef<Camera> camera;  // without one, the first live camera
  float distance = 10;
  int order = 0;  // among canvases: higher ones cover lower ones

  /// Pixels of the screen to one unit of the canvas.
  float ScaleFactor() const { return _scaleFactor; }
  Rectangle& Rect() const { return Object().Get<Rectangle>(); }

  /// A point of its world on the screen, in pixels.
  Vector2 ToScreen(const Vector3& worldPoint) const;
  /// What a finger on the screen points at, in its world.
  Ray RayThrough(const Vector2& screenPoint) const;
  /// The place at which the finger points, in the space of an element of this canvas. False when its plane is
  /// seen from its edge.
  bool ToLocal(const Rectangle& element, const Vector2& screenPoint, Vector2& local) const;

  /// Fits to the screen and to its camera. The frame does it before touches and before drawing.
  void Refresh();

  /// The one that an element stands on.
  static Canvas& Of(const SceneObject& object) { return object.Nearest<Canvas>(); }
  /// All live ones, the topmost last.
  static const std::vector<Canvas*>& AllLive();

 private:
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);
  void OnEnable() override;
  void OnDisable() override;

  const Camera& Viewer() const;
  void Paint(Painter& painter) override;
  int Order() const override { return order; }
  std::optional<Vector3> PlaceInWorld() const override;
  bool HidesWorld() const override;

  float _scaleFactor = 1;
};

/// Fades and switches all below it at once.
class CanvasGroup final : public Component {
 public:
  float alpha = 1;
  bool takesTouches = true;  // if off, touches go through to elements below
  FIELDS(alpha, takesTouches)

 private:
  friend class Curtain;
  friend class UiPainter;
  void OnEnable() override { _isAwaited = true; }
  bool _isAwaited = true;  // not seen since it was switched on
};

/// Stands at a picture that fills the whole screen: where nothing shines through it, what lies behind needn't be drawn.
class Curtain final : public Component {
 public:
  bool IsShut() const;

 private:
  void OnEnable() override;
  void OnDisable() override;
};

/// Shows only what lies inside its rectangle, of all below it; touches outside go through. Its corners may be
/// round.
class Mask final : public Component {
 public:
  float radius = 0;
  FIELDS(radius)
};

}  // namespace Engine
