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

  // Twins come only when the rest don't suffice, and just before them what sounds alike.
  static std::vector<int> DrawWords(const std::vector<int>& pool, int count, bool byEar = false);
  // A place takes only one.
  static bool Fits(const CargoCard& card, int word, const SceneObject& place) {
    return card.Shows(word) && !place.FindBelow<CargoCard>(Among::Shown);
  }
  // That card has been given for the word, so its twin now stands for the card's own.
  void Give(CargoCard& card, int word);
  // The host compares the names: a card that shows the word goes by that.
  static std::string ReportedName(const CargoCard& card, int word) {
    return NameOf(card.Shows(word) ? word : card.Word());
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
