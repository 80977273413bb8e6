#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

// Small talk, by day or by night: the teacher asks, the child answers, the teacher replies or asks
// on. Its JSON is a topic:
//
//   {"question": ["hello", "101"],
//    "answer": [{"key": "fine,very good", "Feedback": ["glad"]},
//               {"key": "sad", "Feedback": { another topic }},
//               {"Feedback": "for any other answer"}]}
class ClassOpeningModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;

  Ref<SceneObject> DayTimeObject, NightTimeObject;
  Ref<SkeletonView> DayTimeSkeleton, NightTimeSkeleton;
  Decoration<SceneObject> SpeechBubble;
  Ref<Text> SpeechText;
  Decoration<SceneObject> Thanks;  // takes the bubble's place after the last answer
  Refs<SkeletonView> Friends;      // who then dance

  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Reading; }

 private:
  // It has neither a start sentence nor an end sentence.
  void SayStartSentence() override { NextStep(); }
  Routine Story() override;
  void SayEndSentence() override { OnEndSentenceFinish(); }

  SkeletonView* ShowScene();
  void InitData(Json topic);
  void SetSpeechText();
  Routine SayOrPause(Ids ids);
  std::vector<std::string> BiasWords() const;
  Json GetSpeakList(const std::string& heard) const;

  Ids QuestionList;
  std::vector<std::string> AnswerList;  // in small letters; alternatives are parted by ","
};

}  // namespace nimbra
