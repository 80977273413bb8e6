#pragma once

#include "nimbra/course/Answers.h"
#include "nimbra/lesson/book/BookModule.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/parts/WordCardItem.h"

namespace nimbra {

class PointerCoordinateAdd;

// Turns to each page of the book that has a word. The child taps the thing, hears its name and says
// it. Of several words on a page the first is taught.
class PicBookVocabModule : public BookModule, public AsksChild {
 public:
  void Describe(Fields& fields) override;
  void End() override;
  void ListAnswers(Answers& answers) const override;

 protected:
  virtual Routine ReadWord();  // and all that follows on this page
  Turn SayCard();
  void LightPage();

 private:
  void OnInit() override;
  void SayStartSentence() override;
  Routine ZibboSpeak() override;
  Routine Story() override;

  bool HasWordToTap(int page) const;
  void SkipPagesWithoutWord();
  Routine TeachPage();
  Routine Ask();
  Routine FindWord();
  Routine WaitForTap();
  void ShowCard();

  bool _isL2 = false;  // chooses the word's colour in the line
  float WaitSeconds = 1.5f;
  Ref<PointerCoordinateAdd> _PointerClickTrigger;
  Ref<WordCardItem> _card;

  TakeRecorder takes_{*this};
  StarRule rule_;
  WordCard word_;
  std::shared_ptr<Texture> mask_;  // solid where the word's thing is; a page may have none
  bool _commandSentence = true;    // is still to be said
  bool _canShowCard = false;
};

}  // namespace nimbra
