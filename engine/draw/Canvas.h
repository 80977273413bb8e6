#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Camera.h"

namespace engine {

// The top of a tree of UI. It sizes, scales and places its object so that it fills its camera's
// picture. A canvas without a camera is 10 world units high, around the origin, and drawn over all
// cameras. One below another canvas is an ordinary rectangle, but a sort order other than 0 lifts
// it out of the sibling order.
class Canvas final : public Component {
 public:
  // What a screen of another shape keeps of the reference size.
  enum class Match {
    Both,  // at least the width and the height
    Width,
    Height,
    Pixels,  // nothing: a unit is a pixel
  };

  void Describe(Fields& fields) override;

  int sortOrder = 0;  // among the canvases of one camera: the greater is drawn later
  Vec2 referenceSize{1920, 1080};
  float planeDistance = 100;  // from the camera

  Camera* GetCamera() const;  // of the outermost canvas
  void SetCamera(Camera* camera);
  void SetMatch(Match match);

  const Canvas& Outermost() const;
  float ScaleFactor() const;  // pixels for one unit
  View GetView() const;

 private:
  void OnCreate() override;
  void OnLateUpdate() override;
  void OnLayout() override { FitToView(); }
  void FitToView();
  float ScaleIn(const View& view) const;

  Ref<Camera> camera_;
  Match match_ = Match::Both;
};

}  // namespace engine
