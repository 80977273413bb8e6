// How a module asks the child for a yes or a no.
#pragma once

#include <string_view>

#include "nimbra/lesson/module/Turn.h"

namespace nimbra {

class LessonModule;

struct YesNoQuestion {
  static constexpr char kLearnAgain[] = "UI/LearnAgainPanel";  // covers the content
  static constexpr char kReadAgain[] = "UI/ReadAgainPanel";    // leaves the page in sight
  static constexpr char kReadAll[] = "UI/ReadAllPagesPanel";   // … and the room, and who asks

  std::string_view look = kReadAgain;
  std::string_view text;  // empty: the look's own
  // Who asks: the teacher, with what the module's JSON has under this key, or the mascot.
  std::string_view teacherKey;
  std::string_view mascotClip;
  float buttonSeconds = 0;  // above 0 the child answers with the buttons, which come at once
  // Logged for an answer that is neither; "{0}" is what was heard.
  std::string_view misheard = "Error ... Get Error Answer  ::  {0}";
};

inline constexpr YesNoQuestion kReadAllPages{.look = YesNoQuestion::kReadAll,
                                             .text = "Read all pages ?",
                                             .mascotClip = "MonsterSound/ReadWholeBook",
                                             .buttonSeconds = 5};

// Opens a panel, asks, listens, asks a silent child once more and offers buttons to one who was not
// understood. All but a yes is a no: `if (co_await AskYesOrNo(*this, kReadAllPages)) …`
// `onYes` comes earlier: the answer has just appeared, and the panel is still there.
RoutineOf<bool> AskYesOrNo(LessonModule& module, YesNoQuestion question, Callback<> onYes = {});

}  // namespace nimbra
