#pragma once

#include <memory>
#include <vector>

#include "nimbra/framework/UIPanel.h"

namespace engine {
class Graphic;
class Image;
class Slider;
struct Sprite;
class Text;
}  // namespace engine

namespace nimbra {

// The sweets that a lesson has earned, on a table. No lesson opens it at present, and the steps of
// its scene are for whoever does to put in order.
class LessonEndPanel : public UIPanel {
 public:
  void Describe(Fields& fields) override;

  // Sets the scene and lets the stars in. Then the object's components are asked for "StarAnim".
  void SetCandy(const std::vector<std::shared_ptr<Sprite>>& candys, const std::vector<int>& count);
  void ZibboTween();  // takes the mascot's picture away, and back to its place
  RoutineHandle RaiseExp(float target);
  void FlowerFade();  // and closes

 private:
  void OnOpen() override;
  Routine LetStarsIn();
  Routine Raising(float target);

  Ref<SceneObject> BGRect, _starBG, _zibbo, _table;
  Ref<SceneObject> _starBGFrom, _zibboFrom, _tableStart;  // where those three start
  Ref<Graphic> _flowers;
  Refs<Image> _candyIconList;
  Refs<Text> _candyCountList;
  Ref<Slider> _expSlider;
  float _starBGTime = 0.5f;
  float _zibboTime = 0.5f;
  float _flowerTime = 0.5f;
  float _expSliderSpeed = 0.02f;  // a frame

  Vec3 _startPos{0}, _zibboPos{0};
};

}  // namespace nimbra
