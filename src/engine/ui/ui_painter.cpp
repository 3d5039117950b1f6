/*
 * Paints a tree of UI objects in order, with as few draw calls as it can. PaintTree sets matrix
 * and alpha for each graphic and lets it paint; the graphic chooses a picture or letters and adds
 * shapes. Corners go into one mesh, already in world space, until another picture, material or
 * width is wanted, or something must come between; then Flush draws it. In a rehearsal the same
 * walk draws nothing and only finds out whether the pictures are ready.
 */
#include "engine/ui/ui_painter.h"

#include <glm/gtc/constants.hpp>

#include "engine/render/last_picture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace Engine {

static const Material& PictureMaterial() {
  static const Material& material = *new Material("ui");
  return material;
}
static const Material& LetterMaterial() {
  static const Material& material = *new Material("letters");
  return material;
}

/// A mesh for each batch of a frame, whose buffers are reused in the next.
static Mesh& NextMesh() {
  // Held by pointers, so a mesh in use stays where it is when the list grows.
  static std::vector<std::unique_ptr<Mesh>>& meshes = *new std::vector<std::unique_ptr<Mesh>>;
  static std::size_t next = 0;
  static std::int64_t frame = -1;
  if (std::exchange(frame, FrameLoop::Get().Frame()) != frame) next = 0;
  if (next == meshes.size()) meshes.push_back(std::make_unique<Mesh>());
  meshes[next]->Clear();
  return *meshes[next++];
}

UiPainter::UiPainter(Painter& painter, const Canvas& canvas)
    : _painter(painter), _pixelsPerUnit(canvas.ScaleFactor()) {}

std::optional<Area> UiPainter::OnScreen(const SceneObject& object, const Area& area) const {
  auto toScreen = _painter.WorldToScreen() * object.transform.ToWorld();
  Area found{Vector2(std::numeric_limits<float>::max()), Vector2(std::numeric_limits<float>::lowest())};
  for (Vector2 corner :
       {area.min, area.max, Vector2(area.min.x, area.max.y), Vector2(area.max.x, area.min.y)}) {
    auto place = toScreen * Vector4(corner, 0, 1);
    // A corner behind the viewer can't be projected. Without an answer PaintTree neither skips the
    // graphic nor narrows what is seen.
    if (place.w <= 0) return std::nullopt;
    found.min = glm::min(found.min, Vector2(place) / place.w);
    found.max = glm::max(found.max, Vector2(place) / place.w);
  }
  return found;
}

static bool Meet(const Area& a, const Area& b) {
  return a.min.x < b.max.x && b.min.x < a.max.x && a.min.y < b.max.y && b.min.y < a.max.y;
}

void UiPainter::PaintTree(SceneObject& object, float alpha) {
  if (!object.IsActive()) return;
  const Mask* mask = nullptr;
  CanvasGroup* group = nullptr;
  // Gone through before anything is painted, so that a group counts for all graphics of its
  // object, whatever the order of the components.
  for (auto& component : object.Components()) {
    if (!component->IsLive()) continue;
    if (auto* found = dynamic_cast<CanvasGroup*>(component.get())) group = found, alpha *= group->alpha;
    if (auto* found = dynamic_cast<Mask*>(component.get())) mask = found;
  }
  if (alpha <= 0.002f) return;
  // The flag falls in a rehearsal, too: a group within an awaited one is waited for together with
  // it.
  if (group && std::exchange(group->_isAwaited, false) && Texture::isDrawnAhead && !_isRehearsal) {
    // The group's alpha is divided out because PaintTree multiplies it in again. It can't be 0
    // after the test above.
    group->_isAwaited = !HasPictures(object, alpha / group->alpha);
    if (group->_isAwaited) return;
  }
  for (auto& component : object.Components()) {
    auto* graphic = component->IsLive() ? dynamic_cast<Graphic*>(component.get()) : nullptr;
    if (!graphic || (graphic->color.a <= 0 && !_isRehearsal)) continue;  // it may appear later
    if (auto area = graphic->PaintedArea()) {
      auto onScreen = OnScreen(object, *area);
      if (onScreen && !Meet(*onScreen, _seen)) continue;
    }
    _toWorld = &object.transform.ToWorld();
    _alpha = alpha;
    _isSilhouette = false;
    graphic->Paint(*this);
  }
  if (!mask) {
    for (auto& child : object.Children()) PaintTree(*child, alpha);
    return;
  }
  auto seen = _seen;
  if (auto window = OnScreen(object, object.Get<Rectangle>().Inside())) _seen = _seen.Overlap(*window);
  if (_seen.Size().x > 0 && _seen.Size().y > 0) {
    // What was gathered so far lies outside the mask and must be drawn before it applies. Likewise
    // the children's last batch must be drawn before the mask is taken off.
    Flush();
    auto& shape = MaskMesh(object, mask->radius);
    if (!_isRehearsal) _painter.PushMask(shape, Matrix(1));
    for (auto& child : object.Children()) PaintTree(*child, alpha);
    Flush();
    if (!_isRehearsal) _painter.PopMask(shape, Matrix(1));
  }
  _seen = seen;
}

