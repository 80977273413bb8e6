#pragma once

#include "nimbra/framework/Curtain.h"
#include "nimbra/widgets/UUIAutoGenWindow.h"

namespace nimbra {

// The last window of a course of quizzes.
class ReportWindow : public UUIAutoGenWindow {
 protected:
  // The mascot may still be saying goodbye: clouds cover the report, or the stage would be bare.
  void GoHome() {
    Curtain::Current().HoldPicture();
    Curtain::Current().Close();
    Close();
  }
};

}  // namespace nimbra
