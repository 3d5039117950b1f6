/*
 * Keeps what renderers show and builds the meshes of sprites and trails. A sprite's setters only
 * store values and mark its mesh as stale; Prepare rebuilds it before a picture is made. A trail
 * works in two stages: AdvanceEffects, run in the Draw phase, has Record store world positions
 * with their times, and Prepare turns them into a ribbon for one camera through BuildRibbon.
 * Enabled trails stand in a LiveOnes list of their own, which is how AdvanceEffects finds them.
 */
#include "engine/render/renderer.h"

#include "engine/core/frame_loop.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"
#include "engine/render/ribbon.h"

namespace Engine {

const Shared<Material>& Renderer::SharedMaterial(int slot) const {
  static const Shared<Material> none;
  if (_materials.empty()) return none;
  return _materials[std::min(static_cast<std::size_t>(slot), _materials.size() - 1)];
}

void Renderer::SetSharedMaterial(const Shared<Material>& material, int slot) {
  auto place = static_cast<std::size_t>(slot);
  // The gap is filled with the material that these slots showed until now, so they look as before.
  // With only A set, putting B into slot 3 gives A, A, A, B.
  if (place >= _materials.size()) _materials.resize(place + 1, SharedMaterial(slot));
  _materials[place] = material;
  // Only this slot loses its copy, which would otherwise go on hiding the new material.
  if (place < _copies.size()) _copies[place] = {};
}

void Renderer::SetSharedMaterials(std::vector<Shared<Material>> materials) {
  _materials = std::move(materials);
  _copies.clear();
}

Material& Renderer::OwnMaterial(int slot) {
  auto place = static_cast<std::size_t>(slot);
  if (place >= _copies.size()) _copies.resize(place + 1);
  // The slot has no copy yet, so ShownMaterial gives the shared or the plain material to start
  // from.
  if (!_copies[place]) _copies[place] = Material(ShownMaterial(slot));
  return *_copies[place];
}

const Material& Renderer::ShownMaterial(int slot) const {
  auto place = static_cast<std::size_t>(slot);
  if (place < _copies.size() && _copies[place]) return *_copies[place];
  if (auto& shared = SharedMaterial(slot)) return *shared;
  // One plain material for each shader name, made when first needed. The keys are only views, so
  // PlainShader must return text that outlives the map, as literals do.
  static std::map<std::string_view, Material> plain;
  return plain.try_emplace(PlainShader(), PlainShader()).first->second;
}

Bounds Renderer::WorldBounds() const {
  return {Object().transform.Position(), Vector3(0)};
}
Matrix Renderer::DrawnMatrix() const {
  return Object().transform.ToWorld();
}

void Renderer::OnEnable() {
  LiveOnes<Renderer>().push_back(this);
}
void Renderer::OnDisable() {
  std::erase(LiveOnes<Renderer>(), this);
}

void Renderer::VisitFields(FieldVisitor& visitor) {
  Shared<Material> material;
  visitor.Fields("material, materials, shadows, receivesShadows, patternRepeats, order",
                 {material, _materials, shadows, receivesShadows, patternRepeats, order});
  if (material) SetSharedMaterial(material);
}

Bounds WorldBoundsOf(const Bounds& local, const Matrix& toWorld) {
  Vector3 extents(0);
  // Each turned axis adds its share without its sign. A square with extents of 1, turned by 45
  // degrees, gets 0.707 + 0.707 = 1.414 along both axes of its plane.
  for (int i = 0; i < 3; ++i) extents += glm::abs(Vector3(toWorld[i])) * local.extents[i];
  return {toWorld * Vector4(local.center, 1), extents};
}

MeshRenderer::MeshRenderer() = default;
MeshRenderer::~MeshRenderer() = default;

Bounds MeshRenderer::WorldBounds() const {
  return WorldBoundsOf(_mesh->Bounds(), Object().transform.ToWorld());
}

void MeshRenderer::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("mesh, weights", {_mesh, weights});
  Renderer::VisitFields(visitor);
}