/// What comes into view does so as a whole, some frames later if it has to be drawn first.
bool UiPainter::HasPictures(SceneObject& object, float alpha) {
  // Draws what is waiting while it still can be drawn; in a rehearsal Flush would drop it. The
  // second Flush asks after the last picture.
  Flush();
  _isRehearsal = _isReady = true;
  PaintTree(object, alpha);
  Flush();
  _isRehearsal = false;
  return _isReady;
}

/// A box with round corners: a fan round its middle.
Mesh& UiPainter::MaskMesh(const SceneObject& object, float radius) {
  constexpr int steps = 6;
  auto inside = object.Get<Rectangle>().Inside();
  auto& toWorld = object.transform.ToWorld();
  auto& mesh = NextMesh();
  auto add = [&](const Vector2& place) { mesh.vertices.push_back({toWorld * Vector4(place, 0, 1)}); };
  // At most half the shorter side, or the round corners would overlap.
  radius = std::min({radius, inside.Size().x * 0.5f, inside.Size().y * 0.5f});
  add(inside.Center());
  for (int corner = 0; corner < 4; ++corner)
    for (int step = 0; step <= (radius > 0 ? steps : 0); ++step) {
      auto turn = (static_cast<float>(corner) + static_cast<float>(step) / steps) * glm::half_pi<float>();
      Vector2 side(corner == 0 || corner == 3, corner < 2);  // of the box
      add(glm::mix(inside.min + radius, inside.max - radius, side) +
          radius * Vector2(std::cos(turn), std::sin(turn)));
    }
  auto last = static_cast<int>(mesh.vertices.size()) - 1;
  for (int i = 1; i <= last; ++i)
    for (int corner : {0, i, i % last + 1}) mesh.indices.push_back(static_cast<std::uint16_t>(corner));
  mesh.Changed();
  return mesh;
}

void UiPainter::Use(const Texture* picture, const Material& material, int width) {
  if (_picture == picture && _material == &material && _pictureWidth == width && _mesh) return;
  // Flush draws with the picture, material and width of the old batch, so it must come before they
  // change.
  Flush();
  _picture = picture;
  _material = &material;
  _pictureWidth = width;
}

/// An object that swings in size must not have its picture drawn anew in each frame: only much larger ones
/// count.
int UiPainter::PixelsOf(float width) const {
  auto scale = glm::length(Vector3((*_toWorld)[0])) / std::max(_pixelsPerUnit, 1e-6f);
  constexpr float widest = 1200;  // what fills the screen has no fine edges, and would cost much
  // At 2 pixels per unit a width of 100 takes 200 pixels at a scale of 1.2, and 400 at 1.5, which
  // counts as 2. A width of 1000 would take 2000 and is held to 1200.
  auto pixels = std::min(width * _pixelsPerUnit * (scale > 1.4f ? std::ceil(scale) : 1), widest);
  return static_cast<int>(std::ceil(pixels));
}

void UiPainter::UsePicture(const Texture* picture, float width, const Material* material) {
  Use(picture, material ? *material : PictureMaterial(), PixelsOf(width));
}

bool UiPainter::IsReady(const Texture* picture, float width) const {
  // Says yes in a rehearsal, so that the graphic goes on to add its picture and Flush can ask
  // after it.
  return !Texture::isDrawnAhead || _isRehearsal || !picture || Painter::IsReady(*picture, PixelsOf(width));
}

void UiPainter::UseLetters(const Texture& letters, float edge) {
  Use(&letters, LetterMaterial(), 0);
  // Stored with each corner, so letters with different edges can share a batch.
  _edge = edge;
}

void UiPainter::AddCorner(const Vector2& place, const Vector2& uv, const Color& color) {
  if (!_mesh) _mesh = &NextMesh();
  _mesh->vertices.push_back({*_toWorld * Vector4(place, 0, 1),
                             {_edge, _isSilhouette, 0},
                             uv,
                             PackColor(color.WithAlpha(color.a * _alpha))});
}

void UiPainter::AddTriangle(int a, int b, int c) {
  // Counts back from the newest corner, which is 1. All three must therefore be in the current
  // mesh.
  for (int corner : {a, b, c})
    _mesh->indices.push_back(static_cast<std::uint16_t>(std::ssize(_mesh->vertices) - corner));
}

void UiPainter::MakeRoom(std::size_t corners) {
  // To be called before the first corner of a shape, so that it isn't split between two meshes.
  // Picture and material stay chosen, and the next corner starts a new mesh.
  if (_mesh && _mesh->vertices.size() + corners > Mesh::MostVertices) Flush();
}

void UiPainter::AddMesh(const Mesh& mesh, const Color& color) {
  if (mesh.vertices.empty()) return;
  MakeRoom(mesh.vertices.size());
  for (auto& vertex : mesh.vertices) AddCorner(vertex.position, vertex.uv, color);
  // The indices of the given mesh start at 0, but here its corners follow those already gathered.
  auto first = _mesh->vertices.size() - mesh.vertices.size();
  for (auto index : mesh.indices) _mesh->indices.push_back(static_cast<std::uint16_t>(first + index));
}

