#pragma once

#include <array>

#include "nimbra/video/older/VideoInteractionBase.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The child hears a word and taps one of two pictures.
class QuestionInteraction : public VideoInteractionBase {
 public:
  QuestionInteraction() : VideoInteractionBase("QuestionSubject") {}
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  void ChooseImage(int index);  // also in the two seconds after the time is up

 private:
  bool Init() override;
  Routine HintFinish() override;
  void TimeUp();
  bool IsRight(int side) const;

  Ref<Text> WordText;
  // Left and right.
  RefArray<Image, 2> Pictures;
  RefArray<SceneObject, 2> RightIcon, WrongIcon;
  RefArray<SkeletonView, 2> CheckAnimation;
  std::array<std::string, 2> words_;
  int _rightIndex = 0;
  bool _hasChoose = false;
};

}  // namespace nimbra
