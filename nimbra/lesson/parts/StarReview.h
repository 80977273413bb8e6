#pragma once

#include "engine/core/Fields.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/teacher/camera/StickerManager.h"
#include "nimbra/teacher/speech/RecordManager.h"

namespace nimbra {

// A module that shows each word or page with the stars that it has earned before, and lets the
// child top them up. The screen is recorded meanwhile.
template <class Module>
class StarReview : public Module {
 public:
  void Describe(Fields& fields) override {
    Module::Describe(fields);
    fields("Star2Object", Star2Object)("Star3Object", Star3Object);
  }
  void LostUserFace() override { this->pauseModule = true; }
  void FindUserFace() override { this->pauseModule = false; }

 protected:
  static constexpr int kFullStars = 3;

  void SayStartSentence() override {
    LessonRoom::S().SetIsReviewModule(true);
    Module::SayStartSentence();
    RecordManager::S().StartRecordingScreen();
  }
  void OnEndSentenceFinish() override {
    RecordManager::S().StopRecordingScreen();
    Module::OnEndSentenceFinish();
  }

  int StoredStarsOf(int item) const {
    return SaveLessonManager::S().UserReadingStar.GetData(this->CURRENT_LESSON_TYPE(), item);
  }
  void MarkStars(int stars) {
    Star2Object->SetActive(stars >= 2);
    Star3Object->SetActive(stars >= kFullStars);
  }

  // Between two items: the teacher calls a child whose face is lost, and waits.
  Routine WaitForFace() {
    while (this->pauseModule) {
      this->hasPauseModule = true;
      this->FaceHasLostSentence();
      co_await Until([this] { return !this->pauseModule; });
      co_await this->FaceHasFindSentence();
    }
    this->hasPauseModule = false;
  }

  static void EndReview() {
    if (StickerManager* stickers = StickerManager::Current()) stickers->HideAll();
    LessonRoom::S().SetIsReviewModule(false);
  }

 private:
  // Also when the child skips it.
  void OnDisable() override {
    if (LessonRoom* room = LessonRoom::TryGet()) room->SetIsReviewModule(false);
  }

  Ref<SceneObject> Star2Object, Star3Object;
};

}  // namespace nimbra
