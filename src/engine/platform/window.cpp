#include "engine/platform/window.h"

#include <SDL.h>

#include <cstdlib>
#include <stdexcept>
#include <string>
#include <utility>

#include "engine/assets/data.h"
#include "engine/audio/audio.h"
#include "engine/input/input.h"
#include "engine/platform/preferences.h"
#include "engine/platform/screen.h"
#include "engine/render/pixels.h"

namespace Engine {

struct Window::Handles {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  /// The rest stays until the program ends: drivers that are unloaded earlier look like leaks.
  ~Handles() {
    if (window) SDL_HideWindow(window);
  }
};

static constexpr SDL_Point leastSize{180, 320};
static constexpr const char* savedWidth = "window_width";
static constexpr const char* savedHeight = "window_height";
static constexpr const char* savedState = "window_state";
/// What a window can be apart from its size.
static constexpr Uint32 states = SDL_WINDOW_FULLSCREEN_DESKTOP | SDL_WINDOW_MAXIMIZED;

/// The size that the player gave it, unless that was on a larger display; at first as high as the display lets it be, 9 to 16.
static SDL_Point FirstSize() {
  SDL_Rect display{0, 0, 1920, 1080};
  SDL_GetDisplayUsableBounds(0, &display);
  int height = std::max(480, std::min(display.h * 9 / 10, 1920));
  SDL_Point first{height * 9 / 16, height};
  auto& saved = Preferences::Get();
  SDL_Point size{saved.Int(savedWidth, first.x), saved.Int(savedHeight, first.y)};
  if (size.x > display.w || size.y > display.h) size = first;
  return {std::max(size.x, leastSize.x), std::max(size.y, leastSize.y)};
}

/// With its frame, whose size is known only once it is there.
static void KeepOnDisplay(SDL_Window* window) {
  SDL_Rect display{};
  int top = 0, left = 0, bottom = 0, right = 0, x = 0, y = 0, width = 0, height = 0;
  if ((SDL_GetWindowFlags(window) & states) != 0 ||
      SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(window), 0), &display) != 0 ||
      SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) != 0)
    return;
  SDL_GetWindowPosition(window, &x, &y);
  SDL_GetWindowSize(window, &width, &height);
  int mostWidth = display.w - left - right, mostHeight = display.h - top - bottom;
  if (width > mostWidth || height > mostHeight)
    SDL_SetWindowSize(window, width = std::min(width, mostWidth), height = std::min(height, mostHeight));
  int mostX = display.x + left + mostWidth - width, mostY = display.y + top + mostHeight - height;
  if (x > mostX || y > mostY) SDL_SetWindowPosition(window, std::min(x, mostX), std::min(y, mostY));
}

static void SaveSize(SDL_Window* window) {
  auto& saved = Preferences::Get();
  auto state = SDL_GetWindowFlags(window) & states;
  saved.Set(savedState, static_cast<int>(state));
  if (state) return;  // the size behind it stays
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  saved.Set(savedWidth, width);
  saved.Set(savedHeight, height);
}

/// What title bars and task lists show.
static void SetIcon(SDL_Window* window) try {
  auto icon = DrawSvg(ReadAsset("ui/icons/band-red.svg"), 128, 128);
  auto* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.rgba.data(), icon.width, icon.height, 32,
                                                     4 * icon.width, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
} catch (const std::exception&) {
  // The game is reported to lack the picture where it shows it itself.
}

Window::Window(const std::string& title) : _handles(std::make_unique<Handles>()) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a touch is no mouse ...
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");  // ... and `Input` makes a touch of the mouse
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH,
              "1");  // the click that brings it to the front is a touch, too
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // the desktop keeps its effects
  SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
  setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw std::runtime_error(std::string("there is no display to play on: ") + SDL_GetError());
  // Without a display it would play on, but nobody would see it.
  std::string driver = SDL_GetCurrentVideoDriver();
  if (!std::getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy"))
    throw std::runtime_error("there is no display to play on");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  auto size = FirstSize();
  auto state = static_cast<Uint32>(Preferences::Get().Int(savedState)) & states;
  _handles->window =
      SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                       SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | state);
  if (_handles->window) _handles->context = SDL_GL_CreateContext(_handles->window);
  if (!_handles->context) throw std::runtime_error(std::string("nothing here can draw: ") + SDL_GetError());
  SDL_SetWindowMinimumSize(_handles->window, leastSize.x, leastSize.y);
  SetIcon(_handles->window);
  SDL_DisableScreenSaver();
  Measure();
}

Window::~Window() = default;

void Window::Measure() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(_handles->window, &width, &height);
  float dotsPerInch = 0;
  SDL_GetDisplayDPI(std::max(SDL_GetWindowDisplayIndex(_handles->window), 0), &dotsPerInch, nullptr, nullptr);
  if (width > 0 && height > 0) Screen::Get().Resize({width, height}, dotsPerInch);
  KeepTime();
}

