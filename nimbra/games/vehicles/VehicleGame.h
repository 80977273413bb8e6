#pragma once

#include <vector>

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/vehicles/CargoCard.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

// What the games of this family have in common: their cards, and the ways in which they cheer.
class VehicleGame : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }

 protected:
  // The game needs so many cards. They are only tapped; a tap while the story waits is a move:
  // that card's position.
  void TakeTaps(int cards);
  CargoCard& TappedCard() const { return *Cards[*Move()]; }
  void ListTaps(Answers& answers, int rightWord) const;
  void PutCardsAway();

  // Of words that read alike, any picture is right.
  static bool Shows(const CargoCard& card, int word);
  // … also where it is dropped, but a place takes only one.
  static bool Fits(const CargoCard& card, int word, const SceneObject& place) {
    return Shows(card, word) && !place.FindBelow<CargoCard>(Among::Shown);
  }

  Routine Celebrate(Ref<SkeletonView> vehicle);  // for as long as the monsters cheer
  // She cheers the child on every few seconds, counted from now.
  void StartEncouraging();
  void StopEncouraging() { encouraging_.Stop(); }
  bool IsEncouraging() const { return encouraging_.Running(); }

  Refs<CargoCard> Cards;  // dealt again and again

 private:
  Routine Encourage();

  RoutineHandle encouraging_;
};

}  // namespace nimbra
