/*
 * Turns descriptions of shapes into triangle meshes. Mesh::FromData reads the parts, and
 * BuildShape makes each as a piece round its own origin, then places its copies in the one mesh,
 * slot by slot. Lathes and balls are profiles that Turn sweeps round the y axis, tubes and rings
 * go through a spline, and extrusions become outlines that are sorted into slabs and holes.
 * AddForm has to come after BuildShape, as it matches its corners to the finished ones by number.
 * A DataError on the way ends as a complaint of the reader.
 */
#include "engine/render/shape.h"

#include <algorithm>
#include <array>
#include <numbers>

#include "engine/render/outline.h"
#include "engine/render/spline.h"

namespace Engine {

namespace {

constexpr float circle = 2 * std::numbers::pi_v<float>;
constexpr int roundSteps = 4;  // of a rounded edge

/// A point of an outline with the direction in which the surface faces there.
struct Edge {
  Vector2 place, normal;
};

// Walking up, (0, 1), gives (1, 0): a lathe's points from below up face away from the axis, and an
// outline has to run counterclockwise to face outward.
Vector2 Across(const Vector2& direction) {
  return {direction.y, -direction.x};  // to the right of who walks along
}

/// The corners of a line, each rounded as its z says. A sharp one comes twice, as each side has its own
/// direction.
std::vector<Edge> RoundCorners(std::span<const Vector3> corners) {
  // Needs at least two corners, which both callers see to. The first and the last are not rounded,
  // whatever their z.
  std::vector<Edge> line;
  auto side = [&](std::size_t i) {
    return Across(Normalized(Vector2(corners[i + 1]) - Vector2(corners[i])));
  };
  line.push_back({corners[0], side(0)});
  for (std::size_t i = 1; i + 1 < corners.size(); ++i) {
    Vector2 here = corners[i], before = corners[i - 1], after = corners[i + 1];
    auto from = side(i - 1), to = side(i);
    float rounding = std::min({corners[i].z, glm::distance(here, before), glm::distance(here, after)});
    if (rounding <= 0) {
      line.insert(line.end(), {{here, from}, {here, to}});
      continue;
    }
    // The bend is a quadratic curve pulled towards the corner. With the corner at (0, 0),
    // neighbours to the left and above and a rounding of 0.4, it runs from (-0.4, 0) through
    // (-0.1, 0.1) to (0, 0.4).
    auto start = here + rounding * Normalized(before - here),
         end = here + rounding * Normalized(after - here);
    int steps = std::max(roundSteps, static_cast<int>(20 * rounding));  // a wide bend would show its corners
    for (int k = 0; k <= steps; ++k) {
      float t = static_cast<float>(k) / static_cast<float>(steps);
      line.push_back(
          {glm::mix(glm::mix(start, here, t), glm::mix(here, end, t), t), Normalized(glm::mix(from, to, t))});
    }
  }
  line.push_back({corners.back(), side(corners.size() - 2)});
  return line;
}

void Turn(std::span<const Edge> profile, int sides, Mesh& mesh) {
  for (std::size_t k = 0; k < profile.size(); ++k)
    for (int i = 0; i <= sides; ++i) {
      // The last column repeats the first: i % sides gives it exactly the same place, but its u is
      // 1 and not 0, so a texture doesn't run backwards in the last strip. 24 sides make 25
      // corners a row.
      float angle = circle * static_cast<float>(i % sides) / static_cast<float>(sides);
      Vector3 outward(std::cos(angle), 0, std::sin(angle)), up(0, 1, 0);
      auto& [place, normal] = profile[k];
      mesh.vertices.push_back({place.x * outward + place.y * up,
                               normal.x * outward + normal.y * up,
                               {static_cast<float>(i) / static_cast<float>(sides),
                                static_cast<float>(k) / static_cast<float>(profile.size() - 1)}});
    }
  mesh.JoinGrid(sides + 1);
}

void AddLathe(const ShapePart& part, Mesh& mesh) {
  if (part.points.size() > 1) Turn(RoundCorners(part.points), part.sides, mesh);
}

void AddBall(const ShapePart& part, Mesh& mesh) {
  // The rows span only half a turn, so half as many keep the steps even: 24 sides give 12 rows, 15
  // degrees each way.
  int rows = std::max(part.sides / 2, 2);
  std::vector<Edge> profile;
  for (int i = 0; i <= rows; ++i) {
    float angle = circle / 2 * static_cast<float>(i) / static_cast<float>(rows);
    Vector2 normal(std::sin(angle), -std::cos(angle));
    profile.push_back({normal * part.radius, normal});
  }
  Turn(profile, part.sides, mesh);
}

/// Each side of the box reaches half round its edges, where it meets its neighbours.
void AddBox(const ShapePart& part, Mesh& mesh) {
  auto half = part.size / 2.f;
  // More than the smallest half would turn the inner box, round which the edges are laid, inside
  // out.
  float round = std::min({part.rounding, half.x, half.y, half.z});
  struct Step {
    float end, slope;
  };
  std::vector<Step> steps;
  // Each side bends only up to 45 degrees, where its neighbour takes over. 24 sides give 2 bends,
  // 8 give 1.
  int bends = round > 0 ? std::clamp(part.sides / 4, 2, roundSteps) / 2 : 0;
  for (float end : {-1.f, 1.f})
    for (int k = 0; k <= bends; ++k) {
      float t = bends ? static_cast<float>(k) / static_cast<float>(bends) : 0;
      // The slope is the tangent of the angle by which the normal leans. 2 bends give -1, -0.414,
      // 0 and 0, 0.414, 1, with the flat part between the two zeros. Without rounding the last
      // factor makes both slopes 0, and four corners with the side's own normal are left.
      steps.push_back({end, std::tan(circle / 8 * (end < 0 ? t - 1 : t)) * (round > 0 ? 1.f : 0.f)});
    }
  for (int axis = 0; axis < 3; ++axis)
    for (float way : {-1.f, 1.f}) {
      Vector3 facing(0), u(0), v(0);
      // u changes its sign with the side and v doesn't, so the three keep the same handedness on
      // all six sides and one swap below suits them all.
      facing[axis] = way, u[(axis + 1) % 3] = way, v[(axis + 2) % 3] = 1;
      auto first = static_cast<int>(mesh.vertices.size());
      for (auto& [vEnd, vSlope] : steps)
        for (auto& [uEnd, uSlope] : steps) {
          auto normal = glm::normalize(facing + u * uSlope + v * vSlope);
          // This is a corner of the box shrunk by the rounding; going out from it along the normal
          // gives the round edge. At a slope of 1 the neighbour comes to the same point, so no gap
          // opens.
          auto corner = (facing + u * uEnd + v * vEnd) * (half - round);
          mesh.vertices.push_back({corner + normal * round, normal, {uEnd / 2 + 0.5f, 0.5f - vEnd / 2}});
        }
      // Seen from outside, u has to run to the right when v runs up.
      auto firstIndex = mesh.indices.size();
      mesh.JoinGrid(static_cast<int>(steps.size()), first);
      // Only the triangles of this side: swapping earlier ones again would turn them back.
      for (auto i = firstIndex; i < mesh.indices.size(); i += 3)
        std::swap(mesh.indices[i], mesh.indices[i + 1]);
    }
}

void AddLine(const ShapePart& part, std::span<const SplinePoint> points, bool isClosed, Mesh& mesh) {
  Spline spline;
  spline.SetPoints(points);
  spline.SetClosed(isClosed);
  spline.SetSampleRate(std::max(part.sides / 4, 2));
  Mesh tube;
  BuildTube(spline.Samples(), part.thickness / 2, std::max(part.sides / 2, 6), !isClosed, tube);
  std::swap(mesh, tube);
}

void AddTube(const ShapePart& part, Mesh& mesh) {
  std::vector<SplinePoint> points;
  for (auto& position : part.points) points.push_back({.position = position, .normal = {0, 0, -1}});
  AddLine(part, points, part.isClosed, mesh);
}

void AddRing(const ShapePart& part, Mesh& mesh) {
  std::vector<SplinePoint> points;
  // The circle is given as eight points 45 degrees apart, and the closed spline fills in the rest.
  for (int i = 0; i < 8; ++i) {
    float angle = circle * static_cast<float>(i) / 8;
    Vector3 outward(std::cos(angle), std::sin(angle), 0);
    points.push_back({.position = outward * part.radius, .normal = outward});
  }
  AddLine(part, points, true, mesh);
}

void AddSheet(const ShapePart& part, Mesh& mesh) {
  auto corner = [&](float x, float y) {
    return Vertex{Vector3(x - 0.5f, y - 0.5f, 0) * part.size, {0, 0, -1}, {x, 1 - y}};
  };
  mesh.AddQuad(corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1));
}

std::vector<Outline> OutlinesOf(const ShapePart& part) {
  std::vector<Outline> outlines;
  if (part.path.empty()) {
    auto corners = part.points;
    if (corners.size() < 3) return {};
    // The line that is rounded begins and ends in the middle of a side.
    corners.push_back(corners.front());
    // RoundCorners leaves the ends alone, so each given point must lie between them. a, b, c
    // become m, a, b, c, m, with m halfway between c and a.
    corners.insert(corners.begin(), (part.points.back() + part.points.front()) / 2.f);
    corners.back() = corners.front();
    auto& outline = outlines.emplace_back();
    // Sharp corners come twice, and a side without length has no direction for AddSlab, so close
    // points are merged. The last point is dropped as it equals the first.
    for (auto& edge : RoundCorners(corners))
      if (outline.empty() || glm::distance(outline.back(), edge.place) > 1e-4f) outline.push_back(edge.place);
    outline.pop_back();
  } else {
    outlines = ReadOutlines(part.path.ends_with(".svg") ? ReadAsset(part.path) : part.path);
    Vector2 low(std::numeric_limits<float>::max()), high = -low;
    for (auto& outline : outlines)
      for (auto& point : outline) low = glm::min(low, point), high = glm::max(high, point);
    // AddSlab lays the rounding outside the outline, so it is taken off first. The smaller factor
    // keeps the proportions: a drawing of 200 by 100 in a size of 2 by 2 with a rounding of 0.1 is
    // scaled by 1.8 / 200 = 0.009 to 1.8 by 0.9.
    auto fit = (Vector2(part.size) - 2 * part.rounding) / glm::max(high - low, Vector2(1e-6f));
    for (auto& outline : outlines)
      for (auto& point : outline) point = (point - (low + high) / 2.f) * std::min(fit.x, fit.y);
  }
  return outlines;
}

/// In front and behind it is flat. A round edge lies around that: to draw the flat part in would fold small
/// corners.
void AddSlab(std::vector<Outline> outlines, const ShapePart& part, Mesh& mesh) {
  constexpr float sharp = 0.5f;  // radians: from there on, a corner is an edge
  float half = part.size.z / 2, round = std::min(part.rounding, half);
  std::vector<Edge> rim;  // how far outside it lies, its depth, and which way it faces: outward, forward
  for (int end : {1, -1})
    for (int k = 0; k <= (round > 0 ? roundSteps : 0); ++k) {
      // The rim starts at one flat end, swings out to the side and back in to the other end. With
      // a depth of 1 and a rounding of 0.1 it goes from depth 0.5, 0 outside, to depth 0.4, 0.1
      // outside, and then mirrored.
      float t = static_cast<float>(k) / roundSteps, angle = circle / 4 * (end > 0 ? 1 - t : t);
      Vector2 normal(std::cos(angle), static_cast<float>(end) * std::sin(angle));
      if (round <= 0) normal = {1, 0};
      rim.push_back(
          {{round * normal.x, static_cast<float>(end) * (half - round) + round * normal.y}, normal});
    }

  for (auto& outline : outlines) {
    auto count = outline.size();
    struct Column {
      Vector2 place, outward, normal;
    };
    std::vector<Column> columns;
    for (std::size_t i = 0; i < count; ++i) {
      auto& here = outline[i];
      auto from = Across(Normalized(here - outline[(i + count - 1) % count]));
      auto to = Across(Normalized(outline[(i + 1) % count] - here));
      auto between = Normalized(from + to);
      // A corner has to move further than its sides for these to move by the rounding: 1 / 0.707 =
      // 1.414 times at a right angle. The floor of 0.3 keeps sharp points from shooting far out.
      auto outward = between / std::max(glm::dot(between, from), 0.3f);
      // A turn of more than about 29 degrees gets one column for each side, so light breaks there;
      // a gentler one shares a normal and looks round.
      if (std::acos(std::clamp(glm::dot(from, to), -1.f, 1.f)) > sharp) {
        columns.insert(columns.end(), {{here, outward, from}, {here, outward, to}});
      } else {
        columns.push_back({here, outward, between});
      }
    }
    columns.push_back(columns.front());
    auto first = static_cast<int>(mesh.vertices.size());
    for (auto& [away, normal] : rim)
      for (std::size_t i = 0; i < columns.size(); ++i) {
        auto& column = columns[i];
        mesh.vertices.push_back(
            {{column.place + column.outward * away.x, away.y},
             {column.normal * normal.x, normal.y},
             {static_cast<float>(i) / static_cast<float>(columns.size() - 1), away.y / part.size.z + 0.5f}});
      }
    mesh.JoinGrid(static_cast<int>(columns.size()), first);
  }
  // The triangles number the points through all outlines in a row, so the loops below have to add
  // them in the same order.
  auto triangles = Triangulate(outlines);
  for (float end : {-1.f, 1.f}) {
    auto first = mesh.vertices.size();
    for (auto& outline : outlines)
      for (auto& point : outline)
        mesh.vertices.push_back({{point, end * half}, {0, 0, end}, point / Vector2(part.size) + 0.5f});
    // The ends face opposite ways, so one takes its triangles in reverse.
    for (std::size_t i = 0; i < triangles.size(); i += 3)
      for (std::size_t k : {0, end < 0 ? 1 : 2, end < 0 ? 2 : 1})
        mesh.indices.push_back(static_cast<std::uint16_t>(first + triangles[i + k]));
  }
}

/// Lines that run round nothing are slabs of their own; those inside another one are its holes.
void AddExtrusion(const ShapePart& part, Mesh& mesh) {
  auto outlines = OutlinesOf(part);
  auto size = [](auto& outline) { return std::abs(Area(outline)); };
  // Largest first, so that a line is already a slab when the lines inside it look for one.
  std::ranges::sort(outlines, std::greater(), size);
  auto isInside = [](const Vector2& point, const Outline& outline) {
    bool isIn = false;
    for (std::size_t i = 0, k = outline.size() - 1; i < outline.size(); k = i++) {
      auto &a = outline[i], &b = outline[k];
      // Each side that a ray to the right crosses flips the answer. A level side fails the first
      // test, so the division never meets b.y - a.y = 0.
      if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
        isIn = !isIn;
    }
    return isIn;
  };
  std::vector<std::vector<Outline>> slabs;
  for (auto& outline : outlines) {
    auto around = std::ranges::find_if(slabs, [&](auto& slab) { return isInside(outline[0], slab[0]); });
    bool isHole = around != slabs.end();
    // AddSlab moves points to the right of the way they run, so a hole has to run opposite to an
    // outer line.
    if ((Area(outline) < 0) != isHole) std::ranges::reverse(outline);
    isHole ? around->push_back(outline) : slabs.push_back({outline});
  }
  for (auto& slab : slabs) AddSlab(slab, part, mesh);
}

}  // namespace

