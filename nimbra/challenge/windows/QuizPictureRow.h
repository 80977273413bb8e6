#pragma once

#include "engine/draw/RawImage.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/challenge/windows/QuizRow.h"
#include "nimbra/delivery/DownloadManager.h"

namespace nimbra {

// The picture of a word or a page.
class QuizPictureRow final : public QuizRow {
 public:
  void Describe(Fields& fields) override {
    QuizRow::Describe(fields);
    fields("picture", picture_)("mark", mark_)("rim", rim_);
  }

  void SetData(const QuizItem& item) override {
    mark_->object->SetActive(false);
    rim_->SetActive(false);
    picture_->texture = DownloadManager::S().GetDownloadedImage(item.picture);
    SetAlpha(1);
  }
  void ShowResult(bool correct) override {
    mark_->object->SetActive(true);
    mark_->Play(correct ? "1" : "2");
    rim_->SetActive(correct);
  }
  void SetAlpha(float alpha) override { picture_->SetAlpha(alpha); }

 private:
  Ref<RawImage> picture_;
  Ref<SkeletonView> mark_;
  Ref<SceneObject> rim_;  // the right picture pales, and must still draw the eye
};

}  // namespace nimbra
