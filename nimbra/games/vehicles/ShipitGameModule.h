#pragma once

#include <vector>

#include "nimbra/games/vehicles/VehicleGame.h"

namespace engine {
class Graphic;
}

namespace nimbra {

class CargoMonster;
class MovePart_UI;
class ShipitItem;

// A row of monsters on a ship's deck ask for their pictures in turn; the teacher says each word and
// the child taps. A row is worth a star for each picture that was found within three taps.
class ShipitGameModule final : public VehicleGame {
 public:
  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override { ListTaps(answers, CurrendIndex); }

 private:
  void OnInit() override;
  Routine Story() override;
  Routine Glide(float seconds, std::function<void(float)> step) const;
  void ShowBackground(float share);
  std::vector<int> DealRow();
  float CellSize() const;
  void LayRow();
  Routine Enter();
  Routine Leave();
  Routine Serve(Ref<CargoMonster> monster);
  Routine GiveAnswer(Ref<CargoMonster> monster);
  Routine Beckon(Ref<CargoMonster> monster);
  void HandOver(CargoCard& card, const CargoMonster& monster);

  Ease LineAnim = Ease::Smooth;  // of all its movements
  Refs<MovePart_UI> bgList;
  Ref<MovePart_UI> MonstersParent;
  Refs<CargoMonster> Monsters;
  Ref<SceneObject> CardLayOut;
  Refs<ShipitItem> Items;
  std::vector<float> raised_;  // how far each has been drawn up, out of sight
  Ref<Graphic> Arrow;          // bobs over the tray of the monster who asks

  std::vector<int> wordList;  // in dealing order
  int CurrendIndex = 0;       // the word that is asked for
  int _starCount = 0;
  RoutineHandle beckoning_;
};

}  // namespace nimbra
