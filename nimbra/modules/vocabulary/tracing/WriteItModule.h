#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/modules/vocabulary/tracing/LetterDraw.h"

namespace engine {
class RawImage;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class StrokeGuide;
class WordPicture;

// The child traces the letters of each word with a finger, stroke by stroke, two times.
class WriteItModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  Color GetLetterColor() const;

  float WriteLineWigth = 160;
  float LineShare = 0;  // of the sheet's width, in place of the above: it fills letters of any size
  Ref<SceneObject> StrokesRoot;  // the sheet: both pictures fill it
  Ref<RawImage> WordImage;
  Ref<RawImage> StrokeImage;  // the same picture in the word's colour, once it is written
  Ref<SceneObject> DrawLetterRoot;
  Ref<SceneObject> MoveEndTransform;  // where the sheet leaves to
  Ref<SceneObject> StarImage;         // see `LetterStar`
  Decoration<SkeletonView> Friend;    // cheers
  Ref<WordPicture> Meant;             // what begins with the letter; it nods when that is written
  Decoration<Text> MeantName;
  Ref<StrokeGuide> Guide;

  Refs<LetterDraw> LetterDrawList;
  bool CanotDraw = true;
  bool HasUpAndClick = true;  // the finger has been lifted since it finished the last stroke

 private:
  struct Stroke {
    LetterDraw::Points road;
    LetterDraw::Points stars;
  };
  struct WritableWord {
    int index;
    const Lecture::Word* record;
    std::vector<Stroke> strokes;  // none: the module ends at this word
  };

  void OnInit() override;
  void SayStartSentence() override;
  Routine ZibboSpeak() override;
  Routine Story() override;

  void ListWord(int index);
  void ShowPicture(const Lecture::Word& word);
  void CreatDrawLatters(const std::vector<Stroke>& strokes);
  Routine TraceRound(bool isNew);
  Routine ShowWritten();
  void PlayEffect();

  std::vector<WritableWord> _wordList;
  int CurrentWord = -1;  // a position in that list
};

}  // namespace nimbra
