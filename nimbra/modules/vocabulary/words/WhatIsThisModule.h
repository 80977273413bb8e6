#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class Animator;
class CanvasGroup;
}  // namespace engine

namespace nimbra {

class WordPicture;

// The teacher unwraps a picture and asks what it is; the child says the word.
class WhatIsThisModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }

  Ref<WordPicture> WordImage;
  Ref<Text> WordText;
  Ref<CanvasGroup> CorrectImage;
  Decoration<Animator> Wrapping;  // gift wrap over the card
  float turnShowTime = 0.2f;      // in which the mark of a right answer fades in
  float lookTime = 1.5f;          // the picture stays so long after the answer

 private:
  void OnInit() override;
  void OnStartSentenceFinish() override;
  Routine ZibboSpeak() override;
  Routine Story() override;

  void Show(int word);
  Routine Ask();
  Routine Listen();
  Routine Praise(float score);
  Routine Correct(float score);
  Turn ReactAndReport(float score);
  Routine Linger(bool moreToCome);
  void WrapUp();
  std::string AnswerFolder() const;

  std::vector<int> AllIndexList;
  int CurrentWord = -1;
  bool isAlphabet_ = false;  // the animation then is the reward, and waits for the answer
};

}  // namespace nimbra
