#pragma once

#include <string>

#include "nimbra/framework/XSingleton.h"

namespace nimbra {

// The one latch through which every pause of a lesson goes, whoever asks for it. The lesson's time
// stands still meanwhile, and there is no other record of it: `LessonRoom::LessonPause`.
class PauseLatch : public XSingleton<PauseLatch> {
 public:
  PauseLatch() { NotDestroy = false; }

  void PauseLesson(bool openUI);  // with a panel, or for an interruption; once for each pause
  void ResumeLesson();            // and tells the host
  void GoOn();                    // likewise, but tells nobody
  void NextLesson();              // the lesson goes on by another way: whatever held it is over
  void CancelCurrentStep();       // ends the pause, the teacher's clip and the recording
  void PauseIfOffline();          // for a lesson that begins: the host tells of changes only
  void DropTurns();  // the teacher's and the child's, also one that waits for the microphone

  bool HasPanel() const { return hasPanel_; }

  Event<> OnInterrupt;  // the lesson has been paused for an interruption
  Event<> OnResume;     // `ResumeLesson` begins
  Event<> OnNextLesson;

 private:
  void OnEnable() override;
  void OnDisable() override;
  void NetworkStatusChange(const std::string& message);
  void StayPausedIfOffline();
  static void SetPauseDepth(bool isPause);

  bool isOffline_ = false;
  bool hasPanel_ = false;  // the pause came with a panel
};

}  // namespace nimbra
