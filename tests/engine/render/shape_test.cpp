/*
 * Builds meshes, outlines and splines and holds them against sizes, areas and lengths that can be
 * worked out by hand. Parts go through BuildShape or a DataReader into a Mesh, whose triangles a
 * shared helper then checks for their winding, as it does for the tube made from spline samples.
 * Outlines are read, wound the right way and cut into triangles whose areas must add up.
 */
#include "engine/render/shape.h"

#include "engine/render/outline.h"
#include "engine/render/spline.h"

namespace Engine {

/// Seen from outside, corners run counterclockwise; in a left-handed world their cross product points inward.
static void ExpectToFaceOutward(const Mesh& mesh, const std::string& name) {
  // Without this an empty mesh would pass, as the loop finds nothing wrong in it. A failed ASSERT
  // leaves just this helper, not the calling test.
  ASSERT_FALSE(mesh.indices.empty()) << name;
  int wrong = 0;
  for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
    auto &a = mesh.vertices[mesh.indices[i]], &b = mesh.vertices[mesh.indices[i + 1]],
         &c = mesh.vertices[mesh.indices[i + 2]];
    auto face = glm::cross(b.position - a.position, c.position - a.position);
    // Triangles of next to no area are passed over, since their cross product has no direction to
    // rely on. The sum of normals needs no normalising, as the sign alone counts.
    if (glm::length(face) > 1e-7f && glm::dot(face, a.normal + b.normal + c.normal) > 0) ++wrong;
  }
  EXPECT_EQ(wrong, 0) << name << " has " << mesh.indices.size() / 3 << " triangles";
}

static Vector3 SizeOf(const Mesh& mesh) {
  return mesh.Bounds().extents * 2.f;
}

TEST(Shape, FacesOutwardAndFillsItsSize) {
  struct {
    const char* name;
    ShapePart part;
    // The outer size to expect. The ring is 2 * (1 + 0.5 / 2) = 2.5 wide, the tube's thickness
    // adds 0.25 at either end of its length of 2, and a rounding of 0.1 widens the clockwise
    // polygon from 2 by 1 to 2.2 by 1.2. The path is scaled from 10 units to 2, rounding included.
    Vector3 size;
  } cases[] = {
      {"box", {.size = {1, 2, 3}}, {1, 2, 3}},
      {"round box", {.size = {1, 2, 3}, .rounding = 0.2f}, {1, 2, 3}},
      {"ball", {.shape = Primitive::Ball, .radius = 1}, {2, 2, 2}},
      {"lathe", {.shape = Primitive::Lathe, .points = {{1, 0, 0}, {1, 2, 0.2f}, {0, 2, 0}}}, {2, 2, 2}},
      {"ring", {.shape = Primitive::Ring, .radius = 1, .thickness = 0.5f}, {2.5f, 2.5f, 0.5f}},
      {"tube",
       {.shape = Primitive::Tube, .thickness = 0.5f, .points = {{0, 0, 0}, {0, 2, 0}}},
       {0.5f, 2.5f, 0.5f}},
      {"sheet", {.shape = Primitive::Sheet, .size = {2, 3, 1}}, {2, 3, 0}},
      {"polygon",
       {.shape = Primitive::Extrusion, .size = {1, 1, 0.5f}, .points = {{0, 0, 0}, {2, 0, 0.3f}, {2, 1, 0}}},
       {2, 1, 0.5f}},
      {"clockwise polygon",
       {.shape = Primitive::Extrusion,
        .rounding = 0.1f,
        .points = {{0, 0, 0}, {0, 1, 0}, {2, 1, 0}, {2, 0, 0}}},
       {2.2f, 1.2f, 1}},
      {"path with a hole",
       {.shape = Primitive::Extrusion,
        .size = {2, 2, 0.4f},
        .rounding = 0.05f,
        .path = "M0 0 H10 V10 H0 Z M2 2 A3 3 0 0 0 8 8 A3 3 0 0 0 2 2 Z"},
       {2, 2, 0.4f}},
  };
  for (auto& [name, part, size] : cases) {
    Mesh mesh;
    BuildShape({part}, mesh);
    ExpectToFaceOutward(mesh, name);
    EXPECT_LT(glm::distance(SizeOf(mesh), size), 0.06f) << name;
  }
}

TEST(Shape, TellsWhatNoMeshCanBeAndGoesOn) {
  for (auto* wrong : {R"("shape": "Ball", "sides": 0)", R"("slot": 100000000)", R"("copies": 100000)",
                      R"("shape": "Extrusion", "path": "missing.svg")"}) {
    SCOPED_TRACE(wrong);
    auto& data = ParseData(R"([{ "parts": [{}, { )" + std::string(wrong) + " }] }]", "shape.json");
    std::vector<Shared<Mesh>> meshes;
    DataReader reader;
    reader.Read(data, meshes);
    // Mistakes are gathered while reading and thrown here, so the good first part must still have
    // given a mesh by then.
    EXPECT_THROW(reader.Finish(), DataError);
    EXPECT_TRUE(meshes[0]);
  }
}

