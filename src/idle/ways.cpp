/*
 * Builds a navigation mesh of the shop once, with Recast, and answers questions about ways over it
 * with Detour. The constructor goes from bounds to a voxel floor, from there to polygons, and
 * hands the result to Mesh, which Find and Slide then query. The plane's x and y become x and z
 * there, with the floor at height 0.
 */
#include "idle/ways.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

namespace Vadirivu::Idler {

// The query keeps a pointer to floor. Since Ways holds this by unique_ptr, moving a Ways leaves
// both at their address.
struct Ways::Mesh {
  dtNavMesh floor;
  dtNavMeshQuery query;
  dtQueryFilter filter;

  // Searches up to 0.6 to each side, so a place slightly off the floor still finds it. Returns 0
  // if nothing is near, and then point must not be used.
  dtPolyRef Nearest(const Vector2& place, float* point) const {
    float at[]{place.x, 0, place.y}, reach[]{0.6f, 2, 0.6f};
    dtPolyRef polygon = 0;
    query.findNearestPoly(at, reach, &filter, &polygon, point);
    return polygon;
  }
};

template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, decltype([](T* thing) { Free(thing); })>;

static rcConfig ConfigFor(const std::vector<Area>& grounds) {
  rcConfig config{};
  config.cs = config.ch = 0.1f;
  config.walkableHeight = 15;
  config.walkableClimb = 2;
  // Counted in cells, as are height and climb: 0.3 / 0.1 + 0.5 is 3.5, cut to 3. The 0.5 guards
  // against a quotient just below 3 becoming 2.
  config.walkableRadius = static_cast<int>(Ways::radius / config.cs + 0.5f);
  config.maxSimplificationError = 0.5f;
  config.minRegionArea = 16;
  config.mergeRegionArea = 100;
  config.maxVertsPerPoly = 6;

  Vector2 low(1e6f), high(-1e6f);
  for (auto& area : grounds) {
    low = glm::min(low, area.middle - area.size / 2.f);
    high = glm::max(high, area.middle + area.size / 2.f);
  }
  // Leaves a margin of 1 around the grounds. A single floor of 10 by 6 gives 12 by 8, which is 120
  // by 80 cells.
  float from[]{low.x - 1, -1, low.y - 1}, to[]{high.x + 1, 3, high.y + 1};
  std::copy_n(from, 3, config.bmin);
  std::copy_n(to, 3, config.bmax);
  rcCalcGridSize(config.bmin, config.bmax, config.cs, &config.width, &config.height);
  return config;
}

/// All grounds, without what stands on them and what is too near to it.
static auto FreeFloor(rcContext& context, const rcConfig& config, const std::vector<Area>& grounds,
                      const std::vector<Area>& bodies) {
  Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
  if (!rcCreateHeightfield(&context, *field, config.width, config.height, config.bmin, config.bmax, config.cs,
                           config.ch))
    throw std::runtime_error("the toy shop's floor is too large");
  // Each ground is two triangles that share a diagonal. All go into one field, so grounds that
  // touch become one floor.
  for (auto& area : grounds) {
    auto a = area.middle - area.size / 2.f, c = area.middle + area.size / 2.f;
    float corners[4][3]{{a.x, 0, a.y}, {c.x, 0, a.y}, {c.x, 0, c.y}, {a.x, 0, c.y}};
    rcRasterizeTriangle(&context, corners[0], corners[2], corners[1], RC_WALKABLE_AREA, *field, 1);
    rcRasterizeTriangle(&context, corners[0], corners[3], corners[2], RC_WALKABLE_AREA, *field, 1);
  }
  Owned<rcCompactHeightfield, rcFreeCompactHeightfield> floor(rcAllocCompactHeightfield());
  rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *field, *floor);
  for (auto& body : bodies) {
    float least[]{body.middle.x - body.size.x / 2, -1, body.middle.y - body.size.y / 2};
    float most[]{body.middle.x + body.size.x / 2, 2, body.middle.y + body.size.y / 2};
    rcMarkBoxArea(&context, least, most, RC_NULL_AREA, *floor);
  }
  // Must follow the marking of bodies, so that the walker's radius is kept from them as well as
  // from the outer edge. A body from 4 to 6 then blocks about 3.7 to 6.3.
  rcErodeWalkableArea(&context, config.walkableRadius, *floor);
  return floor;
}

