#include "engine/render/hidden_context.h"

#include <SDL.h>

#include <stdexcept>

namespace Engine {

void MakeHiddenContext() {
  static SDL_GLContext context = nullptr;
  if (context) return;
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");  // needs no display
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");   // a script reads no events, so it could not be ended
  SDL_Init(SDL_INIT_VIDEO);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  auto* window = SDL_CreateWindow("pictures", 0, 0, 16, 16, SDL_WINDOW_OPENGL);
  if (window) context = SDL_GL_CreateContext(window);
  if (!context) throw std::runtime_error(SDL_GetError());
}

}  // namespace Engine
