#include "nimbra/lesson/parts/LivelyFriend.h"

#include "engine/core/Fields.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/earned/LessonStars.h"

namespace nimbra {
namespace {

constexpr char kRest[] = "idle";

}  // namespace

void LivelyFriend::Describe(Fields& fields) { fields("Hop", Hop)("Joy", Joy)("Every", Every); }

void LivelyFriend::OnEnable() {
  if (const LessonStars* stars = LessonStars::TryGet()) stars_ = stars->CurrentStar;
}

void LivelyFriend::OnUpdate() {
  const LessonStars* stars = LessonStars::TryGet();
  if (!stars) return;
  const bool gotStars = stars->CurrentStar > std::exchange(stars_, stars->CurrentStar);
  rested_ += Now().delta;

  SkeletonView& figure = *object->Get<SkeletonView>();
  if (figure.Animation() != kRest || (!gotStars && rested_ < Every)) return;
  rested_ = 0;
  figure.PlayThenLoop(gotStars ? Joy : Hop, kRest);
}

void LivelyFriend::Cheer() {
  SkeletonView& figure = *object->Get<SkeletonView>();
  if (figure.Animation() == kRest) figure.PlayThenLoop(Joy, kRest);
}

}  // namespace nimbra
