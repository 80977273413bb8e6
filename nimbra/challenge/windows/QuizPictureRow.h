#pragma once

#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "nimbra/challenge/windows/QuizRow.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {

// The picture of a word or a page.
class QuizPictureRow final : public QuizRow {
 public:
  void Describe(Fields& fields) override {
    QuizRow::Describe(fields);
    fields("picture", picture_)("bright", bright_)("mark", mark_)("rim", rim_);
  }

  void SetData(const QuizItem& item) override {
    mark_->object->SetActive(false);
    rim_->SetActive(false);
    bright_->object->SetActive(false);
    picture_->texture = bright_->texture = DownloadManager::S().GetDownloadedImage(item.picture);
    SetAlpha(1);
  }
  void ShowResult(bool correct) override {
    mark_->object->SetActive(true);
    mark_->Play(correct ? "1" : "2");
    rim_->SetActive(correct);
    bright_->object->SetActive(correct);
    if (correct) Tween::Scale(button, kHop, kHopSeconds).PingPong(2);
  }
  void SetAlpha(float alpha) override { picture_->SetAlpha(alpha); }

 private:
  static constexpr float kHop = 1.07f;
  static constexpr float kHopSeconds = 0.2f;

  Ref<RawImage> picture_;
  Ref<RawImage> bright_;  // the same below it, so that the right one pales far less than the others
  Ref<SkeletonView> mark_;
  Ref<SceneObject> rim_;
};

}  // namespace nimbra
