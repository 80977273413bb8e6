#pragma once

#include <array>

#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/parts/TakeRecorder.h"
#include "nimbra/modules/vocabulary/session/CardGrid.h"
#include "nimbra/modules/vocabulary/spelling/WordTakes.h"

namespace engine {
class Button;
class ParticleEmitter;
class SkeletonView;
}  // namespace engine

namespace nimbra {

class MouthShapePanel;
class NextButton;
class PhonicsPanel;
class TeachingPictures;
class WordAnim;
class WordModelPanel;

// Teaches the words one at a time. The child turns a card over; the teacher reads its word, shows
// it and spells it; the child repeats it in two turns, more if it likes, and reads it alone.
class VocabTeachingSession : public LessonModule {
 public:
  void Describe(Fields& fields) override;
  LESSON_TYPE CURRENT_LESSON_TYPE() const override { return LESSON_TYPE::Vocabulary; }
  void End() override;
  void PauseApp() override;
  void ResumeApp() override;

  bool usePhonics(int wordIndex) const;

  bool _isPhonics = true;  // words that have a root are built from their parts first
  bool IsLv1 = false;      // only today's words are taught
  std::array<Refs<SceneObject>, 6> Slots;  // for one word, for two, …
  Ref<SceneObject> ScaleContentGO;         // the model takes its place
  Ref<CardGrid> Grid;
  Ref<TeachingPictures> Pictures;
  Ref<Text> WordText;  // below the cartoon picture
  Ref<WordAnim> _wordAnim;
  Ref<ParticleEmitter> Circle;
  RefArray<SceneObject, 2> Numbers;  // of the two turns
  RefArray<SceneObject, 2> Smiles;
  RefArray<SkeletonView, 2> Guests;  // who get the smiles
  Ref<NextButton> NextStepButton;
  Ref<Button> _evalRepeatBtn;  // has a canvas group
  Ref<WordModelPanel> _wordModelPanel;
  Ref<MouthShapePanel> _mouthShapePanel;  // a screen may go without these two
  Ref<PhonicsPanel> _phonicsPanel;

  std::vector<int> _allWordsList;  // the words to teach, in that order

 protected:
  // What the levels do differently.
  struct Level {
    float turnOverSeconds = 0.7f;
    float dropInSeconds = 0.1f;
    bool readsOverCard = true;  // slowly once more, also without a photo
    bool swapsPhoto = false;
    bool teachesSounds = true;   // phonemes are spelt and practised; else phrases word by word
    bool sendsBestEarly = true;  // after the second turn too
    bool readsAlone = true;
  };
  static constexpr int kStarsPerWord = 3;
  static constexpr float kScaleOfLargeCards = 2 * 0.9f / 1.15f;

  virtual void InitCards();  // chooses the words and deals
  virtual bool IsLastCard() const { return CurrentWord + 1 >= std::ssize(_allWordsList); }
  static std::shared_ptr<Texture> CardPicture(int word);

  Level level_;
  float cardShowScale = 2;

 private:
  void OnInit() override;
  void TweenContentGO() override { Tell(ShowCards()); }
  Routine Story() override;
  void OnUpdate() override;

  // As a round: a child who has been away hears the rule, and then that stretch anew.
  Wait Repeatable(Routine (VocabTeachingSession::*stretch)());

  // --- Meeting a word ---
  int WordIndex() const { return _allWordsList[CurrentWord]; }
  CardGrid::Slots SlotsInUse() const;
  Routine ShowCards();
  Routine PickCard();
  void NextWord();
  Routine ReadTwice();
  Routine ShowPictures();
  Routine ReadSlowlyLater();
  Routine AwaitNextButton();
  Routine LeaveByNextButton();
  void ShiftReading();
  Routine SpellWord();
  void ShowPlainWord();
  void GC();

  // --- Saying it (VocabTeachingSessionRepeat.cpp) ---
  Routine RepeatTwoTurns();
  Routine RepeatMore();
  Routine AskAgain();
  Routine RepeatOnce();
  Take NextTake() const;
  void Score(float score);
  void FlyStar();
  Routine CloseWord();

  int CurrentWord = 0;  // a position in `_allWordsList`: recordings are kept under it
  double _wordStartTime = 0;
  bool readsOnTap_ = false;  // the card or the photo; it waits for the next button
  double replayEnd_ = 0;
  Color wordColor_;

  TakeRecorder takes_{*this};
  StarRule rule_{.tries = 3, .forgivesSilence = false};
  StarRule::Verdict verdict_;  // on the last attempt
  int _repeatTurn = 0;         // turns that are over
  bool _isEvalRepeating = false;
  bool wantsMore_ = false;
  SoundPractice practice_{*this, takes_, {.goesOn = true}, true};
};

}  // namespace nimbra
