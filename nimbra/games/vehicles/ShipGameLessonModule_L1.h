#pragma once

#include "nimbra/games/vehicles/VehicleGame.h"

namespace nimbra {

class CargoMonster;
class Sea;

// A boat brings three pictures. One monster after the other shows a word, and the child reads it
// and taps its picture. Two boats come; there are no stars.
class ShipGameLessonModule_L1 final : public VehicleGame {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override { ListTaps(answers, RightIndex); }

  void TeacherSpeak(int wordIndex);  // only while a monster waits

 private:
  void OnInit() override;
  Routine Story() override;
  void LoadBoat();
  Routine Serve(Ref<CargoMonster> monster);
  Routine ShowSign(Ref<CargoMonster> monster);

  Ref<Sea> Scene;
  float BGLerpTime = 0.5f;
  float BoatMoveTime = 2;
  float MonsterMoveTime = 1.5f;  // they must be gone before the boat is loaded anew

  int RightIndex = 0;  // the word on the sign
};

}  // namespace nimbra
