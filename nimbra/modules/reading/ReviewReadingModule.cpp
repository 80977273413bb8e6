/*
 * Goes through the book once more, page by page. On each page the teacher reads the line first;
 * the child is asked to read only if the page has a line and its stored stars are not yet full,
 * and then the page's pictures play. The stored stars are looked up afresh at each decision, so
 * they steer the applause, the request and the display alike. Story sets the order, and ShowPage
 * must have finished turning before a line is spoken.
 */
#include "nimbra/modules/reading/ReviewReadingModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Dissolve.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/learner/SaveLessonManager.h"
#include "nimbra/learner/UserDataManager.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/LivelyFriend.h"
#include "nimbra/lesson/parts/Reviewing.h"
#include "nimbra/lesson/parts/StarRule.h"
#include "nimbra/props/ShowAnew.h"
#include "nimbra/sound/AudioManager.h"

namespace nimbra {
namespace {

constexpr float kFeedbackPause = 1;
constexpr float kUntilCovered = 0.1f;  // the sheet that turns lies over the stars

}  // namespace

void ReviewReadingModule::Describe(Fields& fields) {
  StarReview::Describe(fields);
  fields("Stars", Stars)("CaptureImage", Optional(CaptureImage))("EndIconGo", Optional(EndIconGo));
  fields("Friend", Optional(Friend))("Hearts", Hearts);
}

void ReviewReadingModule::OnInit() {
  BookModule::OnInit();
  // The review starts at page 1, so page 0 is not read again.
  _currentPage = 1;
  RequirePage();
  Stars->SetActive(false);
  if (EndIconGo) EndIconGo->SetActive(false);
  if (CaptureImage) CaptureImage->Parent()->SetActive(false);
  FillFirstCover();
}

void ReviewReadingModule::OnStartSentenceFinish() {
  BookModule::OnStartSentenceFinish();
  ReportPageStart(_currentPage);
}

void ReviewReadingModule::End() {
  BookModule::End();
  AudioManager::S().StopBGM(0.5f);
}

// --- The story ---

Routine ReviewReadingModule::Story() {
  for (; !IsPastLastPage(); SetCurrentPage(_currentPage + 1)) {
    co_await ShowPage();
    const Turn first = SayPage(_currentPage);
    MarkWords(first);
    co_await first;
    Print("--_readTheSpeak 屏蔽复习功能");
    Dissolve(PageUI->CurrentUIText()->object);
    PageUI->CurrentUIText()->StopKaraoke();
    PageUI->CurrentUIText()->UpdateSubtitle(1, true);
    // A page that already has all its stars is applauded right after the teacher's reading, and
    // the child is not asked for it.
    if (StoredStars() == kFullStars) Applaud();
    co_await Seconds(kFeedbackPause);
    // Three cases: a page without a line gets time to be looked at, one with stars missing is read
    // by the child, and one with full stars goes straight on to its pictures.
    if (!HasLine(_currentPage)) {
      co_await Seconds(kLookSeconds);
    } else if (StoredStars() < kFullStars) {
      co_await MascotAsks(MonsterStateType::REVIEW_COMMAND_READING,
                          "MonsterSound/review_command_reading");
      co_await ChildReads();
    }

    StartPagePictures();
    co_await PagePicturesTime();
    co_await WaitForFace();
  }
  EndReview();
}

Routine ReviewReadingModule::ShowPage() {
  UserDataManager::S().SendReview(_currentPage);
  FillPage(_currentPage);
  LoadPagePictures();
  if (Stars->IsActive()) Delay(kUntilCovered, [this] { Stars->SetActive(false); });
  if (std::exchange(_firstPage, false)) co_await Seconds(0.2f);
  co_await PageUI->TurnPage();
  // Only after the page has turned, so that the new page's stars do not show on the old one.
  if (_currentPage > 0 && HasLine(_currentPage)) ShowStars(StoredStars());
}

Routine ReviewReadingModule::ChildReads() {
  // Unlike in Story, this turn is not awaited: recording starts without waiting for the line to
  // end, and the line's length, less VAD_START_TIME, is what Record is given.
  const Turn reading = SayPage(_currentPage);
  MarkWords(reading);
  // Beside the takes of echo reading, whatever this module is named.
  Take take =
      TakeOf(_currentPage, Format("EchoReadingModule/Page_{0}_ReviewCorrection/", _currentPage),
             "EchoReading_");
  take.byButton = false;
  takes_.NextItem();
  const float score = co_await takes_.Record(take, reading.seconds - Const::S().VAD_START_TIME);

  EvalRecordUtil::SendRecord(take.text, 0, 0, score);
  const StarRule::Verdict verdict = StarRule().Judge(score);
  // The earlier result to beat. With 70 stored, a score of 75 sends the video even without full
  // stars, while 65 sends it only with them.
  const float storedScore =
      SaveLessonManager::S().UserReadingScore.GetData(CURRENT_LESSON_TYPE(), _currentPage);
  if (verdict.stars == kFullStars || score > storedScore)
    takes_.SendBestPage(VideoOf(_currentPage));
  // Any gain counts as full: with one star stored and a verdict of two, the display goes to
  // kFullStars. An equal or lower verdict leaves the stars as they are.
  if (verdict.stars > StoredStars()) {
    LessonStars::S().FlyStar(kFullStars, StoredStars());
    ShowStars(kFullStars);
  }
  PageUI->CurrentUIText()->SetColor(RecordManager::S().ReturnedString);
  if (verdict.passed) co_await MascotPraises(this);
  PrintProgress(Severity::Error, "--AfterZibboSpeak:{0}", verdict.passed ? "True" : "False");
  // A reading that did not pass ends here, without praise or applause. There is no second try on
  // this page; Story goes on to its pictures.
  if (!verdict.passed) co_return;

  Applaud();
  Print("--ReviewAgain 屏蔽复习功能");
  co_await Seconds(kFeedbackPause);
}

void ReviewReadingModule::ShowStars(int stars) {
  Stars->SetActive(true);
  MarkStars(stars);
}

void ReviewReadingModule::Applaud() {
  // A screen may come without the friend; the hearts are shown either way.
  if (Friend) Friend->Cheer();
  ShowAnew(*Hearts);
}

}  // namespace nimbra
