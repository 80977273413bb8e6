/*
 * Draws the pictures of the stage: a whole frame, a part of it, or what cameras draw into
 * textures. For a frame the layout is settled and a `Scenery` gathered; then come the cameras' own
 * targets, the cameras on the screen, and at last the sheets that have no camera. For a camera,
 * `DrawSpace` goes before its sheets, so that these lie on top. `Intake` has to begin before
 * anything is drawn, as it tells in the end whether something was left out.
 */
#include "engine/draw/gl/Renderer.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <set>

#include "engine/core/Newcomers.h"
#include "engine/core/Stage.h"
#include "engine/core/World.h"
#include "engine/draw/Afterimage.h"
#include "engine/draw/Graphic.h"
#include "engine/draw/RenderTexture.h"
#include "engine/draw/Solid.h"
#include "engine/draw/TextureCompression.h"
#include "engine/draw/gl/GpuTexture.h"
#include "engine/draw/gl/Intake.h"

namespace engine {
namespace {

Mat4 WorldToClip(const View& view, const Surface& surface) {
  return glm::scale(Mat4(1), {1, surface.topFirst ? -1 : 1, 1}) * view.projection * view.worldToEye;
}

View ViewOf(const Camera* camera) { return camera ? camera->GetView() : OverlayView(); }

// What a camera draws into.
Surface PartOf(Surface target, const Camera& camera) {
  const Rect pixels = camera.PixelRect();
  // Takes the target's viewport to start at 0. In 600 rows, a camera's rows 0 to 200 become 400 to
  // 600 where the top row comes first.
  const int height = target.viewport.max.y;
  target.viewport = target.topFirst ? PixelBox{{pixels.min.x, height - pixels.max.y},
                                               {pixels.max.x, height - pixels.min.y}}
                                    : PixelBox{pixels.min, pixels.max};
  return target;
}

constexpr int kMostPixelsKept = 512 * 512;

int Area(glm::ivec2 size) { return size.x * size.y; }

// Whether an item was seen of an object or of anything below it, their afterimages included.
bool WasSeenOf(const SceneObject& part, const Scenery::Item& item) {
  SceneObject* object = item.graphic->object;
  if (const Afterimage* image = object->Root()->Get<Afterimage>()) return image->IsWithin(part);
  return object->IsWithin(&part) && !Service<Newcomers>().contains(item.graphic);
}

// The graphics on no canvas that a camera takes, the farthest first.
std::vector<Scenery::Item> LooseItems(const Scenery& scenery, const Camera& camera) {
  std::vector<Scenery::Item> items;
  for (const Scenery::Item& item : scenery.loose) {
    if (camera.layers.Has(item.graphic->object->layer)) items.push_back(item);
  }
  const Mat4 worldToEye = camera.GetView().worldToEye;
  // The depth is that of an item's origin alone, however large the item is. The sort is stable, so
  // that items at the same depth keep the order of the scenery.
  std::stable_sort(items.begin(), items.end(), [&](const auto& a, const auto& b) {
    return (worldToEye * a.placing.toWorld[3]).z > (worldToEye * b.placing.toWorld[3]).z;
  });
  return items;
}

// What a solid may expect, and what it may have left changed.
void ResetForSolids() {
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  // `glClear` obeys this mask and the next one, so both have to be on before a layer is cleared.
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glBlendEquation(GL_FUNC_ADD);
  for (GLenum feature : {GL_BLEND, GL_CULL_FACE, GL_POLYGON_OFFSET_FILL}) glDisable(feature);
  glBindVertexArray(0);
}

}  // namespace

Renderer::Renderer() {
  glFrontFace(GL_CW);  // targets are upside down
  glDisable(GL_DITHER);
  Service<TextureCompression>().supported = GpuTexture::CompressionPays();
  Brush::MakeCommonPrograms(gpu_);
}

bool Renderer::DrawWindow() {
  screen_.reset();
  return DrawFrame({.viewport = {{0, 0}, Stage::Current().ScreenSize()}, .topFirst = false}, false);
}

void Renderer::MakeScreen() {
  const glm::ivec2 size = Stage::Current().ScreenSize();
  if (screen_ && screen_->Size() == size) return;
  gpu_.MakeRoom();
  screen_ = std::make_shared<Texture>(size, kBlack);
}

bool Renderer::DrawScreen(bool whole) {
  MakeScreen();
  return DrawFrame(SurfaceOf(screen_), whole);
}

bool Renderer::DrawFrame(const Surface& screen, bool whole) {
  gpu_.MakeRoom();
  showsStage_ = true;
  Service<Intake>().Begin(whole);
  World::Current().SettleLayout();
  const Scenery scenery;
  DrawTargets(scenery);
  screen.Clear(kBlack);
  for (const Camera* camera : scenery.cameras) {
    if (!camera->target) DrawCamera(scenery, *camera, screen);
  }
  DrawSheets(scenery, nullptr, screen);

  // Compares addresses only, as a camera that has gone can't be asked any more.
  std::erase_if(layers_, [&](const auto& entry) {
    return std::count(scenery.cameras.begin(), scenery.cameras.end(), entry.first) == 0;
  });
  return Service<Intake>().IsWhole();
}

Strips Renderer::ReadScreen() { return gpu_.For<GpuTexture>(screen_).ReadBack(); }

std::shared_ptr<Texture> Renderer::TakeScreen() {
  gpu_.For<GpuTexture>(screen_).MakeOpaque();
  return std::exchange(screen_, nullptr);
}

std::shared_ptr<Texture> Renderer::TakeSmallScreen() {
  DrawScreen(true);
  const glm::ivec2 size = screen_->Size();
  // 1280 by 720 is more than 512 by 512 and becomes 640 by 360. It is halved only once, so a very
  // large screen stays above that limit.
  const auto picture = std::make_shared<Texture>(Area(size) > kMostPixelsKept ? size / 2 : size);
  painter_.Cover(SurfaceOf(picture), kWhite, screen_, true);
  gpu_.For<GpuTexture>(picture).MakeOpaque();
  if (Gpu::DrawsInSoftware()) glFinish();
  return picture;
}

// Draws into `screen_`, so the picture there is lost, unless no sheet shows anything of the part.
// Loose graphics and solids are not looked at.
Renderer::Part Renderer::TakePart(const SceneObject& part) {
  World::Current().SettleLayout();
  Scenery scenery;
  for (Scenery::Sheet& sheet : scenery.sheets)
    std::erase_if(sheet.items, [&](const Scenery::Item& item) { return !WasSeenOf(part, item); });
  std::erase_if(scenery.sheets, [](const Scenery::Sheet& sheet) {
    return sheet.items.empty() || (sheet.camera && sheet.camera->target);
  });
  if (scenery.sheets.empty()) return {};

  gpu_.MakeRoom();
  MakeScreen();
  Service<Intake>().Begin(true);
  const Surface screen = SurfaceOf(screen_);
  screen.Clear(kTransparent);
  PixelBox seen;
  for (const auto& [canvas, camera, items] : scenery.sheets) {
    const Surface surface = camera ? PartOf(screen, *camera) : screen;
    seen = seen.With(painter_.Paint(scenery, items, surface, WorldToClip(ViewOf(camera), surface)));
  }
  if (seen.IsEmpty()) return {};

  // Whole pixels of the half size: each is the mean of four. Where the screen has an odd number,
  // the last one reaches beyond its edge.
  const glm::ivec2 size = screen_->Size();
  const int step = Area(seen.Size()) > kMostPixelsKept ? 2 : 1;
  const auto wholeSteps = [step](glm::ivec2 pixels) { return (pixels + step - 1) / step; };
  // With a step of 2, a span from 11 to 901 is widened to 10 and 902, and the picture is 446 wide.
  seen = {seen.min / step * step, wholeSteps(seen.max) * step};
  const auto picture = std::make_shared<Texture>(seen.Size() / step);
  // The whole screen at the new size, moved so that `seen` starts at the origin: for a width of
  // 1281 and a start at 10, from -5 to 636. What lies outside the picture is cut off.
  const PixelBox whole{-seen.min / step, wholeSteps(size) - seen.min / step};
  // For that width, 641 pixels take 1282 texels, so the right end is 1282 / 1281. With 1, a pixel
  // would take slightly less than two texels.
  const Rect texels{Vec2(0), Vec2(wholeSteps(size) * step) / Vec2(size)};
  painter_.Cover({SurfaceOf(picture).framebuffer, whole}, kWhite, screen_, true, texels);
  if (Gpu::DrawsInSoftware()) glFinish();
  // Rows are counted from the top in the texture but from the bottom in the rectangle: with 720
  // rows, 100 to 300 become 420 to 620.
  return {picture, {Vec2(seen.min.x, size.y - seen.max.y), Vec2(seen.max.x, size.y - seen.min.y)}};
}

Pixels Renderer::Read(const std::shared_ptr<Texture>& target) {
  return Gathered(gpu_.For<GpuTexture>(target).ReadBack());
}

Pixels Renderer::DrawAndRead(const std::shared_ptr<Texture>& target) {
  gpu_.MakeRoom();
  Service<Intake>().Begin(true);
  World::Current().SettleLayout();
  DrawTargets(Scenery());
  return Read(target);
}

// A target that no camera draws into keeps its last picture.
void Renderer::DrawTargets(const Scenery& scenery) {
  std::set<const Texture*> cleared;
  for (const Camera* camera : scenery.cameras) {
    if (!camera->target) continue;
    // Only the first camera of a target clears it; those after it add to the picture.
    if (cleared.insert(camera->target.get()).second) SurfaceOf(camera->target).Clear(kTransparent);
    DrawCamera(scenery, *camera, SurfaceOf(camera->target));
  }
}

void Renderer::DrawCamera(const Scenery& scenery, const Camera& camera, const Surface& target) {
  const Surface surface = PartOf(target, camera);
  if (surface.viewport.IsEmpty()) return;
  DrawSpace(scenery, camera, surface);
  DrawSheets(scenery, &camera, surface);
}

// The background, the solids, and the graphics that stand among them.
void Renderer::DrawSpace(const Scenery& scenery, const Camera& camera, const Surface& surface) {
  const View view = camera.GetView();
  const std::vector<Scenery::Item> items = LooseItems(scenery, camera);
  std::vector<Solid*> solids = scenery.solids;
  std::erase_if(solids, [&](Solid* solid) { return !camera.layers.Has(solid->object->layer); });
  if (solids.empty()) {
    painter_.Cover(surface, camera.background);
    painter_.Paint(scenery, items, surface, WorldToClip(view, surface));
    return;
  }

  SolidLayer& layer = LayerFor(camera, surface.viewport.Size());
  const SolidPass pass{camera, view.worldToEye, WorldToClip(view, layer.GetSurface()), gpu_};
  ResetForSolids();
  layer.GetSurface().Clear(camera.background);
  for (Solid* solid : solids) {
    // Asks for a single byte, as what a solid will bring isn't known here. Once the frame's limit
    // is reached the remaining solids are left out, and the refusal itself makes `DrawFrame`
    // return false.
    if (!Service<Intake>().HasRoomFor(1)) break;
    Guarded([&] { solid->Draw(pass); });
    ResetForSolids();
  }
  // Graphics are hidden by solids in front of them but leave no depth themselves, or a transparent
  // one could hide another. The mask stays off until the next `ResetForSolids`.
  glDepthMask(GL_FALSE);
  painter_.Paint(scenery, items, layer.GetSurface(), pass.worldToClip);
  glDisable(GL_DEPTH_TEST);
  Lay(layer, camera.background.a >= 1, surface);
}

// A layer of twice the size is smooth by itself. Of a smaller one each pixel takes the mean of two
// points: in software, a second plain pass costs much less than a larger layer.
void Renderer::Lay(const SolidLayer& layer, bool opaque, const Surface& surface) {
  const Vec2 aside = Vec2(0.6f, 0.3f) / Vec2(layer.Drawn()->Size());
  // The mean needs an opaque layer: only then does the second pass, at half alpha, replace exactly
  // half of the first.
  const bool smooth = layer.IsTwiceAsLarge() || !layer.Drawn()->smooth || !opaque;
  if (smooth) return painter_.Cover(surface, kWhite, layer.Drawn(), opaque);
  painter_.Cover(surface, kWhite, layer.Drawn(), opaque, {-aside, 1.0f - aside});
  painter_.Cover(surface, kWhite.WithAlpha(0.5f), layer.Drawn(), false, {aside, 1.0f + aside});
}

void Renderer::DrawSheets(const Scenery& scenery, const Camera* camera, const Surface& surface) {
  const Mat4 worldToClip = WorldToClip(ViewOf(camera), surface);
  for (const Scenery::Sheet& sheet : scenery.sheets) {
    if (sheet.camera == camera) painter_.Paint(scenery, sheet.items, surface, worldToClip);
  }
}

SolidLayer& Renderer::LayerFor(const Camera& camera, glm::ivec2 size) {
  std::unique_ptr<SolidLayer>& layer = layers_[&camera];
  // A camera's layer lasts from frame to frame and is replaced only when it no longer suits the
  // size or the camera.
  if (!layer || !layer->Suits(size, camera))
    layer = std::make_unique<SolidLayer>(gpu_, size, camera);
  return *layer;
}

Surface Renderer::SurfaceOf(const std::shared_ptr<Texture>& target) {
  return {gpu_.For<GpuTexture>(target).Framebuffer(), {{0, 0}, target->Size()}};
}

}  // namespace engine
