#pragma once

#include <vector>

#include "nimbra/video/older/ExerciseCard.h"
#include "nimbra/video/older/VideoInteractionBase.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// The base of the exercises in which each card must find a slot that shows the same text.
class CardsInteraction : public VideoInteractionBase {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

 protected:
  using VideoInteractionBase::VideoInteractionBase;

  struct Slot {
    Ref<SceneObject> object;
    std::string text;
    bool isOpen = true;  // also with a card in it, which a later one sends home
  };

  void ClearTable();
  void Deal(ExerciseCard& card, const std::string& text);
  Routine PlayFor(float seconds);
  void Celebrate(float finishAfter);
  void GiveUp();

  virtual void Tried(const ExerciseCard&, const Slot&) {}
  virtual void Done() = 0;
  virtual void TimeUp() = 0;

  std::vector<Slot> slots_;

 private:
  void Drop(ExerciseCard& card);
  void ReportTries(const ExerciseCard& card, const Slot* place);
  const Slot* PlaceFor(const ExerciseCard& card) const;
  bool IsTaken(const Slot& slot) const;
  bool CheckIsDone() const;

  Ref<SkeletonView> CheckAnimation;
  Refs<ExerciseCard> cards_;
};

}  // namespace nimbra