static auto Polygons(rcContext& context, const rcConfig& config, rcCompactHeightfield& floor) {
  rcBuildDistanceField(&context, floor);
  rcBuildRegions(&context, floor, 0, config.minRegionArea, config.mergeRegionArea);
  Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
  rcBuildContours(&context, floor, config.maxSimplificationError, config.maxEdgeLen, *contours);
  Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
  rcBuildPolyMesh(&context, *contours, config.maxVertsPerPoly, *polygons);
  // The default query filter passes polygons with at least one flag set; left at 0, none would be
  // found.
  std::fill_n(polygons->flags, polygons->npolys, static_cast<unsigned short>(1));
  return polygons;
}

Ways::Ways(const Plan& plan, const std::vector<Area>& bodies) : _mesh(std::make_unique<Mesh>()) {
  std::vector<Area> grounds{Area(plan.floor)};
  for (auto& area : plan.outside) grounds.emplace_back(area);
  rcContext context(false);
  auto config = ConfigFor(grounds);
  auto floor = FreeFloor(context, config, grounds, bodies);
  auto polygons = Polygons(context, config, *floor);

  dtNavMeshCreateParams made{};
  made.verts = polygons->verts;
  made.vertCount = polygons->nverts;
  made.polys = polygons->polys;
  made.polyAreas = polygons->areas;
  made.polyFlags = polygons->flags;
  made.polyCount = polygons->npolys;
  made.nvp = polygons->nvp;
  made.walkableHeight = 1.5f;
  made.walkableRadius = radius;
  made.walkableClimb = 0.2f;
  std::copy_n(polygons->bmin, 3, made.bmin);
  std::copy_n(polygons->bmax, 3, made.bmax);
  made.cs = config.cs;
  made.ch = config.ch;
  made.buildBvTree = true;
  unsigned char* bytes = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&made, &bytes, &size)) throw std::runtime_error("the toy shop has no floor");
  // The flag hands the bytes over to floor, which frees them, so they must not be freed here.
  _mesh->floor.init(bytes, size, DT_TILE_FREE_DATA);
  _mesh->query.init(&_mesh->floor, 512);
}

// Defined here because the unique_ptr needs the complete Mesh to destroy it.
Ways::Ways(Ways&&) noexcept = default;
Ways& Ways::operator=(Ways&&) noexcept = default;
Ways::~Ways() = default;

std::vector<Vector2> Ways::Find(const Vector2& from, const Vector2& to) const {
  constexpr int most = 128;
  float start[3], end[3], corners[most * 3];
  auto first = _mesh->Nearest(from, start), last = _mesh->Nearest(to, end);
  std::vector<Vector2> way;
  if (first && last) {
    dtPolyRef polygons[most];
    int length = 0, count = 0;
    _mesh->query.findPath(first, last, start, end, &_mesh->filter, polygons, &length, most);
    _mesh->query.findStraightPath(start, end, polygons, length, corners, nullptr, nullptr, &count, most);
    // Skips the first corner, which is the start, and the last, which lies on the mesh and may
    // differ from the wanted end. With 4 corners the way has the middle two and then the end
    // itself.
    for (int i = 1; i < count - 1; ++i) way.emplace_back(corners[3 * i], corners[3 * i + 2]);
  }
  way.push_back(to);
  return way;
}

Vector2 Ways::Slide(const Vector2& from, const Vector2& to) const {
  float start[3], end[]{to.x, 0, to.y}, result[3];
  auto polygon = _mesh->Nearest(from, start);
  // Off the floor there is nothing to slide on, so one stays put. Otherwise the move begins at the
  // nearest point of the mesh, which brings back someone slightly outside.
  if (!polygon) return from;
  dtPolyRef visited[16];
  int count = 0;
  _mesh->query.moveAlongSurface(polygon, start, end, &_mesh->filter, result, visited, &count, 16);
  return {result[0], result[2]};
}

}  // namespace Vadirivu::Idler
