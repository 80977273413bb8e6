#pragma once

#include <optional>
#include <vector>

#include "engine/core/Decoration.h"
#include "engine/motion/Curve.h"
#include "nimbra/games/kit/GameModule.h"
#include "nimbra/lesson/book/BookFigures.h"
#include "nimbra/props/DrawingUIDeal.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// Each page comes under a veil. The child rubs it free, its line comes out below it, and the
// teacher reads that slowly.
class DrawingLessonModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  Routine Story() override;
  void SetTextureRect();
  Routine ComeIn(int page);
  Routine Demonstrate();
  void OnLateUpdate() override;
  void DownDeal();
  Routine ClearTextureDirty(int page);
  Routine GoOut();
  void Cheer();

  Curve LineMove{{0, 0}, {1, 1}};
  Ref<SceneObject> PageRect;
  Ref<RawImage> PageTexture;
  Decoration<SceneObject> Figures;  // which live once it is free
  Ref<DrawingUIDeal> DrawingUI;
  Ref<SceneObject> TextBgRect;  // the strip, which lies behind the page
  Ref<SkeletonView> DrawingSpine;
  Decoration<SceneObject> Brush;  // under the child's finger
  Ref<SceneObject> Effect;
  Decoration<SceneObject> Painter;  // who is glad once all pages are free

  BookFigures figures_;
  std::vector<int> _pageList;
  Vec3 _textBgOldPos{0};
  RoutineHandle demonstration_;
};

}  // namespace nimbra
