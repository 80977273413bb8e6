#include "engine/draw/gl/GlContext.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/core/ErrorOutput.h"
#include "engine/core/Stage.h"
#include "engine/draw/gl/Renderer.h"

#if __has_feature(address_sanitizer)
// Drivers stay loaded: what their own globals hold would look leaked once they are gone.
extern "C" [[gnu::visibility("default")]] int dlclose(void*) noexcept { return 0; }
#endif

namespace engine {
namespace {

constexpr std::string_view kOffscreenDriver = "offscreen";

bool StartVideo(bool visible) {
  // Only a window's events are read, so only there may an interrupt become one.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, visible ? "0" : "1");
  // Each finger speaks for itself: none imitates the mouse, nor the mouse a finger.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // A tablet that is held upright shows the whole screen as well, but small.
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  if (visible) return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, kOffscreenDriver.data(), SDL_HINT_OVERRIDE);
  const bool started = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
  return started;
}

}  // namespace

// SDL also finds ways to draw that nobody sees. Whoever names one gets it.
bool GlContext::HasDisplay() {
  std::string driver;
  ErrorOutputOf([&driver] {
    if (!StartVideo(true)) return;
    driver = SDL_GetCurrentVideoDriver();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  });
  const bool isNamed = SDL_GetHint(SDL_HINT_VIDEODRIVER);
  return driver == "x11" || driver == "wayland" || (isNamed && !driver.empty());
}

GlContext::GlContext() = default;

GlContext::~GlContext() { Close(); }

void GlContext::OpenWindow(const std::string& title) {
  Close();
  try {
    Open(title, true);
  } catch (const std::runtime_error&) {
    // A display without GLX, such as a remote one's, can be drawn on through EGL.
    if (!SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1")) throw;
    Open(title, true);
  }
}

Renderer& GlContext::GetRenderer() {
  if (!renderer_) Open("", false);
  return *renderer_;
}

void GlContext::Open(const std::string& title, bool visible) {
  if (!(videoStarted_ = StartVideo(visible))) Fail(SDL_GetError());
  // SDL falls back on a window that nobody can see.
  if (visible && SDL_GetCurrentVideoDriver() == kOffscreenDriver &&
      !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
    Fail("there is no display to open a window on");
  }

  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  for (SDL_GLattr bits : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) {
    SDL_GL_SetAttribute(bits, 8);
  }
  const glm::ivec2 size = visible ? Stage::Current().ScreenSize() : glm::ivec2(1);
  window_ = SDL_CreateWindow(
      title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
      SDL_WINDOW_OPENGL |
          (visible ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN));
  if (!window_ || !(context_ = SDL_GL_CreateContext(window_))) Fail(SDL_GetError());
  renderer_ = std::make_unique<Renderer>();
}

void GlContext::Renew() {
  if (!context_) return;
  renderer_.reset();
  while (glGetError() != GL_NO_ERROR) {
  }  // it has deleted things that were gone
  context_ = SDL_GL_GetCurrentContext();
  if (!context_ && !(context_ = SDL_GL_CreateContext(window_))) Fail(SDL_GetError());
  renderer_ = std::make_unique<Renderer>();
}

void GlContext::Close() {
  renderer_.reset();
  if (context_) SDL_GL_DeleteContext(std::exchange(context_, nullptr));
  if (window_) SDL_DestroyWindow(std::exchange(window_, nullptr));
  if (std::exchange(videoStarted_, false)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void GlContext::Fail(const std::string& reason) {
  Close();
  throw std::runtime_error("Can't draw: " + reason);
}

}  // namespace engine
