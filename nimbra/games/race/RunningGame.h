#pragma once

#include <optional>
#include <vector>

#include "nimbra/games/kit/GameModule.h"
#include "nimbra/games/kit/WordMess.h"
#include "nimbra/props/track/LaneButtons.h"

namespace nimbra {

// What the races have in common: their words, the two buttons, and the cards that say a word again.
class RunningGame : public GameModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void ListAnswers(Answers& answers) const override { Buttons->ListAnswers(answers); }

  void ResultButon_Click(int index);  // she says that word, but only during `ListenAgain`

 protected:
  std::vector<WordMess> WordsOfCourse();  // the lesson's, or in a book those of the range's pages
  std::vector<int> AllIndex() const;
  std::vector<int> WordsToAsk() const;  // by ear only those that have a recording
  // For the wrong lane, if there is one that nobody could take for the word.
  std::optional<int> BackOtherIndex(int word) const;
  virtual bool AreAlike(int word, int other) const;
  virtual bool AsksByEar() const { return true; }  // or else among pictures
  Turn Say(int word);

  Routine WaitForLane(Help help = {});  // opens the buttons; `Buttons->Choice()` is the answer
  // She says the word again so long after her last end, until there is a move.
  Routine Repeat(int word, float first, float later);

  void OfferAgain(TrackCard& card, int word);
  // A tap on such a card has her say its word. Ends after so many seconds without one.
  Routine ListenAgain(float seconds);

  std::vector<WordMess> words_;
  Ref<SceneObject> BG_Parent;  // the track
  Ref<LaneButtons> Buttons;
  Refs<TrackCard> Results;  // hidden until the finish

 private:
  void OnUpdate() override;

  Ref<SceneObject> Speaker;  // if any, it is seen while she says a word
  Turn saying_;
  bool waitsForLane_ = false;
};

}  // namespace nimbra
