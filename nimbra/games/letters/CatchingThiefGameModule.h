#pragma once

#include <optional>
#include <vector>

#include "nimbra/games/kit/GameModule.h"

namespace engine {
class SkeletonView;
}  // namespace engine

namespace nimbra {

class EndlessStrip;
class LetterPlace;
class LetterTile;
class MovePart_UI;

// The mascot's police car chases a thief, crashes and loses its wheels. Each carries a letter, and
// the child drags it onto the same letter on the car. After the last chase the thief is caught.
class CatchingThiefGameModule final : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  void FitCar();
  void SetItemMessage(std::vector<int> letters);

  Routine Story() override;
  Routine BgMoving();
  Routine ThiefMove();
  Routine PlayAgin();
  Routine ZibboMove(int chase);
  Routine LoseWheels(int chase);
  Routine BringToRest(int wheel, Routine way);
  Routine EndPlay();
  Routine Drive(SceneObject* car, Vec3 to, float seconds, Ease ease = Ease::Linear);
  void TurnWheels();

  void PickUp(int wheel);
  void UpDeal(int wheel, LetterPlace* place);
  void UpRightDeal(LetterTile& tile, LetterPlace& place);

  Ref<EndlessStrip> BgMove;
  Ref<MovePart_UI> ThiefPart, ZibboPart;  // on their cars
  Ref<SkeletonView> _thiefSpine, ZibboSpine;
  Ref<SceneObject> ObstacleObj;
  Ref<SceneObject> DropPoint;  // of the obstacle, behind the thief's car
  Ref<SceneObject> ThiefEndPlayPos;
  // These four are children of the police car.
  Refs<SceneObject> PlainWheels;  // until the first crash
  Refs<LetterTile> Drags;
  Refs<LetterPlace> Targets;    // one for each tile
  Refs<SceneObject> EndRects;   // where the tiles come to lie, in that order
  Color BigCOLOR, SmalleCOLOR;  // of capital and small letters
  Color RestColor, TurnColor;   // of a tile's halo; the second while it is held
  int GameTime = 2;             // chases

  float _bgSpeed = 0;                      // that the road is to have
  SoundHandle jingCheSource, paoBuSource;  // siren and engine
  RoutineHandle ZibboCor;
  Turn reading_;
  std::optional<int> slowLetter_;  // that she reads slowly; any other may cut it off
};

}  // namespace nimbra
