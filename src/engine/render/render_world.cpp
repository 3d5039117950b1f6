// A picture is made camera by camera: all live renderers bring their meshes up to date and are put into a
// list; the list is drawn into the shadow picture, then solid things, sorted so that little has to be set
// between them, then highlights, then see-through things from the back to the front.
//
// Shadows are a small picture that lies on the ground: everything is slid along the light on to the ground,
// drawn flat and blurred. It also tells how high each thing stands, so that bands throw soft shadows on the
// bands below them. That costs a fraction of what a shadow map does on a software GL, and has no jagged
// edges.

#include "engine/render/render_world.h"

#include <algorithm>
#include <array>

#include "engine/core/at_end.h"
#include "engine/core/frame_loop.h"
#include "engine/platform/screen.h"
#include "engine/render/graphics.h"
#include "engine/render/highlight.h"
#include "engine/render/last_picture.h"

namespace Engine {

/// Keeps those in order that are equal, and needs no memory.
template <class T, class Order>
static void SortFew(std::vector<T*>& list, Order order) {
  for (auto next = list.begin(); next != list.end(); ++next) {
    auto place = std::ranges::upper_bound(list.begin(), next, std::invoke(order, **next), {},
                                          [&](auto* item) { return std::invoke(order, *item); });
    std::rotate(place, next, next + 1);
  }
}

/// In the UI's world one unit is one pixel, and the viewer looks along the forward axis.
static FrameNumbers UiNumbers(const Vector2& size) {
  constexpr float deepest = 10000;
  FrameNumbers numbers;
  numbers.worldToScreen = Matrix(Vector4(2 / size.x, 0, 0, 0), Vector4(0, 2 / size.y, 0, 0),
                                 Vector4(0, 0, 1 / deepest, 0), Vector4(-1, -1, 0, 1));
  numbers.worldToView[2][2] = -1;
  numbers.toLight = Vector4(Normalized(Vector3(-0.42f, 0.62f, -1)), 0);
  numbers.ground = {0, 0, 0, -1};  // everything stands well above it
  numbers.camera = {size / 2.f, -1e5f, 0};
  numbers.screen = Vector4(size, 0, 0);
  return numbers;
}

/// Some drivers can't smooth edges at all.
static int MostSamples() {
  GLint most = 0;
  glGetIntegerv(GL_MAX_SAMPLES, &most);
  return most;
}

class RenderWorld::Stage {
 public:
  Stage(const Vector2& size, int samples)
      : size(size),
        samples(samples),
        _smooth(Width(), Height(), GL_RGBA8, std::min(samples, MostSamples()), true),
        picture(Width(), Height(), GL_RGBA8),
        _shadows(static_cast<int>(shadowHeight * size.x / size.y), shadowHeight, GL_RG8),
        _halfBlurred(_shadows.width, _shadows.height, GL_RG8) {}

  void Draw(const std::vector<Overlay*>& overlays, Counts& counts);
  void DrawTree(const SceneObject& root, bool isInWorld, float alpha);

  const Vector2 size;
  const int samples;

 private:
  static constexpr int shadowHeight = 280;  // coarse on purpose: the blur hides it, and it is cheap

  struct Item {
    const Renderer* renderer;
    const Mesh* mesh;
    const Material* material;
    const Texture* texture;
    Overlay* overlay;
    Matrix toWorld;
    int slot, serial;
    float distance;
    bool isSeen, throwsShadow;
  };
  using Sides = std::array<Vector4, 6>;  // of what a picture shows: inside is above 0

  int Width() const { return static_cast<int>(size.x); }
  int Height() const { return static_cast<int>(size.y); }

  void DrawCamera(Camera& camera, const std::vector<Overlay*>& overlays);
  void Clear(const Color& color, bool clearsColor);
  void SetView(const Camera& camera);
  void SetUiView();
  void Collect(Renderer& renderer, const Camera& camera);
  static Sides SidesOf(const Matrix& worldToPicture);
  static bool IsInside(const Sides& sides, const Mesh& mesh, const Matrix& toWorld);
  void Sort();
  void DrawShadows();
  void DrawSolids();
  struct Outlined {
    int highlight;  // its place among the live ones
    const Item* item;
  };
  void FindOutlined();
  void DrawHighlights();
  void DrawHighlight(std::span<const Outlined> things, float width, const Color& color, bool glows);
  void DrawSeeThrough();

