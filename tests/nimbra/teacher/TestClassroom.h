#pragma once

#include <string>
#include <vector>

#include "engine/io/Format.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/teacher/Classroom.h"
#include "nimbra/teacher/avatar/Teacher.h"

namespace nimbra {

// A lesson that only keeps what it is told, with a teacher who only names her reactions.
class TestClassroom : public Classroom, public Object {
 public:
  TestClassroom() {
    Open(this);
    teacher->PlayTeacherBlend = {
        this, [this](const std::string& face, const std::string&) { said.push_back(face); }};
  }

  bool lesson = true, challenge = false, interrupted = false;
  Module module;
  Teacher* teacher = SceneObject::Make("teacher")->Add<Teacher>();

  std::vector<std::string> said;     // "" for a turn that was ended without a reaction
  std::vector<std::string> noticed;  // about the child
  bool microphone = false;
  float bar = 0;
  float voiceVolume = 0;

 private:
  bool IsLessonScene() const override { return lesson; }
  bool IsWeeklyChallengeScene() const override { return challenge; }
  bool IsInterrupted() const override { return interrupted; }
  Module RunningModule() const override { return module; }
  Teacher* GetTeacher() const override { return teacher; }

  void StopAnimationAndAnimojiFinish() override { said.emplace_back(); }
  void DecideThreeNoSpeak(float score) override { noticed.push_back(Format("score {0}", score)); }
  void FaceLose() override { noticed.push_back("lost"); }
  void FaceFound() override { noticed.push_back("found"); }
  void CaptureHappyFace() override { noticed.push_back("happy"); }

  void SetStudentSpeaker() override { microphone = true; }
  void SetMicInactive() override { microphone = false; }
  void SetEvalProgressStart(float seconds) override { bar = seconds; }
  void SetEvalProgressEnd() override { bar = 0; }
  void SetVoiceVolume(float level) override { voiceVolume = level; }
};

}  // namespace nimbra
