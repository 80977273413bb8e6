#pragma once

#include <algorithm>
#include <vector>

#include "engine/ui/Text.h"
#include "nimbra/framework/Curtain.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

// The last window of a course of quizzes.
class ReportWindow : public UUIAutoGenWindow {
 protected:
  void Praise(const std::vector<bool>& answers) {
    if (std::ranges::count(answers, true) == 0) FindChild<Text>("Title")->SetText("Good try!");
  }

  // The mascot may still be saying goodbye: clouds cover the report, or the stage would be bare.
  void GoHome() {
    Curtain::Current().HoldPicture();
    Curtain::Current().Close();
    Close();
  }
};

}  // namespace nimbra
