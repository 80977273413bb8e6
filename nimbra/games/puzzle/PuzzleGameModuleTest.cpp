/*
 * Chooses a game by lesson type and settings, and runs it through to its stars. MakeBoards sets up
 * at most one of the turn-over game, the ring or the pair of page boards, and the later steps
 * branch on which of these is there. TweenContentGO draws the first page or word into CurrentPage
 * before the content slides in, and Story plays on from that choice. PlayBoard points inPlay_ at
 * the board in use, which the hint button, the touch invitation and the stars go by.
 */
#include "nimbra/games/puzzle/PuzzleGameModuleTest.h"

#include "engine/core/Assets.h"
#include "engine/core/Random.h"
#include "engine/draw/Dissolve.h"
#include "engine/draw/Image.h"
#include "engine/io/Format.h"
#include "engine/motion/Tween.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/course/CourseCategory.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/lesson/book/ActingPage.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/DrawDistinct.h"
#include "nimbra/props/InviteTouch.h"
#include "nimbra/schema/lecture.pb.h"

namespace nimbra {
namespace {

constexpr float kBeforeIdleSentence = 2;
constexpr float kStarFlight = 1.5f;
constexpr float kAwaySeconds = 0.4f;

}  // namespace

void PuzzleGameModuleTest::Describe(Fields& fields) {
  PuzzleHost::Describe(fields);
  fields("PuzzleSlot", PuzzleSlot)("HintButton", HintButton)("Toys", Toys);
  fields("IconImage", IconImage)("IconText", IconText)("CourseText", CourseText);
  fields("ThreeStartTime", ThreeStartTime)("SpecialBool", SpecialBool)("ContentGO", ContentGO);
}

// --- Choosing the board ---

void PuzzleGameModuleTest::OnInit() {
  PuzzleHost::OnInit();
  MakeBoards();
}

void PuzzleGameModuleTest::MakeBoards() {
  const auto require = [this](int least, const char* thing, int found) {
    EndUnless(least, thing, found, Spoken::BothSentences);
  };
  const LessonAssetsUrlManager& lesson = LessonContent();
  const bool words = CURRENT_LESSON_TYPE() == LESSON_TYPE::Vocabulary;
  Toys->SetActive(CURRENT_LESSON_TYPE() == LESSON_TYPE::Reading && !SpecialBool);
  // SpecialBool is tested first, so it brings the turn-over board in any kind of lesson.
  // firstPage_ and ring_ then stay null, which TweenContentGO and Story rely on.
  if (SpecialBool || (words && Contains(CourseCategory::S().GameJsonUrl, "TurnOverGame"))) {
    SetIcon("SelectTheRightOne2");
    HintButton->SetActive(false);
    TurnOverGame = OverGameManager::Make(PuzzleSlot);
    TurnOverGame->Init(*this, *this);
    TurnOverGame->object->SetActive(false);
    return require(MemoryBoard::kFewestWords, "word", lesson.GetWordsCount());
  }
  if (words) {
    SetIcon("SelectTheRightOne");
    ring_ = MakeBoard<CirclePuzzleTest>("UI/CirclePuzzleTest");
    return require(2, "word", lesson.GetWordsCount());
  }
  SetIcon("PuzzleGame");
  // Other kinds of lesson have no board here. Zero found against two needed can never pass the
  // check.
  if (CURRENT_LESSON_TYPE() != LESSON_TYPE::Reading)
    return require(2, "page of a reading lesson", 0);
  firstPage_ = MakeBoard<RectPuzzleTest>("UI/RectPuzzle");
  secondPage_ = MakeBoard<RectPuzzleTest>("UI/RectPuzzle_9");
  require(2, "page", lesson.GetBookPagesCount());
}

template <class Board>
Board* PuzzleGameModuleTest::MakeBoard(const std::string& screen) {
  const auto board = Instantiate(screen, &*PuzzleSlot)->Get<Board>();
  board->Init(*this);
  // In a reading lesson two boards share PuzzleSlot, and the second must not be seen while the
  // first is played.
  board->object->SetActive(false);
  return board;
}

void PuzzleGameModuleTest::SetIcon(const std::string& name) {
  IconObject = IconImage->object->Parent();
  IconImage->sprite = BuiltIn().Get<Sprite>("Texture/Icon/Icon_" + name);
  IconText->SetText(LinkName);
}

void PuzzleGameModuleTest::OnStartSentenceFinish() {
  if (SpecialBool) {
    CourseText->SetText(LessonData->course_name());
    PlateOf(*CourseText->object).SetActive(true);
  }
  PuzzleHost::OnStartSentenceFinish();
}

// The first board slides in with its picture, beside the button.
void PuzzleGameModuleTest::TweenContentGO() {
  const LessonAssetsUrlManager& lesson = LessonContent();
  // CurrentPage is kept because PlayPages and PlayWord read the same number later. With the
  // turn-over game both pointers are null, and the content slides in without a picture being set
  // here.
  if (firstPage_) {
    CurrentPage = RandomInt(1, lesson.GetBookPagesCount());
    firstPage_->Sentence->SetText(LineOf(CurrentPage));
    firstPage_->PromiseStars(ThreeStartTime);
    firstPage_->SetPuzzle(PictureOf(CurrentPage));
  } else if (ring_) {
    CurrentPage = RandomInt(1, lesson.GetWordsCount());
    ring_->PromiseStars(ThreeStartTime);
    ring_->SetPuzzle(
        DownloadManager::S().GetDownloadedImage(lesson.GetLessonWordCartoonPicUrl(CurrentPage)));
  }
  PuzzleHost::TweenContentGO();
}

// --- The story ---

Routine PuzzleGameModuleTest::Story() {
  Watch();
  // The invitation is worked out anew on each call, so it points to the button only while pieces
  // can be moved. The turn-over game leaves inPlay_ null and gets an empty invitation.
  Tell(InviteTouch(object, [this](int) -> Invitation {
    if (!inPlay_ || !inPlay_->IsOpen()) return {};
    return {HintButton};
  }));
  co_await (TurnOverGame ? PlayTurnOver() : ring_ ? PlayWord() : PlayPages());
  // After two pages inPlay_ is the second board, the first being destroyed by then. After the
  // turn-over game it is null, and nothing is put away.
  if (inPlay_) co_await PutAway(inPlay_->object);
}

// The wall is free then for all that was put together.
Routine PuzzleGameModuleTest::PutAway(Ref<SceneObject> board) {
  HintButton->SetActive(false);
  co_await Tween::Scale(board, 0, kAwaySeconds).With(Ease::InSine);
  board->SetActive(false);
}

// Both pages earn what the first one's counter says.
Routine PuzzleGameModuleTest::PlayPages() {
  co_await PlayPage(firstPage_, CurrentPage);
  // The reading is started but not yet awaited, so that the stars fly while she speaks.
  const Turn reading = SayPage(CurrentPage);
  // Kept in a variable because the second award needs it after the first board has been destroyed.
  const int seconds = firstPage_->PlayTime();
  AwardStars(seconds);
  co_await reading;

  const int second = GetDiffentRandIndex(0, LessonContent().GetBookPagesCount(), {CurrentPage});
  Dissolve(PuzzleSlot);
  firstPage_->object->Destroy();
  secondPage_->Sentence->SetText(LineOf(second));
  // The second page's stars are settled already. As a limit INFINITY is never reached and 0 is
  // passed at once, so the promise agrees with the award: 12 seconds on the first page give three
  // stars for both, 20 seconds give two.
  secondPage_->PromiseStars(seconds < ThreeStartTime ? INFINITY : 0);
  secondPage_->SetPuzzle(PictureOf(second));
  co_await PlayPage(secondPage_, second);
  AwardStars(seconds);
  co_await TeacherQuiet();
  co_await SayPage(second);
}

Routine PuzzleGameModuleTest::PlayPage(Ref<TimedPuzzle> board, int page) {
  co_await PlayBoard(board);
  board->object->FindBelow<ActingPage>()->Begin(page);
}

Routine PuzzleGameModuleTest::PlayWord() {
  co_await PlayBoard(ring_);
  // A word without a record is not remembered, but its stars are still given.
  if (const Lecture::Word* record = LessonContent().FindWord(CurrentPage))
    Remember(Learnt::Of(*record));
  AwardStars(ring_->PlayTime());
  co_await TeacherQuiet();
}

Routine PuzzleGameModuleTest::PlayTurnOver() {
  TurnOverGame->object->SetActive(true);
  TurnOverGame->GetWords();
  // turnedOver_ is set by OnPuzzleDone, which the turn-over game reaches through TurnOverHost. No
  // time is measured there, so three stars are given however long it took.
  co_await Until([this] { return turnedOver_; });
  StopWatching();
  LessonStars::S().FlyStar(3);
}

Routine PuzzleGameModuleTest::PlayBoard(Ref<TimedPuzzle> board) {
  // This has to come before Play, since hints are refused as long as inPlay_ is null.
  inPlay_ = board;
  co_await board->Play();
  StopWatching();
}

void PuzzleGameModuleTest::AwardStars(int seconds) {
  // The limit itself no longer counts as fast: with 15, a time of 14 earns three stars and 15
  // earns two.
  LessonStars::S().FlyStar(seconds < ThreeStartTime ? 3 : 2);
  // The board is captured now because inPlay_ may point to the next one when the delay ends. It
  // may also be destroyed by then, if the reading in PlayPages is shorter than the flight, hence
  // the test.
  Delay(kStarFlight, [board = inPlay_] {
    if (board) board->AllowClosingGlow();
  });
}

// --- While the child puzzles ---

void PuzzleGameModuleTest::Watch() {
  // WatchAfter calls this override too, so the idle sentences start again after each interjection
  // that runs to its end.
  PuzzleHost::Watch();
  Tell(IdleSentence());
}

// Again and again, until something else is said.
Routine PuzzleGameModuleTest::IdleSentence() {
  for (;;) {
    co_await Seconds(kBeforeIdleSentence);
    // The puzzle may have been finished during the wait. If the last piece lands after one second,
    // StopWatching clears the flag, and the loop ends at two seconds without a word.
    if (!Watches()) co_return;
    const Turn turn = SetTeacherAnimoji("idle_sentence");
    co_await turn;
    // A sentence that was cut short means that something else is being said. The loop leaves then,
    // and the next Watch starts a new one.
    if (!turn.Completed() || !Watches()) co_return;
  }
}

void PuzzleGameModuleTest::OnHintBtnClick() {
  if (!inPlay_ || !inPlay_->IsOpen()) return;
  Interject(SetTeacherAnimoji("feedback_help"));
  inPlay_->OnHintBtnClick();
}

}  // namespace nimbra