  Graphics& _graphics = Graphics::Get();
  Target _smooth;

 public:
  Target picture;

 private:
  Target _shadows, _halfBlurred;
  Shared<Shader> _blur = LoadShared<Shader>("shaders/blur.json");
  FrameNumbers _numbers;
  Sides _sides, _shadowSides;
  bool _isFresh = true;  // nothing is drawn yet
  float _fade = 1;       // how much of the solid things is there yet
  const Camera* _viewer = nullptr;
  Vector3 _eye{0}, _forward{0, 0, 1};
  // Kept, so that a frame allocates nothing.
  std::vector<Item> _solids, _seeThrough, _otherSolids, _otherSeeThrough;
  std::vector<std::pair<const SceneObject*, int>> _highlights;
  std::vector<Outlined> _outlined;
  int _objects = 0;
};

/// Fits the picture of the shadows to the ground that the camera sees.
static Matrix ToShadow(const Camera& camera, const Light& light, const Target& target) {
  constexpr float margin = 1.1f;  // for the blur, and for what stands just outside
  constexpr float farthest = 100;
  auto normal = Normalized(light.groundNormal), direction = light.Direction();
  float slope = glm::dot(direction, normal);
  if (slope > -0.05f) return Matrix(0);  // the light comes from behind or along the ground

  auto& eye = camera.Object().transform;
  auto up = Normalized(eye.Up() - normal * glm::dot(eye.Up(), normal));
  if (up == Vector3(0)) up = Normalized(eye.Forward() - normal * glm::dot(eye.Forward(), normal));
  auto right = glm::cross(normal, up);

  Vector2 low(std::numeric_limits<float>::max()), high = -low;
  for (Vector2 corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)}) {
    auto ray = camera.ViewportRay(corner);
    float distance = 0;
    if (!ray.Meets(light.groundPoint, normal, distance)) distance = farthest;
    auto seen = ray.At(std::min(distance, farthest)) - light.groundPoint;
    Vector2 place(glm::dot(seen, right), glm::dot(seen, up));
    low = glm::min(low, place), high = glm::max(high, place);
  }
  auto half = (high - low) * (0.5f * margin), middle = (low + high) * 0.5f;
  auto texel = 2.f * half / Vector2(target.width, target.height);
  middle = glm::round(middle / texel) * texel;  // or soft edges would crawl while the camera moves

  // Rows of the matrix: how far along `right` and `up` a point is, once it was slid along the light.
  auto row = [&](const Vector3& axis, float middle, float half) {
    auto slid = axis - normal * (glm::dot(direction, axis) / slope);
    return Vector4(slid, -glm::dot(slid, light.groundPoint) - middle) / half;
  };
  return glm::transpose(
      Matrix(row(right, middle.x, half.x), row(up, middle.y, half.y), Vector4(0), Vector4(0, 0, 0, 1)));
}

void RenderWorld::Stage::SetView(const Camera& camera) {
  auto& light = Light::Main();
  _viewer = &camera;
  _eye = camera.Object().transform.Position();
  _forward = camera.Object().transform.Forward();
  _numbers.worldToScreen = camera.ToScreenSpace();
  _numbers.worldToView = camera.ToView();
  _numbers.worldToShadow = ToShadow(camera, light, _shadows);
  _numbers.toLight = Vector4(-light.Direction(), _numbers.worldToShadow[3][3] > 0 ? light.shadowStrength : 0);
  _numbers.lightColor = {light.color.r, light.color.g, light.color.b, 1};
  auto normal = Normalized(light.groundNormal);
  _numbers.ground = Vector4(normal, glm::dot(normal, light.groundPoint));
  auto place = camera.isOrthographic ? _eye - _forward * 1e4f : _eye;
  _numbers.camera = Vector4(place, static_cast<float>(std::fmod(FrameLoop::Get().Now(), 3600)));
  _numbers.screen = {size, _shadows.width, _shadows.height};
  _sides = SidesOf(_numbers.worldToScreen), _shadowSides = SidesOf(_numbers.worldToShadow);
}

