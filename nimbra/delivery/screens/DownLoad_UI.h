#pragma once

#include <array>
#include <vector>

#include "nimbra/Engine.h"

namespace engine {
class Image;
}

namespace nimbra {

// A decoration for a waiting screen: a phone and a teacher fly in before three scrolling layers.
class DownLoad_UI : public Component {
 public:
  void Describe(Fields& fields) override;

  void SetLineWidth(float per);

  Refs<Image> TwoTeacher;
  std::array<Color, 2> Col;  // they fade from the first to the second
  Ref<SceneObject> Phone, Phone_End, Teacher, Teacher_End;
  Ref<SceneObject> EndPhoneRect, DownImageRect, BGRect, FillImage_rect;
  Refs<SceneObject> Line01, Line02, Line03;  // each a row of equal tiles
  float moveTime = 0.3f;

 private:
  struct Layer {
    Refs<SceneObject> tiles;
    float direction;
    float secondsPerTile;
    float travelled = 0;
    int wrapped = 0;

    void Scroll(float seconds);
  };

  void OnCreate() override;
  void OnDisable() override { scrolling_.Stop(); }
  void FitToCanvas();
  Routine Animate();

  RoutineHandle scrolling_;
  float allLength_ = 0;
};

}  // namespace nimbra
