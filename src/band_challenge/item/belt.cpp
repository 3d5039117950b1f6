#include "band_challenge/item/belt.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Vadirivu::RubberChallenge {

Pose Mix(const Pose& from, const Pose& to, float t) {
  return {glm::mix(from.Position, to.Position, t), glm::slerp(from.Rotation, to.Rotation, t),
          glm::mix(from.Scale, to.Scale, t)};
}

using Edges = std::vector<std::pair<std::uint16_t, std::uint16_t>>;

/// Each once, though two triangles share it.
static Edges EdgesOf(const Engine::Mesh& mesh) {
  Edges edges;
  for (std::size_t i = 0; i < mesh.indices.size(); ++i)
    edges.push_back(std::minmax({mesh.indices[i], mesh.indices[i % 3 == 2 ? i - 2 : i + 1]}));
  std::ranges::sort(edges);
  edges.erase(std::ranges::unique(edges).begin(), edges.end());
  return edges;
}

/// How far the thing reaches in the plane of a band: where its edges cross the plane.
static void Measure(const Edges& edges, const std::vector<Vector3>& corners, const Vector3& middle,
                    const Quaternion& turn, Vector3& center, Vector3& half) {
  Vector3 low(1e9f), high(-1e9f);
  auto back = glm::inverse(turn);
  auto up = turn * Vector3(0, 1, 0);
  std::vector<float> heights;  // over the plane: only few triangles cross it
  heights.reserve(corners.size());
  for (auto& corner : corners) heights.push_back(glm::dot(corner - middle, up));
  for (auto [a, b] : edges) {
    if ((heights[a] < 0) == (heights[b] < 0)) continue;
    auto crossing =
        back * (glm::mix(corners[a], corners[b], heights[a] / (heights[a] - heights[b])) - middle);
    low = glm::min(low, crossing), high = glm::max(high, crossing);
  }
  if (low.x > high.x) low = high = Vector3(0);
  center = middle + turn * ((low + high) / 2.f);
  half = (high - low) / 2.f;
}

/// The first ones lie at the waist, later ones farther up and down, each a little askew. Where some lie
/// already, the next one lies on top.
std::vector<RubberData> PlaceBands(const Engine::Mesh& mesh, const Belt& belt) {
  std::vector<Vector3> plain;
  for (auto& vertex : mesh.vertices) plain.push_back(vertex.position);
  auto edges = EdgesOf(mesh);
  auto& squeezed = mesh.forms.empty() ? plain : mesh.forms[0].positions;

  constexpr int steps = 200;
  std::array<float, steps> heap{};  // how high bands lie on each other, from below up
  std::vector<RubberData> places;
  for (int i = 0; i < belt.count; ++i) {
    auto spread = [i](float step) { return 2 * std::fmod(0.5f + step * static_cast<float>(i), 1.f) - 1; };
    float along =
        spread(0.618f) * std::lerp(0.45f, 1.f, static_cast<float>(i) / static_cast<float>(belt.count));
    auto turn =
        Engine::FromEuler({spread(0.414f) * belt.tilt, spread(0.732f) * 180, spread(0.236f) * belt.tilt});

    auto place = static_cast<int>((along + 1) / 2 * (steps - 1));
    int reach = static_cast<int>(belt.thickness / belt.width * steps / 8) + 1;
    auto from = heap.begin() + std::max(place - reach, 0),
         to = heap.begin() + std::min(place + reach, steps - 1);
    float below = *std::max_element(from, to);
    std::fill(from, to, below + belt.thickness * 0.4f);

    auto pose = [&](const std::vector<Vector3>& corners, float height) {
      Pose pose;
      Measure(edges, corners, {0, height, 0}, turn, pose.Position, pose.Scale);
      pose.Rotation = turn;
      pose.Scale = (pose.Scale + below + belt.thickness * 0.25f) / belt.bandRadius;
      pose.Scale.y = (pose.Scale.x + pose.Scale.z) / 2;
      return pose;
    };
    places.push_back({pose(plain, belt.height + along * belt.width),
                      pose(squeezed, belt.height + along * belt.width * 0.9f)});
  }
  return places;
}

}  // namespace Vadirivu::RubberChallenge
