#pragma once

#include "engine/render/live.h"
#include "engine/scene/template.h"

namespace Engine {

/// Looks along its object's forward axis. Screen points are pixels from the lower left corner, viewport
/// points run from 0 to 1; the z of both is the distance in front of the camera, below 0 behind it.
class Camera : public Component {
 public:
  float fieldOfView = 60;  // vertical, in degrees
  float nearPlane = 0.3f, farPlane = 1000;
  bool isOrthographic = false;
  float orthographicSize = 5;  // half the height that it sees
  /// How far the middle of the picture lies off the viewing axis, in widths and heights of the picture. A
  /// board that is seen from below its middle with a shift upwards stays a true rectangle.
  Vector2 shift{0};
  Color background{0, 0, 0, 1};
  float order = 0;          // cameras draw on top of each other, the lowest first
  bool clearsColor = true;  // or else it draws over the other cameras' pictures
  int layers = ~(1 << 5);   // bits of the layers that it sees: all but that of the UI

  /// The one through which the game is seen and touched: the live one with the lowest order.
  static Camera& Main();

  Matrix ToView() const;      // from the world; the camera looks along -z there, as the graphics card has it
  Matrix Projection() const;  // of `ToView` on to -1 to 1
  Matrix ToScreenSpace() const { return Projection() * ToView(); }

  Vector3 WorldToViewport(const Vector3& point) const;
  Vector3 ViewportToWorld(const Vector3& point) const;
  Vector3 WorldToScreen(const Vector3& point) const;
  Vector3 ScreenToWorld(const Vector3& point) const;
  /// Both only divide by or multiply with the size of the screen, so they serve for differences too.
  static Vector3 ScreenToViewport(const Vector3& point);
  static Vector3 ViewportToScreen(const Vector3& point);
  /// From the near plane on.
  Ray ViewportRay(const Vector2& point) const;
  Ray ScreenRay(const Vector2& point) const;

  FIELDS(fieldOfView, nearPlane, farPlane, isOrthographic, orthographicSize, shift, background, order,
         clearsColor, layers)

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

/// One lamp lights a scene, from behind its object along the forward axis. Its shadows fall softly on the
/// ground, a plane, and on all that stands on it.
class Light : public Component {
 public:
  Color color;
  float shadowStrength = 1;
  Vector3 groundNormal{-1, 0, 0}, groundPoint{0};

  /// The first live one, or else the lamp over a board: up on the left and well in front.
  static const Light& Main();
  Vector3 Direction() const;  // in which it shines

  FIELDS(color, shadowStrength, groundNormal, groundPoint)

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Engine
