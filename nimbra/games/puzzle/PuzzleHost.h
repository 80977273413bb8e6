#pragma once

#include <string>

#include "nimbra/games/kit/GameModule.h"

namespace nimbra {

// A game that is played on a `PuzzleBoard`: what the teacher says while the child puzzles.
class PuzzleHost : public GameModule {
 public:
  void Describe(Fields& fields) override;

  // --- For its boards ---

  virtual void SelectRight() {}
  void OnePieceDoneAnimoji() { Interject(ReactTo(true)); }
  void OnePiceErrorAnimoji() { Interject(ReactTo(false)); }
  void NoActionAnimoji() { Remind(noAction_); }
  void NoSuccessAnimoji() { Remind(noSuccess_); }

  virtual void OnHintBtnClick() = 0;

 protected:
  // The keys of what she says to a child who drops nothing, and to one who gets nothing right.
  PuzzleHost(std::string noAction, std::string noSuccess)
      : noAction_(std::move(noAction)), noSuccess_(std::move(noSuccess)) {}

  // She reminds only from `Watch` on, or from the end of something that she has interjected.
  virtual void Watch() { watches_ = true; }
  void StopWatching();
  bool Watches() const { return watches_; }
  void Interject(Turn turn);

 private:
  void Remind(const std::string& key);
  Routine WatchAfter(Turn turn);

  const std::string noAction_, noSuccess_;
  bool watches_ = false;
  RoutineHandle interjection_;
};

}  // namespace nimbra
