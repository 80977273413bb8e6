#pragma once

#include <string>
#include <vector>

#include "nimbra/course/Answers.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace engine {
class SkeletonView;
class Text;
}  // namespace engine

namespace nimbra {

class ClothesItem;
class WashClothesPointAndScale;
class WashMachine;

// A back yard with a basket, a washing machine and a clothes line.
class UIWashClothesLobby final : public UUIAutoGenWindow, public AsksChild {
 public:
  Ref<SkeletonView> ZibboSpine;
  Ref<WashMachine> XiYiJi;
  Callback<bool> theMatchResult;  // of each drop
  Callback<> dragAction;          // a piece is touched

  // --- In the order of the game ---

  Routine TheStartShow();
  Routine CountDown();
  void HideZibbo();  // and the clock starts
  Routine DirtyBoxPushClothes(std::string pictureUrl);
  void ItemCanDrag();
  Routine IntoTheMachine();  // waits for the right drop
  Routine TransitionOfShots();
  void SetXiyijiAnim(const char* anim);
  Routine MachinePushClothes(int piece);
  Routine OntoTheLine(int peg);  // waits for the right drop
  void CloudMove(Callback<> dry);
  Routine CLothesShakeScale();
  void CloseEffect();

  void ListAnswers(Answers& answers) const override;

 private:
  void InitTemplate() override;
  void InitModel() override;
  Vec3 WayPoint(int index) const;
  void StartGuide();
  void StopGuide();
  Routine LeaderAnim();
  Routine RunClock();

  Ref<WashClothesPointAndScale> BGPanel;
  Ref<SkeletonView> KuangSpine;
  Ref<SceneObject> PointsList, LineColthes, HandLeader;
  Ref<Text> TimeText;

  Refs<ClothesItem> theClothes;
  Ref<ClothesItem> currentClothesItem;
  int shotIndex = 1;
  RoutineHandle leaderCorou, clock_;
  std::vector<int> effectId;
};

}  // namespace nimbra
