/*
 * Shows one lesson of a path: its number, state picture, stars and the line leading on. `Init`
 * sets the number and the line, the setters fill in the rest, and `SetStarAnim` plays a clip while
 * a routine lifts picture and number together.
 */
#include "nimbra/widgets/map/EachProgress.h"

#include "engine/core/Fields.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Clip.h"
#include "nimbra/widgets/map/LineFollow.h"

namespace nimbra {

namespace {

constexpr float kRiseSeconds = 0.5f;

}  // namespace

void EachProgress::Describe(Fields& fields) {
  fields("LessonNum", LessonNum)("LineProgress", LineProgress)("LessonState", LessonState);
  fields("Line", Line)("StarNum", StarNum)("Last", Last);
}

void EachProgress::Init(int index, bool last) {
  Last = last;
  // Indexes count from 0, so index 0 shows as 1.
  LessonNum->SetText(std::to_string(index + 1));
  Line->object->SetActive(!last);
}

void EachProgress::SetLessonState(std::shared_ptr<Sprite> sprite) {
  LessonState->sprite = std::move(sprite);
  LessonState->SetNativeSize();
}

void EachProgress::SetLinePoint(SceneObject* a) {
  Line->object->Get<LineFollow>()->Init(GetLinePoint(), a);
}

void EachProgress::SetStarNum(int num) { StarNum->SetText(std::to_string(num)); }

void EachProgress::ResetStarNum() {
  // Fills in a 0 only where no text stands; a number already shown is kept.
  if (StarNum->GetText().empty()) SetStarNum(0);
}

void EachProgress::SetStarAnim(float height) {
  Animator* animator = LessonState->object->Get<Animator>();
  // The first clip is played, whatever its name; without one the rise still happens.
  if (animator && animator->clips && !animator->clips->clips.empty()) {
    animator->Play(animator->clips->clips.front().name);
  }
  StartRoutine(MoveLessonState(height));
}

Routine EachProgress::MoveLessonState(float height) {
  // Both starts are taken before the move, so each step is measured from them: height 40 at share
  // 0.5 is 20 up, not added to the last step.
  const Vec3 startPos = LessonState->object->LocalPosition();
  const Vec3 numPos = LessonNum->object->LocalPosition();
  co_await Over(kRiseSeconds, [&](float share) {
    const Vec3 rise(0, height * share, 0);
    LessonState->object->SetLocalPosition(startPos + rise);
    LessonNum->object->SetLocalPosition(numPos + rise);
  });
}

}  // namespace nimbra
