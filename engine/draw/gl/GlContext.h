#pragma once

#include <memory>
#include <string>

struct SDL_Window;

namespace engine {

class Renderer;

// The stage's GL context and all that lives in it. A service, closed until somebody draws.
class GlContext {
 public:
  static bool HasDisplay();

  GlContext();
  ~GlContext();

  // As large as the stage's screen. Throws when it can't be opened.
  void OpenWindow(const std::string& title);
  SDL_Window* Window() const { return window_; }
  bool IsOpen() const { return renderer_ != nullptr; }

  // After the driver has dropped the context, as it may while the app is away. SDL has made another
  // by then; all that lived in the old one comes back as it is drawn.
  void Renew();

  // Opens a context that needs no display if there is none yet; throws when that fails.
  Renderer& GetRenderer();

 private:
  void Open(const std::string& title, bool visible);
  void Close();
  [[noreturn]] void Fail(const std::string& reason);

  bool videoStarted_ = false;
  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  std::unique_ptr<Renderer> renderer_;
};

}  // namespace engine
