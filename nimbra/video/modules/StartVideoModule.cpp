#include "nimbra/video/modules/StartVideoModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Animator.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/show/Applause.h"

namespace nimbra {
namespace {

constexpr char kCurtains[] = "StartVideo";
constexpr float kSlideSeconds = 0.5f;
constexpr float kMaskSeconds = 0.7f;  // until what is behind the audience can be seen again
constexpr float kSitsAfter = 1.4f;    // when he has left the stage

// Where the audience is out of sight, to the right.
Vec2 Beside(const SceneObject& audience) { return {audience.Size().x, 0}; }

}  // namespace

void StartVideoModule::Describe(Fields& fields) {
  PlainVideoModule::Describe(fields);
  fields("theatre", theatre);
}

void StartVideoModule::OnInit() {
  PlainVideoModule::OnInit();
  view->color = kBlack;
}

void StartVideoModule::OnStartSentenceFinish() {
  PlainVideoModule::OnStartSentenceFinish();
  LessonPanel& panel = *LessonPanel::OfLesson();
  panel.SetRightMaskAlpha();
  audience_ = Instantiate("LessonModule/Video/Audience", &*panel.object->Find("Right/Sheet"));
  Tween::MoveAnchored(audience_, Beside(*audience_), kSlideSeconds).From();
  SceneObject* mascot = audience_->FindBelow<SkeletonView>()->object;
  Tween::Scale(mascot, 0, 0.4f).From().After(kSitsAfter).With(Ease::OutBack);
}

void StartVideoModule::TweenContentGO() {
  theatre->Play(kCurtains).Then(this, [this] { NextStep(); });
}

// The mascot leaves his armchair with it, and only then cheers among the others.
void StartVideoModule::Celebrate() {
  LessonPanel::OfLesson()->ResetRightMaskAlpha();
  Tween::MoveAnchored(audience_, Beside(*audience_), kSlideSeconds)
      .After(kMaskSeconds)
      .Then(this, [this] { Applaud(object, {}); });
}

void StartVideoModule::OnEndSentenceFinish() {
  LetWordsBow();
  theatre->speed = -1;
  theatre->Play(kCurtains, 1).Then(this, [this] {
    if (!Enabled()) return;  // it was skipped meanwhile
    Print("环节结束，进入下一个环节");
    PlainVideoModule::OnEndSentenceFinish();
  });
}

void StartVideoModule::End() {
  PlainVideoModule::End();
  Platform().ReinitSound(1);
}

// Also when it is skipped.
void StartVideoModule::OnDisable() {
  PlainVideoModule::OnDisable();
  if (audience_) audience_->Destroy();
}

}  // namespace nimbra
