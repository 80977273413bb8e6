#pragma once

#include <string>
#include <vector>

#include "engine/core/Decoration.h"
#include "nimbra/games/kit/GameModule.h"

namespace engine {
class SkeletonView;
}  // namespace engine

namespace nimbra {

class Bubble;
class BubbleCounter;

// From his submarine the mascot blows five bubbles, and the child pops the three that carry the
// word the teacher reads. Each turn gives three stars.
class BubbleTouchGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void StopModule() override;
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ZibboMove();
  std::string OtherWord(int turn) const;
  bool IsRight(const Bubble& any) const;
  Routine LanuchBubble(std::string otherWord);
  void CreateBubble(const std::string& word, Vec2 velocity);
  Routine ShowWords();
  Routine WaitForPops();
  void TouchBreak(Bubble& touched);
  void AddNum(bool right);

  Ref<SceneObject> ZibboRect;  // the submarine; it sails to its parent's origin
  Ref<SkeletonView> _zibboSpine;
  float speed = 10;
  Ref<SceneObject> Book;
  Ref<SceneObject> bubble;  // hidden; the others are its copies
  Ref<SceneObject> BubbleRoot, BubblePos, center;
  Decoration<SceneObject> School;  // of fish, which swims by before each turn
  Decoration<BubbleCounter> StarCounter, ErrorCounter;

  std::vector<int> allIndexs;  // the word of each turn
  int theIndex = 0;
  std::string correctWord;
  Refs<Bubble> bubbles;  // of this turn, while they are whole
  Ref<Bubble> led_;      // the hand is on it
  int touchCount = 0;    // right pops
};

}  // namespace nimbra
