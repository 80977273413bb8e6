// What the modules share in which the child says one of the lesson's words after the teacher.
#pragma once

#include <string>

#include "nimbra/lesson/module/AwayRule.h"
#include "nimbra/lesson/parts/TakeRecorder.h"
#include "nimbra/modules/vocabulary/spelling/RepeatPhoneme.h"

namespace engine {
class Text;
}

namespace nimbra {

std::string WordTakeFile(int position);  // without the lesson's prefix
// `position` is the word's place in the module's own order.
Take TakeOfWord(int word, int position, std::string folder);
TakeVideo VideoOfWord(int word);

// The practice of a word's weakest sound.
struct SoundPractice {
  Routine Announce() const;  // she asks for it, and waits a moment
  // The label lights the sound's letters; she says it, listens and reacts.
  Routine Listen(Ref<Text> label, Color color, int word) const;
  bool IsDue() const { return !sound.Phoneme.empty(); }

  LessonModule& module;
  TakeRecorder& takes;
  AwayRule whileListening;
  bool byButton = false;
  RepeatPhoneme sound;
};

}  // namespace nimbra
