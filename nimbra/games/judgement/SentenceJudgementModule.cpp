#include "nimbra/games/judgement/SentenceJudgementModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/RawImage.h"
#include "engine/io/Format.h"
#include "engine/motion/SkeletonView.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Text.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/games/kit/PageAsking.h"
#include "nimbra/lesson/content/Alike.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/parts/Correction.h"
#include "nimbra/lesson/parts/WordAnim.h"

namespace nimbra {
namespace {

constexpr int kMostQuestions = 4;  // without a range
constexpr int kStarsPerQuestion = 3;
constexpr IdleHelp kIdleHelp{.remind = 6, .answer = 12, .once = true};
constexpr float kSlideInSeconds = 0.5f;

}  // namespace

void SentenceJudgementModule::Describe(Fields& fields) {
  GameModule::Describe(fields);
  buttons_.Describe(fields);
  fields("Mascot", Mascot);
  fields("AnswerBox", _answerBG)("AnswerText", _answerText)("AnswerColors", AnswerColors);
  fields("CartoonImage_Rect", CartoonImage_Rect)("CartoonRawImage", CartoonRawImage);
  fields("MovedImage_Rect", MovedImage_Rect)("MovedRawImage", MovedRawImage);
  fields("MovedWordText", MovedWordText)("MoveEndTransform", MoveEndTransform);
  fields("Heard", Heard);
  fields.Operation<int>("OnClick", [this](int index) { OnClick(index); });
}

void SentenceJudgementModule::OnInit() {
  GameModule::OnInit();
  WaitWhileAway();
  InitQuestion();
  TotalStar = kStarsPerQuestion * std::ssize(questions_);
  MoveStartPositon = MovedImage_Rect->AnchoredPosition();
  EndUnless(1, "page besides the cover", questions_.size(), Spoken::NoSentence);
  if (!questions_.empty()) SetOutQuestion();
}

void SentenceJudgementModule::InitQuestion() {
  std::vector<int> pages = ReadAloud(PagePool({.emptyRangeIsAll = true, .coversInRange = true}));
  // A range is asked in its order, and matches where the shuffle leaves a line in its place.
  if (!AvailablePages.empty()) {
    const std::vector<int> lines = Shuffle(pages);
    for (size_t i = 0; i < pages.size(); ++i) AddQuestion(pages[i], lines[i]);
    return;
  }

  // Otherwise half of the questions get the line of another page. The cover has none, whatever its
  // name.
  std::erase(pages, 0);
  std::vector<int> pictures = DrawPages(pages, kMostQuestions);
  for (size_t i = 0; i < pictures.size(); ++i) {
    const std::vector<int> others =
        WrongOnes(pictures[i], pages, i < pictures.size() / 2, PagesAreTwins);
    AddQuestion(pictures[i], others.empty() ? pictures[i] : others.front());
  }
  ShuffleInPlace(questions_);
}

// A line that belongs to the picture as well as its own can't be told from that.
void SentenceJudgementModule::AddQuestion(int picture, int line) {
  questions_.push_back({picture, PagesAreTwins(picture, line) ? picture : line});
}

// --- The story ---

Routine SentenceJudgementModule::Story() {
  for (int question = 0; question < std::ssize(questions_); ++question) {
    CurrentPage = question;
    co_await ShowQuestion();
    co_await WaitForAnswer();
    ShowAnswer();
    if (saidYes_) {
      co_await GiveFeedback(saidYes_ == Asked().Matches());
    } else {
      buttons_.Reveal(Asked().Matches());
    }
    if (!plain_) co_await SayPageSlowly(Asked().picture);
    if (question + 1 < std::ssize(questions_)) co_await SlideAnswerAway();
    restOfFeedback_.Stop();
  }
  HideContentGO();  // the pages come onto the stage
}

void SentenceJudgementModule::SetOutQuestion() {
  saidYes_.reset();
  buttons_.Reset();
  _answerBG->object->SetActive(false);
  Heard->Hide();

  CartoonRawImage->texture = MovedRawImage->texture = nullptr;  // never two pictures in memory
  const std::string url = LessonContent().GetStoryPagePicUrl(Asked().picture);
  CartoonRawImage->texture = MovedRawImage->texture = DownloadManager::S().GetDownloadedImage(url);
  CartoonImage_Rect->SetActive(true);
  MovedImage_Rect->SetActive(false);
  MovedImage_Rect->SetAnchoredPosition(MoveStartPositon);
  MovedImage_Rect->SetLocalRotation(kNoRotation);
}

Routine SentenceJudgementModule::ShowQuestion() {
  if (const auto* page = LessonContent().FindPage(Asked().picture)) Remember(Learnt::Of(*page));
  // The host expects two page starts, both with the question's number in place of the page's.
  for (int report = 0; report < 2; ++report) ReportPageStart(CurrentPage);

  // The first picture has come with the content.
  if (CurrentPage > 0) {
    SetOutQuestion();
    const Vec3 from = CartoonImage_Rect->Position() + Vec3(10, 0, 0);
    Tween::Move(CartoonImage_Rect, from, kSlideInSeconds).From();
  }
  co_await Seconds(kSlideInSeconds);
  co_await SayPageSlowly(Asked().line);
}

// Unlike other games it has a child who has gone away called only at the end of a clip.
Routine SentenceJudgementModule::WaitForAnswer() {
  _beginSelect = true;
  for (IdleClock idle(kIdleHelp); !saidYes_; co_await NextFrame()) {
    if (IsInPause) continue;
    const IdleClock::Due due = idle.Tick();
    if (due.answer) break;
    if (due.remind) SayPageSlowly(Asked().line);
  }
  _beginSelect = false;
}

void SentenceJudgementModule::OnClick(int index) {
  if (!TakesAnswer()) return;
  const bool yes = index == 1;
  saidYes_ = yes;
  buttons_.Mark(yes);
}

void SentenceJudgementModule::ShowAnswer() {
  CartoonImage_Rect->SetActive(false);
  MovedImage_Rect->SetActive(true);
  // The verdict is on the line that she has read, and below it stands the picture's own.
  MovedWordText->SetAlpha(1);
  MovedWordText->SetText1(LineOf(Asked().picture));
  if (!Asked().Matches()) Heard->Show(LineOf(Asked().line));
  if (plain_) return;
  _answerBG->object->SetActive(true);
  _answerBG->color = AnswerColors[Asked().Matches()];
  _answerText->SetText(Asked().Matches() ? "Yes" : "No");
}

Routine SentenceJudgementModule::GiveFeedback(bool right) {
  Mascot->PlayThenLoop(right ? "happy" : "sad", "idle");
  if (right) {
    buttons_.Praise();
  } else {
    Delay(YesNoButtons::kUntilRevealed, [this] { buttons_.Reveal(Asked().Matches()); });
  }
  if (!plain_) co_return co_await ReactTo(right);

  // The game goes on after the first utterance; the others are said while the card leaves.
  const std::string key = right ? "feedback_postive" : "feedback_negative";
  const Ids ids = IdsOf(GetSentenceData(key));
  if (ids.empty()) co_return co_await Sentence(key);
  co_await SetTeacherAnimojiByID(ids[0]);
  restOfFeedback_ = Tell(Speak({ids.begin() + 1, ids.end()}, 0));
  IfAway({});  // the game doesn't wait for it, so its end doesn't stop the game either
}

Routine SentenceJudgementModule::SlideAnswerAway() {
  PlaySound("slide_paper_01", 0.4f);
  for (WordAnim* line : {&*MovedWordText, &*Heard->Wrong})  // the frame would cut them
    Tween::Fade(line->Group, 0, 0.15f);
  Tween::Rotate(MovedImage_Rect, 10.0f, 0.7f);
  co_await Tween::Move(MovedImage_Rect, MoveEndTransform->Position(), 0.8f).With(Ease::InOutSine);
}

void SentenceJudgementModule::ListAnswers(Answers& answers) const {
  if (TakesAnswer()) buttons_.ListAnswers(answers, Asked().Matches());
}

// --- For an animated picture ---

void SentenceJudgementModule::SpineEvent(const SkeletonEvent& event) const {
  if (ToLower(event.name) == "sound") PlaySound(Asked().picture);
}

float SentenceJudgementModule::ScreenScale() const {
  return 1 / object->FindAbove<Canvas>()->ScaleFactor();
}

}  // namespace nimbra