void RenderWorld::Stage::SetUiView() {
  static const auto& viewer = []() -> const Camera& {
    auto& camera = (new SceneObject("Viewer"))->Add<Camera>();
    camera.isOrthographic = true;
    return camera;
  }();
  _viewer = &viewer;
  _eye = {0, 0, 0}, _forward = {0, 0, 1};
  _numbers = UiNumbers(size);
  _sides = SidesOf(_numbers.worldToScreen);
}

RenderWorld::Stage::Sides RenderWorld::Stage::SidesOf(const Matrix& worldToPicture) {
  Sides sides;
  auto rows = glm::transpose(worldToPicture);
  for (int i = 0; i < 3; ++i) {
    sides[static_cast<std::size_t>(2 * i)] = rows[3] + rows[i];
    sides[static_cast<std::size_t>(2 * i + 1)] = rows[3] - rows[i];
  }
  for (auto& side : sides) side /= std::max(glm::length(Vector3(side)), 1e-9f);
  return sides;
}

bool RenderWorld::Stage::IsInside(const Sides& sides, const Mesh& mesh, const Matrix& toWorld) {
  auto& bounds = mesh.Bounds();
  Vector3 extents(0);
  for (int i = 0; i < 3; ++i) extents += glm::abs(Vector3(toWorld[i])) * bounds.extents[i];
  auto center = toWorld * Vector4(bounds.center, 1);
  constexpr float trembling = 0.5f;
  return std::ranges::all_of(sides, [&](auto& side) {
    return glm::dot(side, center) + glm::dot(glm::abs(Vector3(side)), extents) > -trembling;
  });
}

void RenderWorld::Stage::Collect(Renderer& renderer, const Camera& camera) {
  renderer.Prepare(camera);
  auto* mesh = renderer.DrawnMesh();
  if (!mesh || mesh->indices.empty()) return;
  ++_objects;
  auto toWorld = renderer.DrawnMatrix();
  Vector3 middle = toWorld * Vector4(mesh->Bounds().center, 1);
  Item item{&renderer, mesh, nullptr,  renderer.DrawnTexture(),           nullptr,
            toWorld,   -1,   _objects, glm::dot(middle - _eye, _forward), IsInside(_sides, *mesh, toWorld)};
  item.throwsShadow =
      _numbers.toLight.w > 0 && renderer.shadows != ShadowMode::Off && IsInside(_shadowSides, *mesh, toWorld);
  if (!item.isSeen && !item.throwsShadow) return;
  for (int slot = 0; slot < mesh->SlotCount(); ++slot) {
    item.material = &renderer.ShownMaterial(slot);
    if (!item.material->GetShader()) continue;  // its data is damaged
    if (mesh->SlotCount() > 1) item.slot = slot;
    bool isSolid = item.material->GetShader()->GetFiles().blend == BlendMode::None;
    if (isSolid) {
      _solids.push_back(item);
    } else if (item.isSeen) {
      _seeThrough.push_back(item);
    }
  }
}

void RenderWorld::Stage::Sort() {
  std::ranges::sort(_solids, {}, [](auto& item) {
    auto& shader = *item.material->GetShader();
    return std::tuple(shader.GetFiles().order, shader.Id(), item.material->Version(), item.serial);
  });
  std::ranges::sort(_seeThrough, {}, [](auto& item) {
    int order = item.overlay ? item.overlay->Order() : item.renderer->order;
    return std::tuple(order, -item.distance, item.serial);
  });
}

