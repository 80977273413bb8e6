#pragma once

#include <memory>

#include "engine/draw/Image.h"
#include "engine/ui/Text.h"
#include "nimbra/Engine.h"

namespace nimbra {

// One lesson of the map, and the line to the next.
class EachProgress : public Component {
 public:
  void Describe(Fields& fields) override;

  Ref<Text> LessonNum;
  Ref<Image> LineProgress;
  Ref<Image> LessonState;
  Ref<Image> Line;  // carries a `LineFollow`
  Ref<Text> StarNum;
  bool Last = false;

  void Init(int index, bool last);  // the first lesson has index 0 and shows 1
  void SetLessonState(std::shared_ptr<Sprite> sprite);
  void SetLessonProgress(float amount) { LineProgress->fillAmount = amount; }

  // `node->SetLinePoint(next->GetLinePoint())`
  void SetLinePoint(SceneObject* a);
  SceneObject* GetLinePoint() const { return LessonState->object; }

  void SetStarNum(int num);
  void ResetStarNum();  // an empty count becomes 0
  // Lifts the picture and the number by `height`, while the picture's animator plays its first
  // clip.
  void SetStarAnim(float height);

 private:
  Routine MoveLessonState(float height);
};

}  // namespace nimbra
