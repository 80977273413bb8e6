#include "nimbra/challenge/base/Challenge.h"

#include "engine/io/Preferences.h"
#include "nimbra/challenge/base/WeeklyQuizBase.h"

namespace nimbra {

SoundHandle Challenge::PlayZibboGuide(const std::string& sound) {
  const std::string key = "QUIZ_" + QuizType();
  if (Prefs().HasKey(key)) return {};
  Prefs().SetString(key, "done");
  return Scene->PlayZibboSound(sound, true);
}

Wait Challenge::ReportResult(bool tf, bool timeOut) {
  Scene->Result.push_back(tf);
  Scene->ShowReportResult(tf, timeOut);
  return EndOfFrame();
}

void Challenge::ResetBG() { Scene->ResetBG(); }

}  // namespace nimbra