void RenderWorld::Stage::Draw(const std::vector<Overlay*>& overlays, Counts& counts) {
  _graphics.Begin();
  _objects = 0;
  _isFresh = true;
  static std::vector<Camera*> cameras;
  cameras = LiveOnes<Camera>();
  SortFew(cameras, &Camera::order);
  if (std::ranges::none_of(overlays, &Overlay::HidesWorld))
    for (auto* camera : cameras) DrawCamera(*camera, overlays);
  if (_isFresh) Clear({0, 0, 0, 1}, true);

  SetUiView();
  _graphics.SetFrame(_numbers);
  Painter painter;
  painter._screenSize = size;
  painter._worldToScreen = _numbers.worldToScreen;
  for (auto* overlay : overlays)
    if (!overlay->PlaceInWorld()) overlay->Paint(painter);
  _smooth.ResolveTo(picture);
  _smooth.Forget();
  counts = {_objects, _graphics.counts.draws, _graphics.counts.triangles, _graphics.counts.uploads};
}

void RenderWorld::Stage::DrawCamera(Camera& camera, const std::vector<Overlay*>& overlays) {
  SetView(camera);
  _solids.clear();
  _seeThrough.clear();
  for (auto* renderer : LiveOnes<Renderer>())
    if (camera.layers >> renderer->Object().layer & 1) Collect(*renderer, camera);
  for (auto* overlay : overlays)
    if (auto place = overlay->PlaceInWorld())
      _seeThrough.push_back(
          {.overlay = overlay, .serial = ++_objects, .distance = glm::dot(*place - _eye, _forward)});
  Sort();

  DrawShadows();
  Clear(camera.clearsColor ? camera.background : Color{0, 0, 0, 1}, camera.clearsColor || _isFresh);
  _graphics.SetFrame(_numbers);
  _graphics.SetShadows(_shadows.texture);
  DrawSolids();
  DrawHighlights();
  DrawSeeThrough();
}

/// Only when the shadows are done: whoever leaves a picture that he has begun, has to store it and read it again.
void RenderWorld::Stage::Clear(const Color& color, bool clearsColor) {
  _smooth.Bind();
  _graphics.SetDepth(true, true);
  glClearColor(color.r, color.g, color.b, 1);
  glClear(GL_DEPTH_BUFFER_BIT | (clearsColor ? GL_COLOR_BUFFER_BIT : 0) |
          (_isFresh ? GL_STENCIL_BUFFER_BIT : 0));
  _isFresh = false;
}

void RenderWorld::Stage::DrawShadows() {
  _shadows.Bind();
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  if (_numbers.toLight.w == 0) return;
  auto numbers = _numbers;
  numbers.worldToScreen = _numbers.worldToShadow;
  _graphics.SetFrame(numbers);
  _graphics.SetBlend(BlendMode::Add);
  _graphics.SetDepth(false, false);
  glBlendEquation(GL_MAX);  // the highest one wins, in whatever order they come
  for (auto& item : _solids) {
    if (!item.throwsShadow) continue;
    bool isOpen =
        item.renderer->shadows == ShadowMode::TwoSided || item.material->GetShader()->GetFiles().isTwoSided;
    _graphics.SetSide(isOpen ? Graphics::Side::Both : Graphics::Side::Front);
    _graphics.SetWeights(item.mesh->HasForms() ? item.renderer->DrawnWeights() : std::span<const float>());
    _graphics.Use(*item.material, Graphics::Fill::Shadow);
    _graphics.Draw(*item.mesh, item.toWorld, item.slot);
  }
  glBlendEquation(GL_FUNC_ADD);
  _halfBlurred.Bind();
  _graphics.DrawOver(*_blur, _shadows.texture, {1.f / static_cast<float>(_shadows.width), 0});
  _shadows.Bind();
  _graphics.DrawOver(*_blur, _halfBlurred.texture, {0, 1.f / static_cast<float>(_shadows.height)});
}

void RenderWorld::Stage::DrawSolids() {
  _graphics.SetFade(_fade);
  for (auto& item : _solids) {
    if (!item.isSeen || item.renderer->shadows == ShadowMode::Only) continue;
    auto& files = item.material->GetShader()->GetFiles();
    _graphics.SetDepth(true, files.hasDepth);
    _graphics.SetSide(files.isTwoSided ? Graphics::Side::Both : Graphics::Side::Front);
    _graphics.SetWeights(item.mesh->HasForms() ? item.renderer->DrawnWeights() : std::span<const float>());
    _graphics.Use(*item.material, Graphics::Fill::Material, item.texture);
    _graphics.SetThing(item.renderer->receivesShadows, item.renderer->patternRepeats);
    _graphics.Draw(*item.mesh, item.toWorld, item.slot);
  }
}

