#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/draw/Pixels.h"

namespace engine {

class Texture;

// What is on the screen now. Works on any stage at any time: no earlier frame need have been drawn.
// Throws where there is no OpenGL ES 3.
Pixels TakePicture();
// The same as a PNG file; false with a line in the log when that fails.
bool SavePicture(const std::filesystem::path& file);

// The same as a texture to draw with, for those who take away what it shows. Null where nothing is
// drawn.
std::shared_ptr<Texture> KeepPicture();

// For a paced display. Many movements are a fixed step a frame, so they are made for 30.
void SetFrameRate(int framesPerSecond);

// Whether there is a display to open a window on. For a program's own start.
bool HasDisplay();

// Runs the frames of the present stage and shows them: `while (display.Frame()) {}`.
class Display : public Object {
 public:
  enum class Kind {
    None,       // draws nothing
    Offscreen,  // draws every frame, for nobody
    Window,     // resizable; gives the stage its pointer, keys and focus
  };
  struct Options {
    Kind kind = Kind::Window;
    bool paced = true;    // 30 frames a second by the wall clock; else as fast as they come
    int hastyFrames = 0;  // so many at the stage's start are not paced: they show nothing yet
    std::string title;
  };

  explicit Display(const Options& options);  // throws when it can't be opened

  // Waits until the next frame is due and runs it, unless the stage is in the background. False
  // once the user has closed the window.
  bool Frame();

 private:
  double AwaitFrame();

  Options options_;
  std::chrono::steady_clock::time_point due_ = std::chrono::steady_clock::now();
  bool isLate_ = false;
};

}  // namespace engine
