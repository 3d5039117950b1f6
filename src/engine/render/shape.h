#pragma once

#include "engine/render/mesh.h"

namespace Engine {

NAMED_ENUM(
    Primitive,  //
    Box,        // `size`, with round edges
    Ball,       // `radius`, stretched by `scale`
    Lathe,      // `points` turned round the y axis, from below up: distance from the axis, height, rounding
    Ring,       // `radius` to the middle of a tube `thickness` thick, flat before the viewer
    Tube,       // `thickness` thick, a smooth line through `points`
    Extrusion,  // `path` or `points`, `size.z` deep
    Sheet,      // a flat rectangle of `size`, flat before the viewer
    Mesh        // another shape
)

/// A piece of a shape. The viewer looks along the forward axis, as at a sprite.
struct ShapePart {
  Primitive shape = Primitive::Box;
  Vector3 size{1};
  float radius = 0.5f, thickness = 0.2f;
  float rounding = 0;  // of a box's edges; of an extrusion's, which lie round its `points`
  int sides = 24;      // of a whole turn; the edges of a box with 8 are only cut off
  std::vector<Vector3> points;
  std::string path;  // of an SVG, or a whole SVG file; fitted into `size`
  bool isClosed = false;
  Shared<Engine::Mesh> mesh;

  Vector3 position{0}, rotation{0}, scale{1};
  Color color;
  int slot = 0;  // the material that it shows

  // Copies, each moved and turned on from the one before.
  int copies = 1;
  Vector3 move{0}, turn{0};

  FIELDS(shape, size, radius, thickness, rounding, sides, points, path, isClosed, mesh, position, rotation,
         scale, color, slot, copies, move, turn)
};

/// A waist: what lies near a height is drawn to the y axis, the rest makes room for it.
struct Pinch {
  float height = 0, width = 1;   // it fades over `width`, up and down
  float depth = 0;               // 0.4: at the waist only 0.6 of the thickness is left
  float bulge = 0, stretch = 0;  // how much thicker the rest gets, and how much taller all of it
  FIELDS(height, width, depth, bulge, stretch)
};

/// Another form of a shape: its own parts pinched, or other parts with as many corners each.
struct ShapeForm {
  std::vector<ShapePart> parts;
  Pinch pinch;
  FIELDS(parts, pinch)
};

/// `{ "parts": [{ "shape": "Ball", "radius": 0.3 }, { "shape": "Box", "position": [0, -0.5, 0], "rounding":
/// 0.1 }] }`
void BuildShape(const std::vector<ShapePart>& parts, Mesh& mesh);

}  // namespace Engine