/// Looked up from the things, as there may be hundreds of both.
void RenderWorld::Stage::FindOutlined() {
  _highlights.clear();
  _outlined.clear();
  auto& live = LiveOnes<Highlight>();
  for (int i = 0; i < std::ssize(live); ++i)
    if (auto& highlight = *live[static_cast<std::size_t>(i)]; !highlight.isHidden)
      _highlights.emplace_back(&highlight.Object(), i);
  if (_highlights.empty()) return;
  std::ranges::sort(_highlights);
  for (auto& item : _solids) {
    if (!item.isSeen) continue;
    for (const auto* object = &item.renderer->Object(); object; object = object->Parent())
      for (auto found = std::ranges::lower_bound(_highlights, std::pair(object, 0));
           found != _highlights.end() && found->first == object; ++found)
        _outlined.push_back({found->second, &item});
  }
  std::ranges::sort(_outlined, {}, [](auto& thing) { return std::pair(thing.highlight, thing.item); });
}

/// A highlighted thing is drawn again, fatter and inside out: only what sticks out behind it is seen. First
/// the glow, then the line over it.
void RenderWorld::Stage::DrawHighlights() {
  FindOutlined();
  for (std::size_t from = 0, to = 0; from < _outlined.size(); from = to) {
    while (to < _outlined.size() && _outlined[to].highlight == _outlined[from].highlight) ++to;
    std::span things(&_outlined[from], to - from);
    auto& highlight = *LiveOnes<Highlight>()[static_cast<std::size_t>(things[0].highlight)];
    auto line = highlight.color, glow = line.WithAlpha(line.a * std::min(highlight.intensity, 1.f));
    float scale = highlight.Object().transform.Scale().x;
    DrawHighlight(things, (highlight.width + highlight.glowWidth) * scale, glow, true);
    DrawHighlight(things, highlight.width * scale, line, false);
  }
}

void RenderWorld::Stage::DrawHighlight(std::span<const Outlined> things, float width, const Color& color,
                                       bool glows) {
  if (width <= 0 || color.a <= 0) return;
  _graphics.SetBlend(BlendMode::Alpha);
  _graphics.SetDepth(true, !glows);
  _graphics.SetSide(Graphics::Side::Back);
  for (auto& [highlight, item] : things) {
    _graphics.SetWeights(item->mesh->HasForms() ? item->renderer->DrawnWeights() : std::span<const float>());
    _graphics.Use(*item->material, Graphics::Fill::Highlight);
    _graphics.SetHighlight(width, color.WithAlpha(color.a * _fade), glows);
    _graphics.Draw(*item->mesh, item->toWorld, item->slot);
  }
}

void RenderWorld::Stage::DrawSeeThrough() {
  Painter painter;
  painter._screenSize = size;
  painter._worldToScreen = _numbers.worldToScreen;
  painter._isInWorld = true;
  for (auto& item : _seeThrough)
    item.overlay ? item.overlay->Paint(painter)
                 : painter.Draw(*item.mesh, *item.material, item.toWorld, item.texture);
}

void RenderWorld::Stage::DrawTree(const SceneObject& root, bool isInWorld, float alpha) {
  // An overlay in the world is painted in the middle of the camera's own things.
  auto swapLists = [this] {
    _solids.swap(_otherSolids);
    _seeThrough.swap(_otherSeeThrough);
  };
  swapLists();
  _solids.clear();
  _seeThrough.clear();
  for (auto* renderer : root.All<Renderer>(false))
    if (renderer->IsLive()) Collect(*renderer, *_viewer);
  Sort();
  _graphics.SetDepth(true, true);
  if (!isInWorld) glClear(GL_DEPTH_BUFFER_BIT);
  _fade = alpha;
  if (_fade < 1) {  // first only their depth, or they would shine through each other
    glColorMask(false, false, false, false);
    DrawSolids();
    glColorMask(true, true, true, true);
    glDepthFunc(GL_LEQUAL);
  }
  DrawSolids();
  glDepthFunc(GL_LESS);
  DrawHighlights();
  _fade = 1;
  Painter painter;
  painter._isInWorld = true;
  for (auto& item : _seeThrough) painter.Draw(*item.mesh, *item.material, item.toWorld, item.texture);
  swapLists();
}

