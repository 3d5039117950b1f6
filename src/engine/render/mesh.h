#pragma once

#include <cstdint>

#include "engine/assets/shared.h"
#include "engine/core/vector.h"
#include "engine/render/gpu_resource.h"

namespace Engine {

struct Vertex {
  Vector3 position;
  Vector3 normal{0};  // the UI keeps other numbers here
  Vector2 uv{0};
  std::uint32_t color = 0xffffffff;  // see `PackColor`
};
/// As a vertex carries it: not multiplied by its alpha.
std::uint32_t PackColor(const Color& color);

/// Triangles. Code that changes them often keeps the mesh and fills it anew: its buffers are reused.
///
/// Data composes one of shapes, see `shape.h`.
class Mesh {
 public:
  std::vector<Vertex> vertices;
  std::vector<std::uint16_t> indices;
  /// Where the second, third... material begins in `indices`. Usually there is but one.
  std::vector<int> slots;
  /// The same corners in other places: a squeezed melon, a stretched band. A renderer mixes them in by its
  /// weights.
  struct Form {
    std::vector<Vector3> positions, normals;
  };
  std::vector<Form> forms;

  static constexpr std::size_t MostVertices = 0x10000;

  Mesh() = default;
  Mesh(Mesh&&) = default;
  Mesh& operator=(Mesh&&) = default;

  void Clear();
  /// Joins a grid of vertices, `columns` to a row, that were added row by row from `first` on.
  void JoinGrid(int columns, int first = 0);
  /// Two triangles between four vertices: lower left, lower right, upper left, upper right.
  void AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d);
  /// After each change, once it is whole.
  void Changed();

  const Engine::Bounds& Bounds() const { return _bounds; }
  int Version() const { return _version; }
  bool HasForms() const { return !forms.empty(); }
  int SlotCount() const { return static_cast<int>(slots.size()) + 1; }

  static std::shared_ptr<Mesh> FromData(DataReader& reader);

 private:
  friend class Graphics;
  Engine::Bounds _bounds;
  int _version = 0;
  mutable GpuCopy _gpu;
};

}  // namespace Engine
