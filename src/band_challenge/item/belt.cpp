#include "band_challenge/item/belt.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Vadirivu::RubberChallenge {

Pose Mix(const Pose& from, const Pose& to, float t) {
  return {glm::mix(from.Position, to.Position, t), glm::slerp(from.Rotation, to.Rotation, t),
          glm::mix(from.Scale, to.Scale, t)};
}

/// How far the thing reaches in the plane of a band: where its edges cross the plane.
static void Measure(const std::vector<std::uint16_t>& triangles, const std::vector<Vector3>& corners,
                    const Vector3& middle, const Quaternion& turn, Vector3& center, Vector3& half) {
  Vector3 low(1e9f), high(-1e9f);
  auto back = glm::inverse(turn);
  auto up = turn * Vector3(0, 1, 0);
  std::vector<float> heights;  // over the plane: only few triangles cross it
  heights.reserve(corners.size());
  for (auto& corner : corners) heights.push_back(glm::dot(corner - middle, up));
  for (std::size_t i = 0; i < triangles.size(); ++i) {
    auto a = triangles[i], b = triangles[i % 3 == 2 ? i - 2 : i + 1];
    if ((heights[a] < 0) == (heights[b] < 0)) continue;
    auto crossing =
        back * (glm::mix(corners[a], corners[b], heights[a] / (heights[a] - heights[b])) - middle);
    low = glm::min(low, crossing), high = glm::max(high, crossing);
  }
  if (low.x > high.x) low = high = Vector3(0);
  center = middle + turn * ((low + high) / 2.f);
  half = (high - low) / 2.f;
}

/// From -1 to 1, far from the last ones.
static float Spread(int index, float step) {
  return 2 * std::fmod(0.5f + step * static_cast<float>(index), 1.f) - 1;
}

/// The first ones lie at the waist, later ones farther up and down, each a little askew. Where some lie
/// already, the next one lies on top.
BandPlaces::BandPlaces(const Engine::Mesh& mesh, const Belt& belt) : _mesh(mesh), _belt(belt) {
  for (auto& vertex : mesh.vertices) _corners.push_back(vertex.position);
  constexpr int steps = 200;
  std::array<float, steps> heap{};  // how high bands lie on each other, from below up
  for (int i = 0; i < belt.count; ++i) {
    float along =
        Spread(i, 0.618f) * std::lerp(0.45f, 1.f, static_cast<float>(i) / static_cast<float>(belt.count));
    auto place = static_cast<int>((along + 1) / 2 * (steps - 1));
    int reach = static_cast<int>(belt.thickness / belt.width * steps / 8) + 1;
    auto from = heap.begin() + std::max(place - reach, 0),
         to = heap.begin() + std::min(place + reach, steps - 1);
    float below = *std::max_element(from, to);
    std::fill(from, to, below + belt.thickness * 0.4f);
    _places.push_back({along, below});
  }
}

const RubberData& BandPlaces::At(int index) {
  static const RubberData missing;
  if (_places.empty()) return missing;
  index = std::clamp(index, 0, static_cast<int>(_places.size()) - 1);
  auto& [along, below, measured] = _places[static_cast<std::size_t>(index)];
  if (measured) return *measured;
  auto turn = Engine::FromEuler(
      {Spread(index, 0.414f) * _belt.tilt, Spread(index, 0.732f) * 180, Spread(index, 0.236f) * _belt.tilt});
  auto pose = [&, below = below](const std::vector<Vector3>& corners, float height) {
    Pose pose;
    Measure(_mesh.indices, corners, {0, height, 0}, turn, pose.Position, pose.Scale);
    pose.Rotation = turn;
    pose.Scale = (pose.Scale + below + _belt.thickness * 0.25f) / _belt.bandRadius;
    pose.Scale.y = (pose.Scale.x + pose.Scale.z) / 2;
    return pose;
  };
  auto& squeezed = _mesh.forms.empty() ? _corners : _mesh.forms[0].positions;
  return measured.emplace(pose(_corners, _belt.height + along * _belt.width),
                          pose(squeezed, _belt.height + along * _belt.width * 0.9f));
}

}  // namespace Vadirivu::RubberChallenge