void Painter::Draw(const Mesh& mesh, const Material& material, const Matrix& toWorld, const Texture* texture,
                   int pictureWidth) {
  if (!material.GetShader()) return;  // its data is damaged
  auto& graphics = Graphics::Get();
  graphics.SetBlend(material.GetShader()->GetFiles().blend);
  graphics.SetDepth(_isInWorld, false);
  graphics.SetSide(Graphics::Side::Both);
  graphics.Use(material, Graphics::Fill::Material, texture, pictureWidth);
  graphics.SetThing(false, 1);
  graphics.Draw(mesh, toWorld);
}

bool Painter::IsReady(const Texture& texture, int pictureWidth) {
  return Graphics::Get().IsReady(texture, pictureWidth);
}

void Painter::DrawMask(const Mesh& mesh, const Matrix& toWorld, bool isPushed) {
  static const auto& plain = *new Material("sprite");
  glEnable(GL_STENCIL_TEST);
  glStencilFunc(GL_EQUAL, _masks, 0xff);
  glStencilOp(GL_KEEP, GL_KEEP, isPushed ? GL_INCR : GL_DECR);
  glColorMask(false, false, false, false);
  Draw(mesh, plain, toWorld);
  glColorMask(true, true, true, true);
  _masks += isPushed ? 1 : -1;
  glStencilFunc(GL_EQUAL, _masks, 0xff);
  glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  if (_masks == 0) glDisable(GL_STENCIL_TEST);
}
void Painter::PushMask(const Mesh& mesh, const Matrix& toWorld) {
  DrawMask(mesh, toWorld, true);
}
void Painter::PopMask(const Mesh& mesh, const Matrix& toWorld) {
  DrawMask(mesh, toWorld, false);
}

void Painter::DrawObjects(const SceneObject& root, float alpha) {
  RenderWorld::Get()._stage->DrawTree(root, _isInWorld, alpha);
}

RenderWorld::RenderWorld() = default;
RenderWorld::~RenderWorld() = default;
RenderWorld& RenderWorld::Get() {
  static auto& world = *new RenderWorld;  // the GL context may be gone when the program ends
  return world;
}

void RenderWorld::Add(Overlay& overlay) {
  _overlays.push_back(&overlay);
}
void RenderWorld::Remove(Overlay& overlay) {
  std::erase(_overlays, &overlay);
}

RenderWorld::Stage& RenderWorld::Draw() {
  auto size = Screen::Get().Size();
  if (!_stage || _stage->size != size || _stage->samples != samples) {
    _stage.reset();
    _stage = std::make_unique<Stage>(size, samples);
    LastPicture::Drop();
  }
  LastPicture::OnNext(_stage->picture);
  SortFew(_overlays, &Overlay::Order);
  _stage->Draw(_overlays, _counts);
  return *_stage;
}

void RenderWorld::DrawToWindow() {
  static const auto& copy = *new Shared<Shader>(LoadShared<Shader>("shaders/copy.json"));
  auto& stage = Draw();
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(0, 0, stage.picture.width, stage.picture.height);
  Graphics::Get().DrawOver(*copy, stage.picture.texture, {0, 0});
}

Pixels RenderWorld::DrawToPicture() {
  bool isDrawnAhead = std::exchange(Texture::isDrawnAhead, false);  // no other one may follow
  AtEnd goOn([=] { Texture::isDrawnAhead = isDrawnAhead; });
  return Draw().picture.Read();
}

}  // namespace Engine