void SpriteRenderer::SetSprite(const Shared<Texture>& sprite) {
  _sprite = sprite;
  _isStale = true;
}
void SpriteRenderer::SetColor(const Color& color) {
  _isStale |= color != _color;
  _color = color;
}
void SpriteRenderer::SetSize(const Vector2& size) {
  _isStale |= size != _size;
  _size = size;
}

Vector2 SpriteRenderer::GetSize() const {
  // A picture 200 pixels wide at 100 per unit is 2 wide.
  return _size == Vector2(0) && _sprite ? Vector2(_sprite->Size()) / _pixelsPerUnit : _size;
}

Bounds SpriteRenderer::WorldBounds() const {
  auto size = GetSize();
  // With a pivot of 0 and a size of 2 the centre lies at 1, so the box runs from 0 to 2, like the
  // corners in Prepare.
  return WorldBoundsOf({Vector3(size * (0.5f - _pivot), 0), Vector3(size * 0.5f, 0)},
                       Object().transform.ToWorld());
}

void SpriteRenderer::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("sprite, color, size, pixelsPerUnit, border, pivot",
                 {_sprite, _color, _size, _pixelsPerUnit, _border, _pivot});
  Renderer::VisitFields(visitor);
  // The visitor gets at the fields past the setters, so the mark has to be set here.
  _isStale = true;
}

/// Nine fields, of which only the middle ones stretch. Without borders the others are empty.
void SpriteRenderer::Prepare(const Camera&) {
  if (!std::exchange(_isStale, false)) return;
  Vector2 size = GetSize(), picture = glm::max(Vector2(_sprite->Size()), Vector2(1)), start = -size * _pivot;
  // The cuts in units, and below them the same cuts in the picture. With 100 pixels per unit, a
  // size of 3, a picture 100 wide and borders of 10, x is 0, 0.1, 2.9, 3 and u is 0, 0.1, 0.9, 1.
  const float x[4] = {0, _border.x / _pixelsPerUnit, size.x - _border.z / _pixelsPerUnit, size.x};
  const float y[4] = {0, _border.y / _pixelsPerUnit, size.y - _border.w / _pixelsPerUnit, size.y};
  const float u[4] = {0, _border.x / picture.x, 1 - _border.z / picture.x, 1};
  const float v[4] = {1, 1 - _border.y / picture.y, _border.w / picture.y, 0};
  _quad.Clear();
  auto color = PackColor(_color);
  auto corner = [&](int i, int k) {
    return Vertex{{start.x + x[i], start.y + y[k], 0}, {0, 0, -1}, {u[i], v[k]}, color};
  };
  for (int k = 0; k < 3; ++k)
    for (int i = 0; i < 3; ++i)
      if (x[i + 1] > x[i] && y[k + 1] > y[k])
        _quad.AddQuad(corner(i, k), corner(i + 1, k), corner(i, k + 1), corner(i + 1, k + 1));
  _quad.Changed();
}

