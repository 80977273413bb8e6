#pragma once

#include "engine/motion/SkeletonView.h"
#include "nimbra/challenge/windows/QuizButtonRow.h"

namespace nimbra {

// An option that can only be heard.
class QuizSpeakerRow final : public QuizButtonRow {
 public:
  void Describe(Fields& fields) override {
    QuizButtonRow::Describe(fields);
    fields("speaker", Spin)("friends", friends_)("paws", paws_)("heard", heard_);
  }

  void SetData(const QuizItem& item) override {
    QuizButtonRow::SetData(item);
    ShowSelected(false);
    for (int i = 0; i < std::ssize(paws_); ++i)
      paws_[i]->SetActive(i == object->SiblingIndex() % std::ssize(paws_));
    heard_->SetActive(false);
    Rest();
  }
  void ShowResult(bool correct) override {
    QuizButtonRow::ShowResult(correct);
    Spin->color = kWhite;
  }
  void ShowSelected(bool isselected) {
    Face().color = isselected ? Color::FromBytes(0x74, 0xD5, 0xFF) : kWhite;
    Spin->color = isselected ? kWhite : Color::FromBytes(0x00, 0xAC, 0xFF);
  }

  void PlayAnim(float seconds) {
    speaking_.Stop();
    Spin->Play("1", true);
    Friend().Play("sing", true);
    heard_->SetActive(true);
    speaking_ = Delay(seconds, [this] { Rest(); });
  }
  void Rest() {
    speaking_.Stop();
    Spin->Play("Idle", true);
    Friend().Play("peek", true);
  }

 private:
  SkeletonView& Friend() const { return *friends_->FindBelow<SkeletonView>(); }

  Ref<SceneObject> friends_;  // one is shown: it sings what is heard
  Refs<SceneObject> paws_;    // … and holds its plate
  Ref<SceneObject> heard_;    // tells this row from those that the child has yet to try
  Ref<SkeletonView> Spin;
  RoutineHandle speaking_;
};

}  // namespace nimbra
