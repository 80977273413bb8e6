#pragma once

#include "engine/motion/SkeletonView.h"
#include "nimbra/challenge/windows/QuizButtonRow.h"

namespace nimbra {

// An option that can only be heard.
class QuizSpeakerRow final : public QuizButtonRow {
 public:
  void Describe(Fields& fields) override {
    QuizButtonRow::Describe(fields);
    fields("speaker", Spin)("friends", friends_);
  }

  void SetData(const QuizItem& item) override {
    QuizButtonRow::SetData(item);
    ShowSelected(false);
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
    Friend().Play("speak", true);
    speaking_ = Delay(seconds, [this] { Rest(); });
  }
  void Rest() {
    speaking_.Stop();
    Spin->Play("Idle", true);
    Friend().Play("idle", true);
  }

 private:
  SkeletonView& Friend() const { return *Ref(friends_->FindBelow<SkeletonView>()); }

  Ref<SceneObject> friends_;  // one is shown: it sings what is heard
  Ref<SkeletonView> Spin;
  RoutineHandle speaking_;
};

}  // namespace nimbra
