#pragma once

#include "engine/core/Decoration.h"
#include "nimbra/lesson/module/LessonModule.h"

namespace engine {
class RawImage;
}

namespace nimbra {

class Garland;

// Closes a lesson: reports the stars and the end to the host, waits a little for the lesson's
// record, and has the teacher say goodbye. When it leaves is each kind's own business.
class ClosingModule : public LessonModule {
 public:
  void Describe(Fields& fields) override;

  Ref<RawImage> EndTexture;
  Decoration<Garland> Pictures;  // today's words or pages
  float RecordWait = 0.5f;       // seconds; then an empty record stands in for the host's

  bool IsRequestOk = false;  // there is a record
  std::shared_ptr<const Proto::RecordLessonArgs> Message;

  virtual void Show(const Proto::RecordLessonArgs& message);
  void TryGoToEndLesson();  // the goodbye waits no longer for the record
  void MoveOut();
  void OnBackBtnClick();

 protected:
  static constexpr char kEndLesson[] = "end_lesson";
  static constexpr float kLingerSeconds = 12;  // for a child who does not tap the button

  Routine Story() override;  // up to the end of the goodbye
  virtual std::string ClosingSentence() const = 0;
  virtual void Leave() = 0;

  static std::string TimeOfDaySentence();
  // The teacher ends what she is doing and waves; `AfterTeacherWaves` follows, once.
  void AskTeacherToWave();
  void TeacherWaves();
  virtual Routine AfterTeacherWaves();

 private:
  void HangPictures();
  void OnEnable() override;
  void OnDisable() override;
  void SayStartSentence() override { NextStep(); }  // it has none
  void SayEndSentence() override {}                 // nor does another module follow

  bool goodbyeMayBegin_ = false;
  bool teacherWaves_ = false;
};

}  // namespace nimbra
