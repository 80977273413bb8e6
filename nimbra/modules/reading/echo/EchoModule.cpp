/*
 * Runs the reading loop that the kinds of echo reading share. `ReadOn` calls `ReadPage` once for
 * each try, and a page stays current until its turns are used up and `LeavePage` moves on. Within
 * a try the teacher's reading leads into `Echo`, which records the child and has `Judge` turn the
 * score into stars. The outcome stays in `stars_` and `_repeatTurn`, which decide the pace of the
 * next reading and whether the page is left. As this state lives in members, a round can be
 * dropped and `ReadOn` started afresh on the same page.
 */
#include "nimbra/modules/reading/echo/EchoModule.h"

#include "engine/core/Fields.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Logger.h"
#include "nimbra/learner/EvalRecordUtil.h"
#include "nimbra/lesson/book/Books.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/lesson/parts/YesNoQuestion.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kWaitSeconds = 0.5f;  // before each reading but the first
constexpr int kStarsPerTurn = 3;
constexpr float kTitlesSeconds = 0.3f;

constexpr float kAsksAt = 178;  // above the lower edge, between the panel's buttons
constexpr float kAskingScale = 1.35f, kStepSeconds = 0.4f;

}  // namespace

void EchoModule::Describe(Fields& fields) {
  BookModule::Describe(fields);
  fields("Titles", Titles)("Author", Author)("Illustrator", Illustrator);
  fields("Friend", Optional(Friend));
  fields.Operation("AskReadingAgain", [this] { AskReadingAgain(); });
}

void EchoModule::OnInit() {
  SpineBookModule::OnInit();
  Author->SetText(LessonData->course_name());
  Illustrator->SetText(LinkName);
  // Counts every turn: 2 turns and 5 pages give 3 * 2 * 5 = 30 stars. A negative page count is
  // taken as 0.
  TotalStar = kStarsPerTurn * rules_.turns * std::max(PageCount, 0);
  LoadAvailablePagesRange();
  _currentPage = FirstCover().value_or(0) + 1;
  RequirePage();
  if (!AvailablePages.empty()) PageUI->PageTextVisible(false);
  WaitWhileAway();
}

void EchoModule::ReadAnewIfAway(bool goesOn) {
  IfAway({.goesOn = goesOn, .onReturn = [this] { return AfterRule(this, ReadOn()); }});
}

void EchoModule::OnStartSentenceFinish() {
  SpineBookModule::OnStartSentenceFinish();
  Tween::Scale(Titles, 0, kTitlesSeconds);  // where they stand the mascot runs by
  ReportPageStart(_currentPage);
}

void EchoModule::ContentFadeIn() {
  HideTitles();
  SpineBookModule::ContentFadeIn();
}

// --- The book ---

void EchoModule::BeginBook(int cover) {
  PageUI->ResetPages();
  // With no page noted as shown, the next `ReadPage` turns the leaf even to the page that was
  // shown last.
  TurnIndexSet = kNoPage;
  FillCover(cover);
}

Routine EchoModule::ReadOn() {
  for (;;) {
    ReadAnewIfAway();
    BeforePage();
    // `_firstDelay` starts as false, so the first pass goes straight on. The exchange leaves it
    // true, and later passes wait, also those of a later round.
    if (std::exchange(_firstDelay, true)) co_await Seconds(kWaitSeconds);
    // Skipping moves the current page, so the end is tested after it.
    if (rules_.skipsByRange) SkipToRange();
    if (IsPastLastPage() || EndsBook()) break;
    co_await ReadPage(1);
  }
}

RoutineOf<bool> EchoModule::AskToReadAllPages() {
  // The screen may turn meanwhile.
  const Vec2 seat = Friend ? Friend->AnchoredPosition() : Vec2(0);
  const Vec3 place = object->ToWorld({0, object->LocalRect().min.y + kAsksAt, 0});
  PageUI->Raise(true);
  Tween::Move(Friend, place, kStepSeconds).With(Ease::InOutSine);
  Tween::Scale(Friend, kAskingScale, kStepSeconds).With(Ease::InOutSine);
  const bool yes = co_await AskYesOrNo(*this, kReadAllPages);
  PageUI->Raise(false);
  Tween::MoveAnchored(Friend, seat, kStepSeconds).With(Ease::InOutSine);
  Tween::Scale(Friend, 1, kStepSeconds).With(Ease::InOutSine);
  co_return yes;
}

// --- A page ---

Routine EchoModule::ReadPage(int direction) {
  // A further try or turn finds its page already shown and does not turn to it again.
  if (TurnIndexSet != _currentPage) co_await ShowPage(direction);
  const Turn reading = TeacherAnimojiSpeak();
  StartKaraoke(reading, false);
  if (ChildEchoes()) {
    co_await Echo(reading);
    // `_repeatTurn` grows when a turn is over, not with each try. With 2 turns it is 0 after a
    // weak first try and 1 after the first turn, and both return here for another reading; at 2
    // the page is left.
    if (_repeatTurn < rules_.turns) co_return;
  } else {
    co_await reading;
    pageAnimation_ = StartSpineAnim();
    if (!HasLine(_currentPage)) co_await Seconds(kLookSeconds);
  }

  co_await pageAnimation_;
  LeavePage();
}

