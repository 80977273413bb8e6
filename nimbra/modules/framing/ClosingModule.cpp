/*
 * Takes a lesson from its last module to the end of the goodbye. Story hangs the pictures, reports
 * the stars and the finish, then waits for goodbyeMayBegin_. Show sets that flag, either with the
 * record that the platform uploaded or with an empty one when RecordWait is over. The teacher's
 * wave runs beside this: the room's event leads to TeacherWaves, and from there to
 * AfterTeacherWaves once.
 */
#include "nimbra/modules/framing/ClosingModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/host/IPlatformAdapter.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/hud/LessonPanel.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/lesson/room/RunningLesson.h"
#include "nimbra/lesson/show/Garland.h"
#include "nimbra/modules/framing/PartOfDay.h"
#include "nimbra/schema/data.pb.h"
#include "nimbra/schema/lecture.pb.h"
#include "nimbra/sound/AudioManager.h"
#include "nimbra/teacher/avatar/Teacher.h"
#include "nimbra/teacher/avatar/ZuvoAvatar.h"

namespace nimbra {
namespace {

// A day of review has no new ones.
std::vector<int> WordsOfTheDay() {
  const auto& lesson = LessonContent();
  const std::vector<int> studied = lesson.GetStudiedWordIndex();
  // With 10 of 10 words studied all 10 are shown; with 6 of 10, only those of today.
  return std::ssize(studied) == lesson.GetWordsCount() ? studied : lesson.GetTodayWordIndex();
}

}  // namespace

void ClosingModule::Describe(Fields& fields) {
  LessonModule::Describe(fields);
  fields("EndTexture", Optional(EndTexture))("Pictures", Pictures)("RecordWait", RecordWait);
  fields.Operation("TryGoToEndLesson", [this] { TryGoToEndLesson(); });
  fields.Operation("MoveOut", [this] { MoveOut(); });
  fields.Operation("OnBackBtnClick", [this] { OnBackBtnClick(); });
}

void ClosingModule::HangPictures() {
  std::vector<Learnt> today;
  if (CURRENT_LESSON_TYPE() == LESSON_TYPE::Reading) {
    // A page without a record is passed over, as is such a word below, so fewer pictures than
    // entries may hang.
    for (const int page : AvailableBookPages())
      if (const auto* record = LessonContent().FindPage(page)) today.push_back(Learnt::Of(*record));
  } else {
    for (const int word : WordsOfTheDay())
      if (const Lecture::Word* record = RecordOf(word)) today.push_back(Learnt::Of(*record));
  }
  Pictures->Hang(today);
}

void ClosingModule::OnEnable() {
  // Cleared before the handlers are added, since those set them again.
  IsRequestOk = teacherWaves_ = false;
  Platform().OnLessonRecordUploaded.Add(this, [this](const auto& record) { Show(record); });
  LessonRoom::S().OnPostLessonAnimationEnd.Add(this, [this] { TeacherWaves(); });
}

void ClosingModule::OnDisable() {
  Platform().OnLessonRecordUploaded.Remove(this);
  // The room may be gone before this module is, hence the look whether there still is one.
  if (LessonRoom* room = LessonRoom::TryGet()) room->OnPostLessonAnimationEnd.Remove(this);
}

Routine ClosingModule::Story() {
  HangPictures();
  UserDataManager::S().SendTotalStar(LessonStars::S().CurrentStar);
  // Runs beside the story, which doesn't wait here. A record that comes in time sets IsRequestOk
  // and keeps the empty one away; a later one still reaches Show and replaces the empty Message.
  Delay(RecordWait, [this] {
    if (!IsRequestOk) Show({});
  });
  RunningLesson::Current().FinishLesson(RetryType::Finished);
  // Being a flag and not an event, it isn't missed if the record came before this line.
  co_await Until([this] { return goodbyeMayBegin_; });

  const std::string sentence = ClosingSentence();
  AudioManager::S().PlayAudioClip("AllModuleEnd_bgm", 0.5f);
  Print("Play-> {0}", sentence);
  co_await Sentence(sentence);
  // The wave and the goodbye don't wait for each other, so AfterTeacherWaves may have asked for
  // the button already.
  LessonPanel::OfLesson()->DisplayEndBt();
}

void ClosingModule::Show(const Proto::RecordLessonArgs& message) {
  IsRequestOk = true;
  // A copy, because Message has to outlast the call that lent the record.
  Message = std::make_shared<Proto::RecordLessonArgs>(message);
  TryGoToEndLesson();
}

// Calling it again changes nothing. Called as an operation, it lets the goodbye begin but leaves
// IsRequestOk and Message as they are.
void ClosingModule::TryGoToEndLesson() { goodbyeMayBegin_ = true; }

std::string ClosingModule::TimeOfDaySentence() {
  // At 9 o'clock this gives "end_morning", at 15 "end_afternoon", and at 20 or at 2 "end_evening".
  return "end_" + PartOfDay(DateTimeUtil::LocalNow());
}

// --- Going home ---

void ClosingModule::AskTeacherToWave() {
  LessonRoom::S().LessonTeacher->Avatar->PlayLessonEndAnimation();
}

void ClosingModule::TeacherWaves() {
  // However often the room reports the end of the animation, what follows starts once, until
  // OnEnable clears the flag.
  if (!std::exchange(teacherWaves_, true)) Tell(AfterTeacherWaves());
}

Routine ClosingModule::AfterTeacherWaves() {
  co_await Until([this] { return IsRequestOk; });
  LessonPanel::OfLesson()->DisplayEndBt();
}

void ClosingModule::MoveOut() { Tween::MoveBy(object, {20, 0, 0}, 1); }

void ClosingModule::OnBackBtnClick() {
  Print("LessonManager.S.RetryLesson()");
  Leave();
}

}  // namespace nimbra
