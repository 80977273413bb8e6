#pragma once

#include <vector>

#include "nimbra/games/vehicles/VehicleGame.h"

namespace nimbra {

class CargoMonster;
class DropTarget;
class Sea;

// Monsters on a tramcar show words, and the child drags their pictures to them from a boat: two
// pictures, then four for three monsters, then the same while the tramcar drives round and round.
// There are no stars.
class VocabularyShipGameModule final : public VehicleGame {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

 private:
  void OnInit() override;
  Routine Story() override;
  void DealRound(int pictures);
  Routine BringTramcar();
  Routine CircleTramcar();
  Routine Match();
  Routine LevelUp();
  void ScaleSigns(float share);
  void ShowHand();

  void Press(CargoCard& card);
  void Drop(CargoCard& card, DropTarget* target);
  Routine HaltFor(Ref<CargoMonster> monster, Completion reaction);
  bool IsWellInside(const CargoMonster& monster) const;

  Ref<Sea> Scene;
  std::vector<int> allIndexList;  // the words to play with
  Refs<CargoMonster> monsters_;   // of this round, from left to right
  int matchesLeft_ = 0;
  bool canDrag_ = false;
  bool CanSpeakWord = false;  // a tapped monster has its word read
  bool TramCarLoop = false;
  bool matchFinish = false;  // the circling tramcar hurries to the end of its lap
  RoutineHandle halt_;       // it stands while a monster reacts
};

}  // namespace nimbra
