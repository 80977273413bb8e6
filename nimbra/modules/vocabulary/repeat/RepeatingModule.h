#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/parts/TakeRecorder.h"
#include "nimbra/modules/vocabulary/spelling/WordTakes.h"
#include "nimbra/modules/vocabulary/words/WordPictureModule.h"

namespace engine {
class SkeletonView;
}

namespace nimbra {

class ColouringPicture;
class PaintingBird;
class WordAnim;

// The base of the modules in which the child says each word after the teacher, and so colours its
// drawing in. They end with the word cards, and without an end sentence.
class RepeatingModule : public WordPictureModule {
 public:
  void Describe(Fields& fields) override;
  void End() override;

 protected:
  static constexpr float kColouringSeconds = 0.5f;

  void OnInit() override;
  void SayEndSentence() override { SentenceFinish(LessonSentenceType::END); }

  // --- The word at hand; as these stand, it is one of the lesson's ---

  virtual void ShowCards(int word);
  virtual Turn Read(bool slowly);
  virtual Take TakeIn(const std::string& folder) const;  // below the module's save folder
  virtual TakeVideo Video() const;
  virtual void Store(float score, int stars);  // for the lesson's later modules

  // --- Pieces of a story ---

  void Present(int word);
  void ShowPlainWord(bool pale);  // pale: as before its drawing had colours
  void ColourIn();
  // Stores the result, and tells the brain if nothing was heard.
  StarRule::Verdict Judge(float score);
  Routine SpellPhonemes();
  bool FindWeakPhoneme();  // in the last take; only one that the teacher can say
  Routine PractisePhoneme();
  Routine RepeatPhonemeNow();  // the same without her request
  Routine FlyAway();

  TakeRecorder takes_{*this};
  StarRule rule_;
  SoundPractice practice_{*this, takes_};
  bool _usePhoneme = true;
  Ref<ColouringPicture> Colouring;

 private:
  void OnUpdate() override;

  Color DefaultColor = kBlack;
  Color ColouredColor = kBlack;  // of the word, once its drawing has colours
  Ref<WordAnim> _wordAnim;
  Decoration<SkeletonView> Friend;  // cheers at a pass
  Ref<SceneObject> Page;            // what comes and goes with each word
  Ref<PaintingBird> Painter;        // brings the colours; may be left out

  bool colouring_ = false;
};

}  // namespace nimbra
