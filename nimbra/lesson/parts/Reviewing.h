// What the modules that go over earlier work have in common.
#pragma once

#include <string>
#include <vector>

#include "nimbra/lesson/content/LectureDataParser.h"
#include "nimbra/lesson/mascot/MonsterStateType.h"
#include "nimbra/lesson/module/Turn.h"

namespace nimbra {

class LessonModule;

// They lie in the module's `LessonData`.
using ReviewWords = std::vector<const Lecture::Word*>;

// Those of the ids that the lesson knows.
ReviewWords ShuffledWords(const LessonModule& module, const LectureDataParser::Ids& ids);

// Any one line of a list of the module's message. The host is not told which.
Turn SayOneOf(LessonModule& module, const LectureDataParser::Ids& list);

// The mascot asks the child to read, with that clip.
Routine MascotAsks(MonsterStateType state, std::string clip);
Routine MascotPraises(Ref<LessonModule> module);  // over at once without a mascot

}  // namespace nimbra
