#pragma once

#include "engine/io/Json.h"
#include "nimbra/Engine.h"

namespace engine {
class Image;
class RawImage;
class Text;
}  // namespace engine

namespace nimbra {

// One course's card.
class LessonIcon : public Component {
 public:
  void Describe(Fields& fields) override;

  void Init(const Json& course);  // without a course it says "coming soon"
  // 0: dimmed, and no tap gets through; 1: clear.
  void SetHideImage(float level);

  Ref<Text> LessonTitle, Duration, Level, Description, WriteAndIll, ButtonText;
  Ref<RawImage> Icon;
  Ref<SceneObject> ReadGO;
  Ref<Image> HideImage;
  Json JsonData;

 private:
  void ShowCredits(const Json& meta);
  void OnIconClick();

  Color dimmed_ = kTransparent;
};

}  // namespace nimbra
