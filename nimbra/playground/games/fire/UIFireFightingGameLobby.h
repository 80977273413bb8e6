#pragma once

#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/schema/Messages.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class Image;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class AnswerButtons;
class FireEngine;

// Three houses on a hill, their six fires, the fire engine and three buttons.
class UIFireFightingGameLobby : public UUIAutoGenWindow, public AsksChild {
 public:
  Callback<bool> clickCallBack;  // whether a press was right
  bool ButonCanClick = false;

  Routine ZibboCarMoveIn();
  void SetZibboSpine(const char* anim1, const char* anim2);
  Routine MonsterMoveOut();
  // With `isLive`, buttons that have pictures show the words' photos.
  void SetButtonContent(const std::vector<const Lecture::Word*>& options,
                        const Lecture::Word& rightWord, bool isLive);
  RoutineHandle ButtonMove(bool isIn);
  RoutineHandle ItemAndWaterDeal() { return StartRoutine(PutOutAFire()); }
  void GameEnd();

  void ListAnswers(Answers& answers) const override;

 private:
  void InitTemplate() override;
  void InitModel() override;
  void ButtonClick(int buttonIndex);
  Routine ButtonsOut();
  Routine PutOutAFire();
  Routine Spray(Ref<SkeletonView> fire);
  std::vector<SkeletonView*> SkeletonsOf(std::string_view parent) const;

  Ref<FireEngine> ZibboCar;
  Ref<AnswerButtons> ButtonPanel;
  Ref<Image> ProImage;  // the gauge, if its screen has one
  Vec3 zibboCarEndPos{0};
  int _rightIndex = 0;
  int _fireIndex = 0;
};

// The same, on a screen with pictures and a gauge.
class UIFireFightingGameLobby_L0 final : public UIFireFightingGameLobby {};

}  // namespace nimbra
