/*
 * Has the teacher read each page slowly while the child reads along. `ReadOn` of the base calls
 * `ReadPage`, which shows the readers for as long as she speaks, and then `LeavePage`, which plays
 * the page's pictures. The recording stands apart from this: `BeginRecord` and `StopRecord` are
 * offered as operations, and the score comes back through `OnRequestReturn`.
 */
#include "nimbra/modules/reading/along/ReadTogetherModule.h"

#include "engine/core/Fields.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "nimbra/lesson/book/LivelyPage.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/lesson/room/LessonRoom.h"
#include "nimbra/props/ShowAnew.h"

namespace nimbra {

void ReadTogetherModule::Describe(Fields& fields) {
  ReadAlongModule::Describe(fields);
  fields("Readers", Readers)("Friend", Friend)("Hearts", Hearts);
  fields.Operation("BeginRecord", [this] { BeginRecord(); });
  fields.Operation("StopRecord", [this] { StopRecord(); });
}

void ReadTogetherModule::OnInit() {
  ReadAlongModule::OnInit();
  PageCount = 0;  // only a range gives it a count, and with that the way back
  LabelByBusinessLine();
  WaitWhileAway();
}

Routine ReadTogetherModule::Story() {
  // `ReadOn` starts from `_currentPage`, so a child who returns goes on with the page at hand and
  // not from the beginning.
  co_await Round(ReadOn(), {.goesOn = true, .onReturn = [this] { return ReadOn(); }});
  co_await ShutBook();
}

Routine ReadTogetherModule::ReadPage() {
  co_await ShowPage(E_Sub_CDMode::Blue);
  if (const std::optional<std::string> command = PageCommand()) co_await SayUtterance(*command);
  if (!IsCover(_currentPage)) {
    StartKaraoke(SayPageSlowly(_currentPage), false);
    ShowReaders(true);
  }
  // On a page this waits for the slow reading, on a cover for the command alone.
  co_await TeacherQuiet();
  ShowReaders(false);
  if (StopIfAway()) co_await TeacherQuiet();  // then she reads the page anew
}

void ReadTogetherModule::ShowReaders(bool reading) {
  // Only a change counts. After a cover, for which the readers were not brought out, the hearts
  // stay away too.
  if (Readers->IsActive() == reading) return;
  Readers->SetActive(reading);
  Friend->Play(reading ? "speak" : "idle", true);
  if (reading) return;
  ShowAnew(*Hearts);
  if (LivelyPage* life = PageUI->CurrentView().Life()) life->Cheer();
}

Routine ReadTogetherModule::LeavePage() {
  if (!IsCover(_currentPage)) {
    // Started here and not in `ReadPage`, so the pictures also have their time when the child goes
    // back a page.
    StartPagePictures();
    co_await PagePicturesTime();
  }
  co_await Seconds(0.5f);
}

void ReadTogetherModule::BeginRecord() {
  // Set for both the start and the stop, so high that it is `StopRecord` that normally ends the
  // recording.
  constexpr float kNoLimit = 99;
  const Take take = TakeOf(
      _currentPage, Format("{0}Page_{1}/", GetModuleSaveFolder(), _currentPage), "EchoReading_");
  RecordManager::S().StartEvalNoVADRecord(
      {this, [this](float score) { OnRequestReturn(score); }}, take.text,
      {.fileName = take.folder + LessonRoom::S().CurrentPrefix + take.file,
       .forceStartTime = kNoLimit,
       .forceStopTime = kNoLimit,
       .onPartial = take.onPartial});
}

void ReadTogetherModule::StopRecord() { RecordManager::S().EndRecording(); }

void ReadTogetherModule::OnRequestReturn(float score) {
  // A score that arrives during a pause is dropped: no star and no reaction follow later.
  if (IsInPause) return;
  const StarRule::Verdict verdict = StarRule{.tries = 1}.Judge(score);
  FeedbackMute = verdict.muted;
  // Reading along earns at least one star, even if the verdict gives 0.
  LessonStars::S().FlyStar(std::max(verdict.stars, 1));
  React();
  PageUI->CurrentUIText()->SetColor(RecordManager::S().ReturnedString);
}

}  // namespace nimbra
