#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/games/choice/PointRightPicModule.h"
#include "nimbra/lesson/parts/Reviewing.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class ColouringPicture;

// The game with the words that the child missed in earlier lessons. After each pick the child says
// the word, which colours its drawing in and earns no stars. Each word makes the night brighter.
class MistakeReview final : public PointRightPicModule {
 public:
  void Describe(Fields& fields) override;

 private:
  void ListEntries() override;
  void SayStartSentence() override;
  void ContentFadeIn() override;
  Routine Story() override;
  Routine GotoReadStep();
  Routine Read();
  Routine Leave();
  void LightLanterns();

  bool AreAlike(int entry, int other) const override;
  const Lecture::Word* EntryRecord(int entry) const override { return rightWords[entry]; }
  void ShowPicture(WordPicture& picture, int entry) const override;
  Turn SayRightWord(bool first) override;
  std::string ReportedName(int entry) const override;
  void ReportRightWord() override;
  void OnRequestReturn(float) override {}  // a reading is no pick

  Ref<SceneObject> SelectPanel, ReadPanel;
  Ref<SceneObject> MoveStartPos, MoveEndPos;
  Ref<ColouringPicture> Colouring;
  Ref<Text> WordText;
  Decoration<SkeletonView> Friend;
  Refs<SceneObject> Lanterns;       // their light: all shine after the last word
  Decoration<SceneObject> Shutter;  // of the window behind the cards

  ReviewWords rightWords;
};

}  // namespace nimbra