void EchoModule::LeavePage() {
  // Has to come before `Advance`, which changes `_currentPage`.
  read_.insert(_currentPage);
  Advance();
  stars_.NextItem();
  takes_.NextItem();
  _repeatTurn = 0;
}

Routine EchoModule::ShowPage(int direction) {
  takes_.NextItem();  // the last page may have been left unfinished
  CurrentPageNum += direction;
  // Set before the turning is awaited, so a round restarted meanwhile neither turns to this page
  // nor counts it a second time.
  TurnIndexSet = _currentPage;
  FillSpinePage(rules_.countsShownPages ? CurrentPageNum : PlaceOf(_currentPage).number);
  if (rules_.pagePictures) LoadPagePictures();
  AfterFill();
  co_await PageUI->TurnPage();
}

Turn EchoModule::TeacherAnimojiSpeak() {
  return Failures() > 0 ? SayPageSlowly(_currentPage) : SayPage(_currentPage);
}

void EchoModule::AskReadingAgain() {
  // A take must exist before the question is put, because a "no" leads to `SendBestPage`, which
  // dereferences `takes_.Best()`.
  if (IsInPause || asks_ || Failures() == 0 || !takes_.Best()) return;
  PageUI->CurrentUIText()->StopKaraoke();
  ReplaceRound(AskAndReadOn());
}

Routine EchoModule::AskAndReadOn() {
  IfAway({});
  asks_ = true;
  const bool again = co_await AskYesOrNo(*this, {.teacherKey = "feedback_asking_again"});
  asks_ = false;
  if (again) {
    ReadAnewIfAway();
    co_await SetTeacherAnimoji("feedback_command");
  } else {
    FlyStar(0);  // what a weak try has earned
    co_await pageAnimation_;
    // The page is left whatever `_repeatTurn` says, so a "no" in the first of two turns drops the
    // second as well.
    LeavePage();
  }
  co_await ReadOn();
}

// --- A try ---

Routine EchoModule::Echo(Turn reading) {
  reading.Then(this, [this] { ReadAnewIfAway(true); });  // now it is the child's turn
  // Keeps the takes of a page apart: with 2 tries, the first turn has 0 and 1, the second 2 and 3.
  // Three tries in each of two turns would clash at 2.
  const int number = Failures() + 2 * _repeatTurn;
  Take take = TakeOf(_currentPage,
                     Format("{0}Page_{1}_review_{2}/", GetModuleSaveFolder(), _currentPage, number),
                     "EchoReading_");
  take.number = number;
  const float score = co_await takes_.Record(take, reading.seconds - Const::S().VAD_START_TIME);

  ReadAnewIfAway(true);
  pageAnimation_ = StartSpineAnim();
  const StarRule::Verdict verdict = Judge(score);
  PageUI->CurrentUIText()->SetColor(RecordManager::S().ReturnedString);
  co_await React();

  // A try without stars from a child who was away does not count as a failure.
  if (verdict.stars == 0 && StopIfAway()) {
    stars_.TakeBackFailure();
    co_await TeacherQuiet();  // then the page is read anew
  }
  if (Failures() > 0 || (verdict.muted && rules_.commandAfterSilence)) {
    ReadAnewIfAway();
    co_await SetTeacherAnimoji("feedback_command");
  }
}

StarRule::Verdict EchoModule::Judge(float score) {
  Print("----OnRequestReturn 分数:{0}", score);
  const std::string line = LineOf(_currentPage);
  // `stars_.Judge` can change the count of failures, so the place of this call decides which count
  // is sent.
  if (!rules_.reportsAfterStars) EvalRecordUtil::SendRecord(line, _repeatTurn, Failures(), score);
  const StarRule::Verdict verdict = stars_.Judge(score);
  FeedbackMute = verdict.muted;
  if (verdict.over) FlyStar(verdict.stars);
  // `FlyStar` may have raised `_repeatTurn` by now; this record gives 0 for the turn instead.
  if (rules_.reportsAfterStars) EvalRecordUtil::SendRecord(line, 0, Failures(), score);

  LessonStars::S().SetUserReadingScore(LESSON_TYPE::Reading, _currentPage, score);
  LessonStars::S().SetUserReadingStar(LESSON_TYPE::Reading, _currentPage, verdict.stars,
                                      read_.contains(_currentPage));
  return verdict;
}

void EchoModule::FlyStar(int stars) {
  SendBestPage();
  LessonStars::S().FlyStar(stars);
  if (++_repeatTurn == 2) SendBestPage();  // hosts get the last of two turns' videos twice
}

void EchoModule::SendBestPage() {
  takes_.SendBestPage(VideoOf(_currentPage));
  LessonStars::S().SetUserBestTurn(LESSON_TYPE::Reading, _currentPage - 1, takes_.Best()->number);
}

}  // namespace nimbra