void BuildShape(const std::vector<ShapePart>& parts, Mesh& mesh) {
  mesh.Clear();
  int slots = 1;
  for (auto& part : parts) slots = std::max(slots, part.slot + 1);
  for (int slot = 0; slot < slots; ++slot) {
    // Notes where each slot after the first begins. One without parts gets its entry too: with
    // parts in 0 and 2 only, both entries are the same number.
    if (slot > 0) mesh.slots.push_back(static_cast<int>(mesh.indices.size()));
    for (auto& part : parts) {
      if (part.slot != slot) continue;
      Mesh piece;
      switch (part.shape) {
        case Primitive::Box:
          AddBox(part, piece);
          break;
        case Primitive::Ball:
          AddBall(part, piece);
          break;
        case Primitive::Lathe:
          AddLathe(part, piece);
          break;
        case Primitive::Ring:
          AddRing(part, piece);
          break;
        case Primitive::Tube:
          AddTube(part, piece);
          break;
        case Primitive::Extrusion:
          AddExtrusion(part, piece);
          break;
        case Primitive::Sheet:
          AddSheet(part, piece);
          break;
        case Primitive::Mesh:
          // Only corners and triangles are taken over, not slots or forms: all of it shows this
          // part's slot.
          piece.vertices = part.mesh->vertices;
          piece.indices = part.mesh->indices;
          break;
      }
      auto rotation = FromEuler(part.rotation);
      auto color = PackColor(part.color);
      for (int copy = 0; copy < part.copies; ++copy) {
        auto turn = FromEuler(part.turn * static_cast<float>(copy));
        auto first = mesh.vertices.size();
        // Indices have 16 bits, so the count is checked before a copy goes in.
        if (first + piece.vertices.size() > Mesh::MostVertices)
          throw DataError("this has too many corners: take fewer sides or copies");
        for (auto vertex : piece.vertices) {
          // The turn comes after the position, so it swings the piece round the origin of the
          // shape. The move is added last and isn't turned: copy 3 is shifted by 3 times `move`.
          vertex.position = turn * (rotation * (vertex.position * part.scale) + part.position) +
                            part.move * static_cast<float>(copy);
          // Dividing by the scale keeps normals upright on the surface. Flattened to half in y,
          // (0.707, 0.707) becomes (0.707, 1.414) and leans more to y.
          vertex.normal = Normalized(turn * (rotation * (vertex.normal / part.scale)));
          // The default colour leaves the corners as they are, so another mesh keeps its own
          // colours.
          if (part.color != Color()) vertex.color = color;
          mesh.vertices.push_back(vertex);
        }
        for (auto index : piece.indices) mesh.indices.push_back(static_cast<std::uint16_t>(first + index));
      }
    }
  }
  mesh.Changed();
}

