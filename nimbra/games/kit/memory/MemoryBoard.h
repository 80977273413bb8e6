#pragma once

#include <vector>

#include "engine/core/Decoration.h"
#include "engine/core/Event.h"
#include "nimbra/Engine.h"
#include "nimbra/course/Answers.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class GameModule;
class MemoryCard;

// Pairs of cards that the child turns up two at a time. The teacher says the word of the first; the
// second stays open with it, or both turn back. Zibbo looks on, and a ball peeps out of its box.
//
//   board->Join(*this);
//   board->Deal(words, false);
//   for (MemoryCard* card : board->Cards()) board->StartHide(*card);
//   co_await board->Introduce();
//   co_await Until([&] { return board->PairsLeft() == 0; });
//   co_await board->Celebrate();
//   co_await board->PutAway();
class MemoryBoard : public Component, public AsksChild {
 public:
  static constexpr int kFewestWords = 4;  // for as many pairs; with more there are 5 or 8

  void Describe(Fields& fields) override;
  void ListAnswers(Answers& answers) const override;

  Event<> TurnedUp;       // any card, before it is judged
  Event<bool> PairTried;  // whether it was one

  void Join(GameModule& game);  // which speaks, sounds and runs the routines
  // As many of the first words as there are pairs, face up and in random places. What looks like
  // one before it is dealt only if the rest don't suffice.
  void Deal(const std::vector<int>& words, bool asText);
  const Refs<MemoryCard>& Cards() const { return dealt_; }
  int PairsLeft() const { return pairsLeft_; }

  RoutineHandle StartHide(MemoryCard& card);  // then it takes taps, from the introduction's end on
  Routine Introduce();
  bool Introduced() const { return introduced_; }
  Routine Celebrate();
  Routine PutAway();  // each pair becomes one card and leaves; Zibbo has gone at once
  Routine LetBallPeep(float firstAfter);  // in and out, for ever

 protected:
  GameModule& Game() const { return *game_; }
  void SoundTurn() const;
  void TurnUp(MemoryCard& card);
  bool MascotsRest() const;
  void Tickle();

  // A card turns on a tap, and Zibbo answers one tap in all.
  virtual void Connect(MemoryCard& card);
  virtual void OnBGClick();

  Ref<SkeletonView> Up;    // the ball
  Ref<SkeletonView> Down;  // Zibbo
  Decoration<SceneObject> WinEffect;

 private:
  void OnLateUpdate() override;
  void FitWords();
  void FitCards();
  Routine Raise(Ref<MemoryCard> card);
  Routine Lower(Ref<MemoryCard> card);
  Routine LeaveTogether(Ref<MemoryCard> card, Ref<MemoryCard> other);
  bool AreAlike(int word, int other) const;
  bool IsPair(const MemoryCard& card, const MemoryCard& other) const;
  void Judge(MemoryCard& first, MemoryCard& second);

  Ref<SceneObject> IconParent;  // its children are the 16 slots
  float RotateTime = 0.6f;
  bool PartnerPulses = false;  // when it has been seen, and the other card lies open

  Ref<GameModule> game_;
  Refs<MemoryCard> slots_, dealt_;
  Ref<MemoryCard> first_;
  bool asText_ = false;
  int rising_ = 0;  // cards that were tapped and are not yet judged
  int pairsLeft_ = 0;
  bool introduced_ = false;
  bool tickled_ = false;
};

}  // namespace nimbra