void UiPainter::AddBox(const Area& place, const Area& uv, const Color& bottom, const Color& top) {
  if (_crop) {
    auto seen = place.Overlap(*_crop);
    if (seen.Size().x <= 0 || seen.Size().y <= 0) return;
    if (seen != place) {
      auto partOf = [&](const Vector2& corner) {
        // The picture is cut by the same share: if only 50 to 100 of a box from 0 to 100 is seen,
        // uv from 0 to 1 becomes 0.5 to 1.
        return glm::mix(uv.min, uv.max, (corner - place.min) / place.Size());
      };
      auto crop = std::exchange(_crop, std::nullopt);
      AddBox(seen, {partOf(seen.min), partOf(seen.max)}, bottom, top);
      _crop = crop;
      return;
    }
  }
  MakeRoom(4);
  AddCorner(place.min, uv.min, bottom);
  AddCorner({place.max.x, place.min.y}, {uv.max.x, uv.min.y}, bottom);
  AddCorner({place.min.x, place.max.y}, {uv.min.x, uv.max.y}, top);
  AddCorner(place.max, uv.max, top);
  // Here 4 is the lower left corner, 3 the lower right, 2 the upper left and 1 the upper right.
  AddTriangle(4, 3, 2);
  AddTriangle(2, 3, 1);
}

void UiPainter::AddPie(const Area& place, const Area& uv, const Color& color, float from, float to) {
  auto add = [&](const Vector2& at) {  // -1 to 1
    auto part = at * 0.5f + 0.5f;
    AddCorner(glm::mix(place.min, place.max, part), glm::mix(uv.min, uv.max, part), color);
  };
  auto atEdge = [](float turn) {
    // Measured in turns, clockwise from the top: 0.25 points to the right. Dividing by the longer
    // part puts the point on the edge of the box, not on a circle.
    Vector2 way(std::sin(turn * glm::two_pi<float>()), std::cos(turn * glm::two_pi<float>()));
    return way / std::max(std::abs(way.x), std::abs(way.y));
  };
  while (from < to) {  // from corner to corner
    // The corners lie at 1/8, 3/8, 5/8 and 7/8 of a turn, so 0 to 0.5 is cut at 0.125 and 0.375.
    // The small addition gets past a corner it already stands on, where rounding could otherwise
    // keep it from moving on.
    auto next = std::min((std::floor(from * 4 + 0.5f + 1e-4f) + 0.5f) / 4, to);
    add({0, 0});
    add(atEdge(from));
    add(atEdge(next));
    AddTriangle(3, 2, 1);
    from = next;
  }
}

void UiPainter::AddSprite(const Sprite& sprite, const std::string& paint, const Area& place,
                          const Color& color, const Material* material) {
  auto whole = sprite.Size();
  auto borders = sprite.Borders();
  // Runs downwards, since v is 1 at the bottom of the picture.
  const Area uv{{0, 1}, {1, 0}};
  if (borders == Vector4(0) || whole.x <= 0) {
    UsePicture(sprite.Picture(paint), place.Size().x, material);
    return AddBox(place, uv, color, color);
  }
  UsePicture(sprite.Picture(paint), whole.x, material);
  // Borders that don't fit shrink together.
  Vector2 low(borders), high(borders.z, borders.w);
  auto shrink = glm::min(place.Size() / glm::max(low + high, 1.f), 1.f);
  // One factor for both directions keeps the corners in shape. Borders of 60 and 60 in a box 90
  // wide give 0.75, so each takes 45 and nothing is left for the middle.
  auto fit = std::min(shrink.x, shrink.y);
  const Vector2 places[] = {place.min, place.min + low * fit, place.max - high * fit, place.max};
  const Vector2 parts[] = {{0, 0}, low / whole, 1.f - high / whole, {1, 1}};
  for (int row = 0; row < 3; ++row)
    for (int column = 0; column < 3; ++column) {
      Area cell{{places[column].x, places[row].y}, {places[column + 1].x, places[row + 1].y}};
      if (cell.Size().x <= 0 || cell.Size().y <= 0) continue;
      AddBox(cell, {{parts[column].x, 1 - parts[row].y}, {parts[column + 1].x, 1 - parts[row + 1].y}}, color,
             color);
    }
}

void UiPainter::AddObjects(const SceneObject& root) {
  // Puts what was painted before behind the objects, and what follows in a new batch.
  Flush();
  if (!_isRehearsal) _painter.DrawObjects(root, _alpha);
}

bool UiPainter::AddLastPicture(float alpha) {
  Flush();
  if (_isRehearsal) return true;
  return LastPicture::Draw(alpha * _alpha);
}

void UiPainter::Flush() {
  if (!_mesh) return;
  if (_isRehearsal) {
    // The question is put for each batch, even after one wasn't ready.
    _isReady &= !_picture || Painter::IsReady(*_picture, _pictureWidth);
  } else {
    _mesh->Changed();
    // The corners are in the world already, so the matrix changes nothing.
    _painter.Draw(*_mesh, *_material, Matrix(1), _picture, _pictureWidth);
  }
  _mesh = nullptr;
}

}  // namespace Engine