/// Positions go through the pinch, normals through its slopes.
static void Squeeze(const Pinch& pinch, Vector3& position, Vector3& normal) {
  float height = position.y - pinch.height, away = height / std::max(pinch.width, 1e-3f);
  float waist = std::exp(-away * away);
  // With a depth of 0.4 and a bulge of 0.1 this is 0.6 at the waist, 1.1 - 0.5 * 0.368 = 0.92 one
  // width away, and 1.1 far off.
  float thickness = 1 + pinch.bulge - (pinch.depth + pinch.bulge) * waist;
  // The derivative of the thickness by the height. The normal needs the position from before the
  // pinch, so that is overwritten last.
  float slope = (pinch.depth + pinch.bulge) * waist * 2 * away / std::max(pinch.width, 1e-3f);
  float rise = slope / thickness * (position.x * normal.x + position.z * normal.z);
  normal = Normalized(
      Vector3(normal.x / thickness, (normal.y - rise) / (1 + pinch.stretch), normal.z / thickness));
  position = {position.x * thickness, pinch.height + height * (1 + pinch.stretch), position.z * thickness};
}

static void AddForm(const ShapeForm& form, Mesh& mesh) {
  Mesh other;
  if (!form.parts.empty()) BuildShape(form.parts, other);
  // Without parts of its own, a form starts from the shape's corners, which the loop copies and
  // leaves unchanged.
  auto& vertices = form.parts.empty() ? mesh.vertices : other.vertices;
  if (vertices.size() != mesh.vertices.size())
    throw DataError("another form needs as many corners: the same parts with other numbers");
  auto& moved = mesh.forms.emplace_back();
  for (auto vertex : vertices) {
    Squeeze(form.pinch, vertex.position, vertex.normal);
    moved.positions.push_back(vertex.position);
    moved.normals.push_back(vertex.normal);
  }
}

