#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/parts/Reviewing.h"
#include "nimbra/modules/vocabulary/repeat/ReadAfterMeModule.h"

namespace engine {
class Animator;
}

namespace nimbra {

// The same with the words that the child missed in earlier lessons, and without their sounds taken
// apart. `CurrentWord` is a position in that list.
class ReadAfterMeReviewModule final : public ReadAfterMeModule {
 public:
  void Describe(Fields& fields) override;

 private:
  void ChooseWords() override;
  Routine ZibboSpeak() override;
  Routine Story() override { return RepeatWords(); }

  void ShowCards(int word) override;
  Turn Read(bool slowly) override;
  Take TakeIn(const std::string& folder) const override;
  TakeVideo Video() const override;
  void Store(float /*score*/, int /*stars*/) override {}  // no later module asks for these words
  Routine HelpAfterFailure() override;
  RoutineHandle PlayWordSound() override;
  Routine MovedImageOut() override;

  const Lecture::Word& Record() const { return *words[CurrentWord]; }

  ReviewWords words;
  Decoration<SkeletonView> Suitcase;  // swallows the finished pictures
  Decoration<Animator> Lid;           // of that one
};

}  // namespace nimbra