TEST(Outline, TriangulatesRoundItsHoles) {
  struct Case {
    const char* path;
    float area;
  };
  // Outer area less the holes: 10 * 10 - 6 * 6, then 10 * 20 less two such holes, then 20 * 9 less
  // 7 + 16 + 1 + 1. The small m makes the first path's further pairs steps from the point before.
  for (auto [path, area] :
       {Case{"m0,0 10,0 0,10 -10,0z M2 2 v6 h6 v-6 z", 100 - 36},
        {"M0 0 h10 v20 h-10 z M2 2 v6 h6 v-6 z M2 12 v6 h6 v-6 z", 200 - 72},
        {"M0 0 h20 v9 h-20 z M18 1 v7 h1 v-7 z M1 4 v1 h16 v-1 z M1 1 v1 h1 v-1 z M1 7 v1 h1 v-1 z",
         180 - 25}}) {
    auto outlines = ReadOutlines(path);
    std::vector<Vector2> points;
    for (auto& outline : outlines) {
      // The first outline needs a positive area, the holes a negative one. The comparison holds
      // for a negative first outline and for a hole that isn't negative, and these are turned
      // round.
      if ((Area(outline) < 0) == (&outline == &outlines[0])) std::ranges::reverse(outline);
      points.insert(points.end(), outline.begin(), outline.end());
    }
    auto triangles = Triangulate(outlines);
    float covered = 0;
    for (std::size_t i = 0; i < triangles.size(); i += 3) {
      float part = Area({points[triangles[i]], points[triangles[i + 1]], points[triangles[i + 2]]});
      EXPECT_GE(part, 0);
      covered += part;
    }
    EXPECT_NEAR(covered, area, 1e-3f) << path;
  }
}

TEST(Spline, RunsAtConstantSpeedWhateverItsType) {
  for (auto type : {SplineType::CatmullRom, SplineType::BSpline, SplineType::Linear}) {
    Spline spline;
    spline.SetType(type);
    spline.SetSampleRate(20);
    spline.SetPoints(std::vector<SplinePoint>{
        {.position = {0, 0, 0}}, {.position = {0, 1, 0}}, {.position = {0, 1, 5}}, {.position = {0, 8, 5}}});
    float step = spline.Length() / 20, last = 0;
    for (int i = 1; i <= 20; ++i) {
      auto here = spline.PositionAt(static_cast<float>(i) / 20),
           before = spline.PositionAt(static_cast<float>(i - 1) / 20);
      // In bends the straight distance is shorter than the way along the curve, so there is just
      // an upper limit. For Linear a step is (1 + 5 + 7) / 20 = 0.65.
      EXPECT_LE(glm::distance(here, before), step * 1.001f);
      last = spline.Nearest(here);
      EXPECT_NEAR(last, static_cast<float>(i) / 20, 1e-2f);
    }
  }
}

TEST(Spline, ClosesOnceAndKeepsRoundWithFewSamples) {
  constexpr float handle = 0.5523f;  // makes a quarter of a circle
  std::vector<SplinePoint> points;
  for (Vector3 at : {Vector3(0, 1, 0), Vector3(0, 0, 1), Vector3(0, -1, 0), Vector3(0, 0, -1)}) {
    // A quarter turn towards the next point: (0, 1, 0) gives (0, 0, 1). The handles below are
    // positions, not offsets.
    Vector3 along(0, -at.z, at.y);
    points.push_back(
        {.position = at, .normal = at, .tangent = at - along * handle, .tangent2 = at + along * handle});
  }
  for (bool repeatsFirst : {false, true}) {
    // The second pass gives the start twice, which must not make the closed spline any longer.
    if (repeatsFirst) points.push_back(points[0]);
    Spline spline;
    spline.SetType(SplineType::Bezier);
    spline.SetClosed(true);
    spline.SetOptimised(true);
    spline.SetPoints(points);
    EXPECT_NEAR(spline.Length(), 6.283f, 0.03f);
    EXPECT_LT(spline.Samples().size(), 40u);
    EXPECT_EQ(spline.Samples().front().position, spline.Samples().back().position);
    Mesh tube;
    BuildTube(spline.Samples(), 0.2f, 8, false, tube);
    ExpectToFaceOutward(tube, "closed tube");
  }
}

TEST(Spline, WithoutPointsIsNowhereButSafe) {
  Spline spline;
  EXPECT_EQ(spline.Length(), 0);
  EXPECT_EQ(spline.PositionAt(0.5f), Vector3(0));
  EXPECT_EQ(spline.Nearest({1, 2, 3}), 0);
  spline.SetPoints(std::vector<SplinePoint>{{.position = {1, 2, 3}}});
  EXPECT_EQ(spline.PositionAt(0.5f), Vector3(1, 2, 3));
}

}  // namespace Engine
