/*
 * Declares the train game's window, on which each word needs its cards set before the row is moved
 * in.
 */
#pragma once

#include "nimbra/playground/games/FreightWindow.h"
#include "nimbra/schema/Messages.h"

namespace nimbra {

class Railway;
class TrainCar;

class UITrainGameLobby final : public FreightWindow {
 public:
  Routine Arrive(int station);  // with empty cars
  Routine Leave();
  // For the next car.
  void SetCardTexture(const std::vector<const Lecture::Word*>& options, const Lecture::Word& word);
  // Starts the move at once, so the caller can let speech or praise run beside it.
  RoutineHandle TextureLayOutMoveDeal(bool show) { return StartRoutine(MoveRow(show)); }

 private:
  void InitModel() override;
  void ClickItem(FreightCard& card) override;
  Routine ChangeScenery(int station);
  Routine MoveRow(bool show);
  // Takes the word by value, as word_ may change while the card still flies.
  Routine FlyIntoCar(Ref<FreightCard> card, Ref<TrainCar> car, std::string word);

  Ref<Railway> line_;
  int _currentTargetIndex = 0;  // the next car
  std::string word_;
};

}  // namespace nimbra
