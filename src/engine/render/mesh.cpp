/*
 * Fills triangle meshes and measures them: vertices and indices are added freely, then `Changed`
 * raises the version and computes the bounds, which `Clear` leaves as they were.
 */
#include "engine/render/mesh.h"

#include <algorithm>

namespace Engine {

std::uint32_t PackColor(const Color& color) {
  auto part = [](float value) {
    return static_cast<std::uint32_t>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f);
  };
  // Red lands in the lowest byte: (1, 0.5, 0, 1) gives 0xff0080ff.
  return part(color.r) | part(color.g) << 8 | part(color.b) << 16 | part(color.a) << 24;
}

void Mesh::Clear() {
  vertices.clear();
  indices.clear();
  slots.clear();
  forms.clear();
}

void Mesh::JoinGrid(int columns, int first) {
  auto count = static_cast<int>(std::min(vertices.size(), MostVertices));  // a line without end is cut
  // Six vertices in rows of 3 give two cells, from corners 0 and 1: the last corner of a row
  // starts none, and a cell needs its far corner to exist.
  for (int corner = first; corner + columns + 1 < count; ++corner) {
    if ((corner - first) % columns == columns - 1) continue;
    for (int step : {0, 1, columns, columns, 1, columns + 1})
      indices.push_back(static_cast<std::uint16_t>(corner + step));
  }
}

void Mesh::AddQuad(const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
  auto first = static_cast<int>(vertices.size());
  vertices.insert(vertices.end(), {a, b, c, d});
  for (int corner : {0, 1, 2, 2, 1, 3}) indices.push_back(static_cast<std::uint16_t>(first + corner));
}

void Mesh::Changed() {
  ++_version;
  if (vertices.empty()) {
    _bounds = {};
    return;
  }
  Vector3 low = vertices[0].position, high = low;
  for (auto& vertex : vertices) {
    low = glm::min(low, vertex.position);
    high = glm::max(high, vertex.position);
  }
  // Each form widens the bounds as if it were fully shown.
  for (auto& form : forms)
    for (auto& position : form.positions) low = glm::min(low, position), high = glm::max(high, position);
  _bounds = {(low + high) * 0.5f, (high - low) * 0.5f};
}

}  // namespace Engine
