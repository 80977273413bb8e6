/*
 * Sets two word cards against two pictures, each with a slot, and reports how it went. Init fills
 * the slots and deals the cards, and the base runs the dragging. Done and TimeUp send one result
 * for each slot before they end the point.
 */
#include "nimbra/video/older/MatchingInteraction.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "nimbra/learner/UserDataManager.h"

namespace nimbra {

void MatchingInteraction::Describe(Fields& fields) {
  CardsInteraction::Describe(fields);
  fields("LeftImage", LeftImage)("LeftPositionObj", LeftPositionObj)("LeftItem", LeftItem);
  fields("RightImage", RightImage)("RightPositionObj", RightPositionObj)("RightItem", RightItem);
}

bool MatchingInteraction::Init() {
  ClearTable();
  if (Words().size() < 2) return false;
  ShowPicture(LeftImage, Words()[0]);
  ShowPicture(RightImage, Words()[1]);
  slots_ = {{LeftPositionObj, Words()[0]}, {RightPositionObj, Words()[1]}};
  // Gives 0 or 1. With 1, the left card gets the second word and the right card the first.
  const int left = RandomInt(0, 2);
  Deal(*LeftItem, Words()[left]);
  Deal(*RightItem, Words()[1 - left]);
  return true;
}

// Also when the last card finds its slot after the time is up.
void MatchingInteraction::Done() {
  // A card only fills a slot of its own text, so the slot's text serves as the answer given, too.
  for (const Slot& slot : slots_) {
    UserDataManager::S().SendMatchingResult(slot.text, slot.text, StartTime);
  }
  Celebrate(2);
}

void MatchingInteraction::TimeUp() {
  for (const Slot& slot : slots_) UserDataManager::S().SendMatchingResult("", slot.text, StartTime);
  GiveUp();
}

void MatchingInteraction::GotoRightPosition(ExerciseCard& card) const {
  // A card that is near neither slot goes to the left one.
  const SceneObject* slot = card.IsNear(*LeftPositionObj) ? RightPositionObj : LeftPositionObj;
  Tween::Move(card.object, slot->Position(), 0.5f);
}

}  // namespace nimbra
