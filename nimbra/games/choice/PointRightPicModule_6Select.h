#pragma once

#include "engine/core/Decoration.h"
#include "engine/motion/Curve.h"
#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

class LineAnimationCurve;
class MovePart_UI;
class PointingHand;
class SelectPicItem;

// Six pictures ride a big wheel, two for each of three words. The child taps both pictures of the
// word that the teacher says.
class PointRightPicModule_6Select final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  void CreatIteam(int count);
  Routine Story() override;
  void DealCurrentIndex(int word);
  Routine ShowCard();
  Routine FindBoth();
  Routine Reward(bool last);
  Routine SlideOut();

  Routine MoveCards();
  void TurnWheel(float laps);
  Routine ClearTheTop();
  Routine RepeatWord(Completion after);
  Routine LeaderShow();
  void StopLeader();

  Ref<SceneObject> movePanel;
  Ref<SceneObject> TheItem;
  Decoration<SceneObject> Ferris;  // stays while the cards come and go
  Decoration<SceneObject> Wheel;   // turns with the cards
  Ref<LineAnimationCurve> LineCurve;
  Curve CardCurve{{0, 0}, {1, 1}};
  Ref<Text> Word;
  Decoration<PointingHand> Hand;  // on the word's loudspeaker
  Ref<SceneObject> FirstBg;
  bool HasEndingCardAnim = true;

  std::vector<MovePart_UI*> allUI;
  Refs<SelectPicItem> _allItems;
  int _currentIndex = 0;
  int clickErrorTime = 0;
  float laps_ = 0;        // since the cards came
  float wheelAngle_ = 0;  // at that time
  bool wordTapped_ = false;
  RoutineHandle moving_, leaderCor;
};

}  // namespace nimbra
