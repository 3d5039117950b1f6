#include "engine/render/render_world.h"

#include <algorithm>

namespace Engine {

const Vector2& Painter::ScreenSize() const {
  return _size;
}
void Painter::Draw(const Mesh&, const Material&, const Matrix&, const Texture*, int) {}
void Painter::PushMask(const Mesh&, const Material&, const Matrix&, const Texture*) {}
void Painter::PopMask(const Mesh&, const Material&, const Matrix&, const Texture*) {}
void Painter::SetScissor(const Vector2&, const Vector2&) {}
void Painter::ClearScissor() {}
void Painter::DrawObjects(const SceneObject&, const Matrix&, const Matrix&) {}

RenderWorld& RenderWorld::Get() {
  static RenderWorld world;
  return world;
}

void RenderWorld::Add(Overlay& overlay) {
  _overlays.push_back(&overlay);
}
void RenderWorld::Remove(Overlay& overlay) {
  std::erase(_overlays, &overlay);
}
void RenderWorld::Draw() {}
void RenderWorld::SavePicture(const std::string&) {}

}  // namespace Engine