/// About 60 pictures a second, each for the same number of the display's refreshes: else movement is uneven.
void Window::KeepTime() {
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(_handles->window), 0), &mode);
  int rate = mode.refresh_rate > 0 ? mode.refresh_rate : 60;
  int refreshes = std::max((rate + 1) / 60, 1);
  // Waits for less than that itself: the rest is up to the display, if it holds pictures back at all.
  shortestFrame = std::chrono::microseconds(750000 * refreshes / rate);
  if (std::exchange(_refreshes, refreshes) != refreshes) SDL_GL_SetSwapInterval(refreshes);
}

/// The window counts from its upper left, and perhaps in larger units than pixels.
Vector2 Window::ToScreen(float x, float y) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(_handles->window, &width, &height);
  return Vector2(x / static_cast<float>(width), 1 - y / static_cast<float>(height)) * Screen::Get().Size();
}

/// Such a finger moves the pointer. It touches nothing.
static bool IsTouchpad(SDL_TouchID device) {
  auto type = SDL_GetTouchDeviceType(device);
  return type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE;
}

static bool HasTouchScreen() {
  for (int i = 0; i < SDL_GetNumTouchDevices(); ++i)
    if (!IsTouchpad(SDL_GetTouchDevice(i))) return true;
  return false;
}

static void SwitchFullScreen(SDL_Window* window) {
  bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

/// Nobody sees or hears a window that is minimised: the game stands still until something happens to it.
void Window::RestWhileMinimised() {
  bool isMinimised = SDL_GetWindowFlags(_handles->window) & SDL_WINDOW_MINIMIZED;
  if (isMinimised != std::exchange(_isResting, isMinimised)) {
    Mute(isMinimised);
    isMinimised ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
  }
  if (isMinimised) SDL_WaitEvent(nullptr);
}

static void HandleKey(SDL_Window* window, const SDL_Keysym& key) {
  bool isEnter = key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER;
  if (key.sym == SDLK_F11 || (isEnter && (key.mod & KMOD_ALT)))
    SwitchFullScreen(window);
  else if (isEnter)
    Input::Get().Type("\n");
  else if (key.sym == SDLK_BACKSPACE)
    Input::Get().Type("\b");
  else if (key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK)
    Input::Get().Type("\x1b");
}

bool Window::HandleEvents() {
  RestWhileMinimised();
  auto& input = Input::Get();
  input.hasFingers = HasTouchScreen();
  // Fingers of a touch screen come after the mouse, so that neither takes the other's place.
  auto fingerOf = [](const SDL_TouchFingerEvent& event) {
    return 1 + static_cast<int>(event.fingerId % 1000);
  };
  auto pointOf = [](const SDL_TouchFingerEvent& event) {
    return Vector2(event.x, 1 - event.y) * Screen::Get().Size();
  };
  if (input.wantsText != (SDL_IsTextInputActive() == SDL_TRUE))
    input.wantsText ? SDL_StartTextInput() : SDL_StopTextInput();
  for (SDL_Event event; SDL_PollEvent(&event);) {
    bool isFinger = event.type >= SDL_FINGERDOWN && event.type <= SDL_FINGERMOTION;
    if (isFinger && IsTouchpad(event.tfinger.touchId)) continue;
    switch (event.type) {
      case SDL_QUIT:
        SaveSize(_handles->window);
        return false;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT)
          input.Press(0, ToScreen(static_cast<float>(event.button.x), static_cast<float>(event.button.y)));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input.Release(0);
        break;
      case SDL_MOUSEMOTION: {
        auto point = ToScreen(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y));
        (event.motion.state & SDL_BUTTON_LMASK) ? input.Move(0, point) : input.MoveMouse(point);
        break;
      }
      case SDL_MOUSEWHEEL:
        input.TurnWheel(event.wheel.preciseY);
        break;
      case SDL_FINGERDOWN:
        input.Press(fingerOf(event.tfinger), pointOf(event.tfinger));
        break;
      case SDL_FINGERMOTION:
        input.Move(fingerOf(event.tfinger), pointOf(event.tfinger));
        break;
      case SDL_FINGERUP:
        input.Release(fingerOf(event.tfinger));
        break;
      case SDL_TEXTINPUT:
        input.Type(event.text.text);
        break;
      case SDL_KEYDOWN:
        // A key that is held must not switch on and on.
        if (!event.key.repeat || event.key.keysym.sym == SDLK_BACKSPACE)
          HandleKey(_handles->window, event.key.keysym);
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SHOWN && !std::exchange(_isPlaced, true))
          KeepOnDisplay(_handles->window);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.Cancel();
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED ||
            event.window.event == SDL_WINDOWEVENT_DISPLAY_CHANGED)
          Measure();
        break;
      default:
        break;
    }
  }
  return true;
}

void SetCursorShown(bool isShown) {
  SDL_ShowCursor(isShown ? SDL_ENABLE : SDL_DISABLE);
}

void Window::Show() {
  SDL_GL_SwapWindow(_handles->window);
}

}  // namespace Engine
