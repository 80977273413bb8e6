/*
 * Leads the child through the pages that have a word, one round for each. Story skips to such a
 * page, TeachPage fills and turns it, and Ask leads to FindWord, which waits for a tap, shows the
 * card and hands over to ReadWord. There the teacher says the word and the child's takes are
 * judged until the rule calls the word over. word_ and mask_ belong to the page being taught and
 * are set before its round starts. _canShowCard is true only while a tap is awaited.
 */
#include "nimbra/modules/vocabulary/picturebook/PicBookVocabModule.h"

#include "engine/core/Fields.h"
#include "engine/draw/RawImage.h"
#include "engine/ui/Input.h"
#include "nimbra/delivery/DownloadManager.h"
#include "nimbra/framework/Const.h"
#include "nimbra/framework/Progress.h"
#include "nimbra/lesson/book/PageView.h"
#include "nimbra/lesson/book/PageWords.h"
#include "nimbra/lesson/content/LessonAssetsUrlManager.h"
#include "nimbra/lesson/earned/LessonStars.h"
#include "nimbra/lesson/parts/AfterRule.h"
#include "nimbra/modules/vocabulary/picturebook/PointerCoordinateAdd.h"
#include "nimbra/props/ShowSoftly.h"

namespace nimbra {
namespace {

constexpr float kTapSeconds = 5;  // then the card opens by itself
constexpr float kFingerEvery = 0.5f;

}  // namespace

void PicBookVocabModule::Describe(Fields& fields) {
  BookModule::Describe(fields);
  fields("isL2", _isL2)("WaitSeconds", WaitSeconds);
  fields("PointerClickTrigger", _PointerClickTrigger)("card", _card);
}

void PicBookVocabModule::OnInit() {
  BookModule::OnInit();
  // A press on the mask only clears the flag; WaitForTap sees that in its next check and ends.
  _PointerClickTrigger->ClickAction = {this, [this](Vec2) { _canShowCard = false; }};
  _card->object->SetActive(false);
  PageUI->SetHandShowOrHide(false);
  TotalStar = 3 * std::max(PageCount, 0);

  _currentPage = 0;
  LoadAvailablePagesRange();
  if (!AvailablePages.empty()) {
    PageCount = std::ssize(AvailablePages);
    PageUI->PageTextVisible(false);
    // This is one less than the range's first entry: 5 gives 4, and 0 or anything below it gives
    // -1.
    SetCurrentPage(std::max(AvailablePages.front(), 0) - 1);
  }
  RequirePage("page with a word to tap", [this](int page) { return HasWordToTap(page); });
  WaitWhileAway();
}

void PicBookVocabModule::SayStartSentence() {
  if (FirstCover()) SetCurrentPage(_currentPage + 1);
  FillFirstCover();
  BookModule::SayStartSentence();
}

Routine PicBookVocabModule::ZibboSpeak() { return ZibboSays("MonsterSound/LearnTheWords"); }

void PicBookVocabModule::End() {
  BookModule::End();
  // Both the module and the trigger's image let go of the mask, and without one the image takes no
  // more presses.
  _PointerClickTrigger->SetMask(mask_ = nullptr);
}

// --- The story ---

Routine PicBookVocabModule::Story() {
  co_await Seconds(WaitSeconds);
  SkipPagesWithoutWord();
  // Asked after the skipping, so a book in which no page has a word to tap is not shut at the end.
  const bool opens = !IsPastLastPage();
  while (!IsPastLastPage()) {
    if (IsInRange(_currentPage)) {
      co_await TeachPage();
    } else {
      PrintProgress(Severity::Error, "非应用 跳过 CurrentPage={0},_totalPagesCount={1}",
                    _currentPage, _totalPagesCount);
    }
    // The step is taken for a page out of range too, or the loop would stay on it for ever.
    SetCurrentPage(_currentPage + 1);
    SkipPagesWithoutWord();
  }
  if (opens) co_await ShutBook();
}

// A cover is only taught if the range names it.
bool PicBookVocabModule::HasWordToTap(int page) const {
  return LessonContent().ContainsWords(page) && !(AvailablePages.empty() && IsCover(page));
}

void PicBookVocabModule::SkipPagesWithoutWord() {
  while (!IsPastLastPage() && !HasWordToTap(_currentPage)) SetCurrentPage(_currentPage + 1);
}

Routine PicBookVocabModule::TeachPage() {
  const std::vector<WordCard> words = ReadWordCards(_currentPage);
  if (words.empty()) co_return;
  word_ = words.front();
  rule_.NextItem();
  FeedbackMute = false;

  DownloadManager& files = DownloadManager::S();
  const std::string maskUrl = LessonContent().GetStoryPic_Cover_BGFinalUrl(_currentPage);
  // Without a mask the page can still be answered: WaitForTap also takes a touch near the finger
  // and gives up after its time.
  mask_ = maskUrl.empty() ? nullptr : files.GetDownloadedImage(maskUrl);
  _PointerClickTrigger->SetMask(mask_);
  PageUI->SetContent(
      files.GetDownloadedImage(LessonContent().GetStoryPagePicFinalUrl(_currentPage)),
      LineOf(_currentPage), _currentPage, PageCount, false);
  PageUI->Enliven(PageUI->FilledView(), _currentPage);
  co_await PageUI->TurnPage();
  const auto explain = [this] { return AfterRule(this, FindWord(), "session_rule1"); };
  co_await Round(Ask(), {.onReturn = explain});
  // LightPage hides the card softly once a word is done. This makes sure it is gone before the
  // next page, however the round ended.
  _card->object->SetActive(false);
}

Routine PicBookVocabModule::Ask() {
  // The command is said on the first page taught. Later pages go straight to the word, unless
  // StopIfAway ends the round here.
  if (std::exchange(_commandSentence, false)) {
    co_await SetTeacherAnimoji("command_sentence");
  } else if (StopIfAway()) {
    co_return;
  }
  co_await FindWord();
}

Routine PicBookVocabModule::FindWord() {
  PageUI->CurrentView().StandInLight(mask_);
  _PointerClickTrigger->SetPos(word_.Position, kPageUnits);
  co_await WaitForTap();
  _PointerClickTrigger->HidFinger();
  ShowCard();
  co_await ReadWord();
}

// A touch near the finger counts too, whatever the mask says.
Routine PicBookVocabModule::WaitForTap() {
  const Input& input = Service<Input>();
  _canShowCard = true;
  // The wait ends with a press on the mask, a touch near the finger, or more than 5 seconds gone.
  // The finger shows again each time its own count passes 0.5, so with frames of 0.2 seconds it
  // comes at every third.
  for (float waited = 0, hand = 0; _canShowCard && waited <= kTapSeconds; co_await NextFrame()) {
    waited += Now().delta;
    if ((hand += Now().delta) > kFingerEvery) {
      hand = 0;
      _PointerClickTrigger->ShowFinger();
    }
    // A finger that is already held down counts as well as a new one, but nothing counts while
    // time stands still.
    const bool touches = Now().scale != 0 && (input.IsDown() || input.WentDown());
    if (touches && _PointerClickTrigger->GetPointInDis(input.Position())) break;
  }
  _canShowCard = false;
}

void PicBookVocabModule::ShowCard() {
  const Vec2 shares = word_.Position / kPageUnits;
  _card->SetWord(word_.Word, word_.Illustration);
  _card->object->SetLocalPosition(_PointerClickTrigger->GetPosInPage(shares.x, shares.y) +
                                  _card->Offset());
  _card->object->SetActive(true);
  PageUI->CurrentUIText()->SetWhichWordColor(word_.Word, _isL2 ? "00acffff" : "10d28bff");
}

Turn PicBookVocabModule::SayCard() {
  // The rule for a return is set before the teacher speaks, so it already holds during the word.
  // ReadWord is virtual, so a derived module comes back to its own version.
  IfAway({.onReturn = [this] { return ReadWord(); }});
  return SetTeacherAnimoji(word_.FaceTracking, word_.Audio);
}

void PicBookVocabModule::LightPage() {
  PageUI->CurrentView().LiveOn();
  ShowSoftly(*_card->object, false);
}

Routine PicBookVocabModule::ReadWord() {
  Take take = TakeOf(_currentPage, Format("{0}Page_{1}/", GetModuleSaveFolder(), _currentPage),
                     "EchoReading_");
  take.text = word_.Word;
  take.byButton = take.filmed = false;
  take.onPartial = {};
  const auto remind = [this] { return AfterRule(this, ReadWord(), "session_rule2"); };

  for (;;) {
    // The delay is the length of the spoken word less VAD_START_TIME. A word of 2 seconds and a
    // start time of 0.5 would give 1.5.
    const float delay = SayCard().seconds - Const::S().VAD_START_TIME;
    const StarRule::Verdict verdict = rule_.Judge(co_await takes_.Record(take, delay));
    FeedbackMute = verdict.muted;
    // A verdict has three ways on. When it is over, the page is lit, the stars fly and the routine
    // ends after the reaction. When it is muted, the word is said again at once, and otherwise the
    // teacher gives the command first.
    AwayRule rule{.goesOn = verdict.over};
    if (!verdict.muted) rule.onReturn = remind;
    IfAway(rule);
    if (verdict.over) {
      LightPage();
      LessonStars::S().FlyStar(verdict.stars);
    }
    co_await React();
    if (verdict.over) co_return;
    if (verdict.muted) continue;

    // This replaces the reminder set above for the length of the command; the next SayCard sets a
    // rule of its own.
    IfAway({});
    co_await SetTeacherAnimoji("feedback_command");
  }
}

void PicBookVocabModule::ListAnswers(Answers& answers) const {
  if (_canShowCard)
    answers.Stroke(_PointerClickTrigger->object, {_PointerClickTrigger->PointPos()});
}

}  // namespace nimbra