void BuildRibbon(std::span<const RibbonStep> steps, const Vector4& viewer, Mesh& mesh) {
  mesh.Clear();
  auto count = std::ssize(steps);
  if (count < 2) return mesh.Changed();
  // Past either end it gives the end point itself, so the missing side there has no length.
  auto at = [&](std::ptrdiff_t i) -> auto& {
    return steps[static_cast<std::size_t>(std::clamp<std::ptrdiff_t>(i, 0, count - 1))];
  };
  float along = 0;
  for (std::ptrdiff_t i = 0; i < count; ++i) {
    auto& step = at(i);
    if (i > 0) along += glm::distance(step.position, at(i - 1).position);
    auto toViewer = Vector3(viewer) - step.position * viewer.w;
    // In a corner it is cut aslant, and longer there than it is wide.
    auto across = [&](const Vector3& from, const Vector3& to) {
      return Normalized(glm::cross(to - from, toViewer));
    };
    auto before = across(at(i - 1).position, step.position),
         after = across(step.position, at(i + 1).position);
    auto side = Normalized(before + after);
    // At a right-angled bend the dot product is 0.707, so a half width of 1 becomes 1.414 and the
    // band keeps its width on both sides. The floor of 0.5 stops sharp turns at twice the half
    // width. The last point has no side after it and measures against the one before.
    side *= step.width / 2 / std::max(glm::dot(side, after == Vector3(0) ? before : after), 0.5f);
    auto color = PackColor(step.color);
    mesh.vertices.push_back({step.position + side, toViewer, {along, 0}, color});
    mesh.vertices.push_back({step.position - side, toViewer, {along, 1}, color});
  }
  // The whole length is only known now. The floor avoids a division by 0 when all points coincide.
  for (auto& vertex : mesh.vertices) vertex.uv.x /= std::max(along, 1e-6f);
  mesh.JoinGrid(2);
  mesh.Changed();
}

static Vector4 ViewerOf(const Camera& camera) {
  auto& eye = camera.Object().transform;
  return camera.isOrthographic ? Vector4(-eye.Forward(), 0) : Vector4(eye.Position(), 1);
}

void TrailRenderer::OnEnable() {
  Renderer::OnEnable();
  LiveOnes<TrailRenderer>().push_back(this);
}
void TrailRenderer::OnDisable() {
  Renderer::OnDisable();
  std::erase(LiveOnes<TrailRenderer>(), this);
  // Otherwise a trail that is soon enabled again could run from its old place to the new one.
  Clear();
}

void TrailRenderer::Clear() {
  _steps.clear();
}

void TrailRenderer::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("time, width, widthAlong, colors, minStep, isEmitting",
                 {time, width, widthAlong, colors, minStep, isEmitting});
  Renderer::VisitFields(visitor);
}

void TrailRenderer::Record(double now) {
  // Steps are stored oldest first, so those before the first young one have expired. This comes
  // before the test of isEmitting, so a trail that has stopped still runs out.
  auto young = std::ranges::find_if(_steps, [&](auto& step) { return now - step.time <= time; });
  _steps.erase(_steps.begin(), young);
  if (!isEmitting) return;
  auto position = Object().transform.Position();
  if (_steps.empty() || glm::distance(_steps.back().position, position) >= minStep)
    _steps.push_back({position, now});
}

void TrailRenderer::Prepare(const Camera& camera) {
  static std::vector<RibbonStep> steps;  // kept, so that a frame allocates nothing
  steps.clear();
  double now = FrameLoop::Get().Now();
  auto add = [&](const Vector3& position, double since) {
    float age = std::clamp(static_cast<float>(now - since) / time, 0.f, 1.f);
    steps.push_back({position, widthAlong.IsEmpty() ? width : width * widthAlong.At(age), colors.At(age)});
  };
  // The object may have moved less than minStep since the last step; its present place keeps the
  // ribbon attached to it. The steps follow from the newest to the oldest, so uv.x starts at the
  // object.
  if (isEmitting) add(Object().transform.Position(), now);
  for (auto step = _steps.rbegin(); step != _steps.rend(); ++step) add(step->position, step->time);
  BuildRibbon(steps, ViewerOf(camera), _ribbon);
}

void AdvanceEffects() {
  double now = FrameLoop::Get().Now();
  for (auto* particles : LiveOnes<ParticleSystem>()) particles->Emit(now);
  for (auto* trail : LiveOnes<TrailRenderer>()) trail->Record(now);
}

static const bool effectsAdvance = (FrameLoop::Get().AddSystem(Phase::Draw, AdvanceEffects), true);

static const NamedComponent<MeshRenderer> mesh("MeshRenderer");
static const NamedComponent<SpriteRenderer> sprite("SpriteRenderer");
static const NamedComponent<TrailRenderer> trail("TrailRenderer");

}  // namespace Engine
