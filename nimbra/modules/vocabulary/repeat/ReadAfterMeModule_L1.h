#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/modules/vocabulary/repeat/RepeatingModule.h"

namespace nimbra {

class MouthShapePanel;

// Each word is said in two turns, after her slow and after her normal reading. A turn has three
// tries, and stars of its own; between the tries the child is shown the mouth that says the word.
class ReadAfterMeModule_L1 : public RepeatingModule {
 public:
  void Describe(Fields& fields) override;
  void End() override;
  void PauseApp() override;
  void ResumeApp() override;

 protected:
  virtual std::vector<int> WordsToPractise() const { return AvailableWords(); }

 private:
  void OnInit() override;
  Routine Story() override;
  Routine ReadAndListen();
  void RunOn(int turn);
  void RunToMark(int turn, float seconds);
  void RemindIfAway(bool goesOn = false);
  Routine Listen(float delay);
  void FlyStar(int stars);
  Routine Help();
  Routine ShowMouth();
  int TakeNumber() const { return rule_.failures + 2 * _repeatTurn; }

  static constexpr int kTurns = 2;

  Ref<MouthShapePanel> _mouthShapePanel;  // may be left out
  Refs<SceneObject> Runners;              // one for each turn, on their lane; may be left out
  Decoration<SceneObject> Joy;            // behind the card, for a word that was said twice
  std::vector<int> wordList;
  int _repeatTurn = 0;       // 0 slow, 1 normal, 2 done
  int done_ = 0;             // words
  std::vector<int> runFor_;  // as many of them has each runner set out for; -1: he is at the start
};

}  // namespace nimbra
