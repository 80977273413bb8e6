#pragma once

#include <map>
#include <memory>

#include "engine/draw/Pixels.h"
#include "engine/draw/gl/Gpu.h"
#include "engine/draw/gl/Painter.h"
#include "engine/draw/gl/SolidLayer.h"

namespace engine {

// Draws what the cameras and canvases of the present stage show. Needs a current GL context.
class Renderer {
 public:
  Renderer();

  // False if the picture is not whole: some of what it shows comes with the next.
  bool DrawWindow();
  bool DrawScreen(bool whole = false);  // into a texture
  Strips ReadScreen();
  std::shared_ptr<Texture> TakeScreen();       // the next is drawn into another
  std::shared_ptr<Texture> TakeSmallScreen();  // at half its size, if it is large

  bool ShowsStage() const { return showsStage_; }  // it has drawn the screen before
  // What an object and all below it show on their canvases, and nothing else; null if they show
  // nothing. A large picture is kept at half its size.
  struct Part {
    std::shared_ptr<Texture> picture;
    Rect pixels;  // from the bottom left of the screen
  };
  Part TakePart(const SceneObject& part);

  Pixels Read(const std::shared_ptr<Texture>& target);

  Pixels DrawAndRead(const std::shared_ptr<Texture>& target);

 private:
  void MakeScreen();
  bool DrawFrame(const Surface& screen, bool whole);
  void DrawTargets(const Scenery& scenery);
  void DrawCamera(const Scenery& scenery, const Camera& camera, const Surface& target);
  void DrawSpace(const Scenery& scenery, const Camera& camera, const Surface& surface);
  void Lay(const SolidLayer& layer, bool opaque, const Surface& surface);
  void DrawSheets(const Scenery& scenery, const Camera* camera, const Surface& surface);
  SolidLayer& LayerFor(const Camera& camera, glm::ivec2 size);
  Surface SurfaceOf(const std::shared_ptr<Texture>& target);

  Gpu gpu_;
  Painter painter_{gpu_};
  std::shared_ptr<Texture> screen_;
  bool showsStage_ = false;
  std::map<const Camera*, std::unique_ptr<SolidLayer>> layers_;
};

}  // namespace engine
