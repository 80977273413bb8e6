#include "engine/draw/Display.h"

#include <SDL.h>

#include <thread>

#include "engine/core/Stage.h"
#include "engine/draw/Afterimage.h"
#include "engine/draw/Background.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/Texture.h"
#include "engine/draw/WindowEvents.h"
#include "engine/draw/gl/GlContext.h"
#include "engine/draw/gl/Heap.h"
#include "engine/draw/gl/Renderer.h"
#include "engine/io/Files.h"

namespace engine {
namespace {

// Of a frame's length.
constexpr double kSlightDelay = 0.25;
constexpr double kSlightestDelay = 0.05;  // after a longer one

struct Pace {
  double frameSeconds = kFrameSeconds;
};

void DrawIntoWindow() {
  GlContext& context = Service<GlContext>();
  if (IsMinimized(context.Window())) return;
  if (context.GetRenderer().DrawWindow()) SDL_GL_SwapWindow(context.Window());
}

// What only the graphics card holds goes with its context, which an app that is sent to the
// background may lose.
class KeptPicture : public Object {
 public:
  KeptPicture() {
    Stage::Current().backgroundChanged.Add(this, [this](bool away) {
      const std::shared_ptr<Texture> texture = away ? texture_.lock() : nullptr;
      if (texture) texture->Edit() = Service<GlContext>().GetRenderer().Read(texture);
    });
  }

  void Set(const std::shared_ptr<Texture>& texture) {
    texture_ = texture;
    frame_ = Now().frame;
  }
  bool IsNew() const { return Now().frame - frame_ < 2; }

 private:
  std::weak_ptr<Texture> texture_;
  int64_t frame_ = -2;
};

// A picture that is kept stands before all else. What it shows is let go two frames later, and
// makes room for the next screen.
void DrawForNobody() {
  if (Service<KeptPicture>().IsNew()) return;
  Service<GlContext>().GetRenderer().DrawScreen();
  glFinish();
}

Strips DrawAndReadScreen() {
  Renderer& renderer = Service<GlContext>().GetRenderer();
  renderer.DrawScreen(true);
  return renderer.ReadScreen();
}

}  // namespace

Pixels TakePicture() { return Gathered(DrawAndReadScreen()); }

bool SavePicture(const std::filesystem::path& file) {
  std::string png;
  Guarded([&] { png = EncodePng(DrawAndReadScreen()); });
  if (png.empty()) return false;
  if (WriteFile(std::filesystem::absolute(file), png)) return true;
  LogError("Can't write the picture " + file.string());
  return false;
}

std::shared_ptr<Texture> KeepPicture() {
  if (!Service<GlContext>().IsOpen()) return nullptr;
  Renderer& renderer = Service<GlContext>().GetRenderer();
  // What fades just now would stay in the picture half gone.
  Afterimage::All fading = std::exchange(Service<Afterimage::All>(), {});
  renderer.DrawScreen(true);
  Service<Afterimage::All>() = std::move(fading);
  const std::shared_ptr<Texture> picture = renderer.TakeScreen();
  Service<KeptPicture>().Set(picture);
  return picture;
}

void SetFrameRate(int framesPerSecond) {
  Service<Pace>().frameSeconds = framesPerSecond > 0 ? 1.0 / framesPerSecond : kFrameSeconds;
}

bool HasDisplay() { return GlContext::HasDisplay(); }

Display::Display(const Options& options) : options_(options) {
  heap::KeepWhatIsFreed();
  Event<>& draw = Stage::Current().At(Phase::Draw);
  if (options.kind == Kind::Window) {
    Service<GlContext>().OpenWindow(options.title);
    draw.Add(this, DrawIntoWindow);
  } else if (options.kind == Kind::Offscreen) {
    Service<GlContext>().GetRenderer();
    draw.Add(this, DrawForNobody);
  }
  const auto beginAnew = [this](bool) { due_ = std::chrono::steady_clock::now(); };
  Stage::Current().backgroundChanged.Add(this, beginAnew);  // the time away is no long frame
  beginAnew(false);
}

bool Display::Frame() {
  const bool hasty = Now().frame < options_.hastyFrames;
  if (hasty) due_ = std::chrono::steady_clock::now();
  Stage::Current().clock.paced = options_.paced && !hasty;
  const double seconds = options_.paced ? AwaitFrame() : kFrameSeconds;
  if (options_.kind == Kind::Window && !DeliverWindowEvents(Service<GlContext>().Window())) {
    return false;
  }
  if (!Service<Background>().IsAway()) Stage::Current().Frame(seconds);
  return true;
}

// Returns the frame's length. A slight delay is caught up with, and thirty frames a second stay
// exactly thirty. A longer one counts into the frame, so that all moves as far as it is seen to,
// and the stage keeps step with its sounds. Where every frame is late, each counts for what it
// took.
double Display::AwaitFrame() {
  using namespace std::chrono;
  const double length = Service<Pace>().frameSeconds;
  std::this_thread::sleep_until(due_);
  const auto now = steady_clock::now();
  const double late = duration<double>(now - due_).count();
  isLate_ = late > (isLate_ ? kSlightestDelay : kSlightDelay) * length;
  due_ = (isLate_ ? now : due_) + duration_cast<nanoseconds>(duration<double>(length));
  return length + (isLate_ ? late : 0);
}

}  // namespace engine