namespace {
struct Shape {
  std::vector<ShapePart> parts;
  std::vector<ShapeForm> forms;
  FIELDS(parts, forms)
};
}  // namespace

std::shared_ptr<Mesh> Mesh::FromData(DataReader& reader) {
  Shape shape;
  auto* data = reader.Described();
  if (!data) return nullptr;
  // The mesh is kept with its data, so reading the same description again gives the same mesh.
  if (!data->made.has_value()) {
    auto mesh = std::make_shared<Mesh>();
    data->made = mesh;  // first, as it may name itself
    reader.ReadShared(*data, shape);
    for (std::size_t i = 0; i < shape.parts.size(); ++i)
      if (auto& part = shape.parts[i]; part.sides < 3 || part.sides > 360 || part.slot < 0 || part.slot > 7) {
        reader.Complain(data->Find("parts")->items[i], "expected 3 to 360 sides, and a slot from 0 to 7");
        // Without copies the part adds nothing, and the other parts are still built.
        part = {.copies = 0};
      }
    try {
      BuildShape(shape.parts, *mesh);
      for (auto& form : shape.forms) AddForm(form, *mesh);
      // BuildShape called this before the forms were there.
      if (!shape.forms.empty()) mesh->Changed();
    } catch (const DataError& error) {
      reader.Complain(*data, error.what());
      // Version 0 counts below as a mesh that is still being read, so one that failed has to be
      // marked as well.
      mesh->Changed();
    }
  }
  auto* made = std::any_cast<std::shared_ptr<Mesh>>(&data->made);
  if (!made) reader.Complain(*reader.Given(), "elsewhere this is read as something else");
  if (made && (*made)->Version() == 0) reader.Complain(*reader.Given(), "this contains itself");
  return made ? *made : nullptr;
}

}  // namespace Engine
