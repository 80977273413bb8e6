/*
 * Prepares the recording of a word and runs the practice of a single sound in it. A take gets the
 * word's text for the recogniser together with its phonemes, while the video's data comes from the
 * same lesson content. For a sound, Announce tells the child what is coming, and Listen shows the
 * word, plays the sound, records the child and lets the teacher react.
 */
#include "nimbra/modules/vocabulary/spelling/WordTakes.h"

#include "engine/io/Format.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/module/LessonModule.h"
#include "nimbra/modules/vocabulary/spelling/WordSpellingUtil.h"

namespace nimbra {

std::string WordTakeFile(int position) { return Format("ReadAfterMe_Word_Fast_{0}", position); }

Take TakeOfWord(int word, int position, std::string folder) {
  return {.text = LessonContent().GetLessonWordForASR(word),
          .folder = std::move(folder),
          .file = WordTakeFile(position),
          .phonemes = WordSpellingUtil::GetPhonemesString(word)};
}

TakeVideo VideoOfWord(int word) {
  return {LessonContent().GetWordID(word), LessonContent().GetLessonWordCartoonPicUrl(word),
          LessonContent().GetLessonWordName(word), LessonContent().GetDubberID(word)};
}

Routine SoundPractice::Announce() const {
  module.IfAway({});
  co_await module.SetTeacherAnimoji("feedback_phonme_repeat");
  co_await Seconds(0.5);
}

Routine SoundPractice::Listen(Ref<Text> label, Color color, int word) const {
  module.IfAway(whileListening);
  label->color = color;
  label->SetText(WordSpellingUtil::HighlightPhoneme(word, sound));
  const std::string clip = LessonContent().GetGetPhonemesAnimojiIndex(sound.Phoneme);
  Print("{0} - {1}", sound.Phoneme, clip);
  // A clip of 1.5 seconds and a start time of 0.5 give a delay of 1, so recording can begin before
  // the clip ends.
  const float delay = module.SetTeacherAnimojiByID(clip).seconds - Const::S().VAD_START_TIME;
  module.FeedbackPhoneme = true;
  co_await takes.RecordPhoneme(sound.Phoneme, delay, byButton);

  // The rule for an absence held only while listening, and must not last into the reaction.
  module.IfAway({});
  // React is called while `FeedbackPhoneme` is set; the flag is cleared before the wait, so that
  // it doesn't stay up while the reaction plays.
  const Turn reaction = module.React();
  module.FeedbackPhoneme = false;
  co_await reaction;
}

}  // namespace nimbra
