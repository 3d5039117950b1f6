#include "engine/render/last_picture.h"

#include "engine/core/frame_loop.h"
#include "engine/render/graphics.h"

namespace Engine {

static std::unique_ptr<Target>& Kept() {
  static auto& kept = *new std::unique_ptr<Target>;  // the GL context may be gone when the program ends
  return kept;
}
static double drawn = -1;  // when the last one was
static bool isWanted = false, isKept = false;

/// The copy waits for the next drawing, as only then a GL context is there.
void LastPicture::Keep() {
  constexpr double oldest = 0.2;
  isWanted = drawn >= 0 && FrameLoop::Get().UnscaledNow() - drawn <= oldest;
  isKept = false;
}

void LastPicture::OnNext(const Target& picture) {
  if (std::exchange(isWanted, false)) {
    if (!Kept()) Kept() = std::make_unique<Target>(picture.width, picture.height, GL_RGBA8);
    picture.ResolveTo(*Kept());
    isKept = true;
  }
  drawn = FrameLoop::Get().UnscaledNow();
}

void LastPicture::Drop() {
  isWanted = isKept = false;
  Kept().reset();
}

bool LastPicture::Draw(float alpha) {
  static const auto& copy = *new Shared<Shader>(LoadShared<Shader>("shaders/copy.json"));
  if (isKept) Graphics::Get().DrawOver(*copy, Kept()->texture, {0, 0}, alpha);
  return isKept;
}

}  // namespace Engine
