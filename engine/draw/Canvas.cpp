/*
 * Fits the outermost canvas to the pixels and the sight of its camera, or to the overlay if it has
 * none. Creation, layout, a resized screen, a new camera or match, and late updates all lead to
 * `FitToView`, which overwrites the object's pivot, size, scale, rotation and position. A canvas
 * further in asks the outermost one for its camera and scale.
 */
#include "engine/draw/Canvas.h"

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"

namespace engine {

void Canvas::Describe(Fields& fields) {
  fields("camera", Optional(camera_))("sortOrder", sortOrder)("planeDistance", planeDistance);
  fields("referenceSize", referenceSize);
  fields.Choice("match", match_, {"both", "width", "height", "pixels"});
}

Camera* Canvas::GetCamera() const { return Outermost().camera_; }

void Canvas::SetCamera(Camera* camera) {
  camera_ = camera;
  FitToView();
}

void Canvas::SetMatch(Match match) {
  match_ = match;
  FitToView();
}

const Canvas& Canvas::Outermost() const {
  const Canvas* outer = object->Parent() ? object->Parent()->FindAbove<Canvas>() : nullptr;
  return outer ? outer->Outermost() : *this;
}

float Canvas::ScaleFactor() const { return Outermost().ScaleIn(GetView()); }

float Canvas::ScaleIn(const View& view) const {
  // On 2400 by 1080 pixels, a reference of 1920 by 1080 gives 1.25 and 1. `Both` takes the 1, so
  // the canvas becomes 2400 by 1080 units and the whole reference fits.
  const Vec2 scale = glm::max(view.pixels.Size(), 1.0f) / referenceSize;
  // clang-format off
  switch (match_) {
    case Match::Both:   return std::min(scale.x, scale.y);
    case Match::Width:  return scale.x;
    case Match::Height: return scale.y;
    default:            return 1;
  }
  // clang-format on
}

View Canvas::GetView() const {
  const Camera* camera = GetCamera();
  return camera ? camera->GetView() : OverlayView();
}

void Canvas::OnCreate() {
  Stage::Current().screenResized.Add(this, [this] { FitToView(); });
  FitToView();
}

// The camera may have moved. What comes into an empty canvas asks for its layout.
void Canvas::OnLateUpdate() {
  if (camera_ && object->ChildCount() > 0) FitToView();
}

void Canvas::FitToView() {
  // A nested canvas keeps the rectangle it was given.
  if (&Outermost() != this) return;
  const View view = GetView();
  const Vec2 size = glm::max(view.pixels.Size(), 1.0f) / ScaleIn(view);

  // Half the height of what the camera sees at the canvas's distance.
  const float reach = (view.projection * Vec4(0, 0, planeDistance, 1)).w / view.projection[1].y;
  const Quat facing = camera_ ? camera_->object->Rotation() : kNoRotation;
  const float outerScale = object->Parent() ? object->Parent()->WorldScale().y : 1;
  object->SetPivot(Vec2(0.5f));
  object->SetSize(size);
  // World units per canvas unit, without what the parent scales by already: 10 world units over a
  // height of 1080 give about 0.0093. Below a parent scaled to 0 this avoids a division by zero.
  object->SetLocalScale(outerScale != 0 ? 2 * reach / size.y / outerScale : 0);
  object->SetRotation(facing);
  object->SetPosition(camera_ ? camera_->object->Position() + facing * Vec3(0, 0, planeDistance)
                              : Vec3(0));
}

}  // namespace engine
