#pragma once

#include <string>

#include "nimbra/video/player/VideoPiece.h"

namespace engine {
class Image;
}

namespace nimbra {

// A picture over the film: one to tap, one to drag, or the target of one.
class OptionIntercationObject : public VideoPiece {
 public:
  void Describe(Fields& fields) override;

  Ref<Image> image;
  std::string picture;  // its address
  int index = 0;
  int correct = 0;
  Vec2 coordinate{0};  // on the canvas
  float radius = 0;

  void FadeIn();
  void FadeOut();  // and is destroyed
  void OnClick(const std::string& hideEffect);

 private:
  bool TakesPresses() const override { return Movable; }  // taps are judged by the kind above
  void OnUpdate() override;

  float alphaSpeed = 0;  // a frame
};

}  // namespace nimbra
