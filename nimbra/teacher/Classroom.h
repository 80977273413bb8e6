#pragma once

#include <string>

#include "nimbra/framework/Seam.h"

namespace nimbra {

class Teacher;

// All that the teacher knows of the lesson around her. As it stands it is the empty room, in which
// nothing is shown and nobody is told; the running lesson overrides what it has.
class Classroom : public Seam<Classroom> {
 public:
  // How the running module wants its answers judged.
  struct Module {
    std::string name;
    bool neutral = false;             // a middling score gets a neutral reaction, a low one none
    bool neutralAndNegative = false;  // … but a low one gets a negative reaction after all
    bool FeedbackMute = false;
    bool FeedbackPhoneme = false;
    bool filmRunsOn = false;  // … while the child speaks, so that a score must come soon
  };

  virtual ~Classroom() = default;

  virtual bool IsLessonScene() const { return false; }
  virtual bool IsWeeklyChallengeScene() const { return false; }
  virtual bool IsInterrupted() const { return false; }  // results are held back meanwhile
  virtual Module RunningModule() const { return {}; }
  virtual Teacher* GetTeacher() const { return nullptr; }
  virtual std::string CapturePrefix() const { return {}; }  // of the files that this lesson saves

  // --- Turns ---

  virtual void StopAnimationAndAnimojiFinish() {}  // ends the teacher's turn at once
  virtual void TryPlayTeacherMic() {}
  virtual void CheckNoiseEnter() {}

  // --- What is noticed about the child ---

  virtual void DecideThreeNoSpeak(float /*score*/) {}
  virtual void FaceLose() {}
  virtual void FaceFound() {}
  virtual void CaptureHappyFace() {}

  // --- The lesson's screen ---

  virtual void SetStudentSpeaker() {}
  virtual void SetMicInactive() {}
  virtual void SetEvalProgressStart(float /*seconds*/) {}
  virtual void SetEvalProgressEnd() {}
  virtual void SetVoiceVolume(float /*level*/) {}
  virtual void ShowASRScore(const std::string& /*text*/) {}
  virtual void UpdateEmotion(const std::string& /*text*/) {}
};

}  // namespace nimbra
