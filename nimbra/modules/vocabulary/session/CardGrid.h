#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/motion/Tween.h"
#include "nimbra/Engine.h"
#include "nimbra/course/Answers.h"
#include "nimbra/modules/vocabulary/session/VocabTeachingCard.h"

namespace nimbra {

// The session's word cards: they lie in slots around the middle of this object, and the one that
// the child picks comes to that middle.
class CardGrid : public Component, public AsksChild {
 public:
  using Slots = std::span<const ListedRef<SceneObject>>;
  static constexpr float kTooQuickToFollow = 0.3f;  // seconds across the screen

  // Makes as many cards as have a slot, face down and hidden, in place of any earlier ones.
  void InitCards(Slots slots, int count);
  void ShowAsDone(int index, const std::string& word, std::shared_ptr<Texture> picture);
  Routine TweenCards();  // they slide up, one after the other
  bool AllDone() const { return FirstOpen() < 0; }

  // --- Picking ---
  void OfferCards();
  bool IsOffering() const { return _commandClick; }
  void ResetShake();
  void Tick();  // while they are on offer they shake, and at last the first picks itself
  void ListAnswers(Answers& answers) const override;

  // --- The picked card ---
  VocabTeachingCard& Picked() const { return *_cardList.at(_curIndex); }
  Routine BringForward(float scale);
  Routine CardTurnOver(std::shared_ptr<Texture> picture, float seconds);
  bool PickedIsInView() const;
  Tween Leave(bool left);
  void Return(bool fromLeft);
  Tween DropIn(float seconds);  // from above, after as long a delay
  Routine ResetCardGrid();      // it is done, and all go back to their slots

  Callback<> onIdleTap;   // on a card, while none is on offer
  Callback<bool> onDrag;  // true: to the left
  Refs<VocabTeachingCard> _cardList;

 private:
  void OnCardClick(int index);
  int FirstOpen() const;
  Vec3 InSlot(Vec3 point) const;  // of the picked card, from this object's space
  Vec3 ExitPoint(bool left) const;

  int _curIndex = 0;
  bool _commandClick = false;
  float _waitTime = 0;
  float RecordTime = 0;  // since they last shook
};

}  // namespace nimbra
